// Jason and Gaea bring another worker in the middle of the match.
#include "match/sequences/action_sequences.h"
#include "match/sequences/stage.h"
#include "match/turn/build_flow.h"
#include "match/turn/placement.h"
#include "presentation/god_frames.h"
#include "presentation/marks.h"

Sequence ActionSequences::placenewpawn(int playerid, Square square, bool JasonPlaceNewPawn) {
  Busy busy(gm.busy);
  marks::clear({Mark::Hand});
  gm.hideButton(PowerButton::SkipPlaceWorker);
  Sequence arriving = JasonPlaceNewPawn ? bringJasons(playerid, square) : bringGaeas(playerid, square);
  co_await std::move(arriving);
}

// He does the whole turn, in place of the others.
Sequence ActionSequences::bringJasons(int playerid, Square square) {
  const auto p = std::size_t(playerid);
  gm.hideButton(PowerButton::PlaceWorker);
  for (PawnManager* w : gm.m_Players[p].m_Pawns)
    if (w) gm.done(*w);
  gm.HeroJasonThirdPawnTaken[p] = gm.HeroJasonThirdPawnTakenThisTurn[p] = true;
  GodPowerIconController::SetGodIcon(playerid, false, true);
  gm.placement().giveOneMoreWorker(playerid);
  const int index = int(gm.m_Players[p].m_Pawns.size()) - 1;
  Sequence arriving = AddPawn(playerid, index, square, false, -1, false, true);
  co_await std::move(arriving);
  gm.choose(*gm.worker(playerid, index), Step::Move);
}

// She answers a dome. Then the turn that it interrupted goes on.
Sequence ActionSequences::bringGaeas(int playerid, Square square) {
  gm.alignHourglass();
  gm.GaeaPlacedPawn = true;
  std::erase(gm.GaeaPlayerToPlacePawn, playerid);
  gm.placement().giveOneMoreWorker(playerid);
  const int index = int(gm.m_Players[std::size_t(playerid)].m_Pawns.size()) - 1;
  Sequence arriving = AddPawn(playerid, index, square, false, -1, true, false);
  co_await std::move(arriving);

  if (gm.GaeaPlayerToPlacePawn.empty()) gm.GodGaeaCanPlacePawn = false;
  gm.eachWorker([this](PawnManager& w) { gm.done(w); });
  gm.builds().goOnAfterGaea(gm.activepawn);
}
