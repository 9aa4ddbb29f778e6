// What the sequences of this folder share: showing an animation, and the last steps of an action.
//
//   const Shown ferry(gm, Show::SpawnCharonAbility(victim, end));   // starts at once; several may run side by side
//   co_await ferry.over();
//
// In two lines, as GCC 12 destroys twice what braces and `?:` make inside a co_await expression.
//
// Whoever is needed after a wait is held by a Ref: workers may be taken off meanwhile, and the others move up.
#pragma once

#include <initializer_list>
#include <memory>

#include "match/game_manager.h"
#include "presentation/building_animation_controller.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;
using ShowPiece = BuildingAnimationController;
using Worker = runtime::Ref<PawnManager>;
using runtime::Sequence;

// An animation beside the action, which may wait for its end. It ends also when it fails or is stopped.
class Shown {
 public:
  Shown(GameManager& gm, Sequence animation) { gm.start(run(std::move(animation), over_)); }
  bool isOver() const { return *over_; }
  auto over() const {
    return runtime::until([over = over_.get()] { return *over; });
  }

 private:
  struct End {
    std::shared_ptr<bool> over;
    ~End() { *over = true; }
  };
  static Sequence run(Sequence animation, std::shared_ptr<bool> over) {
    const End end{std::move(over)};
    co_await std::move(animation);
  }
  std::shared_ptr<bool> over_ = std::make_shared<bool>(false);
};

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
