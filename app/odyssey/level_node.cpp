#include "app/odyssey/level_node.h"

#include <algorithm>
#include <cmath>

#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/noise.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kScale = 0.7f, kDotScale = 0.5f;
constexpr float kBetweenDots = 92, kBelow = 200, kAbove = 215;  // from the middle of an island to its paths
constexpr float kMeander = 70;
constexpr double kNextDot = 0.125, kDotGrows = 0.25;

Vec2 placeOf(const Object& node) {
  const auto at = node.localPosition() + node.parent()->localPosition();
  return {at.x, at.y};
}

}  // namespace

void OdysseyLevelNode::setUp(const std::vector<OdysseyLevelNode*>& opened) {
  const bool justOpened = std::ranges::count(opened, this) > 0;
  const bool isReached = campaign::stateOf(node()) != OdysseyLevelNodeState::LOCKED;
  showState(isReached && !justOpened);
  if (isReached) campaign::openMatches(node());
  showMatches();
  if (isReached) makePaths(justOpened, opened);
  TryChangeGoldPortrait();
}

void OdysseyLevelNode::showState(bool open) {
  open_ = open;
  p.podium->opacity = open;
  p.lock->opacity = !open;
  p.name->opacity = open || node().wonHere;
  p.trophy->opacity = campaign::stateOf(node(), node().trophyMatch()) == OdysseyLevelNodeState::COMPLETE;
}

// What is won, what can be won now, and where there is a god to be won.
void OdysseyLevelNode::showMatches() {
  for (int i = 0; i < int(p.marks.size()); ++i) {
    const auto state = campaign::stateOf(node(), i);
    const bool won = state == OdysseyLevelNodeState::COMPLETE, god = node().winsGodIn(i) && !won;
    Picture& mark = *p.marks[std::size_t(i)];
    mark.show(won                                         ? "mark.won"
              : god                                       ? "mark.god"
              : state == OdysseyLevelNodeState::AVAILABLE ? "mark.open"
                                                          : "mark.closed");
    mark.object().setLocalScale(god ? 1.5f : 1);
  }
}

// White ones lead to open islands, red ones to those still to be won.
void OdysseyLevelNode::makePaths(bool hidden, const std::vector<OdysseyLevelNode*>& opened) {
  for (const God god : node().opens) {
    const CampaignNode& next = *campaign::nodeOf(god);
    const Object* target = app().find(campaign::nameOf(next));
    auto* island = target ? target->get<OdysseyLevelNode>() : nullptr;
    if (!island) continue;
    const bool white = campaign::stateOf(next) != OdysseyLevelNodeState::LOCKED;
    const bool later = hidden || std::ranges::count(opened, island) > 0;
    const Vec2 from = placeOf(object()), way = placeOf(*target) - from;
    const float far = std::hypot(way.x, way.y);
    const Vec2 aside{-way.y / far, way.x / far};
    const float free = std::max(far - kBelow - kAbove, 100.f), first = std::min(kBelow, (far - free) / 2);
    const int count = std::max(2, int(free / kBetweenDots));
    Path path{island, {}};
    for (int i = 0; i < count; ++i) {
      Object& dot = app().createFrom(white ? "NodePathDotWhitePrefab" : "NodePathDotRedPrefab", object().parent());
      dot.setFirstSibling();  // behind the islands
      const float t = (float(i) + 0.5f) / float(count);
      const float wave = kMeander * std::sin(t * 3.14f) * (noise(0.3f * float(i) + far, far) - 0.5f);
      const Vec2 at = Vec2{object().localPosition().x, object().localPosition().y} + way * ((first + free * t) / far) +
                      aside * wave;
      dot.setLocalPosition({at.x, at.y, 0});
      dot.setLocalScale(later ? 0 : kDotScale);
      path.dots.emplace_back(dot);
    }
    if (later) hidden_.push_back(std::move(path));
  }
}

// All paths at once, one dot after the other. Where one arrives, the island opens.
Sequence OdysseyLevelNode::drawPaths() {
  std::size_t longest = 0;
  for (const Path& path : hidden_) longest = std::max(longest, path.dots.size());
  for (std::size_t i = 0; i < longest; ++i)
    for (std::size_t k = 0; k < hidden_.size(); ++k) {
      if (i >= hidden_[k].dots.size()) continue;
      tween::scale(*hidden_[k].dots[i], kDotScale, kDotGrows).curve(ease::outBack);
      co_await seconds(kNextDot);
      OdysseyLevelNode& next = *hidden_[k].to;
      if (i + 1 == hidden_[k].dots.size() && !next.isOpen() &&
          campaign::stateOf(next.node()) != OdysseyLevelNodeState::LOCKED)
        next.start(next.open());
    }
  hidden_.clear();
}

Sequence OdysseyLevelNode::open() {
  open_ = true;
  playEffect("event:/SFX/Odyssey/Unlock");
  Object& pieces = app().createFrom("LockBreakFragmentParticleSystem", object().parent());
  pieces.setLocalPosition(object().localPosition());
  p.lock->opacity = 0;
  co_await seconds(1);
  object().setLocalScale(0);
  p.podium->opacity = p.name->opacity = 1;
  tween::scale(object(), kScale, 0.5).curve(ease::outBack);
  co_await seconds(0.5);
  co_await drawPaths();
}

void OdysseyLevelNode::refuse() {
  playEffect("event:/SFX/Generic/Refused");
  Object& lock = p.lock->object();
  tween::cancel(lock);
  lock.setLocalAngles({});
  tween::rotateZ(lock, 14, 0.45).curve(ease::shake).then([&lock] { lock.setLocalAngles({}); });
}

void OdysseyLevelNode::showTrophy(bool on) { p.trophy->opacity = on; }

void OdysseyLevelNode::TryChangeGoldPortrait() {
  if (campaign::hasTrophy(node()) && campaign::hasChallenge(node())) p.backing->override = p.goldenBacking;
}
