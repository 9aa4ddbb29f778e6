// What stays on the board until it is told to go, and really goes then: a mark that is left behind keeps the next ones
// from being placed.
#include "presentation/marks.h"

#include <gtest/gtest.h>

#include "presentation/afflictions.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/particles.h"
#include "stage.h"

namespace {

using Show = PawnAnimationController;
using runtime::Sequence;
using runtime::Vec3;

constexpr Vec3 kPlace{0, 4, 0};

struct Marks : testing::Test, Stage {
  std::size_t particleSystems() const { return app.allComponents<runtime::ParticleSystem>().size(); }
};

TEST_F(Marks, StandUntilTheyFadeOrGo) {
  struct Shown {
    const char* name;  // by which the match looks for it
    const char* tag;
    void (*show)();
    Mark kind;
  };
  const Shown shown[] = {
      {"HeraParticleSystem(Clone)", "HeraEffect", [] { Show::SpawnHeraAbility(kPlace); }, Mark::Hera},
      {"LimusEffectParticleSystem(Clone)", "LimusEffect", [] { Show::SpawnLimusAbility(kPlace); }, Mark::Limus},
      {"PanEffectParticleSystem(Clone)", "PanEffect", [] { Show::SpawnPanAbility(kPlace); }, Mark::Pan},
      {"PersephoneButterflyEffect(Clone)", "PersephoneEffect", [] { Show::SpawnPersephoneAbility(kPlace); },
       Mark::Persephone},
      {"HippolytaActivateParticleEffect(Clone)", "HippolytaEffect", [] { Show::SpawnHippolytaAbility(kPlace, true); },
       Mark::Hippolyta},
      {"AthenaActivateParticleEffect(Clone)", "AthenaEffect", [] { Show::SpawnAthenaAbility(kPlace, true); },
       Mark::Athena},
  };
  const std::size_t before = particleSystems();
  for (const Shown& mark : shown)
    for (const bool immediate : {true, false}) {
      mark.show();
      mark.show();
      run(5);
      EXPECT_EQ(app.allByTag(mark.tag).size(), 2u) << mark.name;
      EXPECT_TRUE(app.find(mark.name)) << mark.name;
      immediate ? marks::clear({mark.kind}) : marks::fade({mark.kind});
      run(immediate ? 0 : 2.5);
      EXPECT_TRUE(app.allByTag(mark.tag).empty()) << mark.name << (immediate ? " at once" : " fading");
    }
  EXPECT_EQ(particleSystems(), before);  // the bursts of barriers that fall are gone too
}

TEST_F(Marks, OfAfflictedWorkersLeaveThemAsTheyWere) {
  Object &first = thing({0, 4, 0}), &second = thing({2, 4, 0});
  Object& body = *first.child("Body");
  const std::size_t before = particleSystems();
  const Vec3 place = body.localPosition(), angles = body.localAngles();
  Show::SpawnDionysusDrunkAbility(first);
  host->start(Show::SpawnErisAbility(second));
  Show::SpawnHypnusAbility(first);
  Show::SpawnGraeaeAbility(first);
  Show::SpawnErosAbility(first, second);
  Show::SpawnCastorAndPolluxAbility(first, true, 0);
  run(1.6);
  EXPECT_FALSE(body.localAngles() == angles);  // he sways
  EXPECT_GT(particleSystems(), before);

  marks::clear({Mark::Dionysus, Mark::Eris, Mark::Hypnus, Mark::Graeae, Mark::Eros, Mark::CastorPollux});
  run(1.5);
  EXPECT_EQ(body.localPosition(), place);
  EXPECT_EQ(body.localAngles(), angles);
  EXPECT_EQ(particleSystems(), before);
  EXPECT_TRUE(app.allComponents<FollowsWorker>().empty());
}

TEST_F(Marks, WindsPointTheirWayAndDieDown) {
  for (const auto& [direction, yaw] : {std::pair{"N", -112.5f}, {"E", -22.5f}, {"NW", 202.5f}, {"nw", -112.5f}})
    EXPECT_EQ(Show::CardinalDirectionToAngle(direction), yaw) << direction;
  host->start(Show::SpawnAeolusToken("E", false));
  host->start(Show::PlayAeolusWindAnimation("E"));
  run(1);
  EXPECT_FLOAT_EQ(app.findByTag("WindToken")->localAngles().y, 337.5f);
  Show::ClearAeolusToken(true);
  Show::StopAeolusWindAnimation();
  run(2.5);
  EXPECT_FALSE(app.findByTag("WindToken"));
  EXPECT_FALSE(app.findByTag("AeolusWindEffect"));
}

}  // namespace
