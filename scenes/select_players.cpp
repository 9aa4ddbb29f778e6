#include "scenes/select_players.h"

#include "app/setup/score_tables.h"
#include "app/setup/select_players.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "runtime/words.h"
#include "scenes/god_emblems.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

void addSetUpSprites() {
  addSprite("setup.person", [](Painter& p, Rect r, Color tint) {
    Pen pen(p, r, color::kMarble * tint);
    pen.disc({0, 0.36f}, 0.34f);
    pen.area({{-0.66f, -0.72f}, {-0.52f, -0.2f}, {-0.22f, -0.02f}, {0.22f, -0.02f}, {0.52f, -0.2f}, {0.66f, -0.72f}});
  });
  addSprite("setup.die", [](Painter& p, Rect r, Color tint) {
    Pen pen(p, r, color::kMarble * tint);
    drawEmblem(God::Random, pen);
  });
  addSprite("setup.color", [](Painter& p, Rect r, Color tint) { drawButton(p, r, color::kMarble, tint); });
}

// --- The cards. They lie behind everything else, switched off.

void addCard(Object& screen, Cards& cards, int number) {
  const auto god = findGod(&GodNames::card, Cards::AssignName(number));
  if (!god) return;
  const CharacterSelectData& entry = entryOf(*god);
  constexpr Vec2 kCard{480, 480 * GodCarousel::kRatio};
  Object& o = screen.app().create(*god == God::Mortal ? "Human" : entry.name, &screen);
  o.setTag("Card");
  asWidget(o, {kTopLeft, {0, 0}, kCard});
  auto& face = o.add<Picture>();
  face.show("panel");
  Picture& portrait = picture(o, "Portrait", {kTop, {0, -335}, {440, 440 * 403.f / 281}}, entry.selectPortrait);
  for (Picture* part : {&face, &portrait}) part->keepPixels = true, part->takesTaps = false;
  text(o, "Name", {kBottom, {0, 82}, {410, 90}}, entry.shownName(), 56, color::kInk, Font::kTitle).oneLine = true;
  o.setActive(false);
  cards.GodCards.emplace_back(&o);
  cards.Names.push_back(o.name());
  cards.Descriptions.push_back(Cards::AssignDescription(number));
  ++cards.size;
}

// --- The seats

// Its picture is seen while it is off, a person while it is on.
Toggle& pictureToggle(Object& screen, std::string name, const Place& place, std::string_view off) {
  Object& made = picture(screen, std::move(name), place, "button.round").object();
  picture(made, "Background", {kCentre, {0, 0}, place.size * 0.74f}, off).takesTaps = false;
  Picture& person = picture(made, "Person", {kCentre, {0, 0}, place.size * 0.6f}, "setup.person");
  person.takesTaps = false;
  auto& control = made.add<Toggle>();
  control.mark = person;
  control.setWithoutNotify(true);
  return control;
}

// Of a column of pictures that could mean anything.
void addHeading(Object& first, const Words& words) {
  text(first, "Heading", {kCentre, {0, 98}, {134, 72}}, words, 28, color::kMarble, Font::kTextBold).shadow =
      color::kNight;
}

// On the upper corner of what must change before the match can start.
Picture& addTag(Object& field, std::string name, const Words& words) {
  Picture& tag = picture(field, std::move(name), {kTopRight, {-54, 0}, {116, 36}}, "button.main");
  tag.takesTaps = false;
  text(tag.object(), "Words", {kCentre, {0, 0}, {100, 32}}, words, 22, color::kMarble, Font::kTextBold);
  return tag;
}

SelectPlayers::Seat addSeat(Object& screen, int number) {
  const std::string player = "Player" + std::to_string(number);
  const bool table = setting::companion();  // then the names stand in a row below the cards
  const float y = -290 - 130 * float(number - 1);
  const Place row = table                    ? Place{kBottom, {0, 0}, {590, 96}}
                    : setting::multiplayer() ? Place{kTop, {-512, y}, {816, 122}}
                                             : Place{kTop, {-90, y}, {1660, 122}};
  SelectPlayers::Seat seat;
  Object& ribbon = picture(screen, player + "Row", row, "ribbon").object();
  seat.row = ribbon.get<Box>();
  const Place name = table ? Place{kCentre, {0, 0}, {500, 80}} : Place{kLeft, {242, 0}, {410, 100}};
  seat.label = text(ribbon, player, name, "", 42, color::kMarble, Font::kTitle);
  seat.label->oneLine = true;
  const std::string hint = say("Player {}", {std::to_string(number)});
  seat.name = textField(screen, player + "Name", {kTop, {-290, y}, {330, 80}}, hint);
  seat.name->longest = 40;
  seat.color = button(screen, player + "Color", {kTop, {-20, y}, {170, 84}}, Words("COLOUR"));
  seat.cpu = pictureToggle(screen, player + "CPU", {kTop, {140, y}, {104, 104}}, "CPU1");
  seat.level = seat.cpu->object().child("Background")->get<Picture>();
  seat.godChoice = pictureToggle(screen, player + "GodChoice", {kTop, {268, y}, {104, 104}}, "setup.die");
  seat.die = seat.godChoice->object().child("Background")->get<Picture>();
  if (number == 1) {
    addHeading(seat.cpu->object(), Words("WHO\nPLAYS?"));
    addHeading(seat.godChoice->object(), Words("WHO\nCHOOSES?"));
  }
  seat.selectGod = button(screen, player + "SelectGod", {kTop, {520, y}, {350, 84}}, Words("CHOOSE A GOD"));
  seat.sameName = addTag(seat.name->object(), "SameName", Words("SAME"));
  seat.sameColor = addTag(seat.color->object(), "SameColor", Words("SAME"));
  seat.noGod = addTag(seat.selectGod->object(), "NoGod", Words("MISSING"));
  return seat;
}

void addBoards(Object& screen, Object& controller) {
  const auto column = [&](const char* name, float x) -> Text& {
    Text& made = text(screen, name, {kTop, {x, -640}, {700, 560}}, "", 26, color::kMarble, Font::kTextBold);
    made.vertical = 1;
    made.shadow = color::kNight;
    return made;
  };
  auto& board = controller.add<LeaderBoard>();
  board.txt_max = 14;
  controller.add<ScoreTables>(
      ScoreTables::Parts{.board = board, .ratings = column("Ratings", -400), .gods = column("Victories", 400)});
}

void build(App& app) {
  menuCamera(app);
  Object& screen = canvas(app, "Canvas");
  Object& controller = app.create("Controller");
  auto& cards = controller.add<Cards>();
  cards.minbase = 1, cards.maxbase = 0;  // they lie here already
  for (int i = 0; i < Cards::count(); ++i) addCard(screen, cards, i);
  Picture& sea = picture(screen, "Background", {kCentre, {0, 0}, {1920, 1080}}, "godselect.sea");
  sea.keepPixels = true;
  sea.object().get<Box>()->stretch();
  sea.object().setFirstSibling();
  Object& middle = widget(screen, "CardSelected", {kCentre, {0, 0}, {0, 0}}).object();
  middle.get<Box>()->stretch();

  Text& name = text(screen, "GodSelected", {kTop, {0, -60}, {1000, 80}}, "", 56, color::kMarble, Font::kTitle);
  Text& power =
      text(screen, "GodSelectedDescription", {kTop, {0, -170}, {1640, 140}}, "", 34, color::kMarble, Font::kTextBold);
  name.shadow = power.shadow = color::kNight;
  power.automaticSize = true;
  power.smallest = 24, power.largest = 36;
  auto& carousel = controller.add<GodCarousel>(GodCarousel::Parts{.cards = cards,
                                                                  .screen = screen,
                                                                  .middle = middle,
                                                                  .name = name,
                                                                  .power = power,
                                                                  .foot = setting::companion() ? 150.f : 45});

  SelectPlayers::Parts parts{
      .seats = {addSeat(screen, 1), addSeat(screen, 2), addSeat(screen, 3)},
      .palette = {},
      .numberOfPlayers = dropDown(screen, "NumberOfPlayers", {kTopRight, {-210, -70}, {360, 84}},
                                  {say("2 PLAYERS"), say("3 PLAYERS")}),
      .roomList = dropDown(screen, "RoomList", {kBottom, {560, 80}, {640, 90}}, {}),
      .start = button(screen, "Start", {kBottomRight, {-220, 80}, {380, 110}}, Words("START"), "button.main"),
      .back = wayBack(screen, "Back", {kTopLeft, {85, -85}, {100, 100}}),
      .automatch = button(screen, "Automatch", {kBottom, {-820, 80}, {250, 96}}, Words("FIND MATCH")),
      .createRoom = button(screen, "CreateRoom", {kBottom, {-555, 80}, {250, 96}}, Words("NEW ROOM")),
      .getRoom = button(screen, "GetRoom", {kBottom, {-290, 80}, {250, 96}}, Words("LIST ROOMS")),
      .joinRoom = button(screen, "JoinRoom", {kBottom, {-25, 80}, {250, 96}}, Words("JOIN ROOM")),
      .randomGod = button(screen, "RandomGod", {kBottom, {-740, 80}, {350, 100}}, Words("RANDOM GODS")),
      .secretSelection = button(screen, "SecretSelection", {kBottom, {-370, 80}, {350, 100}}, Words("ONE OF FOUR")),
      .iCutYouChoose = button(screen, "IcutYouChoose", {kBottom, {0, 80}, {350, 100}}, Words("I CUT, YOU CHOOSE")),
      .eliminationDraft = button(screen, "EliminationDraft", {kBottom, {370, 80}, {350, 100}}, Words("ELIMINATION")),
      .scrollGod = button(screen, "ScrollGod", {kBottom, {740, 80}, {350, 100}}, Words("ALL GODS")),
      .godSelected = name,
      .godSelectedDescription = power,
      .carousel = carousel};
  picture(screen, "PlayerImage", {kTopLeft, {420, -60}, {90, 90}}, "").object().setActive(false);  // accounts have none

  const std::pair<const char*, Color> colors[] = {{"White", coat::kWhite},   {"Blue", coat::kBlue},
                                                  {"Tan", coat::kTan},       {"Pink", coat::kPink},
                                                  {"Purple", coat::kPurple}, {"Orange", coat::kOrange}};
  for (std::size_t i = 0; i < parts.palette.size(); ++i) {
    const Place place{kTop, {-275 + 110 * float(i), -700}, {96, 96}};
    Button& made = button(screen, colors[i].first, place, "", "setup.color");
    made.normalTint = made.hoverTint = made.pressedTint = colors[i].second;
    parts.palette[i] = made;
  }
  controller.add<SelectPlayers>(std::move(parts));
  if (setting::multiplayer()) addBoards(screen, controller);
}

}  // namespace

void addSelectPlayers(App& app) {
  addSetUpSprites();
  app.addScene("SelectPlayers", build);
}

}  // namespace scenes
