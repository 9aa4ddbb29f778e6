// Objects and components: their life, their hooks, and how they are found.
#include <gtest/gtest.h>

#include <algorithm>

#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct ObjectTest : testing::Test {
  Lines lines;
  Driver game;
  App& app = game.app();
  Lines names(const std::vector<Object*>& objects) {
    Lines found;
    for (const Object* o : objects) found.push_back(o->name());
    return found;
  }
  Lines hooks(int frames) {  // told in so many frames, without those that run every frame
    game.frames(frames);
    std::erase_if(lines, [](const std::string& l) { return l.ends_with("Step") || l.ends_with("drawOverlay"); });
    return taken(lines);
  }
};

// --- Hooks

TEST_F(ObjectTest, BeginsAfterTheCreatorHasSetTheFields) {
  struct Token : Component {
    int coins = 0, coinsAtBegin = -1;
    void begin() override { coinsAtBegin = coins; }
  };
  Token& token = app.create("Token").add<Token>();
  token.coins = 3;
  EXPECT_EQ(token.coinsAtBegin, -1);
  game.frames();
  EXPECT_EQ(token.coinsAtBegin, 3);
}

TEST_F(ObjectTest, ATemplateWakesWhenAllOfItStands) {
  app.addTemplate("Tower", [&](Object& tower) {
    tower.add<Teller>(lines, "tower").then["awaken"] = [&] {
      lines.push_back(tower.child("Dome") ? "sees its dome" : "sees nothing");
    };
    Object& dome = app.create("Dome", &tower);
    dome.add<Teller>(lines, "dome");
  });
  Object& first = app.createFrom("Tower");
  EXPECT_EQ(first.name(), "Tower(Clone)");
  EXPECT_EQ(taken(lines), (Lines{"tower awaken", "sees its dome", "dome awaken", "tower onShown", "dome onShown"}));
  EXPECT_EQ(hooks(1), (Lines{"tower begin", "dome begin"}));

  EXPECT_THROW(app.createFrom("Towr"), std::out_of_range);
  EXPECT_NE(app.logLines().back().find("\"Towr\""), std::string::npos);
}

TEST_F(ObjectTest, ATemplateThatFailsLeavesNothingBehind) {
  app.addTemplate("Broken", [&](Object& o) {
    o.add<Teller>(lines, "half");
    throw std::runtime_error("no mesh");
  });
  EXPECT_THROW(app.createFrom("Broken"), std::runtime_error);
  EXPECT_EQ(app.findHidden("Broken(Clone)"), nullptr);
  EXPECT_EQ(hooks(2), Lines{});
}

TEST_F(ObjectTest, SwitchingOffAndOnShowsAndHides) {
  Object& panel = app.create("Panel");
  Object& button = app.create("Button", &panel);
  button.add<Teller>(lines, "button");
  EXPECT_EQ(hooks(1), (Lines{"button awaken", "button onShown", "button begin"}));
  panel.setActive(false);
  EXPECT_FALSE(button.active());
  EXPECT_TRUE(button.activeSelf());
  EXPECT_EQ(hooks(1), Lines{"button onHidden"});
  button.setActive(false);
  panel.setActive(true);
  EXPECT_EQ(hooks(1), Lines{});
  button.setActive(true);
  EXPECT_EQ(hooks(1), Lines{"button onShown"});  // no second begin
  button.get<Teller>()->setEnabled(false);
  EXPECT_EQ(hooks(1), Lines{"button onHidden"});
  game.frames();
  EXPECT_EQ(lines, Lines{});  // and no frame hooks

  // What is created switched off wakes at its first show.
  panel.setActive(false);
  Object& late = app.create("Late", &panel);
  late.add<Teller>(lines, "late");
  EXPECT_EQ(hooks(2), Lines{});
  panel.setActive(true);
  EXPECT_EQ(hooks(1), (Lines{"late awaken", "late onShown", "late begin"}));
}

TEST_F(ObjectTest, WhatAppearsDuringAFrameJoinsTheNext) {
  Teller& first = app.create("First").add<Teller>(lines, "first");
  first.then["begin"] = [&] { app.create("Second").add<Teller>(lines, "second"); };
  game.frames();
  EXPECT_EQ(std::ranges::count(lines, "second begin") + std::ranges::count(lines, "second frameStep"), 0);
  taken(lines);
  game.frames();
  EXPECT_EQ(lines[0], "second begin");
  EXPECT_EQ(std::ranges::count(lines, "second frameStep"), 1);
}

TEST_F(ObjectTest, AnExceptionEndsOnlyItsHook) {
  Teller& pawn = app.create("Pawn-0-1").add<Teller>(lines, "pawn");
  pawn.then["frameStep"] = [] { throw std::runtime_error("no square below"); };
  Ref<Object> nobody;
  pawn.then["lateFrameStep"] = [&] { nobody->setName("x"); };
  game.frames();
  EXPECT_EQ(std::ranges::count(lines, "pawn drawOverlay"), 1);
  ASSERT_EQ(app.logLines().size(), 2u);
  EXPECT_EQ(app.logLines()[0], "Pawn-0-1: no square below");
  EXPECT_EQ(app.logLines()[1].find("Pawn-0-1: "), 0u);
}

// --- Destruction

TEST_F(ObjectTest, TheDestroyedAreGoneAtOnceAndReadableUntilTheEndOfTheFrame) {
  struct Block : Component {
    int level = 2;
  };
  Object& tower = app.create("Tower");
  tower.setPosition({0, 3, 0});
  Object& old = app.create("Base", &tower);
  old.setTag("Building");
  Object& below = app.create("Dome", &old);
  below.add<Teller>(lines, "dome");
  Block& block = old.add<Block>();
  game.frames();
  taken(lines);

  const Ref<Object> held = old;
  const Ref<Component> heldBlock = block;
  old.destroy();
  old.destroy();
  EXPECT_FALSE(held);
  EXPECT_FALSE(heldBlock);
  EXPECT_EQ(app.find("Base"), nullptr);
  EXPECT_EQ(app.find("Dome"), nullptr);
  EXPECT_EQ(app.findByTag("Building"), nullptr);
  EXPECT_EQ(app.findComponent<Block>(), nullptr);
  EXPECT_EQ(tower.child("Base"), nullptr);
  EXPECT_EQ(tower.children().size(), 0u);
  EXPECT_EQ(lines, Lines{});  // its last hooks come at the end of the frame

  Object& fresh = app.create("Base", &tower);
  fresh.setTag("Building");
  EXPECT_EQ(app.find("Base"), &fresh);
  EXPECT_EQ(tower.child(0), &fresh);
  EXPECT_EQ(app.allByTag("Building"), std::vector<Object*>{&fresh});
  EXPECT_EQ(block.level, 2);
  EXPECT_EQ(old.name(), "Base");
  EXPECT_EQ(old.position(), (Vec3{0, 3, 0}));
  EXPECT_THROW(app.create("Late", &old), Gone);
  game.frames();
  EXPECT_EQ(lines, (Lines{"dome onHidden", "dome onDestroyed"}));
  EXPECT_EQ(app.find("Base"), &fresh);
}

TEST_F(ObjectTest, LastHooksMayDestroyAndCreate) {
  Object& neighbour = app.create("Neighbour");
  neighbour.add<Teller>(lines, "neighbour");
  Object& pawn = app.create("Pawn");
  pawn.add<Teller>(lines, "pawn").then["onDestroyed"] = [&] {
    neighbour.destroy();
    app.create("Ghost");
  };
  game.frames();
  taken(lines);
  pawn.destroy();
  EXPECT_EQ(hooks(1), (Lines{"pawn onHidden", "pawn onDestroyed", "neighbour onHidden", "neighbour onDestroyed"}));
  EXPECT_NE(app.find("Ghost"), nullptr);
}

TEST_F(ObjectTest, NothingStartsOnTheDestroyed) {
  const auto never = [](Lines& l) -> Sequence {
    l.push_back("never");
    co_await nextFrame();
    l.push_back("never");
  };
  Object& pawn = app.create("Pawn");
  Teller& teller = pawn.add<Teller>(lines, "");
  teller.then["onDestroyed"] = [&] {
    teller.start(never(lines));
    pawn.start(never(lines));
  };
  pawn.destroy();
  EXPECT_EQ(hooks(3), (Lines{"awaken", "onShown", "onHidden", "onDestroyed"}));
  EXPECT_EQ(app.logLines().size(), 2u);
}

TEST_F(ObjectTest, OneComponentCanGoByItself) {
  Object& pivot = app.create("CameraPivot");
  Teller& first = pivot.add<Teller>(lines, "first");
  pivot.add<Teller>(lines, "second");
  game.frames();
  taken(lines);
  first.destroy();
  EXPECT_EQ(pivot.get<Teller>()->name, "second");
  EXPECT_EQ(hooks(1), (Lines{"first onHidden", "first onDestroyed"}));
  EXPECT_EQ(pivot.components().size(), 1u);
}

// --- Family

TEST_F(ObjectTest, ChildrenMayChangeWhileOneWalksOverThem) {
  Object& hand = app.create("Hand");
  Object& table = app.create("Table");
  for (const char* name : {"a", "b", "c", "d"}) app.create(name, &hand);
  for (Object* card : hand.children()) {
    if (card->name() == "b") card->destroy();
    if (card->name() == "c") card->setParent(&table);
  }
  EXPECT_EQ(names(hand.children()), (Lines{"a", "d"}));
  EXPECT_EQ(hand.children()[1]->name(), "d");
  EXPECT_EQ(hand.child(2), nullptr);
  app.create("e", &hand);
  hand.child("e")->setFirstSibling();
  hand.child("a")->setLastSibling();
  EXPECT_EQ(names(hand.children()), (Lines{"e", "d", "a"}));
  hand.child("a")->setSiblingIndex(1);
  game.frames();
  EXPECT_EQ(names(hand.children()), (Lines{"e", "a", "d"}));
  for (Object* card : hand.children()) card->destroy();
  EXPECT_TRUE(hand.children().empty());
  EXPECT_THROW(table.setParent(table.child("c")), std::logic_error);
}

// --- Look-ups

TEST_F(ObjectTest, SceneLookUpsFindActiveObjectsInOrderOfCreation) {
  Object& first = app.create("Canvas");
  Object& panel = app.create("ControlPanel", &first);
  Object& done = app.create("Done", &panel);
  Object& second = app.create("Canvas");
  Object& renamed = app.create("Other");
  done.setActive(false);
  EXPECT_EQ(app.find("Canvas"), &first);
  EXPECT_EQ(app.find("Done"), nullptr);
  EXPECT_EQ(app.find("Canvas/ControlPanel"), &panel);
  EXPECT_EQ(app.find("Canvas/ControlPanel/Done"), nullptr);
  EXPECT_EQ(first.child("ControlPanel/Done"), &done);
  EXPECT_EQ(app.findHidden("Done"), &done);

  first.setActive(false);
  EXPECT_EQ(app.find("Canvas"), &second);
  first.setActive(true);
  first.setName("Other");
  EXPECT_EQ(app.find("Canvas"), &second);
  EXPECT_EQ(app.find("Other"), &first);  // created before the other "Other"

  for (Object* o : {&renamed, &second, &first}) o->setTag("Tutorial");
  EXPECT_EQ(app.allByTag("Tutorial"), (std::vector<Object*>{&first, &second, &renamed}));
  first.setTag("");
  EXPECT_EQ(app.findByTag("Tutorial"), &second);
}

TEST_F(ObjectTest, ComponentsAreFoundByTheirTypeAndItsBases) {
  struct Effect : Component {};
  struct Wave : Effect {};
  struct Selectable {  // no component by itself
    virtual ~Selectable() = default;
  };
  struct Heart : Effect, Selectable {};
  Object& sea = app.create("Sea");
  Heart& heart = app.create("Heart").add<Heart>();
  EXPECT_EQ(app.findComponent<Effect>(), &heart);
  Wave& wave = sea.add<Wave>();  // an older object, but a younger component
  EXPECT_EQ(app.allComponents<Effect>(), (std::vector<Effect*>{&heart, &wave}));
  EXPECT_EQ(app.findComponent<Wave>(), &wave);
  EXPECT_EQ(app.findComponent<Selectable>(), &heart);
  EXPECT_EQ(sea.get<Effect>(), &wave);
  heart.object().setActive(false);
  EXPECT_EQ(app.findComponent<Selectable>(), nullptr);
  EXPECT_EQ(app.findComponent<Effect>(), &wave);
}

}  // namespace
}  // namespace runtime
