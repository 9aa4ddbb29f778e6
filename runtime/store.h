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
#include <string>
#include <string_view>
#include <variant>

namespace runtime {

class Store {
 public:
  using Value = std::variant<std::string, int, float>;
  using Log = std::function<void(std::string_view line)>;

  // An empty path: memory only. A damaged file is kept aside as "….damaged" and logged; its good entries stay.
  explicit Store(std::filesystem::path file, Log log = {});  // no log: standard error
  ~Store();                                                  // writes what is left
  Store(const Store&) = delete;

  // An entry of another type reads as missing.
  std::string text(std::string_view key, std::string_view otherwise = "") const;
  int whole(std::string_view key, int otherwise = 0) const;
  float number(std::string_view key, float otherwise = 0) const;
  bool has(std::string_view key) const;

  void setText(std::string_view key, std::string value);
  void setWhole(std::string_view key, int value);
  void setNumber(std::string_view key, float value);
  void remove(std::string_view key);
  void removeAll();

  std::uint64_t changes() const { return changes_; }  // grows with every change: for caches of read values
  void step(double realTime);                         // once a frame; the disk works on a thread of its own
  bool save();                                        // now; false (and logged) when the disk refuses

 private:
  void set(std::string_view key, Value);
  void load();
  void collect();  // the outcome of the last write in the background

  std::filesystem::path file_;
  Log log_;
  std::map<std::string, Value, std::less<>> entries_;
  std::uint64_t changes_ = 0, saved_ = 0, writing_ = 0;  // counts of changes: made, on disk, on their way there
  std::future<std::string> written_;                     // what went wrong, or nothing
  std::string lastError_;
  double lastSave_ = 0;
};

}  // namespace runtime
