#include "scenes/versus_panels.h"

#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

CharacterSelectVersusPanels& versusPanels(App& app, bool inMatch) {
  Object& screen = canvas(app, "CanvasVersusPanels", 20);
  Object& root = picture(screen, "VersusPanels", {kCentre, {0, 0}, {1920, 1080}}, "versus").object();
  root.get<Box>()->stretch();
  root.add<CanvasGroup>();
  auto& panels = root.add<CharacterSelectVersusPanels>();
  panels.setupOnLoad = panels.disableAfterLoad = inMatch;
  for (int player : {0, 1}) {
    const float x = player == 0 ? -480.f : 480.f;
    CharacterSelectVersusPanels::Side& side = player == 0 ? panels.player1 : panels.player2;
    side.back = picture(root, player == 0 ? "player1Back" : "player2Back", {kCentre, {x, 130}, {440, 440}},
                        player == 0 ? "medal.1" : "medal.2");
    Text& shadow = text(root, player == 0 ? "player1Name" : "player2Name", {kCentre, {x + 3, -163}, {760, 90}}, "", 60,
                        {0, 0, 0, 0.4f}, Font::kTitle);
    text(shadow.object(), "Name", {kCentre, {-3, 3}, {760, 90}}, "", 60, color::kMarble, Font::kTitle);
    side.name = shadow;
    Text& words = page(root, player == 0 ? "player1Desc" : "player2Desc", {kCentre, {x, -340}, {760, 270}},
                       color::kMarble, 0.38f);
    words.vertical = 1;
    side.description = words;
  }
  Picture& emblem = picture(root, "versusParticle", {kCentre, {0, 130}, {260, 260}}, "versus.emblem");
  emblem.object().setLocalScale(0.5f);
  emblem.object().add<CanvasGroup>();
  panels.versusParticle = emblem;
  return panels;
}

}  // namespace scenes
