// PatientWords: a line for whoever has waited for half a minute.
#pragma once

#include "runtime/app.h"
#include "runtime/widgets.h"

class PatientWords : public runtime::Component {
 public:
  explicit PatientWords(runtime::Text& text) : text_(text) {}
  void onShown() override { since_ = app().clock.realTime; }
  void frameStep() override { text_->visible = app().clock.realTime - since_ > kLong; }

 private:
  static constexpr double kLong = 30;
  runtime::Ref<runtime::Text> text_;
  double since_ = 0;
};
