// Leaving a match: what the next screen finds, and its music.
#pragma once

class GameManager;

// A player wants to leave. He is asked first, unless the match is over.
void AskToLeave(GameManager&);
// He has chosen to: the match's music ends, the loading screen knows what it is for, and the light in which the next
// screen begins falls over everything. When it covers the match, `LeaveMatch` follows by itself.
void BeginToLeave(GameManager&);
inline constexpr double kCurtainFalls = 0.25;  // seconds

// At once: stores where to go and that the match's host may stop, or tells the other device.
void LeaveMatch(GameManager&);
