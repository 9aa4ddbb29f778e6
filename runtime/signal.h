// Signal: something that others listen to, such as "this button was pressed".
//
// A listener is known by its key: usually the object that listens, with a name where it listens with several functions.
// Added twice it is called twice; removing its key removes both. Listeners may be added and removed while they are
// being called: an added one is first called next time, a removed one no more.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

namespace runtime {

struct ListenerKey {
  const void* owner = nullptr;
  std::string_view name = {};                                                 // of static life
  ListenerKey(const void* o, std::string_view n = {}) : owner(o), name(n) {}  // NOLINT: a plain pointer is a key
  friend bool operator==(const ListenerKey&, const ListenerKey&) = default;
};

template <class... Values>
class Signal {
 public:
  void add(ListenerKey key, std::function<void(Values...)> call) {
    listeners_.push_back(std::make_shared<Listener>(Listener{key, std::move(call), true}));
  }
  void remove(ListenerKey key) {
    for (auto& l : listeners_)
      if (l->key == key) l->live = false;
    std::erase_if(listeners_, [](const auto& l) { return !l->live; });
  }
  void removeAll() {
    for (auto& l : listeners_) l->live = false;
    listeners_.clear();
  }
  bool empty() const { return listeners_.empty(); }

  void operator()(Values... values) const {
    const auto called = listeners_;
    for (const auto& l : called)
      if (l->live) l->call(values...);
  }

 private:
  struct Listener {
    ListenerKey key;
    std::function<void(Values...)> call;
    bool live;
  };
  std::vector<std::shared_ptr<Listener>> listeners_;
};

}  // namespace runtime
