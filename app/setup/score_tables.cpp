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
  p.ratings->text = page(runtime::localized("BEST RATINGS", "MIGLIORI PUNTEGGI"), p.board->scores);
  p.gods->text = page(runtime::localized("VICTORIES BY GOD", "VITTORIE PER DIVINITÀ"), p.board->scores2);
}
