#include "app/odyssey/odyssey_menu.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/odyssey/match_menu.h"
#include "app/odyssey/rewards.h"
#include "app/shell/trophy_notice.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/services/account.h"
#include "match/services/reports.h"
#include "match/services/screens.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/input.h"
#include "runtime/renderer.h"
#include "runtime/sound.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

// Where the map's lower edge lies when a section fills the screen.
constexpr std::array<float, 8> kSections{-10340, -8910, -7470, -6050, -4600, -3200, -1660, -280};
constexpr float kBeyond = 160;  // the furthest section
constexpr float kZoom = 1.9f;   // what is kept as pixels can be stretched to twice its size; then it is drawn anew
constexpr double kZoomsIn = 0.5;
constexpr float kNarrow = 1.34f;  // up to this shape the screen shows much more of the map's height

bool isWide(const App& app) { return app.aspect() > kNarrow; }

// Where the map lies when this island is in the middle.
float rowOf(const CampaignNode& node) { return kSections[std::size_t(node.section - 1)] - node.place.y; }

// Under the first islands the harbour stays in view.
bool isFirst(const CampaignNode& node) { return node.section == 1 && node.god != God::Urania; }

bool allHeroesHaveTheirTrophy() {
  return std::ranges::all_of(GodList().data, [](const CharacterSelectData& god) {
    if (!god.ishero || !god.isavailable) return true;
    const auto hero = findGod(&GodNames::list, god.name);
    const CampaignNode* node = hero ? campaign::nodeOf(*hero) : nullptr;
    return node && campaign::hasTrophy(*node);
  });
}

bool isWon(const CampaignNode& node, int match) {
  return campaign::stateOf(node, match) == OdysseyLevelNodeState::COMPLETE;
}

// What only comes back isn't told.
void earn(const std::string& achievement, bool isNew) {
  if (setting::achievement(achievement)()) return;
  if (isNew) return Reports::achieved(achievement);
  setting::achievement(achievement) = true;
}

// Of all matches, not only the latest: what a damaged file has lost comes back here, without another match.
void grantWhatIsWon(const std::optional<campaign::Started>& latest) {
  const auto isLatest = [&](const CampaignNode& node, int match) {
    return latest && latest->node == &node && latest->match == match;
  };
  bool newTrophy = false;
  for (const CampaignNode& node : campaign::nodes()) {
    if (isWon(node, node.godUnlockMatch())) campaign::unlockGod(node);
    if (!isWon(node, node.trophyMatch())) continue;
    const bool isNew = isLatest(node, node.trophyMatch());
    newTrophy = newTrophy || isNew;
    earn(goldTrophy(node.god), isNew);
    campaign::earnTrophy(node);
  }
  if (allHeroesHaveTheirTrophy()) earn("achievement_heroic", newTrophy);
  const CampaignNode& last = *campaign::nodeOf(God::Hades);
  if (isWon(last, 0)) earn("achievement_descension", isLatest(last, 0));
}

void setChallengeMusic(const App& app, float on) {
  if (Emitter* music = musicPlayer(app, "MusicOdyssey")) music->setParameter("ChallengeMenu", on);
}

}  // namespace

std::vector<OdysseyLevelNode*> OdysseyMenu::islands() const { return app().allComponents<OdysseyLevelNode>(); }

OdysseyLevelNode* OdysseyMenu::island(const CampaignNode* node) const {
  const Object* found = node ? app().find(campaign::nameOf(*node)) : nullptr;
  return found ? found->get<OdysseyLevelNode>() : nullptr;
}

// --- Arriving

void OdysseyMenu::begin() {
  playTheme(app(), Theme::kOdyssey);
  campaign::openFirstNode();
  std::optional<campaign::Started> won = campaign::lastStarted();
  if (won && (setting::newOdysseyCompleted() != 1 || !isWon(*won->node, won->match))) won.reset();
  setting::newOdysseyCompleted = 0;
  grantWhatIsWon(won);

  std::vector<const CampaignNode*> opened;
  for (const CampaignNode& node : campaign::nodes())
    for (const CampaignNode* next : campaign::openConnected(node))
      if (won && won->node == &node) opened.push_back(next);
  if (Account::current().signedIn()) Account::current().saveProgress();
  for (const CampaignNode* node : opened) opened_.push_back(island(node));
  std::ranges::stable_sort(opened_, std::greater(), [](const auto* o) { return o->object().position().y; });
  for (OdysseyLevelNode* each : islands()) each->setUp(opened_);
  if (won && won->match == won->node->trophyMatch()) island(won->node)->showTrophy(false);  // it is on its way there

  TrophyNotice::Waits = true;
  p.whiteCover->opacity = 1;
  start(arrive(won));
}

Sequence OdysseyMenu::arrive(std::optional<campaign::Started> won) {
  p.scroll->setEnabled(false);
  // The latest visit; on the first one the lowest island that is open.
  OdysseyLevelNode* target = island(campaign::findNode(setting::lastOdysseyChallengeNode()));
  if (won) target = island(won->node);
  int furthest = 1;
  OdysseyLevelNode* lowest = island(&campaign::nodes().front());
  for (OdysseyLevelNode* each : islands()) {
    const auto state = campaign::stateOf(each->node());
    if (state == OdysseyLevelNodeState::LOCKED) continue;
    furthest = std::max(furthest, each->section());
    if (state == OdysseyLevelNodeState::AVAILABLE && each->object().position().y <= lowest->object().position().y)
      lowest = each;
  }
  if (!target) target = lowest;
  furthest_ = kSections[std::size_t(std::min(furthest, 7))];  // one section more than he has reached

  place(kSections[std::size_t(target->section() - 1)] + (isWide(app()) ? -270.f : kBeyond));
  co_await seconds(0.5);  // the map is drawn under the cover
  co_await runtime::untilDrawn(app(), 4);
  tween::opacity(p.whiteCover->object(), 0, 1);
  tween::anchoredY(p.content->object(), scrollTo(*target), 1).curve(ease::inOutQuad);
  co_await seconds(1);

  if (won) {
    co_await showReward(*won);
    wanted_ = nullptr;
  }
  TrophyNotice::Waits = false;
  if (!opened_.empty()) {
    target->start(target->drawPaths());
    co_await seconds(0.5);
    const auto& touches = app().input().touches();
    for (std::size_t i = 0; i < opened_.size() && touches.empty(); ++i) {  // a touch takes over
      Tween gliding = tween::anchoredY(p.content->object(), scrollTo(*opened_[i]), 1.75).curve(ease::inOutQuad);
      co_await until([&] { return !gliding.running() || !touches.empty(); });
      gliding.cancel();
    }
  }
  state_ = State::Free;
  p.scroll->setEnabled(true);
  if (wanted_) choose(*wanted_);
}

void OdysseyMenu::onDestroyed() { TrophyNotice::Waits = false; }

// It ends when the player has seen it.
Sequence OdysseyMenu::showReward(campaign::Started won) {
  const CampaignNode& node = *won.node;
  Object* screen = app().find("Canvas");
  if (won.match == node.trophyMatch()) {
    playEffect("event:/SFX/Odyssey/Reward");
    auto* flight = app().createFrom("TrophyVictoryPrefab", screen).get<OdysseyTrophyVictory>();
    const Ref<OdysseyTrophyVictory> shown = flight;
    flight->Init(island(&node)->object());
    co_await until([&shown] { return !shown; });
    island(&node)->showTrophy(true);
  } else if (won.match == node.godUnlockMatch() && node.wonHere) {
    playEffect("event:/SFX/Odyssey/GodUnlock");
    const Ref<GodUnlockPopup> popup = app().createFrom("GodUnlockPopupPrefab", screen).get<GodUnlockPopup>();
    popup->Init(node.god);
    co_await until([&popup] { return !popup; });
  }
}

// --- Scrolling

float OdysseyMenu::scrollTo(const OdysseyLevelNode& node) const {
  float lower = 0;
  if (isWide(app()) && isFirst(node.node())) {
    constexpr float kNextIslands = 560;  // that much lies below the first one: where he can go from there
    lower = std::clamp(p.map->get<runtime::Box>()->wholeSize().y / 2 - kNextIslands, 0.f, 440.f);
  }
  return rowOf(node.node()) - lower;
}

void OdysseyMenu::place(float scroll) { p.content->setAnchored({0, scroll}); }

// No further than one section beyond what has been reached.
void OdysseyMenu::lateFrameStep() {
  showWaysOn();
  if (state_ != State::Free) return;
  if (std::ranges::count(app().input().touches(), Touch::kBegan, &Touch::phase) > 0) travelling_.cancel();
  const float scroll = p.content->anchored().y;
  const float inside = std::clamp(scroll, top(), furthest_ + kBeyond);
  if (inside == scroll) return;
  p.scroll->setPosition(p.scroll->position());  // it doesn't run on
  place(inside);
}

float OdysseyMenu::top() const { return isWide(app()) ? -10610.f : -10180.f; }

void OdysseyMenu::travel(bool down) {
  if (state_ != State::Free) return;
  playClick();
  p.scroll->setPosition(p.scroll->position());  // it doesn't run on
  const float to = nextStop(down);
  travelling_ = tween::anchoredY(p.content->object(), to, 0.8).curve(ease::inOutQuad);
}

// The furthest row of islands that leaves none unseen on the way: a screen less a row away at most.
float OdysseyMenu::nextStop(bool down) const {
  constexpr float kRow = 400;
  const float from = p.content->anchored().y, far = p.map->get<Box>()->wholeSize().y - kRow, way = down ? 1.f : -1.f;
  const auto distance = [&](float stop) { return (std::clamp(stop, top(), furthest_ + kBeyond) - from) * way; };
  const float end = distance(down ? furthest_ + kBeyond : top());
  if (end <= far) return from + end * way;
  float row = 0;
  for (const CampaignNode& node : campaign::nodes())
    if (const float at = distance(rowOf(node)); at > 1 && at <= far) row = std::max(row, at);
  return from + (row > 0 ? row : far) * way;
}

void OdysseyMenu::showWaysOn() {
  const float scroll = p.content->anchored().y;
  const auto show = [&](CanvasGroup& way, bool leadsOn) {
    way.takesTaps = leadsOn && state_ == State::Free;
    const float step = 5 * float(app().clock.frame);
    way.opacity = std::clamp(way.opacity + (way.takesTaps ? step : -step), 0.f, 1.f);
  };
  show(*p.upwards, scroll > top() + 1);
  show(*p.downwards, scroll < furthest_ + kBeyond - 1);
}

// --- A challenge

// Where the lands of two islands overlap the nearer one is meant.
OdysseyLevelNode* OdysseyMenu::islandAt(Vec2 point) const {
  OdysseyLevelNode* nearest = nullptr;
  float far = 0;
  for (const Object* part : app().input().under(point)) {
    auto* each = part->getInParents<OdysseyLevelNode>();
    if (!each) continue;
    const Vec3 at = each->object().position();
    const float distance = std::hypot(at.x - point.x, at.y - point.y);
    if (!nearest || distance < far) nearest = each, far = distance;
  }
  return nearest;
}

void OdysseyMenu::IslandPressed() {
  if (OdysseyLevelNode* island = islandAt(app().input().pointer())) choose(*island);
}

void OdysseyMenu::choose(OdysseyLevelNode& node) {
  constexpr float kSeen = 0.7f;  // through the white
  if (state_ == State::Arriving && p.whiteCover->opacity < kSeen) wanted_ = &node;
  if (state_ != State::Free) return;
  if (!node.isOpen()) return node.refuse();
  playClick();
  app().input().lastTapTakes(kZoomsIn);
  const std::string name = campaign::nameOf(node.node());
  setting::odysseyCurrentChallenge = name;
  setting::lastOdysseyChallengeNode = name;
  setChallengeMusic(app(), 1);
  state_ = State::Zooming;
  start(openChallenge(node));
}

Sequence OdysseyMenu::openChallenge(Ref<OdysseyLevelNode> node) {
  p.scroll->setPosition(p.scroll->position());  // it doesn't run on
  p.scroll->setEnabled(false);
  p.zoomCover->takesTaps = true;
  zoomingOut_.cancel();  // of the island before
  tween::cancel(p.zoomCover->object());
  const auto at = p.map->toLocal(node->object().position());
  const Vec3 corner = p.map->localPosition();
  const float from = p.map->localScale().x;
  focus_ = {at.x, at.y};
  focusAt_ = Vec2{corner.x, corner.y} + focus_ * from;
  tween::value(*p.map, from, kZoom, kZoomsIn, [this](float scale) { zoomBy(scale); }).curve(ease::inQuad);
  co_await seconds(kZoomsIn - 0.25);
  for (const auto& group : {p.glory, p.help}) tween::opacity(group->object(), 0, 0.25);
  tween::opacity(p.zoomCover->object(), 1, 0.25);
  co_await seconds(0.25);
  focusAt_ = focus_;
  zoomBy(1);  // nobody sees it under the cover

  const CampaignNode& chosen = node->node();
  Object& menu = app().createFrom(chosen.matches.size() < 3 ? "OdysseyMatchMenuPrefab2" : "OdysseyMatchMenuPrefab",
                                  app().find("Canvas"));
  menu.setName(campaign::nameOf(chosen) + "_MENU");
  menu.setSiblingIndex(1);  // below the way back
  challenge_ = menu.get<OdysseyMatchMenu>();
  challenge_->Init(chosen, *this);
  for (const auto& group : {p.glory, p.help}) tween::opacity(group->object(), 1, 0.25);
  state_ = State::Challenge;
}

void OdysseyMenu::ZoomOut() {
  setChallengeMusic(app(), 0);
  zoomingOut_ = tween::value(*p.map, kZoom, 1, 1.5, [this](float scale) { zoomBy(scale); }).curve(ease::inOutQuad);
  tween::opacity(p.zoomCover->object(), 0, 1);
  p.zoomCover->takesTaps = false;
  p.scroll->setEnabled(true);
  state_ = State::Free;
}

void OdysseyMenu::zoomBy(float scale) {
  const Vec2 corner = focusAt_ - focus_ * scale;
  p.map->setLocalScale(scale);
  p.map->setLocalPosition({corner.x, corner.y, 0});
}

// --- Buttons

void OdysseyMenu::BackPressed() {
  // Who taps twice to close a challenge doesn't mean to leave the map, which he hardly sees yet.
  const bool mapIsSeen = p.zoomCover->opacity < 0.5f;
  if (state_ == State::Zooming || state_ == State::Closing || (state_ == State::Free && !mapIsSeen)) return;
  playClick();
  if (state_ == State::Challenge) {
    state_ = State::Closing;
    challenge_->Disable();
    return;
  }
  playTheme(app(), Theme::kMenu);
  goTo(Screen::ModeSelect);
}

void OdysseyMenu::HelpPressed() {
  if (state_ == State::Zooming) return;
  playClick();
  app()
      .createFrom("OdysseyRewardPopupPrefab", app().find("Canvas"))
      .get<OdysseyRewardPopup>()
      ->Init(OdysseyRewardPopup::Free,
             say("Your first victory on an island opens the routes that lead on.\nSome gods join you when you win the "
                 "match with the golden lock.\nThe last match of an island earns its god's trophy.\nGlory comes with "
                 "time, as the clock beside it shows, and from public online matches. No match uses it up yet."));
}
