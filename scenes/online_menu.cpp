/*
 * Builds the online panel, the panel for playing with a friend, and the templates for sparks,
 * shine and the search notice. addOnlineMenu lays out the path first, then the rating, the glory
 * meter and the buttons, and hands references to these parts to an OnlineMenu component. The
 * friends' menu needs that component, so it is built afterwards and linked back into it. Parts
 * that appear later start at opacity 0, at scale 0 or moved away. addOnlineMenuTemplates registers
 * the sprites that sparks and shine show by name.
 */
#include "scenes/online_menu.h"

#include "app/online/connection.h"
#include "app/online/private_match_menu.h"
#include "app/shell/back_key.h"
#include "app/shell/search_notice.h"
#include "app/title/menu_script.h"
#include "runtime/tween.h"
#include "runtime/words.h"
#include "scenes/menu_parts.h"
#include "scenes/online_path.h"
#include "scenes/parts.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

constexpr float kUsual = 2;  // units of this canvas in one of the screen

// The empty size is only a start: stretch() then makes the box fill its parent.
Object& whole(Object& parent, const char* name) {
  Object& made = widget(parent, name, {kCentre, {0, 0}, {0, 0}}).object();
  made.get<Box>()->stretch();
  return made;
}

// Adds a new group, so call it once for an object that has none yet. Opacity alone would leave an
// unseen object catching taps; whoever shows it must switch both on again.
CanvasGroup& hidden(Object& o) {
  auto& group = o.add<CanvasGroup>();
  group.opacity = 0;
  group.takesTaps = false;
  return group;
}

// The qualified call picks the general wayBack of the scenes, as lookup finds it there before it
// would turn to the unnamed namespace. At scale 2 the 100 x 100 button covers 200 x 200 of the
// canvas.
Button& wayBack(Object& parent) {
  Button& back = scenes::wayBack(parent, "Back", {kTopLeft, {170, -170}, {100, 100}});
  back.object().setLocalScale(kUsual);
  return back;
}

// --- The panel

Object& addRatingIcon(Object& panel) {
  Object& icon = picture(panel, "RatingIcon", {kCentre, {-900, 250}, {560, 560}}, "medal.1").object();
  picture(icon, "Ground", {kCentre, {0, 0}, {476, 476}}, "ribbon").takesTaps =
      false;  // the enamel is too light to read on
  Text& rating = text(icon, "Rating", {kCentre, {0, 20}, {440, 190}}, "", 150, color::kMarble, Font::kTitle);
  // A long rating shrinks to fit 440 x 190, but not below 60.
  rating.automaticSize = true;
  rating.smallest = 60, rating.largest = 150;
  text(icon, "Label", {kCentre, {0, -110}, {380, 80}}, Words("RATING"), 58, color::kMarble, Font::kTitle);
  Text& change = text(icon, "Change", {kCentre, {0, -182}, {300, 80}}, "", 66, color::kGold, Font::kTextBold);
  rating.object().add<ELODisplay>(rating, change);
  auto& button = icon.add<Button>();
  button.pressed.add(&button, [&button] {
    // Sought at each tap and not while building, so the menu may be made later than this icon.
    // Without a menu nothing happens, and the connection isn't asked for either.
    auto* menu = button.app().findComponent<MenuScript>();
    if (menu && askForConnection(button.app())) menu->ButtonLeaderboard();
  });
  return icon;
}

// The scale applies to the size but not to y. 560 x 150 becomes 1120 x 300, so the buttons at 200
// and -250 have 150 free between them.
Button& mainButton(Object& parent, const char* name, float y, const Label& caption, const char* sprite) {
  Button& made = button(parent, name, {kCentre, {700, y}, {560, 150}}, caption, sprite);
  made.object().setLocalScale(kUsual);
  return made;
}

// --- The panel for friends

Object& addPanelAbove(Object& menu, const char* name, Vec2 size) {
  // Returns the box and not the panel around it: callers fill the box and reach the panel through
  // parent(), to hide it together with its dim. Showing it takes two things, the panel's opacity
  // and the box's scale.
  Object& panel = whole(menu, name);
  picture(panel, "Dim", {kCentre, {0, 0}, {0, 0}}, "dim").object().get<Box>()->stretch();
  Object& box = picture(panel, "Box", {kCentre, {0, 0}, size}, "panel.gold").object();
  box.setLocalScale(0);
  return box;
}

PrivateMatchMenu& addPrivateMatchMenu(Object& screen, OnlineMenu& below) {
  Object& menu = whole(screen, "PrivateMatchMenu");
  // Waits 2900 units above its place, and without taps, until it is brought down.
  menu.get<Box>()->setAnchored({0, 2900});
  menu.add<CanvasGroup>().takesTaps = false;
  Object& card = picture(menu, "Card", {kCentre, {0, 0}, {1100, 700}}, "panel.gold").object();
  card.setLocalScale(kUsual);
  text(card, "Title", {kCentre, {0, 275}, {960, 80}}, Words("PLAY WITH A FRIEND"), 52, color::kInk, Font::kTitle);
  Button& create = button(card, "CreateMatch", {kCentre, {0, 160}, {560, 110}}, Words("CREATE MATCH"), "button.main");
  text(card, "Or", {kCentre, {0, 42}, {900, 60}}, Words("or type the code of your friend's match:"), 34,
       color::kSoftInk);
  TextField& code = textField(card, "Code", {kCentre, {0, -50}, {500, 96}}, say("CODE"));
  code.longest = 60;  // of a pasted line only the digits stay
  Button& join = button(card, "JoinMatch", {kCentre, {0, -190}, {560, 110}}, Words("JOIN MATCH"));
  Button& back = wayBack(menu);

  Object& wrong = addPanelAbove(menu, "CodePanel", {760, 340});
  text(wrong, "Words", {kCentre, {0, 60}, {660, 150}}, Words("This code doesn't exist. Six digits, please."), 38,
       color::kInk, Font::kTextBold);
  Button& close = button(wrong, "Close", {kCentre, {0, -90}, {300, 100}}, "OK", "button.main");
  close.object().add<WayBack>();

  Object& created = addPanelAbove(menu, "CreatePanel", {900, 480});
  text(created, "Words", {kCentre, {0, 150}, {800, 70}}, Words("Your friend types this code:"), 38, color::kInk,
       Font::kTextBold);
  Text& shown = text(created, "Code", {kCentre, {0, 38}, {800, 130}}, "", 110, color::kInk, Font::kTitle);
  Button& cancel = button(created, "Cancel", {kCentre, {0, -140}, {360, 100}}, Words("CANCEL"));
  cancel.object().add<WayBack>();
  return menu.add<PrivateMatchMenu>(PrivateMatchMenu::Parts{.m_btnCreateMatch = create,
                                                            .m_btnJoinMatch = join,
                                                            .m_btnBack = back,
                                                            .m_inputJoin = code,
                                                            .m_onlineMenu = below,
                                                            .m_codeDoesntExistPanel = hidden(*wrong.parent()),
                                                            .m_privateCreatePanel = hidden(*created.parent()),
                                                            .m_codeDoesntExistPanelBtn = close,
                                                            .m_btnCreateCancel = cancel,
                                                            .m_joinCodeText = shown});
}

// --- Little things that move

// Sparks rise from the button's upper edge, as from the fires on the path.
class Spark : public Component {
 public:
  void begin() override { start(rise()); }

 private:
  // Three tweens run at once for one second, then the spark removes its own object, so nobody else
  // has to clear it away. Keep the wait as long as the tweens.
  Sequence rise() {
    // In units of the button: 560 x 150 reaches 280 to each side and 75 up, so a spark starts
    // within its width and just under its upper edge.
    object().setLocalPosition({app().random(-250, 250), 72, 0});
    object().setLocalScale(app().random(0.5f, 1));
    tween::scale(object(), 0.2f, 1);
    tween::localY(object(), object().localPosition().y + app().random(20, 60), 1);
    tween::opacity(object(), 0, 1);
    co_await seconds(1);
    object().destroy();
  }
};

void addSpark(Object& o) {
  o.add<Box>().size = {16, 16};
  o.setLocalScale(0);  // until it begins
  auto& light = o.add<Picture>();
  light.show("online.spark");
  light.keepPixels = true;
  light.takesTaps = false;
  o.add<CanvasGroup>().takesTaps = false;
  o.add<Spark>();
}

void addShine(Object& o) {
  o.add<Box>().size = {2000, 2000};
  o.setLocalScale(0);  // until it begins
  auto& star = o.add<Picture>();
  star.show("online.star");
  star.takesTaps = false;
  o.add<CanvasGroup>().takesTaps = false;
  o.add<ELOShineEffect>();
}

// Each button is 380 wide and 205 from the middle, which leaves 30 between them and 55 to the
// edges of the 900 wide panel.
void addSearchNotice(Object& o) {
  o.add<Box>();
  o.add<CanvasGroup>();
  auto& notice = o.add<SearchNotice>();
  // Has a large size of its own, because the root box isn't stretched as in whole().
  picture(o, "Dim", {kCentre, {0, 0}, {4000, 4000}}, "dim");
  picture(o, "Panel", {kCentre, {0, 0}, {900, 320}}, "panel.gold");
  text(o, "Text", {kCentre, {0, 62}, {820, 110}}, Words("A search is running. Stop it first."), 38, color::kInk,
       Font::kTextBold);
  button(o, "StopSearch", {kCentre, {-205, -70}, {380, 110}}, Words("STOP SEARCH"), "button.main")
      .pressed.add(&notice, [&notice] { notice.StopSearch(); });
  Button& cancel = button(o, "Cancel", {kCentre, {205, -70}, {380, 110}}, Words("CANCEL"));
  cancel.pressed.add(&notice, [&notice] { notice.Cancel(); });
  cancel.object().add<WayBack>();
}

}  // namespace

OnlineMenu& addOnlineMenu(Object& screen, Picture& blocker) {
  Object& menu = whole(screen, "OnlineMenu");
  auto& own = menu.add<CanvasGroup>();
  Object& all = whole(menu, "OnlineBackground");
  Box& content = widget(all, "ProgressPath", {kBottom, {0, 0}, {kPathWide, kPathHigh}});
  // With the pivot in the middle of the lower edge, {0, 0} sets the path's foot on the lower edge
  // of the screen and lets it extend upwards. Moving the content down shows the higher stops.
  content.pivot = {0.5f, 0};
  content.setAnchored({0, 0});
  addOnlinePath(content.object());

  Object& icon = addRatingIcon(all);
  Object& glory = widget(all, "Glory", {kCentre, {-900, -420}, {1200, 208}}).object();
  gloryMeter(glory).setLocalScale(1.5f);
  // A group of their own lets the two main buttons fade while the path, the rating and the way
  // back stay.
  Object& buttons = whole(all, "OnlineButtons");
  Button& find = mainButton(buttons, "FindMatch", 200, Words("FIND MATCH"), "button.main");
  Button& friends = mainButton(buttons, "PrivateMatch", -250, Words("PRIVATE MATCH"), "button.blue");
  Button& back = wayBack(all);

  // A child of the screen and not of the menu, so the menu's groups don't fade it.
  Picture& blackout = picture(screen, "Blackout", {kCentre, {0, 0}, {0, 0}}, "", {0, 0, 0});
  blackout.object().get<Box>()->stretch();
  auto& panel = menu.add<OnlineMenu>(OnlineMenu::Parts{.own = own,
                                                       .m_bgCanvas = hidden(all),
                                                       .m_btnFindMatch = find,
                                                       .m_btnPrivateMatch = friends,
                                                       .m_btnBack = back,
                                                       .m_blackout = hidden(blackout.object()),
                                                       .m_scrollContent = content,
                                                       .m_UIButtonElements = hidden(buttons),
                                                       .m_ELOIcon = icon,
                                                       .m_raycastBlocker = blocker});
  // Not yet set while OnlineMenu is being constructed, so its constructor can't use it.
  panel.m_privateMatchMenu = addPrivateMatchMenu(screen, panel);
  return panel;
}

void addOnlineMenuTemplates(App& app) {
  // Radii come from the width alone: 16 wide gives a glow of radius 8 round a core of 4.
  addSprite("online.spark", [](Painter& p, Rect r, Color tint) {
    p.disc(r.centre(), r.width / 2, Color::hex(0xFFB84A).fade(0.45f) * tint);
    p.disc(r.centre(), r.width / 4, Color::hex(0xFFF2C8) * tint);
  });
  addSprite("online.star", [](Painter& p, Rect r, Color tint) { Pen(p, r, tint).star({0, 0}, 1); });
  // Objects are made from templates by these names, so a name changed here must change there too.
  app.addTemplate("PandoraBoxSmokePrefab", addSpark);
  app.addTemplate("ELOShinePrefab", addShine);
  app.addTemplate("SearchOngoing", addSearchNotice);
}

}  // namespace scenes
