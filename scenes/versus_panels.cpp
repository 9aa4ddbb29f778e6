#include "scenes/versus_panels.h"

#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

// The god stands on his colour; name and power lie over his feet.
CharacterSelectVersusPanels::Side addSide(Object& root, int player) {
  const std::string n = "player" + std::to_string(player + 1);
  const float x = player == 0 ? -480.f : 480.f;
  CharacterSelectVersusPanels::Side side;
  Picture& god = picture(root, n + "Back", {kTop, {x, -760}, {960, 1620}}, "");
  god.keepPixels = true;
  god.object().setSiblingIndex(std::size_t(player));  // both behind the foot of the picture
  side.back = god;

  Text& shadow = text(root, n + "Name", {kBottom, {x, 300}, {800, 100}}, "", 76, {0, 0, 0, 0.5f}, Font::kTitle);
  text(shadow.object(), "Name", {kCentre, {-3, 4}, {800, 100}}, "", 76, color::kMarble, Font::kTitle);
  side.name = shadow;
  // The second one begins with another empty line.
  Text& words = page(root, n + "Desc", {kBottom, {x, player == 0 ? 145.f : 188.f}, {800, 250}}, color::kMarble, 0.38f);
  words.vertical = 1;
  side.description = words;
  return side;
}

}  // namespace

CharacterSelectVersusPanels& versusPanels(App& app, bool inMatch) {
  CharacterSelectVersusPanels& panels = versusPanelsOn(canvas(app, "CanvasVersusPanels", 20), "VersusPanels");
  panels.setupOnLoad = panels.disableAfterLoad = inMatch;
  return panels;
}

CharacterSelectVersusPanels& versusPanelsOn(Object& screen, std::string name) {
  Object& root = picture(screen, std::move(name), {kCentre, {0, 0}, {1920, 1080}}, "versus").object();
  root.get<Box>()->stretch();
  root.add<CanvasGroup>();
  auto& panels = root.add<CharacterSelectVersusPanels>();

  Box& foot = widget(root, "Foot", {kBottom, {0, 240}, {0, 480}});
  foot.anchorLow.x = 0, foot.anchorHigh.x = 1;
  foot.object().add<Picture>().show("versus.foot");
  panels.player1 = addSide(root, 0);
  panels.player2 = addSide(root, 1);

  Picture& emblem = picture(root, "versusParticle", {kCentre, {0, 60}, {340, 340}}, "versus.emblem");
  emblem.object().setLocalScale(0.5f);
  emblem.object().add<CanvasGroup>();
  panels.versusParticle = emblem;
  return panels;
}

}  // namespace scenes
