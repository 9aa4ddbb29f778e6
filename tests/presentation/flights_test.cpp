// Whoever flies stays in the picture, also over towers at the far edge and in a turned view.
#include <gtest/gtest.h>

#include "presentation/pawn_animation_controller.h"
#include "stage.h"

namespace {

using Show = PawnAnimationController;
using runtime::Ref;
using runtime::Sequence;
using runtime::Vec3;

struct Flight {
  const char* who;
  Sequence (*play)(Ref<runtime::Object> worker, Vec3 from, Vec3 to);
};
constexpr Flight kFlights[] = {
    {"Iris", Show::MovePawnIrisAbility},
    {"Pegasus", Show::MovePawnPegasusAbility},
    {"Artemis", Show::MovePawnArtemisAbility},
    {"Scylla", Show::MovePawnScyllaAbility},
    {"Odysseus", Show::MovePawnOdysseus},
    {"Bellerophon",
     [](Ref<runtime::Object> worker, Vec3, Vec3 to) { return Show::MovePawnBellerophonAbility(worker, to); }},
    {"Charon", [](Ref<runtime::Object> worker, Vec3, Vec3 to) { return Show::SpawnCharonAbility(worker, to); }},
};

struct InThePicture : testing::Test, Stage {
  float room(runtime::Object& worker) const {  // above his head
    const Vec3 head = worker.position() + Vec3{0, scenes::kWorkerHeight, 0};
    return app.screenHeight() - app.mainCamera()->toScreen(head).y;
  }
};

TEST_F(InThePicture, WorkersFly) {
  constexpr float kEdge = 5;  // of the board, to the outermost squares
  const float ground = scenes::kGround, tower = ground + 2;
  const std::pair<Vec3, Vec3> ways[] = {{{kEdge, ground, kEdge}, {kEdge, tower, 0}},
                                        {{0, tower, kEdge}, {kEdge, tower, kEdge}},
                                        {{-kEdge, ground, kEdge}, {kEdge, ground, -kEdge}}};
  for (const float turned : {0.f, 60.f, 130.f, 220.f}) {
    app.find("CameraPivot")->setLocalAngles({0, -75 + turned, 0});
    for (const Flight& flight : kFlights)
      for (const auto& [from, to] : ways) {
        runtime::Object& worker = thing(from);
        host->start(flight.play(worker, from, to));
        float least = room(worker);
        for (int i = 0; i < 900; ++i) {
          frames(1);
          least = std::min(least, room(worker));
        }
        EXPECT_GT(least, 0) << flight.who << " seen from " << turned;
        EXPECT_LT(length(worker.position() - to), 0.01f) << flight.who;
        worker.destroy();
      }
  }
}

}  // namespace
