#include "runtime/particles.h"

#include <algorithm>

#include "runtime/app.h"
#include "runtime/widgets.h"

namespace runtime {

void ParticleSystem::play() {
  playing_ = true;
  once_ = !looping;
  over_ = false;
  age_ = owed_ = 0;
  onCanvas_ = object().getInParents<Canvas>() != nullptr;
  for (int i = 0; i < style.burst; ++i) emit();
  for (Object* below : object().children())
    for (ParticleSystem* system : below->allInChildren<ParticleSystem>())
      if (system->object().parent()->getInParents<ParticleSystem>() == this) system->play();
}

void ParticleSystem::stop() {
  for (ParticleSystem* system : object().allInChildren<ParticleSystem>()) system->playing_ = false;
}

void ParticleSystem::clear() {
  for (ParticleSystem* system : object().allInChildren<ParticleSystem>()) {
    system->playing_ = false;
    system->particles_.clear();
  }
}

bool ParticleSystem::alive() const {
  for (const ParticleSystem* system : object().allInChildren<ParticleSystem>())
    if (system->playing_ || !system->particles_.empty()) return true;
  return false;
}

void ParticleSystem::onShown() {
  if (playWhenShown) play();
}

float ParticleSystem::chance() {
  chance_ = chance_ * 1664525 + 1013904223;
  return float(chance_ >> 8) / float(1 << 24);
}

void ParticleSystem::emit() {
  Particle p;
  p.life = std::max(style.life * (0.8f + 0.2f * chance()), 0.01f);
  p.seed = chance();
  p.angle = style.spin != 0 && style.source != ParticleStyle::kOrbit ? 360 * chance() : 0;
  // Even steps around a circle with a little chance look fuller than chance alone.
  const float around = (float(particles_.size()) * 0.381966f + 0.1f * chance()) * 2 * std::numbers::pi_v<float>;
  const float aside = std::cos(around), along = std::sin(around);
  const Vec3 outwards = onCanvas_ ? Vec3{aside, along, 0} : Vec3{aside, 0, along};
  const float pace = 0.6f + 0.4f * chance();
  switch (style.source) {
    case ParticleStyle::kPoint:
    case ParticleStyle::kSphere: {
      const float up = 2 * chance() - 1, level = std::sqrt(1 - up * up);
      const Vec3 direction{aside * level, up, along * level};
      if (style.source == ParticleStyle::kSphere) p.position = direction * (style.area.x * chance());
      p.velocity = direction * (style.speed * pace);
      break;
    }
    case ParticleStyle::kGroundCircle:
      p.position = outwards * style.area.x;
      p.velocity = outwards * (style.speed * pace);
      break;
    case ParticleStyle::kBox:
      p.position = Vec3{chance() - 0.5f, chance() - 0.5f, chance() - 0.5f} * style.area;
      (onCanvas_ ? p.velocity.y : p.velocity.z) = style.speed * pace;
      break;
    case ParticleStyle::kOrbit:
      p.angle = 360 * float(particles_.size()) / float(std::max(style.burst, 1));
      break;
  }
  p.velocity.y += style.lift * pace;
  if (style.staysBehind) {
    p.position = object().position() + toWorld(p.position);
    p.velocity = toWorld(p.velocity);
  }
  particles_.push_back(p);
}

Vec3 ParticleSystem::toWorld(Vec3 way) const {
  if (!onCanvas_) return object().turn() * way;
  return object().toWorld(way * kCanvasUnits) - object().position();
}

Vec3 ParticleSystem::placeOf(const Particle& p) const {
  if (style.staysBehind) return p.position;
  Vec3 place = p.position;
  if (style.source == ParticleStyle::kOrbit) {
    const float angle = p.angle * kRadians;
    const float x = std::cos(angle) * style.area.x, z = std::sin(angle) * style.area.x;
    place = place + (onCanvas_ ? Vec3{x, style.area.y + z, 0} : Vec3{x, style.area.y, z});
  }
  if (style.bob != 0) place.y += style.bob * std::sin(float(slowly(age_)) * 3 + p.seed * 6);
  return object().position() + toWorld(place);
}

void ParticleSystem::frameStep() {
  if (over_) return;
  const double seconds = app().clock.frame;
  age_ += seconds;
  if (playing_ && (once_ ? Clock::reached(age_, duration) : !looping)) playing_ = false;

  const bool kept = playing_ && !once_ && style.rate <= 0;  // a marker: it stands until it is told to go
  const auto step = float(seconds);
  const float fall = style.gravity * (style.staysBehind && onCanvas_ ? kCanvasUnits * object().worldScale().y : 1);
  for (Particle& p : particles_) {
    if (!kept) p.age += step;
    p.velocity.y -= fall * step;
    p.position = p.position + p.velocity * step;
    p.angle += style.spin * step;
  }
  std::erase_if(particles_, [](const Particle& p) { return p.age >= p.life; });
  if (playing_ && style.rate > 0) {
    owed_ += style.rate * seconds;
    for (; owed_ >= 1 && particles_.size() < 2000; --owed_) emit();
    owed_ = std::min(owed_, 1.0);
  }

  const bool ended = once_ ? !playing_ : !playing_ && particles_.empty();
  if (!ended) return;
  if (once_) particles_.clear();
  if (removesItself) {
    if (once_ || !alive()) object().destroy();
  } else {
    over_ = true;
  }
}

}  // namespace runtime
