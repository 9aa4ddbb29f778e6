#include "scenes/versus_panels.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/shell/back_key.h"
#include "scenes/particle_presets.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

// Below the emblem; on a low screen, where the names stand right there, above it.
class HintPlace : public Component {
 public:
  void frameStep() override {
    Box& box = *object().get<Box>();
    const Vec2 place{0, app().screenHeight() < 1050 ? 186.f : -80.f};
    if (box.anchored().y != place.y) box.setAnchored(place);
  }
};

// The god is as large as keeps his face above his name. Player 2's stays on his side of the slanting line; player 1's
// lies under it.
class GodPlace : public Component {
 public:
  GodPlace(Picture& god, int player) : god_(god), player_(player) {}
  void awaken() override { fit(); }
  void frameStep() override { fit(); }

 private:
  void fit() {
    const float height = app().screenHeight();
    if (std::exchange(fitsHeight_, height) == height) return;
    const float scale = std::min(1.f, height / 1250), middle = 800 * scale;  // it lies below the upper edge
    const Vec2 size = Vec2{1060, 1790} * scale;
    // Arms reach the edge of the screen; what reaches beyond him, such as wings, ends at the line only.
    const float aside = std::max(player_ == 0 ? 440.f : 490.f, (App::kScreenWidth - size.x) / 2), wings = size.x * 0.7f;
    Box& box = *object().get<Box>();
    box.size = size + Vec2{wings, 0};
    box.setAnchored({player_ == 0 ? -aside : aside, -middle});
    const float lean = 0.12f * App::kScreenWidth / height;
    if (player_ == 1) god_.cuts = {{1, -lean, aside - lean * (height / 2 - middle)}};
  }

  Picture& god_;
  int player_;
  float fitsHeight_ = 0;
};

constexpr float kNameUp = 378, kWordsUp = 178, kWordsHigh = 312;  // from the lower edge

// On a low screen names and powers lie lower, as far as both powers leave room: faces stay free.
class WordsPlace : public Component {
 public:
  explicit WordsPlace(CharacterSelectVersusPanels& panels) : panels_(panels) {}
  void frameStep() override {
    float high = 0;
    for (const auto* side : sides()) high = std::max(high, side->description->extent().y * kFiner);
    const float lower = std::clamp((1080 - app().screenHeight()) * 0.4f, 0.f, std::max(0.f, kWordsHigh - high));
    if (std::exchange(lower_, lower) == lower) return;
    for (const auto* side : sides()) {
      put(side->name->object(), kNameUp - lower);
      put(*side->description->object().parent(), kWordsUp - lower);
    }
  }

  static constexpr float kFiner = 0.38f;  // the powers' letters

 private:
  std::array<const CharacterSelectVersusPanels::Side*, 2> sides() const { return {&panels_.player1, &panels_.player2}; }
  static void put(Object& words, float up) {
    Box& box = *words.get<Box>();
    box.setAnchored({box.anchored().x, up});
  }

  CharacterSelectVersusPanels& panels_;
  float lower_ = 0;
};

// The god stands on his colour; name and power lie over his feet.
CharacterSelectVersusPanels::Side addSide(Object& root, int player) {
  const std::string n = "player" + std::to_string(player + 1);
  const float x = player == 0 ? -480.f : 480.f;
  CharacterSelectVersusPanels::Side side;
  Picture& god = picture(root, n + "Back", {kTop, {0, 0}, {0, 0}}, "");
  god.keepPixels = true;
  god.object().add<GodPlace>(god, player);
  god.object().setSiblingIndex(player == 0 ? 0 : 2);  // before his own colour, behind the foot of the picture
  side.back = god;

  Text& shadow = text(root, n + "Name", {kBottom, {x, kNameUp}, {800, 100}}, "", 76, {0, 0, 0, 0.5f}, Font::kTitle);
  Text& name = text(shadow.object(), "Name", {kCentre, {-3, 4}, {800, 100}}, "", 76, color::kMarble, Font::kTitle);
  for (Text* line : {&shadow, &name}) line->oneLine = true, line->smallest = 50;  // Castore e Polluce
  side.name = shadow;
  Text& words = page(root, n + "Desc", {kBottom, {x, kWordsUp}, {860, kWordsHigh}}, color::kMarble, WordsPlace::kFiner);
  words.largest = 80;
  words.vertical = 1;
  side.description = words;
  return side;
}

}  // namespace

CharacterSelectVersusPanels& versusPanels(App& app, bool inMatch) {
  CharacterSelectVersusPanels& panels = versusPanelsOn(canvas(app, "CanvasVersusPanels", 20), "VersusPanels");
  panels.setupOnLoad = panels.disableAfterLoad = inMatch;
  auto& anywhere = panels.object().add<Button>();
  anywhere.pressedTint = anywhere.normalTint;  // the whole screen stays where it is
  anywhere.pressed.add(&panels, [&panels] { panels.goOn(); });
  if (!inMatch) return panels;
  panels.object().add<WayBack>();
  // It trails this behind itself when it slides away: who still taps there means the picture, not the board.
  picture(panels.object(), "Train", {kBottom, {0, -1500}, {1920, 3000}}, "", {1, 1, 1, 0});
  return panels;
}

CharacterSelectVersusPanels& versusPanelsOn(Object& screen, std::string name) {
  Object& root = picture(screen, std::move(name), {kCentre, {0, 0}, {1920, 1080}}, "versus.left").object();
  root.get<Box>()->stretch();
  root.add<CanvasGroup>();
  auto& panels = root.add<CharacterSelectVersusPanels>();

  picture(root, "Player2Half", {kCentre, {0, 0}, {1920, 1080}}, "versus.right").object().get<Box>()->stretch();
  Box& foot = widget(root, "Foot", {kBottom, {0, 285}, {0, 570}});
  foot.anchorLow.x = 0, foot.anchorHigh.x = 1;
  foot.object().add<Picture>().show("versus.foot");
  panels.player1 = addSide(root, 0);
  panels.player2 = addSide(root, 1);
  root.add<WordsPlace>(panels);

  Object& sparks = widget(root, "Sparks", {kCentre, {0, 60}, {0, 0}}).object();
  sparks.setLocalScale(5);
  ParticleSystem& burst = preset::addParticles(sparks, preset::burst(), preset::kGold);
  burst.playWhenShown = burst.looping = burst.removesItself = false;
  panels.particles = {burst};
  Picture& emblem = picture(root, "versusParticle", {kCentre, {0, 60}, {340, 340}}, "versus.emblem");
  emblem.object().setLocalScale(0.5f);
  emblem.object().add<CanvasGroup>();
  panels.versusParticle = emblem;
  Object& ribbon = picture(root, "HintRibbon", {kCentre, {0, -80}, {400, 62}}, "ribbon").object();
  ribbon.add<HintPlace>();
  Text& hint = text(ribbon, "Hint", {kCentre, {0, 1}, {360, 44}}, "", 30, color::kMarble, Font::kTitle);
  hint.oneLine = true;
  panels.hint = hint;
  return panels;
}

}  // namespace scenes
