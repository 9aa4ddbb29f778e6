// Tokens are put on the board, and winds turn.
#include <algorithm>

#include "match/sequences/action_sequences.h"
#include "match/sequences/pieces.h"
#include "match/sequences/stage.h"
#include "presentation/marks.h"

Sequence ActionSequences::whirpool(int playerid, int pawnid, Square offset) {
  Busy busy(gm.CoroutineWhirpoolRunning);
  const Worker charybdis = gm.worker(playerid, pawnid);
  const Square at = charybdis->square() + offset;
  gm.hideButton(PowerButton::SkipWhirlpool);
  charybdis->Status = Step::Whirpooling;
  gm.WhirpoolTokenPosition[std::size_t(playerid)].push_back(at);

  playEffect("event:/SFX/Water/Charybdis");
  play(gm, Show::finihed, Show::SpawnCharybdisToken(gm.pointOn(at), playerid, pieceName("Whirpool", at), true));
  co_await raised(Show::finihed);
  endTurnOf(gm, *charybdis);
}

// Europa's token: placed, later moved. Each player has one at most.
Sequence ActionSequences::talus(int playerid, int pawnid, Square square) {
  Busy busy(gm.CoroutineTalusRunning);
  marks::clear({Mark::Hand});
  gm.hideButton(PowerButton::SkipToken);
  const Worker europa = gm.worker(playerid, pawnid);
  gm.done(*europa);
  gm.GodEuropaTalusUsedToken = true;
  std::erase_if(gm.TalusTokenPosition, [&](const TalusToken& t) { return t.owner == playerid; });
  gm.TalusTokenPosition.push_back({square, playerid});

  playOnLanding("event:/SFX/Hazardous/Europa and Talus Pan");
  const std::string name = "Talus Deployed Token " + std::to_string(playerid + 1);
  const runtime::Vec3 end = gm.pointOn(square);
  if (runtime::Object* token = gm.app().find(name))
    play(gm, Show::finihed, Show::MoveTalusToken(token, token->localPosition(), end, true));
  else
    play(gm, Show::finihed, Show::SpawnTalusToken(end, playerid, name, true));
  co_await raised(Show::finihed);
  endTurnOf(gm, *europa);
}

// --- Winds

namespace {
// The wind keeps workers from going against it.
void blow(GameManager& gm, Square direction) {
  gm.GodAeolusBlockedx = -sign(direction.x), gm.GodAeolusBlockedz = -sign(direction.z);
  gm.GodAeolusWindTokenDeployed = true;
  const std::string name = OrientWind(directionOf(direction));
  play(gm, Show::finihed, Show::SpawnAeolusToken(name, true));
  play(gm, Show::finihedAeolus, Show::PlayAeolusWindAnimation(name));
}
}  // namespace

Sequence ActionSequences::wind(int playerid, int pawnid, Square direction) {
  Busy busy(gm.CoroutineWindRunning);
  const Worker aeolus = gm.worker(playerid, pawnid);
  hideButtons(gm, {PowerButton::LeaveWind, PowerButton::Lull});
  aeolus->Status = Step::Winding;
  ++gm.AeolusWindPlaced[std::size_t(playerid)];

  playEffect("event:/SFX/Hazardous/Aeolus");
  blow(gm, direction);
  co_await raised(Show::finihed);
  co_await raised(Show::finihedAeolus);
  endTurnOf(gm, *aeolus);
}

// Before the first worker stands.
Sequence ActionSequences::firstwind(Square direction) {
  Busy busy(gm.CoroutineFirstWindRunning);
  blow(gm, direction);
  co_await raised(Show::finihed);
  gm.activeplayer = -1;
  gm.letGo();
  gm.GodAeolusDone = true;
}

// The Siren's arrow: by how much a lure moves the opponent's workers.
Sequence ActionSequences::firstsirentoken(Square direction, int playeridsiren) {
  Busy busy(gm.CoroutineFirstSirenTokenRunning);
  const Square by = directionOf(direction);
  const std::string name = OrientWind(by);
  gm.SirenDirection[std::size_t(Match::other(playeridsiren))] = name;
  play(gm, Show::finihed, Show::SpawnSirenToken(name, true, playeridsiren == 1));
  co_await raised(Show::finihed);
  gm.activeplayer = -1;
  gm.letGo();
}
