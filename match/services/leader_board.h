// LeaderBoard: a board of scores that all accounts share: "Kelvarion", the ratings, or "God", the victories with each
// god. On that one every account keeps its own, and the board is their sum.
//
// A victory without a connection isn't lost: it is sent when the next board is used.
#pragma once

#include <string>
#include <vector>

#include "match/services/scores.h"
#include "runtime/object.h"

class LeaderBoard : public runtime::Component {
 public:
  std::string gameName = "Kelvarion";
  int txt_max = 20;

  void begin() override { sendWaiting(); }
  void CreateNewScore(const std::string& userName, int score);  // of a god: one more victory
  void GetLeaderboard();

  bool loaded = false;          // the board has answered
  bool scorecreated = false;    // by the match, once
  std::string scores, scores2;  // the tables of the ratings and of the gods

  static std::vector<Score> best(const std::string& board, std::vector<Score>, std::size_t count);

 private:
  void sendWaiting();
};
