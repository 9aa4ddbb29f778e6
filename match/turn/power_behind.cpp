#include "match/turn/power_behind.h"

#include <algorithm>
#include <iterator>

#include "match/game_manager.h"
#include "match/turn/power_buttons.h"
#include "runtime/words.h"

namespace {

struct Reason {
  God god;
  runtime::Words words;
  runtime::Words line = words;  // shorter, for the line below the board
};
constexpr Reason kReasons[] = {
    {God::Adonis, runtime::Words("Adonis: his worker and the one he attracts must end side by side"),
     runtime::Words("Adonis: end beside his worker")},
    {God::Aeolus, runtime::Words("Aeolus: no worker moves into the wind")},
    {God::Aphrodite, runtime::Words("Aphrodite: whoever starts beside her workers must end beside them"),
     runtime::Words("Aphrodite: end beside one of her workers")},
    {God::Athena, runtime::Words("Athena: no worker may move up")},
    {God::Chronus, runtime::Words("Chronus: a fifth complete tower wins")},
    {God::Clio, runtime::Words("Clio: her tokens count as domes")},
    {God::EuropaTalus, runtime::Words("Europa: Talus counts as a dome")},
    {God::Hades, runtime::Words("Hades: no worker may move down")},
    {God::Harpies, runtime::Words("The Harpies: whoever moves slides on")},
    {God::Hera, runtime::Words("Hera: no worker wins at the edge")},
    {God::Hippolyta, runtime::Words("Hippolyta: workers may only move diagonally")},
    {God::Hypnus, runtime::Words("Hypnus: your highest worker is asleep")},
    {God::Limus, runtime::Words("Limus: beside her workers only domes may be built")},
    {God::Persephone, runtime::Words("Persephone: a worker must move up")},
};

const Reason* reasonOf(God god) {
  const auto reason = std::ranges::find(kReasons, god, &Reason::god);
  return reason == std::end(kReasons) ? nullptr : &*reason;
}
std::string wordsOf(const Reason* reason) { return reason ? runtime::say(reason->words) : ""; }

const Reason* reasonOfOpponent(const GameManager& gm) {
  return reasonOf(gm.m_Players[std::size_t(Match::other(gm.mover()))].GodName);
}
std::string wordsOfOpponent(const GameManager& gm) { return wordsOf(reasonOfOpponent(gm)); }

// Only the other god's power keeps this worker from it, and nothing else leads him there.
bool forbidden(const GameManager& gm, const PawnManager& worker, const Action& a) {
  const Square here = worker.square();
  const bool his = a.moves() ? a.from == here : a.builds() && (!a.builder.set() || a.builder == here);
  return his && !gm.legal().first([&](const Action& other) {
    return other.to == a.to && (a.moves() ? other.from == here : other.builds());
  });
}

// Unless he is stuck anyway.
std::string erisSparesHim(const GameManager& gm, const PawnManager& worker) {
  const Square here = worker.square();
  const auto stepsAside = [&](Square delta) {
    const Square s = here + delta;
    return s.onBoard() && !gm.workerAt(s) && gm.Buildings[s] <= std::min(gm.Buildings[here] + 1, 3);
  };
  return std::ranges::any_of(kAround, stepsAside) ? runtime::say("Eris: not the one that moved last") : "";
}

}  // namespace

std::string PowerBehindTurn(const GameManager& gm) { return gm.checks().lostByOtherPower() ? wordsOfOpponent(gm) : ""; }

std::string PowerBehindControl(const GameManager& gm, const PawnManager& worker) {
  if (gm.active().GodName != God::Eris || gm.WhoIsThisPawnOwner(worker.square()) == gm.activeplayer) return "";
  const bool begins = gm.legal().first([](const Action& a) { return a.moves(); });
  if (!begins || gm.powers().mayControl(worker)) return "";
  const auto isHis = [&](const Action& a) { return a.from == worker.square(); };
  const bool forbidden = std::ranges::any_of(gm.checks().movesPreventedByOtherPower(), isHis);
  return forbidden ? wordsOfOpponent(gm) : erisSparesHim(gm, worker);
}

std::string PowerBehindWorker(const GameManager& gm, const PawnManager& worker) {
  if (gm.GodDionysusEndImpersonate && gm.opponent().GodName == God::Eris) return erisSparesHim(gm, worker);
  const auto isHis = [&](const Action& a) { return a.from == worker.square() || a.builder == worker.square(); };
  if (gm.legal().first(isHis) || std::ranges::none_of(gm.checks().movesPreventedByOtherPower(), isHis)) return "";
  return wordsOfOpponent(gm);
}

std::string PowerBehindPass(const GameManager& gm) {
  return gm.checks().movesPreventedByOtherPower().empty() ? "" : wordsOfOpponent(gm);
}

std::string PowerBehindSquare(const GameManager& gm, const PawnManager& worker, Square s) {
  const auto leadsThere = [&](const Action& a) { return a.to == s && forbidden(gm, worker, a); };
  return std::ranges::any_of(gm.checks().movesPreventedByOtherPower(), leadsThere) ? wordsOfOpponent(gm) : "";
}

std::string PowerBehindVictory(const GameManager& gm) { return wordsOf(reasonOf(gm.opponent().GodName)); }

runtime::Words PowerBehindStep(const GameManager& gm, const PawnManager& worker) {
  const auto holds = [&](const Action& a) {  // Hermes goes round and round until he may stop
    return a.is(ActionKind::Pass) || (a.moves() && forbidden(gm, worker, a));
  };
  const Reason* reason = reasonOfOpponent(gm);
  return reason && std::ranges::any_of(gm.checks().movesPreventedByOtherPower(), holds) ? reason->line
                                                                                        : runtime::Words{};
}

bool FifthTowerLoses(const GameManager& gm) {
  const Reason* reason = reasonOfOpponent(gm);
  return reason && reason->god == God::Chronus && gm.checks().lostByOtherPower();
}
