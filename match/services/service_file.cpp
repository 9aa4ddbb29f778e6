#include "match/services/service_file.h"

#include "runtime/app.h"

runtime::SettingsFile serviceSettings(const runtime::App& app) {
  const std::string& folder = app.options().dataFolder;
  return runtime::SettingsFile(folder.empty() ? "" : std::filesystem::path(folder) / "services.cfg");
}
