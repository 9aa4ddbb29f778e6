// Follow-ups: what each god may do after a build, and what a build does to his power.
#pragma once

#include "match/model/square.h"

class GameManager;
class PawnManager;

struct Build {
  int playerid, pawnid;
  Square square;
};
void noteBuild(GameManager&, const Build&);

// Opens the step that the engine asks for next of the player whose worker has built. False: of nobody.
bool openFollowUp(GameManager&, PawnManager& builder);
