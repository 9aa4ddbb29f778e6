#include "app/online/account_folder.h"

#include <filesystem>

#include "runtime/app.h"
#include "runtime/files.h"
#include "runtime/settings_file.h"

namespace fs = std::filesystem;

namespace {
constexpr const char *kOwner = "owner.cfg", *kOthers = "accounts";
}

std::optional<std::string> folderOf(const std::string& playersFolder, const std::string& account) {
  const runtime::SettingsFile file(fs::path(playersFolder) / kOwner);
  if (file.isUnreadable() && !account.empty()) return {};
  const std::string owner = file.text("account");
  if (account.empty() || owner.empty() || owner == account) return playersFolder;
  return (fs::path(playersFolder) / kOthers / account).string();
}

void keepFolderFor(runtime::App& app, const std::string& account) {
  const fs::path folder = app.options().dataFolder;
  if (folder.empty() || folder.parent_path().filename() == kOthers || fs::exists(folder / kOwner)) return;
  if (const auto problem = runtime::replaceFile(folder / kOwner, "account = " + account + "\n"))
    app.log("Can't note whose progress this is: " + problem.message());
}
