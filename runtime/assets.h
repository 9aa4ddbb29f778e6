// Where the game's data files are.
#pragma once

#include <filesystem>

namespace runtime {

// The folder "assets" beside the program or in a folder above it, or else below the working folder. Empty: none there.
std::filesystem::path findAssets();

}  // namespace runtime
