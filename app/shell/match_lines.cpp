#include "app/shell/match_lines.h"

#include <string>

#include "match/game_manager.h"
#include "match/loop/ribbon.h"
#include "match/services/end_game_menus.h"
#include "match/services/end_menus.h"

void ResultLine::lateFrameStep() {
  const auto* gm = GameManager::current();
  const bool over =
      gm && gm->GameEnd && !gm->endMenus().isPending() && !app().findComponent<GameEndMenu>();  // which says so itself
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
  show(!gm->GameEnd);
}
