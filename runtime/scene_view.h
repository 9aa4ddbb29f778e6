// SceneView: puts what stands in space into the raster: meshes with their light and shadows, particles, blob shadows.
#pragma once

#include <vector>

#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/raster_painter.h"

namespace runtime {

class SceneView {
 public:
  SceneView(Raster& raster, RasterPainter& painter) : raster_(raster), painter_(painter) {}
  void draw(App&, const Camera&);

 private:
  // From an object's space to another one: columns are its axes there.
  struct Map {
    Vec3 x, y, z, origin;
    Vec3 operator()(Vec3 p) const { return x * p.x + y * p.y + z * p.z + origin; }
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

  void look(App&, const Camera&);
  void castShadows(App&);
  void drawMesh(const MeshRenderer&);
  void drawFace(const MeshRenderer&, int triangle);
  void drawParticle(const ParticleSystem&, const ParticleSystem::Particle&);
  void drawBlob(App&, const BlobShadow&);
  Map mapOf(const Object&) const;
  Vec3 toPicture(Vec3 world) const;  // pixels and distance
  Light lightOn(Vec3 normal, bool shiny) const;
  Color pointLightOn(Vec3 place, Vec3 normal) const;
  void layPainter(Vec3 origin, Vec3 x, Vec3 y, float lift = 0);  // on a plane in space

  Raster& raster_;
  RasterPainter& painter_;
  Turn turn_;
  Vec3 eye_;
  float scale_ = 1;  // pixels of one unit
  float brightness_ = 1, sunlight_ = 1;
  Vec3 towardsSun_, halfway_;
  Vec3 shadowCentre_;
  float shadowRadius_ = 0;
  std::uint64_t casters_ = 0;
  struct Lamp {
    Vec3 place;
    Color color;
    float range;
  };
  std::vector<Lamp> lamps_;
  std::vector<Point> points_;
  std::vector<Light> lights_;
  std::vector<Veil> veils_;
  int patches_ = 0;  // of the meshes drawn so far
};

}  // namespace runtime
