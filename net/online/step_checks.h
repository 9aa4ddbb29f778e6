// Does a command fit the match as it stands? Asked of whatever another device sends, when its turn in the line comes.
// The answers depend only on what both devices know: the engine, the board, whose turn it is, and what step each worker
// is in. Never on a button, a mark or an hourglass, which one of them alone may have.
#pragma once

#include "match/commands/commands.h"
#include "match/model/actions.h"

class GameManager;

// `seat`: whose device has sent it. Actions on the board of which the engine has been told are for `shows`.
bool fits(const GameManager&, const Command&, int seat);

// The engine knows this action. Is the command the way in which the board shows it?
bool shows(const GameManager&, const Action&, const Command&);
bool isShown(const Action&);  // or has it a command of its own, such as a pass
