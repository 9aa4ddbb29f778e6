// Tokens are put on the board, and winds turn.
#include "match/sequences/action_sequences.h"
#include "match/sequences/pieces.h"
#include "match/sequences/stage.h"
#include "presentation/marks.h"

Sequence ActionSequences::whirpool(int playerid, int pawnid, Square offset) {
  Busy busy(gm.busy);
  const Worker charybdis = gm.worker(playerid, pawnid);
  const Square at = charybdis->square() + offset;
  gm.hideButton(PowerButton::SkipWhirlpool);
  charybdis->Status = Step::Whirpooling;
  gm.WhirpoolTokenPosition[std::size_t(playerid)].push_back(at);

  playEffect("event:/SFX/Water/Charybdis");
  const Shown animation(gm, Show::SpawnCharybdisToken(gm.pointOn(at), playerid, pieceName("Whirpool", at), true));
  co_await animation.over();
  endTurnOf(gm, *charybdis);
}

// Europa's token: placed, later moved. Each player has one at most.
Sequence ActionSequences::talus(int playerid, int pawnid, Square square) {
  Busy busy(gm.busy);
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
  runtime::Object* token = gm.app().find(name);
  const Shown animation(gm, token ? Show::MoveTalusToken(token, token->localPosition(), end)
                                  : Show::SpawnTalusToken(end, playerid, name, true));
  co_await animation.over();
  endTurnOf(gm, *europa);
}

// --- Winds

namespace {
// The wind keeps workers from going against it.
Shown blow(GameManager& gm, Square direction) {
  gm.GodAeolusBlockedx = -sign(direction.x), gm.GodAeolusBlockedz = -sign(direction.z);
  gm.GodAeolusWindTokenDeployed = true;
  const std::string name = OrientWind(directionOf(direction));
  gm.start(Show::PlayAeolusWindAnimation(name));
  return {gm, Show::SpawnAeolusToken(name, true)};
}
}  // namespace

Sequence ActionSequences::wind(int playerid, int pawnid, Square direction) {
  Busy busy(gm.busy);
  const Worker aeolus = gm.worker(playerid, pawnid);
  hideButtons(gm, {PowerButton::LeaveWind, PowerButton::Lull});
  aeolus->Status = Step::Winding;
  ++gm.AeolusWindPlaced[std::size_t(playerid)];

  playEffect("event:/SFX/Hazardous/Aeolus");
  const Shown token = blow(gm, direction);
  co_await token.over();
  endTurnOf(gm, *aeolus);
}

// Before the first worker stands.
Sequence ActionSequences::firstwind(Square direction) {
  Busy busy(gm.busy);
  const Shown token = blow(gm, direction);
  co_await token.over();
  gm.activeplayer = -1;
  gm.letGo();
  gm.GodAeolusDone = true;
}

// The Siren's arrow: by how much a lure moves the opponent's workers.
Sequence ActionSequences::firstsirentoken(Square direction, int playeridsiren) {
  Busy busy(gm.busy);
  const Square by = directionOf(direction);
  const std::string name = OrientWind(by);
  gm.SirenDirection[std::size_t(Match::other(playeridsiren))] = name;
  const Shown animation(gm, Show::SpawnSirenToken(name, true, playeridsiren == 1));
  co_await animation.over();
  gm.activeplayer = -1;
  gm.letGo();
}
