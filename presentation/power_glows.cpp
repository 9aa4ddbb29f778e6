// Whose frame glows because his power binds the other player now, and the rings of Aphrodite.
#include "presentation/board_effects.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"

using Show = PawnAnimationController;
using runtime::Sequence;

// His power binds whoever moves now, if it can bind him at all.
bool BoardEffects::bindsMover() {
  if (gm.activeplayer == -1) return false;
  switch (gm.opponent().StaticGodName) {
    case God::Hades:
    case God::Hypnus:
    case God::Persephone:
      return !gm.checks().movesPreventedByOtherPower().empty();
    case God::Aphrodite:
      return showRings();
    default:
      return false;
  }
}

void BoardEffects::SetGlowingTab() {
  marks::fade({Mark::Aphrodite});  // in her own turn nobody is held
  std::array<bool, 2> glows{};
  if (gm.isPlayingGod(God::Athena)) {
    if (gm.GodAthenaSteppedUp[0])
      glows[0] = true;
    else if (gm.GodAthenaSteppedUp[1])
      glows[1] = true;
  }
  if (gm.isPlayingGod(God::Adonis) && gm.AdonisPlayerId != -1) glows[gm.AdonisPlayerId == 1 ? 0 : 1] = true;
  if ((gm.isPlayingGod(God::Dionysus) || gm.isPlayingGod(God::Eris)) && gm.GodDionysusEndImpersonate)
    glows[std::size_t(gm.controller())] = true;
  for (int player : {0, 1}) {
    const God god = gm.m_Players[std::size_t(player)].GodName;
    if (god == God::Aeolus && gm.GodAeolusWindTokenDeployed) glows[std::size_t(player)] = true;
    if (god == God::Hippolyta && gm.activeplayer != player) glows[std::size_t(player)] = true;
  }
  if (bindsMover()) glows[std::size_t(Match::other(gm.activeplayer))] = true;
  for (int player : {0, 1}) setGlow(player, glows[std::size_t(player)]);
}

void BoardEffects::SetGlowingTabHarpies(int playerid, bool glow) {
  gm.isHarpiesActing = glow;
  SetGlowingTabHera(playerid, glow);
}
void BoardEffects::SetGlowingTabHera(int playerid, bool glow) { setGlow(Match::other(playerid), glow); }
void BoardEffects::SetGlowingTabLimus(int playerid, bool glow) { SetGlowingTabHera(playerid, glow); }

void BoardEffects::setGlow(int player, bool on) {
  on ? Show::StartGodFrameGlow(player) : Show::StopGodFrameGlow(player);
}

void BoardEffects::UpdateAphroditeEffect() {
  if (gm.activeplayer != -1 && gm.opponent().StaticGodName == God::Aphrodite) showRings();
}

// True: somebody is held.
bool BoardEffects::showRings() {
  marks::clear({Mark::Aphrodite});
  bool found = false;
  for (const PawnManager* held : gm.active().m_Pawns)
    for (const PawnManager* holder : gm.opponent().m_Pawns) {
      if (!holder->square().touches(held->square())) continue;
      found = true;
      Show::SpawnAphroditeAbility(holder->object(), held->object());
    }
  return found;
}
