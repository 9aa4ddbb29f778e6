// Pieces: the blocks, domes and tokens of the board, by the names that say what stands where: "Top (1,-2)".
#pragma once

#include <string>
#include <string_view>

#include "match/game_manager.h"

// By the number of pieces below it, as an ordinary tower has them.
struct PieceKind {
  const char* name;
  std::string SceneParts::*source;  // its template
};
inline constexpr PieceKind kPieces[] = {{"Base", &SceneParts::m_Base},
                                        {"Middle", &SceneParts::m_Mid},
                                        {"Top", &SceneParts::m_Top},
                                        {"Dome", &SceneParts::m_Dome}};
inline constexpr int kDome = 3;

std::string pieceName(std::string_view kind, Square);
runtime::Object* topPiece(const GameManager&, Square);  // null: bare ground
void raiseFlame(GameManager&, Square);                  // the light of a square burns on top of its tower
void takeTokens(GameManager&, Square);                  // off a block that goes or is built on, back to their owners
