#include "presentation/power_card.h"

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/model/match.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

namespace {

std::string whosePower(bool mine) { return mine ? runtime::say("YOUR POWER") : runtime::say("YOUR OPPONENT'S POWER"); }

std::string whoseGod(int player) {
  const Match* match = Match::current();
  const auto here = [&](int p) {
    return match->Multiplayer ? p == match->OriginalLocalPlayerId : !match->isRealComputer(p);
  };
  if (!match || here(0) == here(1)) return runtime::say("PLAYER {}", {std::to_string(player + 1)});
  return whosePower(here(player));
}

bool hasEnded() {
  const Match* match = Match::current();
  return match && match->GameEnd;
}

}  // namespace

void PowerCard::open(int player) { show(setting::seat(player).godName(), player, whoseGod(player)); }
void PowerCard::open(std::string_view god, int player, bool mine) { show(god, player, whosePower(mine)); }

void PowerCard::show(std::string_view name, int player, std::string whose) {
  const CharacterSelectData* god = GodList().find(name);
  if (!god) return;
  p.panel->show(player == 0 ? "card.player1" : "card.player2");
  p.medal->override = runtime::findSprite(god->godPodiumImage + (player == 0 ? ".player1" : ".player2"));
  p.whose->text = std::move(whose);
  p.name->text = god->shownName();
  p.words->text = god->powerAndGoal();

  // As high as the text asks.
  constexpr float kAroundText = 285;  // the head and the hint
  const float height = p.words->extent().y * p.words->object().parent()->localScale().y;
  p.panel->object().get<runtime::Box>()->size.y = kAroundText + height;

  ended_ = hasEnded();
  object().setLastSibling();
  object().setActive(true);
  auto& group = *object().get<runtime::CanvasGroup>();
  group.opacity = 0;
  runtime::tween::opacity(object(), 1, 0.2).realTime();  // the pause menu may still be leaving
  playClick();
}

void PowerCard::close() {
  object().setActive(false);
  playClick();
}

// When the match ends, that is to be seen. Afterwards it can be opened again.
void PowerCard::lateFrameStep() {
  if (!ended_ && hasEnded()) object().setActive(false);
}
