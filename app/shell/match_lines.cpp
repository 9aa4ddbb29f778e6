#include "app/shell/match_lines.h"

#include <string>

#include "match/game_manager.h"
#include "match/loop/ribbon.h"
#include "presentation/god_frames.h"

void ResultLine::lateFrameStep() {
  const auto* gm = GameManager::current();
  const bool over = gm && gm->GameEnd;
  if (over) p.words->text = ResultWords(*gm);
  show(over);
}

void PromptRibbon::lateFrameStep() {
  const auto* gm = GameManager::current();
  if (!gm || !gm->engineStarted()) return show(false);
  // While something moves the last words stay: nothing blinks.
  if (std::string words = RibbonWords(*gm); !words.empty()) {
    p.words->text = std::move(words);
    p.plate->show(gm->decider() == 1 ? "ribbon.player2" : "ribbon.player1");
  }
  bool covers = false;  // it would lie over an open description
  for (const int player : {0, 1})
    if (const auto* frame = GodFrameController::of(player)) covers = covers || frame->isOpen();
  show(!gm->GameEnd && !covers);
}
