// The lines below the board: what the player does next, in plain words, who is thinking, and how it ended.
//
// Only people read it. The match's own instructions (`Prompts`) have the engine's words,
// which the log and the flow of the turn rely on.
#pragma once

#include <string>

class GameManager;

std::string RibbonWords(const GameManager&);

// Who has won, and by what; empty while the match goes on.
std::string ResultWords(const GameManager&);
