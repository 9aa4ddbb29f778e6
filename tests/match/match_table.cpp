#include "match_table.h"

#include <chrono>
#include <exception>
#include <stdexcept>
#include <thread>

#include "engine/rules/kelvarion_game.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/player_prefs.h"
#include "match/model/computer_player.h"
#include "runtime/jobs.h"
#include "runtime/widgets.h"
#include "scenes/match_scene.h"

namespace {
constexpr int kLongest = 60 * 60;  // frames

struct Run {
  bool over = false;
  std::exception_ptr error;
};
runtime::Sequence watched(runtime::Sequence playing, std::shared_ptr<Run> run) {
  try {
    co_await std::move(playing);
  } catch (...) {
    run->error = std::current_exception();
  }
  run->over = true;
}
}  // namespace

MatchTable::MatchTable(Chair first, Chair second, int seed, const std::string& dataFolder)
    : app({.dataFolder = dataFolder, .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = std::uint64_t(seed)}),
      seed_(seed) {
  KelvarionGame::log = false;
  WriteMatchDefaults();
  const Chair* chairs[] = {&first, &second};
  for (int seat : {0, 1}) {
    const std::string key = "Player" + std::to_string(seat + 1);
    PlayerPrefs::SetString(key + "GodName", namesOf(chairs[seat]->god).handOff);
    PlayerPrefs::SetString(key + "CPU", chairs[seat]->player);
  }
  scenes::addMatchScene(app);
  open();
}

void MatchTable::open() {
  app.loadScene("MenuMultiplayer");
  frames(4);
  sitDown();
}

void MatchTable::sitDown() {
  gm = app.findComponent<GameManager>();
  if (!gm) throw std::runtime_error("there is no match");
  finger_ = std::make_unique<replay::Finger>(*gm, unsigned(seed_));
}

void MatchTable::hurryComputers() {
  computersHurry = true;
  open();
}

void MatchTable::frames(int count) {
  for (int i = 0; i < count; ++i) {
    if (meanwhile) meanwhile();
    app.frame(frameTime);
  }
}

// On a busy machine its thread has to wait for a processor: the match's time stands as long.
void MatchTable::letThink() {
  while (app.jobs().busy() && !gm->CoroutineRunning()) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    app.jobs().deliver();
  }
}

bool MatchTable::rest() {
  int quiet = 0;
  for (int i = 0; i < kLongest && quiet < 3; ++i) {
    frames();
    const bool thinks = !gm->GameEnd && gm->isRealComputer(gm->mover());
    if (thinks) letThink();
    quiet = gm->stepUnderWay() || gm->CountDownStarted || thinks ? 0 : quiet + 1;
  }
  return quiet > 0;
}

// By a service of the match: an undo doesn't end it.
void MatchTable::run(runtime::Sequence playing) {
  const auto run = std::make_shared<Run>();
  gm->startService(watched(std::move(playing), run));
  for (int i = 0; i < kLongest && !run->over; ++i) frames();
  if (run->error) std::rethrow_exception(run->error);
  if (!run->over) throw std::runtime_error("nothing comes of it");
}

bool MatchTable::offers(std::string_view button) const {
  const runtime::Object* o = app.find("Canvas")->child("ControlPanel/" + std::string(button));
  return o && o->active();
}

bool MatchTable::press(std::string_view button) {
  if (!offers(button)) return false;
  app.find("Canvas")->child("ControlPanel/" + std::string(button))->get<runtime::Button>()->pressed();
  return true;
}
