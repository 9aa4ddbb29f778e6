// Scores on a board, as accounts keep them for all to read: a line each, the number and what it belongs to.
//
//   scores/Kelvarion/ann    "1520 ann"
//   scores/God/ann          "3 Apollo", "1 Pan"
#pragma once

#include <string>
#include <vector>

#include "runtime/post.h"

struct Score {
  std::string account, name;
  double value;
};

// Strangers have written them: what can't be read is left out, names are made harmless.
std::vector<Score> scoresOf(const std::vector<runtime::Kept>&);
// Of the board of ratings: one for each account, under its own name, whatever it has written.
std::vector<Score> ratingsOf(const std::vector<runtime::Kept>&);
std::string scoreLine(double value, const std::string& name);
std::string numberText(double);  // as short as it can be
