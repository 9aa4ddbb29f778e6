#include "scenes/main_menu.h"

#include "app/companion/companion_main_menu.h"
#include "app/shell/back_key.h"
#include "app/shell/confirm_popups.h"
#include "app/shell/volume_sliders.h"
#include "app/title/intro_transition.h"
#include "app/title/menu_script.h"
#include "app/title/settings_menu.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/texts.h"
#include "match/services/service_file.h"
#include "scenes/developer_panel.h"
#include "scenes/menu_parts.h"
#include "scenes/mode_select.h"
#include "scenes/parts.h"
#include "scenes/title_art.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Place kWhole{kCentre, {0, 0}, {1920, 1080}};

Object& stretched(Object& parent, std::string name) {
  Box& box = widget(parent, std::move(name), kWhole);
  box.stretch();
  return box.object();
}

CanvasGroup& faded(Object& o) {
  auto& group = o.add<CanvasGroup>();
  group.opacity = 0;
  group.takesTaps = false;
  return group;
}

// --- The main buttons, and the small ones in the corner

ParticleSystem& burst(Object& parent, std::string name, Vec2 place) {
  constexpr float kUnit = 24;  // of a particle system, in those of the canvas
  auto& made = widget(parent, std::move(name), {kTitleButtons, place, {0, 0}}).object().add<ParticleSystem>();
  made.style = {.shape = ParticleStyle::kSpark,
                .burst = 40,
                .life = 1.1f,
                .size = 26 / kUnit,
                .endSize = 4 / kUnit,
                .speed = 420 / kUnit,
                .gravity = 300 / kUnit};
  made.startColor = color::kGold;
  made.looping = made.playWhenShown = made.removesItself = false;
  return made;
}

// The title shrinks its buttons on a screen that isn't wide, so they begin larger there.
float buttonScale(const App& app, float usual, float narrow) { return app.aspect() <= 1.35f ? usual / narrow : 1; }

struct MainButtons {
  CanvasGroup& layer;
  Object& logo;
  ParticleSystem &playBurst, &companionBurst;
  Button &play, &companion;
};

MainButtons addMainButtons(Object& screen, MenuScript& menu) {
  Object& ui = stretched(screen, "UI");
  auto& layer = ui.add<CanvasGroup>();
  Object& logo = addLogo(ui);
  constexpr Vec2 kPlay{-232, 0}, kCompanion{232, 0};
  const Vec2 size = Vec2{520, 176} * buttonScale(screen.app(), 0.8f, 0.6f);
  ParticleSystem &playBurst = burst(ui, "BurstPlay", kPlay), &companionBurst = burst(ui, "BurstCompanion", kCompanion);
  auto add = [&](const char* name, Vec2 place, const Label& caption, const char* face) -> Button& {
    Button& made = button(ui, name, {kTitleButtons, place, size}, caption, face);
    made.object().getInChildren<Text>()->largest = size.y * 0.28f;
    return made;
  };
  Button& play = add("Single Player", kPlay, Words("PLAY"), "button.main");
  play.pressed.add(&menu, [&menu] { menu.OnClickSinglePlayer(); });
  return {layer,          logo, playBurst,
          companionBurst, play, add("Companion", kCompanion, Words("COMPANION"), "button.blue")};
}

struct SmallButtons {
  CanvasGroup& layer;
  Button &settings, &achievements, &credits;
  Object& publisher;
};

SmallButtons addSmallButtons(Object& screen, MenuScript& menu) {
  Object& layer = stretched(screen, "MinorButtonsLayer");
  auto& group = layer.add<CanvasGroup>();
  const Vec2 size = Vec2{100, 100} * buttonScale(screen.app(), 1, 0.6375f);
  Button& settings = iconButton(layer, "SettingsButton", {kTopRight, {-70, -70}, size}, "icon.settings");
  Button& achievements = iconButton(layer, "AchievementsButton", {kTopRight, {-190, -70}, size}, "icon.trophy");
  Button& credits = iconButton(layer, "CreditsButton", {kTopRight, {-310, -70}, size}, "icon.info");
  credits.pressed.add(&menu, [&menu] { menu.OnClickCredits(); });
  return {group, settings, achievements, credits,
          addPublisher(layer, {kBottomLeft, {118, 24}, Vec2{200, 80} * buttonScale(screen.app(), 1, 0.5f)})};
}

// --- The companion: what to do, and which sets the gods come from

// Of the plates. On a screen that isn't high all of it must fit into 860 units.
constexpr float kPlateHigh = 850;

// Tells what the buttons beside it do; the first one stands at this height, the others so far below each other.
MainMenuCompanionHelper& sidePanel(Object& parent, std::string name, float first, float apart,
                                   std::initializer_list<Label> lines) {
  const float middle = first - apart * float(lines.size() - 1) / 2;
  Object& panel =
      picture(parent, std::move(name), {kRight, {345, middle}, {640, apart * float(lines.size()) + 24}}, "panel.gold")
          .object();
  auto& helper = panel.add<MainMenuCompanionHelper>();
  for (float y = first - middle; const Label& line : lines) {
    Text& does = text(panel, "Does", {kCentre, {-54, y}, {460, apart - 16}}, line, 34, color::kInk);
    does.align = Align::kLeft;
    does.automaticSize = true;
    does.smallest = 24, does.largest = 34;
    y -= apart;
  }
  iconButton(panel, "Close", {kRight, {-70, 0}, {96, 96}}, "icon.right").pressed.add(&helper, [&helper] {
    helper.Disable();
  });
  return helper;
}

CanvasGroup& helpButton(Object& panel, MainMenuCompanionHelper& helper) {
  Button& help = iconButton(panel, "Help", {kTopLeft, {200, -80}, {100, 100}}, "icon.info");
  help.pressed.add(&helper, [&helper] { helper.Enable(); });
  return faded(help.object());
}

// A panel's plate and heading.
CanvasGroup& backing(Object& parent, const Label& heading) {
  Object& plate = picture(parent, "Backing", {kCentre, {-330, 0}, {700, kPlateHigh}}, "panel.gold").object();
  text(plate, "Heading", {kTop, {0, -68}, {620, 70}}, heading, 50, color::kInk, Font::kTitle);
  return faded(plate);
}

CompanionMainMenu& addCompanionMenu(Object& screen, Button& play) {
  Picture& cover = picture(screen, "CompanionBackground", kWhole, "veil");
  cover.object().get<Box>()->stretch();
  CanvasGroup& veil = faded(cover.object());

  Object& panel = widget(screen, "CompanionMainMenu", {kCentre, {0, 0}, {1920, 1080}}).object();
  panel.get<Box>()->stretch();
  panel.get<Box>()->setAnchored({0, 1080});
  panel.add<CanvasGroup>().takesTaps = false;
  CanvasGroup& plate = backing(panel, Words("COMPANION"));
  const bool shop = !serviceSettings(screen.app()).text("page.shop").empty();
  const float first = shop ? 205 : 150, apart = shop ? 140 : 165;
  auto next = [&, y = first](const char* name, const Label& caption) mutable -> Button& {
    Button& made = button(panel, name, {kCentre, {-330, y}, {560, 120}}, caption);
    y -= apart;
    return made;
  };
  Button &tutorials = next("Tutorials", Words("TUTORIALS")), &selectGods = next("SelectGods", Words("SELECT GODS")),
         &logMatch = next("LogMatch", Words("SEE MATCHES")),
         &buyBoardgame = next("BuyBoardGame", Words("BUY BOARD GAME"));
  buyBoardgame.object().setActive(shop);
  Button& back = wayBack(panel, "Back", {kTopLeft, {80, -80}, {100, 100}});
  MainMenuCompanionHelper& helper = sidePanel(
      panel, "CompanionHelper", first, apart,
      {Words("Each god's power in a short video."), Words("Who plays tonight? By chance, by draft or by choice."),
       Words("Keep a record of your matches at the table.")});
  return panel.add<CompanionMainMenu>(CompanionMainMenu::Parts{.m_bgCanvas = veil,
                                                               .m_bgBACKING = plate,
                                                               .m_helpButtonCanvas = helpButton(panel, helper),
                                                               .m_btnTutorials = tutorials,
                                                               .m_btnSelectGods = selectGods,
                                                               .m_btnLogMatch = logMatch,
                                                               .m_btnBack = back,
                                                               .m_btnBuyBoardgame = buyBoardgame,
                                                               .m_btnPlay = play,
                                                               .companionHelper = helper});
}

void addSelectionMenu(Object& screen) {
  Object& panel = stretched(screen, "CompanionSelectionMainMenu");
  panel.get<Box>()->setAnchored({0, 1080});
  panel.add<CanvasGroup>().takesTaps = false;
  Picture& cover = picture(panel, "Background", kWhole, "", {1, 1, 1, 0});  // the other panel's stays dark
  cover.object().get<Box>()->stretch();
  CanvasGroup &veil = faded(cover.object()), &plate = backing(cover.object(), Words("SELECT GODS"));
  // Chosen so that nothing looks out from above on a high screen while the panel is away.
  constexpr float kFirst = -68, kApart = 108;
  const auto way = [&](const char* name, int number, const Label& caption) -> Button& {
    return button(panel, name, {kCentre, {-330, kFirst - kApart * float(number)}, {560, 96}}, caption);
  };
  Button &random = way("Btn_Random", 0, Words("RANDOM")), &draft = way("Btn_Draft", 1, Words("DRAFT")),
         &choose = way("Btn_Choose", 2, Words("CHOOSE"));
  Button& back = wayBack(panel, "Back", {kTopLeft, {80, -80}, {100, 100}});
  const std::pair<const char*, Label> kSets[] = {{"Check_Base", Words("BASE GAME")},
                                                 {"Check_Veltharn", "VELTHARN"},
                                                 {"Check_Promo", "PROMO"},
                                                 {"Check_Hero", Words("HEROES")},
                                                 {"Check_Balanced", Words("BALANCED")}};
  std::vector<Toggle*> toggles;
  for (const auto& [name, caption] : kSets)
    toggles.push_back(&toggle(panel, name, {kCentre, {-330, 282 - 62 * float(toggles.size())}, {520, 60}}, caption));
  MainMenuCompanionHelper& helper =
      sidePanel(panel, "SelectionHelper", kFirst, kApart,
                {Words("Two gods of the ticked sets, well matched if BALANCED is on."),
                 Words("Twelve gods face up: take turns to pick."), Words("Any two gods of the ticked sets.")});
  auto& menu = panel.add<CompanionSelectionMainMenu>(
      CompanionSelectionMainMenu::Parts{.m_bgCanvas = veil,
                                        .m_bgBACKING = plate,
                                        .m_helpButtonCanvas = helpButton(panel, helper),
                                        .m_btnRandom = random,
                                        .m_btnDraft = draft,
                                        .m_btnChoose = choose,
                                        .m_btnBack = back,
                                        .m_explanatoryText = helper});
  for (Toggle* t : toggles) t->changed.add(&menu, [&menu](bool) { menu.UpdateButtonStatus(); });
}

// --- Settings

// Shows which language is spoken, and changes it.
class LanguageButton : public Component {
 public:
  explicit LanguageButton(std::string language) : language_(std::move(language)) {}
  void begin() override {
    object().get<Button>()->pressed.add(this, [this] { ChangeLanguage(language_); });
  }
  void lateFrameStep() override {
    object().get<Picture>()->show(app().language() == language_ ? "button.main" : "button.blue");
  }

 private:
  std::string language_;
};

void addSettings(Object& screen, MenuScript& menu, Button& enable) {
  Object& root = stretched(screen, "SettingsMenu");
  root.add<CanvasGroup>();
  picture(root, "Dim", kWhole, "dim").object().get<Box>()->stretch();
  Object& card = picture(root, "Card", {kCentre, {0, 0}, {900, 720}}, "panel.gold").object();
  text(card, "Heading", {kTop, {0, -80}, {800, 80}}, Words("SETTINGS"), 56, color::kInk, Font::kTitle);
  const auto volume = [&](const char* name, const char* icon, float y) -> Slider& {
    picture(card, icon, {kTop, {-320, y}, {64, 64}}, icon, color::kSoftInk).takesTaps = false;
    return slider(card, name, {kTop, {50, y}, {580, 90}});
  };
  Slider &sounds = volume("sliderSFX", "icon.speaker", -200), &music = volume("sliderMX", "icon.music", -310);
  card.add<VolumeSliders>(VolumeSliders::Parts{.sliderSFX = sounds, .sliderMX = music});
  button(card, "English", {kTop, {-200, -430}, {370, 100}}, "ENGLISH").object().add<LanguageButton>("English");
  button(card, "Italiano", {kTop, {200, -430}, {370, 100}}, "ITALIANO").object().add<LanguageButton>("Italian");
  const bool feedback = !serviceSettings(screen.app()).text("page.feedback").empty();
  Button& tell = button(card, "Feedback", {kBottom, {-200, 110}, {370, 110}}, Words("FEEDBACK"));
  tell.pressed.add(&menu, [&menu] { menu.ShowFeedbackPage(); });
  tell.object().setActive(feedback);
  Button& resume =
      button(card, "btnResume", {kBottom, {feedback ? 200.f : 0, 110}, {370, 110}}, Words("BACK"), "button.main");
  resume.object().add<WayBack>();
  root.add<MainMenuSettingsMenu>(MainMenuSettingsMenu::Parts{.btnEnable = enable, .btnResume = resume});
}

// --- All of it

void build(App& app) {
  auto& menu = *menuCamera(app).get<MenuScript>();
  menu.ButtonPlayClicked = menu.ButtonCompanionClicked = menu.ButtonCreditsClicked = findSprite("button.chosen");
  Object& screen = canvas(app, "Canvas");
  IntroTransition::Pictures pictures = addTitlePictures(screen);
  const MainButtons large = addMainButtons(screen, menu);
  const SmallButtons small = addSmallButtons(screen, menu);
  auto& companion = addCompanionMenu(screen, large.play);
  large.companion.pressed.add(&companion, [&companion] { companion.Enable(); });
  addSelectionMenu(screen);
  addSettings(screen, menu, small.settings);

  Picture& cover = picture(screen, "ModeTransition", kWhole, "", Color::hex(0x96D4E8));
  cover.object().get<Box>()->stretch();
  faded(cover.object());
  cover.object().setLocalScale(0);
  Object& splash = addSplash(screen);
  achievementsPanel(app, small.achievements);
  app.create("Transition")  // last: the panels begin before it
      .add<IntroTransition>(IntroTransition::Parts{.pictures = std::move(pictures),
                                                   .mainButtons = large.layer,
                                                   .m_minorButtonsLayer = small.layer,
                                                   .m_btnSinglePlayer = large.play.object(),
                                                   .m_btnCompanion = large.companion.object(),
                                                   .m_btnMusic = small.settings.object(),
                                                   .m_btnCredits = small.credits.object(),
                                                   .m_btnAchievements = small.achievements.object(),
                                                   .m_psSinglePlayer = large.playBurst,
                                                   .m_psCompanion = large.companionBurst,
                                                   .m_kelvarionLogo = large.logo,
                                                   .m_zelmorLogo = small.publisher,
                                                   .m_zelmorSplash = splash,
                                                   .m_companionMainMenu = companion,
                                                   .picturesAreMissing = titleIsMissing});
  drawCloudsAhead(app);
  if (withDeveloperTools) addDeveloperPanel(app);
}

// A line over every screen that takes no taps; with room for a picture at its left end.
Object& addNotice(Object& o, int order, const Place& place, float picture) {
  o.add<Canvas>().order = order;
  o.add<Box>();
  Object& plate = scenes::picture(o, "Plate", place, "ribbon").object();
  auto& group = plate.add<CanvasGroup>();
  group.opacity = 0, group.takesTaps = false;
  Text& words = text(plate, "Text", {kCentre, {picture / 2, 0}, {place.size.x - 80 - picture, 60}}, "", 34,
                     color::kMarble, Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 24, words.largest = 34;
  return plate;
}

void addExitQuestion(Object& o) {
  using Popup = ApplicationExitConfirmMessagePopup;
  o.add<Box>().stretch();
  o.add<CanvasGroup>();
  auto& popup = o.add<Popup>();
  picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim");  // nothing else can be pressed
  picture(o, "Panel", {kCentre, {0, 0}, {900, 360}}, "panel.gold");
  text(o, "Text", {kCentre, {0, 74}, {800, 130}}, "", 40, color::kInk, Font::kTitle);
  button(o, "Confirm", {kCentre, {-200, -80}, {340, 110}}, Words("EXIT"), "button.main").pressed.add(&popup, [&popup] {
    popup.ConfirmQuit();
  });
  Button& cancel = button(o, "Cancel", {kCentre, {200, -80}, {340, 110}}, Words("CANCEL"));
  cancel.pressed.add(&popup, [&popup] { popup.CancelQuit(); });
  cancel.object().add<WayBack>();
}

}  // namespace

void addMainMenu(App& app) {
  app.addTemplate("SavingNotice", [](Object& o) {
    // Below the game's name: there no screen has anything to press or to read.
    addNotice(o, 100, {kTop, {0, -264}, {1080, 72}}, 0);
  });
  app.addTemplate("TrophyNotice", [](Object& o) {
    Object& plate = addNotice(o, 90, {kTop, {0, -164}, {640, 78}}, 72);
    plate.getInChildren<Text>()->wraps = false;
    picture(plate, "Cup", {kLeft, {64, 0}, {72, 72}}, "GoldActive");
  });
  app.addTemplate("ApplicationExitConfirmMessagePrefab", addExitQuestion);
  app.addScene("MainMenu", build);
}

}  // namespace scenes
