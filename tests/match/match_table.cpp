#include "match_table.h"

#include <chrono>
#include <thread>

#include "engine/rules/kelvarion_game.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/player_prefs.h"
#include "match/model/curtain.h"
#include "match/turn/decline_buttons.h"
#include "match/turn/hourglass.h"
#include "match/turn/match_end.h"
#include "match/turn/move_flow.h"
#include "match/turn/power_buttons.h"
#include "runtime/animator.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"
#include "scenes/effects.h"
#include "scenes/match_world.h"

using runtime::Object;

namespace {

constexpr double kFrame = 1.0 / 20;
constexpr int kLongest = 60 * 60;  // frames

struct PowerButton {
  const char* name;
  void (*press)(GameManager&);
};
const PowerButton kButtons[] = {
    {"GodArtemisSkipMove", [](GameManager& gm) { gm.moves().SkipMove(false); }},
    {"GodDemeterPoseidonSkipBuild", [](GameManager& gm) { gm.decline().SkipBuild(false); }},
    {"GodAresSkipDestroy", [](GameManager& gm) { gm.decline().SkipDestroy(false); }},
    {"GodDionysusSelect", [](GameManager& gm) { gm.powers().ImpersonatePlayer(); }},
    {"GodDionysusSkipSelect", [](GameManager& gm) { gm.decline().SkipImpersonate(false); }},
    {"GodMedusaEliminatePawn", [](GameManager& gm) { gm.decline().MedusaDoneEliminatingPawn(false); }},
    {"HeroAchillesBuildBeforeMove", [](GameManager& gm) { gm.powers().BuildBeforeMove(false); }},
    {"HeroHeraclesBuildDome", [](GameManager& gm) { gm.powers().BuildDome(false); }},
    {"GodCharybdisSkipWhirpool", [](GameManager& gm) { gm.decline().SkipWhirpool(false); }},
    {"GodHermesUsePower", [](GameManager& gm) { gm.moves().GodHermesUsePower(false); }},
    {"GodNemesisSkipSwap", [](GameManager& gm) { gm.decline().SkipSwap(false); }},
    {"HeroMedeaRemoveBlock", [](GameManager& gm) { gm.decline().SkipSwap(false); }},
    {"GodSirenSkipLure", [](GameManager& gm) { gm.decline().SkipLure(false); }},
    {"HeroJasonSkipPlacePawn", [](GameManager& gm) { gm.decline().SkipPlacePawn(); }},
    {"GodEuropaTalusSkipPlaceToken", [](GameManager& gm) { gm.decline().SkipBuild(false); }},
    {"HeroJasonPlacePawn", [](GameManager& gm) { gm.powers().PlacePawn(false); }},
    {"HeroAtalantaMoveFast", [](GameManager& gm) { gm.moves().AtalantaMoveFast(false); }},
    {"CastorPolluxBothMove", [](GameManager& gm) { gm.moves().CastorPolluxBothMove(false); }},
    {"CastorPolluxBothBuild", [](GameManager& gm) { gm.powers().CastorPolluxBothBuild(false); }},
    {"GodAeolusLull", [](GameManager& gm) { gm.decline().AeolusLull(false); }},
    {"GodAeolusPass", [](GameManager& gm) { gm.decline().AeolusPass(false); }},
    {"Resign", [](GameManager& gm) { gm.ending().Resign(false); }},
};

Object& below(runtime::App& app, Object& parent, const char* name) { return app.create(name, &parent); }

// Three steps of a second, as long as nobody takes the turn back.
runtime::Clip countdownClip() {
  runtime::Clip clip{.duration = 3};
  for (double second : {1, 2, 3})
    clip.calls.push_back({second, [](Object& number) { number.get<HourglassCountdown>()->DecrementTime(); }});
  return clip;
}

}  // namespace

MatchTable::MatchTable(Chair first, Chair second, int seed)
    : app({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = std::uint64_t(seed)}) {
  KelvarionGame::log = false;
  WriteMatchDefaults();
  const Chair* chairs[] = {&first, &second};
  for (int seat : {0, 1}) {
    const std::string key = "Player" + std::to_string(seat + 1);
    PlayerPrefs::SetString(key + "GodName", namesOf(chairs[seat]->god).handOff);
    PlayerPrefs::SetString(key + "CPU", chairs[seat]->player);
  }
  buildScene();
  frames(3);
}

void MatchTable::buildScene() {
  scenes::addMatchTemplates(app);
  scenes::addEffects(app);
  scenes::buildMatchWorld(app);
  app.create("VersusPanels").add<Curtain>().done = true;

  Object& canvas = app.create("Canvas");
  Object& panel = below(app, canvas, "ControlPanel");
  for (const PowerButton& b : kButtons) {
    Object& button = below(app, panel, b.name);
    below(app, button, "Text").add<runtime::Text>();
    button.setActive(false);
  }
  Object& atlas = below(app, panel, "GodAtlasBuildDome");
  atlas.add<runtime::Toggle>();
  atlas.setActive(false);

  auto& timer = app.create("CountdownTimerController", &canvas).add<CountdownTimerController>();
  for (int side : {0, 1}) {
    Object& hourglass = below(app, timer.object(), "Hourglass");
    for (const char* clip : {"Hourglass_Hidden", "Hourglass_FadeIn", "Hourglass_FadeOut", "Hourglass_Glow",
                             "Hourglass_GlowFadeOut", "Hourglass_Undo", "Hourglass_Flip"})
      (hourglass.get<runtime::Animator>() ? *hourglass.get<runtime::Animator>() : hourglass.add<runtime::Animator>())
          .clips[clip] = {};
    Object& group = below(app, hourglass, "Group");
    group.add<runtime::CanvasGroup>();
    Object& number = below(app, group, "Number");
    below(app, number, "Countdown").add<runtime::Text>();
    number.add<runtime::Text>();
    auto& animator = number.add<runtime::Animator>();
    animator.clips["Idle"] = {};
    animator.clips["Countdown"] = countdownClip();
    number.add<HourglassCountdown>().timer = timer;
    (side == 0 ? timer.hourglass1 : timer.hourglass2) = hourglass;
    (side == 0 ? timer.countdown1 : timer.countdown2) = number;
  }

  for (const char* player : {"1", "2"})
    app.addTemplate("MorpheusIndicator" + std::string(player) + "Prefab", [player](Object& badge) {
      badge.setTag("Morpheus" + std::string(player) + "Indicator");
      below(badge.app(), badge, "Number").add<runtime::Text>();
      Object& changes = below(badge.app(), badge, "Changes");
      for (const char* way : {"Up", "Down"}) below(badge.app(), changes, way).add<runtime::ParticleSystem>();
    });
  gm = &app.create("GameManager").add<GameManager>();
  gm->m_TextMessage = app.create("Message", &canvas).add<runtime::Text>();
}

void MatchTable::frames(int count) {
  for (int i = 0; i < count; ++i) app.frame(kFrame);
}

bool MatchTable::rest() {
  int quiet = 0;
  for (int i = 0; i < kLongest && quiet < 3; ++i) {
    frames();
    const bool thinks = !gm->GameEnd && gm->isRealComputer(gm->mover());
    if (thinks) std::this_thread::sleep_for(std::chrono::milliseconds(1));  // in a thread of its own
    quiet = gm->CoroutineRunning() || gm->CountDownStarted || thinks ? 0 : quiet + 1;
  }
  return quiet > 0;
}

void MatchTable::tap(Square s) {
  PawnManager* worker = gm->workerAt(s);
  const auto* collider = worker ? worker->object().get<runtime::Collider>() : nullptr;
  if (collider && collider->enabled())
    worker->onPointerDown();
  else if (Grid* square = gm->gridAt(s))
    square->onPointerDown();
}

bool MatchTable::offers(std::string_view button) const {
  const Object* o = app.find("Canvas")->child("ControlPanel/" + std::string(button));
  return o && o->active();
}

bool MatchTable::press(std::string_view button) {
  if (!offers(button)) return false;
  for (const PowerButton& b : kButtons)
    if (b.name == button) b.press(*gm);
  return true;
}
