// Screens: every scene of the game, and the one way from one to the next.
//
//   goTo(Screen::Odyssey);                       writes what that screen looks for in the settings, and opens it
//   selectGods(setting::PickMode::Tutorial);     the god selection serves many, and wants to know for what
//
// What only the caller knows (gods, a room's code) he writes into the settings before.
#pragma once

#include <string_view>

#include "match/catalogue/gods.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"

// Each is called like its scene. Two devices tell each other its number: a new one comes last.
enum class Screen {
  MainMenu,    // the title
  ModeSelect,  // online, one device or campaign
  CharacterSelect,
  Odyssey,  // the campaign's map
  MultiplayerWaitingRoom,
  MultiplayerLobby,
  CompanionVersus,
  CompanionLog,
  SelectPlayers,  // the older set-up of a match
  Credits,
  MenuMultiplayer,  // a match on one device
  Kelvarion,        // a match on two
  MenuMultiplayer2  // the developers' test board
};
std::string_view nameOf(Screen);
bool exists(Screen);

// It opens at the end of this frame.
void goTo(Screen);
void selectGods(setting::PickMode);
// For one that appears at the end of an animation: it opens when that allows it.
runtime::SceneLoading goToLater(Screen);

// --- For those who don't open the next screen themselves

// Only what it looks for. Online the host opens it on both devices.
void handOver(Screen);

// What is being played. The guided first game is a match on one device: its own switch stays as the player has set it.
enum class Mode { OneDevice, Campaign, Online, Companion };
void setMode(Mode);

// The player against a computer of level 1 to 5. The versus panels read it before the match is opened.
void handOverCampaignMatch(God player, God computer, int level);
