/*
 * Builds the screen shown while the opponent is still to come: a dimmed layer with a card, a line
 * of text and a cancel button, which are then handed to OlderRoom on the layer itself.
 */
#include "scenes/online_room.h"

#include "app/online/older_room.h"
#include "app/shell/back_key.h"
#include "match/catalogue/settings.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

void addOlderRoom(Object& screen) {
  setting::loadingCanvas = setting::Loading::None;  // no picture of two gods: they aren't known yet
  Object& all = widget(screen, "OlderRoom", {kCentre, {0, 0}, {0, 0}}).object();
  all.get<Box>()->stretch();
  picture(all, "Dim", {kCentre, {0, 0}, {0, 0}}, "dim").object().get<Box>()->stretch();
  Object& card = picture(all, "Card", {kCentre, {0, 0}, {900, 340}}, "panel.gold").object();
  Text& words = text(card, "Words", {kCentre, {0, 60}, {800, 150}}, "", 40, color::kInk, Font::kTextBold);
  Button& cancel = button(card, "Cancel", {kCentre, {0, -90}, {360, 100}}, Words("CANCEL"));
  cancel.object().add<WayBack>();
  // Comes last because Parts refers to the finished text and button.
  all.add<OlderRoom>(OlderRoom::Parts{.all = all.add<CanvasGroup>(), .words = words, .cancel = cancel});
}

}  // namespace scenes
