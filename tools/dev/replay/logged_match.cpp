#include "tools/dev/replay/logged_match.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "runtime/words.h"

namespace replay {

namespace {

constexpr std::string_view kSeats[] = {"---Player 1 = ", "---Player 2 = "};
constexpr std::string_view kBegins = "Game will be logged in";
// They have a "=", too.
constexpr std::string_view kRemarks[] = {"api.applyMove(", "Music Level ="};

bool has(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

// "Castor & Pollux (CPU3)---------"
God readGod(std::string_view text) {
  const std::string name(text.substr(0, text.rfind(" (")));
  const auto god = findGod(&GodNames::card, name);
  if (!god) throw std::runtime_error(runtime::say("there is no god \"{}\"", {name}));
  return *god;
}

// "Human - Build=Tile-c3 (Black (Pan)  to move)". What the match has passed by itself names no action.
std::optional<LoggedStep> readStep(std::string_view text) {
  if (has(text, " - Undo (")) return LoggedStep{.kind = LoggedStep::TakesBack};
  if (has(text, " - Resign (") || has(text, " - Resigning=")) return LoggedStep{.kind = LoggedStep::Resigns};
  const std::size_t equals = text.find('=');
  const std::size_t begins = text.substr(0, equals).rfind(" - ");
  if (equals == text.npos || begins == text.npos) return std::nullopt;
  if (std::ranges::any_of(kRemarks, [&](std::string_view remark) { return text.starts_with(remark); }))
    return std::nullopt;

  LoggedStep step;
  step.word = text.substr(begins + 3, equals - begins - 3);
  text.remove_prefix(equals + 1);
  step.action = text.substr(0, text.find(" ("));
  if (step.word == "Impersonate" && step.action.starts_with("Player")) step.kind = LoggedStep::Controls;
  if (step.action.empty() || step.action == "Forced Pass") step.action = "Pass";
  return step;
}

}  // namespace

LoggedMatch readLog(std::istream& file) {
  LoggedMatch match;
  bool seated[2] = {}, begun = false;
  int number = 0;
  for (std::string line; std::getline(file, line);) {
    ++number;
    if (!line.empty() && line.back() == '\r') line.pop_back();
    for (std::size_t seat = 0; seat < 2 && !begun; ++seat)
      if (line.starts_with(kSeats[seat])) {
        match.gods[seat] = readGod(std::string_view(line).substr(kSeats[seat].size()));
        seated[seat] = true;
      }
    if (has(line, kBegins)) {
      begun = true;
      continue;
    }
    if (!begun) continue;
    if (has(line, " - Undo Step (")) {  // somebody thought better of his last action
      if (!match.steps.empty()) match.steps.pop_back();
      continue;
    }
    if (auto step = readStep(line)) {
      step->line = number;
      match.steps.push_back(std::move(*step));
    }
  }
  if (!begun || !seated[0] || !seated[1]) throw std::runtime_error(runtime::say("it isn't the log of a match"));
  return match;
}

}  // namespace replay
