// Objects and components: everything that stands in a scene.
//
// An Object has a name, a tag, a layer, a place in space and children. What it does is in its Components, whose hooks
// the App calls. Objects are made by `App::create` (empty, or from a template) and belong to the app until destroyed;
// hold them through Ref<Object>.
#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "runtime/math.h"
#include "runtime/ref.h"
#include "runtime/sequence.h"

namespace runtime {

class App;
class Object;

class Component : public Living {
 public:
  virtual ~Component() = default;

  // Hooks, all public: other code may call them again by hand. Creating runs awaken and onShown inside the creating
  // call, or, for a template or scene, as soon as all of it is assembled. begin comes in the next frame, after the
  // creator has set the fields. What is created switched off gets both when it is first switched on.
  virtual void awaken() {}
  virtual void begin() {}
  virtual void frameStep() {}
  virtual void lateFrameStep() {}
  virtual void drawOverlay() {}
  virtual void onShown() {}
  virtual void onHidden() {}
  virtual void onDestroyed() {}
  virtual void onPauseChanged(bool /*paused*/) {}  // the app went to the background or came back
  virtual void onQuit() {}
  // The pointer on this object's collider or widget.
  virtual void onPointerDown() {}
  virtual void onPointerUp() {}                // a press that began here was released, wherever
  virtual void onTap(Vec2 /*screenPoint*/) {}  // it was released where it began: what moved away was a drag
  virtual void onPointerEnter() {}
  virtual void onPointerExit() {}

  Object& object() const { return *object_; }
  App& app() const;
  bool enabled() const { return enabled_; }
  void setEnabled(bool);  // off: no frame hooks; runs onHidden or onShown

  // Sequences of this component; they end with it. Its object's are separate.
  void start(Sequence);
  void stopSequences();
  void destroy();  // this component only

  // This component as a T, or null: a dynamic_cast that is worked out only once for each class.
  template <class T>
  T* as();

 private:
  friend class App;
  friend class Object;
  Object* object_ = nullptr;
  SequenceRun* sequences_ = nullptr;
  std::uint64_t order_ = 0;  // of creation, in the whole app
  unsigned kind_ = 0;        // number of its class
  bool enabled_ = true;
  bool awake_ = false, shown_ = false, begun_ = false;  // which hooks have run
};

// The frame hooks that a class has, so that the others cost nothing.
enum Hooks : unsigned { kBegin = 1, kFrameStep = 2, kLateFrameStep = 4, kDrawOverlay = 8 };
template <class T>
constexpr unsigned hooksOf() {
  using Inherited = void (Component::*)();
  unsigned hooks = kBegin | kFrameStep | kLateFrameStep | kDrawOverlay;
  if constexpr (requires { &T::begin; })
    if (std::is_same_v<decltype(&T::begin), Inherited>) hooks &= ~kBegin;
  if constexpr (requires { &T::frameStep; })
    if (std::is_same_v<decltype(&T::frameStep), Inherited>) hooks &= ~kFrameStep;
  if constexpr (requires { &T::lateFrameStep; })
    if (std::is_same_v<decltype(&T::lateFrameStep), Inherited>) hooks &= ~kLateFrameStep;
  if constexpr (requires { &T::drawOverlay; })
    if (std::is_same_v<decltype(&T::drawOverlay), Inherited>) hooks &= ~kDrawOverlay;
  return hooks;
}

// Every class of components has a number, by which the app keeps its lists.
unsigned nextKind();
template <class T>
unsigned kindOf() {
  static const unsigned kind = nextKind();
  return kind;
}

template <class T>
T* Component::as() {
  if constexpr (std::is_same_v<std::remove_const_t<T>, Component>) {
    return this;
  } else {
    constexpr unsigned kMost = 1024;
    static std::array<std::atomic<signed char>, kMost> known;  // by kind: 1 it is a T, -1 it is none
    if (kind_ >= kMost) return dynamic_cast<T*>(this);
    signed char is = known[kind_].load(std::memory_order_relaxed);
    if (is == 0) known[kind_].store(is = dynamic_cast<T*>(this) ? 1 : -1, std::memory_order_relaxed);
    if (is < 0) return nullptr;
    if constexpr (std::is_base_of_v<Component, T>)
      return static_cast<T*>(this);
    else
      return dynamic_cast<T*>(this);
  }
}

// The children of an object, in order. Walk over them freely: some may be destroyed or moved elsewhere meanwhile.
class Children {
 public:
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Object*;
    using difference_type = std::ptrdiff_t;
    using pointer = Object* const*;
    using reference = Object*;

    Iterator() = default;
    Iterator(const std::vector<Object*>& places, std::size_t at) : places_(&places), at_(at) { skipGaps(); }
    Object* operator*() const { return (*places_)[at_]; }
    Iterator& operator++() {
      ++at_;
      skipGaps();
      return *this;
    }
    Iterator operator++(int) {
      Iterator before = *this;
      ++*this;
      return before;
    }
    friend bool operator==(const Iterator& a, const Iterator& b) {
      return a.ended() == b.ended() && (a.ended() || a.at_ == b.at_);
    }

   private:
    bool ended() const { return !places_ || at_ >= places_->size(); }
    void skipGaps() {
      while (!ended() && !(*places_)[at_]) ++at_;
    }
    const std::vector<Object*>* places_ = nullptr;
    std::size_t at_ = 0;
  };

  Children(const std::vector<Object*>& places, std::size_t gaps) : places_(places), gaps_(gaps) {}
  Iterator begin() const { return {places_, 0}; }
  Iterator end() const { return {places_, std::size_t(-1)}; }
  std::size_t size() const { return places_.size() - gaps_; }
  bool empty() const { return size() == 0; }
  Object* operator[](std::size_t index) const {
    if (gaps_ == 0) return places_[index];
    return *std::next(begin(), std::ptrdiff_t(index));
  }
  Object* front() const { return (*this)[0]; }
  Object* back() const { return (*this)[size() - 1]; }
  operator std::vector<Object*>() const { return {begin(), end()}; }  // NOLINT: a copy for those who need one

 private:
  const std::vector<Object*>& places_;
  const std::size_t gaps_;
};

class Object : public Living {
 public:
  App& app() const { return *app_; }

  // Names and tags are data: code finds objects by them.
  const std::string& name() const { return name_; }
  void setName(std::string);
  const std::string& tag() const { return tag_; }
  void setTag(std::string);
  std::string layer = "Default";
  bool persistent() const;
  void makePersistent();  // with its children, survives a change of scene; becomes a root

  // Switched on and off. An object is active when it and all its parents are switched on.
  bool active() const { return active_; }
  bool activeSelf() const { return activeSelf_; }
  void setActive(bool);
  void destroy();  // at once out of all look-ups, out of memory at the end of the frame; twice is harmless

  // Family. A path names children downwards: "Canvas/ControlPanel/Done". Hidden children are found too.
  Object* parent() const { return parent_; }
  void setParent(Object*, bool keepWorldPlace = true);
  Children children() const { return {children_, gaps_}; }
  Object* child(std::string_view path) const;
  Object* child(std::size_t index) const { return index < children().size() ? children()[index] : nullptr; }
  void setSiblingIndex(std::size_t);
  void setFirstSibling() { setSiblingIndex(0); }
  void setLastSibling() { setSiblingIndex(std::size_t(-1)); }

  // Components. `get` looks on this object, `getInChildren` and `getInParents` also below and above, this object first.
  template <class T, class... Arguments>
  T& add(Arguments&&... arguments) {
    auto made = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& component = *made;
    attach(std::move(made), kindOf<T>(), hooksOf<T>());
    return component;
  }
  template <class T>
  T* get() const {
    for (const auto& c : components_)
      if (T* found = c->as<T>(); found && !c->destroyed()) return found;
    return nullptr;
  }
  template <class T>
  T* getInChildren(bool hiddenToo = true) const {
    if (!hiddenToo && !activeSelf_) return nullptr;
    if (T* found = get<T>()) return found;
    for (const Object* c : children())
      if (T* found = c->getInChildren<T>(hiddenToo)) return found;
    return nullptr;
  }
  template <class T>
  T* getInParents() const {
    for (const Object* o = this; o; o = o->parent_)
      if (T* found = o->get<T>()) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> allInChildren() const {  // this object's included, hidden ones too
    std::vector<T*> found;
    collect(found);
    return found;
  }
  const std::vector<std::unique_ptr<Component>>& components() const { return components_; }

  // Place. Angles are kept per axis as they were set and read back as 0 to 360.
  Vec3 localPosition() const { return position_; }
  Vec3 localAngles() const { return {wholeTurn(angles_.x), wholeTurn(angles_.y), wholeTurn(angles_.z)}; }
  Vec3 localScale() const { return scale_; }
  Vec3 position() const;
  Vec3 angles() const;
  Vec3 worldScale() const;
  void setLocalPosition(Vec3);
  void setLocalAngles(Vec3);
  void setLocalScale(Vec3);
  void setLocalScale(float s) { setLocalScale({s, s, s}); }
  void setPosition(Vec3);
  void setAngles(Vec3);
  void setPlace(Vec3 position, Vec3 angles) { setPosition(position), setAngles(angles); }
  Turn turn() const;  // in the world, without scale
  Vec3 forward() const { return turn().z; }
  void lookAt(Vec3 point, Vec3 up = {0, 1, 0});
  void rotateAbout(Vec3 localAxis, float degrees);
  Vec3 toWorld(Vec3 localPoint) const;
  Vec3 toLocal(Vec3 worldPoint) const;

  // Sequences owned by the object itself. Switching the object off ends them and those of its components.
  void start(Sequence);
  void stopSequences();

 private:
  friend class App;
  friend class Component;
  explicit Object(App& app) : app_(&app) {}
  void attach(std::unique_ptr<Component>, unsigned kind, unsigned hooks);
  void leaveParent();
  void closeGaps();
  void moved();  // this branch has another place in the world
  template <class T>
  void collect(std::vector<T*>& found) const {
    for (const auto& c : components_)
      if (T* t = c->as<T>(); t && !c->destroyed()) found.push_back(t);
    for (const Object* c : children()) c->collect(found);
  }

  App* app_;
  std::string name_, tag_;
  Object* parent_ = nullptr;
  std::vector<Object*> children_;
  std::vector<std::unique_ptr<Component>> components_;
  std::size_t gaps_ = 0;  // empty places among children_, left by those that went in this frame
  Vec3 position_, angles_, scale_{1, 1, 1};
  // From this object's space to the world's, worked out when it is asked for.
  struct Placement {
    Turn axes;  // with their scale
    Vec3 origin;
    Turn turn;  // without
    bool turned = false;
  };
  const Placement& placement() const;
  mutable Placement placement_;
  mutable bool placed_ = false;
  SequenceRun* sequences_ = nullptr;
  bool activeSelf_ = true, active_ = true, persistent_ = false;
  std::uint64_t order_ = 0;  // of creation, in the whole app
};

}  // namespace runtime
