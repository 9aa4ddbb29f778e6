#include "match/turn/control.h"

#include "match/game_manager.h"
#include "match/turn/hourglass.h"
#include "match/turn/power_buttons.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"

using Show = PawnAnimationController;

// --- It is asked for

bool PowerButtons::mayControl(const PawnManager& worker) const {
  const bool eris = gm.active().GodName == God::Eris && gm.WhoIsThisPawnOwner(worker.square()) != gm.activeplayer;
  return (eris || gm.GodDionysusSelectPlayer) &&
         gm.legal().first([&](const Action& a) { return a.from == worker.square(); });
}

void PowerButtons::ImpersonatePlayer(const PawnManager* chosen) {
  gm.hideButton(PowerButton::Control);
  gm.hideButton(PowerButton::SkipControl);
  // After a controlled turn the same player is controlled again.
  const int target = gm.GodDionysusEndImpersonate ? gm.activeplayer : Match::other(gm.activeplayer);
  std::vector<Command> step{command::ManageImpersonate{target}};
  if (chosen) {
    step.push_back(command::ClearIndicators{false, false});
    step.push_back(command::ManageSliders{chosen->pawnid, chosen->object().tag(), chosen->square()});
  }
  gm.performTogether(std::move(step));
}

void PowerButtons::ManageImpersonate(int playerid) {
  if (gm.activeplayer == -1) return;
  const Player& player = gm.active();
  if (!player.isCPU) gm.Logger(gm.logLine("Human", "Impersonate", "Player" + std::to_string(playerid + 1)));
  gm.hideButton(PowerButton::Control);
  gm.hideButton(PowerButton::SkipControl);
  if (player.GodName == God::Eris) marks::clear({Mark::Arrow});
  for (PawnManager* w : player.m_Pawns)
    if (w) gm.done(*w);

  // On one device whoever plays here plays there.
  if (gm.Singleplayer) gm.m_Players[std::size_t(playerid)].isCPU = player.isCPU;
  gm.GodDionysusSelectPlayer = false;
  gm.GodDionysusStartImpersonate = true;
  gm.LocalPlayerId = gm.LocalPlayerId == gm.activeplayer ? playerid : -1;
  gm.turn().ChangePlayer(TurnChange::kEnds, playerid);
  if (gm.CountDownStarted) gm.turn().handOver();  // he has decided: there is nothing to think over
}

// --- A turn change

void Control::end() {
  if (!gm.GodDionysusEndImpersonate || gm.GodDionysusStartImpersonate) return;  // or for another turn
  gm.GodDionysusEndImpersonate = gm.StartTurn.GodDionysusEndImpersonate = false;
  Player& controlled = gm.active();
  controlled.isCPU = controlled.isCPUOriginal;
  controlled.GodName = controlled.StaticGodName;
  gm.activeplayer = Match::other(gm.mover());  // so that the engine's mover is next
  gm.LocalPlayerId = gm.StartTurn.LocalPlayerId = gm.OriginalLocalPlayerId;
}

void Control::begin() {
  marks::clear({Mark::Dionysus, Mark::Eris});
  if (!gm.GodDionysusStartImpersonate) return;
  gm.GodDionysusStartImpersonate = false;
  gm.GodDionysusEndImpersonate = true;
  gm.active().GodName = God::Mortal;

  const bool dionysus = gm.opponent().GodName == God::Dionysus;
  if (dionysus) playEffect("event:/SFX/Musical/Dionysus");
  bool apples = false;
  for (PawnManager* w : gm.active().m_Pawns) {
    if (!w) continue;
    if (dionysus) {
      Show::SpawnDionysusDrunkAbility(w->object());
    } else if (gm.legal().first([&](const Action& a) { return a.from == w->square(); })) {  // Eris can lure it
      gm.start(Show::SpawnErisAbility(w->object()));
      apples = true;
    }
  }
  if (apples) playEffect("event:/SFX/Whoosh/Eris");
}
