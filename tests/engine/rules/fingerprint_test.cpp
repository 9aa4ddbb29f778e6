// Has a change in the engine changed a rule? Every power that players can choose plays random games against each of
// them. A pair's number is made of all actions of its games and of how many there were to choose from.
#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <iomanip>
#include <map>
#include <sstream>

#include "engine/rules/selection/power_selection.h"
#include "tests/engine/rules/table.h"

namespace kelvarion {
namespace {

constexpr char kFile[] = PROJECT_FOLDER "/tests/engine/rules/fingerprints.txt";
constexpr int kGames = 8;  // of each pair: what Bia does behind somebody shows in few

std::string numberOf(const std::string& first, const std::string& second) {
  std::uint64_t number = 1;
  const auto add = [&](int value) { number = (number ^ std::uint64_t(value)) * 0x100000001B3; };
  const KelvarionGame start = newGame({first, second});
  for (int seed = 1; seed <= kGames; ++seed) {
    orvu::Random random(seed);
    KelvarionGame game(start);
    while (game.winner == 0 && !game.isTerminal()) {
      const int count = game.numActions(), chosen = random.next(count);
      add(count);
      number ^= std::uint64_t(game.actionHash(chosen));
      game.applyNthAction(chosen);
    }
    add(game.winner);
  }
  std::ostringstream text;
  text << std::hex << std::setfill('0') << std::setw(4) << (number >> 48);
  return text.str();
}

// A line for each power: its name, and its number with each of them.
using Numbers = std::map<std::string, Texts>;

Numbers recorded() {
  Numbers all;
  std::ifstream file(kFile);
  for (std::string line, number; std::getline(file, line);) {
    std::istringstream words(line);
    std::string power;
    words >> power;
    while (words >> number) all[power].push_back(number);
  }
  return all;
}

// Empty: there is none yet.
std::string numberIn(const Numbers& all, const std::string& first, const std::string& second) {
  const auto row = all.find(first), column = all.find(second);
  if (row == all.end() || column == all.end()) return "";
  const auto place = std::size_t(std::distance(all.begin(), column));
  return place < row->second.size() ? row->second[place] : "";
}

void write(const Numbers& all) {
  std::ofstream file(kFile);
  for (const auto& [power, numbers] : all) {
    file << power;
    for (const std::string& number : numbers) file << ' ' << number;
    file << '\n';
  }
}

TEST(Rules, AreThoseOfTheRecordedNumbers) {
  Texts powers = KelvarionPowerSelection::powerList("SHOWABLE");
  std::ranges::sort(powers);
  Numbers now;
  for (const std::string& first : powers)
    for (const std::string& second : powers) now[first].push_back(numberOf(first, second));
  const Numbers before = recorded();
  if (getenv("RENEW")) write(now);

  std::map<std::string, int> changed;
  for (const std::string& first : powers)
    for (const std::string& second : powers) {
      if (numberIn(before, first, second) == numberIn(now, first, second)) continue;
      const bool known = before.contains(first) && before.contains(second);
      for (const std::string& power : {first, second})
        if (known || !before.contains(power)) ++changed[power];  // a new power changes nothing for the others
    }
  std::vector<std::pair<int, std::string>> most;
  for (const auto& [power, pairs] : changed) most.emplace_back(pairs, power);
  std::ranges::sort(most, std::greater());
  std::string who;
  for (const auto& [pairs, power] : most) who += "\n  " + power + ": " + std::to_string(pairs);
  EXPECT_TRUE(changed.empty()) << "Games go another way now, of these powers, in so many of " << 2 * powers.size()
                               << " pairs:" << who << '\n'
                               << howToRenew();
}

}  // namespace
}  // namespace kelvarion
