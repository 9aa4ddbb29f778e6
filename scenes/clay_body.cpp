#include "scenes/clay_body.h"

#include <algorithm>
#include <chrono>
#include <future>
#include <semaphore>
#include <thread>
#include <unordered_map>

#include "runtime/background.h"

namespace scenes {

using namespace runtime;

namespace {

using Made = std::shared_future<std::shared_ptr<const Mesh>>;

// No more are made at a time than there are cores, so that the frames go on meanwhile.
std::shared_ptr<const Mesh> make(const std::function<Clay()>& sculpt, float cell) {
  static std::counting_semaphore<> places(std::ptrdiff_t(std::max(std::thread::hardware_concurrency(), 1u)));
  struct Place {
    Place() { places.acquire(); }
    ~Place() { places.release(); }
  } const own;
  return sculpt().mesh(cell);
}

// Once in a run, for all apps.
Made made(const std::string& name, std::function<Clay()> sculpt, float cell) {
  static std::unordered_map<std::string, Made> all;
  Made& mesh = all[name];
  if (!mesh.valid()) mesh = inBackground([sculpt = std::move(sculpt), cell] { return make(sculpt, cell); }).share();
  return mesh;
}

class ClayBody : public Component {
 public:
  ClayBody(std::string name, std::function<Clay()> sculpt, float cell)
      : name_(std::move(name)), sculpt_(std::move(sculpt)), cell_(cell) {}

  void awaken() override { take(); }  // from the second visit on it is there
  void frameStep() override { take(); }

 private:
  void take() {
    if (!app().onDraw) return;
    const Made mesh = made(name_, sculpt_, cell_);
    if (mesh.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    object().get<MeshRenderer>()->mesh = mesh.get();
    destroy();
  }

  std::string name_;
  std::function<Clay()> sculpt_;
  float cell_;
};

class Veiled : public Component {
 public:
  void awaken() override { object().get<Picture>()->visible = false; }
  void frameStep() override {
    if (!app().onDraw || app().findComponent<ClayBody>()) return;  // no arm without its body
    object().get<Picture>()->visible = true;
    destroy();
  }
};

}  // namespace

Object& addClay(Object& parent, const std::string& name, std::function<Clay()> sculpt, float cell,
                const ClayLook& look) {
  Object& body = parent.app().create(name, &parent);
  auto& model = body.add<MeshRenderer>();
  model.material.color = look.color;
  model.material.shiny = look.shiny;
  model.material.emission = look.color * 0.06f;
  model.castsShadow = false;
  body.add<ClayBody>(name, std::move(sculpt), cell);
  return body;
}

std::shared_ptr<const Mesh> clayMesh(const std::string& name, std::function<Clay()> sculpt, float cell) {
  return made(name, std::move(sculpt), cell).get();
}

void showWhenMade(Picture& picture) { picture.object().add<Veiled>(); }
bool isBeingMade(const App& app) { return app.findComponent<Veiled>() != nullptr; }

}  // namespace scenes
