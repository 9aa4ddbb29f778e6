// The god list: one entry a god, plus "Mortal" (no power) and "Random" (the pick at random).
//
// There is one list, shared by all screens; they sort it as they need it. It is read from assets/gods.txt, where the
// texts are edited, and its current texts follow the app's language.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "match/catalogue/gods.h"

namespace runtime {
class App;
}

struct CharacterSelectData {
  std::string name;  // as in `GodNames::list`, the key used everywhere
  std::string nameITA;
  std::string nameENG;
  int id = 0;                  // the number of the god's card
  std::string fullPortrait;    // pictures are names of sprites: "Portrait Apollo"
  std::string selectPortrait;  // "Tile Apollo", of the grid
  std::string description;     // the power, rich text, in the current language
  std::string descriptionITA;
  std::string descriptionENG;
  bool visible = false;      // shown in the grid
  bool isavailable = false;  // may be offered at all
  bool ishero = false;
  std::string Pack;  // "Base", "Odyssey" (to be won in the campaign), another pack, or none
  std::string PackENG;
  std::string PackITA;
  std::string BoardGamePack;      // "Base", "Promo" or "Veltharn"
  std::string SilverAchievement;  // the goal of the silver trophy, in the current language
  std::string SilverAchievementENG;
  std::string SilverAchievementITA;
  std::vector<std::string> banNames;  // gods that this one may not face
  std::string godPowerImage;          // "Power Apollo"; empty: none is shown
  std::string godPodiumImage;         // "Podium Apollo", of the match
  std::string tutorialYoutubeString;  // empty: no video

  // As the player reads it, in his language.
  std::string shownName() const;
  std::string inSentence() const;    // "The Harpies", "le Arpie"
  std::string whose() const;         // "The Harpies", "delle Arpie", "di Apollo"
  std::string powerAndGoal() const;  // what the god's card says
  bool isSeveral() const;            // "The Harpies are", not "is"
};

struct CharacterSelectRecord {
  std::vector<CharacterSelectData> data;

  void SortByID();
  int getID(std::string_view name) const;  // index of the god, upper and lower case alike; -1 when there is none
  const CharacterSelectData* find(std::string_view name) const;  // his entry; null when there is none
  void RemoveAt(int i);
};

// The list of the running app, read at the first call.
CharacterSelectRecord& GodList();
const CharacterSelectData& entryOf(God);  // each has one

// Reads a list in the format of assets/gods.txt. Throws std::runtime_error that names the file, the line and the fault.
CharacterSelectRecord ReadGodList(std::string_view text, const std::string& fileName);
CharacterSelectRecord ReadGodList(const runtime::App&);  // what ships with the app
