#include "runtime/store.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <chrono>
#include <iostream>
#include <optional>
#include <thread>
#include <utility>

#include "runtime/background.h"
#include "runtime/files.h"

namespace runtime {

// The file: one entry a line, such as
//   whole "OdysseyProgress" 12
//   number "MusicVolume" 0.5
//   text "Language" "English"
// and a last line that tells a whole file from a cut one. Numbers are written and read without the device's locale.
namespace {

constexpr std::string_view kLastLine = "end";

std::string inQuotes(std::string_view text) {
  std::string out = "\"";
  for (const char c : text) {
    if (c == '"' || c == '\\') out += '\\';
    if (c == '\n') {
      out += "\\n";
    } else {
      out += c;
    }
  }
  return out + '"';
}

// Takes a quoted text off the front of the line.
std::optional<std::string> takeQuoted(std::string_view& line) {
  if (!line.starts_with('"')) return {};
  std::string out;
  for (std::size_t i = 1; i < line.size(); ++i) {
    if (line[i] == '"') {
      line.remove_prefix(i + 1);
      return out;
    }
    if (line[i] == '\\' && ++i < line.size()) {
      out += line[i] == 'n' ? '\n' : line[i];
    } else if (i < line.size()) {
      out += line[i];
    }
  }
  return {};
}

template <class Number>
std::string numberText(Number value) {
  char text[64];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

template <class Number>
std::optional<Store::Value> numberOf(std::string_view text) {
  Number value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

std::optional<std::pair<std::string, Store::Value>> entryOf(std::string_view line) {
  const auto space = line.find(' ');
  if (space == line.npos) return {};
  const std::string_view type = line.substr(0, space);
  line.remove_prefix(space + 1);
  auto key = takeQuoted(line);
  if (!key || !line.starts_with(' ')) return {};
  line.remove_prefix(1);

  std::optional<Store::Value> value;
  if (type == "whole") value = numberOf<int>(line);
  if (type == "number") value = numberOf<float>(line);
  if (type == "text") {
    value = takeQuoted(line);
    if (!line.empty()) return {};
  }
  if (!value) return {};
  return std::pair(std::move(*key), std::move(*value));
}

std::string textOf(const std::map<std::string, Store::Value, std::less<>>& entries) {
  std::string out;
  for (const auto& [key, value] : entries) {
    if (const auto* text = std::get_if<std::string>(&value)) out += "text " + inQuotes(key) + ' ' + inQuotes(*text);
    if (const auto* whole = std::get_if<int>(&value)) out += "whole " + inQuotes(key) + ' ' + numberText(*whole);
    if (const auto* number = std::get_if<float>(&value)) out += "number " + inQuotes(key) + ' ' + numberText(*number);
    out += '\n';
  }
  return out.append(kLastLine) + '\n';
}

}  // namespace

FolderClaim::FolderClaim(const std::filesystem::path& folder) {
  makeFolders(folder);
  folder_ = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  // A disk that knows no claims lets everybody in. A game that was closed a moment ago may still be on its way out.
  const auto taken = [this] {
    return folder_ >= 0 && ::flock(folder_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
  };
  constexpr int kTries = 20;
  for (int i = 0; taken() && i < kTries; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(100));
  ours_ = !taken();
}

FolderClaim::~FolderClaim() {
  if (folder_ >= 0) ::close(folder_);
}

Store::Store(std::filesystem::path file, Log log, bool readsOnly) : file_(std::move(file)), log_(std::move(log)) {
  if (!log_) log_ = [](std::string_view line) { std::cerr << line << '\n'; };
  if (readsOnly) saving_ = Saving::kReadsOnly;
  if (file_.empty()) return;
  if (!readsOnly) removeHalfMade(file_);
  load();
}

Store::~Store() {
  savingChanged.removeAll();
  save();
}

void Store::load() {
  std::string all;
  if (const std::error_code error = readFile(file_, all)) {
    if (error == std::errc::no_such_file_or_directory || error == std::errc::not_a_directory) return;
    if (saving_ == Saving::kWorks) saving_ = Saving::kUnreadable;  // it may be whole: nobody writes over it
    return log_("The settings in " + file_.string() + " can't be read: " + error.message() + ". Nothing is saved.");
  }

  bool whole = false, damaged = false;
  for (std::string_view rest = all; !rest.empty();) {
    const auto end = rest.find('\n');
    if (end == rest.npos) break;  // a cut line may hold half a value
    const std::string_view line = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    if (line == kLastLine && rest.empty()) {
      whole = true;
    } else if (auto entry = entryOf(line)) {
      entries_.insert_or_assign(std::move(entry->first), std::move(entry->second));
    } else {
      damaged = true;
    }
  }
  if (whole && !damaged) return;
  damage_ = entries_.empty() ? Damage::kAll : Damage::kSome;
  if (!saves()) return;

  const std::filesystem::path aside = keepAside(file_);
  log_("The settings in " + file_.string() + " are damaged" +
       (aside.empty() ? "" : "; the file is kept as " + aside.filename().string()) + ". " +
       std::to_string(entries_.size()) + " entries could be read.");
  if (!aside.empty()) ++changes_;  // writes the good entries at the next chance
}

std::string Store::text(std::string_view key, std::string_view otherwise) const {
  const auto found = entries_.find(key);
  const auto* value = found == entries_.end() ? nullptr : std::get_if<std::string>(&found->second);
  return value ? *value : std::string(otherwise);
}

int Store::whole(std::string_view key, int otherwise) const {
  const auto found = entries_.find(key);
  const auto* value = found == entries_.end() ? nullptr : std::get_if<int>(&found->second);
  return value ? *value : otherwise;
}

float Store::number(std::string_view key, float otherwise) const {
  const auto found = entries_.find(key);
  const auto* value = found == entries_.end() ? nullptr : std::get_if<float>(&found->second);
  return value ? *value : otherwise;
}

bool Store::has(std::string_view key) const { return entries_.find(key) != entries_.end(); }

std::vector<std::string> Store::keys() const {
  std::vector<std::string> all;
  for (const auto& entry : entries_) all.push_back(entry.first);
  return all;
}

void Store::set(std::string_view key, Value value) {
  const auto found = entries_.find(key);
  const bool isNew = found == entries_.end() || found->second != value;
  if (forNow_ > 0 && isNew) {
    onFile_.try_emplace(std::string(key), found == entries_.end() ? std::nullopt : std::optional(found->second));
  } else if (const auto old = onFile_.find(key); old != onFile_.end() && forNow_ == 0) {
    onFile_.erase(old);
    ++changes_;
  }
  if (found == entries_.end()) {
    entries_.emplace(key, std::move(value));
  } else if (found->second == value) {
    return;
  } else {
    found->second = std::move(value);
  }
  ++changes_;
}

void Store::setText(std::string_view key, std::string value) { set(key, std::move(value)); }
void Store::setWhole(std::string_view key, int value) { set(key, value); }
void Store::setNumber(std::string_view key, float value) { set(key, value); }

void Store::remove(std::string_view key) {
  if (const auto old = onFile_.find(key); old != onFile_.end()) onFile_.erase(old);
  const auto found = entries_.find(key);
  if (found == entries_.end()) return;
  entries_.erase(found);
  ++changes_;
}

void Store::removeAll() {
  if (entries_.empty()) return;
  entries_.clear();
  onFile_.clear();
  ++changes_;
}

std::string Store::fileText() const {
  Entries written = entries_;
  for (const auto& [key, value] : onFile_) {
    written.erase(key);
    if (value) written.emplace(key, *value);
  }
  return textOf(written);
}

void Store::collect() {
  if (!written_.valid()) return;
  const std::error_code error = written_.get();
  if (!error) saved_ = writing_;
  const bool full = error == std::errc::no_space_on_device || error.value() == EDQUOT;
  const Saving saving = !error ? Saving::kWorks : full ? Saving::kDiskFull : Saving::kRefused;
  if (saving == saving_) return;  // a full disk is told once, not once a second
  saving_ = saving;
  log_(error ? "The settings could not be written to " + file_.string() + ": " + error.message()
             : "The settings are being saved again");
  savingChanged();
}

void Store::step(double realTime) {
  if (written_.valid() && written_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
  collect();
  if (!saves() || saved_ == changes_ || realTime - lastSave_ < 1) return;
  lastSave_ = realTime;
  writing_ = changes_;
  written_ = inBackground([file = file_, text = fileText()] { return replaceFile(file, text); });
}

bool Store::saves() const { return !file_.empty() && saving_ != Saving::kReadsOnly && saving_ != Saving::kUnreadable; }

bool Store::save() {
  collect();
  if (!saves() || saved_ == changes_) return true;
  writing_ = changes_;
  written_ = std::async(std::launch::deferred, replaceFile, file_, fileText());
  collect();
  return saved_ == changes_;
}

}  // namespace runtime
