#include "runtime/particle_look.h"

#include <algorithm>

#include "runtime/app.h"

namespace runtime {

namespace {
constexpr float kEdge = 0.07f;  // in the system's units
}

ParticleLook::ParticleLook(const ParticleSystem& system, const ParticleSystem::Particle& p) : style_(system.style) {
  const float age = std::min(p.age / p.life, 1.f);
  color_ = mix(style_.color, style_.endColor, age) * system.startColor;
  const float swing = 1 + style_.pulse * std::sin(float(ParticleSystem::slowly(system.app().clock.time)) * 4 + p.seed);
  size_ = mix(style_.size, style_.endSize, age) * swing * system.scale;
  edge_ = style_.edge.fade(color_.a);
  const bool turns = style_.shape == ParticleStyle::kShard || style_.shape == ParticleStyle::kGlyph;
  if (turns && style_.source != ParticleStyle::kOrbit) turn = p.angle * kRadians;
}

void ParticleLook::draw(Painter& painter, Vec2 moving) const {
  const float half = size_ / 2;
  const Color color = color_;
  switch (style_.shape) {
    case ParticleStyle::kDisc:
      painter.shadow({-half, -half, size_, size_}, half, half, color);
      break;
    case ParticleStyle::kSpark: {  // two thin diamonds, crossed
      const float thin = half * 0.3f;
      const Vec2 upright[4] = {{0, half}, {thin, 0}, {0, -half}, {-thin, 0}};
      const Vec2 level[4] = {{0, thin}, {half, 0}, {0, -thin}, {-half, 0}};
      painter.polygon(upright, color);
      painter.polygon(level, color);
      break;
    }
    case ParticleStyle::kDrop:
      painter.disc({0, 0}, half, {mix(color, Color{1, 1, 1, color.a}, 0.4f), color});
      break;
    case ParticleStyle::kShard: {
      const Vec2 shard[3] = {{-half, -half * 0.7f}, {half, -half * 0.4f}, {-half * 0.2f, half}};
      painter.polygon(shard, color);
      break;
    }
    case ParticleStyle::kRing:
      // What a mark surrounds is lighter, too: its colour alone doesn't stand out from the grass for every eye.
      painter.disc({0, 0}, half * 0.86f,
                   edge_.a > 0 ? mix(color, Color{1, 1, 1, color.a}, 0.5f).fade(0.3f) : color.fade(0.16f));
      if (edge_.a > 0)  // beside it, not below: a faint ring keeps its colour
        for (const float outside : {half + kEdge, half * 0.84f}) painter.ring({0, 0}, outside, kEdge, edge_);
      painter.ring({0, 0}, half, half * 0.16f, color);
      break;
    case ParticleStyle::kTile: {
      const Rect outside{-half, -half, size_, size_};
      painter.rounded(outside, half * 0.2f, color.fade(0.16f));
      if (edge_.a > 0)
        painter.outline({-half - kEdge, -half - kEdge, size_ + 2 * kEdge, size_ + 2 * kEdge}, half * 0.2f + kEdge,
                        half * 0.14f + 2 * kEdge, edge_);
      painter.outline(outside, half * 0.2f, half * 0.14f, color);
      break;
    }
    case ParticleStyle::kStreak: {
      const float speed = std::hypot(moving.x, moving.y), length = size_ * 6;
      const Vec2 along = speed > 0 ? moving * (length / speed) : Vec2{0, length};
      const Vec2 ends[2] = {along * -0.5f, along * 0.5f};
      painter.line(ends, size_ * 0.3f, color, false);
      break;
    }
    case ParticleStyle::kGlyph:
      if (const Sprite* sprite = findSprite(style_.glyph)) {
        if (edge_.a > 0) {
          constexpr int kCopies = 6;
          const Color solid{edge_.r, edge_.g, edge_.b, color.a};  // faint copies would show where they overlap
          for (int i = 0; i < kCopies; ++i) {
            const float angle = (float(i) + 0.5f) * 360 / kCopies * kRadians;
            const Vec2 by = Vec2{std::cos(angle), std::sin(angle)} * (0.7f * kEdge);
            sprite->draw(painter, {by.x - half, by.y - half, size_, size_}, solid);
          }
        }
        sprite->draw(painter, {-half, -half, size_, size_}, color);
      }
      break;
  }
}

}  // namespace runtime
