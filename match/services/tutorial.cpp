#include "match/services/tutorial.h"

#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/loop/action_dispatch.h"
#include "match/sequences/action_sequences.h"
#include "match/turn/placement.h"
#include "match/turn/turn_change.h"
#include "presentation/marks.h"
#include "presentation/pawn_animation_controller.h"
#include "presentation/sounds.h"
#include "presentation/speed.h"
#include "runtime/app.h"
#include "runtime/particles.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"
#include "runtime/words.h"

using Show = PawnAnimationController;

namespace {

constexpr int kOpening = 24;  // actions: the workers are placed, and each player has had five turns
constexpr const char* kScript[] = {"d3",     "a3",      "d5",     "c4",                            // workers
                                   "a3->b3", "Tile-a2", "c4->b4", "Tile-c5", "b3->a3", "Tile-b2",  //
                                   "b4->c4", "Tile-b5", "a3->b3", "Tile-b2", "c4->b4", "Tile-b5",  //
                                   "b3->a3", "Tile-b3", "b4->c4", "Tile-b4", "a3->a2", "Tile-b2",  //
                                   "c4->c5", "Tile-b4",  // up to here the opening
                                   "d3->c2", "Tile-b3", "c5->b5", "Tile-b4", "a2->b3", "Dome-b4",  //
                                   "b5->c4", "Tile-c3", "b3->b2"};

// What the player is told, in this order.
struct Words {
  int played;   // actions
  bool chosen;  // only once a worker is selected
  const char *english, *italian;
};
constexpr Words kWords[] = {
    {24, false, "LET'S START!!\n\nSELECT YOUR WORKER...", "INIZIAMO!!\n\nSCEGLI UN LAVORATORE..."},
    {24, true, "MOVE...", "MUOVI..."},
    {25, false, "...AND THEN BUILD.", "...E POI COSTRUISCI."},
    {28, false, "BUILD A DOME TO STOP THE OPPONENT!\n\nSWIPE ANYWHERE TO ADJUST THE CAMERA.",
     "COSTRUISCI UNA CUPOLA PER FERMARE L'AVVERSARIO!\n\nTRASCINA IL DITO SULLO SCHERMO PER MODIFICARE "
     "L'INQUADRATURA."},
    {32, false, "MOVE UP TO LEVEL THREE TO WIN!", "SALI AL LIVELLO TRE PER VINCERE!"},
    {33, false, "NICE WORK!\n\nTRY DIFFERENT GODS FOR POWERFUL GAME-CHANGING ABILITIES!",
     "OTTIMO LAVORO!\n\nPROVA LE DIVERSE DIVINITA' CHE AGGIUNGONO DIVERSE ABILITA' NEL GIOCO!"}};
constexpr Words kBanner = {
    0, false, "THIS IS A BASIC TUTORIAL. CHECK OUT THE HELPER SECTION FOR MORE RULES INFO.",
    "QUESTO E' UN TUTORIAL BASE. ACCEDI ALLA SEZIONE AIUTO PER MAGGIORI CHIARIMENTI SULLE REGOLE."};

void removeWords(runtime::App& app) {
  if (runtime::Object* popup = app.find("TutorialModePopup(Clone)")) popup->destroy();
}

runtime::Object& say(runtime::App& app, const Words& words, const char* screen) {
  runtime::Object& popup = app.createFrom("TutorialModePopup", app.find(screen));
  popup.child("Content/UnlockText")->get<runtime::Text>()->text = runtime::localized(words.english, words.italian);
  runtime::tween::opacity(popup, 1, 0.25);
  return popup;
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

void Tutorial::fillScript() { gm.TutorialListofMoves.assign(std::begin(kScript), std::end(kScript)); }

void Tutorial::ManageTutorialMode() {
  if (gm.RecoveringBoardGameState) return;
  if (!gm.RecoveringBoardGameStateCompleted) return gm.startService(playOpening());
  if (!gm.CoroutineRunning()) tellNextStep();
  if (!gm.app().findByTag("Tutorial")) markNextStep();
}

runtime::Sequence Tutorial::playOpening() {
  const Opening opening(gm);
  removeWords(gm.app());
  const runtime::Ref<runtime::Object> banner = say(gm.app(), kBanner, "CanvasVersusPanels");
  if (runtime::Object* pivot = gm.app().find("CameraPivot")) pivot->setLocalAngles({340.1f, 284.2f, 0});

  const GameManager& match = gm;
  while (gm.legal().histCount < kOpening) {
    const Action next = parseAction(gm.scriptedAction());
    if (!gm.applyIfLegal(next.text)) {  // gods have changed the rules: play freely
      gm.TutorialListofMoves.clear();
      break;
    }
    if (next.is(ActionKind::Place)) {
      const int player = gm.placement().CalculatePlayerToPlacePawn();
      gm.start(gm.sequences().AddPawn(player, gm.placement().CalculatePawnIdToPlace(), next.to, true));
    } else {
      if (PawnManager* worker = next.moves() ? gm.workerAt(next.from) : nullptr) gm.choose(*worker);
      gm.dispatch().show(next);
    }
    co_await runtime::until([&match] { return !match.anyAction(); });
    if (gm.activeplayer == -1 && gm.NumPawns == gm.TotalNumberofPawn) gm.placement().ChangePlayerandDestroyGrid();
    if (gm.CountDownStarted) gm.turn().handOver();  // nobody thinks again
  }
  if (banner) banner->destroy();
  gm.m_Players[1].isCPU = gm.m_Players[1].isCPUOriginal = true;
}

void Tutorial::tellNextStep() {
  const int played = gm.legal().histCount;
  if (played == 26 || played == 30) return removeWords(gm.app());  // the computer's turn
  const auto told = std::size_t(gm.TutorialModePopupCount);
  if (told >= std::size(kWords)) return;
  const Words& next = kWords[told];
  if (next.played != played || (played == 24 && next.chosen != (gm.activepawn != -1))) return;
  ++gm.TutorialModePopupCount;
  removeWords(gm.app());
  say(gm.app(), next, "Canvas");
}

// An arrow over the worker, then a golden ring on its square, then golden light where it builds.
void Tutorial::markNextStep() {
  const Action next = parseAction(gm.scriptedAction());
  if (gm.activeplayer == -1 || gm.mover() != gm.activeplayer || gm.active().isCPU || next.is(ActionKind::None)) return;
  const bool chosen = gm.activepawn != -1;
  if (next.moves() && !chosen) {
    marks::clear({Mark::Arrow});
    if (const PawnManager* worker = gm.workerAt(next.from)) Show::PlaySelectIndicator(worker->object(), true);
  } else if (next.moves()) {
    Show::PlayMovementIndicator(gm.pointOn(next.to, 0.25f), gm.activeplayer, true);
  } else if (const Grid* square = chosen ? gm.gridAt(next.to).get() : nullptr; square && square->m_FlameEnchant) {
    for (auto* part : square->m_FlameEnchant->object().allInChildren<runtime::ParticleSystem>())
      part->startColor = runtime::Color::bytes(255, 204, 60);
  }
}
