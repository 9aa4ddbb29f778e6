// GodPicks: which gods a screen may offer, and which ones chance gives. It needs the god list, but no scene.
//
// Places are those in the list as it is sorted now.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"

// The sets of the board game that the players own or want.
struct SetFilter {
  bool base = true, veltharn = true, promo = true, heroes = true;
  bool empty() const { return !base && !veltharn && !promo && !heroes; }
};

// What the choice is for, and what it depends on.
struct PickRules {
  using Mode = setting::PickMode;
  Mode mode = Mode::Local;
  bool guided = false;       // the first match, in which everything is told
  bool privateRoom = false;  // of the lobby
  SetFilter sets = {};
  std::function<bool(const CharacterSelectData&)> won = {};  // a god of the campaign; unset: none is

  static PickRules now();  // as the settings say
  bool isLobby() const { return mode == Mode::MultiplayerLobby; }
  bool isCompanion() const { return mode >= Mode::ChooseGodRandom; }  // for the board game on the table
  bool isDraft() const { return isLobby() || mode == Mode::ChooseGodDraft; }
  bool isLocalGame() const { return mode <= Mode::Standard && !isLobby(); }
  bool hasBanner() const { return mode <= Mode::Standard && !guided; }  // of the god of the week
};

class GodPicks {
 public:
  GodPicks(CharacterSelectRecord& gods, PickRules rules) : gods_(gods), rules_(std::move(rules)) {}

  // --- One god
  bool passesSets(const CharacterSelectData&) const;
  bool IsPackLocked(int i) const;  // still to be won in the campaign
  bool AllPackLocked() const;      // hardly any god beyond the base pack is open
  bool isOffered(int i) const;     // has a tile; the random pick's own one is asked for by the next line
  bool offersRandom() const;
  bool mayMeet(int first, int second) const;

  // --- The list
  void SortForGrid();                 // by the names that are shown
  void ChooseVisible(bool drawAnew);  // what may be offered at all, or twelve of them

  // --- Chance
  // A pair for the start, neither forbidding the other.
  std::array<int, 2> RandomPair();
  int RandomOpponent(int other) const;
  // One that neither side is likely to win, from the engine's statistics. −1: there is none.
  std::array<int, 2> BalancedPair();
  // Whom the random tile may give, when the other player has this god.
  std::vector<int> GetRandomGods(int other) const;
  int randomOf(const std::vector<int>& candidates) const;  // Mortal when there are none

  void SelectOnlineGods();
  void SelectDraftGods();
  // One more god of a category becomes visible: "Base", "NotBase", "ALL" or a pack. `openOnly`: none that is still to
  // be won, unless nearly all are.
  void MakeVisibleGodByPack(std::string_view PackName, bool openOnly);
  int GetGodIdByPack(std::string_view PackName, int id) const;  // the id-th of the category from 0; −1 without one

 private:
  const CharacterSelectData& god(int i) const { return gods_.data[std::size_t(i)]; }
  int size() const { return int(gods_.data.size()); }
  bool heldBack(const CharacterSelectData& g) const { return g.ishero && !rules_.sets.heroes; }
  bool isToBeWon(const CharacterSelectData&) const;
  bool isDealt(int i) const;  // may be one of a pair for the start
  bool isIn(std::string_view category, const CharacterSelectData&) const;
  template <class Suits>
  std::vector<int> all(Suits suits) const;

  CharacterSelectRecord& gods_;
  PickRules rules_;
};

// How two gods compare, for the player: "EVEN MATCH", "APOLLO IS FAVOURED", "APOLLO IS MUCH STRONGER". Empty where
// nobody has counted.
std::string FavouriteLine(const CharacterSelectData& first, const CharacterSelectData& second);
