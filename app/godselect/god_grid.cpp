#include "app/godselect/god_grid.h"

#include <algorithm>
#include <cmath>

#include "app/godselect/god_picks.h"
#include "app/godselect/pulse.h"
#include "app/shell/lock_icon.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/letters.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/words.h"

// --- A tile

void CharacterSelectButton::Init(const CharacterSelectData& god, int index, bool locked) {
  id = index;
  locked_ = locked;
  object().setName("Select_" + std::to_string(index));
  parts_.portrait->show(god.selectPortrait);
  parts_.name->text = god.shownName();
  // Two gods on one tile have a line each.
  if (auto* plate = parts_.name->object().parent()->get<runtime::Box>()) plate->size.y = parts_.name->extent().y + 12;
  parts_.hero->opacity = god.ishero;
  if (locked) {
    runtime::Object& lock = app().createFrom("OdysseyLockIconPrefab", &object());
    lock.setLocalPosition({0, -50, 0});
    lock.get<OdysseyLockIcon>()->Init(god.Pack, OdysseyLevelNodeState::LOCKED);
  }
  hasBothTrophies_ = HasGodAchievement(true, god.name) && HasGodAchievement(false, god.name);
  letters_ = PlainLetters(god.nameENG + "\n" + god.nameITA + "\n" + WithoutMarks(god.description) + "\n" +
                          WithoutMarks(god.SilverAchievement));
  name_ = ' ' + PlainLetters(god.shownName());
  SetFrame(false, false, false);
}

void CharacterSelectButton::SetFrame(bool byFirst, bool bySecond, bool banned) {
  parts_.frame->show(byFirst && bySecond ? "frame_bluecoral"
                     : byFirst           ? "frame_blue"
                     : bySecond          ? "frame_coral"
                     : hasBothTrophies_  ? "frame_yellow"
                                         : "frame_white");
  banned_ = banned;
  parts_.portrait->tint = banned    ? runtime::Color{0.5f, 0.5f, 0.5f, 0.5f}
                          : locked_ ? runtime::Color{0.7f, 0.7f, 0.7f}
                                    : runtime::Color{};
  parts_.frame->object().get<Pulse>()->set(byFirst || bySecond);
}

void CharacterSelectButton::onPointerDown() {
  Control::onPointerDown();
  downPosition_ = app().input().pointer();
}

void CharacterSelectButton::clicked() {
  constexpr float kSteady = 10;  // beyond that the finger wanted to scroll
  const runtime::Vec2 way = app().input().pointer() - downPosition_;
  if (std::hypot(way.x, way.y) <= kSteady && pressed) pressed(*this);
}

// --- All of them

void GodGrid::clear() {
  for (const auto& tile : tiles_)
    if (tile) tile->object().destroy();
  tiles_.clear();
}

CharacterSelectButton& GodGrid::add(const CharacterSelectData& god, int index, bool locked) {
  auto& tile = *app().createFrom("CharacterSelect_Button", &object()).get<CharacterSelectButton>();
  tile.Init(god, index, locked);
  tiles_.emplace_back(tile);
  return tile;
}

CharacterSelectButton* GodGrid::tile(int id) const {
  for (const auto& tile : tiles_)
    if (tile->id == id) return tile;
  return nullptr;
}

void GodGrid::leaveFree(float below) {
  auto* scroll = object().getInParents<runtime::ScrollView>();
  if (!scroll) return;
  auto& view = *scroll->object().get<runtime::Box>();
  view.size.y = -below;
  view.setAnchored({0, below / 2});
}

void GodGrid::layOut() {
  constexpr int kColumns = 4;
  constexpr float kRow = 432.14285f, kNextRow = 427;
  std::vector<CharacterSelectButton*> shown;
  for (const auto& tile : tiles_)
    if (tile->object().activeSelf()) shown.push_back(tile.get());
  std::stable_partition(shown.begin(), shown.end(), [this](const auto* tile) { return tile->isCalled(searched_); });
  int place = 0;
  for (CharacterSelectButton* tile : shown) {
    const auto column = float(place % kColumns), row = float(place / kColumns);
    tile->object().get<runtime::Box>()->setAnchored({column * 316 + 154, -214 - banner - row * kNextRow});
    ++place;
  }
  object().get<runtime::Box>()->size.y = banner + std::ceil(float(place) / kColumns) * kRow;
}

bool GodGrid::Search(const std::string& words) {
  searched_ = PlainLetters(runtime::trimmed(words));
  bool any = false;
  for (const auto& tile : tiles_) {
    const bool found = tile->matches(searched_);
    tile->object().setActive(found);
    any = any || found;
  }
  layOut();
  object().get<runtime::Box>()->setAnchored({0, 0});  // the best are at the top
  return any;
}
