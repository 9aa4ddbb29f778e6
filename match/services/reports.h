// Reports: ratings, scores and bug reports, for services outside the game.
#pragma once

#include <cstdint>
#include <string>

#include "match/room.h"

class Reports : public Room {
 public:
  using Room::Room;

  void UpdateElo(bool isDraw, std::string forceplayer = "");  // once a match, online
  void ReportScore(std::int64_t score, std::string leaderboardID);
  void SendEmail();
  void CaptureScreenAndOpenPopup();
  void sendAutoMail(std::string textBody, std::string title, std::string additionalemail);
};
