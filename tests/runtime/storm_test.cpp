// Objects that create, destroy, hide, move and rename each other from all their hooks, sequences and tweens. Whatever
// they do, nothing may break (the sanitizers watch), and look-ups must agree with a plain walk over all objects.
#include <gtest/gtest.h>

#include <algorithm>

#include "runtime/tween.h"
#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct Storm {
  std::vector<Ref<Object>> all;  // in order of creation
  int depth = 0;
  Driver game;
  App& app = game.app();

  explicit Storm(std::uint64_t seed) { app.randomSource.seed(seed); }
  std::string name() { return std::string(1, char('a' + app.chance(6))); }
  Object* any() { return all.empty() ? nullptr : all[std::size_t(app.chance(int(all.size())))].get(); }
  void something();
  void check();
};

struct Restless : Component {
  explicit Restless(Storm& s) : storm(s) {}
  void some(int chance) {
    if (storm.app.chance(chance) == 0) storm.something();
  }
  void awaken() override { some(4); }
  void begin() override {
    some(4);
    start(wander(storm));
  }
  void frameStep() override { some(10); }
  void lateFrameStep() override { some(20); }
  void onShown() override { some(8); }
  void onHidden() override { some(4); }
  void onDestroyed() override { some(4); }
  ~Restless() override { some(16); }

  struct Farewell {
    Storm& storm;
    ~Farewell() {
      if (storm.app.chance(4) == 0) storm.something();
    }
  };
  static Sequence wander(Storm& s) {
    const Farewell farewell{s};
    for (int i = 0; i < 5; ++i) {
      if (s.app.chance(3) == 0) co_await wander(s);
      s.something();
      if (s.app.chance(8) == 0) throw std::runtime_error("lost");
      switch (s.app.chance(4)) {
        case 0:
          co_await nextFrame();
          break;
        case 1:
          co_await seconds(s.app.random(0, 0.1f));
          break;
        case 2:
          co_await endOfFrame();
          break;
        default:
          co_await until([&s] { return s.app.chance(3) == 0; });
      }
    }
  }
  Storm& storm;
};

void Storm::something() {
  if (depth > 5) return;
  ++depth;
  Object* o = any();
  switch (app.chance(14)) {
    case 0:
    case 1:
    case 2:
      if (all.size() < 60) {
        Object& made = app.create(name(), o);
        all.push_back(made);
        made.add<Restless>(*this);
      }
      break;
    case 3:
      if (all.size() < 60) {
        app.create(
            [&](Object& made) {
              all.push_back(made);
              made.add<Restless>(*this);
              Object& part = app.create(name(), &made);
              all.push_back(part);
              part.add<Restless>(*this);
            },
            name());
      }
      break;
    case 4:
      if (o) o->destroy();
      break;
    case 5:
    case 6:
      if (o) o->setActive(!o->activeSelf());
      break;
    case 7:
      if (o) o->setName(name());
      break;
    case 8:
      if (o) o->setTag(app.chance(2) ? name() : "");
      break;
    case 9:
      if (o) {
        Object* parent = any();
        for (Object* p = parent; p; p = p->parent())
          if (p == o) parent = nullptr;
        o->setParent(parent);
      }
      break;
    case 10:
      if (o) o->stopSequences();
      break;
    case 11:
      if (Restless* r = o ? o->get<Restless>() : nullptr)
        app.chance(2) ? r->stopSequences() : r->setEnabled(!r->enabled());
      break;
    case 12:
      if (Restless* r = o ? o->get<Restless>() : nullptr) r->destroy();
      break;
    default:
      if (o)
        tween::value(*o, 0, 1, app.random(0, 0.1f), [this](float) {
          if (app.chance(10) == 0) something();
        });
  }
  --depth;
}

void Storm::check() {
  std::erase_if(all, [](const Ref<Object>& o) { return !o; });
  std::vector<Restless*> restless;
  for (char c = 'a'; c < 'g'; ++c) {
    const std::string wanted(1, c);
    Object* byName = nullptr;
    std::vector<Object*> byTag;
    for (const auto& o : all) {
      bool active = true;
      for (const Object* p = o; p; p = p->parent()) active = active && p->activeSelf();
      ASSERT_EQ(active, o->active());
      ASSERT_TRUE(!o->parent() || std::ranges::count(std::vector<Object*>(o->parent()->children()), o.get()) == 1);
      if (active && !byName && o->name() == wanted) byName = o;
      if (active && o->tag() == wanted) byTag.push_back(o);
      if (Restless* r = c == 'a' && active ? o->get<Restless>() : nullptr) restless.push_back(r);
    }
    ASSERT_EQ(app.find(wanted), byName);
    ASSERT_EQ(app.allByTag(wanted), byTag);
  }
  ASSERT_EQ(app.allComponents<Restless>(), restless);
}

TEST(Storm, LeavesOrderBehind) {
  testing::internal::CaptureStderr();  // hundreds of lost sequences
  for (std::uint64_t seed = 1; seed <= 60 && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE("seed " + std::to_string(seed));
    Storm storm(seed);
    for (int i = 0; i < 10; ++i) storm.something();
    for (int frame = 0; frame < 60; ++frame) {
      storm.something();
      storm.game.frames();
      storm.check();
    }
  }
  testing::internal::GetCapturedStderr();
}

}  // namespace
}  // namespace runtime
