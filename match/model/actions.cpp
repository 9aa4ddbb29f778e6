#include "match/model/actions.h"

#include <algorithm>

#include "engine/api/java_api_impl.h"

namespace {

// Reads a text from left to right.
class Reader {
 public:
  explicit Reader(std::string_view text) : rest_(text) {}
  bool take(std::string_view expected) {
    if (!rest_.starts_with(expected)) return false;
    rest_.remove_prefix(expected.size());
    return true;
  }
  bool cell(Square& into) {
    const Square s = squareOf(rest_);
    if (!s.set()) return false;
    into = s;
    rest_.remove_prefix(2);
    return true;
  }
  bool atEnd() const { return rest_.empty(); }

  // "->d4=>e5->e4": as many as there are.
  std::vector<Hop> hops() {
    std::vector<Hop> all;
    for (Hop hop;; all.push_back(hop)) {
      const Reader before = *this;
      hop.forced = take("=>");
      if ((!hop.forced && !take("->")) || !cell(hop.to)) {
        *this = before;
        return all;
      }
    }
  }

 private:
  std::string_view rest_;
};

struct Fixed {
  std::string_view text;
  ActionKind kind;
};
constexpr Fixed kFixed[] = {{"Pass", ActionKind::Pass},
                            {"Resign", ActionKind::Resign},
                            {"Lull", ActionKind::Lull},
                            {"Heroic Build", ActionKind::HeroicBuild},
                            {"Special Turn", ActionKind::SpecialTurn}};

struct Prefixed {
  std::string_view prefix;
  ActionKind kind;
};
constexpr Prefixed kPrefixed[] = {{"Tilex2-", ActionKind::DoubleBlock}, {"Tile-", ActionKind::Block},
                                  {"Dome-", ActionKind::Dome},          {"Kill-", ActionKind::Kill},
                                  {"Token-", ActionKind::Token},        {"Off-", ActionKind::Talus},
                                  {"Select ", ActionKind::Select},      {"-", ActionKind::Remove}};

// "(a1,b2)<->(d4,e5)"
bool readSwap(Reader in, Action& a) {
  if (!in.take("(") || !in.cell(a.from) || !in.take(",") || !in.cell(a.otherFrom)) return false;
  if (!in.take(")<->(") || !in.cell(a.to) || !in.take(",") || !in.cell(a.otherTo)) return false;
  return in.take(")") && in.atEnd();
}

// Everything that begins with a worker's square.
ActionKind readMove(Reader in, Action& a) {
  if (!in.cell(a.from)) return ActionKind::None;
  if (in.atEnd()) {
    a.to = a.end = std::exchange(a.from, kNoSquare);
    return ActionKind::Place;
  }
  a.hops = in.hops();
  ActionKind kind = ActionKind::Step;
  if (a.hops.empty()) {
    if (!in.take("-") || !in.cell(a.to)) return ActionKind::None;
    a.hops = {{a.to, false}};
    kind = ActionKind::Exchange;
  }
  a.to = a.hops.front().to;
  a.end = a.hops.back().to;
  if (a.hops.size() == 1 && a.hops[0].forced) return in.atEnd() ? ActionKind::Force : ActionKind::None;

  const bool goesOn = std::any_of(a.hops.begin() + 1, a.hops.end(), [](Hop h) { return !h.forced; });
  if (goesOn) kind = ActionKind::Path;
  if (in.take("&")) {
    const bool pushed = in.cell(a.otherFrom) && in.take("=>") && in.cell(a.otherTo);
    if (!pushed) return ActionKind::None;
    kind = ActionKind::Push;
  }
  // The mover is carried on from where it stepped.
  while (in.take(",")) {
    Square from;
    if (!in.cell(from)) return ActionKind::None;
    const std::vector<Hop> carried = in.hops();
    if (carried.empty()) return ActionKind::None;
    a.hops.insert(a.hops.end(), carried.begin(), carried.end());
    a.end = carried.back().to;
  }
  return in.atEnd() ? kind : ActionKind::None;
}

ActionKind readPrefixed(Reader in, Action& a) {
  for (const Prefixed& p : kPrefixed) {
    if (!in.take(p.prefix)) continue;
    if (!in.cell(a.to)) return ActionKind::None;
    a.end = a.to;
    if (in.take(" using ") && !in.cell(a.builder)) return ActionKind::None;
    return in.atEnd() ? p.kind : ActionKind::None;
  }
  return ActionKind::None;
}

}  // namespace

Square Action::doer() const {
  if (!is(ActionKind::Force)) return builder.set() ? builder : from;
  const Square sum = from + to;
  return sum.x % 2 == 0 && sum.z % 2 == 0 ? Square{sum.x / 2, sum.z / 2} : kNoSquare;
}

Action parseAction(std::string_view text) {
  Action a;
  a.text = text;
  for (const Fixed& f : kFixed)
    if (f.text == text) return a.kind = f.kind, a;
  a.direction = OrientWindInverse(text);
  if (a.direction != Square{0, 0}) return a.kind = ActionKind::Wind, a;
  a.direction = kNoSquare;
  if (readSwap(Reader(text), a)) return a.kind = ActionKind::Swap, a;
  a.kind = readPrefixed(Reader(text), a);
  if (a.kind == ActionKind::None) a.kind = readMove(Reader(text), a);
  return a;
}

std::vector<Hop> parseHops(std::string_view text) { return Reader(text).hops(); }

std::string writeHops(const std::vector<Hop>& hops) {
  std::string text;
  for (const Hop& hop : hops) text += (hop.forced ? "=>" : "->") + cellOf(hop.to);
  return text;
}

std::string_view beforeLastStep(std::string_view path) { return path.substr(0, path.rfind("->")); }

// --- The list

LegalActions::LegalActions(const ::api::JavaApiImpl& engine) {
  const ::api::StateForApi state = engine.getState();
  mover = state.playerToMove - 1;
  winner = state.winner > 0 ? state.winner - 1 : -1;
  drawn = state.winner < 0;
  histCount = int(engine.history.size());
  // A match that has become too long ends with the turn: until then its player is asked as ever.
  description = drawn ? engine.currentState->prompt() : state.stateDescription;
  for (const ::api::MoveDescriptor& m : engine.getAvailableMoves()) actions_.push_back(parseAction(m.move));
}

const Action* LegalActions::find(std::string_view text) const {
  return first([&](const Action& a) { return a.text == text; });
}

bool LegalActions::any(ActionKind kind) const {
  return first([&](const Action& a) { return a.kind == kind; });
}

bool LegalActions::has(ActionKind kind, Square to) const {
  return first([&](const Action& a) { return a.kind == kind && a.to == to; });
}
