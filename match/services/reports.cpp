#include "match/services/reports.h"

#include <cmath>
#include <utility>

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/account.h"
#include "match/services/leader_board.h"

namespace {

constexpr float kScrollStep = 0.125f;

// How much one match counts: beginners find their place soon, masters move little.
float weight(int matches, int rating) {
  if (matches <= 30) return 40;
  return rating < 2400 ? 20 : 10;
}

// The share of points that a player may expect.
float expected(int rating, int opponent) { return 1 / (1 + std::pow(10.f, float(opponent - rating) / 400)); }

}  // namespace

void Reports::achieved(std::string_view achievement) {
  if (!setting::achievement(achievement)()) news->emplace_back(achievement);
  setting::achievement(achievement) = true;
  Account::current().saveProgress();
}

void Reports::CountVictory(int winner) const {
  auto* board = gm.app().findComponent<LeaderBoard>();
  if (!board || !gm.Multiplayer || winner < 0 || winner != gm.OriginalLocalPlayerId || gm.m_Players.empty()) return;
  if (std::exchange(board->scorecreated, true)) return;
  board->CreateNewScore(namesOf(gm.m_Players[std::size_t(winner)].StaticGodName).card, 1);
}

void Reports::UpdateElo(bool isDraw, int forceplayer) {
  if (setting::privateRoom()) return;
  const int self = gm.OriginalLocalPlayerId;
  if (self < 0 || std::size_t(self) >= gm.m_Players.size()) return;
  Player& player = gm.m_Players[std::size_t(self)];
  const bool won = forceplayer == -1 ? player.isWinner : forceplayer == self;
  if (won)
    setting::onlineMatchWon = true;
  else if (forceplayer == -1)
    setting::onlineMatchLost = true;
  if (gm.ELOUpdated || !signedIn()) return;
  gm.ELOUpdated = true;

  float scroll = setting::onlineScrollPercent();
  if (won && scroll < 1) scroll += kScrollStep;
  if (!won && scroll > 0) scroll -= kScrollStep;
  if (won && scroll == 1) achieved("achievement_ascension");
  setting::onlineScrollPercent = scroll;
  setting::onlineWinRate = setting::onlineWinRate() + (won ? 1 : -1);

  setting::onlineMatches = setting::onlineMatches() + 1;
  const float points = isDraw ? 0.5f : won ? 1 : 0;
  const int other = gm.m_Players[std::size_t(Match::other(self))].ELO;  // 0: he hasn't been introduced yet
  const float share = expected(player.ELO, other == 0 ? player.ELO : other);
  const float rating = float(player.ELO) + weight(setting::onlineMatches(), player.ELO) * (points - share);
  player.ELO = int(std::lrint(rating));  // halves to the even neighbour
  setting::onlineRating = player.ELO;
  Account::current().reportRating(player.ELO, {});
  Account::current().saveProgress();
}
