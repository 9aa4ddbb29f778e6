#include "app/setup/score_tables.h"

#include <algorithm>

#include "runtime/words.h"

namespace {

std::string page(const std::string& title, std::string table) {
  if (table.empty()) return "";
  std::ranges::replace(table, '\t', ' ');
  return title + "\n" + table;
}

}  // namespace

void ScoreTables::begin() { p.board->GetLeaderboard(); }

void ScoreTables::frameStep() {
  if (p.board->loaded && !both_) {
    both_ = true;
    p.board->gameName = "God";
    p.board->GetLeaderboard();
  }
  p.ratings->text = page(runtime::say("BEST RATINGS"), p.board->scores);
  p.gods->text = page(runtime::say("VICTORIES BY GOD"), p.board->scores2);
}
