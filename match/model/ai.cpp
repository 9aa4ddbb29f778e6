#include "match/model/ai.h"

namespace {
constexpr std::string_view kDefaults = "\n[Config]\nEnableLog=OFF\nAIEnableUndo=OFF\nUndoSeconds=3\nAITreeDepth=3\n";
}

void AI::begin(const std::filesystem::path& dataFolder) {
  if (dataFolder.empty()) return;
  AICFGpath_ = dataFolder / "AI.cfg";
  std::error_code ignored;
  if (!std::filesystem::exists(AICFGpath_, ignored)) std::ofstream(AICFGpath_) << kDefaults;
  if (setting("EnableLog", "OFF") != "ON") return;
  LogIntoFile = true;
  if (!sr.is_open()) sr.open(dataFolder / "Log.txt", std::ios::trunc);
}

std::string AI::setting(std::string_view key, std::string_view otherwise) const {
  std::ifstream file(AICFGpath_);
  bool inSection = false;
  for (std::string line; std::getline(file, line);) {
    if (!line.empty() && line.back() == '\r') line.pop_back();
    if (line.starts_with("[")) inSection = line == "[Config]";
    const std::size_t equals = line.find('=');
    if (inSection && equals != std::string::npos && line.substr(0, equals) == key) return line.substr(equals + 1);
  }
  return std::string(otherwise);
}
