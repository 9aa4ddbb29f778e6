#include "app/odyssey/match_menu.h"

#include <algorithm>
#include <array>

#include "app/godselect/versus_panels.h"
#include "app/odyssey/odyssey_menu.h"
#include "app/odyssey/rewards.h"
#include "app/odyssey/words.h"
#include "app/shell/search_notice.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "presentation/power_card.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

using enum OdysseyLevelNodeState;

struct Level {
  Words words;
  Color badge;
};
constexpr std::array<Level, 5> kLevels{{{Words("NOVICE"), Color::hex(0x5C8A3E)},
                                        {Words("MODEST"), Color::hex(0x246E96)},
                                        {Words("SKILLED"), Color::hex(0xA87414)},
                                        {Words("EXPERT"), Color::hex(0xC25E28)},
                                        {Words("GODLIKE"), Color::hex(0xA8302C)}}};

constexpr std::array kKinds{"", "om_btnTrack", "om_btnLock", "om_btnTrophy"};
constexpr std::array kStates{"_inactive", "_active", "_complete"};

}  // namespace

void OdysseyMatchMenu::Init(const CampaignNode& node, OdysseyMenu& map) {
  node_ = &node;
  map_ = map;
  setting::odysseyLevelNode = campaign::nodeKey(node);
  campaign::openMatches(node);
  p.banner->text = nameOfGod(node.god);
  p.portrait->show("Portrait " + namesOf(node.god).list);
  for (int i = 0; i < int(p.matches.size()); ++i) show(i);
  object().get<CanvasGroup>()->opacity = 0;
  tween::opacity(object(), 1, 0.35);
  frameStep();
}

God OdysseyMatchMenu::opponentIn(int match) const {
  const CampaignMatch& played = node_->matches[std::size_t(match)];
  return played.playerChooses() ? node_->god : played.versus;
}

void OdysseyMatchMenu::show(int index) {
  const Match& row = p.matches[std::size_t(index)];
  const CampaignMatch& match = node_->matches[std::size_t(index)];
  const auto state = campaign::stateOf(*node_, index);
  row.panel->interactable = state != LOCKED;
  row.startMark->opacity = state != LOCKED;
  row.startMark->object().get<Picture>()->show(state == COMPLETE ? "button.blue" : "button.main");
  row.start->text = state == COMPLETE ? say("PLAY AGAIN") : say("PLAY");
  row.wonMark->opacity = state == COMPLETE;
  row.lock->visible = state == LOCKED;
  row.portrait->show("Tile " + namesOf(opponentIn(index)).list);
  row.player->text =
      match.playerChooses() ? say("PICK YOUR GOD AGAINST") : say("YOU PLAY {} AGAINST", {nameInSentence(node_->god)});
  row.versus->text = nameInSentence(opponentIn(index));
  const Level& level = kLevels[std::size_t(std::clamp(match.level, 1, 5) - 1)];
  row.level->text = say(level.words);
  row.badge->tint = level.badge;

  const Reward reward = rewardOf(index);
  row.reward->visible = row.reward->takesTaps = reward != Reward::None;
  if (reward == Reward::None) return;
  row.reward->show(std::string(kKinds[std::size_t(reward)]) + kStates[std::size_t(state)]);
}

OdysseyMatchMenu::Reward OdysseyMatchMenu::rewardOf(int match) const {
  if (match == node_->godUnlockMatch() && node_->wonHere) return Reward::God;
  if (match == node_->trophyMatch()) return Reward::Trophy;
  return match == 0 && !node_->opens.empty() ? Reward::Route : Reward::None;
}

void OdysseyMatchMenu::RewardButtonPressed(int match) {
  const Reward reward = rewardOf(match);
  if (done_ || reward == Reward::None || campaign::stateOf(*node_, match) == COMPLETE) return;
  playClick();
  auto* popup = app().createFrom("OdysseyRewardPopupPrefab", app().find("Canvas")).get<OdysseyRewardPopup>();
  if (reward == Reward::God) return popup->Init(OdysseyRewardPopup::God, nameInSentence(node_->god));
  if (reward == Reward::Trophy) return popup->Init(OdysseyRewardPopup::Trophy, nameOfOwner(node_->god));
  popup->Init(OdysseyRewardPopup::Route, "");
}

void OdysseyMatchMenu::ShowPower() { map_->parts().power->open(namesOf(node_->god).list, 0, true); }
void OdysseyMatchMenu::ShowPower(int match) { map_->parts().power->open(namesOf(opponentIn(match)).list, 1, false); }

// --- Starting a match

void OdysseyMatchMenu::StartPressed(int index) {
  if (done_ || campaign::stateOf(*node_, index) == LOCKED) return;
  playClick();
  if (!askToStopSearch(app())) return;
  done_ = true;
  const CampaignMatch& match = node_->matches[std::size_t(index)];
  setting::odysseyLevel = campaign::matchKey(*node_, index);
  setting::odysseyGloryCost = 0;
  if (withDeveloperTools && setting::simulateOdysseyMatch()) {
    campaign::recordWin();
    return goTo(Screen::Odyssey);
  }
  if (match.playerChooses()) {
    setting::odysseyFirstGod = namesOf(node_->god).list;
    setting::odysseyAiLevel = match.level;
    selectGods(setting::PickMode::Odyssey);
    return;
  }
  handOverCampaignMatch(node_->god, match.versus, match.level);
  start(StartMatch());
}

// The match is loaded while both gods are shown.
Sequence OdysseyMatchMenu::StartMatch() {
  CharacterSelectVersusPanels& curtain = *map_->parts().versusPanels;
  curtain.BlockRaycasts();
  SceneLoading match = goToLater(Screen::MenuMultiplayer);
  match.allowOpening(false);
  co_await seconds(0.25);
  curtain.Enable();
  co_await curtain.untilSeen();
  match.allowOpening(true);
}

// --- Closing

void OdysseyMatchMenu::Disable() {
  done_ = true;
  setting::odysseyCurrentChallenge = "";
  start(DisableCoroutine());
}

Sequence OdysseyMatchMenu::DisableCoroutine() {
  object().get<CanvasGroup>()->takesTaps = false;
  tween::opacity(object(), 0, 0.25);
  co_await seconds(0.25);
  map_->ZoomOut();
  object().destroy();
}

void OdysseyMatchMenu::frameStep() {
  constexpr float kSeen = 0.3f;
  CanvasGroup& all = *object().get<CanvasGroup>();
  if (!done_) all.takesTaps = all.opacity > kSeen;

  // All of it fits below the glory meter, whatever the window's shape.
  constexpr float kHeight = 1240, kAbove = 150, kBelow = 24, kUnitsWide = 2560;
  const float room = kUnitsWide / app().aspect() - kAbove - kBelow;
  p.panel->setLocalScale(std::min(1.f, room / kHeight));
  p.panel->setLocalPosition({0, (kBelow - kAbove) / 2 * std::min(1.f, kHeight / room), 0});
}
