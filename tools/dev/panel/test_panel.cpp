#include "tools/dev/panel/test_panel.h"

#include <algorithm>

#include "legacy/ai/board/known_gods.h"
#include "legacy/ai/moves/evaluate.h"
#include "runtime/app.h"
#include "runtime/words.h"

using namespace legacy;
using runtime::Slider;

namespace {

constexpr runtime::Vec2 kBesideList[] = {{44, 150}, {44, 81}};  // god controls

std::string nameOf(God god) { return namesOf(god).card; }

God godAt(int entry) { return entry <= 0 ? God::Mortal : kKnownGods[std::size_t(entry - 1)]; }

// The ways that the two sliders of a token go round.
constexpr Square kDirections[] = {{1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}};

}  // namespace

// --- The panel itself

void TestPanel::begin() {
  m_Game.m_Players.assign(2, {});
  std::vector<std::string> names{nameOf(God::Mortal)};
  for (const God god : kKnownGods) names.push_back(nameOf(god));
  for (const int player : {0, 1}) {
    runtime::DropDown& list = *p.AIGod[std::size_t(player)];
    list.options = names;
    list.setWithoutNotify(0);
    list.changed.add(this, [this, player](int) { SelectGod(player); });
  }
  for (const GodControl& control : p.controls) control.box->object().setActive(false);
  p.AeolusWind->changed.add(this, [this](float v) { UpdateWindToken(v); });
  p.SirenToken->changed.add(this, [this](float v) { turnToken("SirenToken", v); });
  p.ClioBuild->changed.add(this, [this](float v) {
    m_Game.GodClioNumberofBuild[std::size_t(m_Game.activeplayer)] = int(v);
    label(*p.ClioBuild, int(v), true);
  });
  for (Slider* slider : {p.MorpheusBuild.get(), p.GaeaPawn.get()})
    slider->changed.add(this, [this, slider](float v) { label(*slider, int(v)); });
  p.DionysusPower->changed.add(this, [this](bool on) { m_Game.GodDionysusStartImpersonate = on; });
  ResetAI();
}

void TestPanel::ResetAI() {
  stopSequences();
  std::vector<Side> sides = std::move(m_Game.m_Players);
  m_Game = {};
  m_Game.m_Players = std::move(sides);
  p.ai->CleanHashTable();
  p.TurnNumber->text = "Turn 0";
  p.AILevel->set("1");
  p.ActivePlayer->set("0");
  p.Result->set("");
  p.Winner->text.clear();
  p.Actions->text = runtime::say("Heights 0 to 4; Workers on heights 0 to 3: A to D (player 0), Q to T (player 1)");
  p.winnerBackground->setActive(false);
  p.CalculateMove->interactable = true;
  for (const auto& field : p.InputField) field->set("0");
  for (const GodControl& control : p.controls)
    if (auto* toggle = control.box->object().get<runtime::Toggle>()) toggle->set(false);
  for (const auto& [slider, value] : {std::pair{p.AeolusWind.get(), 1},
                                      {p.SirenToken.get(), 1},
                                      {p.ClioBuild.get(), 0},
                                      {p.MorpheusBuild.get(), 0},
                                      {p.GaeaPawn.get(), 2}}) {
    slider->setWithoutNotify(float(value));
    slider->changed(float(value));
  }
}

void TestPanel::label(Slider& slider, int value, bool orMore) {
  if (const runtime::Object* words = slider.object().child("Value"))
    words->get<runtime::Text>()->text = orMore && value >= 4 ? "3+" : std::to_string(value);
}

panel::Cells TestPanel::cells() const {
  panel::Cells texts;
  std::ranges::transform(p.InputField, texts.begin(), [](const auto& field) { return field->value(); });
  return texts;
}

void TestPanel::show(const panel::Cells& texts) {
  for (std::size_t i = 0; i < texts.size(); ++i) p.InputField[i]->set(texts[i]);
}

// Where the answer would stand.
void TestPanel::refuse(const std::string& why) {
  app().log(why);
  p.Actions->text = why;
}

bool TestPanel::GetCurrentSimulatedBoard() {
  stopSequences();  // somebody may still walk up
  const std::string& who = p.ActivePlayer->value();
  if (who != "0" && who != "1") return refuse(runtime::say("The active player is 0 or 1, not \"{}\"", {who})), false;
  p.Actions->text.clear();
  p.Result->set("");
  m_Game.activeplayer = m_Game.thinker = who[0] - '0';
  for (const int player : {0, 1}) {
    Side& side = m_Game.side(player);
    side.GodName = side.StaticGodName = godAt(p.AIGod[std::size_t(player)]->value());
  }
  panel::read(cells(), m_Game);
  return true;
}

// --- Gods

void TestPanel::SelectGod(int player) {
  const God god = godAt(p.AIGod[std::size_t(player)]->value());
  const God other = godAt(p.AIGod[std::size_t(1 - player)]->value());
  m_Game.side(player).GodName = god;
  for (const GodControl& control : p.controls) {
    if (control.god == god) {
      control.box->object().setActive(true);
      control.box->setAnchored(kBesideList[player]);
    } else if (control.god != other) {
      control.box->object().setActive(false);
    }
  }
  placeToken(God::Aeolus, "WindToken");
  placeToken(God::Siren, "SirenToken");
}

// Beside the board, as long as somebody has the god.
void TestPanel::placeToken(God god, const std::string& name) {
  const bool wanted = std::ranges::any_of(p.AIGod, [&](const auto& list) { return godAt(list->value()) == god; });
  runtime::Object* token = app().findByTag(name);
  if (!wanted && token) token->destroy();
  if (!wanted || token) return;
  app().createFrom(name, app().find("Board"));
  Slider& slider = god == God::Aeolus ? *p.AeolusWind : *p.SirenToken;
  slider.setWithoutNotify(1);
  slider.changed(1);
}

void TestPanel::UpdateWindToken(float direction) {
  const int d = int(direction);
  const Square wind = d >= 1 && d <= 8 ? kDirections[d - 1] : Square{0, 0};
  m_Game.GodAeolusBlockedx = wind.x, m_Game.GodAeolusBlockedz = wind.z;
  turnToken("WindToken", direction);
}

void TestPanel::turnToken(const char* tag, float direction) {
  if (runtime::Object* token = app().findByTag(tag))
    token->setLocalAngles({0, -22.5f + 45 * (float(int(direction)) - 1), 0});
}

// --- What the buttons do besides playing

void TestPanel::CurrentBoardScore() {
  if (GetCurrentSimulatedBoard()) p.Result->set(std::to_string(evaluate(m_Game, m_Game.activeplayer)));
}

void TestPanel::climb(Search search) {
  if (!GetCurrentSimulatedBoard()) return;
  if (m_Game.side(0).m_Pawns.empty()) return refuse(runtime::say("The first player has no Worker who could climb"));
  const auto path = search(m_Game, {0, 0});
  app().log(std::string("result=") + (path ? "True" : "False"));
  app().log("GM.Buildings=" + std::to_string(m_Game.m_Board[{0, 0}]));
  if (path) start(walkUp(*path));
}

runtime::Sequence TestPanel::walkUp(Path path) {
  for (const Square step : path) {
    app().log("move=" + std::to_string(step.x) + "," + std::to_string(step.z));
    walk(m_Game, {0, 0}, step);
    show(panel::write(m_Game));
    co_await runtime::seconds(0.5);
  }
}
