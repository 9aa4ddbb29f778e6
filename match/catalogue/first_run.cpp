#include "match/catalogue/first_run.h"

#include <string_view>

#include "match/catalogue/campaign.h"
#include "match/catalogue/player_prefs.h"

void WriteStartDefaults() {
  for (const char* volume : {"MXVolume", "SFXVolume"})
    if (!PlayerPrefs::HasKey(volume)) PlayerPrefs::SetFloat(volume, 1);

  campaign::openFirstNode();
}

void WriteMatchDefaults() {
  constexpr std::string_view kDefaults[][2] = {
      {"TestAI", "false"},  // no match runs while the developers' panel drives the computer players
      {"Multiplayer", "false"},
      {"Singleplayer", "true"},
      {"Companion", "false"},
      {"Odyssey", "false"},
      {"TutorialMode", "false"},
      {"CharacterSelect", "Local"},
      {"NumberofPlayers", "2"},
      {"Player1Name", "Player 1"},
      {"Player2Name", "Player 2"},
      {"Player1Color", "104219250"},  // red, green and blue, three digits each
      {"Player2Color", "255174136"},
      {"Player1CPU", "Human"},  // or "CPU1" to "CPU5"
      {"Player2CPU", "Human"},
      {"Player1GodName", "MORTAL"},  // no power
      {"Player2GodName", "MORTAL"},
      {"Player1GodChoice", "Select"},  // or "Random"
      {"Player2GodChoice", "Select"},
  };
  for (const auto& [key, value] : kDefaults)
    if (!PlayerPrefs::HasKey(key)) PlayerPrefs::SetString(key, value);
}
