// OrvuIntegration: the computer player's mind, and the place where its next action waits.
//
// `bestSteps` chooses on an engine of its own, at any of five levels; it runs on a worker thread and touches nothing
// else. When to think, and what becomes of the answer, is up to ComputerPlayer (computer_player.h); the
// frame loop takes the answer from `result`.
#pragma once

#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

namespace api {
class JavaApiImpl;
struct StateForApi;
}  // namespace api

class OrvuIntegration {
 public:
  enum ThreadStatus {
    IDLE,     // nothing is being thought about
    RUNNING,  // the computer thinks
    DONE,     // a legal action waits in `result`
    PREDONE,  // thought, not yet shown
    IDLE2,    // Odysseus chooses a corner
    BEGUN,    // the first steps of `result` are on the board; the engine hears of it with the last one
  };
  ThreadStatus OrvuStatus = IDLE;
  std::string result;

  void clear() { OrvuStatus = IDLE, result.clear(); }

  // The action of this level in the engine's position, which is the same afterwards, and after it as much of the turn
  // as was found with it. Empty when stopped.
  static std::vector<std::string> bestSteps(::api::JavaApiImpl&, std::string_view level, std::stop_token = {});
  static double speed();  // of this device, as the engine wants to know it
  static std::string quickMove(::api::JavaApiImpl&, std::stop_token = {});  // in a tenth of a second, two actions deep
};
