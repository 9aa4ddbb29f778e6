#include "match/sequences/pieces.h"

#include "presentation/marks.h"
#include "runtime/app.h"

std::string pieceName(std::string_view kind, Square s) {
  return std::string(kind) + " (" + std::to_string(s.x) + "," + std::to_string(s.z) + ")";
}

runtime::Object* topPiece(const GameManager& gm, Square s) {
  const int code = gm.Buildings[s];
  return code == 0 ? nullptr : gm.app().find("Board")->child(pieceName(kPieces[code - 1].name, s));
}

void raiseFlame(GameManager& gm, Square s) {
  const Grid* square = gm.gridAt(s);
  if (!square || !square->m_FlameEnchant) return;
  runtime::Object& flame = square->m_FlameEnchant->object();
  flame.setPosition(gm.pointOn(s, 0.1f));
  marks::fit(flame);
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
