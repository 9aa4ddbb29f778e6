#include "match/services/leader_board.h"

#include <algorithm>
#include <sstream>

#include "match/catalogue/settings.h"
#include "runtime/app.h"

namespace {

constexpr setting::Text kWaiting{"WaitingVictories"};  // a god a line; nobody else reads it
constexpr std::size_t kMostWaiting = 20;
constexpr const char* kGodBoard = "God";
const runtime::PerApp<bool> onTheirWay{false};  // the boards of two screens must not send them twice

}  // namespace

void LeaderBoard::CreateNewScore(const std::string& userName, int score) {
  if (gameName == kGodBoard) {
    const std::string waiting = kWaiting();
    if (std::size_t(std::ranges::count(waiting, '\n')) < kMostWaiting) kWaiting = waiting + userName + "\n";
    return sendWaiting();
  }
  if (runtime::Post* post = app().post.get())
    post->keep("scores/" + gameName + "/" + post->account(), scoreLine(score, userName));
}

// Added to those that the account has already.
void LeaderBoard::sendWaiting() {
  if (gameName != kGodBoard || !app().post || !app().post->connected() || kWaiting().empty()) return;
  const std::string shelf = "scores/God/" + app().post->account();
  app().post->read(*this, shelf, [this, shelf](const auto& found) {
    if (!found || onTheirWay || kWaiting().empty()) return;
    std::map<std::string, int> victories;
    for (const Score& score : scoresOf(*found)) victories[score.name] += int(std::clamp(score.value, 0.0, 1e6));
    std::istringstream waiting(kWaiting());
    for (std::string god; std::getline(waiting, god);) ++victories[god];
    std::string entry;
    for (const auto& [god, count] : victories) entry += scoreLine(count, god) + "\n";
    onTheirWay = true;
    app().post->keep(shelf, entry, [count = kWaiting().size()](bool kept) {
      onTheirWay = false;
      if (kept) kWaiting = kWaiting().substr(count);  // another one may have come meanwhile
    });
  });
}

// --- The tables

std::vector<Score> LeaderBoard::best(const std::string& board, std::vector<Score> scores, std::size_t count) {
  if (board == kGodBoard) {
    std::map<std::string, double> sums;
    for (const Score& score : scores) sums[score.name] += score.value;
    scores.clear();
    for (const auto& [god, victories] : sums) scores.push_back({"", god, victories});
  }
  std::ranges::stable_sort(scores, std::ranges::greater(), &Score::value);
  if (scores.size() > count) scores.resize(count);
  return scores;
}

void LeaderBoard::GetLeaderboard() {
  if (!app().post) return;
  app().post->read(*this, "scores/" + gameName + "/+", [this](const auto& found) {
    if (!found) return;
    loaded = true;
    const auto list =
        best(gameName, gameName == kGodBoard ? scoresOf(*found) : ratingsOf(*found), std::size_t(txt_max));
    if (list.empty()) return;
    std::string& table = gameName == kGodBoard ? scores2 : scores;
    table.clear();
    int rank = 0;
    for (const Score& score : list)
      table += std::to_string(++rank) + " \t" + score.name + " \t" + numberText(score.value) + " \t\n";
  });
}
