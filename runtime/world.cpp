#include "runtime/world.h"

#include <algorithm>

namespace runtime {

// --- Index

void App::World::Index::add(std::string_view key, Object& object) {
  auto found = lists_.find(key);
  if (found == lists_.end()) found = lists_.emplace(std::string(key), std::vector<Object*>()).first;
  std::vector<Object*>& list = found->second;
  list.insert(std::ranges::lower_bound(list, object.order_, {}, &Object::order_), &object);
}

void App::World::Index::remove(std::string_view key, Object& object) {
  const auto found = lists_.find(key);
  if (found == lists_.end()) return;
  std::vector<Object*>& list = found->second;
  const auto place = std::ranges::lower_bound(list, object.order_, {}, &Object::order_);
  if (place != list.end() && *place == &object) list.erase(place);
}

const std::vector<Object*>& App::World::Index::find(std::string_view key) const {
  static const std::vector<Object*> none;
  const auto found = lists_.find(key);
  return found == lists_.end() ? none : found->second;
}

void App::World::Index::forgetUnused() {
  std::erase_if(lists_, [](const auto& entry) { return entry.second.empty(); });
}

// --- Components by type

const std::vector<Component*>& App::World::componentsOf(unsigned kind, bool (*is)(Component&)) {
  if (kind < listOfKind.size() && listOfKind[kind]) return listOfKind[kind]->members;
  if (kind >= listOfKind.size()) listOfKind.resize(kind + 1);
  List& list = *lists.emplace_back(std::make_unique<List>(List{kind, is, {}}));
  listOfKind[kind] = &list;
  for (const auto& object : objects)
    for (const auto& c : object->components_)
      if (!c->destroyed() && is(*c)) list.members.push_back(c.get());
  std::ranges::sort(list.members, {}, &Component::order_);
  return list.members;
}

void App::World::enlist(Component& c) {
  if (c.kind_ >= kinds.size()) kinds.resize(c.kind_ + 1);
  Kind& kind = kinds[c.kind_];
  for (; kind.compared < lists.size(); ++kind.compared)
    if (lists[kind.compared]->is(c)) kind.in.push_back(lists[kind.compared].get());
  for (List* list : kind.in) list->members.push_back(&c);
}

// --- Hooks

void App::World::callAll(const std::vector<Component*>& list, void (Component::*hook)()) {
  for (std::size_t i = 0, end = list.size(); i < end; ++i) {
    Component& c = *list[i];
    if (c.begun_ && c.enabled_ && c.object_->active_ && !c.destroyed()) call(c, hook);
  }
}

void App::World::begin() {
  const std::size_t end = toBegin.size();
  bool some = false;
  for (std::size_t i = 0; i < end; ++i) {
    Component& c = *toBegin[i];
    if (c.destroyed() || !c.enabled_ || !c.object_->active_) continue;
    c.begun_ = true;
    some = true;
    call(c, &Component::begin);
  }
  if (some) std::erase_if(toBegin, [](const Component* c) { return c->begun_; });
}

void App::World::wake(Component& c) {
  if (c.awake_ || c.destroyed() || !c.object_->active_) return;
  c.awake_ = true;
  call(c, &Component::awaken);
}

void App::World::show(Component& c) {
  const bool shown = c.awake_ && c.enabled_ && c.object_->active_ && !c.destroyed();
  if (shown == c.shown_) return;
  c.shown_ = shown;
  call(c, shown ? &Component::onShown : &Component::onHidden);
}

void App::World::wakeAll(const std::vector<Component*>& components) {
  for (Component* c : components) wake(*c);
  for (Component* c : components) show(*c);
}

void App::World::finishAssembly() {
  if (assembling == 0 && !assembled.empty()) wakeAll(std::exchange(assembled, {}));
}

void App::World::refresh(Object& branch) {
  const bool active = branch.activeSelf_ && (!branch.parent_ || branch.parent_->active_);
  if (active == branch.active_) return;
  std::vector<Object*> switched;
  const auto visit = [&](auto& self, Object& o) -> void {
    o.active_ = active;
    switched.push_back(&o);
    for (Object* c : o.children())
      if (c->activeSelf_) self(self, *c);
  };
  visit(visit, branch);

  std::vector<Component*> components;
  for (Object* o : switched)
    for (const auto& c : o->components_)
      if (!c->destroyed()) components.push_back(c.get());
  if (!active) {
    for (Object* o : switched) o->stopSequences();
    for (Component* c : components) c->stopSequences();
  }
  if (assembling)
    assembled.insert(assembled.end(), components.begin(), components.end());
  else
    wakeAll(components);
}

// --- Destruction

void App::World::destroy(Object& branch) {
  if (branch.destroyed()) return;
  branch.leaveParent();
  const std::size_t first = dead.size();
  const auto visit = [&](auto& self, Object& o) -> void {
    o.endLife();
    names.remove(o.name_, o);
    if (!o.tag_.empty()) tags.remove(o.tag_, o);
    for (const auto& c : o.components_) c->endLife();
    dead.push_back(&o);
    for (Object* c : o.children()) self(self, *c);
  };
  visit(visit, branch);
  for (std::size_t i = first, end = dead.size(); i < end; ++i) {
    Object& o = *dead[i];
    o.stopSequences();
    for (const auto& c : o.components_) c->stopSequences();
  }
}

void App::World::destroy(Component& c) {
  if (c.destroyed()) return;
  c.endLife();
  deadComponents.push_back(&c);
  c.stopSequences();
}

void App::World::bury() {
  if (dead.empty() && deadComponents.empty()) {
    for (Object* o : std::exchange(gapped, {})) o->closeGaps();
    return;
  }
  // The last hooks may destroy more.
  std::vector<Object*> objectsToBury;
  std::vector<Component*> componentsToBury;
  while (!dead.empty() || !deadComponents.empty()) {
    const std::vector<Object*> batch = std::exchange(dead, {});
    std::vector<Component*> components = std::exchange(deadComponents, {});
    componentsToBury.insert(componentsToBury.end(), components.begin(), components.end());
    for (Object* o : batch)
      for (const auto& c : o->components_) components.push_back(c.get());
    for (Component* c : components) show(*c);
    for (Component* c : components)
      if (std::exchange(c->awake_, false)) call(*c, &Component::onDestroyed);
    objectsToBury.insert(objectsToBury.end(), batch.begin(), batch.end());
  }

  const auto gone = [](const Component* c) { return c->destroyed(); };
  for (auto* list : {&toBegin, &toStep, &toStepLate, &toDraw}) std::erase_if(*list, gone);
  for (const auto& list : lists) std::erase_if(list->members, gone);
  for (Object* o : std::exchange(gapped, {})) o->closeGaps();

  // Their destructors run last, when nothing leads to them any more.
  std::vector<std::unique_ptr<Object>> lastObjects;
  std::vector<std::unique_ptr<Component>> lastComponents;
  for (Component* c : componentsToBury) {
    auto& all = c->object_->components_;
    const auto place = std::ranges::find(all, c, &std::unique_ptr<Component>::get);
    lastComponents.push_back(std::move(*place));
    all.erase(place);
  }
  if (!objectsToBury.empty()) {
    const auto rest =
        std::stable_partition(objects.begin(), objects.end(), [](const auto& o) { return !o->destroyed(); });
    lastObjects.assign(std::make_move_iterator(rest), std::make_move_iterator(objects.end()));
    objects.erase(rest, objects.end());
  }
  lastComponents.clear();
  for (const auto& o : lastObjects) o->components_.clear();  // while all objects still stand
}

void App::World::destroyScene(bool persistentToo) {
  // The last hooks may make new objects, which belong to the old scene as well. Some never stop, so there is an end.
  for (int round = 0; round < 10; ++round) {
    bool some = false;
    for (std::size_t i = 0; i < objects.size(); ++i) {
      if (objects[i]->destroyed() || (!persistentToo && objects[i]->persistent())) continue;
      destroy(*objects[i]);
      some = true;
    }
    bury();
    if (!some) break;
  }
  names.forgetUnused();
  tags.forgetUnused();
}

}  // namespace runtime
