#include "app/godselect/computer_level.h"

#include <array>

#include "match/catalogue/settings.h"
#include "match/catalogue/texts.h"
#include "presentation/sounds.h"
#include "runtime/app.h"

namespace {

// Of the arrows: for a person like all arrows, for the computer like the campaign's badges, from leaf to red. Lighter
// than those, as they lie on a dark ribbon.
constexpr std::array kArrows{runtime::Color::hex(0xF6F1E5), runtime::Color::hex(0x9CC878),
                             runtime::Color::hex(0x7CC4E4), runtime::Color::hex(0xE2B24A),
                             runtime::Color::hex(0xF0935C), runtime::Color::hex(0xF0736A)};

}  // namespace

void CharacterSelectAIButton::begin() {
  const auto seat = setting::seat(parts_.player);
  // In the guided first match the player meets the weakest computer.
  seat.cpu = !setting::tutorialMode() ? seat.localCpu()
             : parts_.player == 0     ? setting::Controller::Human
                                      : setting::Controller::CPU1;
  show(int(seat.cpu()));
  auto& group = *object().get<runtime::CanvasGroup>();
  group.opacity = group.takesTaps = !setting::tutorialMode();  // there is nothing to choose
}

void CharacterSelectAIButton::ButtonPressed(int dir) {
  if (setting::tutorialMode()) return;
  const auto seat = setting::seat(parts_.player);
  constexpr int kCount = int(kArrows.size());
  const int level = (int(seat.cpu()) + dir + kCount) % kCount;
  playClick();
  seat.localCpu = setting::Controller(level);
  seat.cpu = seat.localCpu();
  show(level);
}

void CharacterSelectAIButton::show(int level) {
  parts_.text->text = levelName(setting::Controller(level));
  parts_.arrowNext->tint = parts_.arrowPrev->tint = kArrows[std::size_t(level)];
}
