// Models: measures and colliders without a window, and the camera between the world and the screen.
#include "runtime/model.h"

#include <gtest/gtest.h>

#include "runtime/driver.h"

namespace runtime {
namespace {

void expectNear(Vec3 a, Vec3 b) { EXPECT_LT(length(a - b), 1e-3f) << a.x << ", " << a.y << ", " << a.z; }

TEST(Meshes, AreClosedAndMeasured) {
  struct Case {
    const char* name;
    std::shared_ptr<const Mesh> mesh;
    Vec3 low, high;
  };
  const Case cases[] = {
      {"box", Mesh::box({2, 1, 4}), {-1, -0.5f, -2}, {1, 0.5f, 2}},
      {"bevelled", Mesh::bevelledBox({2, 1, 4}, 0.1f, {0, 0.5f, 0}), {-1, 0, -2}, {1, 1, 2}},
      {"cone", Mesh::turned({{1, 0}, {1, 1}, {0, 3}}, 8), {-1, 0, -1}, {1, 3, 1}},
      {"lid", Mesh::turned({{1, 0}, {1, 1}}, 4, 0.5f), {-1, 0, -0.5f}, {1, 1, 0.5f}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    expectNear(c.mesh->bounds.low, c.low);
    expectNear(c.mesh->bounds.high, c.high);
    for (const Mesh::Face& face : c.mesh->faces) {
      Vec3 middle;
      for (const int corner : face.corners) middle = middle + c.mesh->points[std::size_t(corner)];
      middle = middle * (1 / float(face.corners.size()));
      EXPECT_GT(dot(face.normal, middle - c.mesh->bounds.centre()), 0);  // every face looks outwards
    }
  }
  EXPECT_EQ(Mesh::plane({2, 2})->faces[0].normal, (Vec3{0, 1, 0}));
  const auto joined = Mesh::joined({{Mesh::box({1, 1, 1}), {0, 0.5f, 0}}, {Mesh::box({1, 1, 1}), {0, 1.5f, 0}}});
  EXPECT_EQ(joined->bounds.high.y, 2);
  EXPECT_EQ(joined->faces.back().group, 1);
}

struct ModelTest : testing::Test {
  Driver game;
  App& app = game.app();
  Camera& camera = app.create("Main Camera", &app.create("Pivot")).add<Camera>();
  ModelTest() {
    camera.orthographicSize = 9;
    camera.object().setLocalPosition({0, 42, -37});
    camera.object().setLocalAngles({46.83f, 0, 0});
    app.find("Pivot")->setLocalAngles({0, -75, 0});
  }
  Object& block(const char* name, Vec3 at) {
    Object& o = app.create(name);
    o.add<MeshRenderer>().mesh = Mesh::box({1, 1, 1});
    o.add<Collider>();
    o.setPosition(at);
    return o;
  }
};

TEST_F(ModelTest, BoundsFollowTheObject) {
  Object& o = block("block", {1, 2, 3});
  o.setLocalScale({2, 1, 1});
  o.setLocalAngles({0, 90, 0});
  const Bounds bounds = o.get<MeshRenderer>()->bounds();
  expectNear(bounds.low, {0.5f, 1.5f, 2});
  expectNear(bounds.high, {1.5f, 2.5f, 4});
}

TEST_F(ModelTest, ThePointerFindsWhatTheCameraShows) {
  for (const float aspect : {16.f / 9, 4.f / 3}) {
    app.setAspect(aspect);
    for (const Vec3 point : {Vec3{0, 0, 0}, Vec3{5, 3.6f, -5}, Vec3{-4, 1, 6}}) {
      const Camera::Ray ray = camera.rayThrough(camera.toScreen(point));
      const float along = dot(point - ray.origin, ray.direction);
      expectNear(ray.origin + ray.direction * along, point);
    }
    // Eighteen units fill the screen's height.
    const Vec2 middle = camera.toScreen({0, 0, 0});
    const Vec2 higher = camera.toScreen(camera.object().turn().y * 9);
    EXPECT_NEAR(higher.y - middle.y, app.screenHeight() / 2, 0.1f);
  }
}

TEST_F(ModelTest, CollidersAreFoundFromNearToFar) {
  Object& low = block("low", {0, 0, 0});
  Object& high = block("high", {0, 4, 0});
  high.setLocalAngles({0, 45, 0});
  block("aside", {4, 0, 4});
  Object& child = app.create("around", &low);
  child.add<Collider>().box = Bounds{{-3, -3, -3}, {3, 3, 3}};

  const Vec3 towards = camera.object().forward();
  high.setPosition(towards * -6);  // between the low one and the eye
  std::vector<Object*> found;
  addCollidersUnder(app, camera.toScreen({0, 0, 0}), found);
  EXPECT_EQ(found, (std::vector<Object*>{&high, &child, &low}));

  // At the corner of a turned box only its own shape counts, not the box around it.
  const Vec3 across = camera.object().turn().x;
  found.clear();
  high.setAngles(camera.object().angles());
  high.rotateAbout({0, 0, 1}, 45);
  addCollidersUnder(app, camera.toScreen(high.position() + across * 0.65f + camera.object().turn().y * 0.3f), found);
  EXPECT_TRUE(found.empty() || found[0] != &high);
}

// One taps what one sees: not the air beside a round thing, and not what is hidden.
TEST_F(ModelTest, ACollidersShapeIsWhatIsDrawn) {
  Object& column = app.create("column");
  auto& body = column.add<MeshRenderer>();
  body.mesh = Mesh::turned({{1, -2}, {1, 2}}, 32);
  const Collider& collider = column.add<Collider>();
  float distance = 0;
  const auto hit = [&](float x, float z) { return collider.hit({x, 10, z}, {0, -1, 0}, distance); };
  EXPECT_TRUE(hit(0.65f, 0.65f));
  EXPECT_FLOAT_EQ(distance, 8);
  EXPECT_FALSE(hit(0.8f, 0.8f));
  body.visible = false;
  EXPECT_FALSE(hit(0, 0));
}

TEST_F(ModelTest, AShakeEnds) {
  const Vec2 before = camera.toScreen({0, 0, 0});
  camera.shake({0.3f, 0.3f, 0}, 0.5);
  game.frames(3);
  EXPECT_NE(camera.toScreen({0, 0, 0}), before);
  game.run(0.6);
  EXPECT_EQ(camera.toScreen({0, 0, 0}), before);
}

}  // namespace
}  // namespace runtime
