// Scenes: how one follows the other, what stays, and loading in the background.
#include <gtest/gtest.h>

#include <algorithm>

#include "tests/runtime/teller.h"

namespace runtime {
namespace {

struct SceneTest : testing::Test {
  Lines lines;
  Driver game;
  App& app = game.app();
  SceneTest() {
    app.addScene("Menu", [&](App& a) {
      a.create("Title").add<Teller>(lines, "title");
      a.create("Start").add<Teller>(lines, "start");
    });
    app.addScene("Match", [&](App& a) { a.create("Board").add<Teller>(lines, "board"); });
  }
};

TEST_F(SceneTest, EveryObjectWakesBeforeAnyBegins) {
  game.open("Menu");
  lines.resize(6);
  EXPECT_EQ(lines,
            (Lines{"title awaken", "start awaken", "title onShown", "start onShown", "title begin", "start begin"}));
  EXPECT_EQ(app.sceneName(), "Menu");
}

TEST_F(SceneTest, TheOldOneEndsBeforeTheNewOneWakes) {
  game.open("Menu");
  Object& music = app.create("Music", app.find("Title"));
  music.add<Teller>(lines, "music");
  music.makePersistent();
  app.create("Volume", &music);
  const auto fade = [](Lines& l) -> Sequence {
    co_await seconds(0.5);
    l.push_back("music faded");
  };
  music.start(fade(lines));
  app.clock.scale = 0;
  app.find("Start")->get<Teller>()->then["frameStep"] = [&] { app.loadScene("Match"); };
  taken(lines);
  game.frames();
  std::erase_if(lines, [](const std::string& l) { return l.ends_with("Step") || l.ends_with("drawOverlay"); });
  EXPECT_EQ(lines, (Lines{"music begin", "title onHidden", "start onHidden", "title onDestroyed", "start onDestroyed",
                          "board awaken", "board onShown"}));
  EXPECT_EQ(app.clock.scale, 1);
  EXPECT_EQ(app.find("Title"), nullptr);
  EXPECT_EQ(app.find("Music"), &music);
  EXPECT_NE(app.find("Music/Volume"), nullptr);
  game.run(0.5);
  EXPECT_NE(std::ranges::find(lines, "music faded"), lines.end());
}

TEST_F(SceneTest, UnknownOnesChangeNothing) {
  game.open("Menu");
  EXPECT_THROW(app.loadScene("Macth"), std::out_of_range);
  EXPECT_THROW(app.loadSceneInBackground("Macth"), std::out_of_range);
  game.frames(10);
  EXPECT_EQ(app.sceneName(), "Menu");
}

TEST_F(SceneTest, OneThatCannotBeBuiltIsTold) {
  app.addScene("Broken", [&](App& a) {
    a.create("Half").add<Teller>(lines, "half");
    a.createFrom("Nothing");
  });
  game.open("Menu");
  EXPECT_THROW(game.open("Broken"), std::out_of_range);
  EXPECT_EQ(app.logLines().back().find("scene Broken: "), 0u);
  game.open("Menu");
  EXPECT_NE(app.find("Title"), nullptr);
  EXPECT_EQ(app.find("Half"), nullptr);
}

TEST_F(SceneTest, OneLoadedInTheBackgroundWaitsUntilItMayOpen) {
  game.open("Menu");
  SceneLoading loading = app.loadSceneInBackground("Match");
  loading.allowOpening(false);
  EXPECT_EQ(loading.progress(), 0);
  game.run(1);
  EXPECT_FLOAT_EQ(loading.progress(), 0.9f);
  EXPECT_FALSE(loading.done());
  EXPECT_EQ(app.sceneName(), "Menu");
  loading.allowOpening(true);
  game.frames();
  EXPECT_TRUE(loading.done());
  EXPECT_EQ(loading.progress(), 1);
  EXPECT_EQ(app.sceneName(), "Match");
}

TEST_F(SceneTest, AChangeWaitsAsLongAsSomebodyHoldsIt) {
  game.open("Menu");
  auto first = app.holdScene(), second = app.holdScene();
  game.run(1);
  EXPECT_EQ(app.sceneHeldFor(), 0) << "nothing was to change";
  SceneLoading loading = app.loadSceneInBackground("Match");
  game.run(1);
  first.reset();
  game.run(1);
  EXPECT_EQ(app.sceneName(), "Menu");
  EXPECT_NEAR(app.sceneHeldFor(), 2, 0.1);
  second.reset();
  game.frames();
  EXPECT_TRUE(loading.done());
  EXPECT_EQ(app.sceneHeldFor(), 0);
}

TEST_F(SceneTest, TheLatestRequestCounts) {
  game.open("Menu");
  SceneLoading loading = app.loadSceneInBackground("Match");
  app.loadScene("Menu");
  game.run(1);
  EXPECT_EQ(app.sceneName(), "Menu");
  EXPECT_FALSE(loading.done());
}

TEST_F(SceneTest, TheAppEndsWithItsLastHooks) {
  Lines told;
  {
    Driver other;
    other.app().create("Match").add<Teller>(told, "");
    other.frames();
    other.app().setPaused(true);
    other.app().setPaused(false);
    told.erase(told.begin(), told.end() - 2);
  }
  EXPECT_EQ(told, (Lines{"paused", "resumed", "onQuit", "onHidden", "onDestroyed"}));
}

}  // namespace
}  // namespace runtime
