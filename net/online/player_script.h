// PlayerScript: a player's object in an online match, "Player(Clone)" with the tag "Player". Each device has one of its
// own, by which its player's commands go out, and one of the other's.
#pragma once

#include "match/services/online.h"
#include "runtime/object.h"

class CustomManager;

class PlayerScript : public runtime::Component, public CommandSender {
 public:
  PlayerScript(CustomManager& connection, bool mine) : connection_(connection), mine_(mine) {}
  bool isMine() const override;
  bool send(Command) override;
  LineState line() const override;

 private:
  runtime::Ref<CustomManager> connection_;
  bool mine_;
  double clockSentAt_ = -1;
  int turnSent_ = -1;
};
