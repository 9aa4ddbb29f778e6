#include "match/turn/match_end.h"

#include <utility>

#include "match/game_manager.h"
#include "match/services/challenges.h"
#include "match/services/panel.h"
#include "match/services/reports.h"
#include "match/table/god_dealer.h"
#include "match/turn/power_behind.h"
#include "match/turn/turn_change.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/victory.h"

using Show = PawnAnimationController;

namespace {

// The first of them says why.
void tellStuck(const Player& player, std::string reason) {
  for (const PawnManager* w : player.m_Pawns)
    if (w) Show::PlayNoMovesNotification(w->object(), std::exchange(reason, ""));
}

}  // namespace

// --- Out of the match

void MatchEnd::RemovePawnAllPawn(int playerid) {
  for (PawnManager* w : takenOff(playerid)) gm.start(Show::DestroyPawn(w->object()));
}

void MatchEnd::strikeOut(int playerid) {
  for (PawnManager* w : takenOff(playerid)) w->object().add<GrayscaleEffect>();
}

std::vector<PawnManager*> MatchEnd::takenOff(int playerid) {
  Player& player = gm.m_Players[std::size_t(playerid)];
  std::vector<PawnManager*> workers;
  for (PawnManager* w : player.m_Pawns)
    if (w) workers.push_back(w);
  for (PawnManager* w : workers) w->setSquare(kNoSquare);
  player.m_Pawns.clear();
  player.isKilled = true;
  return workers;
}

bool MatchEnd::CheckIfOnlyPlayerAlive(int playerid) const {
  for (std::size_t p = 0; p < gm.m_Players.size(); ++p)
    if (int(p) != playerid && !gm.m_Players[p].isKilled && !gm.m_Players[p].m_Pawns.empty()) return false;
  return true;
}

std::string MatchEnd::cannotFinish() const {
  return runtime::say("Player {} cannot finish this turn.", {std::to_string(gm.activeplayer + 1)});
}

void MatchEnd::declareWinner(int playerid, Ending why, const PawnManager* hero) {
  Player& winner = gm.m_Players[std::size_t(playerid)];
  winner.isWinner = true;
  gm.ended = why;
  if (gm.m_TextMessage) gm.m_TextMessage->text = "Player " + std::to_string(playerid + 1) + " is the winner!";
  gm.gods().ShowGodCard();
  for (PawnManager* w : winner.m_Pawns)
    if (w) gm.start(celebrate(w->object(), !hero || w == hero));
  gm.GameEnd = true;
  if (!gm.Multiplayer) return;
  gm.reports().UpdateElo(false);
  gm.reports().CountVictory(playerid);
}

runtime::Sequence MatchEnd::celebrate(runtime::Ref<runtime::Object> winner, bool hero) {
  const Busy celebrating(gm.celebrating);
  runtime::Sequence victory = Show::VictoryPawn(winner, hero);
  co_await std::move(victory);
}

void MatchEnd::declareDraw() {
  if (gm.m_TextMessage) gm.m_TextMessage->text = "It's a Draw!";
  gm.GameEnd = true;
  gm.ended = Ending::Draw;
}

// --- Giving up

void MatchEnd::tellResignation() {
  const std::string who = gm.active().isCPU ? gm.computerName() : "Human";
  gm.applyIfLegal("Resign");  // in mid-turn the engine doesn't know the word
  gm.panel().StopAllPawnSelected();
  gm.Logger(who + " - Resign (" + gm.legal().description + ")");
}

void MatchEnd::offerUndo(const std::string& message, const char* resetLine) {
  const std::string reason = PowerBehindTurn(gm);
  gm.popupWithReset(reason.empty() ? message : reason, resetLine);
}

void MatchEnd::resignActivePlayer(Ending why) {
  const int loser = gm.controller();
  tellResignation();
  strikeOut(loser);
  declareWinner(Match::other(loser), why);
}

bool MatchEnd::isBeyondUndo() const { return gm.legal().onlyResign() && (gm.ICanOnlyResign || gm.GaeaPlacedPawn); }

void MatchEnd::deadEnd(const std::string& message, const char* resetLine) {
  if (isBeyondUndo()) return resignActivePlayer(Ending::NoMove);
  if (!gm.MayActHere()) return;
  offerUndo(message, resetLine);
  gm.hideButton(PowerButton::DomeToggle);
  gm.hideButton(PowerButton::BuildDome);
  gm.letGo();
}

void MatchEnd::Resign() {
  if (gm.GameEnd || gm.activeplayer == -1) return;
  // A person in a dead end could still have taken his turn back.
  const bool hadToLose = gm.mustLoseThisTurn() && (gm.ICanOnlyResign || gm.active().isCPU || isBeyondUndo());
  const Ending why = !hadToLose ? Ending::GaveUp : gm.active().m_Pawns.empty() ? Ending::NoWorker : Ending::NoMove;
  // The engine hears of it at the end of a turn: it is played out somehow.
  const std::string who = gm.active().isCPU ? gm.computerName() : "Human";
  const int mover = gm.mover();
  constexpr int kLongestTurn = 20;
  for (int i = 0; i < kLongestTurn && gm.mover() == mover && !gm.legal().contains("Resign"); ++i) {
    const std::string action = gm.legal().front().text;
    gm.applyAction(action);
    gm.Logger(gm.logLine(who, "Resigning", action));
  }
  resignActivePlayer(why);
}

// --- At the start of a turn

bool MatchEnd::letGoWhoCannotPlay() {
  for (std::size_t resigned = 0; gm.legal().onlyResign() && !gm.GameEnd; ++resigned) {
    if (resigned == gm.m_Players.size()) declareDraw();
    if (!gm.GameEnd) resignAtTurnStart();
  }
  checkMustLose();
  if (gm.legal().drawn && !gm.GameEnd) declareDraw();
  return !gm.GameEnd && forcedPass();
}

void MatchEnd::resignAtTurnStart() {
  // Some powers win without a step: the engine has named the winner already.
  const int loser = gm.legal().winner == -1 ? gm.mover() : Match::other(gm.legal().winner);
  const int opponent = Match::other(loser);
  const God god = gm.m_Players[std::size_t(opponent)].GodName;
  const Player& player = gm.m_Players[std::size_t(loser)];
  gm.activeplayer = loser;
  const std::string reason = PowerBehindTurn(gm);
  tellResignation();

  const bool caught = takenByMaenads(loser);
  const bool hasWorkers = !player.m_Pawns.empty();
  const bool chronusWon = gm.isPlayingGod(God::Chronus) && gm.GodChronusNumberofDomes >= 5;
  if (god != God::Maenads && !chronusWon) tellStuck(player, reason);
  // The challenge of some powers is to leave the opponent without a legal turn.
  const bool held = god == God::Aphrodite || god == God::Hades || god == God::Hippolyta;
  if (hasWorkers ? held : god == God::Maenads) gm.challenges().unlock(god, opponent);
  if (hasWorkers) strikeOut(loser);

  gm.activeplayer = opponent;
  gm.turn().PrepareNewTurn();
  if (!CheckIfOnlyPlayerAlive(opponent)) return;
  declareWinner(opponent, chronusWon   ? Ending::FiveTowers
                          : caught     ? Ending::Caught
                          : hasWorkers ? Ending::NoMove
                                       : Ending::NoWorker);
}

// A worker halfway between the two Maenads is torn to pieces; the others just go.
bool MatchEnd::takenByMaenads(int loser) {
  const Player& maenads = gm.m_Players[std::size_t(Match::other(loser))];
  if (maenads.GodName != God::Maenads || maenads.m_Pawns.size() != 2) return false;
  PawnManager *first = maenads.m_Pawns[0], *second = maenads.m_Pawns[1];
  PawnManager* victim = gm.workerAt({(first->x + second->x) / 2, (first->z + second->z) / 2});
  if (!victim || gm.WhoIsThisPawnOwner(victim->square()) != loser) return false;

  // Else he had no move, and only stood near the middle.
  const Square at = victim->square(), one = first->square(), other = second->square();
  const bool between = at.touches(one) && other - at == at - one;
  gm.start(tear(victim->object(), first->object(), second->object()));
  playEffect("event:/SFX/Musical/Maenads");
  std::erase(gm.m_Players[std::size_t(loser)].m_Pawns, victim);
  strikeOut(loser);
  return between;
}

runtime::Sequence MatchEnd::tear(runtime::Ref<runtime::Object> victim, runtime::Ref<runtime::Object> first,
                                 runtime::Ref<runtime::Object> second) {
  const Busy busy(gm.busy);
  runtime::Sequence whirl = Show::SpawnMaenadsAbility(first, second, victim);
  co_await std::move(whirl);
}

// Told at once, so that nobody plays on in vain. He may look for himself, and resigns with the button.
void MatchEnd::checkMustLose() {
  gm.ICanOnlyResign = gm.mustLoseThisTurn();
  if (!gm.ICanOnlyResign) return gm.hideButton(PowerButton::Resign);
  if (gm.GameEnd) return;
  if (gm.active().isCPU || gm.active().m_Pawns.empty() || gm.turn().hasNothingToTry()) {
    tellStuck(gm.active(), PowerBehindTurn(gm));
    return Resign();
  }
  if (gm.Multiplayer && gm.LocalPlayerId != gm.activeplayer) return;
  gm.popup(
      FifthTowerLoses(gm)
          ? PowerBehindTurn(gm) + runtime::say(".\nEvery turn that is left completes it.")
          : runtime::say("No move lets you finish this turn. You may try, but in the end you will have to resign.") +
                "\n" + PowerBehindTurn(gm));
  gm.showButton(PowerButton::Resign);
}

// A computer passes with its workers as it moves with them.
bool MatchEnd::forcedPass() {
  const Player& player = gm.active();
  if (!gm.legal().onlyPass() || (player.isCPU && !player.m_Pawns.empty())) return false;
  gm.applyAction("Pass");
  gm.panel().StopAllPawnSelected();
  gm.Logger("CORNER CASE - Need to Pass - Pass= (" + gm.legal().description + ")");
  if (gm.legal().onlyResign()) resignActivePlayer(Ending::NoMove);
  return !gm.GameEnd;
}
