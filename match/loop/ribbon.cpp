#include "match/loop/ribbon.h"

#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/gods_list.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/table/indicators.h"
#include "match/table/undo.h"
#include "match/turn/hourglass.h"
#include "match/turn/move_flow.h"
#include "match/turn/power_behind.h"
#include "match/turn/turn_change.h"
#include "runtime/app.h"
#include "runtime/words.h"

using runtime::say;
using runtime::Words;

namespace {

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
    if (!gm.indicators().markedSince(s)) return;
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
  return gm.active().GodName == God::Charon && gm.legal().first([&](const Action& a) {
    return a.is(ActionKind::Force) && gm.indicators().markedSince(a.from);
  });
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

// None of his own can do anything, but his power can be used.
template <bool (*may)(const GameManager&)>
bool nobodyBut(const GameManager& gm) {
  const auto waits = [&](const PawnManager* w) { return w && gm.turn().mayBeChosen(*w); };
  return may(gm) && std::ranges::none_of(gm.active().m_Pawns, waits);
}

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
bool mayBuildAfterAll(const GameManager& gm) { return gm.moves().mayBuildAfterAll(); }
bool bothMove(const GameManager& gm) { return gm.GodCastorPolluxBothMove; }
bool bothBuild(const GameManager& gm) { return gm.GodCastorPolluxBothBuild; }
bool mayEndMove(const GameManager& gm) { return hasMoved(gm) && offers(gm, PowerButton::EndMove); }
bool mayBuildNow(const GameManager& gm) { return mayEndMove(gm) && gm.active().GodName == God::Hermes; }
bool mayHandOn(const GameManager& gm) { return mayBuildNow(gm) && gm.moves().handsOn(); }
bool mayMoveOther(const GameManager& gm) {
  const PawnManager* other = gm.otherWorker(gm.activeplayer, gm.activepawn);
  return mayBuildNow(gm) && other && gm.moves().handsOnTo(*other);
}
bool heldBack(const GameManager& gm) { return !PowerBehindStep(gm, *gm.activeWorker()).empty(); }
bool calledBack(const GameManager& gm) { return mayHandOn(gm) && !gm.legal().contains("Pass") && heldBack(gm); }
bool notUp(const GameManager& gm) { return gm.legal().awaiting("but not up"); }

bool mayEndLure(const GameManager& gm) { return offers(gm, PowerButton::SkipLure); }
bool movesTalus(const GameManager& gm) { return gm.legal().any(ActionKind::Exchange); }
bool choosesOwn(const GameManager& gm) { return !gm.activeWorker()->NemesisPawnSelected; }

// --- What the player does next. Of each step, the first row that fits.

struct Row {
  Step step;                         // of the selected worker; None: nobody is selected
  bool (*when)(const GameManager&);  // null: else
  Words words;                       // none: the power that holds the worker back
};
constexpr Row kRows[] = {
    {Step::None, controls, Words("SELECT ONE OF YOUR OPPONENT'S WORKERS")},
    {Step::None, nobodyBut<mayControl>, Words("CONTROL AN OPPONENT'S WORKER")},
    {Step::None, nobodyBut<mayPlace>, Words("PLACE A NEW WORKER")},
    {Step::None, nobodyBut<mayLure>, Words("TAP AN OPPONENT TO LURE IT")},
    {Step::None, nobodyBut<mayUsePower>, Words("USE YOUR POWER")},
    {Step::None, mayControl, Words("SELECT A WORKER, OR CONTROL AN OPPONENT'S")},
    {Step::None, mayStay, Words("SELECT A WORKER, OR BUILD NOW")},
    {Step::None, mayPlace, Words("SELECT A WORKER, OR PLACE A NEW ONE")},
    {Step::None, mayLure, Words("SELECT A WORKER, OR TAP AN OPPONENT TO LURE IT")},
    {Step::None, mayBanish, Words("SELECT A WORKER, OR TAP AN OPPONENT TO BANISH IT")},
    {Step::None, bothMove, Words("MOVE BOTH WORKERS: SELECT THE FIRST")},
    {Step::None, bothBuild, Words("BUILD WITH BOTH WORKERS: SELECT THE FIRST")},
    {Step::None, runs, Words("SELECT THE WORKER THAT RUNS")},
    {Step::None, mayUsePower, Words("SELECT A WORKER, OR USE YOUR POWER FIRST")},
    {Step::None, nullptr, Words("SELECT A WORKER")},

    {Step::Move, choosesFollower, Words("TAP WHO FOLLOWS, OR THE MOVER TO CHOOSE AGAIN")},
    {Step::Move, only<mayBanish>, Words("TAP AN OPPONENT TO BANISH IT")},
    {Step::Move, only<mayCarry>, Words("TAP AN OPPONENT TO CARRY")},
    {Step::Move, only<mayDrag>, Words("TAP AN OPPONENT TO DRAG")},
    {Step::Move, only<mayBuildFirst>, Words("BUILD FIRST")},
    {Step::Move, only<mayUsePower>, Words("USE YOUR POWER")},
    {Step::Move, only<mayLure>, Words("TAP AN OPPONENT TO LURE IT")},
    {Step::Move, mayLure, Words("MOVE, OR TAP AN OPPONENT TO LURE IT")},
    {Step::Move, mayBanish, Words("MOVE, OR TAP AN OPPONENT TO BANISH IT")},
    {Step::Move, mayCarry, Words("MOVE, OR FIRST TAP AN OPPONENT TO CARRY")},
    {Step::Move, drags, Words("MOVE, AND DRAG IT ALONG")},
    {Step::Move, mayDrag, Words("MOVE, OR FIRST TAP AN OPPONENT TO DRAG")},
    {Step::Move, runs, Words("MOVE AS MANY TIMES AS YOU LIKE")},
    {Step::Move, calledBack, Words()},
    {Step::Move, mayHandOn, Words("MOVE AGAIN, OR GO ON: OTHER WORKER, THEN BUILD")},
    {Step::Move, mayMoveOther, Words("MOVE AGAIN, TAP THE OTHER WORKER, OR BUILD NOW")},
    {Step::Move, mayBuildNow, Words("MOVE AGAIN, OR BUILD NOW")},
    {Step::Move, mayEndMove, Words("MOVE AGAIN, OR END THE MOVE")},
    {Step::Move, mayBuildAfterAll, Words("MOVE THIS ONE, TOO, OR TAP THE FIRST TO BUILD")},
    {Step::Move, otherMoves, Words("MOVE AGAIN, WITH THE OTHER WORKER")},
    {Step::Move, notUp, Words("MOVE, BUT NOT UP")},
    {Step::Move, mayStay, Words("MOVE, OR BUILD NOW")},
    {Step::Move, mayBuildFirst, Words("MOVE, OR BUILD FIRST")},
    {Step::Move, mayUsePower, Words("MOVE, OR USE YOUR POWER FIRST")},
    {Step::Move, heldBack, Words()},
    {Step::Move, hasMoved, Words("MOVE AGAIN")},
    {Step::Move, nullptr, Words("MOVE")},
    {Step::FastMove, nullptr, Words("MOVE THE OTHER WORKER, OR BUILD NOW")},

    {Step::BuildDome, nullptr, Words("USE YOUR POWER TO BUILD DOMES")},
    {Step::Destroy, nullptr, Words("REMOVE A BLOCK, OR KEEP THEM ALL")},
    {Step::RemoveBlock, nullptr, Words("REMOVE THE BLOCKS UNDER A WORKER, OR KEEP THEM")},
    {Step::Eliminate, nullptr, Words("REMOVE AN OPPONENT'S WORKER, OR SPARE IT")},
    {Step::Wind, nullptr, Words("TAP WHERE THE WIND SHOULD BLOW, OR SKIP")},
    {Step::WindLull, nullptr, Words("CALM THE WIND, OR KEEP IT")},
    {Step::Swap, choosesOwn, Words("TAP YOUR WORKER THAT SWAPS FIRST")},
    {Step::Swap, nullptr, Words("TAP THE OPPONENT IT SWAPS WITH")},
    {Step::Whirpool, nullptr, Words("PLACE A WHIRLPOOL")},
    {Step::LureSelected, mayEndLure, Words("LURE ANOTHER, TOO, OR SKIP AND BUILD")},
    {Step::LureSelected, nullptr, Words("TAP A WORKER TO LURE IT, TOO")},
    {Step::Corner, nullptr, Words("TAP THE CORNER IT GOES TO")},
    {Step::PlacePawn, nullptr, Words("PLACE A NEW WORKER")},
    {Step::Impersonate, nullptr, Words("CONTROL AN OPPONENT'S WORKER")},
    {Step::Adonis, nullptr, Words("TAP YOUR WORKER THAT ATTRACTS")},
    {Step::Adonis2, nullptr, Words("TAP THE OPPONENT TO ATTRACT")},
    {Step::Talus, movesTalus, Words("MOVE TALUS")},
    {Step::Talus, nullptr, Words("PLACE TALUS")},
};

// --- Builds

// In this turn, and hasn't moved since. The last action may be Gaea's answer to a dome.
bool hasBuilt(const GameManager& gm) {
  if (gm.GodHephaestusNumberofBuild > 0) return true;
  const std::vector<std::string>& played = gm.api().history;
  for (std::size_t i = played.size(); i > gm.undo().turnBegan(); --i) {
    const Action a = parseAction(played[i - 1]);
    if (a.builds() || a.moves()) return a.builds();
  }
  return false;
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

std::string building(const GameManager& gm) {
  const God god = gm.active().GodName;
  const Takes takes = marked(gm);
  if (otherMayMove(gm))
    return takes.nothing() ? say("MOVE THE OTHER WORKER, TOO") : say("BUILD, OR MOVE THE OTHER WORKER, TOO");
  if (takes.nothing())  // Limus lets nobody build a block
    return god == God::Selene ? say("USE YOUR POWER TO BUILD A DOME") : say("USE YOUR POWER TO BUILD DOMES");
  const bool again = hasBuilt(gm);
  if (bothBuild(gm) && !again) return say("BUILD WITH BOTH WORKERS");
  const bool before =
      gm.GodPrometheusBuildBeforeMove || gm.HeroAchillesBuildBeforeMoveNow[std::size_t(gm.activeplayer)];
  if (!takes.blocks && (god == God::Asteria || god == God::Polyphemus)) return say("BUILD A DOME ANYWHERE");
  if (again && !before && otherFollows(gm)) return say("BUILD WITH THE OTHER WORKER");
  if (takes.blocks && again && !before) return say("BUILD AGAIN");
  std::string words = !takes.domes    ? say("BUILD A BLOCK")
                      : !takes.blocks ? say("BUILD A DOME")
                                      : say("BUILD A BLOCK OR A DOME");
  if (before) return say("{} BEFORE YOU MOVE", {words});
  return otherMayBuild(gm) ? say("{}, WITH EITHER WORKER", {words}) : words;
}

// The step may be left out: there is a button for it. One that isn't called SKIP is named by the step's own words.
bool maySkip(const GameManager& gm) {
  constexpr PowerButton kSkips[] = {PowerButton::SkipBuild, PowerButton::SkipControl, PowerButton::SkipWhirlpool,
                                    PowerButton::SkipSwap,  PowerButton::SkipToken,   PowerButton::SkipPlaceWorker};
  return std::ranges::any_of(kSkips, [&](PowerButton button) { return offers(gm, button); });
}

// --- Before the first turn

std::string placing(const GameManager& gm) {
  if (gm.legal().any(ActionKind::Wind)) return say("TAP WHERE THE SIREN'S SONG LEADS TO");
  if (!gm.legal().any(ActionKind::Place)) return {};
  if (gm.legal().awaiting("Female")) return say("PLACE YOUR FEMALE WORKER, WITH THE WREATH");
  return say("PLACE A WORKER");
}

// Whatever he does in this turn.
std::string lost(const GameManager& gm) {
  if (FifthTowerLoses(gm)) return say("CHRONUS: A FIFTH COMPLETE TOWER WINS");
  return say("NO TURN CAN BE COMPLETED: RESIGN");
}

std::string ofPerson(const GameManager& gm) {
  const PawnManager* worker = gm.activeWorker();
  Step step = worker ? worker->Status : Step::None;
  if (gm.legal().awaiting(awaits::kGaeaWorker))
    step = Step::PlacePawn;
  else if (gm.activeplayer == -1)
    return placing(gm);
  else if (gm.ICanOnlyResign)
    return lost(gm);
  else if (!gm.OrvuUndoDone && gm.legal().onlyPass())
    return "";  // the match passes by itself
  else if (!gm.OrvuUndoDone && gm.mustLoseThisTurn())
    return say("THIS TURN CANNOT BE FINISHED: UNDO");
  std::string words;
  if (step == Step::Build) {
    words = building(gm);
  } else {
    const auto row =
        std::ranges::find_if(kRows, [&](const Row& r) { return r.step == step && (!r.when || r.when(gm)); });
    if (row != std::end(kRows))
      words = row->words.empty() ? runtime::upper(say(PowerBehindStep(gm, *worker))) : say(row->words);
  }
  return !words.empty() && maySkip(gm) ? say("{}, OR SKIP", {words}) : words;
}

std::string thinking(const Player& player) {
  if (player.StaticGodName == God::Mortal) return say("THE COMPUTER IS PLAYING");
  const CharacterSelectData& god = entryOf(player.StaticGodName);
  return say(god.isSeveral() ? Words("{} ARE PLAYING") : Words("{} IS PLAYING"), {runtime::upper(god.inSentence())});
}

}  // namespace

std::string RibbonWords(const GameManager& gm) {
  if (!gm.engineStarted() || gm.GameEnd || gm.legal().mover < 0 || gm.m_Players.empty()) return "";
  std::string words;
  const int decider = gm.decider();
  if (gm.GodMedusaDone && gm.busy) return say("MEDUSA TURNS WORKERS TO STONE");
  if (const PawnManager* worker = gm.activeWorker(); worker && worker->Status == Step::Luring)
    return say("THE SIREN LURES A WORKER");
  if (gm.turnIsPassing()) return "";
  const Player& player = gm.m_Players[std::size_t(decider < 0 ? gm.mover() : decider)];
  const HourglassCountdown& hourglass = gm.CTC->countdown(gm.CTC->player);
  if (hourglass.isRunning && gm.CTC->undoIsMine())
    words = say("HOURGLASS: UNDO. ANYWHERE ELSE: GO ON");
  else if (player.isCPU)
    words = thinking(player);
  else if (gm.Multiplayer && !gm.MayActHere())
    words = say("YOUR OPPONENT IS PLAYING");
  else if (!gm.stepUnderWay() && !gm.CountDownStarted)
    words = ofPerson(gm);
  return words;
}

std::string ResultWords(const GameManager& gm) {
  struct Reason {
    Ending ending;
    Words words;
  };
  static constexpr Reason kReasons[] = {
      {Ending::ThirdLevel, Words("a Worker stands on the third level")},
      {Ending::MovedDown, Words("a Worker came down two levels or more")},
      {Ending::Neighbours, Words("two Workers in love, side by side")},
      {Ending::Prophecy, Words("the prophecy has come true")},
      {Ending::FiveTowers, Words("five complete towers stand")},
      {Ending::NoMove, Words("no legal move was left")},
      {Ending::NoWorker, Words("no Worker was left")},
      {Ending::Caught, Words("a Worker was caught in the middle")},
      {Ending::GaveUp, Words("the opponent gave up")},
      {Ending::TimeUp, Words("time was up")},
  };
  if (gm.ended == Ending::Draw) return say("The match has become too long: a draw");
  const auto reason = std::ranges::find(kReasons, gm.ended, &Reason::ending);
  const int place = gm.winner();
  if (reason == std::end(kReasons) || place == -1) return "";
  const Player& winner = gm.m_Players[std::size_t(place)];
  const CharacterSelectData& god = entryOf(winner.StaticGodName);
  const bool several = god.isSeveral() && !gm.Multiplayer;
  std::string name = god.inSentence();
  if (gm.Multiplayer) {
    name = winner.PlayerName;
  } else if (winner.StaticGodName == God::Mortal) {  // a person against the computer is "you"
    const bool computerWon = gm.isRealComputer(place);
    const bool alone = computerWon != gm.isRealComputer(1 - place);
    if (alone && !computerWon) return say("You win: {}", {say(reason->words)});
    name = alone ? say(Words("The computer", "in a sentence"))
                 : say(Words("Player {}", "in a sentence"), {std::to_string(place + 1)});
  }
  return say(several ? Words("{} win: {}") : Words("{} wins: {}"), {name, say(reason->words)});
}
