// PowerButtons: a god's power is wanted. A button opens the step; the tap that follows carries it out.
#pragma once

#include "match/model/square.h"
#include "match/room.h"

class PawnManager;

class PowerButtons : public Room {
 public:
  using Room::Room;

  void BuildDome();  // Heracles, Polyphemus, Selene
  void CastorPolluxBothBuild();
  void bothBuild();        // the twins have chosen it, or can't move
  void BuildBeforeMove();  // Achilles, Prometheus
  void PlacePawn();        // Jason
  // Dionysus, Eris: by the button, or by a tap on a worker who can be controlled.
  void ImpersonatePlayer(const PawnManager* chosen = nullptr);
  bool mayControl(const PawnManager&) const;
  void ManageImpersonate(int playerid);  // the opponent's workers are his for a turn
  void HeroOdysseusSelectCorneredPlayer(int playerid, int pawnid, Square chosen);

  // Set-up squares of gods that are not offered: where the marker lies now is confirmed, and then it is hidden.
  void confirmMoerae();
  void confirmTartarus();
  void GodMoeraeSetDone();
  void GodTartarusSetDone();
  void ShowMoeraeSquare();
};
