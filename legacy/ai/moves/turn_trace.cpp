#include "legacy/ai/moves/turn_trace.h"

#include <ostream>
#include <string>

namespace legacy {

namespace {

const std::string kRule(72, '@');

std::ostream& operator<<(std::ostream& out, Square s) { return out << "(" << s.x << "," << s.z << ")"; }

}  // namespace

void TurnTrace::before(const KelvarionGame2& game, const ActionAi& turn, const Window& w) const {
  if (!sr) return;
  const Worker& worker = game.worker({game.activeplayer, turn.pawnid});
  const auto offset = [](Square s) { return s.set() ? s : Square{0, 0}; };
  *sr << "\n"
      << kRule << "\n"
      << (w.maximises ? "@@@MAX" : "@@@MIN") << std::string(66, '@') << "\n"
      << kRule << "\n"
      << "WhoPlays=" << game.thinker << ", GodName=" << namesOf(game.side(game.thinker).GodName).card
      << ", Depth=" << w.depthleft << ", Player=" << game.activeplayer << ", Pawn=" << turn.pawnid
      << ", From=" << worker.at - offset(turn.move.step) << ", To=" << worker.at << ", Level=" << worker.level
      << ", Build=" << worker.at + offset(turn.build.block) << ", alpha=" << w.alpha << ", beta=" << w.beta
      << ", Score=" << w.best << "\n"
      << "BuiltOnInspiration=" << game.BuiltOnInspiration << "\n"
      << PrintBoard(game) << kRule << "\n\n";
}

void TurnTrace::after(bool maximises, int value, bool isBest) const {
  if (!sr) return;
  *sr << kRule << "\n@@@(" << (maximises ? "MAX" : "MIN") << ") BOARD SCORE = " << value << "\n" << kRule << "\n";
  if (isBest) *sr << "@@@ NEW BEST MOVE = " << value << "\n" << kRule << "\n";
}

int TurnTrace::leaf(bool over, int value) const {
  if (sr) *sr << (over ? ":::SOMEONE IS WINNING\n" : "") << ":::RESULT EVALUATE=" << value << "\n";
  return value;
}

int TurnTrace::stuck(int value) const {
  if (sr) *sr << ":::NO MOVES AVAILABLE=" << value << "\n";
  return value;
}

}  // namespace legacy
