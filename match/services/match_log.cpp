#include "match/services/match_log.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <string>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "runtime/app.h"
#include "runtime/files.h"

namespace {

constexpr std::string_view kLineEnd = "\r\n";
constexpr std::size_t kHeadWidth = 48;
constexpr std::size_t kKept = 50;  // of each kind of file; older matches go

std::string nameFor(std::int64_t localMilliseconds) {
  const runtime::Date d = runtime::dateOf(localMilliseconds);
  char name[64];
  std::snprintf(name, sizeof name, "Log-%04d%02d%02d%02d%02d%02d.txt", d.year, d.month, d.day, d.hour, d.minute,
                d.second);
  return name;
}

}  // namespace

void MatchLog::open() {
  runtime::App& app = gm.app();
  const std::lock_guard lock(guard_);
  file_.close();
  file_.clear();
  if (app.options().dataFolder.empty()) return;  // nothing is kept

  const std::filesystem::path folder = app.options().dataFolder;
  std::int64_t now = app.clock.utcMilliseconds() + std::int64_t(app.clock.localOffsetMinutes()) * 60'000;
  std::filesystem::path path = folder / nameFor(now);
  std::error_code closed;  // a folder that nobody may enter now keeps no match from starting
  while (std::filesystem::exists(path, closed))
    path = folder / nameFor(now += 1000);  // a quick rematch keeps the old log

  runtime::makeFolders(folder);
  runtime::keepNewest(folder, "Log-", ".txt", kKept - 1);  // before this one is there: a clock may be behind
  file_.open(path, std::ios::binary | std::ios::trunc);
  if (!file_) app.log("The match log can't be written: " + path.string());
  gm.fileName = path.string();
  setting::logName = gm.fileName;
  runtime::keepNewest(folder, "Bug-", ".txt", kKept);  // what reports have left
  runtime::keepNewest(folder, "Kelvarion_screen_", ".png", kKept);
  const std::string dashes(kHeadWidth, '-');
  file_ << dashes << kLineEnd << "---GAME START-----------------------------------" << kLineEnd << dashes << kLineEnd
        << std::flush;
}

void MatchLog::head(std::string line) {
  line.resize(std::max(line.size(), kHeadWidth), '-');
  const std::lock_guard lock(guard_);
  file_ << line << kLineEnd;
}

void MatchLog::Logger(std::string_view line) {
  gm.app().note(line);
  const std::lock_guard lock(guard_);
  file_ << line << kLineEnd << std::flush;
}

// From worker threads too.
void MatchLog::LoggerEx(const std::exception& error) {
  const std::lock_guard lock(guard_);
  file_ << "ERROR: " << error.what() << "\nSOURCE: \nSTACK: \n" << std::flush;
}

void MatchLog::close() {
  const std::lock_guard lock(guard_);
  file_.close();
}
