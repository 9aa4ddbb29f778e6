// TurnState: everything that an undo of the turn puts back, by theme.
//
// A match inherits it, so a field is `gm.GodHermesUsingPower`; its value when the turn began is
// `gm.StartTurn.GodHermesUsingPower`. Saving and restoring is one assignment: a new field needs nothing else. What
// lasts one turn only is cleared by the next turn's preparation (match/turn).
//
// The board and the workers are kept apart (TurnStart in match.h), as putting them back moves objects of the scene.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "match/catalogue/cards.h"
#include "match/catalogue/gods.h"
#include "match/model/square.h"

template <class T>
using PerSeat = std::array<T, 2>;
template <class T>
using PerPlayer = std::array<T, 4>;

// Cards of Chaos or Tyche. The snapshot shares the deck and keeps only the place in it.
using Deck = std::shared_ptr<std::vector<GodCard>>;

struct TalusToken {
  Square at;
  int owner = -1;
  friend bool operator==(TalusToken, TalusToken) = default;
};

// What lies on the board besides blocks and workers. Queries and removals: match/model/tokens.h.
struct BoardTokens {
  std::vector<Square> DomesPosition;                        // every dome, on full and on low towers
  PerPlayer<std::vector<Square>> InspirationTokenPosition;  // Clio's coins, by owner
  PerPlayer<std::vector<Square>> WhirpoolTokenPosition;     // Charybdis's whirlpools, by owner
  std::vector<TalusToken> TalusTokenPosition;
  bool GodAeolusWindTokenDeployed = false;
  int GodAeolusBlockedx = -10, GodAeolusBlockedz = -10;  // where the wind keeps workers from going; -10: no wind
  Square GodMoeraeWin1, GodMoeraeWin2, GodMoeraeWin3, GodMoeraeWin4;
  Square GodTartatusLose;
};

// Which set-up steps are done.
struct GodSetUp {
  bool GodAssigned = false, GodAssignedForAll = false;
  bool GodSirenDone = false, GodMoeraeDone = false, GodTartarusDone = false, GodAeolusDone = false;
  bool GodMoeraeInitialization = false, GodTartarusInitialization = false;
  bool SirenIndicatorsPlayed = false;
  PerSeat<std::string> SirenDirection;  // "N", "SE"
  int GodHecatePlayerId = -1, GodMoeraePlayerId = -1;
};

// Where each god's power stands.
struct GodPowers {
  // Moves
  int GodArtemisNumberofMovement = 0;                      // steps of this turn, of any god
  int GodArtemisInitialx = -10, GodArtemisInitialz = -10;  // where the turn's first step began
  std::string GodArtemisMovePath;
  bool GodHermesUsingPower = false;
  std::string GodHermesMovePath;  // steps entered so far, of Hermes, Triton and Atalanta: "a1->b2"
  std::string LastWalk;           // the path that was ended last, as the player went it
  bool GodTerpsichoreMovedOnce = false, GodTerpsichoreMovedTwice = false;
  bool GodCastorPolluxBothMove = false, GodCastorPolluxBothBuild = false;
  bool GodCharonJumped = false;
  bool GodPrometheusBuildBeforeMove = false;
  PerSeat<bool> GodAthenaSteppedUp{};  // opponents may not move up
  bool isHarpiesActing = false, isLimusActing = false;

  // Builds
  int GodDemeterNumberofBuild = 0;
  int GodDemeterBuiltx = -10, GodDemeterBuiltz = -10;
  int GodHephaestusNumberofBuild = 0;
  int GodHephaestusBuiltx = -10, GodHephaestusBuiltz = -10;
  int GodHestiaNumberofBuild = 0;
  int GodPoseidonNumberofBuild = 0;
  PerSeat<int> GodClioNumberofBuild{};
  PerPlayer<int> GodMorpheusNumberofNectarTokens{};
  PerPlayer<int> GodSeleneFemaleWorker{};
  bool GodSeleneBuildDome = false, AsteriaBuildDome = false;
  int GodChronusNumberofDomes = 0;  // complete towers

  // Steps after a build
  bool GodMedusaDone = false;
  bool GodEuropaTalusUsedToken = false;
  PerPlayer<int> GodCharybdisWhirpools{};    // still to place; a whirlpool works once none is left
  std::string GodNemesisFrom, GodNemesisTo;  // the pairs chosen so far: "a1,b2"

  // Gaea's extra worker, which interrupts somebody's turn
  bool GodGaeaCanPlacePawn = false, GaeaPlacedPawn = false;
  std::vector<int> GaeaPlayerToPlacePawn;  // in order; not before they have placed does the turn go on

  // Workers chosen by a power: player and worker, -1 none
  int AdonisPlayerId = -1, AdonisPawnId = -1;    // the opponent's
  int AdonisPlayerId2 = -1, AdonisPawnId2 = -1;  // his own
  int GodScyllaPlayerId = -1, GodScyllaPawnId = -1;
  int GodProteusPlayerId = -1, GodProteusPawnId = -1;
  int Odysseusx = -10, Odysseusz = -10;  // the worker he moves away
  bool SirenIsLuring = false;

  // Control of the opponent: Dionysus and Eris
  bool GodDionysusSelectPlayer = false;      // Dionysus is asked; in a controlled turn, too
  bool GodDionysusStartImpersonate = false;  // the next turn will be a controlled one
  bool GodDionysusEndImpersonate = false;    // true during the controlled turn
  bool SkipImpersonateClicked = false;

  // Gods that are not offered to players
  int Hecatex = -10, Hecatez = -10;  // the hidden worker that somebody ran into
  bool GodCirceGetPower = false;
  God GodCircePowerName = God::Mortal;
  int GodCircePowerId = -1;
  Deck ChaosCardsDeck, TycheCardsDeck;
  int ChaosCardsIndex = -1, TycheCardsIndex = -1;
};

// Powers that can be used once in a match. `Now` and `ThisTurn`: in this turn.
struct HeroPowers {
  PerPlayer<bool> HeroAchillesBuildBeforeMove{}, HeroAchillesBuildBeforeMoveNow{};
  bool HeroAchillesBuildBeforeMoveThisTurn = false;  // Prometheus too
  PerPlayer<bool> HeroAdonisUsedPower{};
  PerPlayer<bool> HeroAtalantaMovedFast{}, HeroAtalantaWantsToMoveFast{};
  PerPlayer<bool> HeroBellerophonSteppedUp2Levels{};
  PerPlayer<bool> HeroHeraclesBuildDome{}, HeroHeraclesBuildDomeNow{};
  PerPlayer<bool> HeroJasonThirdPawnTaken{}, HeroJasonThirdPawnTakenThisTurn{};
  PerPlayer<bool> HeroMedeaRemovedBlock{};
  PerPlayer<bool> HeroOdysseusCorneredEnemy{}, HeroOdysseusCorneringEnemy{};
  PerPlayer<bool> HeroPolyphemusBuildDome{}, HeroPolyphemusBuildDomeOver{};
  PerPlayer<int> HeroPolyphemusNumberofDomeBuilt{};
  PerPlayer<bool> HeroTheseusDestroy{};
};

// What the gods' challenges watch.
struct ChallengeTrackers {
  int AchievementInitialLevel = -1, AchievementFinalLevel = -1;
  PerSeat<int> ApolloSwappedPawn{-1, -1}, CharonFerriedPawn{-1, -1}, DionysusControlledPawn{-1, -1};
  PerSeat<int> MedeaRemovedBlockPawn{-1, -1};  // kept under the player whose worker it was
  PerSeat<int> AchievementZeusBuiltUnderItselfLevel3{}, AeolusWindPlaced{};
  PerSeat<bool> AtlasDidntBuildDome{}, HephaestusDidntBuildTwice{}, IrisJumped{}, CastorPolluxDidntUseBoth{};
  PerSeat<bool> HestiaMovedInTheCenter{}, DidIBuildLevel3OrDome{}, SeleneBuildWithMaleWorker{};
  PerSeat<std::array<bool, 3>> GraeaePawnMoved{};
  PerSeat<std::array<bool, 4>> AsteriaDomeBuild{};  // on which levels
  PerSeat<std::array<bool, 2>> HermesMovedFromInitialPosition{};
  PerSeat<std::vector<Square>> PolyphemusDomesPositions;
  int PoseidonNumberOfDomes = 0, TerpsichoreNumberOfDomes = 0;
  int OdysseusCorneredEnemiesDown2Levels = 0;
  Square PrometheusLevel2BuildBefore;
  bool UraniaUsedPower = false;
};

struct TurnState : BoardTokens, GodSetUp, GodPowers, HeroPowers, ChallengeTrackers {
  int LocalPlayerId = 0;  // whom this device plays now; moves with an impersonation
};
