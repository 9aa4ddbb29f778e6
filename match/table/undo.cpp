#include "match/table/undo.h"

#include <algorithm>

#include "engine/api/java_api_impl.h"
#include "match/game_manager.h"
#include "match/sequences/action_sequences.h"
#include "match/sequences/pieces.h"
#include "match/services/end_menus.h"
#include "match/services/panel.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "match/turn/placement.h"
#include "match/turn/turn_change.h"
#include "presentation/animation.h"
#include "presentation/board_effects.h"
#include "presentation/building_animation_controller.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "runtime/model.h"
#include "runtime/tween.h"

using Show = PawnAnimationController;

void Undo::ResetGame() {
  if (gm.endMenus().isPending()) return;
  if (!gm.GodSirenDone) return gm.endMenus().RestartWithSameGods(false);
  if (!gm.GameEnd) {
    const Busy busy(gm.busy);
    gm.computer().stop();
    gm.Logger("Reset Start");
    gm.dropPopup();
    if (runtime::Object* popup = gm.app().find("PopupMessagePrefab(Clone)")) popup->destroy();
    gm.indicators().clearAll();
    marks::clearTurn();
    if (runtime::Camera* camera = gm.app().mainCamera()) camera->shake({}, 0);  // what shook it never happened
    if (gm.activeplayer != -1 && gm.OrvuUndoDone && ownTurn_) leaveControl();
    undoEngine();
    actionsLeft_ = gm.api().history.size();
    gm.GodNemesisFrom = gm.GodNemesisTo = "";
    if (gm.activeplayer == -1)
      undoPlacement();
    else
      undoTurn();
    playEffect("event:/SFX/Generic/Undo");
    gm.Logger("Reset End");
  }
  if (gm.activeplayer == -1) gm.placement().showPlaces();
  gm.CanIReset = true;
}

// --- In the engine

void Undo::undoEngine() {
  if (gm.OrvuUndoDone) {  // control that was taken is given back, of which the engine never knew
    if (gm.GodDionysusEndImpersonate) gm.Logger("Human - Undo (" + gm.legal().description + ")");
    return;
  }
  gm.OrvuUndoDone = true;
  gm.undoWholeTurn();
  // The engine counts Dionysus's declined control of an opponent as a turn, also when it was asked in a controlled
  // turn.
  if (gm.SkipImpersonateClicked && gm.legal().awaiting(awaits::kDionysusMove)) gm.undoWholeTurn();
  gm.Logger("Human - Undo (" + gm.legal().description + ")");
}

void Undo::takeBackStep() {
  gm.undoAction();
  gm.OrvuUndoDone = gm.api().history.size() == turnBegan_;
  gm.Logger("Human - Undo Step (" + gm.legal().description + ")");
}

// --- Placement

void Undo::undoPlacement() {
  gm.CountDownStarted = false;
  gm.currentState = HandOver::inactive;
  const int placer = gm.activeplayerplacingpawn;
  if (placer != -1) {
    gm.HestiaMovedInTheCenter[std::size_t(placer)] = false;
    for (auto& w : gm.m_Players[std::size_t(placer)].m_Pawns) {
      if (!w) continue;
      gm.CreateGrid(w->square());
      --gm.NumPawns;
      w->object().destroy();
      w = nullptr;
    }
  }
  gm.activeplayerCanPlacePawn = true;
  gm.activeplayerplacingpawn = -1;
  gm.alignHourglass(gm.placement().CalculatePlayerToPlacePawn());
}

// --- A turn of the match

void Undo::turnEnds(bool dionysusControls) {
  turnBegan_ = gm.api().history.size();
  ownTurn_.reset();
  if (dionysusControls) ownTurn_ = {gm.StartTurn, gm.m_Game};
}

// Dionysus has taken control, and nobody has moved: this is his own turn again, with all that he has built.
void Undo::leaveControl() {
  Player& controlled = gm.active();
  controlled.isCPU = controlled.isCPUOriginal;
  gm.GodDionysusEndImpersonate = false;
  gm.activeplayer = Match::other(gm.activeplayer);
  gm.StartTurn = std::move(ownTurn_->start);
  gm.m_Game = std::move(ownTurn_->board);
  ownTurn_.reset();
  gm.OrvuUndoDone = false;
}

void Undo::undoTurn() {
  if (gm.opponent().GodName == God::Eris && gm.GodDionysusEndImpersonate) gm.activeplayer = gm.mover();
  const int player = gm.activeplayer;
  gm.currentState = HandOver::inactive;
  gm.letGo();
  gm.stopSequences();  // what was under way belongs to a turn that never was

  const int seats = int(gm.m_Players.size());
  eachSquare([&](Square s) { restorePieces(s); });
  for (int p = 0; p < seats; ++p) restoreWorkers(p);
  gm.NumPawns = gm.m_Game.NumPawns, gm.TotalNumberofPawn = gm.m_Game.TotalNumberofPawn;
  gm.stopSequences();  // nobody arrives or leaves: they stand there
  for (int p = 0; p < seats; ++p) placeWorkers(p);
  gm.panel().StopAllFlames();
  gm.RestoreStart(true);
  eachSquare([&](Square s) { raiseFlame(gm, s); });
  restoreTokens();
  gm.sequences().showAdonis();
  for (int seat : {0, 1})
    if (gm.m_Players[std::size_t(seat)].StaticGodName == God::Morpheus)
      gm.start(Show::UpdateMorpheusIndicator(gm.GodMorpheusNumberofNectarTokens[std::size_t(seat)], seat));

  gm.turn().ChangePlayer(TurnChange::kBegins, player);

  gm.alignHourglass(gm.controller());
  // His hearts were there from the turn before.
  const int before = Match::other(gm.activeplayer);
  const PawnManager *first = gm.worker(before, 0), *second = gm.otherWorker(before, 0);
  if (gm.opponent().GodName == God::Eros && first && second && std::abs(first->x - second->x) <= 2 &&
      std::abs(first->z - second->z) <= 2)
    Show::SpawnErosAbility(first->object(), second->object());
}

// The engine stands at the turn's start again: its towers say which pieces belong here.
void Undo::restorePieces(Square s) {
  const Match::Tower tower = gm.towerInEngine(s);
  for (int kind = 0; kind < int(std::size(kPieces)); ++kind) {
    const bool stands = kind == kDome ? tower.dome : tower.blocks > kind;
    const std::string name = pieceName(kPieces[kind].name, s);
    std::vector<runtime::Object*> there;  // one that was thrown off may still be on its way
    for (runtime::Object* o : gm.app().find("Board")->children())
      if (o->name() == name) there.push_back(o);
    if (!stands || there.size() > 1)
      for (runtime::Object* o : std::exchange(there, {})) o->destroy();
    if (!stands) continue;
    if (there.empty()) {
      there.push_back(&gm.app().createFrom(gm.*kPieces[kind].source, gm.app().find("Board")));
      there.front()->setName(name);
    }
    runtime::Object* piece = there.front();
    runtime::tween::cancel(*piece);  // it may still have been falling
    runtime::Vec3 place = gm.pointOn(s);
    place.y = gm.CalculateHeight(kind == kDome ? tower.blocks : kind);
    piece->setLocalPosition(place);
    piece->setLocalAngles({0, float(gm.Rotations[s]), 0});
  }
  gm.Buildings[s] = gm.m_Game.m_Board[s];
}

// Takes off whom the turn brought and brings back whom it took.
void Undo::restoreWorkers(int playerid) {
  auto& workers = gm.m_Players[std::size_t(playerid)].m_Pawns;
  const auto& then = gm.m_Game.m_Players[std::size_t(playerid)].m_Pawns;
  for (std::size_t i = workers.size(); i-- > 0;)
    if (std::ranges::find(then, workers[i], &TurnStart::Worker::pawn) == then.end())
      gm.start(gm.sequences().RemovePawn(playerid, int(i), false, false));
  for (std::size_t i = 0; i < then.size(); ++i) {
    if (i < workers.size() && workers[i] == then[i].pawn) {
      workers[i]->enlist(playerid, int(i));  // the others had moved up
      continue;
    }
    workers.insert(workers.begin() + std::ptrdiff_t(i), nullptr);
    gm.start(gm.sequences().AddPawn(playerid, int(i), then[i].at, false, then[i].figure));
  }
}

void Undo::placeWorkers(int playerid) {
  Player& player = gm.m_Players[std::size_t(playerid)];
  const TurnStart::Seat& then = gm.m_Game.m_Players[std::size_t(playerid)];
  player.GodName = then.GodName;
  player.StaticGodName = then.StaticGodName;
  for (std::size_t i = 0; i < then.m_Pawns.size(); ++i) {
    PawnManager* w = player.m_Pawns[i];
    if (!w) continue;
    w->stopSequences();
    w->object().stopSequences();
    runtime::tween::cancel(w->object());
    w->setSquare(then.m_Pawns[i].at);
    w->object().setLocalPosition(gm.pointOn(then.m_Pawns[i].at));
    gm.done(*w);
  }
}

void Undo::restoreTokens() {
  if (gm.isPlayingGod(God::Aeolus)) {
    marks::clear({Mark::AeolusArrow});
    Show::ClearAeolusToken(false);
    Show::StopAeolusWindAnimation();
    if (gm.GodAeolusWindTokenDeployed) {
      const std::string name = OrientWind({-gm.GodAeolusBlockedx, -gm.GodAeolusBlockedz});
      gm.start(Show::SpawnAeolusToken(name, false));
      gm.start(Show::PlayAeolusWindAnimation(name));
    }
  }
  for (const char* tag : {"InspirationToken", "TalusDeployedToken", "WhirpoolToken"}) animation::destroyByTag(tag);
  for (std::size_t p = 0; p < gm.InspirationTokenPosition.size(); ++p) {
    for (const Square s : gm.InspirationTokenPosition[p]) Show::SpawnClioToken(gm.pointOn(s), int(p), false);
    for (const Square s : gm.WhirpoolTokenPosition[p])
      gm.start(Show::SpawnCharybdisToken(gm.pointOn(s), int(p), pieceName("Whirpool", s), false));
  }
  for (const TalusToken& t : gm.TalusTokenPosition)
    gm.start(
        Show::SpawnTalusToken(gm.pointOn(t.at), t.owner, "Talus Deployed Token " + std::to_string(t.owner + 1), false));
}
