#include "tools/dev/panel/update_board.h"

#include "match/catalogue/seat_color.h"
#include "match/catalogue/settings.h"
#include "match/model/match.h"
#include "match/model/token_lists.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "tools/dev/panel/test_panel.h"

using runtime::Object;

void UpdateBoard::begin() {
  const Object& table = *app().find("TableBoard");
  gridSize_ = table.getInChildren<runtime::MeshRenderer>()->bounds().size().x / 5;
  boardSize_ = table.position().y;
}

void UpdateBoard::frameStep() {
  if (!panel_ || panel_->cells() == shown_) return;
  shown_ = panel_->cells();
  for (Object* old : object().children()) old->destroy();
  build();
}

Object& UpdateBoard::put(const std::string& thing, Square s, float height) {
  Object& made = app().createFrom(thing, &object());
  made.setPosition({gridSize_ * float(s.x), height, gridSize_ * float(s.z)});
  return made;
}

float UpdateBoard::buildTower(Square s, int code) {
  constexpr float kSeated = 0.95f;  // pieces stand a little into each other
  const SceneParts parts;
  const std::string blocks[] = {parts.m_Base, parts.m_Mid, parts.m_Top};
  const bool lowDome = code >= legacy::kDomeOnGround;
  const int height = lowDome ? code - legacy::kDomeOnGround : std::min(code, 3);
  float top = boardSize_;
  const auto add = [&](const std::string& piece) {
    top += kSeated * put(piece, s, top).getInChildren<runtime::MeshRenderer>()->bounds().size().y;
  };
  for (int i = 0; i < height; ++i) add(blocks[i]);
  if (lowDome || code == legacy::kFullTower) add(parts.m_Dome);
  return top;
}

void UpdateBoard::build() {
  constexpr float kAbove = 0.2f;  // set-up squares float over the ground
  const SceneParts parts;
  legacy::KelvarionGame2 game;
  game.m_Players.resize(2);
  panel::read(shown_, game);
  eachSquare([&](Square s) {
    const float top = buildTower(s, game.m_Board[s]);
    if (token::whirlpool(game, s)) put("TokenCharybdisWhirlpoolPrefab", s, top);
    if (token::inspiration(game, s)) put("TokenClioCoinPrefab", s, top);
    if (token::talus(game, s)) put("TokenTalusCoinPrefab", s, top);
    if (s == game.GodTartatusLose) put(parts.m_TartarusSquare, s, top + kAbove);
    if (s == game.GodMoeraeWin1) {
      Object& area = put(parts.m_MoeraeSquare, s, boardSize_ + kAbove);
      area.setPosition(area.position() + runtime::Vec3{gridSize_ / 2, 0, -gridSize_ / 2});
    }
    const legacy::PawnName pawn = game.pawnAt(s);
    if (!pawn.set()) return;
    auto& worker = *put(parts.m_Pawn[std::size_t(pawn.pawn)], s, top).get<PawnManager>();
    worker.enlist(pawn.player, pawn.pawn);
    worker.m_PlayerColor = kSeatColors[pawn.player];
  });
}

void UpdateBoard::StopSimulation() { setting::stopServer = setting::Stop::Stop; }
