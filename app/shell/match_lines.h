// Lines of text over the match, each on a plate that shows only while it says something.
#pragma once

#include <utility>

#include "runtime/object.h"
#include "runtime/widgets.h"

class MatchLine : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Picture> plate;
    runtime::Given<runtime::Text> words;
  };
  explicit MatchLine(Parts parts) : p(std::move(parts)) {}
  void lateFrameStep() override { show(true); }

 protected:
  void show(bool wanted) { p.plate->visible = p.words->visible = wanted && !p.words->text.empty(); }
  Parts p;
};

// Who has won, and by what.
class ResultLine : public MatchLine {
 public:
  using MatchLine::MatchLine;
  void lateFrameStep() override;
};

// What the player whose turn it is has to do, with an edge in his colour.
class PromptRibbon : public MatchLine {
 public:
  using MatchLine::MatchLine;
  void lateFrameStep() override;
};
