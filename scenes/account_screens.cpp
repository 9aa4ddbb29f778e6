#include "scenes/account_screens.h"

#include <map>

#include "app/online/connection.h"
#include "app/online/ratings.h"
#include "app/shell/back_key.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/campaign.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "runtime/words.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kWide = 1640;

struct Page {
  Box* list;  // its height is still to be set
  ScrollView* view;
};

Page addPage(Object& o, const Label& title) {
  auto& screen = o.add<Canvas>();
  screen.order = 500;
  screen.place();
  sky(o, Hour::kNight);
  text(o, "Title", {kTop, {0, -80}, {1100, 90}}, title, 60, color::kMarble, Font::kTitle);
  Box& frame = widget(o, "View", {kCentre, {0, -70}, {kWide, -180}});
  frame.anchorLow.y = 0, frame.anchorHigh.y = 1;
  frame.object().add<Picture>().tint = {1, 1, 1, 0};  // it can be dragged everywhere
  Box& list = widget(frame.object(), "List", {kTop, {0, 0}, {kWide, 100}});
  list.pivot = {0.5f, 1};
  list.setAnchored({0, 0});
  auto& view = frame.object().add<ScrollView>();
  view.content = list;
  view.fade = 60;
  Button& back = wayBack(o, "Back", {kTopLeft, {85, -80}, {100, 100}});
  back.pressed.add(&view, [&o] { o.destroy(); });
  return {&list, &view};
}

// --- Signed in on another device

void addPlayHereQuestion(Object& o) {
  o.add<Box>();
  o.add<CanvasGroup>();
  auto& question = o.add<PlayHereQuestion>();
  picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim");  // nothing else can be pressed
  picture(o, "Panel", {kCentre, {0, 0}, {1000, 420}}, "panel.gold");
  text(o, "Title", {kCentre, {0, 118}, {900, 70}}, Words("PLAY ONLINE HERE?"), 44, color::kInk, Font::kTitle);
  text(o, "Text", {kCentre, {0, 30}, {880, 110}},
       Words("You have signed in on another device. Only one at a time can play online: a match there would end."), 34,
       color::kInk);
  button(o, "PlayHere", {kCentre, {-220, -110}, {380, 110}}, Words("PLAY HERE"), "button.main")
      .pressed.add(&question, [&question] { question.PlayHere(); });
  Button& later = button(o, "Later", {kCentre, {220, -110}, {380, 110}}, Words("NOT NOW"));
  later.pressed.add(&question, [&question] { question.Later(); });
  later.object().add<WayBack>();
}

// --- Trophies

constexpr float kRow = 140;

Object& addRow(Box& list, int index, const std::string& key, const std::string& name, const std::string& feat) {
  Object& row =
      picture(list.object(), "Row " + key, {kTop, {0, -kRow * (float(index) + 0.5f)}, {kWide, kRow - 14}}, "panel")
          .object();
  Text& heading = text(row, "Name", {kLeft, {335, 0}, {380, 70}}, name, 38, color::kInk, Font::kTitle);
  heading.align = Align::kLeft;
  heading.automaticSize = true;
  heading.smallest = 24, heading.largest = 38;
  Text& words = text(row, "Feat", {kLeft, {930, 0}, {760, 110}}, feat, 32, color::kSoftInk);
  words.align = Align::kLeft;
  words.automaticSize = true;
  words.smallest = 22, words.largest = 32;
  return row;
}

// Gold before silver, as on a god's own page.
void addCup(Object& row, bool gold, bool earned) {
  const char* sprite = gold ? earned ? "GoldActive" : "GoldInctive" : earned ? "SilverActive" : "SilverInactive";
  Picture& cup = picture(row, gold ? "Gold" : "Silver", {kRight, {gold ? -190.f : -75.f, 0}, {104, 104}}, sprite);
  cup.keepPixels = true;
  cup.takesTaps = false;
}

void addTrophies(Object& o) {
  const Page page = addPage(o, Words("ACHIEVEMENTS"));
  constexpr float kHead = 84;
  auto& frame = *page.view->object().get<Box>();
  frame.size.y -= kHead;
  frame.setAnchored(frame.anchored() - Vec2{0, kHead / 2});
  Text& head = text(o, "Head", {kTop, {0, -186}, {kWide, 80}},
                    say("Gold: the last match of a god's island in the Odyssey.\nSilver: the god's own feat, in the "
                        "Odyssey or in a public online match."),
                    32, color::kMarble);
  head.align = Align::kCentre;
  int rows = 0;
  std::map<std::string, const CharacterSelectData*> byName;
  for (const CharacterSelectData& entry : GodList().data) byName[entry.shownName()] = &entry;
  for (const auto& [name, entry] : byName) {
    const auto god = findGod(&GodNames::list, entry->name);
    if (!god || namesOf(*god).achievement.empty()) continue;
    Object& row = addRow(*page.list, rows++, entry->name, name, entry->SilverAchievement);
    Picture& emblem = picture(row, "Emblem", {kLeft, {75, 0}, {104, 104}}, "Podium " + entry->name);
    emblem.keepPixels = true;
    emblem.takesTaps = false;
    if (const CampaignNode* node = campaign::nodeOf(*god)) addCup(row, true, campaign::hasTrophy(*node));
    addCup(row, false, HasGodAchievement(false, entry->name));
  }
  for (const GreatAchievement& great : greatAchievements())
    addCup(addRow(*page.list, rows++, great.name.english(), say(great.name), say(great.feat)), true,
           setting::achievement(great.key)());
  page.list->size.y = kRow * float(rows);
}

// --- Ratings

void addRatingRow(Object& o) {
  asWidget(o, {kTop, {0, 0}, {1000, 76}});
  o.add<Picture>();
  const auto column = [&](const char* name, float x, float wide, Align align) {
    Text& made = text(o, name, {kCentre, {x, 0}, {wide, 60}}, "", 36, color::kInk, Font::kTextBold);
    made.align = align;
    made.plain = made.oneLine = true;
  };
  column("Rank", -400, 120, Align::kRight);
  column("Name", 0, 600, Align::kLeft);
  column("Rating", 390, 150, Align::kRight);
}

void addRatings(Object& o) {
  const Page page = addPage(o, Words("RATINGS"));
  Text& message = text(o, "Message", {kCentre, {0, 0}, {1200, 200}}, "", 44, color::kMarble, Font::kTextBold);
  o.add<Ratings>(Ratings::Parts{.message = message, .list = *page.list, .view = *page.view});
}

}  // namespace

void addAccountScreens(App& app) {
  addSkies();
  app.addTemplate("PlayHereQuestion", addPlayHereQuestion);
  app.addTemplate("Trophies", addTrophies);
  app.addTemplate("Ratings", addRatings);
  app.addTemplate("RatingRow", addRatingRow);
}

}  // namespace scenes
