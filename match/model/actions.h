// LegalActions: what the engine allows now, read once and taken apart once.
//
// The engine lists its actions as texts ("c3->d4", "Tile-b2 using c3"). Here each of them becomes an Action with its
// kind and squares; checks, indicators, buttons and computer turns ask these, never the texts. `gm.legal()` gives the
// list of the current position and reads the engine again only after an action or an undo.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "match/model/square.h"

namespace api {
class JavaApiImpl;
}

enum class ActionKind {
  None,         // not an action of the engine
  Place,        // c3                 a new worker
  Step,         // c3->d4             one step; carried on by a whirlpool or the Harpies: c3->d4,d4=>b2 or c3->d4=>b2
  Path,         // a1->b2->c3         several steps, perhaps with forced ones between them: a1->b2=>d4->c3
  Push,         // c3->d4&d4=>e4      a step that moves a second worker: Minotaur, Scylla, Proteus
  Force,        // c3=>d4             another worker is moved: lure, ferry, corner
  Exchange,     // c3-d4              Apollo changes places, perhaps ,d4=>e5; Europa moves her Talus token from c3 to d4
  Swap,         // (a1,b2)<->(d4,e5)  Nemesis: a1 with d4, b2 with e5
  Block,        // Tile-c3            also "Tile-c3 using b2"
  Dome,         // Dome-c3            also "Dome-c3 using b2"
  DoubleBlock,  // Tilex2-c3          Hephaestus
  Remove,       // -c3                the top block goes
  Kill,         // Kill-c3
  Token,        // Token-c3           a whirlpool
  Talus,        // Off-c3             the Talus token comes onto the board
  Select,       // Select c3          Adonis, Dionysus
  Wind,         // NE                 Aeolus, the Siren
  Lull,
  HeroicBuild,  // "Heroic Build"     Heracles starts his domes
  SpecialTurn,
  Pass,
  Resign,
};

struct Hop {
  Square to;
  bool forced = false;  // carried there: "=>"
  friend bool operator==(Hop, Hop) = default;
};

struct Action {
  ActionKind kind = ActionKind::None;
  std::string text;  // as the engine writes it

  // `from`: where the worker stands that acts, or that is moved by force. `to`: the square it steps onto; or the one
  // that is built on, marked, emptied. `end`: where it comes to rest, after slides, whirlpools and the last step of a
  // path.
  Square from, to, end;
  std::vector<Hop> hops;      // of Step, Path, Push and Exchange, one by one
  Square builder;             // of a build that names its worker
  Square otherFrom, otherTo;  // of Push and Swap: the second worker
  Square direction;           // of Wind, as OrientWindInverse gives it

  bool builds() const { return kind == ActionKind::Block || kind == ActionKind::Dome; }
  bool moves() const { return kind == ActionKind::Step || kind == ActionKind::Path || kind == ActionKind::Push; }
  bool is(ActionKind k) const { return kind == k; }
  // Who steps, builds, or carries another one over his own head: his square, if the text tells.
  Square doer() const;
};

Action parseAction(std::string_view text);

// The rest of a half-entered path ("->d4", "->d4=>e5"), as the engine continues it, and back.
std::vector<Hop> parseHops(std::string_view text);
std::string writeHops(const std::vector<Hop>&);
// A half-entered path without its last step and what followed from that: "a1->b2" of "a1->b2->d4=>e5".
std::string_view beforeLastStep(std::string_view path);

// What the engine's description of a position may contain: what the mover is asked to do. Two blanks stand after the
// bracket of the god's name.
namespace awaits {
inline constexpr std::string_view kMove = " to move";
inline constexpr std::string_view kBuild = "to build a block or dome";
inline constexpr std::string_view kBuildOrMoveAnother = "to build or move another worker";
inline constexpr std::string_view kGaeaWorker = "(Gaea)  to add a Worker or pass";
inline constexpr std::string_view kDionysusMove = "Dionysus)  to move an opponent Worker or pass";
inline constexpr std::string_view kPrometheusBuild = "(Prometheus)  to build a block or dome";
inline constexpr std::string_view kAsteriaDome = "(Asteria)  to build a dome or pass";
inline constexpr std::string_view kHeraclesDome = "(Heracles)  to build a dome or pass";
inline constexpr std::string_view kPoseidonBuild = "(Poseidon)  to build a block or dome";
inline constexpr std::string_view kDemeterBuild = "(Demeter)  to build a block or dome";
inline constexpr std::string_view kAresRemoval = "Ares)  to remove a block or pass";
inline constexpr std::string_view kCharybdisToken = "Charybdis)  to place a token or pass";
}  // namespace awaits

class LegalActions {
 public:
  LegalActions() = default;
  explicit LegalActions(const ::api::JavaApiImpl&);

  // In the engine's order.
  std::vector<Action>::const_iterator begin() const { return actions_.begin(); }
  std::vector<Action>::const_iterator end() const { return actions_.end(); }
  std::size_t size() const { return actions_.size(); }
  bool empty() const { return actions_.empty(); }
  const Action& front() const { return actions_.front(); }

  bool contains(std::string_view text) const { return find(text) != nullptr; }
  const Action* find(std::string_view text) const;
  template <class Test>
  const Action* first(Test test) const {
    for (const Action& a : actions_)
      if (test(a)) return &a;
    return nullptr;
  }
  template <class Test>
  int count(Test test) const {
    int n = 0;
    for (const Action& a : actions_) n += test(a) ? 1 : 0;
    return n;
  }
  bool any(ActionKind) const;
  bool has(ActionKind, Square to) const;
  bool onlyPass() const { return actions_.size() == 1 && actions_[0].kind == ActionKind::Pass; }
  bool onlyResign() const { return actions_.size() == 1 && actions_[0].kind == ActionKind::Resign; }

  // The position itself.
  int mover = -1;           // player who acts in the engine, from 0; -1 before the engine is started
  int winner = -1;          // from 0; -1 while nobody has won
  bool drawn = false;       // nobody wins any more: the match has become too long
  int histCount = 0;        // actions applied so far
  std::string description;  // the engine's sentence: who is asked to do what
  bool awaiting(std::string_view phase) const { return description.find(phase) != std::string::npos; }

 private:
  std::vector<Action> actions_;
};
