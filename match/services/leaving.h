// Leaving a match: what the next screen finds, and its music.
#pragma once

class GameManager;
namespace runtime {
class App;
}

// A player has chosen to leave: the match's music ends, and the loading screen knows what it is for. Then the menu that
// asked has time to go away.
void BeginToLeave(runtime::App&);

// Stores where to go and that the match's host may stop, or tells the other device. `afterEnd`: the match is over.
void LeaveMatch(GameManager&, bool afterEnd);
