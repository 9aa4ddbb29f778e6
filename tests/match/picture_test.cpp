// What a picture of a match tells by itself: who has won, whose turn it is, which worker is the woman.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <sstream>

#include "presentation/god_frames.h"
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"
#include "tap_player.h"

using runtime::Color;
using runtime::Vec2;
using runtime::Vec3;

namespace {

void play(MatchTable& table, const std::string& actions) {
  std::istringstream in(actions);
  for (std::string action; in >> action;) {
    ASSERT_TRUE(table.rest()) << action;
    TapPlayer(table).play(action);
  }
}

class Picture {
 public:
  explicit Picture(runtime::App& shown) : app_(shown) { renderer_.draw(app_); }

  Color at(Vec2 p) const {
    const float scale = float(renderer_.width()) / runtime::App::kScreenWidth;
    const int x = int(p.x * scale), y = int((app_.screenHeight() - p.y) * scale);
    return Color::hex(renderer_.pixels()[y * renderer_.stride() + x] & 0xFFFFFF);
  }
  Color at(Vec3 p) const { return at(app_.mainCamera()->toScreen(p)); }

 private:
  runtime::App& app_;
  runtime::Renderer renderer_{1280, 720};
};
bool isGolden(Color c) { return c.r > 0.85f && c.g > 0.6f && c.r - c.b > 0.3f; }
bool isRed(Color c) { return c.r > 0.45f && c.g < 0.7f * c.r && c.b < 0.6f * c.r; }

TEST(APicture, TellsWhoseTurnItIs) {
  MatchTable table;
  const auto expectTurnOf = [&](int player) {
    ASSERT_TRUE(table.rest());
    table.frames(20);  // the light has come
    const Picture picture(table.app);
    for (const int each : {0, 1}) {
      const auto& frame = *GodFrameController::of(each);
      const auto name = frame.m_Who->object().parent()->get<runtime::Box>()->corners();
      const float top = std::max(name[0].y, name[2].y) + 6;
      for (const float along : {0.2f, 0.4f, 0.6f, 0.8f})  // over sea, sand and rock
        EXPECT_EQ(isGolden(picture.at(Vec2{name[0].x + along * (name[2].x - name[0].x), top})), each == player)
            << along;
      EXPECT_EQ(frame.m_Who->tint == frame.m_YourTurnColor, each == player);
    }
  };
  play(table, "e5 a4 d2 d1");
  expectTurnOf(0);
  play(table, "a4->a3 Tile-a2");
  expectTurnOf(1);
}

// Also when the panel has come, and a terracotta worker stands on a red roof.
TEST(APicture, TellsWhoHasWon) {
  const char* const matches[] = {
      "e5 a4 d2 d1 a4->a3 Tile-a2 d1->e1 Tile-e2 a3->a2 Tile-b1 d2->c1 Tile-b1 a2->b1 Tile-a2 c1->b2 Tile-a2 b1->a2",
      "d2 d1 e5 a4 d2->c2 Tile-d3 a4->a3 Tile-a2 d1->e1 Tile-e2 a3->a2 Tile-b1 c2->c1 Tile-b1 a2->b1 Tile-a2 c1->b2 "
      "Tile-a2 b1->a2"};
  for (const int winner : {0, 1}) {
    MatchTable table;
    play(table, matches[winner]);
    ASSERT_EQ(table.gm->winner(), winner);
    const runtime::Object* panel = nullptr;
    for (int i = 0; i < 100 && !panel; ++i) table.frames(), panel = table.app.find("GameEnd_VictoryPrefab(Clone)");
    ASSERT_TRUE(panel);
    EXPECT_LT(panel->child("Winner")->get<runtime::Box>()->corners()[2].y, 0) << "it comes up when it is filled";
    table.frames(150);
    if (auto* confetti = table.app.find("VictoryParticleSystem(Clone)")) confetti->setActive(false);

    const Picture picture(table.app);
    const Vec3 feet = table.gm->workerAt(squareOf("a2"))->object().position();
    int golden = 0, red = 0;
    for (int i = 0; i < 24; ++i) {
      const float turn = float(i) * 15 * runtime::kRadians;
      golden += isGolden(picture.at(feet + Vec3{std::cos(turn), 0, std::sin(turn)} * 1.02f));
    }
    for (const float x : {-0.5f, 0.5f})
      for (const float z : {-0.5f, 0.5f}) red += isRed(picture.at(feet + Vec3{x, 0, z}));
    EXPECT_GE(golden, 18) << "a ring lies around his feet";
    EXPECT_GE(red, 2) << "and the third level's roof keeps its colour";

    const auto placeOf = [&](const char* part) { return panel->child(part)->get<runtime::Box>()->corners(); };
    const auto portrait = placeOf("Winner");
    EXPECT_EQ(portrait[0].x > 960, winner == 1) << "on his own side";
    for (const char* part : {"Replay", "SwapGods", "Exit", "TrumpetLeft", "TrumpetRight"}) {
      const auto other = placeOf(part);
      EXPECT_TRUE(std::max(other[0].x, other[2].x) < portrait[0].x || std::min(other[0].x, other[2].x) > portrait[2].x)
          << part;
    }
  }
}

// A wreath means something, so nobody else wears one.
TEST(APicture, TellsWhichWorkerIsTheWomanOfAPower) {
  const struct {
    God first, second;
    const char* wreaths;
  } kMatches[] = {{God::Selene, God::Mortal, "a1"},
                  {God::Demeter, God::Hippolyta, "c1"},
                  {God::Selene, God::Hippolyta, "a1 c1"},
                  {God::Demeter, God::Athena, ""}};
  for (const auto& match : kMatches) {
    MatchTable table({match.first}, {match.second});
    play(table, "a1 b1 c1 d1");
    ASSERT_TRUE(table.rest());
    std::string wreaths;
    table.gm->eachWorker([&](PawnManager& worker) {
      const auto& body = *worker.object().getInChildren<runtime::MeshRenderer>();
      const std::size_t gold = body.material.groupColors.size() - 1;
      if (std::ranges::any_of(body.mesh->faces, [&](const auto& face) { return std::size_t(face.group) == gold; }))
        wreaths += (wreaths.empty() ? "" : " ") + cellOf(worker.square());
    });
    EXPECT_EQ(wreaths, match.wreaths);
  }
}

}  // namespace
