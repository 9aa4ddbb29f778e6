// The log of the matches that were played on the table: one XML file in the data folder.
//
// It is read and written whole. A file that can't be read stays as it is, and who asked gets a CompanionLogError, whose
// words are for the player.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

struct CompanionLogData {
  int id = 0;                                      // how many entries there were before it
  std::string godWinner = {}, godLoser = {};       // as in the settings of a match: "CASTOR & POLLUX"
  int advantage = 3;                               // 1 to 5: the balance, with the winner on the right
  int rating = 3;                                  // 1 to 5 stars
  std::string Player1Name = {}, Player2Name = {};  // who had the winner, who the loser; as typed
  bool operator==(const CompanionLogData&) const = default;
};

struct CompanionLogRecord {
  std::vector<CompanionLogData> data;  // the oldest first
};

struct CompanionLogError : std::runtime_error {
  using std::runtime_error::runtime_error;
  bool isDamaged = false;  // the file was read, and is no log: it can be put aside
};

// All of the running app. Changes are passed on to the copy of the progress.
namespace companion_log {

CompanionLogRecord read();   // empty when there is no file, or nothing in it
void add(CompanionLogData);  // gives it its id
// The one at this place from 0, if it is still this one: another device's copy may have replaced the file.
void remove(std::size_t place, const CompanionLogData&);
void putAside();   // a damaged one, as "….damaged"; then there is none
void removeAll();  // the copy of the progress learns of it with the next change

// For the copy of the progress: the whole file (none: there is no log), and what stands in such a text (none: it can't
// be read).
std::optional<std::string> text();
std::optional<CompanionLogRecord> parse(const std::string& text);
std::string textOf(const CompanionLogRecord&);  // with ids of its own
void replace(const std::string& text);          // empty: takes the log away

}  // namespace companion_log
