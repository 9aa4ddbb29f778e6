// ComputerPlayer: has the computer think at the right time, and keeps its answer only as long as it fits.
//
// It thinks on a clone of the engine in a thread of its own. An answer counts only for the position it was made for. An
// undo, the next turn, the end of the match, a rematch and leaving the scene stop it. What it has found for a whole
// turn is played without thinking again.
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

  // A request: the computer's next action, as soon as the board has come to rest. Nothing happens when it thinks about
  // this position already, or when it isn't its turn. The answer comes to `gm.m_ORVU`: DONE, with a legal action as
  // `result`.
  void CallOrvu();
  void stop();  // it forgets what it thought of
  void step();  // every frame: drops an answer that came too late, and asks when nobody else has

  // An answer of several steps is being played on the board; no other is wanted until it is over.
  void setHalfPlayed(bool half) { halfPlayed_ = half; }

  // For small decisions between actions: `result` has an answer in a moment. Empty when it was stopped.
  runtime::Sequence answerQuickly();

 private:
  bool decides() const;  // a computer, and now
  bool isCurrent(std::uint64_t thought) const { return thought == thought_; }
  runtime::Sequence think(std::uint64_t thought);
  runtime::Sequence ask(std::string level, std::uint64_t thought);  // once; the answer is in m_ORVU.result
  std::string planned() const;  // the next step of the turn that was found last; empty when it went another way
  std::string fallback() const;

  Match& gm;
  runtime::Job job_;
  bool answered_ = false;
  std::uint64_t thought_ = 0;  // counts what was begun, so that what was stopped knows it
  std::uint64_t stamp_ = 0;    // of the position that it thinks about
  bool halfPlayed_ = false;
  std::vector<std::string> plan_;  // steps of one turn
  std::size_t planFrom_ = 0;       // so many actions were played before its first
};
