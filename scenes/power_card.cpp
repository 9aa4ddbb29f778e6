#include "scenes/power_card.h"

#include "app/shell/back_key.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

PowerCard& addPowerCard(Object& screen) {
  Picture& all = picture(screen, "PowerCard", {kCentre, {0, 0}, {1920, 1080}}, "dim");  // takes every tap
  Object& root = all.object();
  root.get<Box>()->stretch();
  root.add<CanvasGroup>();

  Picture& panel = picture(root, "Panel", {kCentre, {0, 0}, {1200, 740}}, "panel");
  Picture& medal = picture(panel.object(), "Medal", {kTopLeft, {120, -110}, {150, 150}}, "");
  Text& whose = text(panel.object(), "Whose", {kTop, {80, -64}, {900, 36}}, "", 28, color::kSoftInk, Font::kTextBold);
  Text& name = text(panel.object(), "Name", {kTop, {80, -118}, {900, 72}}, "", 56, color::kInk, Font::kTitle);
  Text& words = page(panel.object(), "Words", {kTop, {0, -435}, {1080, 480}}, color::kInk, 0.4f);
  for (Text* line : {&whose, &name, &words}) line->align = Align::kLeft;
  words.vertical = 1;
  text(panel.object(), "Hint", {kBottom, {0, 34}, {900, 34}}, Words("TAP TO CLOSE"), 24, color::kSoftInk,
       Font::kTextBold);
  for (Picture* part : {&panel, &medal}) part->takesTaps = false;

  auto& card = root.add<PowerCard>(
      PowerCard::Parts{.panel = panel, .medal = medal, .whose = whose, .name = name, .words = words});
  root.add<Button>().pressed.add(&card, [&card] { card.close(); });
  root.add<WayBack>();
  root.setActive(false);
  return card;
}

}  // namespace scenes
