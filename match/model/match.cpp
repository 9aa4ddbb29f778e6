#include "match/model/match.h"

#include <algorithm>
#include <utility>

#include "engine/api/java_api_impl.h"
#include "match/catalogue/settings.h"
#include "match/model/computer_player.h"
#include "runtime/app.h"

namespace {
// Owns the sequences that outlive an undo.
class ServiceRunner : public runtime::Component {};
}  // namespace

Match::Match() = default;
Match::~Match() = default;

Match* Match::current() { return runtime::App::current().findComponent<Match>(); }

// --- The engine

namespace {
// What a player's god is called there. Hecate's workers are hidden by the match; to the engine she is nobody.
std::string powerOf(const Player& player) { return namesOf(player.GodName).playedAs; }
}  // namespace

void Match::startEngine() {
  auto engine = std::make_unique<::api::JavaApiImpl>();
  engine->init(::api::SearchType::MOBILE, nullptr, OrvuIntegration::speed(), 5.0, 8, 0, powerOf(m_Players.at(0)),
               powerOf(m_Players.at(1)));
  api_ = std::move(engine);
  OrvuVersion = "D-" + ::api::JavaApiImpl::getVersion();
  actions_ = ~std::size_t(0);  // a new match, though it may be as long as the last one
  changed();
}

void Match::changed() {
  ++changes_;
  const std::size_t actions = api_->history.size();
  if (std::exchange(actions_, actions) != actions) historyChanged(int(actions));
}

void Match::applyAction(std::string_view text) {
  api_->applyMove(std::string(text));  // a copy: the text may belong to the list that goes now
  changed();
}

bool Match::applyIfLegal(std::string_view text) {
  if (!legal().contains(text)) return false;
  applyAction(text);
  return true;
}

void Match::undoAction() {
  api_->undo();
  changed();
}

void Match::undoWholeTurn() {
  api_->undoWholeTurn();
  changed();
}

const LegalActions& Match::legal() const {
  if (legalOf_ != changes_) {
    legal_ = api_ ? LegalActions(*api_) : LegalActions();
    legalOf_ = changes_;
  }
  return legal_;
}

bool Match::mustLoseThisTurn() const {
  if (mustLoseOf_ != changes_) {
    // In a match that has become too long the engine no longer looks ahead.
    mustLose_ = api_ && (api_->mustLoseThisTurn() || (legal().drawn && legal().onlyResign()));
    mustLoseOf_ = changes_;
  }
  return mustLose_;
}

std::string Match::scriptedAction() const {
  const auto played = std::size_t(legal().histCount);
  return played < TutorialListofMoves.size() ? TutorialListofMoves[played] : "";
}

void Match::startService(runtime::Sequence sequence) {
  if (!services_) services_ = object().add<ServiceRunner>();
  services_->start(std::move(sequence));
}

std::string Match::lastAction() const { return api_ && !api_->history.empty() ? api_->history.back() : ""; }

Match::Tower Match::towerInEngine(Square s) const {
  const ::api::StateForApi state = api_->getState();
  const int height = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)].height;
  return {height % 4, height >= 4};
}

int Match::ownerInEngine(Square s) const {
  if (!s.onBoard()) return -1;
  return api_->getState().boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)].owner - 1;
}

std::string Match::differenceFromEngine() const {
  if (!api_) return "";
  const ::api::StateForApi state = api_->getState();
  std::string difference;
  eachSquare([&](Square s) {
    const auto& cell = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)];
    const int code = cell.isDome ? 4 : cell.height;
    const int owner = WhoIsThisPawnOwner(s);
    if (Buildings[s] != code)
      difference += cellOf(s) + ": " + std::to_string(Buildings[s]) + " stands for " + std::to_string(code) + "; ";
    if (owner != cell.owner - 1)
      difference += cellOf(s) + ": player " + std::to_string(owner) + " for " + std::to_string(cell.owner - 1) + "; ";
  });
  return difference;
}

// --- The turn's beginning

void Match::SaveStart() {
  StartTurn = *this;
  for (std::size_t p = 0; p < m_Players.size(); ++p) StartTurnIsCPU[p] = m_Players[p].isCPU;
}

void Match::RestoreStart(bool isreset) {
  // Eris has players change sides within a turn.
  if (!isreset || active().GodName == God::Eris)
    for (std::size_t p = 0; p < m_Players.size(); ++p) m_Players[p].isCPU = StartTurnIsCPU[p];
  static_cast<TurnState&>(*this) = StartTurn;
  HeroAchillesBuildBeforeMoveThisTurn = false;
}

void Match::GetCurrentBoard() {
  m_Game = {{}, Buildings, activeplayer, NumPawns, TotalNumberofPawn};
  for (const Player& p : m_Players) {
    TurnStart::Seat& seat = m_Game.m_Players.emplace_back(TurnStart::Seat{p.GodName, p.StaticGodName, {}});
    for (const auto& w : p.m_Pawns) seat.m_Pawns.push_back({w, w ? w->square() : kNoSquare, w ? w->figure : 0});
  }
}

void Match::ResetVariables() {
  static_cast<TurnState&>(*this) = {};
  StartTurn = {};
  static_cast<BoardState&>(*this) = {};
  static_cast<Seats&>(*this) = {.m_Players = std::move(m_Players), .m_NumberOfPlayers = m_NumberOfPlayers};
  static_cast<TurnCursor&>(*this) = {.oldactivepawn = activepawn};
  static_cast<OnlineState&>(*this) = {};
  static_cast<HandOver&>(*this) = {};
  Multiplayer = setting::multiplayer();
  Singleplayer = false;
  GridCreated = GamePause = GameEnd = WinSoundPlayed = false;
}

// --- Players

PawnManager* Match::worker(int playerid, int pawnid) const {
  if (playerid < 0 || std::size_t(playerid) >= m_Players.size()) return nullptr;
  const auto& workers = m_Players[std::size_t(playerid)].m_Pawns;
  return pawnid >= 0 && std::size_t(pawnid) < workers.size() ? workers[std::size_t(pawnid)].get() : nullptr;
}

PawnManager* Match::activeWorker() const { return worker(activeplayer, activepawn); }

int Match::OtherPawn(int playerid, int pawnid) const {
  if (m_Players[std::size_t(playerid)].m_Pawns.size() != 2) return -1;
  return pawnid == 0 ? 1 : 0;
}

PawnManager* Match::otherWorker(int playerid, int pawnid) const {
  return worker(playerid, OtherPawn(playerid, pawnid));
}

bool Match::PawnAreNeighbouring(int playerid) const {
  const auto& workers = m_Players[std::size_t(playerid)].m_Pawns;
  return std::ranges::adjacent_find(workers, [](const auto& a, const auto& b) {
           return a && b && !a->square().touches(b->square());
         }) == workers.end();
}

int Match::CheckIfGodisPlaying(God god) const {
  const auto found =
      std::ranges::find_if(m_Players, [&](const Player& p) { return p.StaticGodName == god || p.GodName == god; });
  return found == m_Players.end() ? -1 : int(found - m_Players.begin());
}

int Match::CountNumberOfGods(God god) const { return int(std::ranges::count(m_Players, god, &Player::GodName)); }
int Match::winner() const {
  const auto found = std::ranges::find_if(m_Players, &Player::isWinner);
  return found == m_Players.end() ? -1 : int(found - m_Players.begin());
}

// --- Who decides

// During a controlled turn the active player's workers are played by the one who controls him.
int Match::controller() const { return GodDionysusEndImpersonate ? other(activeplayer) : activeplayer; }

int Match::decider() const {
  if (!CountDownStarted) return mover();
  if (activeplayer != -1) return controller();
  return activeplayerplacingpawn != -1 ? activeplayerplacingpawn : singer;
}

int Match::acting() const { return activeplayer != -1 ? controller() : activeplayerplacingpawn; }

bool Match::turnIsPassing() const {
  const bool gaeaIsAsked = legal().awaiting(awaits::kGaeaWorker) && !stepUnderWay();  // in the middle of a turn
  return acting() != -1 && acting() != decider() && !gaeaIsAsked;
}

bool Match::isRealComputer(int playerid) const {
  return playerid >= 0 && std::size_t(playerid) < m_Players.size() && m_Players[std::size_t(playerid)].isCPUOriginal;
}

bool Match::MayActHere() const {
  return Multiplayer ? decider() == OriginalLocalPlayerId : decider() != -1 && !isRealComputer(decider());
}

bool Match::isPlayedHere(int playerid) const {
  return Multiplayer ? playerid == LocalPlayerId : !m_Players[std::size_t(playerid)].isCPU;
}

// --- The board

PawnManager* Match::workerAt(Square s) const {
  for (const Player& p : m_Players)
    for (const auto& w : p.m_Pawns)
      if (w && w->square() == s) return w.get();
  return nullptr;
}

int Match::WhoIsThisPawnOwner(Square s) const {
  for (std::size_t p = 0; p < m_Players.size(); ++p)
    for (const auto& w : m_Players[p].m_Pawns)
      if (w && w->square() == s) return int(p);
  return -1;
}

int Match::WhoIsThisPawnId(Square s) const {
  const int owner = WhoIsThisPawnOwner(s);
  if (owner == -1) return -1;
  const auto& workers = m_Players[std::size_t(owner)].m_Pawns;
  return int(std::ranges::find_if(workers, [&](const auto& w) { return w && w->square() == s; }) - workers.begin());
}

std::optional<God> Match::WhoIsThere(Square s) const {
  const int owner = WhoIsThisPawnOwner(s);
  if (owner == -1) return std::nullopt;
  return m_Players[std::size_t(owner)].GodName;
}

float Match::CalculateHeight(int buildings) const {
  constexpr float kSeated = 0.95f;  // pieces stand a little into each other
  const float pieces[] = {baseSize, midSize, topSize, domeSize};
  float height = boardSize;
  for (int i = 0; i < std::min(buildings, 4); ++i) height += kSeated * pieces[i];
  return height;
}

runtime::Vec3 Match::pointOn(Square s, float above) const {
  const float top = s.onBoard() ? CalculateHeight(Buildings[s]) : boardSize;
  return {gridSize * float(s.x), top + above, gridSize * float(s.z)};
}

void Match::CreateGrid() {
  Buildings = {};
  for (int x = -3; x <= 3; ++x)
    for (int z = -3; z <= 3; ++z) CreateGrid({x, z});
}

void Match::CreateGrid(Square s) {
  runtime::Object& square = app().createFrom(m_Grid, app().find("Grids"));
  square.setPosition({gridSize * float(s.x), boardSize, gridSize * float(s.z)});
  square.setName("Grid (" + std::to_string(s.x + 3) + "," + std::to_string(s.z + 3) + ")");
  const auto setLayer = [](auto& self, runtime::Object& branch) -> void {
    branch.layer = "CameraInputLayer";
    for (runtime::Object* child : branch.children()) self(self, *child);
  };
  setLayer(setLayer, square);
  gridAt(s) = square.get<Grid>();
}

void Match::offer(PawnManager& worker, Step step) {
  worker.isPlaying = true;
  worker.Status = step;
}

void Match::choose(PawnManager& worker, Step step) {
  choose(worker);
  worker.setStep(step);
}

void Match::choose(PawnManager& worker) {
  activepawn = worker.pawnid;
  worker.isPlaying = true;
}

void Match::chooseNewcomer() { activepawn = 0; }

void Match::done(PawnManager& worker, Step after) {
  worker.isPlaying = false;
  worker.Status = after;
}

void Match::letGo() {
  oldactivepawn = activepawn;
  activepawn = -1;
}

void Match::DestroyGrid() {
  for (auto& row : m_Grids)
    for (auto& square : row)
      if (square) square->Destroy();
}

runtime::Toggle* Match::atlasToggle() const {
  const runtime::Object* canvas = app().find("Canvas");
  const runtime::Object* button = canvas ? canvas->child("ControlPanel/GodAtlasBuildDome") : nullptr;
  return button ? button->get<runtime::Toggle>() : nullptr;
}

bool Match::AtlasWantsDome() const {
  const runtime::Toggle* toggle = atlasToggle();
  return toggle && toggle->on();
}
