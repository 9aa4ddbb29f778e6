#include "fixture.h"

#include "engine/rules/kelvarion_game.h"

MatchInApp::MatchInApp(God first, God second) : app({.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 1}) {
  KelvarionGame::log = false;
  app.create("Board");
  app.create("Grids");
  app.addTemplate("Grid", [](runtime::Object& o) { o.add<Grid>(); });
  gm = &app.create("GameManager").add<PlainMatch>();
  gm->gridSize = 1;
  gm->Singleplayer = true;
  gm->Multiplayer = false;
  deal(first, second);
}

void MatchInApp::deal(God first, God second) {
  gm->eachWorker([](PawnManager& w) { w.object().destroy(); });
  gm->m_Players.assign(2, {});
  gm->m_Players[0].GodName = gm->m_Players[0].StaticGodName = first;
  gm->m_Players[1].GodName = gm->m_Players[1].StaticGodName = second;
  static_cast<TurnState&>(*gm) = {};
  gm->startEngine();
  followEngine();
}

void MatchInApp::play(const std::string& action) {
  gm->applyAction(action);
  followEngine();
}

PawnManager& MatchInApp::addWorker(int player, Square at) {
  auto& workers = gm->m_Players[std::size_t(player)].m_Pawns;
  PawnManager& w = app.create("", app.find("Board")).add<PawnManager>();
  w.enlist(player, int(workers.size()));
  w.setSquare(at);
  workers.emplace_back(w);
  return w;
}

void MatchInApp::followEngine() {
  const api::StateForApi state = gm->api().getState();
  gm->InspirationTokenPosition = gm->WhirpoolTokenPosition = {};
  gm->TalusTokenPosition.clear();
  eachSquare([&](Square s) {
    const api::BoardCellForApi& cell = state.boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)];
    gm->Buildings[s] = cell.isDome ? 4 : cell.height;
    for (const int owner : {0, 1}) {
      if (cell.tokensAsCSV.find(std::to_string(owner + 1) + "=") == std::string::npos) continue;
      const auto p = std::size_t(owner);
      switch (gm->m_Players[p].GodName) {
        case God::Clio:
          gm->InspirationTokenPosition[p].push_back(s);
          break;
        case God::Charybdis:
          gm->WhirpoolTokenPosition[p].push_back(s);
          break;
        case God::EuropaTalus:
          gm->TalusTokenPosition.push_back({s, owner});
          break;
        default:
          break;
      }
    }
  });
  for (std::size_t p = 0; p < 2; ++p) {
    std::vector<Square> squares;
    for (const api::PiecesForApi& piece : state.pieces[p + 1])
      if (piece.row >= 0) squares.push_back(squareOf(piece.cell));
    auto& workers = gm->m_Players[p].m_Pawns;
    while (workers.size() > squares.size()) {
      workers.back()->object().destroy();
      workers.pop_back();
    }
    while (workers.size() < squares.size()) addWorker(int(p), {});
    for (std::size_t i = 0; i < squares.size(); ++i) workers[i]->setSquare(squares[i]);
    gm->GodCharybdisWhirpools[p] =
        gm->m_Players[p].GodName == God::Charybdis ? 2 - int(gm->WhirpoolTokenPosition[p].size()) : 0;
  }
  gm->activeplayer = gm->mover();
  gm->activepawn = -1;
}
