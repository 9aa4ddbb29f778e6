// What code raises over the campaign's map, and the sprites of both.
#include <string>

#include "app/odyssey/map_effects.h"
#include "app/odyssey/match_menu.h"
#include "app/odyssey/rewards.h"
#include "app/shell/back_key.h"
#include "app/shell/glory_pips.h"
#include "scenes/odyssey.h"
#include "scenes/parts.h"
#include "scenes/pen.h"

namespace scenes {

using namespace runtime;

namespace {

CanvasGroup& group(Object& o, float opacity = 1, bool takesTaps = true) {
  auto& made = o.add<CanvasGroup>();
  made.opacity = opacity;
  made.takesTaps = takesTaps;
  return made;
}

Picture& still(Picture& p) {
  p.keepPixels = true;
  p.takesTaps = false;
  return p;
}

// --- The matches of an island

OdysseyMatchMenu::Match addMatch(Object& panel, int index, float y) {
  const std::string n = std::to_string(index);
  OdysseyMatchMenu::Match match;
  Picture& plate = picture(panel, "Match" + n, {kCentre, {330, y}, {1180, 310}}, "match.plate");
  plate.keepPixels = true;
  Object& row = plate.object();
  match.panel = row.add<Button>();
  match.panel->disabledTint = {0.93f, 0.93f, 0.93f, 1};

  const Place frame{kLeft, {112, 0}, {181, 260}};
  Picture& portrait = picture(row, "Portrait", frame, "");
  portrait.keepPixels = true;
  portrait.object().add<Button>();  // tells his power
  match.portrait = portrait;
  still(picture(row, "Frame", frame, "frame_white"));

  const auto line = [&row](const char* name, float height, float size, Color ink, Font font) -> Text& {
    Text& made = text(row, name, {kLeft, {685, height}, {920, size * 1.6f}}, "", size, ink, font);
    made.automaticSize = true;
    made.smallest = size * 0.7f, made.largest = size;
    made.align = Align::kLeft;
    return made;
  };
  match.player = line("Player", 106, 42, color::kSoftInk, Font::kTextBold);
  match.versus = line("Versus", 32, 64, color::kInk, Font::kTitle);
  Picture& badge = picture(row, "Badge", {kLeft, {390, -78}, {330, 88}}, "match.badge");
  badge.takesTaps = false;
  match.badge = badge;
  match.level = text(badge.object(), "Level", {kCentre, {0, 1}, {300, 70}}, "", 42, color::kMarble, Font::kTitle);

  Picture& play = still(picture(row, "Play", {kRight, {-216, -72}, {380, 110}}, "button.main"));
  Text& start = text(play.object(), "Text", {kCentre, {0, 2}, {330, 80}}, "", 50, color::kMarble, Font::kTitle);
  start.automaticSize = true;
  start.smallest = 36, start.largest = 50;
  start.wraps = false;
  match.start = start;
  match.startMark = group(play.object(), 0, false);
  Picture& won = still(picture(row, "Won", {kRight, {-80, 74}, {100, 100}}, "match.won"));
  match.wonMark = group(won.object(), 0, false);
  match.lock = still(picture(row, "Lock", {kRight, {-130, -40}, {150, 150}}, "lock.closed"));

  Picture& reward = picture(panel, "Reward" + n, {kCentre, {1008, y}, {150, 150}}, "");
  reward.keepPixels = true;
  match.reward = reward;
  reward.object().add<Button>();
  return match;
}

void addMatchMenu(Object& menu, int matches) {
  menu.add<Box>().stretch();
  group(menu);
  picture(menu, "Ground", {kCentre, {0, 0}, {0, 0}}, "", {1, 1, 1, 0}).object().get<Box>()->stretch();
  Object& panel = picture(menu, "Panel", {kCentre, {0, 0}, {2200, 1240}}, "match.panel").object();
  panel.get<Picture>()->keepPixels = true;
  Picture& portrait = picture(panel, "God", {kCentre, {-695, 30}, {640, 1060}}, "");
  portrait.keepPixels = true;
  still(picture(panel, "GodFrame", {kCentre, {-695, 30}, {640, 1060}}, "match.frame"));
  Picture& ribbon = still(picture(panel, "Banner", {kCentre, {-695, -520}, {700, 124}}, "ribbon"));
  Text& banner = text(ribbon.object(), "Text", {kCentre, {0, 2}, {640, 100}}, "", 66, color::kMarble, Font::kTitle);
  banner.automaticSize = true;
  banner.smallest = 40, banner.largest = 66;

  OdysseyMatchMenu::Parts parts{.panel = panel, .portrait = portrait, .banner = banner, .matches = {}};
  for (int i = 0; i < matches; ++i)
    parts.matches.push_back(addMatch(panel, i, matches == 3 ? 375.f - 375.f * float(i) : 220.f - 440.f * float(i)));
  auto& made = menu.add<OdysseyMatchMenu>(parts);
  portrait.object().add<Button>().pressed.add(&made, [&made] { made.ShowPower(); });
  for (int i = 0; i < matches; ++i) {
    const OdysseyMatchMenu::Match& match = parts.matches[std::size_t(i)];
    match.panel->object().get<Button>()->pressed.add(&made, [&made, i] { made.StartPressed(i); });
    match.portrait->object().get<Button>()->pressed.add(&made, [&made, i] { made.ShowPower(i); });
    match.reward->object().get<Button>()->pressed.add(&made, [&made, i] { made.RewardButtonPressed(i); });
  }
}

// --- Popups

CanvasGroup& dim(Object& popup, float opacity) {
  Picture& ground = picture(popup, "Dim", {kCentre, {0, 0}, {0, 0}}, "", Color::hex(0x0C1826));
  ground.object().get<Box>()->stretch();
  return group(ground.object(), opacity);
}

void addExplanation(Object& popup) {
  popup.add<Box>().stretch();
  group(popup);
  dim(popup, 0.5f);
  Object& panel = picture(popup, "Panel", {kCentre, {0, 0}, {1960, 760}}, "match.note").object();
  Text& message = text(panel, "Message", {kCentre, {0, 90}, {1800, 500}}, "", 84, color::kMarble, Font::kTextBold);
  message.automaticSize = true;
  message.smallest = 44, message.largest = 84;
  auto& made = popup.add<OdysseyRewardPopup>(message);
  Button& next = button(panel, "Continue", {kBottom, {0, 110}, {560, 130}}, Words("CONTINUE"), "button.main");
  next.object().add<WayBack>();
  next.pressed.add(&made, [&made] { made.ContinuePressed(); });
}

void addTrophyFlight(Object& flight) {
  flight.add<Box>().stretch();
  CanvasGroup& ground = dim(flight, 0);
  ground.takesTaps = false;
  Object& glow = still(picture(flight, "Glow", {kCentre, {0, 0}, {1400, 1400}}, "reward.glow")).object();
  Picture& trophy = still(picture(flight, "Trophy", {kCentre, {0, 0}, {320, 320}}, "GoldActive"));
  flight.add<OdysseyTrophyVictory>(
      OdysseyTrophyVictory::Parts{.m_BG = ground, .m_Glow = group(glow, 0, false), .m_TrophyImage = trophy});
}

void addGodPopup(Object& popup) {
  popup.add<Box>().stretch();
  group(popup);
  CanvasGroup& backing = dim(popup, 0);
  std::vector<Ref<GodUnlockedParticles>> particles;
  for (const float x : {-450.f, 450.f})
    particles.emplace_back(
        widget(popup, "GodUnlockedParticles", {kCentre, {x, -200}, {100, 100}}).object().add<GodUnlockedParticles>());
  Object& panel = picture(popup, "Panel", {kCentre, {0, 0}, {1000, 1120}}, "match.panel").object();
  still(picture(panel, "Glow", {kCentre, {0, 16}, {980, 980}}, "reward.glow", color::kGold));
  Text& shadow = text(panel, "Title", {kCentre, {4, 416}, {900, 230}}, "", 88, {0, 0, 0, 0.25f}, Font::kTitle);
  Text& title =
      text(shadow.object(), "Text", {kCentre, {-4, 4}, {900, 230}}, "", 88, color::kDarkTerracotta, Font::kTitle);
  Picture& portrait = still(picture(panel, "Portrait", {kCentre, {0, 16}, {370, 531}}, ""));
  still(picture(portrait.object(), "Frame", {kCentre, {0, 0}, {370, 531}}, "frame_yellow"));
  Text& name = text(panel, "Name", {kCentre, {0, -308}, {900, 90}}, "", 64, color::kInk, Font::kTitle);
  Button& close = button(panel, "Close", {kBottom, {0, 108}, {560, 130}}, Words("CONTINUE"), "button.main");
  close.object().add<WayBack>();
  auto& made = popup.add<GodUnlockPopup>(GodUnlockPopup::Parts{.backing = backing,
                                                               .container = panel,
                                                               .title = title,
                                                               .titleShadow = shadow,
                                                               .name = name,
                                                               .portrait = portrait,
                                                               .close = group(close.object()),
                                                               .particles = std::move(particles)});
  close.pressed.add(&made, [&made] { made.ClosePressed(); });
}

// --- Glory that flies

void addGloryReward(Object& popup) {
  popup.add<Box>().stretch();
  group(popup);
  dim(popup, 0.6f);
  const float units = popup.getInParents<Canvas>() ? popup.getInParents<Canvas>()->unitsWide : 1920;
  Object& panel = picture(popup, "Panel", {kCentre, {0, 0}, {2000, 1000}}, "match.note").object();
  panel.setLocalScale(units / 3840);
  group(panel);
  for (const auto& [sprite, size] : {std::pair{"reward.glow", 860.f}, {"glory.point", 300.f}})
    still(picture(panel, "Sign", {kTop, {0, -20}, {size, size}}, sprite));
  Text& message = text(panel, "Message", {kCentre, {0, 40}, {1840, 460}}, "", 110, color::kMarble, Font::kTextBold);
  Button& next = button(panel, "Continue", {kBottom, {0, 150}, {760, 180}}, Words("CONTINUE"), "button.main");
  next.object().getInChildren<Text>()->largest = 80;
  next.object().add<WayBack>();
  auto& made = popup.add<OnlineGloryRewardMessagePopup>(message);
  next.pressed.add(&made, [&made] { made.ContinuePressed(); });
}

void addGloryPip(Object& pip) {
  pip.add<Box>().size = {40, 40};
  auto& look = pip.add<Picture>();
  look.show("glory.point");
  still(look);
  group(pip, 1, false);
  pip.add<GloryAnimationPip>();
}

void addGloryFlash(Object& flash) {
  flash.add<Box>().size = {110, 110};
  auto& look = flash.add<Picture>();
  look.show("reward.glow");
  still(look);
}

void addSpentGlory(Object& flight) {
  flight.add<Box>().stretch();
  flight.add<OdysseyGloryAnimation>(dim(flight, 0));
}

// --- On the map

void addDot(Object& dot, const char* sprite) {
  dot.add<Box>().size = {80, 80};
  auto& look = dot.add<Picture>();
  look.show(sprite);
  still(look);
}

void addBrokenLock(Object& burst) {
  burst.add<Box>();
  auto& made = burst.add<LockBreakFragmentParticleSystem>();
  const auto piece = [&](int i, int count, float size, const char* sprite) -> Object& {
    const float turn = 360.f * float(i) / float(count) * kRadians;
    Object& o =
        still(picture(burst, "Piece", {kCentre, {std::cos(turn) * 46, std::sin(turn) * 56}, {size, size}}, sprite))
            .object();
    o.setLocalAngles({0, 0, 53 * float(i)});
    group(o, 1, false);
    return o;
  };
  for (int i = 0; i < 4; ++i) made.lockBackFragments.emplace_back(piece(i, 4, 90, "lock.shard.dark"));
  for (int i = 0; i < 6; ++i) made.lockFrontFragments.emplace_back(piece(i, 6, 100, "lock.shard"));
}

// --- Sprites

void drawShard(Painter& p, Rect r, Fill face, Color tint) {
  const auto at = [&](float x, float y) { return Vec2{r.x + r.width * x, r.y + r.height * y}; };
  const Vec2 corners[] = {at(0.1f, 0.3f), at(0.42f, 0.92f), at(0.9f, 0.7f), at(0.72f, 0.12f)};
  p.polygon(corners, {face.top * tint, face.bottom * tint});
}

// Each sign tells by its shape what a match earns, and by its colour how far the player is.
void addRewardSprites() {
  const struct {
    const char* name;
    Color face, sign;
  } kStates[] = {{"_inactive", Color::hex(0x9AA4A8), Color::hex(0xE4E6E2)},
                 {"_active", color::kBlue, color::kMarble},
                 {"_complete", color::kDarkOlive, color::kMarble}};
  for (const auto& state : kStates) {
    const auto add = [&](const char* kind, auto sign) {
      addSprite(std::string(kind) + state.name, [=, look = state](Painter& p, Rect r, Color tint) {
        drawMedal(p, r, look.face, tint);
        const float size = r.width * 0.56f;
        Pen pen(p, {r.centre().x - size / 2, r.centre().y - size / 2, size, size}, look.sign * tint);
        sign(pen);
      });
    };
    add("om_btnTrack", [](Pen& pen) {  // a path from island to island
      pen.disc({-0.75f, -0.7f}, 0.24f);
      pen.disc({-0.3f, -0.42f}, 0.12f);
      pen.disc({0, -0.08f}, 0.12f);
      pen.disc({0.16f, 0.3f}, 0.12f);
      pen.ring({0.6f, 0.66f}, 0.26f, 0.16f);
    });
    add("om_btnLock", [](Pen& pen) {
      pen.arc({0, 0.2f}, 0.42f, -90, 90, 0.2f);
      pen.bar({-0.62f, -0.85f, 1.24f, 1.02f}, 0.16f);
    });
    add("om_btnTrophy", [](Pen& pen) {
      pen.area({{-0.56f, 0.8f}, {0.56f, 0.8f}, {0.44f, 0.1f}, {0.12f, -0.2f}, {-0.12f, -0.2f}, {-0.44f, 0.1f}});
      pen.both([&](float side) { pen.arc({0.56f * side, 0.42f}, 0.26f, 0, 180 * side, 0.13f); });
      pen.bar({-0.1f, -0.6f, 0.2f, 0.5f}, 0.04f);
      pen.bar({-0.46f, -0.84f, 0.92f, 0.26f}, 0.08f);
    });
  }
  addSprite("reward.glow", [](Painter& p, Rect r, Color tint) {
    const Color light = Color::hex(0xFFE9A8) * tint;
    drawRays(p, r, light);
    const float core = r.width * 0.4f;
    p.shadow({r.centre().x - core / 2, r.centre().y - core / 2, core, core}, core / 2, core, light.fade(0.9f));
  });
}

void addMapSprites() {
  for (const bool golden : {false, true})
    addSprite(golden ? "Odyssey_BackingGold" : "island.plate", [golden](Painter& p, Rect r, Color tint) {
      const Vec2 c = r.centre();
      const float radius = r.width / 2;
      p.shadow({r.x, r.y - r.height * 0.06f, r.width, r.height}, radius, r.width * 0.16f, Color{0, 0.08f, 0.14f, 0.5f});
      const Fill rim =
          golden ? Fill{Color::hex(0xFFE9A8), Color::hex(0xC78A1E)} : Fill{Color::hex(0xFFFCF2), Color::hex(0xCDB98E)};
      p.disc(c, radius, {rim.top * tint, rim.bottom * tint});
      p.disc(c, radius * 0.88f, {(golden ? Color::hex(0xE0A93A) : Color::hex(0xDCCBA2)) * tint, rim.top * tint});
    });
  const auto dot = [](const char* name, Fill face, Color edge) {
    addSprite(name, [=](Painter& p, Rect r, Color tint) {
      const float radius = r.width / 2;
      p.shadow({r.x, r.y - r.height * 0.1f, r.width, r.height}, radius, r.width * 0.3f, Color{0, 0.05f, 0.1f, 0.45f});
      p.disc(r.centre(), radius, edge * tint);
      p.disc(r.centre(), radius * 0.78f, {face.top * tint, face.bottom * tint});
    });
  };
  dot("path.open", {Color::hex(0xFFFFFF), color::kMarble}, color::kGold);
  dot("path.closed", {color::kTerracotta, color::kDarkTerracotta}, Color::hex(0x7E3420));
  addSprite("lock.shard", [](Painter& p, Rect r, Color tint) {
    drawShard(p, r, {Color::hex(0xF6DC98), Color::hex(0xC08A2C)}, tint);
  });
  addSprite("lock.shard.dark", [](Painter& p, Rect r, Color tint) {
    drawShard(p, r, {Color::hex(0x8A6A34), Color::hex(0x5C4420)}, tint);
  });
  addSprite("map.light", [](Painter& p, Rect r, Color tint) {
    const float core = r.width * 0.2f;
    p.shadow({r.centre().x - core / 2, r.centre().y - core / 2, core, core}, core / 2, r.width * 0.8f,
             Color::hex(0xFFC46A) * tint);
  });
}

void addMatchMenuSprites() {
  const auto card = [](const char* name, Fill ground) {
    addSprite(name, [=](Painter& p, Rect r, Color tint) {
      p.shadow({r.x, r.y - 20, r.width, r.height}, 56, 60, Color{0, 0.05f, 0.1f, 0.5f});
      drawPlate(p, r, 52, ground, color::kGold, 7, tint);
    });
  };
  card("match.panel", {color::kMarble, color::kStone});
  card("match.note", {color::kNight, color::kDarkNight});
  addSprite("match.plate", [](Painter& p, Rect r, Color tint) {
    p.shadow({r.x, r.y - 8, r.width, r.height}, 36, 20, Color{0.2f, 0.14f, 0.05f, 0.3f});
    drawPlate(p, r, 34, {Color::hex(0xFFFDF6), Color::hex(0xF1E8D2)}, Color::hex(0xCDB98E), 4, tint);
  });
  addSprite("match.frame", [](Painter& p, Rect r, Color tint) {
    p.outline({r.x - 12, r.y - 12, r.width + 24, r.height + 24}, 20, 14, color::kMarble * tint);
    p.outline(r, 8, 5, color::kGold * tint);
  });
  addSprite("match.badge", [](Painter& p, Rect r, Color tint) { p.rounded(r, r.height / 2, tint); });
  addSprite("match.won", [](Painter& p, Rect r, Color tint) {
    p.disc(r.centre(), r.width / 2, color::kDarkOlive * tint);
    Pen(p, r, color::kMarble * tint).line({{-0.42f, 0.02f}, {-0.1f, -0.34f}, {0.46f, 0.36f}}, 0.2f);
  });
}

// Under an island's name, one a match. Their shapes tell them apart, too: they are small.
void addIslandMarks() {
  addSprite("island.marks", [](Painter& p, Rect r, Color tint) {
    p.shadow({r.x, r.y - 5, r.width, r.height}, r.height / 2, 10, Color{0, 0.05f, 0.1f, 0.5f});
    p.rounded(r, r.height / 2, color::kDarkNight * tint);
  });
  addSprite("mark.won", [](Painter& p, Rect r, Color tint) {
    p.disc(r.centre(), r.width / 2, Color::hex(0x86C24A) * tint);
    Pen(p, r, color::kDarkNight * tint).line({{-0.46f, 0.02f}, {-0.12f, -0.36f}, {0.48f, 0.4f}}, 0.26f);
  });
  addSprite("mark.open", [](Painter& p, Rect r, Color tint) {
    p.ring(r.centre(), r.width * 0.42f, r.width * 0.16f, color::kMarble * tint);
  });
  addSprite("mark.closed",
            [](Painter& p, Rect r, Color tint) { p.disc(r.centre(), r.width * 0.2f, Color::hex(0x8496A4) * tint); });
  addSprite("mark.god", [](Painter& p, Rect r, Color tint) {
    const Color gold = Color::hex(0xFFCB45) * tint;
    Pen pen(p, r, gold);
    pen.arc({0, 0.18f}, 0.46f, -90, 90, 0.24f);
    pen.bar({-0.78f, -0.98f, 1.56f, 1.2f}, 0.2f);
    Pen hole(p, r, color::kDarkNight * tint);
    hole.disc({0, -0.26f}, 0.2f);
    hole.bar({-0.09f, -0.66f, 0.18f, 0.36f}, 0.05f);
  });
}

}  // namespace

void addOdysseySprites() {
  addMapSprites();
  addMatchMenuSprites();
  addIslandMarks();
  addRewardSprites();
}

void addOdysseyTemplates(App& app) {
  app.addTemplate("OdysseyMatchMenuPrefab", [](Object& o) { addMatchMenu(o, 3); });
  app.addTemplate("OdysseyMatchMenuPrefab2", [](Object& o) { addMatchMenu(o, 2); });
  app.addTemplate("OdysseyRewardPopupPrefab", addExplanation);
  app.addTemplate("TrophyVictoryPrefab", addTrophyFlight);
  app.addTemplate("GodUnlockPopupPrefab", addGodPopup);
  app.addTemplate("OnlineGloryRewardMessagePrefab", addGloryReward);
  app.addTemplate("GloryAnimationPrefab", addSpentGlory);
  app.addTemplate("GloryAnimationPipPrefab", addGloryPip);
  app.addTemplate("GloryAnimationFlashPrefab", addGloryFlash);
  app.addTemplate("GodUnlockedParticle", [](Object& o) {
    o.add<Box>();
    o.add<Picture>().takesTaps = false;
    group(o, 1, false);
    o.setLocalScale(0);  // until it flies
    o.add<GodUnlockedParticle>();
  });
  app.addTemplate("NodePathDotWhitePrefab", [](Object& o) { addDot(o, "path.open"); });
  app.addTemplate("NodePathDotRedPrefab", [](Object& o) { addDot(o, "path.closed"); });
  app.addTemplate("LockBreakFragmentParticleSystem", addBrokenLock);
}

}  // namespace scenes
