#include "match/services/service_file.h"

#include "runtime/app.h"

runtime::SettingsFile serviceSettings(const runtime::App& app) {
  std::filesystem::path folder = app.options().dataFolder;
  if (folder.parent_path().filename() == "accounts") folder = folder.parent_path().parent_path();  // it's one for all
  return runtime::SettingsFile(folder.empty() ? "" : folder / "services.cfg");
}
