// SceneView: puts what stands in space into the raster: meshes with their light and shadows, particles, blob shadows.
#pragma once

#include <chrono>
#include <vector>

#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/raster_painter.h"

namespace runtime {

class SceneView {
 public:
  SceneView(Raster& raster, RasterPainter& painter) : raster_(raster), painter_(painter) {}
  using Time = std::chrono::steady_clock::time_point;
  // What this camera sees: of a stage, or of all that stands on none. Without a camera there is nothing in space.
  // False: there wasn't time for everything; what has been laid out is known the next time.
  bool draw(App&, const Camera*, const Stage* = nullptr, Time until = Time::max());

 private:
  // From an object's space to another one: columns are its axes there.
  struct Map {
    Vec3 x, y, z, origin;
    Vec3 operator()(Vec3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
    friend bool operator==(const Map&, const Map&) = default;
  };
  struct Point {
    Vec3 place, onSunGrid, onSkyGrid;
  };
  struct Light {  // what a direction receives
    Color shade, sun;
    float gloss;
    float facing;  // the viewer: 1 fully, below 0 turned away
  };
  // Something one can see through; drawn from the far to the near.
  struct Veil {
    int layer;
    float distance;
    enum Kind { kFace, kParticle, kBlob } kind;
    const Component* what;
    int index;
  };

  // What casts shadows: where it stands, and which part of each grid it covers.
  struct Caster {
    const MeshRenderer* model;
    const Mesh* mesh;
    Map map;
    Rect onSun, onSky;
    bool flies;
  };

  template <class T, class Visit>
  void each(App& app, Visit visit) const {
    app.each<T>([&](T& t) {
      if (!staged_ || t.object().template getInParents<Stage>() == stage_) visit(t);
    });
  }
  void look(App&, const Camera&);
  static std::uint64_t stateOf(const MeshRenderer&, const Map&);
  std::uint64_t stateOfView() const;
  bool drawMeshes(App&, std::uint64_t view, Time until);
  void castShadows(App&);
  static Rect covered(const HeightGrid&, const Mesh&, const Map&);
  void castAnew(HeightGrid&, Rect Caster::*covered);
  bool isInPicture(const Mesh&, const Map&) const;
  void drawMesh(const MeshRenderer&, const Map&);
  Raster::Corner cornerOf(const MeshRenderer&, const Map&, Color, const Mesh::Piece&, int corner,
                          std::size_t normal) const;
  void drawFace(const MeshRenderer&, int piece);
  void drawParticle(const ParticleSystem&, const ParticleSystem::Particle&);
  void drawBlob(App&, const BlobShadow&);
  Map mapOf(const Object&) const;
  Vec3 toPicture(Vec3 world) const;  // pixels and distance
  Light lightOn(Vec3 normal, bool shiny) const;
  Color pointLightOn(Vec3 place, Vec3 normal) const;
  void layPainter(Vec3 origin, Vec3 x, Vec3 y, float lift = 0);  // on a plane in space

  Raster& raster_;
  RasterPainter& painter_;
  const Stage* stage_ = nullptr;
  bool staged_ = false;  // there are stages, so that each thing is asked for its own
  Turn turn_;
  Vec3 eye_;
  float scale_ = 1;  // pixels of one unit
  float brightness_ = 1, sunlight_ = 1;
  Vec3 towardsSun_, halfway_;
  Vec3 shadowCentre_, shadowSun_;
  float shadowRadius_ = 0;
  std::vector<Caster> casters_, castersBefore_;
  struct Lamp {
    Vec3 place;
    Color color;
    float range;
  };
  std::vector<Lamp> lamps_;
  std::vector<Point> points_;
  std::vector<Vec3> grid_;
  std::vector<Light> lights_;
  std::vector<Veil> veils_, sorted_;
  std::size_t faceVeils_ = 0;  // the first ones, made by drawMesh
  int patches_ = 0;            // of the meshes drawn so far
  std::uint64_t state_ = 0;    // of all meshes when they were drawn last
  struct Seen {
    const MeshRenderer* renderer;
    Map map;
    std::uint64_t state;
  };
  std::vector<Seen> seen_;  // in this frame
  // Drawn last: while they live, a new mesh can't pass for one of them.
  std::vector<std::shared_ptr<const Mesh>> kept_, drawn_;
};

}  // namespace runtime
