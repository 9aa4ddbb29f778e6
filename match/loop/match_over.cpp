// The end of a match on screen, and what is said to a player who can't go on.
#include <algorithm>

#include "match/catalogue/campaign.h"
#include "match/game_manager.h"
#include "match/loop/prompts.h"
#include "match/services/end_menus.h"
#include "match/services/panel.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/popups.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

using Show = PawnAnimationController;

// --- A turn that can't be completed

void Prompts::resignPopups() {
  // A person at this device, in the middle of a turn.
  if (gm.activeplayer == -1 || gm.GameEnd || gm.OrvuUndoDone || gm.mover() != gm.controller() || !gm.MayActHere())
    return;
  if (gm.PopupActive || gm.stepUnderWay() || gm.CountDownStarted) return;
  if (gm.ending().isBeyondUndo()) return gm.perform(command::Resign{});  // the other device must hear of it, too
  // Who was lost from the start knows it, and may play on until nothing is left.
  if (gm.ICanOnlyResign || !gm.mustLoseThisTurn() || gm.app().find("PopupMessagePrefab(Clone)")) return;

  const bool over = gm.legal().onlyResign();
  const PawnManager* worker = gm.activeWorker();
  if (over && worker && worker->Status == Step::Build)
    return gm.ending().deadEnd(runtime::say("After this move your Worker cannot build."), "Reset Invoked - Point 1");
  if (over && gm.HeroAchillesBuildBeforeMoveThisTurn)
    return gm.ending().deadEnd(runtime::say("After this build your Worker cannot move."), "Reset Invoked - Point 4");
  gm.ending().deadEnd(gm.ending().cannotFinish(), "Reset Invoked - Point 6");
}

// --- The end

void Prompts::endOfMatch() {
  if (gm.WinSoundPlayed || gm.CoroutineRunning()) return;
  gm.WinSoundPlayed = true;
  quietBoard();
  if (gm.ended == Ending::Draw) {
    const bool withButtons = !gm.Multiplayer && !gm.Odyssey;
    gm.start(gm.endMenus().PlayEndGameMenu(withButtons ? "GameEnd_DrawPrefab" : "GameEnd_DrawPrefabNoButtons"));
    return revealBoard();
  }
  const int winner = gm.winner();
  for (const int player : {0, 1}) Show::StopGodFrameGlow(player);
  Show::StartGodFrameGlow(winner);
  showEndMenu(winner, Match::other(winner));
  revealBoard();
}

void Prompts::quietBoard() {
  gm.indicators().clearAll();
  gm.panel().StopAllFlames();
  marks::clear({Mark::Arrow, Mark::Hand, Mark::CastorPollux, Mark::Graeae});
  if (auto* popup = GenericPopupMessage::shown()) popup->Disable();
  gm.panel().HideAllButtons();
  HourglassCountdown::SetVisible(false);
  GodPowerIconController::hideBoth();  // the menu would cut them
  gm.currentState = HandOver::inactive;
  if (gm.m_TextMessage4) gm.m_TextMessage4->text.clear();

  const runtime::Object* canvas = gm.app().find("Canvas");
  if (!canvas) return;
  if (runtime::Object* menu = canvas->child("PauseMenu")) menu->setActive(false);
  for (const char* question : {"QuitConfirmMessagePrefab(Clone)", "RestartConfirmMessagePrefab(Clone)"})
    if (runtime::Object* open = canvas->child(question)) open->destroy();  // there is nothing to leave any more
  if (gm.Multiplayer) return;
  if (runtime::Object* button = canvas->child("ExitButton")) button->setActive(false);
  if (runtime::Object* button = canvas->child("GameEndWindow/SwapGodButton"))
    button->setActive(gm.m_NumberOfPlayers == 2);
}

void Prompts::showEndMenu(int winner, int loser) {
  const bool computerWon = gm.isRealComputer(winner), computerLost = gm.isRealComputer(loser);
  const bool alike = computerWon == computerLost;
  const bool won = gm.Multiplayer ? winner == gm.OriginalLocalPlayerId : alike || computerLost;
  if (gm.Odyssey) {
    if (alike) return;
    if (won) campaign::recordWin();
  }
  const bool withButtons = !gm.Multiplayer && !gm.Odyssey;
  const std::string menu =
      std::string(won ? "GameEnd_VictoryPrefab" : "GameEnd_DefeatPrefab") + (withButtons ? "" : "NoButtons");
  gm.start(gm.endMenus().PlayEndGameMenu(menu));
  if (!won) return gm.endMenus().PlayDefeatJingle();
  playEffect("event:/SFX/Generic/Level3Win");
  gm.endMenus().PlayVictoryJingle();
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
