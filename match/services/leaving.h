// Leaving a match: what the next screen finds, and its music.
#pragma once

class GameManager;

// Stores where to go and that the match's host may stop, or tells the other device. `afterEnd`:
// the match is over.
void LeaveMatch(GameManager&, bool afterEnd);
