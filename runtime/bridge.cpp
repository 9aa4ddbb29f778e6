// Stands in for sources that are still being written, so that the runtime links. Goes when they are there.
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "runtime/sound.h"
#include "runtime/widgets.h"

#define WEAK __attribute__((weak))

namespace runtime {

#if !__has_include("runtime/sound.cpp")
struct Sound::Mixer {};
WEAK Sound::Sound(App&) {}
WEAK Sound::~Sound() {}
WEAK void Sound::step(double) {}
WEAK void Sound::setPaused(bool) {}
#endif

#if !__has_include("runtime/widgets.cpp")
WEAK Vec2 Box::anchored() const { return {object().localPosition().x, object().localPosition().y}; }
WEAK void Box::setAnchored(Vec2 p) { object().setLocalPosition({p.x, p.y, 0}); }
WEAK std::array<Vec2, 4> Box::corners() const { return {}; }
WEAK bool Control::usable() const { return interactable && object().active(); }
WEAK void addWidgetsUnder(App&, Vec2, std::vector<Object*>&) {}
WEAK void TextField::typed(std::string_view) {}
WEAK void TextField::keyed(std::string_view) {}
WEAK void TextField::keyboardLost() {}
WEAK void ScrollView::frameStep() {}
#endif

#if !__has_include("runtime/model.cpp")
WEAK void addCollidersUnder(App&, Vec2, std::vector<Object*>&) {}
WEAK Vec2 Camera::toScreen(Vec3) const { return {}; }
#endif

#if !__has_include("runtime/renderer.cpp")
WEAK bool savePicture(App&, const std::filesystem::path&, int, int) { return false; }
#endif

}  // namespace runtime
