#include "match/services/tutorial.h"

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/sequences/action_sequences.h"
#include "match/turn/placement.h"
#include "match/turn/turn_change.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

namespace {

constexpr int kOpening = 24;  // actions: the workers are placed, and each player has had five turns
constexpr const char* kScript[] = {"d3",     "a3",      "d5",     "c4",                            // workers
                                   "a3->b3", "Tile-a2", "c4->b4", "Tile-c5", "b3->a3", "Tile-b2",  //
                                   "b4->c4", "Tile-b5", "a3->b3", "Tile-b2", "c4->b4", "Tile-b5",  //
                                   "b3->a3", "Tile-b3", "b4->c4", "Tile-b4", "a3->a2", "Tile-b2",  //
                                   "c4->c5", "Tile-b4",  // up to here the opening
                                   "d3->c2", "Tile-b3", "c5->b5", "Tile-b4", "a2->b3", "Dome-b4",  //
                                   "b5->c4", "Tile-c3", "b3->b2"};

// What the player is told from this action on; with `chosen` only once a worker is selected.
struct Hint {
  int played;
  bool chosen;
  runtime::Words words;
};
constexpr Hint kHints[] = {
    {24, false, runtime::Words("LET'S START!\n\nSELECT YOUR WORKER...")},
    {24, true, runtime::Words("MOVE...")},
    {25, false, runtime::Words("...AND THEN BUILD.")},
    {26, false, runtime::Words("")},
    {28, false, runtime::Words("BUILD A DOME TO STOP THE OPPONENT!\n\nDRAG ANYWHERE TO TURN THE BOARD.")},
    {30, false, runtime::Words("")},
    {32, false, runtime::Words("MOVE UP TO LEVEL THREE TO WIN!")},
    {33, false, runtime::Words("NICE WORK!\n\nTRY DIFFERENT GODS FOR POWERFUL GAME-CHANGING ABILITIES!")}};

std::string hintFor(int played, bool chosen) {
  const Hint* due = nullptr;
  for (const Hint& hint : kHints)
    if (hint.played < played || (hint.played == played && (chosen || !hint.chosen))) due = &hint;
  return due ? runtime::say(due->words) : "";
}

// While the opening is played nothing is seen or heard of it.
class Opening {
 public:
  explicit Opening(GameManager& match) : gm(match) {
    gm.RecoveringBoardGameState = true;
    workerSpeed = buildingSpeed = 0;
    effectsAreSilent = true;
  }
  ~Opening() {
    gm.RecoveringBoardGameState = false;
    gm.RecoveringBoardGameStateCompleted = true;
    workerSpeed = buildingSpeed = 1;
    effectsAreSilent = false;
  }
  Opening(const Opening&) = delete;

 private:
  GameManager& gm;
};

}  // namespace

bool Tutorial::running() { return setting::tutorialMode(); }

void Tutorial::beginWithRules() { withRules_ = !setting::multiplayer() && !setting::rulesRead(); }

// The card comes first: behind it the board of the last match may still stand.
void Tutorial::prepare() {
  if (running()) {
    gm.TutorialListofMoves.assign(std::begin(kScript), std::end(kScript));
    // Whoever begins alone finds the computer there in his next matches, too, at a level that he chose before.
    const setting::Seat opponent = setting::seat(1);
    if (!opponent.localCpu.isStored()) opponent.localCpu = opponent.cpu();
  }
  if (std::exchange(withRules_.get(), false) || running())
    gm.app().createFrom("RulesCard", gm.app().find("CanvasVersusPanels"));
}

bool Tutorial::rulesAreRead() {
  const auto* card = runtime::App::current().findComponent<RulesCard>();
  return !card || card->isRead();
}

void Tutorial::step() {
  if (gm.RecoveringBoardGameState) return;
  if (!gm.RecoveringBoardGameStateCompleted) return gm.startService(playOpening());
  if (gm.GameEnd) setting::guidedGameDone = true;  // who has left before finds it again
  if (!gm.CoroutineRunning()) show(hintFor(gm.legal().histCount, gm.activepawn != -1));
}

runtime::Sequence Tutorial::playOpening() {
  const Opening opening(gm);
  if (runtime::Object* pivot = gm.app().find("CameraPivot")) pivot->setLocalAngles({0, 284.2f, 0});

  const GameManager& match = gm;
  while (gm.legal().histCount < kOpening) {
    const Action next = parseAction(gm.scriptedAction());
    if (!gm.applyIfLegal(next.text)) {  // gods have changed the rules: play freely
      gm.TutorialListofMoves.clear();
      break;
    }
    const bool places = next.is(ActionKind::Place);
    gm.Logger(gm.logLine("Human", places ? "PlacePawn" : next.moves() ? "Move" : "Build", next.text));
    if (places) {
      const int player = gm.placement().CalculatePlayerToPlacePawn();
      gm.start(gm.sequences().AddPawn(player, gm.placement().CalculatePawnIdToPlace(), next.to, true));
    } else {
      if (PawnManager* worker = next.moves() ? gm.workerAt(next.from) : nullptr) gm.choose(*worker);
      gm.dispatch().show(next);
    }
    co_await runtime::until([&match] { return match.busy == 0; });
    if (gm.activeplayer == -1 && gm.NumPawns == gm.TotalNumberofPawn) gm.placement().ChangePlayerandDestroyGrid();
    if (gm.CountDownStarted) gm.turn().handOver();  // nobody thinks again
  }
  gm.m_Players[1].isCPU = gm.m_Players[1].isCPUOriginal = true;
  effectsAreSilent = false;  // the card's button is heard

  const runtime::Ref<RulesCard> card = gm.app().findComponent<RulesCard>();
  co_await runtime::until([&card] { return !card || card->isRead(); });
  if (card) card->leave();
}

void Tutorial::show(const std::string& words) {
  runtime::Object* popup = gm.app().find("TutorialModePopup(Clone)");
  if (popup && popup->child("Content/UnlockText")->get<runtime::Text>()->text == words) return;
  if (popup) popup->destroy();
  if (words.empty()) return;
  popup = &gm.app().createFrom("TutorialModePopup", gm.app().find("Canvas"));
  popup->child("Content/UnlockText")->get<runtime::Text>()->text = words;
  runtime::tween::opacity(*popup, 1, 0.25);
}

// --- The card

void RulesCard::onShown() {
  start_->pressed.add(this, [this] {
    if (read_) return;
    playClick();
    read_ = true;
    setting::rulesRead = true;
    if (!Tutorial::running()) leave();
  });
}

void RulesCard::leave() {
  object().get<runtime::CanvasGroup>()->takesTaps = false;
  start(fadeOut());
}

runtime::Sequence RulesCard::fadeOut() {
  runtime::tween::opacity(object(), 0, 0.4).realTime();
  co_await runtime::realSeconds(0.4);
  object().destroy();
}

// Its pictures are of things that stand elsewhere.
void RulesCard::onDestroyed() {
  for (const auto* picture : object().allInChildren<runtime::Picture>())
    if (picture->stage) picture->stage->object().destroy();
}
