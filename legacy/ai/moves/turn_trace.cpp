/*
 * Prints a search as text: before and after each turn, at the leaves, and once more with the
 * bounds as they then stand. The public methods check the stream first; describe relies on that
 * and writes without asking. leaf and stuck pass their value through even without a stream, so the
 * search can return their result directly.
 */
#include "legacy/ai/moves/turn_trace.h"

#include <ostream>
#include <string>

namespace legacy {

namespace {

const std::string kRule(72, '@');

std::ostream& operator<<(std::ostream& out, Square s) { return out << "(" << s.x << "," << s.z << ")"; }

// A line with a heading in it, between two others.
std::string heading(const std::string& text) {
  // The text may be at most 72 characters, as the subtraction is unsigned. "@@@MAX" has 6 and is
  // filled up with 66 more.
  return kRule + "\n" + text + std::string(kRule.size() - text.size(), '@') + "\n" + kRule + "\n";
}

// An unset step or block counts as no offset, so a turn without a move prints the same square for
// From and To.
Square offset(Square s) { return s.set() ? s : Square{0, 0}; }

}  // namespace

void TurnTrace::describe(const KelvarionGame2& game, PawnName mover, const ActionAi& turn, const Window& w,
                         bool withGod) const {
  // The turn has been played, so the worker stands at To, and From is reckoned back: To (1,0)
  // after the step (1,1) gives (0,-1).
  const Worker& worker = game.worker(mover);
  *sr << "Turn=" << game.TurnNumber << ", WhoPlays=" << game.thinker;
  if (withGod) *sr << ", GodName=" << namesOf(game.side(game.thinker).GodName).card;
  *sr << ", Depth=" << w.depthleft << ", Player=" << mover.player << ", Pawn=" << mover.pawn
      << ", From=" << worker.at - offset(turn.move.step) << ", To=" << worker.at << ", Level=" << worker.level
      << ", Build=" << worker.at + offset(turn.build.block) << ", alpha=" << w.alpha << ", beta=" << w.beta
      << ", Score=" << w.best << "\n"
      << "BuiltOnInspiration=" << game.BuiltOnInspiration << "\n";
}

void TurnTrace::before(const KelvarionGame2& game, const ActionAi& turn, const Window& w) const {
  if (!sr) return;
  *sr << "\n" << heading(w.maximises ? "@@@MAX" : "@@@MIN");
  // The mover is still the active player here. result is handed the mover instead, as the turn may
  // have passed on by then.
  describe(game, {game.activeplayer, turn.pawnid}, turn, w, true);
  *sr << PrintBoard(game) << kRule << "\n\n";
}

void TurnTrace::result(const KelvarionGame2& game, PawnName mover, const ActionAi& turn, const Window& w,
                       const ActionAi* best, bool root) const {
  if (!sr) return;
  *sr << heading("@@@RESULT");
  describe(game, mover, turn, w, false);
  *sr << kRule << "\n@@@@@@# WHIRPOOLS=";
  for (const auto& whirlpools : game.WhirpoolTokenPosition) *sr << whirlpools.size() << " ";
  *sr << "\n";
  // Null as long as the root has kept no turn.
  if (best) {
    const Square move = offset(best->move.step), build = offset(best->build.block);
    *sr << heading("@@@SELECTED MOVE") << "@@@Pawn = " << best->pawnid << "\n@@@Move x = " << move.x
        << "\n@@@Move z = " << move.z << "\n@@@Build x = " << build.x << "\n@@@Build z = " << build.z << "\n";
  }
  *sr << kRule << "\n";
  if (root) *sr << "||||||||||||Score at level " << w.depthleft << "=" << w.best << "\n";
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
