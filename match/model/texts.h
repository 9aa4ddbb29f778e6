// MatchTexts: what the match itself says, in English unless the match start puts another language in their place.
#pragma once

#include <string>

struct MatchTexts {
  std::string LocPlayer = "Player ";  // followed by a number

  std::string LocPopup1 = "Time's up!";
  std::string LocPopup2 = " cannot complete a legal turn!!";
  std::string LocPopup5 = "With this move, worker has no available build action!";
  std::string LocPopup6 = "With this build, worker has no available move action!";
  std::string LocPopup8 =
      "You cannot complete a legal turn. You can continue your turn but you will need to select Resign!";
  std::string LocPopup9 = "Thanks for your feedback! We will review it shortly...";
  std::string LocPopup10 =
      "Thanks for your feedback! We will review it shortly... You're not logged into Google Play Games, so your "
      "message "
      "came as Anonymous.";
  std::string LocPopup13 =
      "We are experiencing some issue in sending the log. Please ensure to be connected to the Internet and try again "
      "!!";
};
