#include "match/services/service_file.h"

#include <filesystem>
#include <fstream>

#include "runtime/app.h"

std::string serviceSetting(const runtime::App& app, std::string_view name) {
  if (app.options().dataFolder.empty()) return {};
  std::ifstream file(std::filesystem::path(app.options().dataFolder) / "services.cfg");
  for (std::string line; std::getline(file, line);) {
    while (!line.empty() && (line.back() == '\r' || line.back() == ' ')) line.pop_back();
    if (line.starts_with(name) && line.size() > name.size() && line[name.size()] == '=')
      return line.substr(name.size() + 1);
  }
  return {};
}
