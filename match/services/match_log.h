// MatchLog: one text file a match. Lines end with CR LF and are on disk at once; worker threads may write too.
#pragma once

#include <exception>
#include <fstream>
#include <mutex>
#include <string>
#include <string_view>

#include "match/room.h"

class MatchLog : public Room {
 public:
  using Room::Room;

  void open();  // a new file, named after the time; stored as "LogName"
  void Logger(std::string_view line);
  void LoggerEx(const std::exception&);
  void head(std::string line);  // a line of the head, filled up with dashes: written with the next one
  void close();

 private:
  std::ofstream file_;
  std::mutex guard_;
};
