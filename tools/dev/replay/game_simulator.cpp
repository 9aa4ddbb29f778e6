#include "tools/dev/replay/game_simulator.h"

#include <algorithm>
#include <array>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/services/end_game_menus.h"
#include "match/services/end_menus.h"
#include "match/services/online.h"
#include "match/services/screens.h"
#include "match/table/undo.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "presentation/marks.h"
#include "presentation/popups.h"
#include "runtime/app.h"
#include "runtime/words.h"

using replay::LoggedStep;
using runtime::Sequence;

namespace {

constexpr double kPatience = 10;  // seconds in which nothing moves

replay::LoggedMatch readFile(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error(runtime::say("it can't be opened"));
  return replay::readLog(file);
}

// Nobody needs time to think again. Put back however the replay ends, or later matches would have short hourglasses.
class ShortHourglass {
 public:
  ShortHourglass() { HourglassCountdown::maxtime = 1; }
  ~ShortHourglass() { HourglassCountdown::maxtime = usual_; }
  ShortHourglass(const ShortHourglass&) = delete;

 private:
  int usual_ = HourglassCountdown::maxtime;
};

// Castor and Pollux say before their first step that both will move; then nobody builds.
bool bothMove(const LoggedStep& step, const LoggedStep* next) {
  if (step.kind != LoggedStep::Played || !next || next->kind != LoggedStep::Played) return false;
  const Action second = parseAction(next->action);
  return parseAction(step.action).moves() && (second.moves() || second.is(ActionKind::Pass));
}

}  // namespace

void GameSimulator::begin() { GM = app().findComponent<GameManager>(); }

void GameSimulator::note(std::string_view line) { app().log("Replay: " + std::string(line)); }

void GameSimulator::fail(const std::string& why) {
  note(why);
  showFailure(why);
}

void GameSimulator::showFailure(const std::string& why) {
  p.failure->text = failure_ = why;
  p.failure->object().parent()->setActive(!why.empty());
}

// --- The replay

// Only a file of the data folder: the name is typed.
void GameSimulator::SimulateGame() {
  if (isRunning_) return;
  showFailure("");
  const std::filesystem::path folder = app().options().dataFolder, name = p.fileName->value();
  if (name.empty() || name != name.filename() || name == "." || name == "..")
    return fail(runtime::say("\"{}\" is no name of a log", {name.string()}));
  if (folder.empty()) return fail(runtime::say("there is no data folder"));
  isRunning_ = true;
  line_ = 0;
  stillSince_ = app().clock.time;
  start(SimulateGameFromFile(folder / (name.string() + ".txt")));
}

Sequence GameSimulator::SimulateGameFromFile(std::filesystem::path path) {
  const ShortHourglass hourglass;
  try {
    const replay::LoggedMatch match = readFile(path);
    co_await openMatch(match.gods);
    co_await playAll(match);
    note("END");
  } catch (const std::exception& e) {
    const std::string file = path.filename().string();
    fail(line_ == 0 ? file + ": " + e.what()
                    : runtime::say("{}, line {}: {}", {file, std::to_string(line_), e.what()}));
  }
  isRunning_ = false;
}

// Nobody would press it away. Where nothing moves any more, nobody would notice either.
void GameSimulator::frameStep() {
  if (!isRunning_ || !GM) return;
  if (auto* popup = GenericPopupMessage::shown()) popup->Disable();
  const Stand stand{GM->changes(), GM->activepawn, GM->stepUnderWay(), GM->CountDownStarted};
  if (std::exchange(stand_, stand) != stand || replay::somebodyReads(*GM)) stillSince_ = app().clock.time;
  if (app().clock.time - stillSince_ < kPatience) return;
  stopSequences();
  isRunning_ = false;
  fail(runtime::say("line {}: nothing moves any more", {std::to_string(line_)}));
}

// With two people: a computer would play its own match.
Sequence GameSimulator::openMatch(std::array<God, 2> gods) {
  setMode(Mode::OneDevice);
  setting::tutorialMode = false;
  for (const int player : {0, 1}) {
    const setting::Seat seat = setting::seat(player);
    seat.godName = namesOf(gods[std::size_t(player)]).handOff;
    seat.godChoice = setting::GodChoice::Select;
    seat.cpu = setting::Controller::Human;
  }
  GameManager& gm = *GM;
  const std::string before = gm.fileName;
  if (auto* menu = app().findComponent<GameEndMenu>())
    menu->ReplayPressed();
  else
    gm.endMenus().RestartWithSameGods(false);
  co_await runtime::until([&] { return gm.fileName != before && gm.GridCreated && !gm.stepUnderWay(); });
}

Sequence GameSimulator::playAll(const replay::LoggedMatch& match) {
  replay::Finger finger(*GM);
  replay::TapPlayer player(*GM, finger);
  played_ = 0;
  for (std::size_t i = 0; i < match.steps.size(); ++i) {
    const LoggedStep& step = match.steps[i];
    const LoggedStep* next = i + 1 < match.steps.size() ? &match.steps[i + 1] : nullptr;
    line_ = step.line;
    if (alreadyPlayed(step)) continue;  // at once: the turn may be taken back while the hourglass counts
    co_await settle(step.kind != LoggedStep::TakesBack);
    if (step.kind == LoggedStep::Resigns) {  // what follows are the steps that nobody saw
      if (!GM->GameEnd) GM->perform(command::Resign{});
      break;
    }
    if (step.kind == LoggedStep::TakesBack) {
      GM->ResetGame();
      played_ = GM->undo().actionsLeft();  // a pass that followed by itself stands in the log, too
      co_await settle(false);
    } else if (!alreadyPlayed(step)) {
      co_await play(player, step, next);
    }
  }
  co_await settle(true);
}

// The match takes many steps by itself.
bool GameSimulator::alreadyPlayed(const LoggedStep& step) {
  const std::vector<std::string>& history = GM->api().history;
  const bool played = step.kind == LoggedStep::Played, controls = step.kind == LoggedStep::Controls;
  if (history.size() <= played_ || !(played || controls)) return false;
  if (controls) return true;
  if (history[played_] != step.action)
    throw std::runtime_error(runtime::say("the match has played {} instead of {}", {history[played_], step.action}));
  ++played_;
  return true;
}

Sequence GameSimulator::play(replay::TapPlayer& player, const LoggedStep& step, const LoggedStep* next) {
  if (GM->GameEnd) throw std::runtime_error(runtime::say("the match has ended before {}", {step.action}));
  if (step.kind == LoggedStep::Controls) {
    if (player.offers("GodDionysusSelect")) co_await player.press("GodDionysusSelect");
    co_return;
  }
  const bool twins = GM->activeplayer != -1 && GM->active().GodName == God::CastorPollux;
  if (twins && bothMove(step, next) && player.offers("CastorPolluxBothMove"))
    co_await player.press("CastorPolluxBothMove");
  if (!GM->legal().contains(step.action)) throw std::runtime_error(runtime::say("{} can't be played", {step.action}));
  // Only a computer calls on Heracles's power and builds nothing: a person's SKIP leads back to the ordinary build.
  if (step.action == "Pass" && GM->decline().mayGiveUpDomes()) GM->recordHumanStep("Dome", step.action);
  Sequence playing = player.play(parseAction(step.action));
  co_await std::move(playing);
  if (!alreadyPlayed(step)) throw std::runtime_error(runtime::say("{} can't be played", {step.action}));
}

// Until nothing moves; with `turnToo` no hourglass counts either, and the next player may act.
Sequence GameSimulator::settle(bool turnToo) {
  const GameManager& gm = *GM;
  for (int quiet = 0; quiet < (turnToo ? 3 : 1); ++quiet) {
    if (gm.stepUnderWay() || (turnToo && gm.CountDownStarted)) quiet = -1;
    if (turnToo || quiet < 0) co_await runtime::nextFrame();
  }
}

// --- Who plays

// Without another device nobody would carry commands back, and the next tap would be lost.
void GameSimulator::ToggleMultiplayer() {
  if (!GM->Multiplayer && !CommandSender::ofThisDevice()) return note("there is no other device to play with");
  GM->MultiplayerOrvuStarted = GM->MultiplayerPlayer1Started = GM->MultiplayerPlayer2Started = true;
  GM->Multiplayer = !GM->Multiplayer;
  GM->LocalPlayerId = GM->activeplayer;
  if (GM->LocalPlayerId != 0)
    GM->MultiplayerNumberOfTurns1 = GM->MultiplayerNumberOfTurns2;
  else
    GM->MultiplayerNumberOfTurns2 = GM->MultiplayerNumberOfTurns1;
  p.multiplayer->text = std::string("Multiplayer (") + (GM->Multiplayer ? "ON" : "OFF") + ")";
}

// Whoever is to act.
void GameSimulator::ToggleCPUHuman() {
  const bool setUp = GM->activeplayer == -1, controlled = GM->GodDionysusEndImpersonate;
  const int seat = setUp ? GM->placement().CalculatePlayerToPlacePawn() : controlled ? GM->activeplayer : GM->mover();
  if (seat == -1) return note("nobody is to act");
  Player& player = GM->m_Players[std::size_t(seat)];
  player.isCPU = !player.isCPU;
  if (!controlled) player.isCPUOriginal = player.isCPU;  // or nobody would place his workers
  const int level = std::clamp(int(p.level->value()), 1, 5);
  setting::seat(seat).cpu = player.isCPU ? setting::Controller(level) : setting::Controller::Human;
  if (!setUp) return;
  marks::clear({Mark::Movement});  // only people are shown where they may place
  GM->placement().showPlaces();
}
