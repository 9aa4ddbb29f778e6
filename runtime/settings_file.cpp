#include "runtime/settings_file.h"

#include <algorithm>
#include <charconv>
#include <sstream>

#include "runtime/files.h"
#include "runtime/words.h"

namespace runtime {

SettingsFile::SettingsFile(const std::filesystem::path& file) {
  namespace fs = std::filesystem;
  std::error_code problem;
  const fs::file_status status = fs::status(file, problem);
  if (status.type() == fs::file_type::not_found) return;
  std::string text;
  unreadable_ = problem || bool(readFile(file, text));
  if (unreadable_) return;
  const fs::perms others = fs::perms::group_all | fs::perms::others_all;
  if ((status.permissions() & others) != fs::perms::none)
    fs::permissions(file, others, fs::perm_options::remove, problem);
  std::istringstream in(text);
  for (std::string line; std::getline(in, line);) {
    const std::size_t equals = line.find('=');
    if (equals == line.npos || trimmed(line).starts_with('#')) continue;
    const std::string_view name = std::string_view(line).substr(0, equals);
    settings_[std::string(trimmed(name))] = trimmed(std::string_view(line).substr(equals + 1));
  }
}

std::string SettingsFile::text(std::string_view name) const {
  const auto found = settings_.find(name);
  return found == settings_.end() ? "" : found->second;
}

int SettingsFile::whole(std::string_view name, int otherwise) const {
  const std::string value = text(name);
  int number = 0;
  const auto [end, problem] = std::from_chars(value.data(), value.data() + value.size(), number);
  return problem == std::errc() && end == value.data() + value.size() ? number : otherwise;
}

std::vector<std::string> SettingsFile::list(std::string_view name) const {
  const std::string value = text(name);
  std::vector<std::string> parts;
  for (std::size_t from = 0; from < value.size();) {
    const std::size_t end = std::min(value.find(',', from), value.size());
    const std::string_view part = trimmed(std::string_view(value).substr(from, end - from));
    if (!part.empty()) parts.emplace_back(part);
    from = end + 1;
  }
  return parts;
}

}  // namespace runtime
