// Workers come onto the board and leave it.
#include "match/sequences/action_sequences.h"
#include "match/sequences/stage.h"

namespace {

// How a worker arrives.
Sequence arrival(runtime::Object& worker, runtime::Vec3 end, bool fromGaea, bool fromJason) {
  if (fromGaea || fromJason) playEffect(fromGaea ? "event:/SFX/Creation/Gaea" : "event:/SFX/Creation/Jason");
  return fromGaea    ? Show::SpawnGaeaAbility(worker, end)
         : fromJason ? Show::MovePawnJason(worker, end)
                     : Show::SpawnPawn(worker, end);
}

// Hecate's workers are seen only on her own device.
bool isVisible(const GameManager& gm, int playerid) {
  return gm.m_Players[std::size_t(playerid)].GodName != God::Hecate ||
         (gm.Multiplayer && gm.GodHecatePlayerId == gm.LocalPlayerId);
}

}  // namespace

Sequence ActionSequences::AddPawn(int playerid, int pawnid, Square square, bool destroygrid, int additionalpawnindex,
                                  bool GaeaPlacedPawn, bool JasonPlacedPawn) {
  Busy busy(gm.busy);
  if (destroygrid) {  // of the placement before the first turn: one worker a square
    Grid* tappable = gm.gridAt(square);
    if (!tappable) co_return;
    tappable->Destroy();
  }
  Player& player = gm.m_Players[std::size_t(playerid)];
  if (player.GodName == God::Hestia && !square.onEdge()) gm.HestiaMovedInTheCenter[std::size_t(playerid)] = true;

  const int figure = additionalpawnindex == -1 ? pawnid : additionalpawnindex;
  const std::string& kind = gm.m_Pawn.at(std::size_t(figure));
  const Worker worker = gm.app().createFrom(kind, gm.app().find("Board")).get<PawnManager>();
  worker->figure = figure;
  player.m_Pawns[std::size_t(pawnid)] = worker;
  player.isKilled = false;
  ++gm.NumPawns;
  worker->enlist(playerid, pawnid);
  worker->m_PlayerColor = player.PlayerColor;
  worker->begin();  // in his colour from the first picture on
  worker->setSquare(square);
  worker->Status = Step::Done;

  playEffect("event:/SFX/Generic/PawnSelect");
  const Shown animation(gm, arrival(worker->object(), gm.pointOn(square), GaeaPlacedPawn, JasonPlacedPawn));
  co_await animation.over();
  if (worker) worker->object().setActive(isVisible(gm, playerid));
}

Sequence ActionSequences::RemovePawn(int playerid, int pawnid, bool playanimation, bool ismedusa) {
  Busy busy(gm.busy);
  const Worker worker = gm.worker(playerid, pawnid);
  if (!worker) co_return;
  Player& player = gm.m_Players[std::size_t(playerid)];
  if (player.GodName == God::Selene && pawnid == 0) gm.GodSeleneFemaleWorker[std::size_t(playerid)] = -1;

  // The others move up at once, so the board is right while the animation runs.
  worker->object().setName("Removed pawn");
  worker->object().setTag("");
  player.m_Pawns.erase(player.m_Pawns.begin() + pawnid);
  for (std::size_t i = std::size_t(pawnid); i < player.m_Pawns.size(); ++i)
    if (player.m_Pawns[i]) player.m_Pawns[i]->enlist(playerid, int(i));
  if (player.m_Pawns.empty() && player.GodName != God::CastorPollux) player.isKilled = true;

  if (ismedusa) co_return;  // the victim goes with the god's own animation
  const Removed removed{worker->object()};
  if (!playanimation) co_return;
  const Shown animation(gm, Show::DestroyPawn(worker->object()));
  co_await animation.over();
}
