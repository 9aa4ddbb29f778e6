// ComputerPlayer: has the computer think at the right time, and keeps its answer only as long as it fits.
//
// It thinks on a clone of the engine in a thread of its own, from the moment on in which the engine waits for it: while
// the last block still falls, and while the hourglass of the person before it runs. An answer counts only for the
// position it was made for; whatever changes that ends the thought, an undo above all. So do the end of the match, a
// rematch and leaving the scene. What it has found for a whole turn is played without thinking again.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "runtime/app.h"
#include "runtime/jobs.h"
#include "runtime/sequence.h"

class Match;

// For tests of whole matches: the computers take no time to speak of.
inline const runtime::PerApp<bool> computersHurry{false};

class ComputerPlayer {
 public:
  explicit ComputerPlayer(Match& match) : gm(match) {}
  ComputerPlayer(const ComputerPlayer&) = delete;

  // A request: the computer's next action. Nothing happens when it thinks about this position already, has begun to
  // play its answer, or isn't asked by the engine. The answer comes to `gm.m_ORVU`: DONE, with a legal action as
  // `result`. It is played when the board has come to rest and the turn is the computer's own.
  void CallOrvu();
  void stop();        // it forgets what it thought of
  void turnBegins();  // what it has thought ahead stays, what was half played doesn't
  void step();        // every frame: drops an answer that came too late, and asks when nobody else has

  // For small decisions between actions: `result` has an answer in a moment. Empty when it was stopped.
  runtime::Sequence answerQuickly();

 private:
  bool decides() const;  // the engine waits for a computer
  bool isLate() const;   // what it has thought of is over
  bool isCurrent(std::uint64_t thought) const { return thought == thought_; }
  runtime::Sequence think(std::uint64_t thought);
  runtime::Sequence ask(std::string level, std::uint64_t thought);  // once; the answer is in m_ORVU.result
  std::string planned() const;  // the next step of the turn that was found last; empty when it went another way
  std::string fallback() const;

  Match& gm;
  runtime::Job job_;
  bool answered_ = false;
  std::uint64_t thought_ = 0;      // counts what was begun, so that what was stopped knows it
  std::uint64_t stamp_ = 0;        // of the position that it thinks about
  std::vector<std::string> plan_;  // steps of one turn
  std::size_t planFrom_ = 0;       // so many actions were played before its first
};
