// Particles: how long their objects stay, drawn or not.
#include "runtime/particles.h"

#include <gtest/gtest.h>

#include "runtime/driver.h"

namespace runtime {
namespace {

struct ParticlesTest : testing::Test {
  Driver game;
  App& app = game.app();
  ParticleSystem& system(const char* name, bool looping, int burst, float rate, Object* parent = nullptr) {
    return *app.create(
                   [=](Object& o) {
                     auto& p = o.add<ParticleSystem>();
                     p.looping = looping;
                     p.style.burst = burst;
                     p.style.rate = rate;
                     if (parent) p.removesItself = false;
                   },
                   name, parent)
                .get<ParticleSystem>();
  }
  bool isThere(const char* name) { return app.find(std::string(name) + "(Clone)") != nullptr; }
};

TEST_F(ParticlesTest, AOneShotRemovesItself) {
  system("puff", false, 12, 0);
  game.run(1.1);
  EXPECT_TRUE(isThere("puff"));
  game.run(0.2);
  EXPECT_FALSE(isThere("puff"));

  system("paused", false, 12, 0);
  app.clock.scale = 0;
  game.run(3);
  EXPECT_TRUE(isThere("paused"));
}

TEST_F(ParticlesTest, ALoopStaysUntilItsLastParticleHasDied) {
  struct Case {
    const char* name;
    int burst;
    float rate;
  };
  for (const Case& c : {Case{"marker", 1, 0}, Case{"column", 0, 20}}) {
    ParticleSystem& stopped = system(c.name, true, c.burst, c.rate);
    game.run(10);
    ASSERT_TRUE(isThere(c.name));
    EXPECT_FALSE(stopped.particles().empty());
    stopped.stop();
    game.run(0.3);
    EXPECT_TRUE(isThere(c.name)) << c.name;
    game.run(0.6);
    EXPECT_FALSE(isThere(c.name)) << c.name;

    system(c.name, true, c.burst, c.rate).looping = false;  // before its first frame
    game.run(2);
    EXPECT_FALSE(isThere(c.name)) << c.name;
  }
}

TEST_F(ParticlesTest, TheWholeBranchPlaysAndEndsTogether) {
  Object& square = app.create("square");
  ParticleSystem& flame = system("flame", true, 1, 0, &square);
  flame.removesItself = false;
  flame.playWhenShown = false;
  ParticleSystem& ring = system("ring", true, 1, 0, &flame.object());
  flame.clear();
  EXPECT_FALSE(flame.alive());
  flame.play();
  EXPECT_TRUE(ring.playing());
  flame.stop();
  game.run(0.1);
  EXPECT_TRUE(flame.alive());
  game.run(1);
  EXPECT_FALSE(flame.alive());
  EXPECT_FALSE(flame.destroyed());
  flame.play();  // again
  EXPECT_EQ(ring.particles().size(), 1u);
}

TEST_F(ParticlesTest, FollowTheirObjectOrStayBehind) {
  for (const bool stays : {false, true}) {
    ParticleSystem& p = system(stays ? "trail" : "orbit", true, 0, 0);
    p.style.staysBehind = stays;
    p.style.speed = 0;
    p.style.burst = 1;
    p.object().setLocalScale(0);  // ignored
    p.play();
    const Vec3 before = p.placeOf(p.particles()[0]);
    p.object().setPosition({5, 0, 0});
    EXPECT_EQ(p.placeOf(p.particles()[0]) - before, (Vec3{stays ? 0.f : 5.f, 0, 0}));
  }
}

}  // namespace
}  // namespace runtime
