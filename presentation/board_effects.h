// BoardEffects: what the gods' lasting powers show on the board and on the players' frames.
//
// The rules decide nothing here: each effect asks the match where its power acts now.
#pragma once

#include "match/model/match.h"
#include "runtime/sequence.h"

class BoardEffects {
 public:
  explicit BoardEffects(Match& match) : gm(match) {}

  // Markers on squares.
  void PlayLimusEffect(int playerid);  // where he may not build
  void PlayHeraEffect();
  void PlayPanEffect(int playerid);
  void PlayHippolytaEffect(int playerid);
  void UpdateAphroditeEffect();  // rings around workers that she holds

  // The glow of a player's frame while his power acts. The last three: of the opponent of `playerid`.
  void SetGlowingTab();
  void SetGlowingTabHarpies(int playerid, bool glow);  // sets isHarpiesActing too
  void SetGlowingTabHera(int playerid, bool glow);
  void SetGlowingTabLimus(int playerid, bool glow);

  runtime::Sequence ShowCardDrawn(int id);  // Tyche's card, for two seconds
  runtime::Sequence HadesAnimation();       // lava bursts, without end

 private:
  bool bindsMover();
  bool showRings();
  void setGlow(int player, bool on);

  Match& gm;
};
