// When animations are over. The match waits for that, so one that never ends is a match that hangs.
#include <gtest/gtest.h>

#include "presentation/build_effects.h"
#include "presentation/building_animation_controller.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/particles.h"
#include "runtime/tween.h"
#include "stage.h"

namespace {

using Show = PawnAnimationController;
using Piece = BuildingAnimationController;
using runtime::Ref;
using runtime::Sequence;
using runtime::Vec3;

constexpr Vec3 kHere{0, 3.6f, 0}, kThere{2.5f, 3.6f, 0}, kFar{-2.5f, 4.4f, 2.5f};

struct Cast {
  Ref<runtime::Object> pawn, other, third, piece;
};

struct Animation {
  const char* name;
  double fixed, scaled;  // seconds; the second part follows the speed of the board
  Sequence (*play)(const Cast&);
};

// clang-format off
const Animation kAnimations[] = {
    {"SpawnPawn", 0, 1, [](const Cast& c) { return Show::SpawnPawn(c.pawn, kHere); }},
    {"MovePawn", 0, 1.35, [](const Cast& c) { return Show::MovePawn(c.pawn, kHere, kThere); }},
    {"DestroyPawn", 1.05, 0, [](const Cast& c) { return Show::DestroyPawn(c.pawn); }},
    {"VictoryPawn", 0, 0, [](const Cast& c) { return Show::VictoryPawn(c.pawn); }},

    {"Terpsichore", 0, 1.35, [](const Cast& c) { return Show::MovePawnTerpsichore(c.pawn, kHere, kThere); }},
    {"Atalanta", 0, 0.2499, [](const Cast& c) { return Show::MovePawnAtalantaAbility(c.pawn, kHere, kThere, true); }},
    {"Hermes", 0, 0.4998, [](const Cast& c) { return Show::MovePawnHermesAbility(c.pawn, 1, kHere, kThere); }},
    {"Triton", 0, 0.4998, [](const Cast& c) { return Show::MovePawnTritonAbility(c.pawn, kHere, kThere); }},
    {"Artemis", 0, 0.9164, [](const Cast& c) { return Show::MovePawnArtemisAbility(c.pawn, kHere, kThere); }},
    {"Urania", 0, 1.8, [](const Cast& c) { return Show::MovePawnUraniaAbility(c.pawn, kHere, kThere); }},
    {"Iris", 1.3328, 0, [](const Cast& c) { return Show::MovePawnIrisAbility(c.pawn, kHere, kThere); }},
    {"Pegasus", 1.3328, 0, [](const Cast& c) { return Show::MovePawnPegasusAbility(c.pawn, kHere, kFar); }},
    {"Bellerophon", 1.6, 0, [](const Cast& c) { return Show::MovePawnBellerophonAbility(c.pawn, kFar); }},

    {"Harpies, two squares", 0, 1.35, [](const Cast& c) { return Show::MovePawnHarpiesAbility(c.pawn, kHere, {kThere, kFar}, false); }},
    {"Harpies with the step before", 0, 1.7, [](const Cast& c) { return Show::MovePawnHarpiesAbility(c.pawn, kHere, {kThere}, true); }},
    {"Harpies without a way", 0, 0, [](const Cast& c) { return Show::MovePawnHarpiesAbility(c.pawn, kHere, {}, false); }},
    {"Minotaur", 0, 1.25, [](const Cast& c) { return Show::MovePawnMinotaurAttack(c.pawn, kHere, kThere, c.other, kThere, kFar); }},
    {"Scylla", 1, 0, [](const Cast& c) { return Show::MovePawnScyllaAbility(c.pawn, kHere, kThere); }},
    {"Proteus", 0.25, 1.2, [](const Cast& c) { return Show::MovePawnProteus(c.pawn, kHere, kThere); }},
    {"Odysseus", 0.7, 0, [](const Cast& c) { return Show::MovePawnOdysseus(c.pawn, kHere, kFar); }},
    {"Charybdis", 0, 1.4, [](const Cast& c) { return Show::MovePawnCharybdisWhirlpool(c.pawn, {}, {}, kFar, false); }},
    {"Charybdis with the step before", 0, 2.75, [](const Cast& c) { return Show::MovePawnCharybdisWhirlpool(c.pawn, kHere, kThere, kFar, true); }},
    {"Jason", 0.8, 0, [](const Cast& c) { return Show::MovePawnJason(c.pawn, kThere); }},
    {"Gaea", 0.5, 1.125, [](const Cast& c) { return Show::SpawnGaeaAbility(c.pawn, kThere); }},
    {"Charon", 1, 0, [](const Cast& c) { return Show::SpawnCharonAbility(c.pawn, kFar); }},
    {"Maenads", 1.75, 0, [](const Cast& c) { return Show::SpawnMaenadsAbility(c.pawn, c.other, c.third); }},
    {"Medusa", 1.8, 1, [](const Cast& c) { return Show::SpawnMedusaAbility(c.pawn, c.other, c.piece, kThere); }},
    {"Ares", 1, 0.7, [](const Cast& c) { return Show::SpawnAresAbility(c.pawn, kThere, c.piece); }},
    {"Nemesis", 1.2, 0, [](const Cast& c) { return Show::SpawnNemesisAbility({c.pawn}, {c.other}); }},
    {"Theseus", 0.5, 0.5, [](const Cast& c) { return Show::SpawnTheseusAbility(c.pawn, c.other); }},

    {"Aeolus's token", 0.75, 0, [](const Cast&) { return Show::SpawnAeolusToken("NW", true); }},
    {"Aeolus's token at once", 0, 0, [](const Cast&) { return Show::SpawnAeolusToken("NW", false); }},
    {"The Siren's token", 0.75, 0, [](const Cast&) { return Show::SpawnSirenToken("S", true, true); }},
    {"Aeolus's wind", 0, 0, [](const Cast&) { return Show::PlayAeolusWindAnimation("E"); }},
    {"The Siren's wind", 0, 0, [](const Cast&) { return Show::PlaySirenWindAnimation("E"); }},
    {"Talus's token", 1.5, 0, [](const Cast&) { return Show::SpawnTalusToken(kThere, 0, "Token", true); }},
    {"Talus's token moves", 0, 1, [](const Cast& c) { return Show::MoveTalusToken(c.piece, kHere, kFar); }},
    {"A whirlpool", 0, 0, [](const Cast&) { return Show::SpawnCharybdisToken(kThere, 1, "Pool", true); }},

    {"SpawnBuilding", 0, 1, [](const Cast& c) { return Piece::SpawnBuilding(c.piece, kThere, 90); }},
    {"Terpsichore builds", 0, 1, [](const Cast& c) { return Piece::SpawnTerpsichoreBuilding(c.piece, kThere, 90); }},
    {"Hephaestus", 1, 0.5, [](const Cast& c) { return Piece::SpawnHephaestusAbility(c.piece, kThere, 90); }},
    {"Asteria", 0, 1.75, [](const Cast& c) { return Piece::SpawnAsteriaAbility(c.piece, kThere, 90); }},
    {"Demeter", 0, 1.125, [](const Cast& c) { return Piece::SpawnDemeterAbility(c.piece, kThere, 90); }},
    {"Poseidon", 0.25, 1, [](const Cast& c) { return Piece::SpawnPoseidonAbility(c.piece, kThere, 90); }},
    {"Prometheus", 0.5, 1.125, [](const Cast& c) { return Piece::SpawnPrometheusAbility(c.piece, kThere, 90); }},
    {"Morpheus", 0.25, 1.625, [](const Cast& c) { return Piece::SpawnMorpheusAbility(c.piece, kThere, 90); }},
    {"Heracles", 0.9, 0, [](const Cast& c) { return Piece::SpawnHeraclesLandAbility(c.piece, kThere, 0.6f, 0); }},
    {"Polyphemus", 0.9, 0, [](const Cast& c) { return Piece::SpawnPolyphemusLandAbility(c.piece, kThere, 0.6f, 0); }},
    {"Atlas", 0.9, 0, [](const Cast& c) { return Piece::SpawnAtlasAbility(c.piece, kThere, 90); }},
    {"Selene", 0.9, 0, [](const Cast& c) { return Piece::SpawnSeleneAbility(c.piece, kThere, 90); }},
    {"Hestia", 1.3, 0, [](const Cast& c) { return Piece::SpawnHestiaAbility(c.piece, kThere, 90); }},
    {"Zeus", 1.6, 0, [](const Cast& c) { return Piece::SpawnZeusAbility(c.pawn, c.piece, kHere, kHere, 90); }},
    {"Chronus", 1.5, 0, [](const Cast&) { return Piece::SpawnChronosAbility(kThere, 1); }},
    {"Achilles", 1, 0, [](const Cast& c) { return Piece::SpawnAchillesAbility(c.pawn, kThere, c.piece, 90); }},
    {"Medea", 0.75, 0, [](const Cast& c) { return Piece::SpawnMedeaAbility(c.pawn, c.piece, kHere); }},
};
// clang-format on

struct Animations : testing::Test, Stage {
  Cast cast;
  bool over = true;
  void begin(const Animation& a) {
    cast = {&thing(kHere), &thing(kThere), &thing(kFar), &thing({0, -50, 0})};
    host->start(run(a.play(cast)));
  }
  using Stage::run;
  Sequence run(Sequence animation) {
    struct End {
      bool& over;
      ~End() { over = true; }
    } end{over};
    over = false;
    co_await std::move(animation);
  }
  // Seconds until it is over; at most `longest`.
  double wait(double longest) {
    double t = 0;
    for (; !over && t < longest; t += kFrame) frames(1);
    return t;
  }
  // Effects that nobody would end any more. The match ends those with a tag, and Poseidon's waves.
  std::string forgotten() const {
    std::string names;
    for (const auto* effect : app.allComponents<runtime::ParticleSystem>()) {
      bool known = effect->object().getInParents<PoseidonWaveAnimation>() != nullptr;
      for (const runtime::Object* o = &effect->object(); o; o = o->parent()) known = known || !o->tag().empty();
      if (!known && effect->looping && effect->playing()) names += effect->object().name() + " ";
    }
    return names;
  }
  // The next one starts on an empty board.
  void clean() {
    host->stopSequences();
    for (const Ref<runtime::Object>& one : {cast.pawn, cast.other, cast.third, cast.piece})
      if (one) one->destroy();
  }
};

TEST_F(Animations, EndInTime) {
  constexpr double kRounding = 0.06;  // each wait ends with a frame
  for (const Animation& a : kAnimations) {
    begin(a);
    EXPECT_NEAR(wait(5), a.fixed + a.scaled, kRounding) << a.name;
    clean();

    workerSpeed = buildingSpeed = 0;  // the tutorial's opening is replayed at once
    begin(a);
    EXPECT_NEAR(wait(5), a.fixed, kRounding) << a.name << " at once";
    workerSpeed = buildingSpeed = 1;
    clean();
  }
  for (const std::string& line : app.logLines()) EXPECT_EQ(line.find("Host"), std::string::npos) << line;
}

TEST_F(Animations, EndWhateverHappens) {
  for (const Animation& a : kAnimations) {
    const double half = (a.fixed + a.scaled) / 2;
    begin(a);
    run(half);
    host->stopSequences();
    EXPECT_TRUE(over) << a.name << " is stopped";
    // So does an undo, which then puts the workers back on their squares.
    for (const Ref<runtime::Object>& worker : {cast.pawn, cast.other}) {
      if (!worker) continue;
      runtime::tween::cancel(*worker);
      EXPECT_EQ(worker->localScale(), (Vec3{1, 1, 1})) << a.name;
      EXPECT_EQ(Vec3(worker->localAngles() * Vec3{1, 0, 1}), Vec3()) << a.name;
    }
    run(0.6);
    EXPECT_FLOAT_EQ(app.ambientLight, 3.13f) << a.name;
    EXPECT_EQ(forgotten(), "") << a.name;
    clean();

    begin(a);
    run(half);
    for (const Ref<runtime::Object>& one : {cast.pawn, cast.other, cast.piece})
      if (one) one->destroy();
    EXPECT_LT(wait(10), 5) << a.name << " loses its workers";
    clean();
  }
}

}  // namespace
