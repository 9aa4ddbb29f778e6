// DeclineButtons: a god's optional step isn't wanted.
//
// A computer has told the engine before it asks; for a person it is done here.
#pragma once

#include <string_view>

#include "match/room.h"

class DeclineButtons : public Room {
 public:
  using Room::Room;

  // Most of them. The turn goes on with what the engine asks next, or ends.
  void decline(std::string_view action = "Pass");

  void SkipPlacePawn();  // an extra worker; the interrupted turn goes on
  void SkipBuild();
  void SkipLure();
  void SkipImpersonate();
  void AeolusLull();
  bool mayGiveUpDomes() const;  // Heracles, who then builds like everybody

 private:
  void giveUpDomes();
};
