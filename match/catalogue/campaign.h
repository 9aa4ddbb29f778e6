// The campaign's map and rules: 59 islands, each a god with two or three matches against the computer.
//
// A won match completes its island; the first one opens the islands that its paths lead to. One match wins the god, if
// he is to be won at all, the last one his trophy. Progress is one stored number for each island and each match. How
// the map looks and moves: app/odyssey.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "match/catalogue/gods.h"
#include "runtime/math.h"

// Of an island: not reached yet, open, won at least one match. Of a match: closed, open, won.
enum class OdysseyLevelNodeState { LOCKED, AVAILABLE, COMPLETE };
using OdysseyMatchMenuState = OdysseyLevelNodeState;

// One match of an island. The player has the island's god and the computer `versus`; or the player chooses his god, and
// the computer plays the island's.
struct CampaignMatch {
  God versus = God::Random;  // Random: the player chooses
  int level = 1;             // of the computer, 1 to 5
  bool playerChooses() const { return versus == God::Random; }
};

struct CampaignNode {
  God god;
  bool wonHere;  // he can be chosen elsewhere only after the campaign has unlocked him
  int section;   // of the map, 1 to 8 from the shore to the underworld
  runtime::Vec2 place;
  std::vector<God> opens;
  std::vector<CampaignMatch> matches;

  int godUnlockMatch() const { return matches.size() == 2 ? 0 : 1; }
  int trophyMatch() const { return int(matches.size()) - 1; }
  bool winsGodIn(int match) const { return wonHere && match == godUnlockMatch(); }
};

namespace campaign {

std::span<const CampaignNode> nodes();  // in the order of the saved game
const CampaignNode* nodeOf(God);        // null: he has no island

// "OdysseyLevel_01_Minotaur": the name of its object on the map, and the start of its stored entries.
std::string nameOf(const CampaignNode&);
std::string nodeKey(const CampaignNode&);
std::string matchKey(const CampaignNode&, int match);
const CampaignNode* findNode(std::string_view name);  // by its name or the key of its state

OdysseyLevelNodeState stateOf(const CampaignNode&);
OdysseyMatchMenuState stateOf(const CampaignNode&, int match);

// The first island and its first match are always open, whatever became of the settings.
void openFirstNode();

// Opens what the paths of a won island lead to, and tells which ones that were.
std::vector<const CampaignNode*> openConnected(const CampaignNode&);

// Opens the first match of an island, and each one whose forerunner is won.
void openMatches(const CampaignNode&);

// The match that was started last: its island and its number there. None: no match of the campaign is on record.
struct Started {
  const CampaignNode* node;
  int match;
};
std::optional<Started> lastStarted();

// The player has won the match that was started last. The first time the map will celebrate it.
void recordWin();

// The god can be chosen from now on. Only for those who are won here.
void unlockGod(const CampaignNode&);
bool hasTrophy(const CampaignNode&);     // of the campaign, in gold
bool hasChallenge(const CampaignNode&);  // of any match, in silver
void earnTrophy(const CampaignNode&);    // completes the island, too

}  // namespace campaign
