// DeclineButtons: a god's optional step isn't wanted. `doit` is false for the button and the computer, true for the
// call that comes back from the host.
//
// A computer has told the engine before it calls; for a person it is done here.
#pragma once

#include <string_view>

#include "match/room.h"

enum class Cmd;

class DeclineButtons : public Room {
 public:
  using Room::Room;

  void SkipPlacePawn(bool doit = false);  // an extra worker; the interrupted turn goes on
  void SkipBuild(bool doit);
  void SkipWhirpool(bool doit);
  void SkipDestroy(bool doit);
  void SkipSwap(bool doit);  // Nemesis, Medea
  void SkipLure(bool doit);
  void SkipImpersonate(bool doit);
  void AeolusPass(bool doit);
  void AeolusLull(bool doit);
  void MedusaDoneEliminatingPawn(bool doit);  // Theseus too

 private:
  void decline(std::string_view action = "Pass");
  void declineWorker();
};
