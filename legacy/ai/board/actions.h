// A whole turn of the earlier computer player: a move and a build, with the extra choices of the mover's god.
//
// Squares are offsets from the worker that acts, unless they say otherwise; kNoSquare and an empty list: not chosen. An
// action carries the choices of one god only.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "legacy/ai/board/game.h"

namespace legacy {

struct Move {
  Square step;  // the main one. None: the god has something else to do

  std::array<std::vector<Square>, 2> HermesMoves;  // of both workers
  std::array<Square, 2> HermesBuild;
  std::vector<Square> fastMoves;          // Atalanta's and Triton's further steps
  Square Artemis;                         // the second step
  Square Terpsichore;                     // the other worker's step
  Square AchillesBuild, PrometheusBuild;  // a block before the step

  PawnName Scylla;  // dragged onto the square that the worker leaves
  PawnName CharonPawnFerry;
  Square CharonFinalFerryPosition;  // on the board
  struct Moved {
    PawnName pawn;
    Square to;  // on the board
  };
  std::vector<Moved> others;   // drawn away by the Siren, instead of a step, or put into corners by Odysseus
  Square JasonWherePlacePawn;  // on the board
  Square JasonWhereBuild;      // from there
};

struct Build {
  Square block;          // None: the god has something else to do
  int pawntobuild = -1;  // who builds it, when not the worker that has moved
  bool GodAtlasDome = false;
  bool GodSeleneDome = false;  // built by the woman

  std::vector<Square> further;  // blocks of the same worker: Demeter, Hephaestus, Hestia, Morpheus
  std::vector<Square> byOther;  // blocks of the worker that stayed behind, or went first: Poseidon, Terpsichore
  std::optional<std::vector<Square>> HeraclesDomes;  // and those of Polyphemus, on the board. Empty: power used in vain
  std::vector<Square> MedeaRemoveBlocks;             // from the worker that stayed behind
  Square GodAresDestroy;                             // on the board
  Square eliminate;                                  // Medusa's, Theseus's victim
  Square wind;                                       // Aeolus's
  Square TalusToken;
  Square Whirpools;                     // on the board; Charybdis only names it
  std::array<PawnName, 2> NemesisSwap;  // who changes places with her workers
  PawnName AdonisSelectPawn;
};

struct ActionAi {
  int pawnid = -1;
  Move move;
  Build build;
  int score = 0;
};

// Whether others' workers really go, or somebody only looks ahead: then they stay, as the next player's answer is
// judged with them, and every dome counts as a full tower.
enum class Purpose { kLookAhead, kPlay };

// For the active player, who stays active. Nothing is checked: actions come from the generators, or are steps that the
// rules allow.
void ExecuteMove(KelvarionGame2&, int pawnid, const Move&, Purpose = Purpose::kLookAhead);
void ExecuteBuild(KelvarionGame2&, int pawnid, const Build&, Purpose = Purpose::kLookAhead);

}  // namespace legacy
