#include "match/services/reports.h"

#include <charconv>
#include <cmath>
#include <string>

#include "match/catalogue/player_prefs.h"
#include "match/game_manager.h"

namespace {

constexpr float kScrollStep = 0.125f;

int countMatch() {
  const std::string stored = PlayerPrefs::GetString("OnlinePlayer1NumberofMatches");
  int matches = 0;
  std::from_chars(stored.data(), stored.data() + stored.size(), matches);
  PlayerPrefs::SetString("OnlinePlayer1NumberofMatches", std::to_string(++matches));
  return matches;
}

// How much one match counts: beginners find their place soon, masters move little.
float weight(int matches, int rating) {
  if (matches <= 30) return 40;
  return rating < 2400 ? 20 : 10;
}

// The share of points that a player may expect.
float expected(int rating, int opponent) { return 1 / (1 + std::pow(10.f, float(opponent - rating) / 400)); }

}  // namespace

void Reports::achieved(std::string_view achievement) {
  PlayerPrefs::SetString(achievement, "UNLOCKED");
  // Services outside the game will be told here.
}

void Reports::UpdateElo(bool isDraw, int forceplayer) {
  if (PlayerPrefs::GetString("PrivateRoom") == "True") return;
  const int self = gm.OriginalLocalPlayerId;
  if (self < 0 || std::size_t(self) >= gm.m_Players.size()) return;
  Player& player = gm.m_Players[std::size_t(self)];
  const bool won = forceplayer == -1 ? player.isWinner : forceplayer == self;
  if (won)
    PlayerPrefs::SetString("OnlineMatchWon", "true");
  else if (forceplayer == -1)
    PlayerPrefs::SetString("OnlineMatchLost", "true");
  if (gm.ELOUpdated || !signedIn()) return;
  gm.ELOUpdated = true;

  float scroll = PlayerPrefs::GetFloat("OnlineScrollPercent");
  if (won && scroll < 1) scroll += kScrollStep;
  if (!won && scroll > 0) scroll -= kScrollStep;
  if (won && scroll == 1) achieved("achievement_ascension");
  PlayerPrefs::SetFloat("OnlineScrollPercent", scroll);
  PlayerPrefs::SetInt("OnlinePlayer1WinRate", PlayerPrefs::GetInt("OnlinePlayer1WinRate") + (won ? 1 : -1));

  const float points = isDraw ? 0.5f : won ? 1 : 0;
  const float share = expected(player.ELO, gm.m_Players[std::size_t(Match::other(self))].ELO);
  const float rating = float(player.ELO) + weight(countMatch(), player.ELO) * (points - share);
  player.ELO = int(std::lrint(rating));  // halves to the even neighbour
  PlayerPrefs::SetString("OnlinePlayer1ELO", std::to_string(player.ELO));
  // A ranking outside the game will be told here.
}
