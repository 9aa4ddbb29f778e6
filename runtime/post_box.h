// PostBox: what the two kinds of Post have in common. What arrives waits for the next frame.
#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "runtime/app.h"
#include "runtime/post.h"

namespace runtime {

// `trouble()` of the device that was there first: an account plays on one at a time.
inline constexpr const char* kSignedInElsewhere = "You are signed in on another device.";
// … and of one that the server doesn't let in.
inline constexpr const char* kNotKnown = "The server doesn't know you: account or key are wrong.";

class PostBox : public Post {
 public:
  PostBox(App& app, std::string account) : app_(app), account_(std::move(account)) {}
  const std::string& account() const override { return account_; }
  void deliver() override;

  // Does "scores/+/ann" or "rooms/#" name this shelf?
  static bool covers(std::string_view pattern, std::string_view shelf);
  // Letters, digits, "-" and "_", up to 30.
  static bool isAccount(std::string_view name);
  // What the rules of the place allow; it would refuse anything else.
  bool mayKeep(std::string_view shelf) const;
  bool mayRead(std::string_view shelves) const;

 protected:
  void later(std::function<void()>);                               // from any thread; in a frame
  void later(const Ref<Component>& owner, std::function<void()>);  // unless the owner is gone by then
  App& app_;

 private:
  std::string account_;
  std::mutex guard_;
  std::vector<std::function<void()>> waiting_;
};

}  // namespace runtime
