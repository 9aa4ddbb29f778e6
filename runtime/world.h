// The inside of App, for the runtime's own sources: all objects with their indexes, and whose hooks are still to run.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "runtime/app.h"
#include "runtime/running.h"

namespace runtime {

struct App::World {
  explicit World(App& a) : app(a) {}

  App& app;
  std::uint64_t created = 0;  // objects and components so far; their order
  std::vector<std::unique_ptr<Object>> objects;

  // Objects by name or tag, each list in order of creation.
  class Index {
   public:
    void add(std::string_view key, Object&);
    void remove(std::string_view key, Object&);
    const std::vector<Object*>& find(std::string_view key) const;
    void forgetUnused();

   private:
    struct Hash {
      using is_transparent = void;
      std::size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
    };
    std::unordered_map<std::string, std::vector<Object*>, Hash, std::equal_to<>> lists_;
  };
  Index names, tags;

  std::unordered_map<std::string, Template> templates;
  std::unordered_map<std::string, std::function<void(App&)>> scenes;
  bool inFrame = false;

  // Components by the types that somebody has asked for. A list is made at the first question and kept true from then
  // on; the destroyed leave it at the end of the frame.
  struct List {
    unsigned kind;
    bool (*is)(Component&);
    std::vector<Component*> members;
  };
  std::vector<std::unique_ptr<List>> lists;
  std::vector<List*> listOfKind;  // by kind; null: never asked for
  struct Kind {
    std::size_t compared = 0;  // with so many of the lists
    std::vector<List*> in;
  };
  std::vector<Kind> kinds;  // of the components that exist
  const std::vector<Component*>& componentsOf(unsigned kind, bool (*is)(Component&));
  void enlist(Component&);

  // --- Hooks. While a template or scene is assembled, its components wait for theirs.
  std::vector<Component*> toBegin, toStep, toStepLate, toDraw;
  int assembling = 0;
  std::vector<Component*> assembled;
  // Runs game code on behalf of an object. An exception ends this code only; it is logged with the object's name.
  template <class Work>
  void guard(const Object& object, Work work) {
    const Running running(app);
    try {
      work();
    } catch (const std::exception& e) {
      app.log(object.name() + ": " + e.what());
    } catch (...) {
      app.log(object.name() + ": unknown error");
    }
  }
  void call(Component& c, void (Component::*hook)()) {
    guard(*c.object_, [&] { (c.*hook)(); });
  }
  void callAll(const std::vector<Component*>&, void (Component::*hook)());  // of those that have begun
  void begin();
  void wake(Component&);  // awaken, once
  void show(Component&);  // onShown or onHidden, if that changed
  void wakeAll(const std::vector<Component*>&);
  void finishAssembly();
  void refresh(Object& branch);  // after it or something above it was switched

  // --- Destruction
  std::vector<Object*> dead;
  std::vector<Component*> deadComponents;
  std::vector<Object*> gapped;  // parents with empty places among their children
  void destroy(Object&);
  void destroy(Component&);
  void bury();
  void destroyScene(bool persistentToo);

  // --- The next scene
  std::string nextScene;
  std::shared_ptr<SceneLoading::State> loading;
};

struct SceneLoading::State {
  std::string scene;
  float progress = 0;
  bool allowed = true, done = false;
};

}  // namespace runtime
