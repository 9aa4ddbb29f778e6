// Turns by taps, for tests of what follows from them.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <string_view>

#include "match/services/power_button.h"
#include "runtime/widgets.h"
#include "tap_player.h"

// Actions with ", " between them.
inline void play(MatchTable& match, std::string_view line) {
  while (!line.empty()) {
    const std::size_t end = std::min(line.find(", "), line.size());
    const std::string action(line.substr(0, end));
    line.remove_prefix(std::min(end + 2, line.size()));
    TapPlayer(match).play(action);
    ASSERT_TRUE(match.rest()) << action;
    if (!match.gm->GameEnd) ASSERT_EQ(match.gm->differenceFromEngine(), "") << action;
  }
}

inline void click(MatchTable& match, const runtime::Object& button) {
  const auto corners = button.get<runtime::Box>()->corners();
  match.touch((corners[0] + corners[2]) * 0.5f);
}

inline const runtime::Object& objectOf(const MatchTable& match, PowerButton button) {
  return *match.app.find("Canvas")->child("ControlPanel")->child(rowOf(button).name);
}
