// Writes down what a turn search tries, for whoever wonders at its choice. Without a stream it costs nothing.
#pragma once

#include <iosfwd>

#include "legacy/ai/board/actions.h"

namespace legacy {

class TurnTrace {
 public:
  explicit TurnTrace(std::ostream* out) : sr(out) {}

  struct Window {
    int depthleft;
    bool maximises;
    int alpha, beta, best;
  };
  void before(const KelvarionGame2& played, const ActionAi&, const Window&) const;  // looking deeper
  void after(bool maximises, int value, bool isBest) const;
  // With what is known now; `best` is the turn that would be chosen so far.
  void result(const KelvarionGame2& played, PawnName mover, const ActionAi&, const Window&, const ActionAi* best,
              bool root) const;
  int leaf(bool over, int value) const;  // both give the value back
  int stuck(int value) const;

 private:
  void describe(const KelvarionGame2& played, PawnName mover, const ActionAi&, const Window&, bool withGod) const;
  std::ostream* sr;
};

}  // namespace legacy
