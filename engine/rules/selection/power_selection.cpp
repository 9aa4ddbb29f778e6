/*
 * Compiles filter texts into predicates over a power's words, runs them over the power table, and
 * draws line-ups that no rule objects to. Parser builds each predicate out of smaller ones; the
 * named sets it knows are such predicates too, and one row of the ban list comes from a filter.
 * Both tables are made at first use, the sets before the bans. The draws take their candidates
 * from powerList, pick with a seeded generator and ask validateCombination, trying again until it
 * returns an empty text or MAX_RETRIES is reached.
 */
#include "engine/rules/selection/power_selection.h"

#include <algorithm>
#include <iostream>
#include <map>
#include <optional>

#include "engine/foundation/random.h"
#include "engine/rules/kelvarion_game.h"
#include "engine/rules/selection/power_names.h"
#include "engine/rules/selection/power_stats.h"

namespace kelvarion::KelvarionPowerSelection {

namespace {

using Terms = std::map<std::string_view, Node>;

// A power that has one of the words.
Node anyOf(Words words) {
  // The node keeps views and not the text, so the words must outlive it; the string literals
  // passed below do.
  return [words = std::move(words)](const Words& its) {
    return std::find_first_of(its.begin(), its.end(), words.begin(), words.end()) != its.end();
  };
}

// Recursive descent with a method for each level: "|" binds loosest, then terms side by side, then
// "-" and brackets. "A B | -C D" therefore passes with both A and B, or with D but without C. Each
// method starts with i_ on a character that isn't a space, or at the end, and leaves it so. The
// text and the terms are only borrowed while parsing: finished nodes hold copies.
class Parser {
 public:
  Parser(std::string_view text, const Terms& terms) : text_(text), terms_(terms) {}

  Node parse() {
    skipSpaces();
    Node result = parseUnion();
    // Only a ")" that was never opened can be left here: parseUnion consumes each "|", and
    // parseWord throws by itself for characters it doesn't know.
    if (next() != 0) fail();
    return result;
  }

 private:
  static constexpr int MAX_NESTING = 500;  // a filter from outside mustn't use up the stack

  Node parseUnion() {
    std::vector<Node> nodes{parseIntersection()};
    while (next() == '|') {
      advance();
      nodes.push_back(parseIntersection());
    }
    // A single alternative is handed up as it is, which spares a wrapper call for each power
    // tested.
    if (nodes.size() == 1) return nodes.front();
    return [nodes](const Words& words) {
      return std::any_of(nodes.begin(), nodes.end(), [&](const Node& node) { return node(words); });
    };
  }

  Node parseIntersection() {
    std::vector<Node> nodes;
    while (std::optional<Node> term = parseTerm()) nodes.push_back(*std::move(term));
    if (nodes.size() == 1) return nodes.front();
    // With no terms at all, all_of is true. So an empty filter, "()" and the empty side of "A |"
    // let every power through.
    return [nodes](const Words& words) {
      return std::all_of(nodes.begin(), nodes.end(), [&](const Node& node) { return node(words); });
    };
  }

  std::optional<Node> parseTerm() {
    // These end a run of terms. They aren't consumed here, because parse, parseUnion or the
    // bracket branch below still has to see them.
    if (next() == 0 || next() == ')' || next() == '|') return std::nullopt;
    if (next() != '(' && next() != '-') return parseWord();

    // Brackets and minus signs count alike, since both recurse: "-(-A)" is three deep. The count
    // goes down again on the way out, so terms side by side don't add up.
    if (++nesting_ > MAX_NESTING) throw ParseException("Nested too deeply");
    std::optional<Node> result;
    if (next() == '(') {
      advance();
      result = parseUnion();
      if (next() != ')') throw ParseException("Unmatched parens");
      advance();
    } else {
      // The minus takes just the one term after it: "-A B" means without A but with B, and "--A"
      // is A again.
      advance();
      if (std::optional<Node> term = parseTerm()) {
        result = [excluded = *std::move(term)](const Words& words) { return !excluded(words); };
      } else {
        result = [](const Words&) { return true; };  // nothing is excluded
      }
    }
    --nesting_;
    return result;
  }

  Node parseWord() {
    const size_t start = i_;
    while (isWordCharacter(next())) ++i_;
    // No progress means a character that starts no term, such as "&"; without this check
    // parseIntersection would call again at the same place for ever.
    if (i_ == start) fail();
    // A copy, since the node may be called long after the filter text is gone.
    const std::string word(text_.substr(start, i_ - start));
    skipSpaces();
    // A set's name yields a copy of its whole node. Any other word is taken as it is, known or
    // not: a misspelt one matches no power, and with a minus before it excludes none.
    if (const auto term = terms_.find(word); term != terms_.end()) return term->second;
    return [word](const Words& words) { return std::find(words.begin(), words.end(), word) != words.end(); };
  }

  static bool isWordCharacter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
  }

  // Zero stands for the end of the text. It is neither a space nor a word character, so the loops
  // over next() stop there without a bounds check of their own.
  char next() const { return i_ < text_.size() ? text_[i_] : '\0'; }
  void advance() {
    ++i_;
    skipSpaces();
  }
  // The range from tab to carriage return also covers line feed, vertical tab and form feed.
  void skipSpaces() {
    while (next() == ' ' || (next() >= '\t' && next() <= '\r')) ++i_;
  }
  [[noreturn]] void fail() const { throw ParseException("Invalid character at " + std::string(text_.substr(i_))); }

  std::string_view text_;
  const Terms& terms_;
  size_t i_ = 0;
  int nesting_ = 0;
};

const Terms& builtinTerms() {
  // Parser is used directly because parse() would ask for this same static while it is still being
  // built.
  static const Terms all = [] {
    Terms terms;
    terms["PLAYABLE"] = Parser("-Buggy -Unimplemented", terms).parse();
    terms["UNLOCKED"] = Parser("-Experimental -Wrong", terms).parse();
    // Must follow the two sets it names: a Parser knows just the terms entered so far, and would
    // otherwise look for powers with the literal word "PLAYABLE".
    terms["SHOWABLE"] = Parser("PLAYABLE UNLOCKED", terms).parse();
    terms["PROMO"] = anyOf({"Castor_pollux", "Eris", "Maenads", "Proteus", "Scylla", "Tyche", "Asteria", "Hippolyta",
                            "Hydra", "Iris", "Nyx", "Pegasus"});
    terms["BASE_SET"] =
        anyOf({"Aphrodite",  "Apollo",   "Ares",       "Artemis", "Athena",   "Atlas",    "Bia",        "Chaos",
               "Charon",     "Chronus",  "Circe",      "Demeter", "Dionysus", "Eros",     "Hephaestus", "Hera",
               "Hermes",     "Hestia",   "Hypnus",     "Limus",   "Medusa",   "Minotaur", "Morpheus",   "Pan",
               "Persephone", "Poseidon", "Prometheus", "Selene",  "Triton",   "Zeus"});
    terms["VELTHARN"] =
        anyOf({"Achilles",     "Adonis",      "Aeolus",  "Atalanta", "Bellerophon", "Charybdis",  "Clio",
               "Europa_talus", "Gaea",        "Graeae",  "Hades",    "Harpies",     "Hecate",     "Heracles",
               "Jason",        "Medea",       "Moerae",  "Nemesis",  "Odysseus",    "Polyphemus", "Siren",
               "Tartarus",     "Terpsichore", "Theseus", "Urania"});
    return terms;
  }();
  return all;
}

std::vector<Powers> select(const Node& filter) {
  std::vector<Powers> powers;
  for (const KelvarionPowers* row : allPowers()) {
    if (filter(row->descriptors())) powers.push_back(row->enumValue);
  }
  return powers;
}

// Powers that shouldn't meet.
struct Ban {
  Powers primary;
  std::vector<Powers> bans;
  std::string_view reason;

  // True if one player holds primary and a different one holds a banned power, in whatever order
  // they sit. The holder is left out by position and not by value, so {CHRONUS, {CHRONUS}} needs
  // two of them: one Chronus beside Zeus passes, two don't. Looking at the first holder is enough,
  // as a second one counts among the others.
  bool isBanned(std::span<const Powers> powers) const {
    const auto holder = std::find(powers.begin(), powers.end(), primary);
    if (holder == powers.end()) return false;
    for (auto other = powers.begin(); other != powers.end(); ++other) {
      if (other != holder && std::find(bans.begin(), bans.end(), *other) != bans.end()) return true;
    }
    return false;
  }
};

const std::vector<Ban>& banList() {
  using enum Powers;
  constexpr std::string_view labyrinth = "Only one master of the Labyrinth.  (Incompatible.)";
  constexpr std::string_view aeolus = "Only use one Aeolus at a time.";
  constexpr std::string_view shield = "Only one shield.  (Incompatible.)";
  // A pair needs to stand here in one direction only, as isBanned ignores seating: the three
  // shield rows cover all six pairings of MOERAE, HECATE and TARTARUS, each once. Rows that repeat
  // a pair the other way round must share their reason text, or validateCombination reports both.
  static const std::vector<Ban> bans{
      {NEMESIS, {CLIO}, "Clio is invulnerable to Nemesis when on her spaces."},
      {NEMESIS, {APHRODITE}, "Aphrodite prevents Nemesis from using her power."},
      {POSEIDON, {MEDUSA}, "Poseidon's power makes him vulnerable to Medusa."},
      {TERPSICHORE, {HYPNUS, LIMUS}, "Terpsichore loses without freedom of movement."},
      {CHRONUS, {CHRONUS}, "Both players would win at the same time."},
      {GAEA, {GAEA}, "Both players get to add workers at the same time (starting with active player)."},
      {GAEA, {ATLAS, SELENE}, "Low domes don't work well with Gaea's power."},
      {MNEMOSYNE, {PERSEPHONE}, "Bug in Mnemosyne vs Persephone."},
      {PANDORA, {PERSEPHONE}, "Bug in Pandora vs Persephone."},
      {PYGMALION_GALATEA, {PERSEPHONE}, "Bug in Pygmalion vs Persephone."},
      {DAEDALUS, {DAEDALUS, ARIADNE}, labyrinth},
      {ARIADNE, {DAEDALUS, ARIADNE}, labyrinth},
      {BIA, {BIA}, "Both players can't go first."},
      {AEOLUS_OLD, {AEOLUS_OLD, AEOLUS, AEOLUS_TURN}, aeolus},
      {AEOLUS_TURN, {AEOLUS_OLD, AEOLUS, AEOLUS_TURN}, aeolus},
      {AEOLUS, {AEOLUS_OLD, AEOLUS, AEOLUS_TURN}, aeolus},
      {TRITON, {HARPIES}, "Officially banned as confusing, but playable on a computer."},
      {HARPIES, {MAENADS}, "Deeply unfair matchup.  (Incompatible.)"},
      {CHARYBDIS, {PERSEUS, ARIADNE}, "Bug with powers that tunnel?"},
      {HADES, {ASTERIA}, "Power needs to move down.  (Incompatible.)"},
      {CHAOS, {CHAOS}, "Only one deck of powers.  (Incompatible.)"},
      {CIRCE, select(parse("ExtraWorkers")), "Circe's opponent can't have extra workers.  (Incompatible.)"},
      {CIRCE, {CLIO}, "Circe shouldn't play against workers that become invisible.  (Incompatible.)"},
      {CIRCE, {MOERAE, HECATE, TARTARUS}, "Circe looking behind the shield would be no fun."},
      {CIRCE, {CIRCE}, "Circe is pointless against herself.  (Incompatible.)"},
      {MOERAE, {MOERAE, HECATE, TARTARUS}, shield},
      {HECATE, {HECATE, TARTARUS}, shield},
      {TARTARUS, {TARTARUS}, shield},
  };
  return bans;
}

std::string joined(std::span<const std::string> names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
  return text;
}

}  // namespace

Node parse(std::string_view filter) { return Parser(filter, builtinTerms()).parse(); }

std::vector<std::string> powerList(std::string_view filter) {
  std::vector<std::string> names;
  // parse throws before the first name is added, so a malformed filter leaves the list empty.
  try {
    for (Powers selected : select(parse(filter))) names.emplace_back(power(selected).displayName);
  } catch (const ParseException& e) {
    std::cerr << "Power filter: " << e.what() << '\n';
  }
  // Random draws pick by position in this list, so the sorting keeps a seed's result independent
  // of the order of the power table.
  std::sort(names.begin(), names.end());
  return names;
}

std::string validateCombination(std::span<const std::string> names) {
  std::vector<Powers> powers;
  // An unknown name throws here, before any rule is looked at.
  for (const std::string& name : names) powers.push_back(GetEnumByName(name));
  return validateCombination(powers);
}

std::string validateCombination(std::span<const Powers> powers) {
  std::string text;
  const auto isHero = [](Powers p) { return (power(p).flags & F_HERO) != 0; };
  // Exactly three: with two or four players heroes draw no objection here.
  if (powers.size() == 3 && std::any_of(powers.begin(), powers.end(), isHero)) {
    text += "* It is too easy to force hero powers to be used in 3p games.\n";
  }
  const auto isBuggy = [](Powers p) { return (power(p).flags & F_BAN_BUGGY) != 0; };
  // Names the first such power only, even if several players hold one.
  if (const auto buggy = std::find_if(powers.begin(), powers.end(), isBuggy); buggy != powers.end()) {
    text += "* Bug in implementation of " + std::string(power(*buggy).displayName) + ".\n";
  }
  std::vector<std::string_view> reasons;
  for (const Ban& ban : banList()) {
    // Compares reasons by their text: DAEDALUS against ARIADNE meets two rows, yet gives one line.
    if (!ban.isBanned(powers) || std::find(reasons.begin(), reasons.end(), ban.reason) != reasons.end()) continue;
    reasons.push_back(ban.reason);
    text += "* " + std::string(ban.reason) + "\n";
  }
  return text;
}

std::vector<std::string> randomPowers(int numPlayers, std::span<const std::string> possiblePowers, int64_t seed) {
  // Only the low 32 bits of the seed count, so seeds that differ by a multiple of 2^32 draw the
  // same names.
  orvu::Random random(static_cast<uint32_t>(seed));
  std::vector<std::string> names(numPlayers);
  for (int i = 0; i < MAX_RETRIES && !possiblePowers.empty(); ++i) {
    // Each name is drawn on its own, so a power may come up twice; that stands unless a ban row
    // pairs it with itself. The generator runs on between tries, which makes the next try a
    // different draw.
    for (std::string& name : names) name = possiblePowers[random.next(static_cast<int>(possiblePowers.size()))];
    const std::string reasons = validateCombination(names);
    // Any reason at all rejects the draw, also those without "Bug" or "Incompatible".
    if (reasons.empty()) return names;
    std::cout << joined(names) << " combination rejected: " << reasons << '\n';
  }
  return std::vector<std::string>(numPlayers, "Man");
}

std::vector<std::string> randomPowers(int numPlayers, std::string_view filter, int64_t seed) {
  std::string expression(filter);
  // The brackets keep an "|" inside the filter: "A | B" becomes "3P (A | B)", whereas "3P A | B"
  // would let B in without the word 3P.
  if (numPlayers >= 3) expression = std::to_string(numPlayers) + "P (" + expression + ")";
  return randomPowers(numPlayers, powerList(expression), seed);
}

std::vector<std::string> chooseFromStats(std::string_view filter, double minUnfair, double maxUnfair, int64_t seed) {
  // The bounds are distances from an even 0.5: 0.1 and 0.2 ask for a favourite whose share lies
  // between 0.6 and 0.7.
  const auto min = static_cast<float>(minUnfair + 0.5), max = static_cast<float>(maxUnfair + 0.5);
  struct Match {
    int row, column;
    bool rowFavoured;
  };
  std::vector<Match> matches;
  const auto addMatch = [&](int row, int column) {
    const float share = KelvarionPowerStats::statMatrix(row, column);
    const bool rowFavoured = share >= 0.5f;
    // Turns the share to the favourite's side: 0.35 for the row means that the column is favoured
    // with 0.65.
    const float favoured = rowFavoured ? share : 1 - share;
    const bool fits = min <= favoured && favoured <= max;  // never without games: NaN is in no range
    if (fits) matches.push_back({row, column, rowFavoured});
    return fits;
  };

  std::vector<int> indices;
  for (const std::string& name : powerList(filter)) {
    // Powers without a row in the statistics drop out here, so each index kept is one that powerAt
    // can resolve.
    if (const int index = KelvarionPowerStats::indexOf(GetEnumByName(name)); index >= 0) indices.push_back(index);
  }
  for (size_t i = 0; i < indices.size(); ++i) {
    for (size_t j = i + 1; j < indices.size(); ++j) {
      // The two orders are separate entries of the table and may differ, so both are tested;
      // neither call may be skipped, since each also records its match.
      const bool first = addMatch(indices[i], indices[j]), second = addMatch(indices[j], indices[i]);
      // Exactly one order fitted, so back() is its entry. Doubling it gives this pair two entries,
      // as many as a pair that fits both ways.
      if (first != second) matches.push_back(Match(matches.back()));  // every pair is as likely as any other
    }
  }

  orvu::Random random(static_cast<uint32_t>(seed));
  for (int i = 0; i < MAX_RETRIES && !matches.empty(); ++i) {
    const Match match = matches[random.next(static_cast<int>(matches.size()))];
    const std::string_view row = KelvarionPowerStats::indexNames[match.row];
    const std::string_view column = KelvarionPowerStats::indexNames[match.column];
    // The optionals can be dereferenced unchecked: indexOf only gives out indices for which
    // powerAt found a power.
    const Powers pair[] = {*KelvarionPowerStats::powerAt(match.row), *KelvarionPowerStats::powerAt(match.column)};
    const std::string reasons = validateCombination(pair);
    // The pair keeps the order of the table entry, row first, because the share was looked up for
    // that order.
    if (reasons.empty()) return {std::string(row), std::string(column), std::string(match.rowFavoured ? row : column)};
    if (KelvarionGame::log) std::clog << row << ", " << column << " combination rejected:\n" << reasons;
  }
  return {};
}

}  // namespace kelvarion::KelvarionPowerSelection
