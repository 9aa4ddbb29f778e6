// Every film is played to its end, undrawn: a rule that changes, or a match that plays otherwise, shows here.
#include <gtest/gtest.h>

#include <algorithm>

#include "app/shell/film.h"
#include "engine/api/java_api_impl.h"
#include "match/catalogue/gods_list.h"
#include "match/game_manager.h"
#include "runtime/running.h"
#include "runtime/store.h"
#include "scenes/film_player.h"

using namespace runtime;

namespace {

class Films : public testing::Test {
 protected:
  App app{{.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}};
};

// What is crossed out can't be done, as long as the film shows it.
void checkForbidden(Film& film, const FilmScene& scene) {
  const Running inside(film.app());
  const LegalActions& legal = film.match().legal();
  const std::size_t played = std::size_t(legal.histCount), all = scene.before.size() + scene.shown.size();
  if (played >= all || (legal.mover == 0 && played + 1 < all)) return;
  for (const std::string& text : legal.mover == 0 ? scene.limits : scene.forbidden) {
    const Action forbidden = parseAction(text);
    const auto isThat = [&](const Action& a) {
      return a.text == text || (forbidden.is(ActionKind::Place) && a.moves() && a.to == forbidden.to);
    };
    EXPECT_FALSE(legal.first(isThat)) << text;
  }
}

TEST_F(Films, PlayAsTheyAreWritten) {
  for (const auto& [name, script] : ReadFilms(app)) {
    SCOPED_TRACE(name);
    double length = 0;
    for (const FilmScene& scene : script) {
      Film film(scene, app, {.addMatch = scenes::addFilmScenery});
      for (int frames = 0; frames < 4000 && !film.isOver(); ++frames) {
        film.step(1 / 20.0);
        checkForbidden(film, scene);
      }
      const Running inside(film.app());
      std::vector<std::string> written = scene.before;
      for (const FilmStep& step : scene.shown) written.push_back(step.action);
      EXPECT_TRUE(film.isOver());
      std::vector<std::string> played = film.match().api().getHistory();
      if (!played.empty() && played.back() == "Resign") played.pop_back();  // nobody is left to play on
      EXPECT_EQ(played, written);
      if (!film.match().GameEnd) EXPECT_EQ(film.match().differenceFromEngine(), "");
      length += film.length();
    }
    EXPECT_LT(length, 180);
  }
}

TEST_F(Films, AreHeardThroughTheGameAroundThem) {
  app.store().setText("FMODLoad", "True");
  Film film(FilmOf(app, "film:Medusa").front(), app, {.addMatch = scenes::addFilmScenery});
  const auto heard = [&] {
    return std::ranges::count_if(app.logLines(), [](const auto& l) { return l.find("event:/SFX") != l.npos; });
  };
  EXPECT_EQ(heard(), 0) << "the opening is silent";
  while (!film.isOver()) film.step(1 / 20.0);
  EXPECT_GT(heard(), 1) << "no sounds are loaded here, so each is missed once";
}

TEST_F(Films, EveryLinkLeadsToOne) {
  const Running inside(app);
  for (const CharacterSelectData& god : GodList().data)
    if (!god.tutorialYoutubeString.empty()) EXPECT_FALSE(FilmOf(app, god.tutorialYoutubeString).empty()) << god.name;
}

}  // namespace
