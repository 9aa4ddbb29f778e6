// AI: the developer's switches of a match, read from AI.cfg in the app's data folder.
//
//   [Config]
//   EnableLog=OFF        ON: Log.txt is open for the developers' tools
//   AIEnableUndo=OFF     ON: a computer's turn waits for its hourglass, too
//
// An edit counts from the next turn on. A missing or damaged file means the defaults.
#pragma once

#include <filesystem>
#include <fstream>
#include <string>
#include <string_view>

class AI {
 public:
  // Writes the file when there is none, and opens the log when it is asked for.
  void begin(const std::filesystem::path& dataFolder);

  std::string setting(std::string_view key, std::string_view otherwise) const;
  bool AIEnableUndo() const { return setting("AIEnableUndo", "OFF") == "ON"; }

  bool LogIntoFile = false;
  std::ofstream sr;  // Log.txt; whoever leaves the scene closes it

 private:
  std::filesystem::path AICFGpath_;
};
