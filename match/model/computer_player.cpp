#include "match/model/computer_player.h"

#include <algorithm>
#include <stdexcept>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/model/match.h"
#include "match/model/script.h"
#include "runtime/app.h"

namespace {
constexpr int kTries = 5;

// A film tells its actions one by one, and the players wait for them; also when the match has passed by itself before
// the film said so.
bool waitsForFilm(const Match& gm) {
  const std::vector<std::string>& script = gm.TutorialListofMoves;
  return !script.empty() && script.back() == kScriptWaits && std::size_t(gm.legal().histCount) + 1 >= script.size();
}
}  // namespace

bool ComputerPlayer::decides() const {
  if (gm.Multiplayer || gm.GameEnd || !gm.engineStarted()) return false;
  return gm.legal().winner == -1 && gm.isRealComputer(gm.mover());
}

bool ComputerPlayer::isLate() const { return stamp_ != gm.changes() || !decides(); }

void ComputerPlayer::CallOrvu() {
  if (!decides() || (gm.m_ORVU.OrvuStatus != OrvuIntegration::IDLE && !isLate())) return;
  stop();
  stamp_ = gm.changes();
  gm.m_ORVU.OrvuStatus = OrvuIntegration::RUNNING;
  gm.startService(think(thought_));
}

void ComputerPlayer::stop() {
  ++thought_;
  job_.stop();
  gm.m_ORVU.clear();
}

void ComputerPlayer::turnBegins() {
  if (isLate() || gm.m_ORVU.OrvuStatus == OrvuIntegration::BEGUN) stop();
}

void ComputerPlayer::step() {
  if (gm.m_ORVU.OrvuStatus != OrvuIntegration::IDLE && isLate()) stop();
  CallOrvu();
}

runtime::Sequence ComputerPlayer::think(std::uint64_t thought) {
  std::string& result = gm.m_ORVU.result;
  const auto cpu = setting::seat(gm.mover()).cpu;
  const std::string level(cpu() == setting::Controller::Human ? "CPU1" : cpu.text());
  bool valid = false;
  for (int tries = 0; !valid && tries < kTries; ++tries) {
    while (waitsForFilm(gm)) {
      co_await runtime::nextFrame();
      if (!isCurrent(thought)) co_return;
    }
    if (const std::string scripted = gm.scriptedAction(); !scripted.empty())
      result = scripted;
    else if (const std::string next = planned(); !next.empty())
      result = next;
    else
      co_await ask(level, thought);
    if (!isCurrent(thought)) co_return;
    if (result.empty()) {
      gm.Logger("AI ERROR: didn't provide a result. Thread Status = \"Stopped\". Let's retry");
      continue;
    }
    gm.Logger("api.applyMove(\"" + result + "\");");
    valid = gm.legal().contains(result);
    if (!valid) gm.Logger("The Move calculated is not valid, let's retry...");
  }
  if (!valid) result = fallback();
  gm.m_ORVU.OrvuStatus = OrvuIntegration::DONE;
}

// Without a level: in a moment, whatever comes first to mind.
runtime::Sequence ComputerPlayer::ask(std::string level, std::uint64_t thought) {
  answered_ = false;
  gm.m_ORVU.result.clear();
  using Steps = std::vector<std::string>;
  job_ = gm.app().jobs().start<Steps>(
      gm,
      [engine = gm.api().clone(), level](std::stop_token stop) {
        return level.empty() ? Steps{OrvuIntegration::quickMove(*engine, stop)}
                             : OrvuIntegration::bestSteps(*engine, level, stop);
      },
      [this, thought](runtime::Outcome<Steps> outcome) {
        if (!isCurrent(thought)) return;
        answered_ = true;
        if (!outcome.error.empty()) gm.LoggerEx(std::runtime_error(outcome.error));
        plan_ = outcome.value.value_or(Steps{});
        planFrom_ = gm.api().history.size();
        gm.m_ORVU.result = plan_.empty() ? "" : plan_.front();
      });
  while (!answered_ && isCurrent(thought)) co_await runtime::nextFrame();
}

std::string ComputerPlayer::planned() const {
  const std::vector<std::string>& played = gm.api().history;
  if (played.size() <= planFrom_ || played.size() >= planFrom_ + plan_.size()) return "";
  const bool asFound = std::equal(played.begin() + std::ptrdiff_t(planFrom_), played.end(), plan_.begin());
  const std::string& next = plan_[played.size() - planFrom_];
  return asFound && gm.legal().contains(next) ? next : "";
}

// Anything is better than to wait for ever.
std::string ComputerPlayer::fallback() const {
  const Action* any = gm.legal().first([](const Action& a) { return !a.is(ActionKind::Resign); });
  return any ? any->text : "Resign";
}

runtime::Sequence ComputerPlayer::answerQuickly() {
  stop();
  stamp_ = gm.changes();
  gm.m_ORVU.OrvuStatus = OrvuIntegration::RUNNING;
  const std::uint64_t thought = thought_;
  std::string& answer = gm.m_ORVU.result;
  while (waitsForFilm(gm)) {
    co_await runtime::nextFrame();
    if (!isCurrent(thought)) co_return;
  }
  answer = gm.scriptedAction();
  for (int tries = 0; answer.empty() && tries < 3; ++tries) {
    co_await ask("", thought);
    if (!isCurrent(thought)) co_return;
  }
  if (answer.empty()) answer = gm.legal().contains("Pass") ? "Pass" : fallback();
}
