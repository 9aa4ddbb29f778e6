// The lines below the board: what the player does next, in plain words, who is thinking, and how it ended.
//
// Players read only these. The match's own instructions (`Prompts`) stand in a text that is never shown,
// for tests.
#pragma once

#include <string>

class GameManager;

std::string RibbonWords(const GameManager&);

// Who has won, and by what; empty while the match goes on.
std::string ResultWords(const GameManager&);
