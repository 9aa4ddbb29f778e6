// Files that must not get lost: read whole or not at all, and written so that the old content or the new one is there.
// What root writes belongs to the folder's owner, or a player who once started the game with sudo would find his own
// progress closed to him.
#pragma once

#include <filesystem>
#include <string>
#include <system_error>

namespace runtime {

// An error that may pass, such as a network drive that is away for a moment, is waited for up to a second.
std::error_code readFile(const std::filesystem::path& file, std::string& text);

// Writes the text beside the file and renames it: whatever happens, the old content or the new one is there, whole.
std::error_code replaceFile(const std::filesystem::path& file, const std::string& text);

std::error_code makeFolders(const std::filesystem::path& folder);

// Keeps a damaged file beside itself as "….damaged", "….damaged2" …, and leaves it where it is until something takes
// its place. Gives the new name; none: the disk refuses.
std::filesystem::path keepAside(const std::filesystem::path& file);

// What games that were killed while they wrote this file have left behind.
void removeHalfMade(const std::filesystem::path& file);

// Of the files whose names begin and end so, the newest stay.
void keepNewest(const std::filesystem::path& folder, std::string_view start, std::string_view end, std::size_t most);

}  // namespace runtime
