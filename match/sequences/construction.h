// Construction: one build, what every god makes of it, and what the match remembers.
#pragma once

#include "match/sequences/stage.h"

struct Construction {
  Construction(GameManager&, int playerid, int pawnid, Square offset);

  GameManager& gm;
  const int playerid, pawnid;
  const Worker builder;
  const God god;
  const Square start, at;   // of the builder, of the piece
  const int floor;          // pieces that stand there
  const bool dome;          // some gods put it on a low tower
  const runtime::Vec3 top;  // where the piece comes to rest
  float rotation = 0;

  void lay();     // the piece is made, still out of sight,
  void settle();  // and counts once it has arrived

  bool completesTower() const { return floor == 3; }
  bool underBuilder() const { return at == start; }  // Zeus
};

void rememberBuild(const Construction&);  // for powers and challenges, when it begins

// What one hears of it, and the animation.
void playBuildSound(const Construction&);
Sequence showBuild(const Construction&);
