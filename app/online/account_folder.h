// Each account has its own settings and progress. The first one that signs in keeps what was played without any: to it
// belongs the player's folder itself, the others have theirs in it.
#pragma once

#include <optional>
#include <string>

namespace runtime {
class App;
}

// An empty account: none. Nothing: the disk doesn't tell whose the player's folder is, so nobody may sign in on it.
std::optional<std::string> folderOf(const std::string& playersFolder, const std::string& account);
void keepFolderFor(runtime::App&, const std::string& account);  // it has signed in
