#include "app/godselect/set_boxes.h"

#include <algorithm>

#include "match/catalogue/settings.h"
#include "runtime/app.h"

namespace {

constexpr std::array<const setting::Flag*, 4> kSets{&setting::baseGods, &setting::veltharnGods, &setting::promoGods,
                                                    &setting::heroes};

}  // namespace

void SetBoxes::begin() {
  for (const auto& box : boxes_) box->changed.add(this, [this](bool) { UpdatePlayerPrefs(); });
}

void SetBoxes::read() {
  for (std::size_t i = 0; i < kSets.size(); ++i) boxes_[i]->setWithoutNotify((*kSets[i])());
}

// Without any set there would be no god to draw: then all count again.
void SetBoxes::UpdatePlayerPrefs() {
  const bool none = std::ranges::none_of(boxes_, [](const auto& box) { return box->on(); });
  for (std::size_t i = 0; i < kSets.size(); ++i) *kSets[i] = none || boxes_[i]->on();
  app().each<SetBoxes>([](SetBoxes& boxes) { boxes.read(); });
}
