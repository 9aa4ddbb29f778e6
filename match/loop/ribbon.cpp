#include "match/loop/ribbon.h"

#include <algorithm>

#include "match/catalogue/gods_list.h"
#include "match/game_manager.h"
#include "match/turn/hourglass.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

bool isPair(God god) { return god == God::CastorPollux || god == God::EuropaTalus; }

struct Words {
  std::string english, italian;
  Words& operator+=(const Words& more) {
    english += more.english, italian += more.italian;
    return *this;
  }
};

// What a worker that stands in this step is waiting for.
struct Row {
  Step step;
  const char *english, *italian;
};
constexpr Row kSteps[] = {
    {Step::FastMove, "MOVE AGAIN, OR END THE MOVE", "MUOVI ANCORA O TERMINA IL MOVIMENTO"},
    {Step::Destroy, "REMOVE A BLOCK", "RIMUOVI UN BLOCCO"},
    {Step::RemoveBlock, "REMOVE A BLOCK", "RIMUOVI UN BLOCCO"},
    {Step::Impersonate, "CONTROL YOUR OPPONENT", "CONTROLLA L'AVVERSARIO"},
    {Step::Eliminate, "REMOVE A WORKER", "RIMUOVI UN LAVORATORE"},
    {Step::Wind, "TAP WHERE THE WIND BLOWS TO", "TOCCA DOVE SOFFIA IL VENTO"},
    {Step::WindLull, "TURN THE WIND, CALM IT OR LEAVE IT", "GIRA IL VENTO, CALMALO O LASCIALO"},
    {Step::BuildDome, "BUILD DOMES, OR END THE TURN", "COSTRUISCI CUPOLE O TERMINA IL TURNO"},
    {Step::Swap, "SWAP WITH AN OPPONENT", "SCAMBIATI CON UN AVVERSARIO"},
    {Step::Whirpool, "PLACE A WHIRLPOOL", "PIAZZA UN MULINELLO"},
    {Step::LureSelected, "TAP A WORKER TO LURE IT", "TOCCA UN LAVORATORE PER ATTIRARLO"},
    {Step::Corner, "CHOOSE A CORNER FOR THE WORKER", "SCEGLI UN ANGOLO PER IL LAVORATORE"},
    {Step::PlacePawn, "ADD A WORKER", "AGGIUNGI UN LAVORATORE"},
    {Step::Adonis, "CHOOSE WHICH OF YOUR WORKERS ATTRACTS", "SCEGLI IL TUO LAVORATORE CHE ATTIRA"},
    {Step::Adonis2, "TAP THE OPPONENT TO ATTRACT", "TOCCA L'AVVERSARIO DA ATTIRARE"},
};

bool everyDirectionIsClosed(const GameManager& gm) {
  return !gm.legal().any(ActionKind::Wind) && gm.legal().any(ActionKind::Lull);
}

Words building(const GameManager& gm) {
  const LegalActions& legal = gm.legal();
  if (legal.awaiting(awaits::kBuildOrMoveAnother))
    return {"BUILD, OR MOVE THE OTHER WORKER INSTEAD", "COSTRUISCI, O MUOVI L'ALTRO LAVORATORE"};
  const bool blocks = legal.any(ActionKind::Block) || legal.any(ActionKind::DoubleBlock),
             domes = legal.any(ActionKind::Dome);
  Words words = !domes    ? Words{"BUILD A BLOCK", "COSTRUISCI UN BLOCCO"}
                : !blocks ? Words{"BUILD A DOME", "COSTRUISCI UNA CUPOLA"}
                          : Words{"BUILD A BLOCK OR A DOME", "COSTRUISCI UN BLOCCO O UNA CUPOLA"};
  const auto p = std::size_t(gm.activeplayer);
  if (gm.GodPrometheusBuildBeforeMove || gm.HeroAchillesBuildBeforeMoveNow[p]) {
    words += {" BEFORE YOU MOVE", " PRIMA DI MUOVERE"};
  } else if (parseAction(gm.lastAction()).builds()) {
    words += {" AGAIN", " ANCORA"};
  }
  return words;
}

Words moving(const GameManager& gm) {
  const auto offers = [&](PowerButton button) { return gm.app().find(rowOf(button).name) != nullptr; };
  if (gm.active().GodName == God::Proteus && gm.GodProteusPawnId == -1 && gm.active().m_Pawns.size() > 1)
    return {"CHOOSE WHO FOLLOWS", "SCEGLI CHI SEGUE"};
  if (gm.active().GodName == God::Odysseus && gm.legal().any(ActionKind::Force))
    return {"MOVE, OR TAP AN OPPONENT TO BANISH HIM", "MUOVI, O TOCCA UN AVVERSARIO PER BANDIRLO"};
  if (gm.GodArtemisNumberofMovement > 0) return {"MOVE AGAIN", "MUOVI ANCORA"};
  if (offers(PowerButton::BuildBefore)) return {"MOVE, OR BUILD FIRST", "MUOVI, O PRIMA COSTRUISCI"};
  return {"MOVE", "MUOVI"};
}

Words placing(const GameManager& gm) {
  if (gm.legal().any(ActionKind::Wind))
    return {"TAP WHERE THE SIREN'S SONG LEADS TO", "TOCCA DOVE PORTA IL CANTO DELLA SIRENA"};
  if (gm.legal().description.find("Female") != std::string::npos)
    return {"PLACE YOUR FEMALE WORKER", "PIAZZA LA TUA LAVORATRICE"};
  return {"PLACE A WORKER", "PIAZZA UN LAVORATORE"};
}

Words withoutSelection(const GameManager& gm) {
  if (gm.active().GodName == God::Siren && gm.legal().any(ActionKind::Force))
    return {"SELECT A WORKER, OR LURE AN OPPONENT", "SCEGLI UN LAVORATORE O ATTIRA UN AVVERSARIO"};
  return {"SELECT A WORKER", "SCEGLI UN LAVORATORE"};
}

Words ofPerson(const GameManager& gm) {
  if (gm.legal().awaiting(awaits::kGaeaWorker))
    return {"ADD A WORKER, OR DO WITHOUT", "AGGIUNGI UN LAVORATORE O RINUNCIA"};
  if (gm.activeplayer == -1) return placing(gm);
  const PawnManager* worker = gm.activeWorker();
  if (!worker) return withoutSelection(gm);
  if (worker->Status == Step::Move) return moving(gm);
  if (worker->Status == Step::Build) return building(gm);
  if (worker->Status == Step::WindLull && everyDirectionIsClosed(gm))
    return {"CALM THE WIND OR LEAVE IT", "CALMA IL VENTO O LASCIALO"};
  if (worker->Status == Step::Talus) {
    return gm.TalusTokenPosition.empty() ? Words{"PLACE TALUS", "PIAZZA TALO"} : Words{"MOVE TALUS", "MUOVI TALO"};
  }
  const auto row = std::ranges::find(kSteps, worker->Status, &Row::step);
  return row == std::end(kSteps) ? Words{} : Words{row->english, row->italian};
}

Words nameOf(God god) {
  const CharacterSelectRecord& list = GodList();
  const int id = list.getID(namesOf(god).list);
  if (id < 0) return {namesOf(god).list, namesOf(god).list};
  return {list.data[std::size_t(id)].nameENG, list.data[std::size_t(id)].nameITA};
}

Words thinking(const Player& player) {
  if (player.StaticGodName == God::Mortal) return {"THE COMPUTER IS THINKING", "IL COMPUTER STA PENSANDO"};
  const Words god = nameOf(player.StaticGodName);
  const bool two = isPair(player.StaticGodName);
  return {runtime::upper(god.english) + (two ? " ARE THINKING" : " IS THINKING"),
          runtime::upper(god.italian) + (two ? " STANNO PENSANDO" : " STA PENSANDO")};
}

}  // namespace

std::string RibbonWords(const GameManager& gm) {
  if (!gm.engineStarted() || gm.GameEnd || gm.legal().mover < 0 || gm.m_Players.empty()) return "";
  Words words;
  const int decider = gm.decider();
  const Player& player = gm.m_Players[std::size_t(decider < 0 ? gm.mover() : decider)];
  const HourglassCountdown& hourglass = gm.CTC->countdown(gm.CTC->player);
  if (hourglass.isRunning)
    words = {"TAP THE HOURGLASS TO UNDO", "TOCCA LA CLESSIDRA PER ANNULLARE"};
  else if (player.isCPU)
    words = thinking(player);
  else if (!gm.CoroutineRunning() && !gm.CountDownStarted)
    words = ofPerson(gm);
  return runtime::localized(words.english, words.italian);
}

std::string ResultWords(const GameManager& gm) {
  struct Reason {
    Ending ending;
    const char *english, *italian;
  };
  static constexpr Reason kReasons[] = {
      {Ending::ThirdLevel, "a worker stands on the third level", "un Lavoratore è salito al terzo livello"},
      {Ending::MovedDown, "a worker came down two levels or more", "un Lavoratore è sceso di due livelli o più"},
      {Ending::Neighbours, "two workers in love, side by side", "due Lavoratori innamorati, uno accanto all'altro"},
      {Ending::Prophecy, "the prophecy has come true", "la profezia si è avverata"},
      {Ending::FiveTowers, "five full towers stand", "ci sono cinque torri complete"},
      {Ending::NoMove, "no legal move was left", "non restava alcuna mossa legale"},
      {Ending::GaveUp, "the opponent gave up", "l'avversario si è arreso"},
      {Ending::TimeUp, "time was up", "il tempo è scaduto"},
  };
  if (gm.ended == Ending::Draw)
    return runtime::localized("Draw: nobody could win any more", "Pareggio: nessuno poteva più vincere");
  const auto reason = std::ranges::find(kReasons, gm.ended, &Reason::ending);
  const auto winner = std::ranges::find_if(gm.m_Players, &Player::isWinner);
  if (reason == std::end(kReasons) || winner == gm.m_Players.end()) return "";
  const God god = winner->StaticGodName;
  const std::string number = std::to_string(winner - gm.m_Players.begin() + 1);
  const bool two = isPair(god);
  const Words name = god == God::Mortal ? Words{"Player " + number, "Giocatore " + number} : nameOf(god);
  return runtime::localized(name.english + (two ? " win: " : " wins: ") + reason->english,
                            (two ? "Vincono " : "Vince ") + name.italian + ": " + reason->italian);
}
