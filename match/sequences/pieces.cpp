#include "match/sequences/pieces.h"

#include "runtime/app.h"

std::string pieceName(std::string_view kind, Square s) {
  return std::string(kind) + " (" + std::to_string(s.x) + "," + std::to_string(s.z) + ")";
}

runtime::Object* topPiece(const GameManager& gm, Square s) {
  const int code = gm.Buildings[s];
  return code == 0 ? nullptr : gm.app().find("Board")->child(pieceName(kPieces[code - 1].name, s));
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

void takeTokens(GameManager& gm, Square s) {
  Tokens& tokens = gm.tokens();
  tokens.DestroyInspirationToken(s, true);
  if (const int owner = tokens.DestroyWhirpoolToken(s, true); owner != -1)
    ++gm.GodCharybdisWhirpools[std::size_t(owner)];
  if (tokens.CheckForTalusToken(s)) {
    tokens.DestroyTalusToken(s);
    gm.GodEuropaTalusUsedToken = false;
  }
}
