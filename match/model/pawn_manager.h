// PawnManager: one worker on the board.
//
// It knows its square, whether it may be chosen, and the step that it is about to take. It decides nothing: the turn
// flow opens its steps, taps and indicators (match/table) ask the rule checks. Its object is named and tagged
// "Pawn-0-1" after player and worker, and stands under "Board".
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>

#include "match/model/grid.h"
#include "runtime/model.h"
#include "runtime/object.h"

class Match;

// What a worker is doing.
enum class Step : std::uint8_t {
  None,  // of the player who waits, and of a new worker
  Done,  // nothing more for now
  // It waits for a target.
  Move,
  FastMove,  // one step of several
  Build,
  Destroy,      // Ares removes a block
  Impersonate,  // Dionysus may control the opponent
  Eliminate,    // Medusa, Theseus
  Wind,
  WindLull,   // a wind blows: turn it, leave it or end it
  Collision,  // it ran into a hidden worker
  BuildDome,  // Polyphemus may start his domes
  Swap,       // Nemesis
  Whirpool,   // Charybdis places a token
  LureSelected,
  Corner,     // Odysseus chooses where to
  PlacePawn,  // Gaea, Jason
  Adonis,     // chooses his own worker, then
  Adonis2,    // the opponent's
  Talus,
  RemoveBlock,  // Medea
  Ferry,
  // A sequence is moving it.
  Moving,
  Building,
  Destroying,
  Eliminating,
  Winding,
  Colliding,
  Swapping,
  Whirpooling,
  Luring,
  RemovingBlock,
  // What happened to an opponent's worker in this turn.
  Lured,
  Swapped,
  Falled,       // the block under it went
  NotSelected,  // may still be cornered
};

class PawnManager : public OnSquare {
 public:
  Match* GM = nullptr;
  int x = -10, z = -10;  // -10: taken off with its player
  Square square() const override { return {x, z}; }
  void setSquare(Square s) { x = s.x, z = s.z; }

  int pawnid = -1;  // index among its player's workers; moves up when another one goes
  int figure = 0;   // which of the match's templates it looks like, whatever its index is now
  Step Status = Step::None;
  bool isPlaying = false;  // may be chosen in this step
  bool HasNoMoves = false;
  bool NemesisPawnSelected = false;  // marked for a swap

  // Takes the place of this index among the player's workers; name and tag follow.
  void enlist(int playerid, int index);

  // One of the steps that wait for a target.
  bool StableState() const { return Status >= Step::Move && Status <= Step::Ferry; }

  bool isSelected() const;  // `Match::choose` has chosen him

  // Changes the step only; the targets follow.
  void setStep(Step step) {
    Status = step;
    ManageSliders();
  }
  // Shows where the step may go. Nothing happens for a worker that waits for no target.
  void ManageSliders();

  // Looks: set by the template, chosen by the player's colour.
  runtime::Color m_PlayerColor;
  runtime::Material MatWhite, MatBlue, MatPink, MatTan, MatOrange, MatPurple;
  // The second player's workers have a crest, and a woman whom her god's power names wears a wreath.
  std::function<std::shared_ptr<const runtime::Mesh>(bool crest, bool wreath)> body;

  void begin() override;  // dresses it; may be called again
};
