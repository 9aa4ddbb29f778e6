// What a worker may do on the earlier computer player's board, whichever position it shows.
//
// Steps, builds and removals are judged by rules of this room. What only the rules engine knows (whom Minotaur can
// push, where an extra worker fits) is looked up in what it offers in the match; without a match nothing of that is
// allowed.
//
// `start` is the worker's square, `delta` the offset to the target.
#pragma once

#include "legacy/ai/board/game.h"

namespace legacy {

struct StepRules {
  bool SkipPersephoneCheck = false;        // nobody is bound to climb, or to stay near Adonis
  bool SkipCharybdisCheck = false;         // any height can be climbed
  bool TartarusKnowsWhereAbyssIs = false;  // and doesn't step into it
  bool OdysseusCanSelectPawns = false;     // of opponents next to him
};
bool CheckIfMovementValid(const KelvarionGame2&, PawnName, Square start, Square delta, StepRules = {});
bool CheckIfBuildValid(const KelvarionGame2&, int playerid, Square start, Square delta);

bool CheckIfGaeaCanPlacePawn(const KelvarionGame2&, Square besideDome);

// --- Workers of the opponent
// One that a power may pick: with checkfloor at most one level higher, with checkdelta a neighbour.
bool CheckIfSelectValid(const KelvarionGame2&, Square start, Square delta, bool checkfloor, bool checkdelta);
bool CheckIfEliminateValid(const KelvarionGame2&, int playerid, Square start, Square delta);  // Medusa, Theseus
bool CheckIfSwapValid(const KelvarionGame2&, int playerid, Square);                           // Nemesis

// --- Who stands near. The square itself counts.
bool CheckIfNeighbourGod(const KelvarionGame2&, God, Square);  // a square with a coin is near nobody
bool CheckIfNeighbourPlayerId(const KelvarionGame2&, int playerid, Square, bool myself);
bool CheckIfSomeoneisNeighbouringme(const KelvarionGame2&, int playerid);

// --- What the rules engine offers
bool CheckIfCanBePushedBack(const KelvarionGame2&, Square worker);
Square luredTo(const KelvarionGame2&, Square worker);  // by the Siren
bool CheckIfCornersAreFree(const KelvarionGame2&);
bool CheckIfCanPlacePawn(const KelvarionGame2&, Square);  // Jason's extra worker
bool CheckIfRemoveBlockValid(const KelvarionGame2&, Square);
bool CheckIfICanPlaceTalusToken(const KelvarionGame2&, Square);

}  // namespace legacy
