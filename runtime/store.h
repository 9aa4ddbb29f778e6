// Store: typed entries that outlive the app, such as settings and progress.
//
// Read from memory. Written as a whole file beside the old one, then renamed: at most once a second and at a clean end.
// So a kill at any moment loses the last second at most, and never the file.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <future>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <variant>
#include <vector>

#include "runtime/signal.h"

namespace runtime {

// A folder is one game's as long as this lives. The system ends the claim with the process, however it ends.
class FolderClaim {
 public:
  explicit FolderClaim(const std::filesystem::path& folder);
  ~FolderClaim();
  FolderClaim(const FolderClaim&) = delete;
  bool isOurs() const { return ours_; }

 private:
  int folder_ = -1;
  bool ours_ = true;
};

class Store {
 public:
  using Value = std::variant<std::string, int, float>;
  using Log = std::function<void(std::string_view line)>;

  // What becomes of changes. A disk that refuses is tried again every second, until it has taken them.
  enum class Saving {
    kWorks,
    kDiskFull,
    kRefused,    // for another reason, such as missing rights
    kReadsOnly,  // the file is another game's
    kUnreadable  // the file is there, and stays as it is
  };

  // An empty path: memory only. A damaged file is kept aside as "….damaged" and logged; its good entries stay. One that
  // can't be read stays untouched, and nothing is saved.
  explicit Store(std::filesystem::path file, Log log = {}, bool readsOnly = false);  // no log: standard error
  ~Store();                                                                          // writes what is left
  Store(const Store&) = delete;

  // An entry of another type reads as missing.
  std::string text(std::string_view key, std::string_view otherwise = "") const;
  int whole(std::string_view key, int otherwise = 0) const;
  float number(std::string_view key, float otherwise = 0) const;
  bool has(std::string_view key) const;
  std::vector<std::string> keys() const;

  void setText(std::string_view key, std::string value);
  void setWhole(std::string_view key, int value);
  void setNumber(std::string_view key, float value);
  void remove(std::string_view key);
  void removeAll();

  // What is set while one lives holds until it is set again or the game ends: the file keeps what it had.
  class ForNow {
   public:
    explicit ForNow(Store& store) : store_(store) { ++store_.forNow_; }
    ~ForNow() { --store_.forNow_; }
    ForNow(const ForNow&) = delete;

   private:
    Store& store_;
  };

  std::uint64_t changes() const { return changes_; }  // grows with every change: for caches of read values
  void step(double realTime);                         // once a frame; the disk works on a thread of its own
  bool save();                                        // now; false (and logged) when the disk refuses

  enum class Damage { kNone, kSome, kAll };  // of the file, when it was read; all: not one entry was left
  Damage damage() const { return damage_; }

  Saving saving() const { return saving_; }
  bool saves() const;  // false: never in this run
  Signal<> savingChanged;

 private:
  void set(std::string_view key, Value);
  void load();
  std::string fileText() const;
  void collect();  // the outcome of the last write in the background

  std::filesystem::path file_;
  Log log_;
  using Entries = std::map<std::string, Value, std::less<>>;
  Entries entries_;
  std::map<std::string, std::optional<Value>, std::less<>> onFile_;  // where that differs; none: no such entry
  int forNow_ = 0;
  std::uint64_t changes_ = 0, saved_ = 0, writing_ = 0;  // counts of changes: made, on disk, on their way there
  std::future<std::error_code> written_;
  Saving saving_ = Saving::kWorks;
  Damage damage_ = Damage::kNone;
  double lastSave_ = 0;
};

}  // namespace runtime
