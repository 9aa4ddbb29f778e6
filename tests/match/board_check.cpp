#include "board_check.h"

#include <algorithm>
#include <sstream>

#include "engine/api/java_api_impl.h"
#include "runtime/app.h"

namespace {

constexpr float kHair = 0.01f;

// Where it is instead; empty when it is there.
std::string misplaced(const std::string& name, const runtime::Object& o, runtime::Vec3 point) {
  const runtime::Vec3 by = o.localPosition() - point;
  if (length(by) < kHair) return "";
  std::ostringstream text;
  text << name << " is off its place by (" << by.x << "," << by.y << "," << by.z << "); ";
  return text.str();
}
std::string on(Square s) { return " (" + std::to_string(s.x) + "," + std::to_string(s.z) + ")"; }

std::string wrongPieces(const GameManager& gm, Square s) {
  const Match::Tower tower = gm.towerInEngine(s);
  const runtime::Object& board = *gm.app().find("Board");
  std::string wrong;
  const auto check = [&](const char* kind, int below, bool expected) {
    const runtime::Object* piece = board.child(kind + on(s));
    runtime::Vec3 point = gm.pointOn(s);
    point.y = gm.CalculateHeight(below);
    if (bool(piece) != expected) wrong += kind + on(s) + (expected ? " is missing; " : " is left over; ");
    if (piece && expected) wrong += misplaced(kind + on(s), *piece, point);
  };
  check("Base", 0, tower.blocks > 0);
  check("Middle", 1, tower.blocks > 1);
  check("Top", 2, tower.blocks > 2);
  check("Dome", tower.blocks, tower.dome);
  if (gm.tokens().ExistBuilding(s) != tower.dome) wrong += "the list of domes is wrong about" + on(s) + "; ";
  const Grid* square = const_cast<GameManager&>(gm).gridAt(s);
  if (!square)
    wrong += "no ground on" + on(s) + "; ";
  else if (!tower.dome && length(square->m_FlameEnchant->object().position() - gm.pointOn(s, 0.1f)) > kHair)
    wrong += "the light isn't on top of" + on(s) + "; ";
  return wrong;
}

std::string wrongTokens(const GameManager& gm, Square s) {
  const std::string csv = gm.api().getState().boardCells[std::size_t(s.x + 2)][std::size_t(s.z + 2)].tokensAsCSV;
  const auto among = [&](const std::vector<Square>& squares) { return std::ranges::find(squares, s) != squares.end(); };
  std::string wrong;
  for (const int p : {0, 1}) {
    bool lies = false;
    switch (gm.m_Players[std::size_t(p)].StaticGodName) {
      case God::Clio:
        lies = among(gm.InspirationTokenPosition[std::size_t(p)]);
        break;
      case God::Charybdis:
        lies = among(gm.WhirpoolTokenPosition[std::size_t(p)]);
        break;
      case God::EuropaTalus:
        lies = gm.tokens().GetTalusToken(p) == s;
        break;
      default:
        continue;
    }
    const bool expected = csv.find(std::to_string(p + 1) + "=") != std::string::npos;
    if (lies != expected) wrong += (expected ? "a token is missing on" : "a token is left over on") + on(s) + "; ";
  }
  return wrong;
}

std::string wrongWorkers(const GameManager& gm) {
  std::string wrong;
  for (std::size_t p = 0; p < gm.m_Players.size(); ++p) {
    const auto& workers = gm.m_Players[p].m_Pawns;
    for (std::size_t i = 0; i < workers.size(); ++i) {
      const std::string name = "Pawn-" + std::to_string(p) + "-" + std::to_string(i);
      const PawnManager* w = workers[i];
      if (!w || w->object().name() != name || w->object().tag() != name || w->pawnid != int(i))
        wrong += name + " has another name; ";
      else
        wrong += misplaced(name, w->object(), gm.pointOn(w->square()));
    }
  }
  return wrong;
}

}  // namespace

std::string wrongOnBoard(const GameManager& gm) {
  std::string wrong = gm.differenceFromEngine() + wrongWorkers(gm);
  eachSquare([&](Square s) { wrong += wrongPieces(gm, s) + wrongTokens(gm, s); });
  return wrong;
}
