#include "app/godselect/god_panel.h"

#include "app/godselect/god_picks.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/tween.h"
#include "runtime/words.h"

using namespace runtime;

namespace {

void setShown(Button& button, bool shown) {
  button.interactable = shown;
  if (auto* group = button.object().get<CanvasGroup>()) group->opacity = shown, group->takesTaps = shown;
}

}  // namespace

void GodPanel::show(const CharacterSelectData& god, bool instant) {
  SetPortrait(god.fullPortrait, instant);
  SetHeroName(god.name, god.shownName());
  SetDescription(god.powerAndGoal());
  SetGodPowerImage(god);
  SetAchievementTrophies(god);
  SetTutorial(god);
  parts_.sets->setActive(god.name == "Random");
}

void GodPanel::showNobody() {
  using runtime::say;
  if (parts_.player == 0)
    return showNobody(say("YOUR FIRST GAME"),
                      say("Move a Worker, then build with it. Whoever steps up onto the third level wins.\n\nGods bend "
                          "these rules. Your first game is played without them: <b>tap the Mortal.</b>"));
  showNobody(say("YOUR OPPONENT"), say("He has no power either: <b>tap the Mortal.</b>"));
}

void GodPanel::showNobody(const std::string& heading, const std::string& words) {
  SetPortrait("Portrait Nobody", true);
  SetHeroName("", heading);
  SetDescription(words);
  parts_.power->visible = false;
  parts_.sets->setActive(false);
  for (const auto& trophy : {parts_.trophyGold, parts_.trophySilver}) trophy->object().setActive(false);
  setShown(*parts_.tutorial, false);
}

// The new portrait fades in over the one before.
void GodPanel::SetPortrait(const std::string& sprite, bool instant) {
  Picture& front = *parts_.portrait;
  parts_.portraitBack->sprite = front.sprite;
  parts_.portraitBack->visible = front.sprite != nullptr;
  front.show(sprite);
  tween::cancel(front.object());
  front.tint.a = instant ? 1 : 0;
  if (!instant) tween::tint(front.object(), {1, 1, 1, 1}, 0.5).curve(ease::outQuad);
}

void GodPanel::SetHeroName(const std::string& name, const std::string& displayname) {
  parts_.name->text = upper(displayname);
  if (auto* shadow = parts_.name->object().parent()->get<Text>()) shadow->text = parts_.name->text;
  setting::seat(parts_.player).godName = upper(name);
}

// In a size in which all of it can be seen, if it needn't get small for that. Otherwise it is scrolled.
void GodPanel::SetDescription(const std::string& description) {
  Text& words = *parts_.description;
  Box& page = *words.object().get<Box>();
  auto* view = words.object().getInParents<ScrollView>();
  const Vec2 room = room_ = view->object().get<Box>()->wholeSize();
  words.text = description;
  const bool isNobody = setting::seat(parts_.player).godName().empty();  // the words have the card for themselves
  for (const float scale : {isNobody ? 0.54f : 0.42f, 0.42f, 0.39f, 0.36f, 0.32f, 0.29f}) {
    words.object().setLocalScale(scale);
    page.size = {room.x / scale, 10000};
    page.size.y = words.extent().y + 60;  // with room for accents above and tails below
    if (page.size.y * scale <= room.y) break;
  }
  view->setPosition({0, 0});
}

void GodPanel::frameStep() {
  const auto* view = parts_.description->object().getInParents<ScrollView>();
  if (view->object().get<Box>()->wholeSize() != room_) SetDescription(std::string(parts_.description->text));
}

void GodPanel::SetGodPowerImage(const CharacterSelectData& god) {
  parts_.power->visible = !god.godPowerImage.empty();
  parts_.power->show(god.godPowerImage);
}

void GodPanel::SetAchievementTrophies(const CharacterSelectData& god) {
  const auto known = findGod(&GodNames::list, god.name);
  parts_.trophyGold->object().setActive(known && !namesOf(*known).campaignNode.empty());
  parts_.trophySilver->object().setActive(known && !namesOf(*known).achievement.empty());
  const bool gold = HasGodAchievement(true, god.name), silver = HasGodAchievement(false, god.name);
  parts_.trophyGold->object().get<Picture>()->show(gold ? "GoldActive" : "GoldInctive");
  parts_.trophySilver->object().get<Picture>()->show(silver ? "SilverActive" : "SilverInactive");
}

void GodPanel::SetTutorial(const CharacterSelectData& god) {
  const setting::PickMode mode = setting::pickMode();
  const bool hides = mode == setting::PickMode::MultiplayerLobby ||
                     (mode == setting::PickMode::Odyssey && parts_.player == 1) || god.tutorialYoutubeString.empty();
  setShown(*parts_.tutorial, !hides);
  parts_.tutorial->object().getInChildren<Text>()->text =
      god.name == "Mortal" ? say("BASIC RULES") : say("VIDEO TUTORIAL");
}
