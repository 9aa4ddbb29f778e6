#include "scenes/credits.h"

#include "app/shell/credits.h"
#include "match/catalogue/version.h"
#include "runtime/model.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/skies.h"
#include "scenes/stones.h"

namespace scenes {

using namespace runtime;

namespace {

struct Entry {
  Label title, words;
  int lines;
};
const Entry kEntries[] = {
    {Words("VERSION"), std::string(kVersion), 1},
    {Words("A GAME BY"), "Zelmor", 1},
    {Words("MADE WITH"),
     "Simple DirectMedia Layer, SDL_image\n(zlib License)\n\n"
     "The FreeType Project\n(FreeType License)\n\n"
     "HarfBuzz\n(MIT License)\n\n"
     "Fontconfig\n(HPND License)\n\n"
     "curl\n(curl License)\n\n"
     "pugixml\n(MIT License)\n\n"
     "Eclipse Mosquitto\n(Eclipse Public License, Eclipse Distribution License)",
     20},
    {Words("FONTS"), "The Cinzel Project Authors\nThe Alegreya Sans Project Authors\n(SIL Open Font License)", 3},
    {Words("THANK YOU"), Words("To everybody who builds, climbs\nand asks for one more game."), 2}};

// From top to bottom; as high as its entries.
Object& addBlock(Object& screen) {
  constexpr float kWide = 900, kLine = 46, kTitle = 70, kGap = 110, kName = 300;
  float high = kName;
  for (const Entry& entry : kEntries) high += kTitle + kLine * float(entry.lines) + kGap;
  Box& block = widget(screen, "CreditsBlock", {kBottom, {0, 0}, {kWide, high}});
  block.pivot = {0.5f, 0};
  block.setAnchored({-330, -high});
  text(block.object(), "Name", {kTop, {0, -80}, {kWide, 140}}, "KELVARION", 110, color::kMarble, Font::kTitle);
  float y = -kName;
  for (const auto& [title, words, lines] : kEntries) {
    text(block.object(), title.text, {kTop, {0, y - kTitle / 2}, {kWide, kTitle}}, title, 38, color::kGold,
         Font::kTitle);
    const float room = kLine * float(lines);
    text(block.object(), "Words", {kTop, {0, y - kTitle - room / 2}, {kWide, room}}, words, 36, color::kMarble);
    y -= kTitle + room + kGap;
  }
  return block.object();
}

void build(App& app) {
  app.create("Main Camera").add<Camera>();
  Object& screen = canvas(app, "Canvas");
  sky(screen, Hour::kEvening);
  Picture& isle = view(screen, "Isle", {kCentre, {520, 30}, {840, 890}}, 10.6f, {30, 30, 0},
                       [](Object& stage) { addStone(stage, Stone::kOdyssey); });
  isle.takesTaps = false;
  addBlock(screen).add<CreditsAnimation>().speed = 100;
  // The words rise out of the clouds.
  cloudLayer(screen, "Clouds", {kCentre, {0, -560}, {2200, 900}}, [](Object& stage) {
    addCloudRow(stage, {0, 0.6f, 4}, 24, 0.7f, 0.5f, 3);
    addCloudRow(stage, {0, -0.5f, 0}, 24, 1, 0.2f, 4);
    for (int i = 0; i < 4; ++i) addCloudRow(stage, {0, -2.3f - 1.7f * float(i), -4 - float(i)}, 24, 1.5f, 0, 5 + i);
  });
  for (const char* name : {"Clouds", "Isle"}) screen.child(name)->get<Picture>()->tint = {0.95f, 0.74f, 0.68f};

  auto& credits = app.create("Controller").add<Credits>();
  Button& back = wayBack(screen, "Back", {kTopLeft, {85, -85}, {100, 100}});
  back.pressed.add(&credits, [&credits] { credits.OnClickBack(); });
}

}  // namespace

void addCredits(App& app) {
  addSkies();
  app.addScene("Credits", build);
}

}  // namespace scenes
