#include "app/godselect/god_picks.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/api/java_api_impl.h"
#include "engine/rules/selection/power_stats.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/letters.h"
#include "runtime/app.h"
#include "runtime/words.h"

namespace {

using setting::PickMode;

constexpr int kDraft = 12;
constexpr std::string_view kNobody = "Mortal", kAnybody = "Random";

bool isGod(const CharacterSelectData& g) { return g.name != kNobody && g.name != kAnybody; }

bool forbids(const CharacterSelectData& one, const CharacterSelectData& other) {
  return std::ranges::find(one.banNames, other.name) != one.banNames.end();
}

}  // namespace

PickRules PickRules::now() {
  return {.mode = setting::pickMode(),
          .guided = setting::tutorialMode(),
          .privateRoom = setting::privateRoom(),
          .sets = {setting::baseGods(), setting::veltharnGods(), setting::promoGods(), setting::heroes()},
          .won = [](const CharacterSelectData& g) { return setting::godWon(g.name)(); }};
}

template <class Suits>
std::vector<int> GodPicks::all(Suits suits) const {
  std::vector<int> found;
  for (int i = 0; i < size(); ++i)
    if (suits(i)) found.push_back(i);
  return found;
}

int GodPicks::randomOf(const std::vector<int>& candidates) const {
  if (candidates.empty()) return std::max(gods_.getID(kNobody), 0);
  return candidates[std::size_t(runtime::App::current().chance(int(candidates.size())))];
}

// --- One god

bool GodPicks::passesSets(const CharacterSelectData& g) const {
  const SetFilter& sets = rules_.sets;
  return (g.ishero && sets.heroes) || (g.BoardGamePack == "Base" && sets.base) ||
         (g.BoardGamePack == "Promo" && sets.promo) ||
         (g.BoardGamePack == "Veltharn" && sets.veltharn && (sets.heroes || !g.ishero));
}

bool GodPicks::isToBeWon(const CharacterSelectData& g) const {
  return g.Pack == "Odyssey" && !(rules_.won && rules_.won(g));
}

bool GodPicks::IsPackLocked(int i) const {
  return (rules_.mode == PickMode::Odyssey || rules_.mode == PickMode::Standard) && isToBeWon(god(i));
}

bool GodPicks::AllPackLocked() const {
  int won = 0;
  for (const CharacterSelectData& g : gods_.data) {
    if (g.Pack == "Odyssey")
      won += isToBeWon(g) ? 0 : 1;
    else if (g.Pack != "Base" && !g.Pack.empty())
      return false;
  }
  return won <= 3;
}

bool GodPicks::offersRandom() const {
  if (rules_.guided || rules_.mode == PickMode::Odyssey) return false;
  return rules_.isLocalGame() || (rules_.isLobby() && rules_.privateRoom);
}

bool GodPicks::isOffered(int i) const {
  const CharacterSelectData& g = god(i);
  if (g.name == kAnybody) return false;
  if (rules_.guided) return g.name == kNobody;
  switch (rules_.mode) {
    case PickMode::Tutorial:
    case PickMode::ChooseGodChoose2:
      return true;
    case PickMode::ChooseGodChoose:
      return passesSets(g) && !heldBack(g);
    default:
      return g.visible;
  }
}

bool GodPicks::mayMeet(int first, int second) const {
  if (rules_.isDraft() && first == second && isGod(god(first))) return false;  // there is one card of each
  return !forbids(god(first), god(second)) && !forbids(god(second), god(first));
}

// --- The list

void GodPicks::SortForGrid() {
  struct Row {
    int group;  // nobody's power first, what is still to be won last
    std::string letters;
    CharacterSelectData entry;
  };
  std::vector<Row> rows;
  for (int i = 0; i < size(); ++i)
    rows.push_back({god(i).name == kNobody ? 0 : IsPackLocked(i) ? 2 : 1, PlainLetters(god(i).shownName()), god(i)});
  std::ranges::stable_sort(
      rows, [](const Row& a, const Row& b) { return a.group != b.group ? a.group < b.group : a.letters < b.letters; });
  for (std::size_t i = 0; i < rows.size(); ++i) gods_.data[i] = std::move(rows[i].entry);
}

void GodPicks::ChooseVisible(bool drawAnew) {
  const auto shown = std::ranges::count_if(gods_.data, &CharacterSelectData::visible);
  if (rules_.isDraft() && shown == kDraft && !drawAnew) return;  // back on the same screen, the same twelve
  for (CharacterSelectData& g : gods_.data) g.visible = g.isavailable;
  if (rules_.isLobby()) SelectOnlineGods();
  if (rules_.mode == PickMode::ChooseGodDraft) SelectDraftGods();
}

// --- Chance

// At the table every god can be played, those that no device knows, too.
bool GodPicks::isDealt(int i) const {
  const CharacterSelectData& g = god(i);
  if (rules_.mode == PickMode::ChooseGodRandom) return isGod(g) && !heldBack(g) && passesSets(g);
  return isGod(g) && g.visible && !g.ishero;
}

std::array<int, 2> GodPicks::RandomPair() {
  const int second = randomOf(all([&](int i) { return isDealt(i); }));
  return {RandomOpponent(second), second};
}

int GodPicks::RandomOpponent(int other) const {
  return randomOf(all([&](int i) { return isDealt(i) && i != other && mayMeet(i, other); }));
}

std::array<int, 2> GodPicks::BalancedPair() {
  if (rules_.sets.empty()) return {gods_.getID(kNobody), gods_.getID(kNobody)};
  std::string filter;
  for (const auto& [checked, words] : {std::pair{rules_.sets.base, "BASE_SET|"},
                                       {rules_.sets.promo, "PROMO|"},
                                       {rules_.sets.veltharn, "(VELTHARN -Hero)|"},
                                       {rules_.sets.heroes, "(VELTHARN Hero)|"}})
    if (checked) filter += words;
  filter.back() = ')';
  const std::int64_t seed = runtime::App::current().chance(std::numeric_limits<int>::max());
  const auto pair = api::JavaApiImpl::getBalancedPowerCombination("(" + filter, 0, 0.15, seed);
  if (pair.size() < 2) return {-1, -1};
  const auto place = [&](const std::string& name) {
    const auto found = findGod(&GodNames::statistics, name);
    return found ? gods_.getID(namesOf(*found).list) : -1;
  };
  return {place(pair[0]), place(pair[1])};
}

std::vector<int> GodPicks::GetRandomGods(int other) const {
  return all([&](int i) {
    const CharacterSelectData& g = god(i);
    return isGod(g) && g.isavailable && (g.visible || rules_.isLobby()) && !IsPackLocked(i) && passesSets(g) &&
           mayMeet(i, other);
  });
}

void GodPicks::SelectOnlineGods() {
  for (CharacterSelectData& g : gods_.data) g.visible = false;
  const auto draw = [&](int count, std::string_view category, bool openOnly) {
    for (int i = 0; i < count; ++i) MakeVisibleGodByPack(category, openOnly);
  };
  draw(2, "Base", false);
  if (rules_.privateRoom)
    gods_.data.at(std::size_t(gods_.getID(kNobody))).visible = true;
  else
    draw(1, "NotBase", true);
  draw(4, "NotBase", true);
  draw(5, "ALL", true);
}

bool GodPicks::isIn(std::string_view category, const CharacterSelectData& g) const {
  if (!g.isavailable) return false;
  if (category == "ALL") return g.name != kNobody;
  if (category == "NotBase") return !g.Pack.empty() && g.Pack != "Base";
  return g.Pack == category;
}

int GodPicks::GetGodIdByPack(std::string_view PackName, int id) const {
  const auto members = all([&](int i) { return isIn(PackName, god(i)); });
  return id >= 0 && id < int(members.size()) ? members[std::size_t(id)] : -1;
}

void GodPicks::MakeVisibleGodByPack(std::string_view PackName, bool openOnly) {
  const bool wonOnly = openOnly && PackName != "ALL" && !AllPackLocked();
  const auto suitable = all([&](int i) {
    const CharacterSelectData& g = god(i);
    return isIn(PackName, g) && isGod(g) && !g.visible && !(wonOnly && isToBeWon(g));
  });
  if (!suitable.empty()) gods_.data[std::size_t(randomOf(suitable))].visible = true;
}

void GodPicks::SelectDraftGods() {
  for (CharacterSelectData& g : gods_.data) g.visible = false;
  auto left = all([&](int i) { return isGod(god(i)) && !heldBack(god(i)) && passesSets(god(i)); });
  const SetFilter& sets = rules_.sets;
  const bool heroesOnly = sets.heroes && !sets.base && !sets.promo && !sets.veltharn;
  for (std::size_t drawn = 0; !left.empty() && (heroesOnly || drawn < kDraft); ++drawn) {
    const int i = randomOf(left);
    gods_.data[std::size_t(i)].visible = true;
    std::erase(left, i);
  }
}

// --- What is told about them

std::string FavouriteLine(const CharacterSelectData& first, const CharacterSelectData& second) {
  namespace Stats = kelvarion::KelvarionPowerStats;
  const auto place = [](const CharacterSelectData& g) {
    const auto found = findGod(&GodNames::list, g.name);
    const auto row = found ? std::ranges::find(Stats::indexNames, namesOf(*found).statistics) : Stats::indexNames.end();
    return row == Stats::indexNames.end() ? -1 : int(row - Stats::indexNames.begin());
  };
  const int row = place(first), column = place(second);
  const float share = row < 0 || column < 0 ? NAN : Stats::statMatrix(row, column);
  if (std::isnan(share)) return {};

  const float favourite = std::max(share, 1 - share);
  if (favourite <= 0.65f) return runtime::say("EVEN MATCH");
  const CharacterSelectData& god = share > 0.5f ? first : second;
  const std::string name = runtime::upper(god.inSentence());
  using runtime::Words;
  const bool clearly = favourite > 0.8f;
  const Words words = god.isSeveral() ? clearly ? Words("{} ARE MUCH STRONGER") : Words("{} ARE FAVOURED")
                      : clearly ? Words("{} IS MUCH STRONGER")
                                      : Words("{} IS FAVOURED");
  return runtime::say(words, {name});
}
