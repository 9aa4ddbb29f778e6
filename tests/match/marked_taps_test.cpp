// Who taps what is marked, wherever it can be seen and from whichever side, gets an answer.
#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>
#include <sstream>

#include "engine/api/java_api_impl.h"
#include "match/table/indicators.h"
#include "match/turn/hourglass.h"
#include "match_table.h"
#include "presentation/popups.h"
#include "ribbon_check.h"
#include "runtime/input.h"
#include "runtime/model.h"
#include "runtime/particles.h"
#include "runtime/widgets.h"
#include "tap_player.h"
#include "tests/offered_gods.h"

namespace {

using runtime::Vec2;

// The middle of the mark that floats over a square, if it can be seen there.
std::optional<Vec2> markAbove(const runtime::App& app, Square s) {
  for (const FloatingMark* mark : app.allComponents<FloatingMark>()) {
    if (mark->square() != s) continue;
    for (const auto* picture : mark->object().allInChildren<runtime::ParticleSystem>()) {
      if (picture->style.shape != runtime::ParticleStyle::kGlyph || picture->particles().empty()) continue;
      const Vec2 middle = app.mainCamera()->toScreen(picture->placeOf(picture->particles().front()));
      const auto under = app.input().under(middle);
      if (!under.empty() && under.front() == &mark->object()) return middle;
    }
  }
  return std::nullopt;
}

// Knows no rules: taps marks, presses buttons where there are none, and sometimes thinks again.
class Stranger {
 public:
  Stranger(God first, God second, unsigned seed) : table({first}, {second}, int(seed)), chance(seed) {}

  // Taps everything twice, the second time when he likes: as long as the board moves, and a moment longer.
  bool isImpatient = false;

  // Empty when every mark has answered, and every instruction was true.
  std::string play(int taps) {
    for (int i = 0; i < taps; ++i) {
      if (!table.rest()) return told + "never comes to rest";
      if (gm.GameEnd) return "";
      if (GenericPopupMessage* popup = GenericPopupMessage::shown(); popup && !gm.legal().onlyResign()) {
        popup->Disable();  // it lies over the board; some take the turn back
        table.frames(20);
        continue;
      }
      const bool stuck = gm.legal().onlyResign();
      if (stuck && ++deadEnds > 1) {
        gm.perform(command::Resign{});
        continue;
      }
      if (stuck) {
        gm.ResetGame();
        continue;
      }
      if (chance() % 25 == 0) undo();
      if (const std::string trouble = chooseUnmarked(marked()); !trouble.empty()) return told + trouble;
      const std::vector<Square> marks = marked();
      if (const std::string untrue = untrueWords(gm, marks); !untrue.empty())
        return told + untrue + ": " + gm.legal().description;
      if (marks.empty() || chance() % 12 == 0) {
        if (pressAny() || !marks.empty()) continue;
        if (table.press("Resign")) return "";  // no turn can be completed
        return told + "nothing is marked: " + gm.legal().description;
      }
      const Square target = marks[chance() % marks.size()];
      if (const std::string trouble = tap(target); !trouble.empty()) return told + trouble;
    }
    return "";
  }

 private:
  void undo() {
    const runtime::Object& plate = *gm.CTC->undoPlates[std::size_t(gm.CTC->player)];
    if (!plate.active()) return;
    const auto corners = plate.get<runtime::Box>()->corners();
    table.touch((corners[0] + corners[2]) * 0.5f);
    told += "(undo) ";
    table.rest();
  }

  // While a worker has to be selected, each one that may be carries a mark.
  std::string chooseUnmarked(const std::vector<Square>& marks) {
    if (gm.activeplayer == -1 || gm.activepawn != -1 || chance() % 2) return "";
    for (const PawnManager* w : std::vector<PawnManager*>(gm.active().m_Pawns.begin(), gm.active().m_Pawns.end())) {
      const Square at = w->square();
      const auto point = table.visiblePoint(at);
      if (!point || std::ranges::find(marks, at) != marks.end()) continue;
      table.frames(4);
      table.touch(*point);
      table.frames(4);
      if (gm.activeWorker() == w) return cellOf(at) + " can be chosen and carries no mark: " + gm.legal().description;
    }
    return "";
  }

  std::string tap(Square target) {
    table.frames(22);  // a look at what the last tap has done; a popup may slide in
    constexpr Vec2 kViews[] = {{0, -75}, {10, 20}, {-15, 140}};
    std::optional<Vec2> point;
    const std::size_t first = chance() % std::size(kViews);
    for (std::size_t i = 0; i < std::size(kViews) && !point; ++i) {
      table.look(kViews[(first + i) % std::size(kViews)]);
      point = table.visiblePoint(target);
    }
    if (!point) return "";  // behind towers from all three sides
    if (++tapped % 2 == 0)  // the sign that says so, or who stands below it
      if (const auto above = markAbove(table.app, target)) point = above;
    const std::string where = target.onBoard() ? cellOf(target) : "the edge";
    told += where + " ";
    const std::string before = state();
    table.touch(*point);
    for (int i = 0; i < 4 && before == state(); ++i) table.frames();
    if (isImpatient) tapAgain(target, *point);
    return before == state() ? "doesn't answer: " + gm.legal().description : "";
  }

  void tapAgain(Square s, Vec2 point) {
    const unsigned wait = impatience() % 40;
    const double tappedAt = table.app.clock.realTime;
    constexpr int kMoment = 2;  // frames; the touch itself takes as many
    for (unsigned i = 0, quiet = 0; i < wait && quiet < kMoment; ++i) {
      table.frames();
      quiet = gm.stepUnderWay() ? 0 : quiet + 1;
    }
    // Once a new mark is seen there, another tap means that: Zeus builds below himself.
    const std::optional<double> marked = gm.indicators().markedSince(s);
    const bool seesMark = marked > tappedAt && table.app.clock.realTime - *marked > 0.1;
    if (!gm.CountDownStarted && !seesMark) table.touch(point);
  }

  // Squares under a mark that stands on the board.
  std::vector<Square> marked() {
    std::set<std::pair<int, int>> found;
    const auto add = [&](const runtime::Object& o) {
      const runtime::Vec3 at = o.position();
      found.insert({int(std::lround(at.x / gm.gridSize)), int(std::lround(at.z / gm.gridSize))});
    };
    for (const char* tag : {"MovementIndicator", "ArrowSelectIndicator", "GodHandIndicator", "DestroyIndicator",
                            "AeolusMovementIndicator", "SirenMovementIndicator"})
      for (const runtime::Object* o : table.app.allByTag(tag)) add(*o);
    for (const auto& row : gm.m_Grids)
      for (const auto& square : row)
        if (square && square->m_FlameEnchant->playing()) add(square->object());
    std::vector<Square> squares;
    for (const auto& [x, z] : found) squares.push_back({x, z});
    return squares;
  }

  bool pressAny() {
    std::vector<std::string> offered;
    for (const runtime::Object* o : table.app.find("Canvas")->child("ControlPanel")->children())
      if (o->active() && o->get<runtime::Button>() && o->name() != "Resign" && !o->name().starts_with("Pause"))
        offered.push_back(o->name());
    if (offered.empty()) return false;
    const std::string& button = offered[chance() % offered.size()];
    told += "[" + button + "] ";
    return table.press(button);
  }

  // All that a tap can change.
  std::string state() const {
    std::ostringstream s;
    s << gm.api().history.size() << ' ' << gm.activeplayer << ' ' << gm.activepawn << ' ' << gm.stepUnderWay()
      << gm.CountDownStarted << gm.GodProteusPawnId << gm.GodScyllaPawnId << gm.GodHermesMovePath
      << gm.GodArtemisMovePath << bool(table.app.find("PopupMessagePrefab(Clone)")) << gm.Odysseusx << gm.Odysseusz
      << gm.GodHephaestusNumberofBuild;
    gm.eachWorker([&](const PawnManager& w) { s << int(w.Status) << w.NemesisPawnSelected << w.x << w.z; });
    return s.str();
  }

  MatchTable table;
  GameManager& gm = *table.gm;
  std::mt19937 chance, impatience;
  std::string told;
  int deadEnds = 0, tapped = 0;

 public:
  // What was done, and what came of it.
  std::string story() { return told + (table.rest() ? state() : "?"); }
};

constexpr int kParts = 4;
class MarkedTaps : public testing::TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(OfEveryGod, MarkedTaps, testing::Range(0, kParts));

TEST_P(MarkedTaps, AreAnswered) {
  runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});  // has the list
  const std::vector<God> gods = offeredGods();
  const unsigned more = getenv("SEED") ? unsigned(atoi(getenv("SEED"))) : 0;
  std::mt19937 chance{unsigned(GetParam()) + more};
  for (std::size_t i = std::size_t(GetParam()); i < gods.size(); i += kParts) {
    const God other = opponentFor(gods[i], chance);
    EXPECT_EQ(Stranger(gods[i], other, unsigned(i) + more).play(getenv("LONG") ? 1000 : 80), "")
        << namesOf(gods[i]).card << " - " << namesOf(other).card;
  }
}

// Nothing confirms a tap but the motion, so people tap again. That plays nothing more.
TEST_P(MarkedTaps, CountOnce) {
  runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});
  const std::vector<God> gods = offeredGods();
  const unsigned more = getenv("SEED") ? unsigned(atoi(getenv("SEED"))) : 0;
  std::mt19937 chance{unsigned(GetParam()) + more};
  for (std::size_t i = std::size_t(GetParam()); i < gods.size(); i += kParts) {
    const God other = opponentFor(gods[i], chance);
    const unsigned seed = unsigned(i) + more;
    Stranger patient(gods[i], other, seed), impatient(gods[i], other, seed);
    impatient.isImpatient = true;
    for (int taps = 0; taps < 60; taps += 5) {
      ASSERT_EQ(patient.play(5), "");
      EXPECT_EQ(impatient.play(5), "");
      EXPECT_EQ(impatient.story(), patient.story()) << namesOf(gods[i]).card << " - " << namesOf(other).card;
      if (HasFailure()) return;
    }
  }
}

// The engine lists one way to each square. Here she takes another one, and the Harpies drive her on.
TEST(ArtemisAmongHarpies, MayGoAnyWay) {
  for (const unsigned seed : {523u, 527u}) EXPECT_EQ(Stranger(God::Harpies, God::Artemis, seed).play(80), "") << seed;
}

// --- One tap, or none

struct Touches : testing::Test {
  Touches() {
    for (const char* cell : {"c3", "a1", "d5", "e5"}) table.tap(squareOf(cell)), table.rest();
    table.tap(squareOf("c3"));
    table.frames(4);
  }
  std::string last() { return table.gm->lastAction(); }
  MatchTable table;
};

TEST_F(Touches, ADragTurnsTheViewAndPlaysNothing) {
  runtime::Input& input = table.app.input();
  const float before = table.app.find("CameraPivot")->localAngles().y;
  const Vec2 from = *table.visiblePoint(squareOf("c4"));
  input.touch(0, runtime::Touch::kBegan, from);
  for (int i = 1; i <= 8; ++i) {
    table.frames();
    input.touch(0, runtime::Touch::kMoved, from + Vec2{20.f * float(i), 0});
  }
  input.touch(0, runtime::Touch::kEnded, from + Vec2{160, 0});
  table.rest();
  EXPECT_EQ(last(), "e5");
  EXPECT_NE(table.app.find("CameraPivot")->localAngles().y, before);
}

// The square below him lights up before he has quite arrived. Who taps it once he has seen that means to build there.
TEST(TouchesOfZeus, BuildBelowHimOnceTheSquareIsLit) {
  for (const bool seen : {false, true}) {
    MatchTable table({God::Zeus});
    for (const char* cell : {"c3", "a1", "d5", "e5", "c3"}) table.tap(squareOf(cell)), table.rest();
    const Square to = squareOf("c4");
    const Vec2 point = *table.visiblePoint(to);
    table.touch(point);
    while (!table.gm->indicators().markedSince(to)) table.frames();
    table.frames(seen ? 4 : 1);
    table.touch(point);
    table.rest();
    EXPECT_EQ(table.gm->lastAction(), seen ? "Tile-c4" : "c3->c4");
  }
}

// Nobody has to wait for the worker to arrive before he says where to build.
TEST_F(Touches, ATapDuringTheStepIsKept) {
  table.tap(squareOf("c4"));
  ASSERT_TRUE(table.gm->CoroutineRunning());
  table.tap(squareOf("b5"));  // too far away, and then
  table.tap(squareOf("c5"));
  EXPECT_EQ(last(), "c3->c4");
  table.rest();
  EXPECT_EQ(last(), "Tile-c5");
}

// His body still hangs over the square that he leaves.
TEST(TouchesDuringAStep, BuildOnTheSquareLeft) {
  for (const char* to : {"b2", "c4", "d3"})
    for (const int wait : {2, 6, 10, 14, 18}) {  // frames
      MatchTable table;
      for (const char* cell : {"c3", "a1", "e1", "a5", "c3"}) table.tap(squareOf(cell)), table.rest();
      table.touch(*table.visiblePoint(squareOf(to)));
      table.frames(wait);
      ASSERT_TRUE(table.gm->stepUnderWay());
      table.touch(table.app.mainCamera()->toScreen(table.gm->pointOn(squareOf("c3"))));
      table.rest();
      EXPECT_EQ(table.gm->lastAction(), "Tile-c3") << to << ", " << wait;
    }
}

// The last step of the other one's turn may still move: who taps then hasn't begun his own.
TEST(TouchesOfTheOtherOnesTurn, AreNotKeptForOnesOwn) {
  MatchTable table({}, {God::Mortal, "CPU1"});
  GameManager& gm = *table.gm;
  const auto builds = [&] {
    const PawnManager* worker = gm.activeplayer == 1 ? gm.activeWorker() : nullptr;
    return worker && worker->Status == Step::Building;
  };
  for (int i = 0; i < 4000 && !builds(); ++i) {
    if (gm.mover() == 0 && !gm.stepUnderWay() && !gm.CountDownStarted) TapPlayer(table).play(*gm.legal().begin());
    table.frames(), table.letThink();
  }
  ASSERT_TRUE(builds());
  table.tap(gm.worker(0, 0)->square());
  ASSERT_TRUE(builds());
  ASSERT_TRUE(table.rest());
  EXPECT_EQ(gm.activeplayer, 0);
  EXPECT_EQ(gm.activepawn, -1);
}

TEST_F(Touches, TheSecondOfADoubleTapIsNot) {
  MatchTable twice({God::Hephaestus});
  const auto play = [&](const char* cell) { twice.tap(squareOf(cell)), twice.rest(); };
  for (const char* cell : {"c3", "a1", "d5", "e5", "c3", "c4"}) play(cell);
  const Vec2 point = *twice.visiblePoint(squareOf("c5"));
  twice.touch(point), twice.touch(point);
  twice.rest();
  EXPECT_EQ(twice.gm->GodHephaestusNumberofBuild, 1);
}

// Nothing moves when a worker is chosen, so people tap him again. He hides the marked squares behind him.
TEST_F(Touches, WhoIsTappedAgainStaysWhereHeIs) {
  const PawnManager& worker = *table.gm->workerAt(squareOf("c3"));
  for (const float height : {0.3f, 0.9f, 1.5f})
    for (const int wait : {4, 7, 16, 40}) {  // frames
      table.tap(squareOf("a1"));
      table.frames(30);
      const Vec2 body = table.app.mainCamera()->toScreen(table.gm->pointOn(worker.square(), height));
      ASSERT_EQ(table.app.input().under(body).front(), &worker.object()) << height;
      table.touch(body), table.frames(wait), table.touch(body);
      table.rest();
      EXPECT_EQ(last(), "e5") << height << ", " << wait;
      EXPECT_EQ(table.gm->activeWorker(), &worker) << height << ", " << wait;
    }
}

// Nor does anything move when an opponent is chosen.
TEST(TouchesOfScylla, LetNobodyGoWhenTheyComeTwice) {
  MatchTable table({God::Scylla});
  for (const char* cell : {"c3", "a1", "c4", "e5", "c3"}) table.tap(squareOf(cell)), table.rest();
  const Vec2 point = *table.visiblePoint(squareOf("c4"));
  for (const int wait : {8, 30}) table.touch(point), table.frames(wait);
  table.tap(squareOf("b2"));
  table.rest();
  EXPECT_EQ(table.gm->lastAction(), "c3->b2&c4=>c3");
}

// --- What floats over a worker

// Two of each stand in the middle, as close as they can.
struct SignTable {
  explicit SignTable(God god) : table({god}, {God::Apollo}) {
    for (const char* cell : {"b3", "c3", "b4", "c4"}) table.tap(squareOf(cell)), table.rest();
  }
  void tap(const char* cell) {
    const auto point = markAbove(table.app, squareOf(cell));
    ASSERT_TRUE(point) << cell;
    table.touch(*point);
    table.rest();
  }
  void select(const char* cell) {
    tap(cell);
    table.frames(30);
  }
  std::string last() { return table.gm->lastAction(); }
  MatchTable table;
};

TEST(Signs, MeanWhoStandsBelow) {
  SignTable charon(God::Charon);
  charon.select("b3");
  EXPECT_EQ(charon.table.gm->activeWorker(), charon.table.gm->workerAt(squareOf("b3")));
  charon.tap("b4");
  EXPECT_EQ(charon.last(), "b4=>b2");

  SignTable odysseus(God::Odysseus);
  odysseus.select("b3");
  odysseus.tap("c4");
  EXPECT_EQ(odysseus.table.gm->activeWorker()->Status, Step::Corner);

  SignTable twins(God::CastorPollux);
  twins.select("b3");
  twins.table.tap(squareOf("a3"));
  twins.table.rest();
  twins.table.frames(30);
  twins.tap("c3");
  EXPECT_EQ(twins.last(), "b3->a3");
  EXPECT_EQ(twins.table.gm->activeWorker(), twins.table.gm->workerAt(squareOf("c3")));
}

// Of two who may build one is chosen, and over the other there is an arrow, however often one changes.
TEST(Signs, StandOverWhoMayBuildInstead) {
  struct Pair {
    God god;
    std::vector<const char*> played;
    const char *chosen, *other;
  };
  for (const Pair& c : {Pair{God::Graeae, {"c3", "a1", "e5", "d3", "d1", "c3->c4"}, "e5", "a1"},
                        Pair{God::Terpsichore, {"b2", "d2", "c5", "e5", "b2->b3", "d2->d3"}, "d3", "b3"}}) {
    MatchTable table({c.god});
    for (const char* action : c.played) TapPlayer(table).play(action), table.rest();
    Square chosen = squareOf(c.chosen), other = squareOf(c.other);
    for (int change = 0; change < 3; ++change, std::swap(chosen, other)) {
      if (change > 0) table.tap(chosen), table.frames(30);
      ASSERT_EQ(table.gm->activeWorker(), table.gm->workerAt(chosen)) << change;
      const auto arrows = table.app.allByTag("ArrowSelectIndicator");
      ASSERT_EQ(arrows.size(), 1u) << change;
      const auto aside = arrows[0]->position() - table.gm->pointOn(other);
      EXPECT_LT(std::hypot(aside.x, aside.z), 0.5f * table.gm->gridSize) << change;
    }
  }
}

// Whoever taps a square that he sees beside a sign gets the square.
TEST(Signs, LeaveTheSquaresBehindThemFree) {
  SignTable signs(God::Odysseus);  // over both opponents
  signs.select("b3");
  runtime::App& app = signs.table.app;
  ASSERT_EQ(app.allComponents<FloatingMark>().size(), 2u);
  for (const float tilt : {-25.f, 5.f, 40.f})
    for (float turn = 0; turn < 360; turn += 45) {
      signs.table.look({tilt, turn});
      eachSquare([&](Square s) {
        if (signs.table.gm->workerAt(s)) return;
        int seen = 0, free = 0;
        for (float x = -0.42f; x < 0.5f; x += 0.14f)
          for (float z = -0.42f; z < 0.5f; z += 0.14f) {
            const runtime::Vec3 aside = runtime::Vec3{x, 0, z} * signs.table.gm->gridSize;
            const Vec2 point = app.mainCamera()->toScreen(signs.table.gm->pointOn(s) + aside);
            bool covered = false;
            for (const runtime::Object* o : app.input().under(point)) {
              if (o->get<FloatingMark>()) {
                covered |= o->get<runtime::Collider>()->isSeenAt(point);
                continue;
              }
              const auto* thing = o->get<OnSquare>();
              if (!thing || thing->square() != s) break;
              ++seen, free += !covered;
              break;
            }
          }
        EXPECT_GE(free * 3, seen * 2) << cellOf(s) << " from " << tilt << ", " << turn;
      });
    }
}

// She sings towards row a: who stands there can't be lured any further.
TEST(TouchesOfTheSiren, ChooseNobodyWhereNobodyIsLured) {
  MatchTable table({God::Siren});
  TapPlayer player(table);
  for (const char* action : {"W", "c3", "e1", "a1", "a5"}) player.play(action), table.rest();
  table.tap(squareOf("a5"));
  table.rest();
  EXPECT_EQ(table.gm->activepawn, -1);
  for (const char* cell : {"c3", "c4"}) table.tap(squareOf(cell)), table.rest();
  EXPECT_EQ(table.gm->lastAction(), "c3->c4");
}

// Hers can do nothing before she has ended her song.
TEST(TouchesOfTheSiren, BetweenTwoLuresChooseNoneOfHers) {
  MatchTable table({God::Siren});
  TapPlayer player(table);
  for (const char* action : {"W", "c1", "e1", "c3", "c5", "c3=>b3"}) player.play(action), table.rest();
  table.frames(40);
  table.tap(squareOf("c1"));
  table.rest();
  EXPECT_EQ(table.gm->activeWorker()->Status, Step::LureSelected);
  table.tap(squareOf("c5"));
  table.rest();
  EXPECT_EQ(table.gm->lastAction(), "c5=>b5");
}

// Adonis wants the one on a5 to come: the others stay where they are.
TEST(TouchesOfProteus, TakeNobodyAlongWhoCannotFollow) {
  MatchTable table({God::Adonis}, {God::Proteus});
  TapPlayer player(table);
  for (const char* action : {"b2", "d4", "c2", "a5", "c1", "d4->d3", "Tile-c4", "Select b2", "Select a5"})
    player.play(action), table.rest();
  for (const char* cell : {"c2", "c1"}) table.tap(squareOf(cell)), table.rest(), table.frames(30);
  EXPECT_EQ(table.gm->GodProteusPawnId, -1);
  EXPECT_TRUE(table.gm->indicators().markedSince(squareOf("a5")));
}

// The first two of the opponent's that she could have.
TEST(TouchesOfEris, TellWhomSheMayNotControl) {
  MatchTable table({God::Eris});
  TapPlayer player(table);
  for (const char* action : {"a1", "e1", "b3", "d3", "a1->a2", "Tile-a1", "b3->b4", "Tile-b5"})
    player.play(action), table.rest();
  const auto isTold = [&] {
    table.frames(4);
    return table.app.find("NoMovesNotification(Clone)") != nullptr;
  };
  table.tap(squareOf("b4"));
  EXPECT_TRUE(isTold());
  while (isTold()) continue;

  table.tap(squareOf("d3"));  // whom she may have: no word about the other one
  for (int i = 0; i < 10; ++i) ASSERT_FALSE(isTold());
  ASSERT_EQ(table.gm->activeWorker(), table.gm->workerAt(squareOf("d3")));
  table.tap(squareOf("b4"));
  EXPECT_TRUE(isTold());
}

// Persephone wants somebody to move up, and d3 can't.
TEST(TouchesOfEris, TellWhenAnotherPowerKeepsHerFromOne) {
  MatchTable table({God::Eris}, {God::Persephone});
  TapPlayer player(table);
  for (const char* action : {"a1", "e1", "b3", "d3", "a1->a2", "Tile-a1", "b3->b4", "Tile-b5"})
    player.play(action), table.rest();
  table.tap(squareOf("d3"));
  table.frames(4);
  const runtime::Object* notice = table.app.find("NoMovesNotification(Clone)");
  ASSERT_TRUE(notice);
  EXPECT_EQ(notice->child("Why/Text")->get<runtime::Text>()->text, "PERSEPHONE: A WORKER MUST MOVE UP");
}

// Only the hourglass that offers an undo stands before the world.
TEST_F(Touches, GoPastTheOtherHourglass) {
  table.tap(squareOf("c4"));
  table.rest();
  const auto under = [&](const char* hourglass) {
    const auto corners = table.app.find(hourglass)->get<runtime::Box>()->corners();
    for (const runtime::Object* o : table.app.input().under((corners[0] + corners[2]) * 0.5f))
      if (o->getInParents<runtime::Button>()) return true;
    return false;
  };
  EXPECT_TRUE(under("Hourglass1"));
  EXPECT_FALSE(under("Hourglass2"));
}

}  // namespace
