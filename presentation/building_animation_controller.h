// BuildingAnimationController: how blocks and domes arrive and go.
//
// Used like PawnAnimationController. `end` is where the piece comes to rest, `rotation` the
// turn of its tower in degrees.
#pragma once

#include "runtime/app.h"
#include "runtime/math.h"
#include "runtime/ref.h"
#include "runtime/sequence.h"

// Pieces and workers are handed in ready made; the sequences hide, move, scale or destroy them,
// but don't create them. What they do create are effects, shadows and pictures over the screen.
class BuildingAnimationController {
  using Object = runtime::Ref<runtime::Object>;
  using Vec3 = runtime::Vec3;
  using Sequence = runtime::Sequence;

 public:
  static Sequence SpawnBuilding(Object piece, Vec3 end, float rotation);
  static Sequence SpawnTerpsichoreBuilding(Object piece, Vec3 end, float rotation);
  static Sequence SpawnHephaestusAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnAsteriaAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnDemeterAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnPoseidonAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnPrometheusAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnMorpheusAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnAtlasAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnSeleneAbility(Object piece, Vec3 end, float rotation);
  static Sequence SpawnHestiaAbility(Object piece, Vec3 end, float rotation);
  // The delay is in seconds and isn't scaled by the speed of the board. The piece is hidden on its
  // square until it has passed.
  static Sequence SpawnHeraclesLandAbility(Object piece, Vec3 end, float initialDelay, float rotation);
  static Sequence SpawnPolyphemusLandAbility(Object piece, Vec3 end, float initialDelay, float rotation);
  static Sequence SpawnZeusAbility(Object pawn, Object block, Vec3 endPawn, Vec3 endBlock, float rotation);
  // Here `end` is the place of the new piece. The worker only rises to that height and returns to
  // where he stood.
  static Sequence SpawnAchillesAbility(Object pawn, Vec3 end, Object piece, float rotation);
  // `toDestroy` may be null; the worker then jumps all the same and comes to rest at `end`.
  static Sequence SpawnMedeaAbility(Object pawn, Object toDestroy, Vec3 end);
  // Step 1 starts the hand at zero degrees, so steps count from one.
  static Sequence SpawnChronosAbility(Vec3 end, int step);

  static Sequence SpawnDionysusAbility(Vec3 end);  // nobody waits for these two
};
