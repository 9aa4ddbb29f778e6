// Ref<T>: how to hold an object or component for longer than one call. It reads as null as soon as the thing is
// destroyed.
#pragma once

#include <concepts>
#include <stdexcept>
#include <utility>

namespace runtime {

// Thrown where code works on a thing that is gone. It ends the hook or sequence that did so, not the game.
struct Gone : std::logic_error {
  Gone() : std::logic_error("used something that is destroyed or was never set") {}
};

// What Ref can point to. Memory outlives `destroyed` until the end of the frame, so a bare pointer stays readable that
// long.
class Living {
 public:
  Living(const Living&) = delete;
  Living& operator=(const Living&) = delete;
  bool destroyed() const { return !life_->alive; }

 protected:
  Living() : life_(new Life) {}
  ~Living() {
    endLife();
    release(life_);
  }
  void endLife() { life_->alive = false; }

 private:
  template <class T>
  friend class Ref;
  struct Life {
    bool alive = true;
    int holders = 1;
  };
  static void release(Life* life) {
    if (life && --life->holders == 0) forget(life);
  }
  static void forget(Life*);
  Life* life_;
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}  // NOLINT: reads naturally in assignments and comparisons
  Ref(T* thing) : thing_(thing), life_(thing ? thing->life_ : nullptr) { hold(); }  // NOLINT
  Ref(T& thing) : Ref(&thing) {}                                                    // NOLINT
  Ref(const Ref& other) : thing_(other.thing_), life_(other.life_) { hold(); }
  Ref(Ref&& other) noexcept
      : thing_(std::exchange(other.thing_, nullptr)), life_(std::exchange(other.life_, nullptr)) {}
  template <class U>
  requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) : Ref(other.get()) {}  // NOLINT
  Ref& operator=(Ref other) noexcept {
    std::swap(thing_, other.thing_);
    std::swap(life_, other.life_);
    return *this;
  }
  ~Ref() { Living::release(life_); }

  T* get() const { return life_ && life_->alive ? thing_ : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (T* thing = get()) return *thing;
    throw Gone();
  }
  operator T*() const { return get(); }  // NOLINT: a Ref goes wherever a pointer goes for the length of a call

 private:
  void hold() {
    if (life_) ++life_->holders;
  }
  T* thing_ = nullptr;
  Living::Life* life_ = nullptr;
};

// A part that whoever makes a component has to give it; without one it doesn't compile:
//
//   struct Parts {
//     Given<Button> btnResume;
//     Ref<Button> btnRestartOdyssey = {};  // a screen may do without
//   };
//   root.add<PauseMenu>(PauseMenu::Parts{.btnResume = button(…)});
template <class T>
class Given : public Ref<T> {
 public:
  Given(T& thing) : Ref<T>(thing) {}  // NOLINT
};

}  // namespace runtime
