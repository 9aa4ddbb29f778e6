// ViewWatch: while the view turns, a map flies by or night falls, the whole picture is new in every frame. Where that
// takes long, or goes on for long, a smaller picture has to do; it is sharp again as soon as the picture rests.
#pragma once

namespace runtime {

class ViewWatch {
 public:
  // Once a frame, after drawing: how much of the picture was new, and how many seconds drawing took.
  void saw(double now, float newShare, double took);
  bool wantsSmall() const { return small_; }
  bool isSlow() const { return slowFrames_ > kPatience; }  // even the small one takes too long

 private:
  static constexpr double kAim = 0.008, kLong = 2, kRest = 0.1;  // seconds
  static constexpr float kMost = 0.4f;                           // of the picture
  static constexpr int kPatience = 10;                           // frames

  double movesSince_ = -1, movedLast_ = -1;
  bool wasNew_ = false, small_ = false;  // small: for as long as this movement lasts
  int slowFrames_ = 0;
};

}  // namespace runtime
