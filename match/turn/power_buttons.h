// PowerButtons: a god's power is wanted. A button opens the step; the tap that follows carries it out.
#pragma once

#include <string>

#include "match/room.h"

class PowerButtons : public Room {
 public:
  using Room::Room;

  void BuildDome(bool doit);  // Heracles, Polyphemus, Selene
  void CastorPolluxBothBuild(bool doit);
  void BuildBeforeMove(bool doit);       // Achilles, Prometheus
  void PlacePawn(bool doit);             // Jason
  void ImpersonatePlayer();              // Dionysus, Eris
  void ManageImpersonate(int playerid);  // the opponent's workers are his for a turn
  void HeroOdysseusSelectCorneredPlayer(int playerid, int pawnid, int x, int z, bool doit);

  // Set-up squares of gods that are not offered.
  void GodMoeraeSetDone(bool doit);
  void GodTartarusSetDone(bool doit);
  void ShowMoeraeSquare();

 private:
  std::string buildPrompt() const;
};
