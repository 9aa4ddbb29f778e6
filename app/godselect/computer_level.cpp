#include "app/godselect/computer_level.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "match/catalogue/settings.h"
#include "match/catalogue/texts.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

namespace {

// Of the arrows, in turns away from green: the fiercer the redder, and purple for the last.
constexpr std::array<float, 6> kHues{0, -0.1f, -0.25f, -0.4f, -0.475f, -0.55f};

runtime::Color shiftedGreen(float turns) {
  constexpr float kGreen = 0.37f;
  const auto channel = [&](float offset) {
    const float place = std::fmod(kGreen + turns + offset + 1, 1.f) * 6;
    return 0.42f + 0.5f * std::clamp(std::abs(place - 3) - 1, 0.f, 1.f);
  };
  return {channel(0), channel(2.f / 3), channel(1.f / 3)};
}

}  // namespace

void CharacterSelectAIButton::begin() {
  const auto seat = setting::seat(parts_.player);
  // In the guided first match the player meets the weakest computer.
  seat.cpu = !setting::tutorialMode() ? seat.localCpu()
             : parts_.player == 0     ? setting::Controller::Human
                                      : setting::Controller::CPU1;
  show(int(seat.cpu()));
}

void CharacterSelectAIButton::ButtonPressed(int dir) {
  if (setting::tutorialMode()) return;
  const auto seat = setting::seat(parts_.player);
  constexpr int kCount = int(kHues.size());
  const int level = (int(seat.cpu()) + dir + kCount) % kCount;
  playClick();
  seat.localCpu = setting::Controller(level);
  seat.cpu = seat.localCpu();
  show(level);
}

void CharacterSelectAIButton::show(int level) {
  parts_.text->text = levelName(setting::Controller(level));
  SetHue(kHues[std::size_t(level)]);
}

void CharacterSelectAIButton::SetHue(float val) { parts_.arrowNext->tint = parts_.arrowPrev->tint = shiftedGreen(val); }
