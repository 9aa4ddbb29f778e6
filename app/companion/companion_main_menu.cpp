#include "app/companion/companion_main_menu.h"

#include "app/shell/sliding_card.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "match/services/service_file.h"
#include "presentation/menu_music.h"
#include "presentation/sounds.h"
#include "runtime/sound.h"
#include "runtime/tween.h"

using namespace runtime;

namespace {

constexpr float kHidden = 1080;
constexpr double kFade = 0.5;

void fade(const Ref<CanvasGroup>& group, float opacity) { tween::opacity(group->object(), opacity, kFade); }

// Back from another screen nothing slides in.
void standAtOnce(CanvasGroup& panel, std::initializer_list<Ref<CanvasGroup>> parts) {
  for (const auto& part : parts) part->opacity = 1, part->takesTaps = true;
  panel.object().get<Box>()->setAnchored({0, 0});
  panel.takesTaps = true;
}

// The panel's own music goes on under the game's; "Stop" ends it softly.
void setMusic(App& app, bool on) {
  Emitter* music = musicPlayer(app, "MusicHelperMenu");
  if (!music) return;
  if (on) {
    if (music->state() != Emitter::State::kPlaying) music->play();
    music->setVolume(setting::musicVolume());
  }
  music->setParameter("Stop", on ? 0 : 1);
}

// The sets on the player's table, and their ticks.
struct SetToggle {
  const char* name;
  const setting::Flag& flag;
  bool isSet;  // at least one of these must be ticked
};
const SetToggle kSets[] = {{"Check_Base", setting::baseGods, true},
                           {"Check_Veltharn", setting::veltharnGods, true},
                           {"Check_Promo", setting::promoGods, true},
                           {"Check_Hero", setting::heroes, true},
                           {"Check_Balanced", setting::balancedPair, false}};

Toggle* toggleOf(const App& app, const SetToggle& set) {
  const Object* object = app.find(set.name);
  return object ? object->get<Toggle>() : nullptr;
}

bool isOn(const App& app, const SetToggle& set) {
  const Toggle* toggle = toggleOf(app, set);
  return toggle && toggle->on();
}

}  // namespace

// --- The side panel

namespace {
constexpr float kParked = 345, kShown = -600;  // beside the other panel
}

void MainMenuCompanionHelper::begin() { tween::anchoredX(object(), kParked, 0.1).curve(ease::outBack); }

void MainMenuCompanionHelper::Enable() { start(EnableCoroutine()); }

Sequence MainMenuCompanionHelper::EnableCoroutine() {
  if (_enabled) co_return;
  _enabled = true;
  co_await seconds(0.1);
  if (_enabled) tween::anchoredX(object(), kShown, 1).curve(ease::outExpo);
}

void MainMenuCompanionHelper::Disable() {
  if (std::exchange(_enabled, false)) tween::anchoredX(object(), kParked, 1).curve(ease::inQuad);
}

// --- What to do

void CompanionMainMenu::begin() {
  setting::pickMode = setting::PickMode::Standard;
  _companionSelection = app().findComponent<CompanionSelectionMainMenu>();
  if (!setting::doLoadSelectGodsPressed()) return;
  setting::doLoadSelectGodsPressed = false;
  _selectsGods = true;
  p.m_bgCanvas->opacity = 1;
  _companionSelection->EnableInstant();
}

void CompanionMainMenu::onShown() {
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
  p.m_btnTutorials->pressed.add(this, [this] { TutorialsPressed(); });
  p.m_btnSelectGods->pressed.add(this, [this] { SelectGodsPressed(); });
  p.m_btnLogMatch->pressed.add(this, [this] { LogMatchPressed(); });
  p.m_btnBuyBoardgame->pressed.add(this, [this] { BuyGamePressed(); });
}

void CompanionMainMenu::onHidden() {
  for (Button* button : {p.m_btnBack.get(), p.m_btnTutorials.get(), p.m_btnSelectGods.get(), p.m_btnLogMatch.get(),
                         p.m_btnBuyBoardgame.get()})
    if (button) button->pressed.remove(this);
}

void CompanionMainMenu::Enable() {
  CompanionOn = true;
  p.companionHelper->Enable();
  p.m_btnPlay->interactable = false;
  playClick();
  stopSequences();  // it may still be leaving
  start(CoroutineEnable());
  setMusic(app(), true);
}

Sequence CompanionMainMenu::CoroutineEnable() {
  p.m_bgCanvas->takesTaps = true;
  fade(p.m_bgCanvas, 1);
  fade(p.m_helpButtonCanvas, 1);
  p.m_helpButtonCanvas->takesTaps = true;
  SlideIn(*object().get<CanvasGroup>());
  tween::cancel(p.m_bgBACKING->object());  // it may still fade, from the last visit
  p.m_bgBACKING->opacity = 1;
  co_await nextFrame();
}

void CompanionMainMenu::EnableInstant() {
  if (_selectsGods) return;
  p.companionHelper->Enable();
  standAtOnce(*object().get<CanvasGroup>(), {p.m_bgCanvas, p.m_bgBACKING, p.m_helpButtonCanvas});
}

void CompanionMainMenu::Disable() {
  p.companionHelper->Disable();
  p.m_btnPlay->interactable = true;
  playClick();
  setMusic(app(), false);
  start(CoroutineDisable(true));
  CompanionOn = false;
}

Sequence CompanionMainMenu::CoroutineDisable(bool toTitle) {
  SlideAway(*object().get<CanvasGroup>(), kHidden);
  fade(p.m_helpButtonCanvas, 0);
  p.m_helpButtonCanvas->takesTaps = false;
  if (toTitle) fade(p.m_bgCanvas, 0), p.m_bgCanvas->takesTaps = false;  // the title can be tapped at once
  co_await seconds(0.5);
  fade(p.m_bgBACKING, 0);
}

void CompanionMainMenu::SelectGodsPressed() {
  playClick();
  p.companionHelper->Disable();  // it hangs lower than the panel goes up on a high screen
  start(CoroutineDisable(false));
  _companionSelection->Enable();
}

void CompanionMainMenu::TutorialsPressed() {
  playClick();
  onHidden();
  selectGods(setting::PickMode::Tutorial);
}

void CompanionMainMenu::LogMatchPressed() {
  playClick();
  onHidden();
  goTo(Screen::CompanionLog);
}

void CompanionMainMenu::BuyGamePressed() {
  playClick();
  app().web.open(serviceSettings(app()).text("page.shop"));
}

// --- Which gods

void CompanionSelectionMainMenu::onShown() {
  p.m_btnRandom->pressed.add(this, [this] { RandomPressed(); });
  p.m_btnDraft->pressed.add(this, [this] { DraftPressed(); });
  p.m_btnChoose->pressed.add(this, [this] { ChoosePressed(); });
  p.m_btnBack->pressed.add(this, [this] { Disable(); });
}

void CompanionSelectionMainMenu::onHidden() {
  for (Button* button : {p.m_btnRandom.get(), p.m_btnDraft.get(), p.m_btnChoose.get(), p.m_btnBack.get()})
    if (button) button->pressed.remove(this);
}

void CompanionSelectionMainMenu::Enable() {
  tickSets();
  start(CoroutineEnable());
}

void CompanionSelectionMainMenu::EnableInstant() {
  tickSets();
  standAtOnce(*object().get<CanvasGroup>(), {p.m_bgCanvas, p.m_bgBACKING, p.m_helpButtonCanvas});
  p.m_explanatoryText->Enable();
}

void CompanionSelectionMainMenu::tickSets() {
  for (const SetToggle& set : kSets)
    if (Toggle* toggle = toggleOf(app(), set)) toggle->set(set.flag());
  UpdateButtonStatus();
}

Sequence CompanionSelectionMainMenu::CoroutineEnable() {
  p.m_bgCanvas->takesTaps = true;
  for (const auto& group : {p.m_bgCanvas, p.m_bgBACKING, p.m_helpButtonCanvas}) fade(group, 1);
  p.m_helpButtonCanvas->takesTaps = true;
  SlideIn(*object().get<CanvasGroup>());
  co_await seconds(0.5);
  p.m_explanatoryText->Enable();
}

void CompanionSelectionMainMenu::Disable() {
  playClick();
  p.m_explanatoryText->Disable();
  start(CoroutineDisable());
}

Sequence CompanionSelectionMainMenu::CoroutineDisable() {
  SlideAway(*object().get<CanvasGroup>(), kHidden);
  fade(p.m_bgCanvas, 0);  // on a high screen its lower edge would stay in sight
  co_await seconds(0.5);
  if (auto* menu = app().findComponent<CompanionMainMenu>()) menu->Enable();
}

void CompanionSelectionMainMenu::choose(setting::PickMode mode) {
  playClick();
  UpdatePlayerPrefs();
  selectGods(mode);
}

void CompanionSelectionMainMenu::UpdatePlayerPrefs() {
  for (const SetToggle& set : kSets) set.flag = isOn(app(), set);
}

// Without a set there is no god to draw.
void CompanionSelectionMainMenu::UpdateButtonStatus() {
  bool any = false;
  for (const SetToggle& set : kSets) any |= set.isSet && isOn(app(), set);
  for (const auto& button : {p.m_btnRandom, p.m_btnDraft, p.m_btnChoose}) button->interactable = any;
}
