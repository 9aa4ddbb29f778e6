// Room: a piece of a match's work. It keeps no state of its own beyond what only it needs; the match has the state.
#pragma once

class GameManager;

class Room {
 public:
  explicit Room(GameManager& match) : gm(match) {}
  Room(const Room&) = delete;

 protected:
  GameManager& gm;
};
