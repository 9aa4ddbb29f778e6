// GameSimulator: plays a match again from its log, on the real board and by the taps of a person. The quickest way to
// look into a player's report. For developers.
//
// Both sides are people then; HumanOrCPU hands one over to the computer, to see how it would go on.
#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <string>

#include "runtime/widgets.h"
#include "tools/dev/replay/logged_match.h"
#include "tools/dev/replay/tap_player.h"

class GameSimulator : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::TextField> fileName;  // of a log in the data folder, without ".txt"
    runtime::Given<runtime::Text> failure;        // on a plate of its own, which is there with it
    runtime::Given<runtime::Text> multiplayer;    // says whether the match is one of two devices
    runtime::Given<runtime::Slider> level;        // of a side that is handed to the computer
  };
  explicit GameSimulator(Parts parts) : p(std::move(parts)) {}

  void SimulateGame();  // one at a time
  void ToggleMultiplayer();
  void ToggleCPUHuman();

  bool isRunning() const { return isRunning_; }
  const std::string& failure() const { return failure_; }  // why the last one ended early

  void begin() override;
  void frameStep() override;

 private:
  runtime::Sequence SimulateGameFromFile(std::filesystem::path);
  runtime::Sequence openMatch(std::array<God, 2>);
  runtime::Sequence playAll(const replay::LoggedMatch&);
  runtime::Sequence play(replay::TapPlayer&, const replay::LoggedStep&, const replay::LoggedStep* next);
  runtime::Sequence settle(bool turnToo);
  bool alreadyPlayed(const replay::LoggedStep&);
  void note(std::string_view);
  void fail(const std::string& why);
  void showFailure(const std::string& why);  // nothing: takes it away

  Parts p;
  runtime::Ref<GameManager> GM;
  std::size_t played_ = 0;  // actions of the log
  int line_ = 0;            // of the log; 0: none has been played
  struct Stand {
    std::uint64_t changes = 0;
    int activepawn = -1;
    bool stepUnderWay = false, countDownStarted = false;
    friend bool operator==(const Stand&, const Stand&) = default;
  };
  Stand stand_;
  double stillSince_ = 0;
  bool isRunning_ = false;
  std::string failure_;
};
