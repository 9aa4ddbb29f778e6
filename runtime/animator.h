// Animator: plays named clips on an object and its children, one at a time.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "runtime/object.h"
#include "runtime/tween.h"

namespace runtime {

struct Clip {
  double duration = 0;
  bool loops = false;
  struct Key {
    double time;
    float value;
  };
  struct Track {
    std::vector<Key> keys;
    std::function<void(Object& animated, float value)> set;  // the animator's object
  };
  std::vector<Track> tracks = {};
  struct Call {
    double time;
    std::function<void(Object& animated)> method;
  };
  std::vector<Call> calls = {};  // in order of time; one at the end of a looping clip is called every round
};

class Animator : public Component {
 public:
  std::map<std::string, Clip, std::less<>> clips;
  std::string state;  // the clip played last keeps its name until the next one

  void play(std::string_view clip);  // from its start; an unknown one is logged
  bool finished() const { return finished_; }
  double speed = 1;
  void frameStep() override;

 private:
  void show(const Clip&);
  double time_ = 0;
  bool finished_ = true;
  std::size_t called_ = 0;  // of the clip's calls in this round
  unsigned plays_ = 0;
};

}  // namespace runtime
