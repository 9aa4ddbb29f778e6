// Each account has its own settings and progress. The first one that signs in keeps what was played without any: to it
// belongs the player's folder itself, the others have theirs in it.
#pragma once

#include <string>

namespace runtime {
class App;
}

std::string folderOf(const std::string& playersFolder, const std::string& account);  // empty: no account
void keepFolderFor(runtime::App&, const std::string& account);                       // it has signed in
