#include "match/sequences/pieces.h"

#include "runtime/app.h"

std::string pieceName(int kind, Square s) {
  return std::string(kPieces[kind].name) + " (" + std::to_string(s.x) + "," + std::to_string(s.z) + ")";
}

runtime::Object* topPiece(const GameManager& gm, Square s) {
  const int code = gm.Buildings[s];
  return code == 0 ? nullptr : gm.app().find("Board")->child(pieceName(code - 1, s));
}

void raiseTappable(GameManager& gm, Square s) {
  constexpr float kAbove = 0.1f;
  const bool domed = gm.tokens().ExistBuilding(s);  // nobody needs to touch a dome
  const float height = gm.CalculateHeight(domed ? 0 : gm.Buildings[s]) + kAbove;
  if (const Grid* square = gm.gridAt(s)) {
    const runtime::Vec3 at = square->object().position();
    square->object().setPosition({at.x, height, at.z});
  }
}
