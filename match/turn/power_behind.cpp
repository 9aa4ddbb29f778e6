#include "match/turn/power_behind.h"

#include <algorithm>
#include <iterator>

#include "match/game_manager.h"
#include "runtime/words.h"

namespace {

struct Reason {
  God god;
  const char *english, *italian;
};
constexpr Reason kReasons[] = {
    {God::Adonis, "Adonis: his worker and the one he attracts must end side by side",
     "Adone: il suo Lavoratore e quello che attira devono finire vicini"},
    {God::Aeolus, "Aeolus: no worker moves into the wind", "Eolo: nessuno si muove controvento"},
    {God::Aphrodite, "Aphrodite: whoever starts beside her workers must end beside them",
     "Afrodite: chi parte accanto ai suoi Lavoratori deve restarci"},
    {God::Athena, "Athena: no worker may move up", "Atena: nessuno può salire"},
    {God::Clio, "Clio: her tokens count as domes", "Clio: i suoi segnalini valgono come cupole"},
    {God::EuropaTalus, "Europa: Talus counts as a dome", "Europa: Talo vale come una cupola"},
    {God::Hades, "Hades: no worker may move down", "Ade: nessuno può scendere"},
    {God::Harpies, "The Harpies: whoever moves slides on", "Le Arpie: chi si muove scivola avanti"},
    {God::Hippolyta, "Hippolyta: workers may only move diagonally", "Ippolita: ci si muove solo in diagonale"},
    {God::Hypnus, "Hypnus: your highest worker is asleep", "Ipno: il tuo Lavoratore più in alto dorme"},
    {God::Limus, "Limus: beside his workers only domes may be built",
     "Limus: accanto ai suoi Lavoratori si costruiscono solo cupole"},
    {God::Persephone, "Persephone: a worker must move up", "Persefone: un Lavoratore deve salire"},
};

std::string reasonOfOpponent(const GameManager& gm) {
  const God god = gm.m_Players[std::size_t(Match::other(gm.mover()))].GodName;
  const auto reason = std::ranges::find(kReasons, god, &Reason::god);
  return reason == std::end(kReasons) ? "" : runtime::localized(reason->english, reason->italian);
}

}  // namespace

std::string PowerBehindTurn(const GameManager& gm) {
  return gm.checks().lostByOtherPower() ? reasonOfOpponent(gm) : "";
}

std::string PowerBehindWorker(const GameManager& gm, const PawnManager& worker) {
  if (gm.GodDionysusEndImpersonate && gm.opponent().GodName == God::Eris)
    return runtime::localized("Eris: not the one that moved last", "Eris: non quello che ha mosso per ultimo");
  const auto isHis = [&](const Action& a) { return a.from == worker.square() || a.builder == worker.square(); };
  if (gm.legal().first(isHis) || std::ranges::none_of(gm.checks().movesPreventedByOtherPower(), isHis)) return "";
  return reasonOfOpponent(gm);
}
