#include "match/turn/power_behind.h"

#include <algorithm>
#include <iterator>

#include "match/game_manager.h"
#include "runtime/words.h"

namespace {

struct Reason {
  God god;
  runtime::Words words;
  runtime::Words line = words;  // shorter, for the line below the board
};
constexpr Reason kReasons[] = {
    {God::Adonis,
     {"Adonis: his worker and the one he attracts must end side by side",
      "Adone: il suo Lavoratore e quello che attira devono finire vicini"},
     {"Adonis: end beside his worker", "Adone: finisci accanto al suo Lavoratore"}},
    {God::Aeolus, {"Aeolus: no worker moves into the wind", "Eolo: nessuno si muove controvento"}},
    {God::Aphrodite,
     {"Aphrodite: whoever starts beside her workers must end beside them",
      "Afrodite: chi parte accanto ai suoi Lavoratori deve restarci"},
     {"Aphrodite: end beside one of her workers", "Afrodite: resta accanto ai suoi Lavoratori"}},
    {God::Athena, {"Athena: no worker may move up", "Atena: nessuno può salire"}},
    {God::Chronus, {"Chronus: a fifth complete tower wins", "Crono: una quinta torre completa vince"}},
    {God::Clio, {"Clio: her tokens count as domes", "Clio: i suoi segnalini valgono come cupole"}},
    {God::EuropaTalus, {"Europa: Talus counts as a dome", "Europa: Talo vale come una cupola"}},
    {God::Hades, {"Hades: no worker may move down", "Ade: nessuno può scendere"}},
    {God::Harpies, {"The Harpies: whoever moves slides on", "Le Arpie: chi si muove scivola avanti"}},
    {God::Hippolyta, {"Hippolyta: workers may only move diagonally", "Ippolita: ci si muove solo in diagonale"}},
    {God::Hypnus, {"Hypnus: your highest worker is asleep", "Ipno: il tuo Lavoratore più in alto dorme"}},
    {God::Limus,
     {"Limus: beside his workers only domes may be built",
      "Limus: accanto ai suoi Lavoratori si costruiscono solo cupole"}},
    {God::Persephone, {"Persephone: a worker must move up", "Persefone: un Lavoratore deve salire"}},
};

const Reason* reasonOfOpponent(const GameManager& gm) {
  const God god = gm.m_Players[std::size_t(Match::other(gm.mover()))].GodName;
  const auto reason = std::ranges::find(kReasons, god, &Reason::god);
  return reason == std::end(kReasons) ? nullptr : &*reason;
}

std::string wordsOfOpponent(const GameManager& gm) {
  const Reason* reason = reasonOfOpponent(gm);
  return reason ? reason->words.here() : "";
}

// Only the other god's power keeps this worker from it, and nothing else leads him there.
bool forbidden(const GameManager& gm, const PawnManager& worker, const Action& a) {
  const Square here = worker.square();
  const bool his = a.moves() ? a.from == here : a.builds() && (!a.builder.set() || a.builder == here);
  return his && !gm.legal().first([&](const Action& other) {
    return other.to == a.to && (a.moves() ? other.from == here : other.builds());
  });
}

}  // namespace

std::string PowerBehindTurn(const GameManager& gm) { return gm.checks().lostByOtherPower() ? wordsOfOpponent(gm) : ""; }

std::string PowerBehindWorker(const GameManager& gm, const PawnManager& worker) {
  if (gm.GodDionysusEndImpersonate && gm.opponent().GodName == God::Eris)
    return runtime::localized("Eris: not the one that moved last", "Eris: non quello che ha mosso per ultimo");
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
