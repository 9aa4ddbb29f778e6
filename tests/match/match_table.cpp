#include "match_table.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/rules/kelvarion_game.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/player_prefs.h"
#include "match/model/computer_player.h"
#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/widgets.h"
#include "scenes/match_scene.h"

namespace {
constexpr double kFrame = 1.0 / 20;
constexpr int kLongest = 60 * 60;  // frames
}  // namespace

MatchTable::MatchTable(Chair first, Chair second, int seed, const std::string& dataFolder)
    : app({.dataFolder = dataFolder, .assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = std::uint64_t(seed)}),
      aim_(unsigned(seed)) {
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
  gm = app.findComponent<GameManager>();
  view_ = view();
}

void MatchTable::hurryComputers() {
  computersHurry = true;
  open();
}

void MatchTable::frames(int count) {
  for (int i = 0; i < count; ++i) {
    if (meanwhile) meanwhile();
    app.frame(kFrame);
  }
}

void MatchTable::letThink() { std::this_thread::sleep_for(std::chrono::milliseconds(1)); }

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

void MatchTable::tap(Square s) {
  while (view() != view_) {  // a power turns the world
    view_ = view();
    frames();
  }
  for (const runtime::Vec2 view : {runtime::Vec2{}, {0, -75}, {30, 15}, {30, 105}, {40, 195}}) {
    if (view != runtime::Vec2{}) look(view);
    if (const auto point = visiblePoint(s)) return touch(*point);
  }
  throw std::runtime_error("nobody can see " + cellOf(s));
}

void MatchTable::touch(runtime::Vec2 point) {
  app.input().touch(0, runtime::Touch::kBegan, point);
  frames();
  app.input().touch(0, runtime::Touch::kEnded, point);
  frames();
}

runtime::Vec3 MatchTable::view() const { return app.find("CameraPivot")->localAngles(); }

void MatchTable::look(runtime::Vec2 angles) {
  app.find("CameraPivot")->setLocalAngles({angles.x, angles.y, 0});
  view_ = view();
}

std::optional<runtime::Vec2> MatchTable::visiblePoint(Square s) {
  const PawnManager* worker = gm->workerAt(s);
  if (worker && !worker->object().active()) worker = nullptr;
  std::uniform_real_distribution<float> aside(-1.2f, 1.2f), up(0, 1.5f);
  for (int tries = 0; tries < 60; ++tries) {
    // Somewhere around the worker, or on the ground and the walls above it.
    runtime::Vec3 point = gm->pointOn(s) + runtime::Vec3{aside(aim_), 0, aside(aim_)} * (worker ? 0.4f : 1);
    point.y = worker ? point.y + up(aim_) : gm->boardSize + up(aim_) / 1.5f * (point.y - gm->boardSize);
    const runtime::Vec2 onScreen = app.mainCamera()->toScreen(point);
    const std::vector<runtime::Object*> under = app.input().under(onScreen);
    const OnSquare* seen = under.empty() ? nullptr : under.front()->get<OnSquare>();
    if (seen && seen->square() == s) return onScreen;
  }
  return std::nullopt;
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
