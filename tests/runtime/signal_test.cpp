// Signals: who is called while listeners come and go.
#include "runtime/signal.h"

#include <gtest/gtest.h>

#include <string>

namespace runtime {
namespace {

struct SignalTest : testing::Test {
  Signal<int> pressed;
  std::string told;
  int a = 0, b = 0;
  std::function<void(int)> tell(const char* name) {
    return [this, name](int n) { told += name + std::to_string(n) + ' '; };
  }
};

TEST_F(SignalTest, CallsEachAsOftenAsItWasAdded) {
  pressed.add(&a, tell("a"));
  pressed.add(&a, tell("a"));
  pressed.add({&a, "other"}, tell("other"));
  pressed(1);
  pressed.remove(&a);
  pressed(2);
  EXPECT_EQ(told, "a1 a1 other1 other2 ");
  pressed.removeAll();
  EXPECT_TRUE(pressed.empty());
}

TEST_F(SignalTest, ListenersMayChangeWhileTheyAreCalled) {
  pressed.add(&a, [this](int n) {
    told += "first ";
    pressed.remove(&a);
    pressed.remove(&b);
    pressed.add(&b, tell("late"));
    if (n == 1) pressed(2);
  });
  pressed.add(&b, tell("removed"));
  pressed(1);
  EXPECT_EQ(told, "first late2 ");
  pressed(3);
  EXPECT_EQ(told, "first late2 late3 ");
}

}  // namespace
}  // namespace runtime
