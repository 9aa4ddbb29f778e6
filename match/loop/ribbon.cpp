#include "match/loop/ribbon.h"

#include <algorithm>

#include "match/catalogue/gods_list.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "match/turn/move_flow.h"
#include "match/turn/power_behind.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

// Put together from pieces, in both languages.
struct Sentence {
  std::string english, italian;
  Sentence& operator+=(const Sentence& more) {
    english += more.english, italian += more.italian;
    return *this;
  }
};

bool offers(const GameManager& gm, PowerButton button) { return gm.app().find(rowOf(button).name) != nullptr; }

// --- What the marked squares take

struct Takes {
  bool steps = false, blocks = false, domes = false;
  bool nothing() const { return !steps && !blocks && !domes; }
};

Takes marked(const GameManager& gm) {
  Takes takes;
  const PawnManager& worker = *gm.activeWorker();
  const Square here = worker.square();
  eachSquare([&](Square s) {
    if (!gm.indicators().marks(s)) return;
    if (worker.Status != Step::Build) {
      takes.steps |= gm.checks().CheckIfMovementValid(gm.activeplayer, worker.pawnid, here, s - here);
    } else if (const Action* build = gm.dispatch().buildOf(worker, s)) {
      (build->is(ActionKind::Dome) ? takes.domes : takes.blocks) = true;
    }
  });
  return takes;
}

// --- What a step depends on

bool controls(const GameManager& gm) { return gm.GodDionysusEndImpersonate; }
bool mayControl(const GameManager& gm) { return offers(gm, PowerButton::Control); }
bool mayStay(const GameManager& gm) { return offers(gm, PowerButton::EndMove); }
bool mayPlace(const GameManager& gm) { return offers(gm, PowerButton::PlaceWorker); }
bool mayBuildFirst(const GameManager& gm) { return offers(gm, PowerButton::BuildBefore); }
bool mayUsePower(const GameManager& gm) {
  constexpr PowerButton kPowers[] = {PowerButton::MoveFast, PowerButton::AllMove, PowerButton::AllBuild,
                                     PowerButton::PlaceWorker, PowerButton::Control};
  return std::ranges::any_of(kPowers, [&](PowerButton button) { return offers(gm, button); });
}
bool mayForce(const GameManager& gm) { return gm.legal().any(ActionKind::Force); }
bool mayLure(const GameManager& gm) { return gm.active().GodName == God::Siren && mayForce(gm); }
bool mayBanish(const GameManager& gm) { return gm.active().GodName == God::Odysseus && mayForce(gm); }

bool mayCarry(const GameManager& gm) {
  const Square here = gm.activeWorker()->square();
  return gm.active().GodName == God::Charon &&
         gm.legal().first([&](const Action& a) { return a.is(ActionKind::Force) && a.from - here == here - a.to; });
}

// Somebody else can go along with the selected worker.
bool takesAlong(const GameManager& gm, God god) {
  const Square here = gm.activeWorker()->square();
  return gm.active().GodName == god &&
         gm.legal().first([&](const Action& a) { return a.from == here && a.otherFrom.set(); });
}
bool choosesFollower(const GameManager& gm) { return gm.GodProteusPlayerId == -1 && takesAlong(gm, God::Proteus); }
bool mayDrag(const GameManager& gm) { return gm.GodScyllaPlayerId == -1 && takesAlong(gm, God::Scylla); }
bool drags(const GameManager& gm) { return gm.GodScyllaPlayerId != -1; }

// He can't go anywhere, but his power can be used.
template <bool (*may)(const GameManager&)>
bool only(const GameManager& gm) {
  return may(gm) && !marked(gm).steps;
}

bool hasMoved(const GameManager& gm) { return gm.GodArtemisNumberofMovement > 0; }
bool runs(const GameManager& gm) {
  return gm.HeroAtalantaWantsToMoveFast[std::size_t(gm.activeplayer)] && !hasMoved(gm);
}
bool otherMoves(const GameManager& gm) {
  const God god = gm.active().GodName;
  return hasMoved(gm) && (god == God::Terpsichore || god == God::CastorPollux);
}
bool bothMove(const GameManager& gm) { return gm.GodCastorPolluxBothMove; }
bool bothBuild(const GameManager& gm) { return gm.GodCastorPolluxBothBuild; }
bool mayEndMove(const GameManager& gm) { return hasMoved(gm) && offers(gm, PowerButton::EndMove); }
bool mayHandOn(const GameManager& gm) { return mayEndMove(gm) && gm.moves().otherFollows(); }
bool heldBack(const GameManager& gm) { return PowerBehindStep(gm, *gm.activeWorker()).english; }
bool notUp(const GameManager& gm) { return gm.legal().awaiting("but not up"); }

bool movesTalus(const GameManager& gm) { return gm.legal().any(ActionKind::Exchange); }
bool choosesOwn(const GameManager& gm) { return !gm.activeWorker()->NemesisPawnSelected; }

// --- What the player does next. Of each step, the first row that fits.

struct Row {
  Step step;                         // of the selected worker; None: nobody is selected
  bool (*when)(const GameManager&);  // null: else
  const char *english, *italian;     // null: the power that holds the worker back
};
constexpr Row kRows[] = {
    {Step::None, controls, "SELECT ONE OF YOUR OPPONENT'S WORKERS", "SCEGLI UN LAVORATORE AVVERSARIO"},
    {Step::None, mayControl, "SELECT A WORKER, OR CONTROL AN OPPONENT'S",
     "SCEGLI UN LAVORATORE, O CONTROLLA L'AVVERSARIO"},
    {Step::None, mayStay, "SELECT A WORKER, OR BUILD AT ONCE", "SCEGLI UN LAVORATORE, O COSTRUISCI SUBITO"},
    {Step::None, mayPlace, "SELECT A WORKER, OR PLACE A NEW ONE", "SCEGLI UN LAVORATORE, O PIAZZANE UNO NUOVO"},
    {Step::None, mayLure, "SELECT A WORKER, OR TAP AN OPPONENT TO LURE IT",
     "SCEGLI UN LAVORATORE, O TOCCA CHI VUOI ATTIRARE"},
    {Step::None, mayBanish, "SELECT A WORKER TO MOVE, OR TO BANISH OPPONENTS",
     "SCEGLI CHI MUOVE, O CHI BANDISCE AVVERSARI"},
    {Step::None, bothMove, "MOVE BOTH WORKERS: SELECT THE FIRST", "MUOVI ENTRAMBI: SCEGLI IL PRIMO"},
    {Step::None, bothBuild, "BUILD WITH BOTH WORKERS: SELECT THE FIRST", "COSTRUISCI CON ENTRAMBI: SCEGLI IL PRIMO"},
    {Step::None, runs, "SELECT THE WORKER THAT RUNS", "SCEGLI IL LAVORATORE CHE CORRE"},
    {Step::None, mayUsePower, "SELECT A WORKER, OR USE YOUR POWER FIRST",
     "SCEGLI UN LAVORATORE, O PRIMA USA IL POTERE"},
    {Step::None, nullptr, "SELECT A WORKER", "SCEGLI UN LAVORATORE"},

    {Step::Move, choosesFollower, "TAP THE WORKER THAT FOLLOWS", "TOCCA IL LAVORATORE CHE SEGUE"},
    {Step::Move, only<mayBanish>, "TAP AN OPPONENT TO BANISH IT", "TOCCA UN AVVERSARIO DA BANDIRE"},
    {Step::Move, only<mayCarry>, "TAP AN OPPONENT TO CARRY", "TOCCA CHI VUOI TRAGHETTARE"},
    {Step::Move, only<mayDrag>, "TAP AN OPPONENT TO DRAG", "TOCCA CHI VUOI TRASCINARE"},
    {Step::Move, only<mayBuildFirst>, "BUILD FIRST", "PRIMA COSTRUISCI"},
    {Step::Move, only<mayUsePower>, "USE YOUR POWER", "USA IL TUO POTERE"},
    {Step::Move, mayBanish, "MOVE, OR TAP AN OPPONENT TO BANISH IT", "MUOVI, O TOCCA UN AVVERSARIO DA BANDIRE"},
    {Step::Move, mayCarry, "MOVE, OR FIRST TAP AN OPPONENT TO CARRY", "MUOVI, O PRIMA TOCCA CHI VUOI TRAGHETTARE"},
    {Step::Move, drags, "MOVE, AND DRAG IT ALONG", "MUOVI, E TRASCINALO CON TE"},
    {Step::Move, mayDrag, "MOVE, OR FIRST TAP AN OPPONENT TO DRAG", "MUOVI, O PRIMA TOCCA CHI VUOI TRASCINARE"},
    {Step::Move, runs, "MOVE AS MANY TIMES AS YOU LIKE", "MUOVI QUANTE VOLTE VUOI"},
    {Step::Move, mayHandOn, "MOVE AGAIN, OR GO ON: OTHER WORKER, THEN BUILD",
     "MUOVI ANCORA, O VAI AVANTI: L'ALTRO, POI COSTRUISCI"},
    {Step::Move, mayEndMove, "MOVE AGAIN, OR END THE MOVE", "MUOVI ANCORA, O TERMINA IL MOVIMENTO"},
    {Step::Move, otherMoves, "MOVE AGAIN, WITH THE OTHER WORKER", "MUOVI ANCORA, CON L'ALTRO LAVORATORE"},
    {Step::Move, notUp, "MOVE, BUT NOT UP", "MUOVI, MA SENZA SALIRE"},
    {Step::Move, mayStay, "MOVE, OR BUILD AT ONCE", "MUOVI, O COSTRUISCI SUBITO"},
    {Step::Move, mayBuildFirst, "MOVE, OR BUILD FIRST", "MUOVI, O PRIMA COSTRUISCI"},
    {Step::Move, mayUsePower, "MOVE, OR USE YOUR POWER FIRST", "MUOVI, O PRIMA USA IL TUO POTERE"},
    {Step::Move, heldBack, nullptr, nullptr},
    {Step::Move, hasMoved, "MOVE AGAIN", "MUOVI ANCORA"},
    {Step::Move, nullptr, "MOVE", "MUOVI"},
    {Step::FastMove, nullptr, "MOVE THE OTHER WORKER, OR BUILD NOW", "MUOVI L'ALTRO LAVORATORE, O COSTRUISCI"},

    {Step::BuildDome, nullptr, "USE YOUR POWER TO BUILD DOMES", "USA IL POTERE PER COSTRUIRE CUPOLE"},
    {Step::Destroy, nullptr, "REMOVE A BLOCK", "RIMUOVI UN BLOCCO"},
    {Step::RemoveBlock, nullptr, "REMOVE THE BLOCKS UNDER A WORKER", "RIMUOVI I BLOCCHI SOTTO UN LAVORATORE"},
    {Step::Eliminate, nullptr, "REMOVE AN OPPONENT'S WORKER", "RIMUOVI UN LAVORATORE AVVERSARIO"},
    {Step::Wind, nullptr, "TAP WHERE THE WIND SHOULD BLOW, OR SKIP", "TOCCA DOVE DEVE SOFFIARE IL VENTO, O RINUNCIA"},
    {Step::WindLull, nullptr, "CALM THE WIND, OR KEEP IT", "CALMA IL VENTO, O LASCIALO SOFFIARE"},
    {Step::Swap, choosesOwn, "TAP YOUR WORKER THAT SWAPS FIRST", "TOCCA IL TUO LAVORATORE DA SCAMBIARE"},
    {Step::Swap, nullptr, "TAP THE OPPONENT IT SWAPS WITH", "TOCCA CON CHI SI SCAMBIA"},
    {Step::Whirpool, nullptr, "PLACE A WHIRLPOOL", "PIAZZA UN MULINELLO"},
    {Step::LureSelected, nullptr, "TAP A WORKER TO LURE IT, TOO", "TOCCA CHI ALTRO VUOI ATTIRARE"},
    {Step::Corner, nullptr, "TAP THE CORNER IT GOES TO", "TOCCA L'ANGOLO IN CUI VA"},
    {Step::PlacePawn, nullptr, "PLACE A NEW WORKER", "PIAZZA UN NUOVO LAVORATORE"},
    {Step::Impersonate, nullptr, "CONTROL AN OPPONENT'S WORKER", "CONTROLLA UN AVVERSARIO"},
    {Step::Adonis, nullptr, "TAP YOUR WORKER THAT ATTRACTS", "TOCCA IL TUO LAVORATORE CHE ATTIRA"},
    {Step::Adonis2, nullptr, "TAP THE OPPONENT TO ATTRACT", "TOCCA L'AVVERSARIO DA ATTIRARE"},
    {Step::Talus, movesTalus, "MOVE TALUS", "MUOVI TALO"},
    {Step::Talus, nullptr, "PLACE TALUS", "PIAZZA TALO"},
};

// --- Builds

bool hasBuilt(const GameManager& gm) {
  if (gm.GodCastorPolluxBothBuild) return gm.GodDemeterNumberofBuild > 0;  // the last action may be the opponent's
  return gm.GodHephaestusNumberofBuild > 0 || parseAction(gm.lastAction()).builds();
}

// After the build of one worker it is the other one's turn.
bool otherFollows(const GameManager& gm) {
  const God god = gm.active().GodName;
  const bool alternate =
      god == God::CastorPollux || god == God::Terpsichore || (god == God::Poseidon && gm.GodPoseidonNumberofBuild == 1);
  return alternate && gm.otherWorker(gm.activeplayer, gm.activepawn);
}

bool otherMayBuild(const GameManager& gm) {
  const Square here = gm.activeWorker()->square();
  return gm.legal().first([&](const Action& a) { return a.builds() && a.builder.set() && a.builder != here; });
}

bool otherMayMove(const GameManager& gm) {
  const Square here = gm.activeWorker()->square();
  return gm.legal().awaiting(awaits::kBuildOrMoveAnother) && !bothBuild(gm) &&
         gm.legal().first([&](const Action& a) { return a.moves() && a.from != here; });
}

Sentence building(const GameManager& gm) {
  const God god = gm.active().GodName;
  const Takes takes = marked(gm);
  if (otherMayMove(gm))
    return takes.nothing() ? Sentence{"MOVE THE OTHER WORKER, TOO", "MUOVI ANCHE L'ALTRO LAVORATORE"}
                           : Sentence{"BUILD, OR MOVE THE OTHER WORKER INSTEAD", "COSTRUISCI, O MUOVI INVECE L'ALTRO"};
  if (takes.nothing())  // Limus lets nobody build a block
    return god == God::Selene ? Sentence{"USE YOUR POWER TO BUILD A DOME", "USA IL POTERE PER COSTRUIRE UNA CUPOLA"}
                              : Sentence{"USE YOUR POWER TO BUILD DOMES", "USA IL POTERE PER COSTRUIRE CUPOLE"};
  const bool again = hasBuilt(gm);
  if (bothBuild(gm) && !again) return {"BUILD WITH BOTH WORKERS", "COSTRUISCI CON ENTRAMBI I LAVORATORI"};
  const bool before =
      gm.GodPrometheusBuildBeforeMove || gm.HeroAchillesBuildBeforeMoveNow[std::size_t(gm.activeplayer)];
  if (!takes.blocks && (god == God::Asteria || god == God::Polyphemus))
    return {"BUILD A DOME ANYWHERE", "COSTRUISCI UNA CUPOLA DOVE VUOI"};
  if (again && !before && otherFollows(gm)) return {"BUILD WITH THE OTHER WORKER", "COSTRUISCI CON L'ALTRO LAVORATORE"};
  if (takes.blocks && again && !before) return {"BUILD AGAIN", "COSTRUISCI ANCORA"};
  Sentence words = !takes.domes    ? Sentence{"BUILD A BLOCK", "COSTRUISCI UN BLOCCO"}
                   : !takes.blocks ? Sentence{"BUILD A DOME", "COSTRUISCI UNA CUPOLA"}
                                   : Sentence{"BUILD A BLOCK OR A DOME", "COSTRUISCI UN BLOCCO O UNA CUPOLA"};
  if (before) words += {" BEFORE YOU MOVE", " PRIMA DI MUOVERE"};
  if (!before && otherMayBuild(gm)) words += {", WITH EITHER WORKER", ", CON CHI VUOI"};
  return words;
}

// The step may be left out: there is a button for it.
bool maySkip(const GameManager& gm) {
  constexpr PowerButton kSkips[] = {PowerButton::SkipBuild,      PowerButton::SkipDestroy,     PowerButton::SkipControl,
                                    PowerButton::SkipEliminate,  PowerButton::SkipWhirlpool,   PowerButton::SkipSwap,
                                    PowerButton::SkipLure,       PowerButton::SkipRemoveBlock, PowerButton::SkipToken,
                                    PowerButton::SkipPlaceWorker};
  return std::ranges::any_of(kSkips, [&](PowerButton button) { return offers(gm, button); });
}

// --- Before the first turn

Sentence placing(const GameManager& gm) {
  if (gm.legal().any(ActionKind::Wind))
    return {"TAP WHERE THE SIREN'S SONG LEADS TO", "TOCCA DOVE PORTA IL CANTO DELLA SIRENA"};
  if (!gm.legal().any(ActionKind::Place)) return {};
  if (gm.legal().awaiting("Female")) return {"PLACE YOUR FEMALE WORKER", "PIAZZA LA TUA LAVORATRICE"};
  return {"PLACE A WORKER", "PIAZZA UN LAVORATORE"};
}

// Whatever he does in this turn.
Sentence lost(const GameManager& gm) {
  if (FifthTowerLoses(gm)) return {"CHRONUS: A FIFTH COMPLETE TOWER WINS", "CRONO: UNA QUINTA TORRE COMPLETA VINCE"};
  return {"NO TURN CAN BE COMPLETED: RESIGN", "NON PUOI COMPLETARE IL TURNO: ARRENDITI"};
}

Sentence ofPerson(const GameManager& gm) {
  const PawnManager* worker = gm.activeWorker();
  Step step = worker ? worker->Status : Step::None;
  if (gm.legal().awaiting(awaits::kGaeaWorker))
    step = Step::PlacePawn;
  else if (gm.activeplayer == -1)
    return placing(gm);
  else if (gm.ICanOnlyResign)
    return lost(gm);
  else if (!gm.OrvuUndoDone && gm.mustLoseThisTurn())
    return {"THIS TURN CANNOT BE FINISHED: UNDO", "IL TURNO NON PUÒ FINIRE COSÌ: ANNULLA"};
  Sentence words;
  if (step == Step::Build) {
    words = building(gm);
  } else {
    const auto row =
        std::ranges::find_if(kRows, [&](const Row& r) { return r.step == step && (!r.when || r.when(gm)); });
    const runtime::Words reason = worker ? PowerBehindStep(gm, *worker) : runtime::Words{};
    if (row != std::end(kRows))
      words = row->english ? Sentence{row->english, row->italian}
                           : Sentence{runtime::upper(reason.english), runtime::upper(reason.italian)};
  }
  if (!words.english.empty() && maySkip(gm)) words += {", OR SKIP", ", O RINUNCIA"};
  return words;
}

const CharacterSelectData& godOf(const Player& player) {
  const CharacterSelectRecord& list = GodList();
  return list.data.at(std::size_t(list.getID(namesOf(player.StaticGodName).list)));
}

Sentence thinking(const Player& player) {
  if (player.StaticGodName == God::Mortal) return {"THE COMPUTER IS PLAYING", "IL COMPUTER STA GIOCANDO"};
  const CharacterSelectData& god = godOf(player);
  return {runtime::upper(god.nameENG) + (god.isSeveral() ? " ARE PLAYING" : " IS PLAYING"),
          runtime::upper(god.inItalian()) + (god.isSeveral() ? " STANNO GIOCANDO" : " STA GIOCANDO")};
}

}  // namespace

std::string RibbonWords(const GameManager& gm) {
  if (!gm.engineStarted() || gm.GameEnd || gm.legal().mover < 0 || gm.m_Players.empty()) return "";
  Sentence words;
  const int decider = gm.decider();
  if (gm.GodMedusaDone && gm.busy)
    return runtime::localized("MEDUSA TURNS WORKERS TO STONE", "MEDUSA TRASFORMA IN PIETRA I LAVORATORI");
  // The engine knows the next player while the last block still falls, and before the hourglass runs.
  const int acting = gm.activeplayer != -1 ? gm.controller() : gm.activeplayerplacingpawn;
  if (gm.stepUnderWay() && acting != -1 && acting != decider) return "";
  const Player& player = gm.m_Players[std::size_t(decider < 0 ? gm.mover() : decider)];
  const HourglassCountdown& hourglass = gm.CTC->countdown(gm.CTC->player);
  if (hourglass.isRunning && gm.CTC->undoIsMine())
    words = {"HOURGLASS: UNDO. ANYWHERE ELSE: GO ON", "CLESSIDRA: ANNULLA. ALTROVE: CONTINUA"};
  else if (player.isCPU)
    words = thinking(player);
  else if (gm.Multiplayer && !gm.MayActHere())
    words = {"YOUR OPPONENT IS PLAYING", "STA GIOCANDO IL TUO AVVERSARIO"};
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
      {Ending::ThirdLevel, "a Worker stands on the third level", "un Lavoratore è salito al terzo livello"},
      {Ending::MovedDown, "a Worker came down two levels or more", "un Lavoratore è sceso di due livelli o più"},
      {Ending::Neighbours, "two Workers in love, side by side", "due Lavoratori innamorati, uno accanto all'altro"},
      {Ending::Prophecy, "the prophecy has come true", "la profezia si è avverata"},
      {Ending::FiveTowers, "five complete towers stand", "ci sono cinque torri complete"},
      {Ending::NoMove, "no legal move was left", "non restava alcuna mossa legale"},
      {Ending::NoWorker, "no Worker was left", "non restava alcun Lavoratore"},
      {Ending::GaveUp, "the opponent gave up", "l'avversario si è arreso"},
      {Ending::TimeUp, "time was up", "il tempo è scaduto"},
  };
  if (gm.ended == Ending::Draw)
    return runtime::localized("Nobody could win any more: a draw", "Nessuno poteva più vincere: pari");
  const auto reason = std::ranges::find(kReasons, gm.ended, &Reason::ending);
  const auto winner = std::ranges::find_if(gm.m_Players, &Player::isWinner);
  if (reason == std::end(kReasons) || winner == gm.m_Players.end()) return "";
  const CharacterSelectData& god = godOf(*winner);
  const auto place = winner - gm.m_Players.begin();
  const bool several = god.isSeveral() && !gm.Multiplayer;
  Sentence name{god.nameENG, god.inItalian()};
  if (gm.Multiplayer) {
    name = {winner->PlayerName, winner->PlayerName};
  } else if (winner->StaticGodName == God::Mortal) {  // a person against the computer is "you"
    const bool computerWon = gm.isRealComputer(int(place));
    const bool alone = computerWon != gm.isRealComputer(int(1 - place));
    if (alone && !computerWon)
      return runtime::localized(std::string("You win: ") + reason->english,
                                std::string("Hai vinto: ") + reason->italian);
    const std::string number = std::to_string(place + 1);
    name = alone ? Sentence{"The computer", "il computer"} : Sentence{"Player " + number, "il giocatore " + number};
  }
  return runtime::localized(name.english + (several ? " win: " : " wins: ") + reason->english,
                            (several ? "Vincono " : "Vince ") + name.italian + ": " + reason->italian);
}
