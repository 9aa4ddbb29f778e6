// What the sequences of this folder share: showing an animation, and the last steps of an action.
//
//   play(gm, Show::finihed, Show::SpawnCharonAbility(victim, end));
//   co_await raised(Show::finihed);
//
// Whoever is needed after a wait is held by a Ref: workers may be taken off meanwhile, and the others move up.
#pragma once

#include <initializer_list>

#include "match/game_manager.h"
#include "presentation/building_animation_controller.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;
using ShowPiece = BuildingAnimationController;
using Worker = runtime::Ref<PawnManager>;
using runtime::Sequence;

// Starts an animation that raises `flag` when it is over.
inline void play(GameManager& gm, const runtime::PerApp<bool>& flag, Sequence animation) {
  flag = false;
  gm.start(std::move(animation));
}

inline auto raised(const runtime::PerApp<bool>& flag) {
  return runtime::until([f = &flag] { return f->get(); });
}

// Whoever is removed disappears, also when the animation that shows it is cut short.
struct Removed {
  runtime::Ref<runtime::Object> worker;
  ~Removed() {
    if (worker) worker->destroy();
  }
};

inline void hideButtons(GameManager& gm, std::initializer_list<PowerButton> buttons) {
  for (const PowerButton button : buttons) gm.hideButton(button);
}

// The action was the last of the turn. With a computer the next turn begins in here.
inline void endTurnOf(GameManager& gm, PawnManager& worker) {
  worker.Status = Step::Done;
  gm.letGo();
  gm.endTurn();
}

inline int sign(int value) { return (value > 0) - (value < 0); }
inline Square directionOf(Square offset) { return {sign(offset.x), sign(offset.z)}; }
