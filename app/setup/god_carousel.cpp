#include "app/setup/god_carousel.h"

#include <algorithm>
#include <cmath>

#include "match/catalogue/gods_list.h"
#include "runtime/app.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

constexpr float kWidth = 1920, kSmall = 0.8f;  // a small card beside the large one
constexpr float kStep = kWidth * 2 / 5;        // from card to card

// Behind everything else on the screen, but for its background.
void lieUnder(Object& card, Object& screen) {
  if (card.parent() == &screen) return;
  card.setParent(&screen, false);
  card.setSiblingIndex(1);
}

}  // namespace

std::string GodCarousel::nameOf(int card) const {
  const CharacterSelectData* god = GodList().find(parts_.cards->GodCards.at(std::size_t(card))->name());
  return god ? god->shownName() : say("Mortal");
}

Object& GodCarousel::card(int which) const { return *parts_.cards->GodCards.at(std::size_t(which)); }

int GodCarousel::cardAt(Vec2 point) const {
  for (int i = 0; i < count(); ++i) {
    if (!card(i).active()) continue;
    const auto corners = card(i).get<Box>()->corners();  // they stand upright
    const auto [left, right] = std::minmax(corners[0].x, corners[2].x);
    if (left <= point.x && point.x <= right && corners[0].y <= point.y && point.y <= corners[2].y) return i;
  }
  return -1;
}

float GodCarousel::height() const { return app().screenHeight(); }

// A screen that is less high has smaller cards: their names stand at the foot.
float GodCarousel::largeWidth() const { return std::min(kWidth / 4, (height() * 0.77f - parts_.foot) / kRatio); }

void GodCarousel::show(Object& shown, Vec2 upperLeft, float width) {
  shown.setActive(true);
  shown.setLocalAngles({});
  Box& box = *shown.get<Box>();
  box.anchorLow = box.anchorHigh = box.pivot = {0, 1};
  shown.setLocalScale(width / box.size.x);
  box.setAnchored(upperLeft);
}

void GodCarousel::layOut(float place) {
  const float large = largeWidth(), top = -height() / 4;
  const int middle = int(std::lround(place) + count()) % count();
  for (int i = 0; i < count(); ++i) {
    float away = std::fmod(float(i) - place + 1.5f * float(count()), float(count())) - float(count()) / 2.f;
    if (std::abs(away) >= 2) {
      card(i).setActive(false);
      continue;
    }
    const float width = large * (1 - (1 - kSmall) * std::min(std::abs(away), 1.f));
    show(card(i), {kWidth * 2 / 5 + away * kStep, top}, width);
    if (i == middle)
      card(i).setParent(parts_.middle.get(), false);
    else
      lieUnder(card(i), *parts_.screen);
  }
}

void GodCarousel::open(int which) {
  isOpen_ = true;
  turning_ = false;
  chosen_ = std::clamp(which, 0, count() - 1);
  layOut(float(chosen_));
  parts_.name->text = nameOf(chosen_);
  parts_.power->text = Cards::AssignDescription(chosen_);
}

void GodCarousel::close() {
  stopSequences();
  isOpen_ = turning_ = false;
  for (int i = 0; i < count(); ++i) card(i).setActive(false);
  parts_.name->text = parts_.power->text = "";
}

void GodCarousel::turn(int by) {
  if (isOpen_ && !turning_ && by != 0) start(run(by));
}

Sequence GodCarousel::turnTo(int which) {
  int by = (which - chosen_ + count()) % count();
  if (2 * by >= count()) by -= count();
  if (by != 0) co_await run(by);
}

Sequence GodCarousel::run(int by) {
  turning_ = true;
  const int steps = std::abs(by), way = by > 0 ? 1 : -1;
  for (int step = 0; step < steps; ++step) {
    const int from = chosen_;
    chosen_ = (chosen_ + way + count()) % count();
    parts_.name->text = nameOf(chosen_);
    parts_.power->text = Cards::AssignDescription(chosen_);
    for (float t = 0; t < 1;) {
      co_await nextFrame();
      t = std::min(1.f, t + float(app().clock.frame) * float(steps));
      layOut(float(from) + float(way) * t * t * (3 - 2 * t));
    }
  }
  turning_ = false;
}

void GodCarousel::deal(int which, Vec2 middle) {
  const float width = largeWidth() * kSmall;
  show(card(which), {}, width);
  card(which).get<Box>()->pivot = {0.5f, 0.5f};
  card(which).get<Box>()->setAnchored({middle.x, middle.y * height() / 1080});
  lieUnder(card(which), *parts_.screen);
}

// Half a turn in a second: its face is seen in the second half (1) or in the first (-1).
Sequence GodCarousel::spin(int which, float towardsUs) {
  const float scale = card(which).localScale().y;
  for (float t = 0; t < 1;) {
    card(which).setLocalScale({scale * std::max(0.f, -towardsUs * std::cos(t * 3.14159265f)), scale, scale});
    co_await nextFrame();
    t += float(app().clock.frame);
  }
  card(which).setLocalScale(scale);
}

Sequence GodCarousel::turnOver(int which) { co_await spin(which, 1); }

Sequence GodCarousel::takeChosen() {
  Box& box = *card(chosen_).get<Box>();
  const Vec2 upperLeft = box.anchored();
  box.pivot = {0.5f, 1};
  box.setAnchored(upperLeft + Vec2{largeWidth() / 2, 0});
  co_await spin(chosen_, -1);
  open(0);
}
