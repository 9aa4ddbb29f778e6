// OpponentWords: a line that tells who the other one is: his account's name, and his rating as soon as it is known.
#pragma once

#include <functional>
#include <string>

#include "runtime/widgets.h"

class OpponentWords : public runtime::Component {
 public:
  // `words` makes the line of "BOB (1519)".
  OpponentWords(runtime::Text& text, std::function<std::string(const std::string& who)> words)
      : text_(text), words_(std::move(words)) {}
  void begin() override;

 private:
  runtime::Ref<runtime::Text> text_;
  std::function<std::string(const std::string&)> words_;
};
