#include "app/godselect/god_panel.h"

#include "app/godselect/god_picks.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/letters.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"
#include "runtime/tween.h"

using runtime::Picture;
namespace ease = runtime::ease;
namespace tween = runtime::tween;

namespace {

void setShown(runtime::Button& button, bool shown) {
  button.interactable = shown;
  if (auto* group = button.object().get<runtime::CanvasGroup>()) group->opacity = shown, group->takesTaps = shown;
}

}  // namespace

bool HasGodAchievement(bool goldAchievement, const std::string& name) {
  const auto god = findGod(&GodNames::list, name);
  if (!god || namesOf(*god).achievement.empty()) return false;
  const std::string trophy = "achievement_" + namesOf(*god).achievement + (goldAchievement ? "_odyssey" : "_challenge");
  return setting::achievement(trophy)();
}

void GodPanel::show(const CharacterSelectData& god, bool instant) {
  SetPortrait(god, instant);
  SetHeroName(god.name, ShownName(god, app().language()));
  std::string description = god.description;
  if (!god.SilverAchievement.empty()) {
    const char* heading = app().language() == "Italian" ? "Obiettivo:" : "Achievement:";
    description += "\n<size=110><b>" + std::string(heading) + "</b></size>\n" + god.SilverAchievement;
  }
  SetDescription(description);
  SetGodPowerImage(god);
  SetAchievementTrophies(god);
  SetTutorial(god);
  parts_.sets->setActive(god.name == "Random");
}

void GodPanel::showNobody() {
  SetHeroName("", "");
  SetDescription("");
  parts_.power->visible = false;
  parts_.sets->setActive(false);
  for (const auto& trophy : {parts_.trophyGold, parts_.trophySilver}) trophy->object().setActive(false);
  setShown(*parts_.tutorial, false);
}

// The new portrait fades in over the one before.
void GodPanel::SetPortrait(const CharacterSelectData& god, bool instant) {
  Picture& front = *parts_.portrait;
  parts_.portraitBack->sprite = front.sprite;
  parts_.portraitBack->visible = front.sprite != nullptr;
  front.show(god.fullPortrait);
  tween::cancel(front.object());
  front.tint.a = instant ? 1 : 0;
  if (!instant) tween::tint(front.object(), {1, 1, 1, 1}, 0.5).curve(ease::outQuad);
}

void GodPanel::SetHeroName(const std::string& name, std::string_view displayname) {
  parts_.name->text = UpperCase(displayname);
  if (auto* shadow = parts_.name->object().parent()->get<runtime::Text>()) shadow->text = parts_.name->text;
  setting::seat(parts_.player).godName = UpperCase(name);
}

void GodPanel::SetDescription(const std::string& description) {
  runtime::Text& words = *parts_.description;
  words.text = description;
  words.object().get<runtime::Box>()->size.y = words.extent().y + 60;
  if (auto* view = words.object().getInParents<runtime::ScrollView>()) view->setPosition({0, 0});
}

void GodPanel::SetGodPowerImage(const CharacterSelectData& god) {
  parts_.power->visible = !god.godPowerImage.empty();
  parts_.power->show(god.godPowerImage);
}

void GodPanel::SetAchievementTrophies(const CharacterSelectData& god) {
  const bool hasThem = god.name != "Mortal" && god.name != "Random";
  const auto set = [&](runtime::Button& trophy, bool gold) {
    trophy.object().setActive(hasThem);
    const bool won = HasGodAchievement(gold, god.name);
    trophy.object().get<Picture>()->show(std::string(gold ? "trophy.gold" : "trophy.silver") + (won ? "" : ".open"));
  };
  set(*parts_.trophyGold, true);
  set(*parts_.trophySilver, false);
}

void GodPanel::SetTutorial(const CharacterSelectData& god) {
  const setting::PickMode mode = setting::pickMode();
  const bool hides = mode == setting::PickMode::MultiplayerLobby ||
                     (mode == setting::PickMode::Odyssey && parts_.player == 1) || god.tutorialYoutubeString.empty();
  setShown(*parts_.tutorial, !hides);
  const bool italian = app().language() == "Italian", rules = god.name == "Mortal";
  parts_.tutorial->object().getInChildren<runtime::Text>()->text =
      rules ? (italian ? "REGOLE BASE" : "BASIC RULES") : (italian ? "GUIDA" : "VIDEO TUTORIAL");
}
