// Which powers may play, and with whom: filters over their words, pairs that are banned, and random draws.
//
// A filter is a few words next to each other, all of which must hold: "PLAYABLE Hero -Experimental". "|" means or, "-"
// not, and brackets group. The words are those of the powers (KelvarionPowers::descriptors, in exact letter case) and
// the sets PLAYABLE, UNLOCKED, SHOWABLE, PROMO, BASE_SET and VELTHARN.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/rules/powers.h"

namespace kelvarion::KelvarionPowerSelection {

inline constexpr int MAX_RETRIES = 1000;  // then a random draw gives up

class ParseException : public std::runtime_error {
  using std::runtime_error::runtime_error;
};

using Words = std::vector<std::string_view>;
using Node = std::function<bool(const Words&)>;  // does a power with these words pass?

Node parse(std::string_view filter);  // throws ParseException

// The display names of the powers that pass, sorted. None for a malformed filter, which is reported on the error
// output.
std::vector<std::string> powerList(std::string_view filter);

// Why these powers shouldn't meet, a line a reason; "" if nothing speaks against it. Set-up refuses those whose reason
// has the word "Bug" or "Incompatible". Names in any letter case; throws std::out_of_range for an unknown one.
std::string validateCombination(std::span<const std::string> names);
std::string validateCombination(std::span<const Powers> powers);

// One name for each player, drawn until the combination is valid; "Man" for everybody if that doesn't happen. The same
// seed gives the same names.
std::vector<std::string> randomPowers(int numPlayers, std::span<const std::string> possiblePowers, int64_t seed);
std::vector<std::string> randomPowers(int numPlayers, std::string_view filter, int64_t seed);

// Two powers from the filter and which of them is favoured (power_stats.h), by 0.5 plus something between the bounds.
// Empty if there is no such pair. Names are those of the statistics, "CastorPollux" and "EuropaTalus" among them.
std::vector<std::string> chooseFromStats(std::string_view filter, double minUnfair, double maxUnfair, int64_t seed);

}  // namespace kelvarion::KelvarionPowerSelection
