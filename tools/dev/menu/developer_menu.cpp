/*
 * Carries out the panel's buttons: they write saved progress and settings, change the screen,
 * report to the game service or run the engine's trials. Most tell their outcome through `note`,
 * which ends in the app's log. Reports first pass `hasId`, so an installation without ids logs a
 * line and sends nothing. Engine trials get `note` as a callback and know nothing of the app.
 */
#include "tools/dev/menu/developer_menu.h"

#include <cmath>
#include <exception>

#include "app/online/private_match_menu.h"
#include "match/catalogue/campaign.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/player_prefs.h"
#include "match/catalogue/settings.h"
#include "match/catalogue/texts.h"
#include "match/services/account.h"
#include "match/services/reports.h"
#include "match/services/screens.h"
#include "runtime/app.h"
#include "tools/dev/menu/engine_trials.h"
#include "tools/dev/menu/service_ids.h"

void DeveloperMenu::note(std::string_view line) { app().log(line); }

// --- Progress

void DeveloperMenu::lockGods(bool locked) {
  // Goes by the campaign's nodes, so a god whom no node marks with `wonHere` keeps his state.
  for (const CampaignNode& node : campaign::nodes())
    if (node.wonHere) setting::godWon(namesOf(node.god).list) = !locked;
  note(locked ? "All Gods Have Been Locked!" : "All Gods Have Been Unlocked!");
}

void DeveloperMenu::UnlockAllOdyssey() {
  // Three match entries are written for each node, without asking how many matches it has.
  constexpr int kOpen = int(OdysseyLevelNodeState::AVAILABLE), kMostMatches = 3;
  for (const CampaignNode& node : campaign::nodes()) {
    PlayerPrefs::SetInt(campaign::nodeKey(node), kOpen);
    for (int match = 0; match < kMostMatches; ++match) PlayerPrefs::SetInt(campaign::matchKey(node, match), kOpen);
  }
}

std::vector<std::string> DeveloperMenu::AllCompletedOdyssey() {
  std::vector<std::string> keys;
  // Collects the keys and changes no progress.
  for (const CampaignNode& node : campaign::nodes()) keys.push_back(campaign::matchKey(node, node.trophyMatch()));
  return keys;
}

void DeveloperMenu::SimulateYes() {
  setting::simulateOdysseyMatch = true;
  note("Odyssey Match Simulated: ON");
}

void DeveloperMenu::SimulateNo() {
  setting::simulateOdysseyMatch = false;
  note("Odyssey Match Simulated: OFF");
}

// The game counts on what it writes at its start.
void DeveloperMenu::ClearPlayerPrefs() {
  // The wipe has to come first, or it would take the fresh defaults with it.
  PlayerPrefs::DeleteAll();
  WriteStartDefaults();
  WriteMatchDefaults();
  note("PlayerPrefs have been cleared!");
}

// --- Screens

void DeveloperMenu::OnClickAITest() { goTo(Screen::MenuMultiplayer2); }
void DeveloperMenu::OnClickTestCharacterSelect() { goTo(Screen::ModeSelect); }
void DeveloperMenu::OlderSetUp() {
  // The mode is set first, so that it is in place when the screen is asked for.
  setMode(Mode::OneDevice);
  goTo(Screen::SelectPlayers);
}

// --- Services

bool DeveloperMenu::hasId(std::string_view name) {
  // The lookup is empty for an unknown name as well as for one without an id, so both end in the
  // note below.
  if (!service_ids::of(app(), name).empty()) return true;
  note(std::string(name) + " has no id in services.cfg: nothing is reported");
  return false;
}

void DeveloperMenu::ButtonReportScore() {
  if (!hasId("leaderboard_multiplayerelo")) return;
  // Rounds to the nearest whole number, halves away from zero: 1499.5 is reported as 1500.
  const long score = std::lround(Score->value());
  note("Reporting score " + std::to_string(score) + " on leaderboard");
  runtime::App& game = app();  // the answer may come when the title is gone
  Account::current().reportRating(
      score, [&game](bool success) { game.log(success ? "Reported score successfully" : "Failed to report score"); });
}

void DeveloperMenu::reportAchievement(std::string_view name) {
  if (hasId(name)) Reports::achieved(name);
}

runtime::Sequence DeveloperMenu::GenerateCode() {
  // The wait after each code gives control back to the app, so the thousand codes do not hold it
  // up in one go.
  for (int i = 0; i < 1000; ++i) {
    note(PrivateMatchMenu::RoomCode(app()));
    co_await runtime::seconds(0.001);
  }
}

// --- Engine

void DeveloperMenu::replay(std::size_t number) {
  // The index is not checked. The buttons pass 0, 1 and 2, which must match the order of the
  // recorded games.
  const trials::RecordedGame& game = trials::recordedGames()[number];
  // A refused action arrives as an exception; it becomes a log line here instead of leaving the
  // button's handler.
  try {
    const trials::Played played = trials::replay(game);
    note(std::string(game.name) + ": " + std::to_string(played.actions) + " actions, " + played.description);
  } catch (const std::exception& e) {
    note(std::string(game.name) + ": " + e.what());
  }
}

void DeveloperMenu::testBalancedPowerCombo() {
  trials::testBalancedPowerCombo([this](std::string_view line) { note(line); });
}

void DeveloperMenu::TestDesktopPlayout() {
  trials::TestDesktopPlayout([this](std::string_view line) { note(line); });
}

void DeveloperMenu::TestRandomPlayout() {
  // Random numbers come from the app, so the trial needs no generator of its own.
  trials::TestRandomPlayout([this](std::string_view line) { note(line); }, [this](int n) { return app().chance(n); });
}

// --- Texts

void DeveloperMenu::godTexts(std::string_view tool) { RunGodTextTool(tool, GodList()); }
