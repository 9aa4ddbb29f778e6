// MatchTexts: what the match itself says, in English unless the match start puts another language in their place.
#pragma once

#include <string>

struct MatchTexts {
  std::string LocPlayer = "Player ";  // followed by a number

  std::string LocPopup1 = "Time's up!";
  std::string LocPopup2 = " cannot finish this turn.";
  std::string LocPopup5 = "After this move your Worker cannot build.";
  std::string LocPopup6 = "After this build your Worker cannot move.";
  std::string LocPopup8 = "No move lets you finish this turn. You may try, but in the end you will have to resign.";
  std::string LocPopup9 = "Thanks for your feedback! We will review it shortly...";
  std::string LocPopup10 = "Thanks for your feedback! We will review it shortly...";
  std::string LocPopup13 = "Your report could not be sent. Please check your connection and try again.";
};
