#include "app/godselect/computer_level.h"

#include <array>

#include "match/catalogue/settings.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

namespace {

struct Level {
  const char *english, *italian;
  runtime::Color arrows;  // from calm to fierce
};
constexpr std::array<Level, 6> kLevels{{
    {"HUMAN", "UMANO", runtime::Color::hex(0xE2B24A)},
    {"NOVICE AI", "IA NOVIZIA", runtime::Color::hex(0xE27A4A)},
    {"MODEST AI", "IA MODESTA", runtime::Color::hex(0xE24A9E)},
    {"SKILLED AI", "IA MEDIA", runtime::Color::hex(0x9A4AE2)},
    {"EXPERT AI", "IA ESPERTA", runtime::Color::hex(0x564AE2)},
    {"GODLIKE AI", "IA DIVINA", runtime::Color::hex(0x4A7AE2)},
}};

}  // namespace

void CharacterSelectAIButton::begin() {
  const auto seat = setting::seat(parts_.player);
  // In the guided first match the player meets the weakest computer.
  if (setting::tutorialMode()) seat.cpu = parts_.player == 0 ? setting::Controller::Human : setting::Controller::CPU1;
  show(int(seat.cpu()));
}

void CharacterSelectAIButton::ButtonPressed(int dir) {
  if (setting::tutorialMode()) return;
  const auto seat = setting::seat(parts_.player);
  constexpr int kCount = int(kLevels.size());
  const int level = (int(seat.cpu()) + dir + kCount) % kCount;
  playClick();
  seat.cpu = setting::Controller(level);
  show(level);
}

void CharacterSelectAIButton::show(int level) {
  const Level& now = kLevels[std::size_t(level)];
  parts_.text->text = app().language() == "Italian" ? now.italian : now.english;
  parts_.arrowNext->tint = parts_.arrowPrev->tint = now.arrows;
}
