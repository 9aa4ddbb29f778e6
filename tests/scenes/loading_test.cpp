// The loading screen: only when a change of screens is held back, with the gods only before a match.
#include "scenes/loading.h"

#include <gtest/gtest.h>

#include "app/title/lasting_objects.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/settings.h"
#include "runtime/driver.h"
#include "runtime/widgets.h"
#include "scenes/match_scene.h"
#include "scenes/parts.h"

using namespace runtime;

namespace {

TEST(LoadingScreen, CoversAChangeThatIsHeldBack) {
  Driver game({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 3});
  App& app = game.app();
  WriteMatchDefaults();
  scenes::addMatchScene(app);
  scenes::addLoadingScreen(app);
  CreateLastingObjects(app);
  for (const char* screen : {"Before", "After"}) app.addScene(screen, [](App& a) { scenes::canvas(a, "Canvas"); });
  setting::seat(0).godName = "APOLLO";
  setting::seat(1).godName = "MINOTAUR";

  for (const bool match : {false, true}) {
    game.open("Before");
    setting::loadingCanvas = match ? setting::Loading::Play : setting::Loading::Quit;
    auto hold = app.holdScene();
    app.loadScene("After");
    game.run(0.25);
    EXPECT_FALSE(app.find("LoadingCanvas(Clone)"));
    ASSERT_TRUE(game.runUntil([&] { return app.find("LoadingCanvas(Clone)") != nullptr; }, 1));
    EXPECT_EQ(game.shown("Versus"), match) << "from the first frame on";
    game.run(0.8);
    EXPECT_EQ(app.sceneName(), "Before");
    EXPECT_EQ(game.text("Loading"), "LOADING..");
    EXPECT_EQ(game.shown("Versus"), match);
    const std::string file = testing::TempDir() + "loading.png";
    game.picture(file, 320, 180);
    EXPECT_GT(std::filesystem::file_size(file), 1000u);
    std::filesystem::remove(file);
    hold.reset();
    game.frames(2);
    EXPECT_EQ(app.sceneName(), "After");
    EXPECT_FALSE(app.find("LoadingCanvas(Clone)"));
  }
}

}  // namespace
