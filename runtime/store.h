// Store: typed entries that outlive the app, such as settings and progress.
//
// Read from memory. Written as a whole file beside the old one, then renamed: at most once a second and at a clean end.
// So a kill at any moment loses the last second at most, and never the file.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace runtime {

class Store {
 public:
  using Value = std::variant<std::string, int, float>;

  explicit Store(std::filesystem::path file);  // empty path: memory only. A damaged file is kept aside and logged
  ~Store();                                    // writes what is left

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
  void step(double realTime);                         // once a frame
  bool save();                                        // now; false (and logged) when the disk refuses

 private:
  void set(std::string_view key, Value);
  std::filesystem::path file_;
  std::map<std::string, Value, std::less<>> entries_;
  std::uint64_t changes_ = 0, saved_ = 0;
  double lastSave_ = 0;
};

}  // namespace runtime
