/*
 * Carries out the build half of a turn for the active player. ExecuteBuild makes one Building for
 * the call, which places the ordinary block or dome and then applies what the god adds; both parts
 * change the same game through a few small helpers. The order matters, since the god's part finds
 * the ordinary build already on the board. The purpose decides whether a victim really leaves and
 * how a dome on a low tower is stored.
 */
#include "legacy/ai/board/actions.h"
#include "legacy/ai/board/rules.h"
#include "match/model/token_lists.h"

namespace legacy {

namespace {

// Keeps references to the game and to the choices, so it must not outlive the call that made it.
class Building {
 public:
  Building(KelvarionGame2& board, int pawnid, const Build& choices, Purpose why)
      : game(board), build(choices), purpose(why), mover{game.activeplayer, pawnid} {}

  void normalBuild();
  void power();

 private:
  Square here() const { return game.worker(mover).at; }
  // The other one of two; his workers count as two here.
  PawnName other() const { return {mover.player, mover.pawn == 0 ? 1 : 0}; }

  void block(Square);
  void dome(Square);
  void unblock(Square);
  void swap(PawnName own, PawnName his);
  void eliminate(Square);

  KelvarionGame2& game;
  const Build& build;
  const Purpose purpose;
  const PawnName mover;
};

// placeBlock raises the square first, so the height read afterwards tells whether this very block
// finished the tower.
void Building::block(Square s) {
  placeBlock(game, s);
  if (game.m_Board[s] == kFullTower) game.domebuilt = s;
}

// The old level is read before it is overwritten, because Chronus counts a dome just on level 3,
// while Chaos moves on a card for one at any height. In real play a dome on level 2 is stored as
// kDomeOnGround + 2, which keeps the height beneath it; on level 3, or when looking ahead, it is
// kFullTower.
void Building::dome(Square s) {
  const int level = game.m_Board[s];
  if (level == 3 && game.isPlayingGod(God::Chronus)) ++game.GodChronusNumberofDomes;
  game.m_Board[s] = level < 3 && purpose == Purpose::kPlay ? kDomeOnGround + level : kFullTower;
  token::remove(game.WhirpoolTokenPosition, s);
  if (token::inspiration(game, s)) game.BuiltOnInspiration = true;
  game.ChaosCardsIndex += game.isPlayingGod(God::Chaos);
  game.domebuilt = s;
}

// The worker on it comes down, too.
void Building::unblock(Square s) {
  --game.m_Board[s];
  if (const PawnName pawn = game.pawnAt(s); pawn.set()) game.worker(pawn).level = game.m_Board[s];
  token::remove(game.WhirpoolTokenPosition, s);
}

// The whole records change places, square and level together, so neither level has to be read from
// the board again. A name that isn't set means no swap.
void Building::swap(PawnName own, PawnName his) {
  if (!his.set()) return;
  std::swap(game.worker(own), game.worker(his));
}

// When looking ahead the victim stays where he is; an empty square is let pass.
void Building::eliminate(Square s) {
  const PawnName victim = game.pawnAt(s);
  if (purpose == Purpose::kPlay && victim.set()) game.worker(victim).at = kRemoved;
}

// A dome choice replaces the ordinary block and returns at once. Selene's offset counts from her
// female worker, even if the other one has moved.
void Building::normalBuild() {
  if (build.GodAtlasDome) return dome(here() + build.block);
  if (build.GodSeleneDome) return dome(game.worker({mover.player, game.SeleneFemaleWorker()}).at + build.block);
  if (!build.block.set()) return;
  const PawnName builder{mover.player, build.pawntobuild == -1 ? mover.pawn : build.pawntobuild};
  block(TransformUraniaCoordinates(game.active().GodName, game.worker(builder).at, build.block));
  game.worker(mover).level = game.m_Board[here()];  // Zeus rises with his block
}

// Goes by the power that the player holds at present, which dealPowers may have changed, not by
// the god he was given at the start.
void Building::power() {
  switch (game.active().GodName) {
    case God::Demeter:
    case God::Hestia:
    case God::Hephaestus:
    case God::Morpheus:
      // Blocks are placed one by one, so an offset listed twice raises its square twice, say from
      // 1 to 3.
      for (const Square s : build.further) block(here() + s);
      return;
    case God::Terpsichore:
    case God::Poseidon:
      for (const Square s : build.byOther) block(game.worker(other()).at + s);
      return;
    case God::Heracles:
    case God::Polyphemus:
      if (!build.HeraclesDomes) return;
      for (const Square s : *build.HeraclesDomes) dome(s);
      return;
    case God::Medea:
      for (const Square s : build.MedeaRemoveBlocks) {
        unblock(game.worker(other()).at + s);
        token::remove(game.InspirationTokenPosition, game.worker(other()).at + s);
      }
      return;
    case God::Ares:
      if (!build.GodAresDestroy.set()) return;
      // Has to be asked before unblock lowers the square, as afterwards nothing shows that a dome
      // stood there.
      if (game.m_Board[build.GodAresDestroy] == kFullTower && game.isPlayingGod(God::Chronus))
        --game.GodChronusNumberofDomes;
      unblock(build.GodAresDestroy);
      if (token::inspiration(game, build.GodAresDestroy)) game.BuiltOnInspiration = true;
      return;
    case God::Adonis:
      if (!build.AdonisSelectPawn.set()) return;
      game.AdonisPlayerId = build.AdonisSelectPawn.player;
      game.AdonisPawnId = build.AdonisSelectPawn.pawn;
      return;
    case God::Nemesis:
      // The place in the list is the number of her worker: entry 0 changes places with worker 0,
      // entry 1 with worker 1.
      for (int w : {0, 1}) swap({mover.player, w}, build.NemesisSwap[std::size_t(w)]);
      return;
    case God::Medusa:  // her victim turns to stone
      if (!build.eliminate.set()) return;
      eliminate(here() + build.eliminate);
      return block(here() + build.eliminate);
    case God::Theseus:
      if (build.eliminate.set()) eliminate(here() + build.eliminate);
      return;
    case God::Clio:
      ++game.GodClioNumberofBuild[std::size_t(mover.player)];
      // The token goes only now, as placeBlock had to find it during the ordinary build to set
      // BuiltOnInspiration.
      if (build.block.set()) token::remove(game.InspirationTokenPosition, here() + build.block);
      return;
    case God::Aeolus:
      if (build.wind.set()) game.GodAeolusBlockedx = build.wind.x, game.GodAeolusBlockedz = build.wind.z;
      return;
    case God::EuropaTalus:
      // The last token of the list is moved and none is added; with an empty list there is no
      // back() to take.
      if (build.TalusToken.set() && !game.TalusTokenPosition.empty())
        game.TalusTokenPosition.back().at = here() + build.TalusToken;
      return;
    default:
      return;
  }
}

}  // namespace

void ExecuteBuild(KelvarionGame2& game, int pawnid, const Build& build, Purpose purpose) {
  Building b(game, pawnid, build, purpose);
  b.normalBuild();
  b.power();
}

}  // namespace legacy
