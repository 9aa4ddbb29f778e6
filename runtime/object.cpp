#include "runtime/object.h"

#include <algorithm>

#include "runtime/world.h"

namespace runtime {

void Living::forget(Life* life) { delete life; }

unsigned nextKind() {
  static std::atomic<unsigned> kinds = 0;
  return kinds++;
}

// --- Component

App& Component::app() const { return object_->app(); }

void Component::setEnabled(bool enabled) {
  enabled_ = enabled;
  app().world_->show(*this);
}

void Component::start(Sequence sequence) { app().sequences().start(*this, *object_, sequences_, std::move(sequence)); }
void Component::stopSequences() { app().sequences().stop(sequences_); }
void Component::destroy() { app().world_->destroy(*this); }

// --- Names and family

void Object::setName(std::string name) {
  if (name == name_) return;
  if (!destroyed()) {
    app_->world_->names.remove(name_, *this);
    app_->world_->names.add(name, *this);
  }
  name_ = std::move(name);
}

void Object::setTag(std::string tag) {
  if (tag == tag_) return;
  if (!destroyed()) {
    if (!tag_.empty()) app_->world_->tags.remove(tag_, *this);
    if (!tag.empty()) app_->world_->tags.add(tag, *this);
  }
  tag_ = std::move(tag);
}

bool Object::persistent() const {
  const Object* root = this;
  while (root->parent_) root = root->parent_;
  return root->persistent_;
}

void Object::makePersistent() {
  setParent(nullptr);
  persistent_ = true;
}

void Object::setActive(bool active) {
  if (active == activeSelf_) return;
  activeSelf_ = active;
  if (!destroyed()) app_->world_->refresh(*this);
}

void Object::destroy() { app_->world_->destroy(*this); }

void Object::leaveParent() {
  if (!parent_) return;
  *std::ranges::find(parent_->children_, this) = nullptr;
  if (parent_->gaps_++ == 0) app_->world_->gapped.push_back(parent_);
}

void Object::closeGaps() {
  std::erase(children_, nullptr);
  gaps_ = 0;
}

void Object::setParent(Object* parent, bool keepWorldPlace) {
  if (parent == parent_ || destroyed()) return;
  if (parent && parent->destroyed()) throw Gone();
  for (const Object* o = parent; o; o = o->parent_)
    if (o == this) throw std::logic_error("\"" + name_ + "\" can't be put below itself");
  const Vec3 place = position(), worldAngles = angles(), size = worldScale();
  leaveParent();
  parent_ = parent;
  if (parent) parent->children_.push_back(this);
  moved();
  if (keepWorldPlace) {
    setPosition(place);
    setAngles(worldAngles);
    const Vec3 above = parent ? parent->worldScale() : Vec3{1, 1, 1};
    setLocalScale({above.x != 0 ? size.x / above.x : scale_.x, above.y != 0 ? size.y / above.y : scale_.y,
                   above.z != 0 ? size.z / above.z : scale_.z});
  }
  app_->world_->refresh(*this);
}

Object* Object::child(std::string_view path) const {
  const std::size_t slash = path.find('/');
  const std::string_view name = path.substr(0, slash);
  for (Object* c : children()) {
    if (c->name_ != name) continue;
    if (slash == std::string_view::npos) return c;
    if (Object* found = c->child(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

void Object::setSiblingIndex(std::size_t index) {
  if (!parent_) return;
  std::vector<Object*>& all = parent_->children_;
  parent_->closeGaps();
  std::erase(all, this);
  all.insert(all.begin() + std::ptrdiff_t(std::min(index, all.size())), this);
}

void Object::attach(std::unique_ptr<Component> made, unsigned kind, unsigned hooks) {
  if (destroyed()) throw Gone();
  App::World& world = *app_->world_;
  Component& c = *made;
  c.object_ = this;
  c.order_ = ++world.created;
  c.kind_ = kind;
  components_.push_back(std::move(made));
  world.enlist(c);
  if (hooks == 0)
    c.begun_ = true;
  else
    world.toBegin.push_back(&c);
  if (hooks & kFrameStep) world.toStep.push_back(&c);
  if (hooks & kLateFrameStep) world.toStepLate.push_back(&c);
  if (hooks & kDrawOverlay) world.toDraw.push_back(&c);
  if (world.assembling) {
    world.assembled.push_back(&c);
  } else {
    world.wake(c);
    world.show(c);
  }
}

// --- Place

void Object::moved() {
  if (!placed_) return;  // then nothing below has been placed either
  placed_ = false;
  for (Object* c : children()) c->moved();
}

const Object::Placement& Object::placement() const {
  if (placed_) return placement_;
  const bool turnedSelf = localAngles() != Vec3{};
  const Turn own = turnedSelf ? turnOf(angles_) : Turn{};
  placement_ = {{own.x * scale_.x, own.y * scale_.y, own.z * scale_.z}, position_, own, turnedSelf};
  if (parent_) {
    const Placement& above = parent_->placement();
    placement_.axes = above.axes * placement_.axes;
    placement_.origin = above.origin + above.axes * position_;
    placement_.turn = above.turn * own;
    placement_.turned = turnedSelf || above.turned;
  }
  placed_ = true;
  return placement_;
}

Vec3 Object::position() const { return placement().origin; }
Turn Object::turn() const { return placement().turn; }
Vec3 Object::toWorld(Vec3 p) const { return placement().origin + placement().axes * p; }

Vec3 Object::toLocal(Vec3 p) const {
  if (parent_) p = parent_->toLocal(p);
  p = turnOf(angles_).back(p - position_);
  return {scale_.x != 0 ? p.x / scale_.x : 0, scale_.y != 0 ? p.y / scale_.y : 0, scale_.z != 0 ? p.z / scale_.z : 0};
}

// Where nothing above is turned, the angles are the object's own, per axis as they were set.
Vec3 Object::angles() const {
  return parent_ && parent_->placement().turned ? eulerAnglesOf(placement().turn) : localAngles();
}

Vec3 Object::worldScale() const { return parent_ ? parent_->worldScale() * scale_ : scale_; }

void Object::setLocalPosition(Vec3 p) {
  position_ = p;
  moved();
}
void Object::setLocalAngles(Vec3 a) {
  angles_ = a;
  moved();
}
void Object::setLocalScale(Vec3 s) {
  scale_ = s;
  moved();
}
void Object::setPosition(Vec3 p) { setLocalPosition(parent_ ? parent_->toLocal(p) : p); }

void Object::setAngles(Vec3 a) {
  if (!parent_ || !parent_->placement().turned) return setLocalAngles(a);
  const Turn above = parent_->turn(), wanted = turnOf(a);
  setLocalAngles(eulerAnglesOf({above.back(wanted.x), above.back(wanted.y), above.back(wanted.z)}));
}

void Object::lookAt(Vec3 point, Vec3 up) {
  if (point == position()) return;
  setAngles(eulerAnglesOf(turnTowards(point - position(), up)));
}

void Object::rotateAbout(Vec3 localAxis, float degrees) {
  setLocalAngles(eulerAnglesOf(turnOf(angles_) * turnAbout(localAxis, degrees)));
}

// --- Sequences

void Object::start(Sequence sequence) { app_->sequences().start(*this, *this, sequences_, std::move(sequence)); }
void Object::stopSequences() { app_->sequences().stop(sequences_); }

}  // namespace runtime
