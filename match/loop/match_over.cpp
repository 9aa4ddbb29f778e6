// The end of a match on screen, and what is said to a player who can't go on.
#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"
#include "match/loop/prompts.h"
#include "match/services/end_menus.h"
#include "match/services/online.h"
#include "match/services/panel.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

// --- A turn that can't be completed

// The player to move is a person at this device, and in the middle of a turn.
bool Prompts::decidesHere() const {
  return gm.activeplayer != -1 && gm.mover() == gm.activeplayer && !gm.GameEnd && !gm.OrvuUndoDone &&
         !gm.active().isCPU && (!gm.Multiplayer || gm.LocalPlayerId == gm.activeplayer);
}

void Prompts::resignPopups() {
  if (gm.PopupActive || !decidesHere()) return;
  const bool lost = gm.mustLoseThisTurn();
  if (gm.ICanOnlyResign && !lost) return offerReset("Reset Invoked - Point 5");
  if (gm.ICanOnlyResign || !lost) return;
  if (!gm.GaeaPlacedPawn || !gm.legal().onlyResign()) return offerReset("Reset Invoked - Point 6");
  // Gaea's worker was the last choice. When no other one would have helped, an undo wouldn't either.
  if (!wasLostBefore()) return;
  if (gm.Multiplayer)
    gm.online().send(Cmd::Resign);
  else
    gm.ending().resignActivePlayer();
}

void Prompts::offerReset(std::string_view logLine) {
  if (gm.app().find("PopupMessagePrefab(Clone)")) return;
  gm.popupWithReset(gm.LocPlayer + std::to_string(gm.activeplayer + 1) + gm.LocPopup2, std::string(logLine));
  gm.releaseSelection();
}

bool Prompts::wasLostBefore() const {
  const auto trial = gm.api().clone();
  trial->undo();
  const auto isLost = [&](const ::api::MoveDescriptor& other) {
    trial->applyMove(other.move);
    const auto next = trial->getAvailableMoves();
    trial->undo();
    return next.size() == 1 && next[0].move == "Resign";
  };
  return std::ranges::all_of(trial->getAvailableMoves(), isLost);
}

// --- The end

void Prompts::endOfMatch() {
  if (gm.WinSoundPlayed || gm.CoroutineRunning()) return;
  gm.WinSoundPlayed = true;
  playEffect("event:/SFX/Generic/Level3Win");
  quietBoard();
  const int winner = gm.m_Players[0].isWinner ? 0 : 1;
  for (const int player : {0, 1}) gm.start(Show::StopGodFrameGlow(player));
  gm.start(Show::StartGodFrameGlow(winner));
  showEndMenu(winner, Match::other(winner));
  revealBoard();
}

void Prompts::quietBoard() {
  for (const int player : {0, 1}) gm.start(Show::StopGlowPlayerTurn(player));
  gm.start(Show::ClearGodHandIndicators());
  gm.start(Show::ClearCastorAndPolluxAbility());
  gm.start(Show::ClearGraeaeEffect());
  gm.panel().HideAllButtons();
  HourglassCountdown::SetVisible(false);
  gm.currentState = HandOver::inactive;
  if (gm.m_TextMessage4) gm.m_TextMessage4->text.clear();

  const runtime::Object* canvas = gm.app().find("Canvas");
  if (!canvas) return;
  if (runtime::Object* menu = canvas->child("PauseMenu")) menu->setActive(false);
  if (gm.Multiplayer) return;
  if (runtime::Object* button = canvas->child("ExitButton")) button->setActive(false);
  if (runtime::Object* button = canvas->child("GameEndWindow/SwapGodButton"))
    button->setActive(gm.m_NumberOfPlayers == 2);
}

void Prompts::showEndMenu(int winner, int loser) {
  const bool computerWon = gm.m_Players[std::size_t(winner)].isCPU,
             computerLost = gm.m_Players[std::size_t(loser)].isCPU;
  const bool alike = computerWon == computerLost;
  const bool won = gm.Multiplayer ? winner == gm.OriginalLocalPlayerId : alike || computerLost;
  if (gm.Odyssey && !gm.Multiplayer) {
    if (alike) return;
    if (won) recordCampaignWin();
  }
  const bool withButtons = !gm.Multiplayer && !gm.Odyssey;
  const std::string menu =
      std::string(won ? "GameEnd_VictoryPrefab" : "GameEnd_DefeatPrefab") + (withButtons ? "" : "NoButtons");
  gm.start(gm.endMenus().PlayEndGameMenu(menu, withButtons && alike));
  if (won)
    gm.endMenus().PlayVictoryJingle();
  else
    gm.endMenus().PlayDefeatJingle();
}

void Prompts::recordCampaignWin() {
  constexpr int kComplete = 2;
  const std::string level = PlayerPrefs::GetString("OdysseyLevel");
  if (PlayerPrefs::GetInt(level) != kComplete) PlayerPrefs::SetInt("NewOdysseyCompleted", 1);  // the map celebrates it
  PlayerPrefs::SetInt(level, kComplete);
  PlayerPrefs::SetInt(PlayerPrefs::GetString("OdysseyLevelNode"), kComplete);
}

// What was hidden from one of the players.
void Prompts::revealBoard() {
  const runtime::Object* board = gm.app().find("Board");
  const auto reveal = [&](const char* name) {
    runtime::Object* marker = board ? board->child(name) : nullptr;
    if (marker) marker->setActive(true);
    return marker;
  };
  reveal("TartarusSquare");
  if (runtime::Object* fate = reveal("MoeraeSquare")) {
    int highest = 0;
    for (const Square s : {gm.GodMoeraeWin1, gm.GodMoeraeWin2, gm.GodMoeraeWin3, gm.GodMoeraeWin4})
      if (s.onBoard()) highest = std::max(highest, gm.Buildings[s]);
    const runtime::Vec3 at = fate->localPosition();
    fate->setLocalPosition({at.x, gm.CalculateHeight(highest), at.z});
  }
  gm.eachWorker([](PawnManager& w) { w.object().setActive(true); });
}
