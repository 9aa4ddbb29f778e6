// PawnAnimationController: how workers move, what marks the board, and what the players are told.
//
// What takes time returns a sequence; who wants to see it starts it on an object of his own, as a rule on the match:
// `gm.start(PawnAnimationController::PlayAeolusWindAnimation("NE"))`. Its first step runs in that call. The rest is
// done when it is called.
//
// A sequence ends with what it shows: who must know when that is over waits for it (`Shown`, match/sequences/stage.h).
// Points are places in the world; players count from 0.
#pragma once

#include <string>
#include <vector>

#include "runtime/app.h"
#include "runtime/math.h"
#include "runtime/ref.h"
#include "runtime/sequence.h"

class PawnAnimationController {
  using Object = runtime::Ref<runtime::Object>;
  using Objects = std::vector<Object>;
  using Vec3 = runtime::Vec3;
  using Sequence = runtime::Sequence;

 public:
  // --- Workers
  static Sequence SpawnPawn(Object pawn, Vec3 end);
  static Sequence MovePawn(Object pawn, Vec3 start, Vec3 end);
  static Sequence DestroyPawn(Object pawn);
  static Sequence VictoryPawn(Object pawn, bool hero = true);

  static Sequence MovePawnTerpsichore(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnAtalantaAbility(Object pawn, Vec3 start, Vec3 end, bool isBlue);
  static Sequence MovePawnHermesAbility(Object pawn, int player, Vec3 start, Vec3 end);
  static Sequence MovePawnTritonAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnArtemisAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnUraniaAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnIrisAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnPegasusAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnBellerophonAbility(Object pawn, Vec3 end);
  static Sequence MovePawnHarpiesAbility(Object pawn, Vec3 start, std::vector<Vec3> next, bool playinitial);
  static Sequence MovePawnMinotaurAttack(Object pawn1, Vec3 start1, Vec3 end1, Object pawn2, Vec3 start2, Vec3 end2);
  static Sequence MovePawnScyllaAbility(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnProteus(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnOdysseus(Object pawn, Vec3 start, Vec3 end);
  static Sequence MovePawnCharybdisWhirlpool(Object pawn, Vec3 start, Vec3 end, Vec3 whirlpool, bool playJump);
  static Sequence MovePawnJason(Object pawn, Vec3 end);

  static Sequence SpawnGaeaAbility(Object pawn, Vec3 end);
  static Sequence SpawnCharonAbility(Object victim, Vec3 end);
  static Sequence SpawnMedusaAbility(Object medusa, Object victim, Object block, Vec3 end);
  static Sequence SpawnMaenadsAbility(Object pawn1, Object pawn2, Object victim);
  static Sequence SpawnAresAbility(Object pawn, Vec3 destination, Object toDestroy);
  static Sequence SpawnNemesisAbility(Objects red, Objects blue);
  static Sequence SpawnTheseusAbility(Object pawn, Object victim);
  static void SpawnHeraclesThrowAbility(Object pawn, Vec3 end, double duration);

  // --- Tokens
  static Sequence SpawnAeolusToken(std::string direction, bool animate);
  static Sequence SpawnSirenToken(std::string direction, bool animate, bool secondplayer);
  static Sequence SpawnTalusToken(Vec3 point, int player, std::string name, bool animate);
  static Sequence MoveTalusToken(Object token, Vec3 start, Vec3 end);
  static Sequence SpawnCharybdisToken(Vec3 point, int player, std::string name, bool animate);
  static void SpawnClioToken(Vec3 point, int player, bool animate);
  static void ClearClioTokens(Vec3 point);
  static void ClearAeolusToken(bool showparticle);

  // --- Winds
  static Sequence PlayAeolusWindAnimation(std::string direction);
  static Sequence PlaySirenWindAnimation(std::string direction);
  static void StopAeolusWindAnimation();
  static void StopSirenWindAnimation();
  static void SpawnAeolusMovementIndicator(Vec3 point, std::string direction);
  static void SpawnSirenMovementIndicator(Vec3 point, std::string direction);
  static float CardinalDirectionToAngle(std::string_view direction);

  // --- What marks squares and workers that may be chosen. They go with marks::clear.
  static void PlayMovementIndicator(Vec3 point, int player);
  static void PlayPlaceIndicator(Vec3 point, int player);
  static void PlaySelectIndicator(Object pawn);
  static void PlayGodHandIndicator(Vec3 point, bool changecolor = false, bool reducesize = false,
                                   Object parent = nullptr);
  static void PlayDestroyIndicator(Vec3 point);
  static void PlayMedeaDestroyIndicator(Vec3 point);
  static void PlayBiaKillIndicator(Vec3 point, std::string name);
  static void PlayScyllaIndicator(Vec3 point);
  static void PlayNemesisIndicator(Vec3 point);
  static void PlayProteusIndicator(Vec3 point, bool active);
  static void SpawnMorpheusIndicator(int value, int player);
  static Sequence UpdateMorpheusIndicator(int value, int player);
  static Sequence ClearMorpheusIndicator(int player);

  // The selected worker hops.
  static void PlayPawnSelected(Object pawn);
  static void StopPawnSelected(Object pawn);
  static bool IsPawnSelected(Object pawn);  // true also while it comes to rest

  // --- What the players are told
  static void StartGodFrameGlow(int player);
  static void StopGodFrameGlow(int player);
  static void PlayNoMovesNotification(Object pawn, std::string reason);  // empty: he is just shut in
  static void TellWhyNot(runtime::Vec3 point, std::string reason);       // over a square that can't be chosen
  static void NodWithPrompt();                                           // the line below the board says it already
  static void CreateGenericPopupMessage(std::string message, bool comedownmore, bool reset, std::string resetmessage);
  static void InvokeReset(std::string resetmessage);  // the popup's button that undoes the turn

  // --- Camera and light
  static void ResetCamera();
  static void UpdateAmbientLight(float to);

  // --- Powers in force. They go with marks::clear or marks::fade.
  static void SpawnHeraAbility(Vec3 point);
  static void SpawnLimusAbility(Vec3 point);
  static void SpawnPanAbility(Vec3 point);
  static void SpawnPersephoneAbility(Vec3 point);
  static void SpawnHippolytaAbility(Vec3 point, bool activate);
  static void SpawnAthenaAbility(Vec3 point, bool activate);
  static void SpawnAdonisAbility(Object pawn1, Object pawn2);
  static void SpawnAphroditeAbility(Object pawn1, Object pawn2);
  static void SpawnApolloAbility(Object pawn1, Object pawn2);
  static void SpawnErosAbility(Object pawn1, Object pawn2);

  static void SpawnDionysusDrunkAbility(Object pawn);
  static Sequence SpawnErisAbility(Object pawn);
  static void SpawnHypnusAbility(Object pawn);
  static void SpawnGraeaeAbility(Object pawn);
  static void SpawnCastorAndPolluxAbility(Object pawn, bool isBuild, int index);

  // --- The world of Hades
  static void SetupHadesWorld();
  static void PlayHadesLavaBurstAnimation();
};
