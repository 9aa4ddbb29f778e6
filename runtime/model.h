// What stands in space and can be seen or touched: meshes with materials, colliders, camera, lights.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "runtime/object.h"

namespace runtime {

// Corners clockwise as seen from outside. Made once and shared.
struct Mesh {
  struct Face {
    std::vector<int> corners;  // 3 or more, in one plane
    Vec3 normal;
    int group = 0;  // faces of one mesh may have colours of their own: see Material::groupColors
  };
  std::vector<Vec3> points;
  std::vector<Color> pointColors;  // one for each point, or none: multiplied with the material's
  std::vector<Face> faces;
  Bounds bounds;
  float roundBelow = 50;  // degrees: edges flatter than this are shaded as if round

  // What is drawn, made by finish(): the faces in pieces of three or four corners.
  struct Piece {
    int count;
    int points[4], normals[4];
    int group;
    int patch;  // the same for neighbours without a visible edge between them
  };
  std::vector<Piece> pieces;
  std::vector<Vec3> normals;

  static std::shared_ptr<const Mesh> box(Vec3 size, Vec3 origin = {0, 0, 0});  // origin: centre of the box
  static std::shared_ptr<const Mesh> bevelledBox(Vec3 size, float bevel, Vec3 origin = {0, 0, 0});  // all but below
  struct Ring {
    float radius, height;
  };
  static std::shared_ptr<const Mesh> turned(std::vector<Ring> outline, int sides = 20,
                                            float squash = 1);  // from below up
  static std::shared_ptr<const Mesh> plane(Vec2 size);          // flat, seen from above
  static std::shared_ptr<const Mesh> joined(
      std::vector<std::pair<std::shared_ptr<const Mesh>, Vec3>> parts);  // group = index
  void finish();                                                         // after points and faces were set
  void keepOnlyWhatIsDrawn();  // of a large one: it can't be joined, finished or touched any more
};

// A pattern that repeats without seams, laid over a mesh from the nearest of its three axes.
enum class Texture { kNone, kStone, kGrass, kWater, kLava };

struct Material {
  std::string name;
  Color color;
  std::vector<Color> groupColors;  // multiplied with color
  float opacity = 1;
  float gray = 0;  // 0 colours as they are, 1 fully grey
  float hue = 0, saturation = 1, brightness = 1;
  Color emission{0, 0, 0, 1};  // added, whatever the light
  Texture texture = Texture::kNone;
  float textureStrength = 0.1f;
  Vec2 textureOffset, textureScale{1, 1};
  bool shiny = false;
};

class MeshRenderer : public Component {
 public:
  std::shared_ptr<const Mesh> mesh;
  Material material;
  bool visible = true;
  bool castsShadow = true;
  int drawLayer = 0;      // among transparent ones: lower ones first, whatever their distance
  Bounds bounds() const;  // in the world
};

// What a tap can hit: the object's meshes as they are drawn, a box of its own, or small pictures that float there.
class Collider : public Component {
 public:
  std::optional<Bounds> box;      // local
  std::optional<float> floating;  // its particles that face the viewer, and so much around them: fingers are wide
  bool hit(Vec3 origin, Vec3 direction, float& distance) const;
  bool isSeenAt(Vec2 screenPoint) const;  // a floating picture itself, not what is around it

 private:
  bool hitsPicture(Vec3 origin, Vec3 direction, float around, float& distance) const;
};

// Appends every object whose collider lies under this point of the screen, from near to far.
void addCollidersUnder(App&, Vec2 screenPoint, std::vector<Object*>& found);

// What stands below it is seen only by the camera among it, in the pictures of this stage (Picture::stage), and can't
// be touched. Put it anywhere.
class Stage : public Component {
 public:
  std::string view;  // pictures of stages with the same one look the same: drawn once, also for the next visit
};
const Stage* stageOf(const Object&);  // null: it stands in the scene itself

// The first active one is the main camera; those on a stage don't count.
class Camera : public Component {
 public:
  float orthographicSize = 5;  // half the height of what it sees
  Color background;
  std::optional<Color> backgroundTop;  // with it, the background runs from top to bottom

  Vec2 toScreen(Vec3 worldPoint) const;  // screen units
  struct Ray {
    Vec3 origin, direction;
  };
  Ray rayThrough(Vec2 screenPoint) const;
  void shake(Vec3 amount, double seconds);
  Vec3 shakeOffset() const;

 private:
  Vec3 shakeAmount_;
  double shakeStart_ = 0, shakeEnd_ = 0;
};

class DirectionalLight : public Component {
 public:
  Vec3 from{0.4f, 1, -0.5f};
  float intensity = 1;
  float normalAmbient = 1;               // App::ambientLight at which colours look as they are
  float darkest = 0.05f, brightest = 2;  // shares of that at which the picture gets no darker and no brighter
  // Shadows fall within this distance of a point; the closer it fits, the finer they are.
  Vec3 shadowCentre;
  float shadowRadius = 10;
};

class PointLight : public Component {
 public:
  float intensity = 0, range = 10;
  Color color;
};

// A soft dark (or bright) patch on the ground below.
class BlobShadow : public Component {
 public:
  float radius = 0.55f;
  bool square = false;
  Color color{0, 0, 0, 0.4f};
  std::string ignoredLayer = "IgnoreBlobShadow";
};

}  // namespace runtime
