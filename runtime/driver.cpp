#include "runtime/driver.h"

#include <cmath>
#include <stdexcept>

#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"

namespace runtime {

Driver::Driver(AppOptions options) : app_(std::make_unique<App>(std::move(options))) {}

void Driver::open(std::string_view scene) {
  app_->loadScene(scene);
  frames(2);
}

void Driver::frames(int count) {
  for (int i = 0; i < count; ++i) app_->frame(frameLength);
}

void Driver::run(double seconds) { frames(int(std::ceil(seconds / frameLength - 1e-3))); }

bool Driver::runUntil(const std::function<bool()>& condition, double longest) {
  for (double end = app_->clock.realTime + longest; !condition(); frames())
    if (Clock::reached(app_->clock.realTime, end)) return false;
  return true;
}

// --- The player's hands

bool Driver::tap(std::string_view name) {
  Object& o = object(name);
  if (!o.active()) throw std::runtime_error("\"" + std::string(name) + "\" can't be tapped, as it is hidden");
  const Box* box = o.get<Box>();
  if (!box) return tapWorld(o.position());
  const auto corners = box->corners();
  const Vec2 middle = (corners[0] + corners[2]) * 0.5f;
  const std::vector<Object*> under = app_->input().under(middle);
  const Object* hit = under.empty() ? nullptr : under.front();
  while (hit && hit != &o) hit = hit->parent();
  if (!hit && !under.empty()) app_->log("the tap on \"" + o.name() + "\" reaches \"" + under.front()->name() + "\"");
  return tapAt(middle);
}

bool Driver::tapAt(Vec2 point) {
  const bool something = !app_->input().under(point).empty();
  app_->input().touch(0, Touch::kBegan, point);
  frames();
  app_->input().touch(0, Touch::kEnded, point);
  frames();
  return something;
}

bool Driver::tapWorld(Vec3 point) {
  const Camera* camera = app_->mainCamera();
  if (!camera) throw std::runtime_error("there is no camera to see the board with");
  return tapAt(camera->toScreen(point));
}

void Driver::drag(Vec2 from, Vec2 to, int steps) {
  app_->input().touch(0, Touch::kBegan, from);
  frames();
  for (int i = 1; i <= steps; ++i) {
    app_->input().touch(0, Touch::kMoved, mix(from, to, float(i) / float(steps)));
    frames();
  }
  app_->input().touch(0, Touch::kEnded, to);
  frames();
}

void Driver::type(std::string_view utf8) {
  app_->input().type(utf8);
  frames();
}

void Driver::key(std::string_view name) {
  app_->input().key(name, true);
  frames();
  app_->input().key(name, false);
  frames();
}

// --- The player's eyes

Object& Driver::object(std::string_view name) {
  if (Object* found = app_->findHidden(name)) return *found;
  throw std::runtime_error("nothing is called \"" + std::string(name) + "\" in scene \"" + app_->sceneName() + "\"");
}

std::string Driver::text(std::string_view name) {
  if (const Text* text = object(name).getInChildren<Text>()) return text->text;
  throw std::runtime_error("\"" + std::string(name) + "\" has no text");
}

bool Driver::shown(std::string_view name) {
  const Object* o = app_->find(name);
  if (!o) return false;
  for (; o; o = o->parent()) {
    const CanvasGroup* group = o->get<CanvasGroup>();
    if (group && group->opacity <= 0) return false;
    if (group && group->ignoresParents) break;
  }
  return true;
}

void Driver::picture(const std::filesystem::path& file, int width, int height) {
  if (!savePicture(*app_, file, width, height)) throw std::runtime_error("could not save " + file.string());
}

}  // namespace runtime
