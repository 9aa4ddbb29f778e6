#include "match/services/music.h"

#include <cmath>
#include <cstdio>
#include <stdexcept>
#include <string>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "presentation/menu_music.h"
#include "runtime/app.h"
#include "runtime/sound.h"

namespace {

// The layers of the theme: what leads onwards, and what leads back.
struct Layers {
  float forward, backward;
};
constexpr Layers kLayers[3][3] = {  // to level 1, 2, 3
    {{}, {0.4f, 0}, {1, 0}},
    {{0, 0.5f}, {}, {0.8f, 0}},
    {{0, 0.5f}, {0, 0.8f}, {}}};

constexpr float kDecided = 0.8f;  // of 1, a certain win

}  // namespace

struct Music::Outlook {
  float score = 0;   // from -1 to 1, for whoever is to move
  std::string text;  // for the developer's log
};

runtime::Sequence Music::UpdateMusicTheme() {
  evaluation_.stop();
  if (gm.GameEnd) co_return;
  bool couldClimb = false;
  gm.eachWorker([&](const PawnManager& w) {
    couldClimb = couldClimb || (w.square().onBoard() && gm.Buildings[w.square()] == 2);
  });
  co_await runtime::nextFrame();  // the turn change has enough to do in this one

  evaluation_.stop();
  if (gm.GameEnd || gm.legal().winner != -1) co_return;  // a computer who has planned ahead wins in that frame
  evaluation_ = gm.app().jobs().start<Outlook>(
      gm, [engine = gm.api().clone()](std::stop_token stop) { return think(*engine, stop); },
      [this, couldClimb](const runtime::Outcome<Outlook>& outcome) {
        if (!outcome.value) return gm.LoggerEx(std::runtime_error(outcome.error));
        if (gm.GameEnd || gm.activeplayer == -1) return;  // the end has its own music, and so has the next match
        gm.app().note("State at move " + std::to_string(gm.TurnNumber) + outcome.value->text);
        turnTo(std::abs(outcome.value->score) >= kDecided ? 3 : couldClimb ? 2 : 1);
        gm.Logger("Music Level = " + std::to_string(gm.MusicLevel) + " -- " + change_);
      });
}

Music::Outlook Music::think(::api::JavaApiImpl& engine, std::stop_token stop) {
  engine.stopToken = stop;
  engine.setSearch(::api::SearchType::DESKTOP, ::api::SearchStrength::COMPETENT, -1, -1);
  const auto move = engine.getBestMove();
  const search::node::Node* root = engine.Search->rawRootNode();
  if (!move || !root) throw std::runtime_error("The music can't judge the position");
  const auto scores = engine.currentState->calcHeuristics();

  char text[160];
  std::snprintf(text, sizeof text, "(%s): recommended=%s, h=%d vs %d, normalised=%g",
                engine.currentState->getOwnerName().c_str(), move->c_str(), scores[1], scores[2],
                double(root->meanValue()));
  Outlook outlook{root->meanValue(), text};
  const std::int64_t value = root->value;
  if (value >= search::PROVEN_WIN)
    outlook.text += ", win in " + std::to_string((search::WIN - value) / search::WIN_DILUTION_FACTOR);
  if (value < search::PROVEN_LOSS)
    outlook.text += ", loss in " + std::to_string((value - search::LOSS) / search::WIN_DILUTION_FACTOR);
  return outlook;
}

void Music::turnTo(int level) {
  if (level == gm.MusicLevel) return;
  const Layers& layers = kLayers[gm.MusicLevel - 1][level - 1];
  gm.MusicLevel = level;
  char text[64];
  std::snprintf(text, sizeof text, "Level%d - MusicForward=%g,MusicBackward=%g", level, double(layers.forward),
                double(layers.backward));
  change_ = text;
  gm.app().note(text);

  runtime::Emitter* theme = musicPlayer(gm.app(), "Board");
  if (!theme) return;
  theme->setParameter("MusicForward", layers.forward);
  theme->setParameter("MusicBackward", layers.backward);
  theme->setVolume(setting::musicVolume());
}
