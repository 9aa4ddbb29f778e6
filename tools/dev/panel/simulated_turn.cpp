// One turn of a computer player on what is typed into the test board.
#include <algorithm>
#include <charconv>
#include <ostream>

#include "engine/api/java_api_impl.h"
#include "legacy/ai/board/actions.h"
#include "legacy/ai/board/rules.h"
#include "legacy/ai/moves/choosers.h"
#include "legacy/ai/moves/evaluate.h"
#include "match/catalogue/cards.h"
#include "runtime/app.h"
#include "runtime/words.h"
#include "tools/dev/panel/engine_turn.h"
#include "tools/dev/panel/test_panel.h"

using namespace legacy;

void TestPanel::SimulateAI() {
  if (!knowsLevel() || !GetCurrentSimulatedBoard()) return;
  dealChaosCards();
  dealPowers(m_Game);
  showGods();
  static_cast<ActionResult&>(m_Game) = {};
  m_Game.AdonisPlayerId = m_Game.AdonisPawnId = -1;
  ++m_Game.TurnNumber;
  const int mover = m_Game.activeplayer;
  p.TurnNumber->text =
      "Just Played Turn " + std::to_string(m_Game.TurnNumber) + " God=" + namesOf(m_Game.active().StaticGodName).card;
  logPosition();

  // Somebody stands on the third level already.
  for (const int player : {0, 1})
    if (std::ranges::any_of(m_Game.side(player).m_Pawns, [](const Worker& w) { return w.level == 3; }))
      return declare(player);
  if (const int loser = losesByAbsence(); loser != -1) return declare(1 - loser);

  if (asksTodaysEngine()) return playByEngine();
  ActionAi turn;
  if (!chooseActions(turn)) return declare(1 - mover);
  p.Result->set(std::to_string(p.ai->ScoredResult));
  play(turn);
  if (const int winner = winnerOf(m_Game); winner != -1) declare(winner);
  if (const int loser = losesByAbsence(); loser != -1) declare(1 - loser);
  passTurn();
  p.ActivePlayer->set(std::to_string(m_Game.activeplayer));
  show(panel::write(m_Game));
}

// "CPU1" to "CPU5", as in a match.
bool TestPanel::asksTodaysEngine() const {
  const std::string& text = p.AILevel->value();
  return text.size() == 4 && text.starts_with("CPU") && text[3] >= '1' && text[3] <= '5';
}

// A number means the earlier player, which always looks eight steps ahead: it takes no time.
bool TestPanel::knowsLevel() {
  const std::string& text = p.AILevel->value();
  int level = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), level);
  const bool isNumber = error == std::errc() && end == text.data() + text.size();
  if (isNumber || asksTodaysEngine()) return true;
  refuse(runtime::say("The level is a number, or CPU1 to CPU5, not \"{}\"", {text}));
  return false;
}

void TestPanel::showGods() {
  for (const int player : {0, 1}) p.AIGodName[std::size_t(player)]->text = namesOf(m_Game.side(player).GodName).card;
}

// Every god whom nobody plays and who suits Chaos, in any order.
void TestPanel::dealChaosCards() {
  if (m_Game.ChaosCardsDeck) return;
  m_Game.ChaosCardsDeck = std::make_shared<std::vector<GodCard>>();
  for (int god = 0; god < kGods; ++god) {
    const std::string& card = namesOf(God(god)).card;
    if (Cards::CheckIfChaosDeck(card) && !m_Game.isPlayingGod(God(god))) m_Game.ChaosCardsDeck->push_back({card, god});
  }
  std::ranges::shuffle(*m_Game.ChaosCardsDeck, app().randomSource);
  m_Game.ChaosCardsIndex = 0;
}

// --- The turn

void TestPanel::playByEngine() {
  panel::EngineTurn turn;
  try {
    turn = panel::playEngineTurn(m_Game, p.AILevel->value());
  } catch (const std::exception& e) {
    p.TurnNumber->text = "Turn " + std::to_string(--m_Game.TurnNumber);
    return refuse(e.what());
  }
  for (const auto& [action, then] : turn.steps) {
    app().log("OrvuD-" + api::JavaApiImpl::getVersion() + " - Move=" + action + " (" + then + ")");
    p.Actions->text += (p.Actions->text.empty() ? "" : ", ") + action;
  }
  if (turn.winner != -1) declare(turn.winner);
  m_Game.activeplayer = 1 - m_Game.activeplayer;
  p.ActivePlayer->set(std::to_string(m_Game.activeplayer));
  show(panel::write(m_Game));
}

// What the search has found, as seen from the worker. False: there is no step.
bool TestPanel::chooseActions(ActionAi& turn) const {
  p.ai->CalculateMove(m_Game);
  const auto way = [](const Actions& a) { return Square{a.x - a.startx, a.z - a.startz}; };
  if (!p.ai->BestActionMove) return false;
  turn.pawnid = p.ai->BestActionMove->pawnid;
  turn.move.step = way(*p.ai->BestActionMove);
  if (p.ai->BestActionBuild) turn.build.block = way(*p.ai->BestActionBuild);
  return true;
}

void TestPanel::play(const ActionAi& turn) {
  const int mover = m_Game.activeplayer;
  ExecuteMove(m_Game, turn.pawnid, turn.move, Purpose::kPlay);
  Build build = turn.build;
  if (build.block.set()) {
    // Harpies or a whirlpool may have carried the worker away from where it wanted to build.
    const Square here = m_Game.worker({mover, turn.pawnid}).at;
    const auto fits = [&](Square block) { return CheckIfBuildValid(m_Game, mover, here, block); };
    if (!fits(build.block)) {
      const auto other = std::ranges::find_if(kAround, fits);
      build.block = other == kAround.end() ? kNoSquare : *other;
    }
  }
  ExecuteBuild(m_Game, turn.pawnid, build, Purpose::kPlay);
  if (m_Game.side(mover).GodName == God::Clio) {
    const int builds = m_Game.GodClioNumberofBuild[std::size_t(mover)];
    p.ClioBuild->setWithoutNotify(float(std::min(builds, 4)));
    label(*p.ClioBuild, builds, true);
  }
  const int gaea = m_Game.CheckIfGodisPlaying(God::Gaea);
  if (!m_Game.domebuilt.set() || gaea == -1 || m_Game.side(gaea).m_Pawns.size() >= panel::kMostWorkers) return;
  const Square place = AIBestPlacetoSpawnPawnGaea(m_Game, m_Game.domebuilt);
  if (!place.set()) return app().log("There is no square for another worker of Gaea's");
  auto& workers = m_Game.side(gaea).m_Pawns;
  workers.push_back({place, m_Game.m_Board[place]});
  p.GaeaPawn->set(float(workers.size()));
}

// After a dome of Dionysus's the opponent has two turns: one that is controlled, and his own.
void TestPanel::passTurn() {
  const bool wasControlled = m_Game.GodDionysusStartImpersonate;
  const bool takesControl = m_Game.domebuilt.set() && m_Game.active().GodName == God::Dionysus;
  if (!wasControlled) m_Game.activeplayer = 1 - m_Game.activeplayer;
  p.DionysusPower->set(takesControl);
  m_Game.GodDionysusStartImpersonate = takesControl;
}

// --- The end

// Who has no worker left, or one in the abyss; -1: nobody.
int TestPanel::losesByAbsence() const {
  for (const int player : {1, 0}) {
    const auto& workers = m_Game.side(player).m_Pawns;
    const bool present = std::ranges::any_of(workers, [](const Worker& w) { return w.at.onBoard(); });
    const bool fell = std::ranges::any_of(workers, [&](const Worker& w) { return w.at == m_Game.GodTartatusLose; });
    if (!present || fell) return player;
  }
  return -1;
}

void TestPanel::declare(int winner) {
  p.Winner->text = "Player " + std::to_string(winner + 1) + " is Winner";
  p.winnerBackground->setActive(true);
  p.CalculateMove->interactable = false;
}

// --- Log.txt, if AI.cfg asks for it

void TestPanel::logPosition() {
  config_.begin(app().options().dataFolder);
  if (config_.setting("EnableLog", "OFF") != "ON") return;
  const std::string rule(48, '-');
  const std::string head = "------NEW TURN=" + std::to_string(m_Game.TurnNumber);
  std::ostream& log = config_.sr;
  log << rule << "\n" << head << std::string(rule.size() - head.size(), '-') << "\n";
  log << "------WHOPLAYS= " << m_Game.activeplayer << std::string(31, '-') << "\n" << rule << "\n" << rule << "\n";
  for (const int player : {0, 1})
    for (std::size_t w = 0; w < m_Game.side(player).m_Pawns.size(); ++w) {
      const Square at = m_Game.side(player).m_Pawns[w].at;
      log << "STATUS----- Player=" << player << ", Pawn=" << w << ", Position=(" << at.x << "," << at.z << ")\n";
    }
  log << rule << "\n" << PrintBoard(m_Game) << rule << "\n" << std::flush;
}
