#include "app/shell/match_lines.h"

#include "match/model/match.h"
#include "presentation/god_frames.h"

void ResultLine::lateFrameStep() {
  const Match* gm = Match::current();
  show(gm && gm->GameEnd);
}

void PromptRibbon::lateFrameStep() {
  const GodFrameController* now = nullptr;
  for (const int player : {0, 1})
    if (const auto* frame = GodFrameController::of(player); frame && frame->isHisTurn()) now = frame;
  if (now) {
    p.words->text = now->m_GodActionDescription->text;
    p.plate->show(now->m_player == 0 ? "ribbon.player1" : "ribbon.player2");
  }
  const Match* gm = Match::current();
  show(now && gm && !gm->GameEnd);
}
