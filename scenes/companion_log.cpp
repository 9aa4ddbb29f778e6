#include "scenes/companion_log.h"

#include <algorithm>

#include "app/companion/companion_log.h"
#include "app/companion/log_question.h"
#include "app/shell/back_key.h"
#include "match/catalogue/developer.h"
#include "runtime/words.h"
#include "scenes/companion_parts.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr Vec2 kEntry{900, 350};

void addEntry(Object& o) {
  o.add<Box>().size = kEntry;
  Object& card = picture(o, "Card", {kCentre, {0, 0}, kEntry}, "panel").object();
  const GodTile winner = godTile(card, "Winner", {-325, 32}, 250, "frame_yellow");
  const GodTile loser = godTile(card, "Loser", {325, 32}, 250, "frame_white");
  const auto name = [&](const char* object, float x) -> Text& {
    Text& made = text(card, object, {kCentre, {x, -130}, {206, 50}}, "", 32, color::kInk, Font::kTextBold);
    made.plain = made.oneLine = true;
    made.smallest = 22;
    return made;
  };
  text(card, "Won", {kCentre, {-115, 130}, {200, 40}}, Words("WINNER"), 28, color::kDarkTerracotta, Font::kTitle)
      .align = Align::kLeft;
  std::array<Ref<Picture>, 5> rating;
  const auto pictures = stars(card, {kCentre, {0, 68}, {66, 66}}, 76);
  for (std::size_t i = 0; i < rating.size(); ++i) rating[i] = *pictures[i];
  Slider& gauge = balance(card, "Gauge", {kCentre, {0, -22}, {370, 78}});
  gauge.interactable = false;
  gauge.disabledTint = {};
  Button& clear = button(card, "Clear", {kCentre, {0, -114}, {230, 90}}, Words("DELETE"));
  o.add<CompanionLogContent>(CompanionLogContent::Parts{.winner = winner.god,
                                                        .loser = loser.god,
                                                        .winnersName = name("Player1NameData", -325),
                                                        .losersName = name("Player2NameData", 325),
                                                        .balance = gauge,
                                                        .stars = rating,
                                                        .clear = clear});
}

void addQuestion(Object& o) {
  o.add<Box>();
  o.add<CanvasGroup>();
  auto& popup = o.add<ClearLogConfirmMessagePopup>();
  picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim");  // nothing else can be pressed
  picture(o, "Panel", {kCentre, {0, 0}, {1000, 420}}, "panel.gold");
  text(o, "Text", {kCentre, {0, 130}, {900, 80}}, "", 44, color::kInk, Font::kTitle).oneLine = true;
  Text& about = text(o, "About", {kCentre, {0, 34}, {900, 100}}, "", 34, color::kInk, Font::kTextBold);
  about.plain = about.automaticSize = true;
  about.smallest = 22, about.largest = 34;
  button(o, "Confirm", {kCentre, {-200, -110}, {340, 110}}, "", "button.main").pressed.add(&popup, [&popup] {
    popup.ConfirmClearLog();
  });
  Button& no = button(o, "Cancel", {kCentre, {200, -110}, {340, 110}}, Words("CANCEL"));
  no.pressed.add(&popup, [&popup] { popup.CancelClearLog(); });
  no.object().add<WayBack>();
}

void build(App& app) {
  Object& camera = menuCamera(app);
  Object& screen = canvas(app, "Canvas");
  Picture& sea = picture(screen, "Background", {kCentre, {0, 0}, {1920, 1080}}, "godselect.sea");
  sea.keepPixels = true;
  sea.object().get<Box>()->stretch();

  constexpr float kFoot = 140;
  const bool hasRoom = app.screenHeight() > 1000;  // for a title
  if (hasRoom)
    text(screen, "Title", {kTop, {0, -70}, {1400, 90}}, Words("MATCHES AT THE TABLE"), 60, color::kInk, Font::kTitle);
  Object& slots = widget(screen, "Slots", {kCentre, {0, (kFoot - (hasRoom ? 120.f : 0.f)) / 2}, {0, 0}}).object();
  // Smaller on a low screen, which leaves room for the way back beside them.
  constexpr float kAllHigh = 2 * kEntry.y + 40;
  slots.setLocalScale(hasRoom ? 1 : std::min(0.88f, (app.screenHeight() - kFoot) / kAllHigh));
  CompanionLog::Parts parts{
      .slots = {},
      .page = text(screen, "Page", {kBottom, {0, 76}, {160, 90}}, "1/1", 44, color::kMarble, Font::kTitle),
      .empty = picture(slots, "Empty", {kCentre, {0, 0}, {1240, 200}}, "panel.gold"),
      .next = iconButton(screen, "Next", {kBottom, {150, 76}, {100, 100}}, "icon.right"),
      .previous = iconButton(screen, "Previous", {kBottom, {-150, 76}, {100, 100}}, "icon.left"),
      .log = button(screen, "Log", {kBottomRight, {-250, 76}, {420, 108}}, Words("LOG MATCH"), "button.main"),
      .back = wayBack(screen, "Back", {kTopLeft, hasRoom ? Vec2{85, -85} : Vec2{72, -76}, {100, 100}}),
      .deleteAll = {}};
  if (withDeveloperTools)
    parts.deleteAll = button(screen, "DeleteAll", {kBottomLeft, {310, 76}, {300, 96}}, say("DELETE ALL"));
  text(parts.empty->object(), "Words", {kCentre, {0, 0}, {1160, 160}},
       Words("No matches yet. Play one at the table, then log it."), 44, color::kInk, Font::kTextBold);
  const float x = kEntry.x / 2 + 14, y = kEntry.y / 2 + 9;
  const Vec2 middles[] = {{-x, y}, {x, y}, {-x, -y}, {x, -y}};
  for (std::size_t i = 0; i < parts.slots.size(); ++i)
    parts.slots[i] = widget(slots, "Slot" + std::to_string(i + 1), {kCentre, middles[i], kEntry}).object();
  camera.add<CompanionLog>(parts);
}

}  // namespace

void addCompanionLog(App& app) {
  addCompanionSprites();
  app.addTemplate("CompanionLogContent", addEntry);
  app.addTemplate("ClearLogConfirmMessagePrefab", addQuestion);
  app.addScene("CompanionLog", build);
}

}  // namespace scenes
