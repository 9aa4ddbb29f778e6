// The ribbon over the board: what the player does next, in plain words, or who is thinking.
//
// Only people read it. The match's own instructions (`TurnChange::NextAction`, `Prompts`) have the engine's words, which
// the log and the flow of the turn rely on.
#pragma once

#include <string>

class GameManager;

std::string RibbonWords(const GameManager&);
