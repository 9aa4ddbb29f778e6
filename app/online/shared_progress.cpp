#include "app/online/shared_progress.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <optional>
#include <set>
#include <sstream>

#include "app/companion/companion_log_file.h"
#include "app/online/saved_game.h"
#include "match/catalogue/md5.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"

namespace {

constexpr setting::Text kKept{"ProgressShares"};  // nobody else reads it
constexpr std::string_view kPiece = "SHARES", kLog = "log:", kGloryTime = "GloryLastUpdate";

double startOf(std::string_view key) {
  const EarnedNumber* number = earnedNumber(key);
  return number ? number->start() : 0;
}

std::string textOf(double value) {
  // 100000, not 1e+05: settings that are whole numbers take only digits.
  if (std::abs(value) < 1e15 && value == std::trunc(value)) return std::to_string(std::int64_t(value));
  char text[40];
  return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

// A match is known by all that was noted of it, but for its number.
std::string keyOf(const CompanionLogData& entry) {
  std::string all;
  for (const std::string& part : {entry.godWinner, entry.godLoser, std::to_string(entry.advantage),
                                  std::to_string(entry.rating), entry.Player1Name, entry.Player2Name})
    all.append(part).push_back('\n');
  return std::string(kLog) + Md5(all).substr(0, 16);
}

// None: there is a log, and it can't be read.
std::optional<CompanionLogRecord> ownLog() {
  const auto text = companion_log::text();
  return text ? companion_log::parse(*text) : CompanionLogRecord();
}

template <class Map>
double valueIn(const Map& map, std::string_view key, double otherwise = 0) {
  const auto found = map.find(key);
  return found == map.end() ? otherwise : found->second;
}

}  // namespace

SharedProgress::SharedProgress() {
  read(kKept(), true);
  if (!device_.empty()) return;
  runtime::App& app = runtime::App::current();
  for (int i = 0; i < 12; ++i) device_ += "0123456789abcdef"[app.chance(16)];
}

void SharedProgress::logGotLost() {
  if (kKept().empty()) return;
  SharedProgress progress;
  std::erase_if(progress.seen_, [](const auto& value) { return value.first.starts_with(kLog); });
  progress.store();
}

// --- As a text: a line for each number

void SharedProgress::read(std::string_view text, bool own) {
  std::istringstream lines{std::string(text)};
  std::map<std::string, Share, std::less<>> shares;
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string kind, who, key;
    double value = 0;
    words >> kind >> who;
    if (kind == "device") {
      if (own) device_ = who;
      continue;
    }
    if (kind == "sum") words >> key;
    std::string number;
    words >> number;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    if (error != std::errc() || !std::isfinite(value)) continue;
    if (kind == "edition") shares[who].edition = long(value);
    if (kind == "sum") shares[who].sums[key] = value;
    if (kind == "over") over_[who] = std::max(valueIn(over_, who), value);
    if (kind == "under") under_[who] = std::max(valueIn(under_, who), value);
    if (kind == "seen" && own) seen_[who] = value;
  }
  for (auto& [device, share] : shares)
    if (share.edition > shares_[device].edition) shares_[device] = std::move(share);
}

std::string SharedProgress::text(bool own) const {
  std::string out;
  const auto line = [&](std::string_view kind, const std::string& key, double value) {
    out.append(kind).append(" ").append(key).append(" ").append(textOf(value)).append("\n");
  };
  if (own) out = "device " + device_ + "\n";
  for (const auto& [device, share] : shares_) {
    line("edition", device, double(share.edition));
    for (const auto& [key, value] : share.sums) line("sum", device + " " + key, value);
  }
  for (const auto& [key, value] : over_) line("over", key, value);
  for (const auto& [key, value] : under_) line("under", key, value);
  if (own)
    for (const auto& [key, value] : seen_) line("seen", key, value);
  return out;
}

void SharedProgress::store() const { kKept = text(true); }

std::string SharedProgress::copy() {
  count();
  store();
  return GameManagerGoogle::GeneratePlayerPrefString() + "@@" + std::string(kPiece) + "=" + text(false);
}

// --- Counting

double SharedProgress::total(const std::string& key) const {
  double sum = startOf(key) - valueIn(over_, key) + valueIn(under_, key);
  for (const auto& [device, share] : shares_) sum += valueIn(share.sums, key);
  return sum;
}

SharedProgress::Sums SharedProgress::valuesHere() const {
  Sums now = seen_;  // a log that can't be read, and numbers that only a later version knows, hold what they held
  for (const EarnedNumber& number : kEarnedNumbers) now[std::string(number.key())] = number.now();
  if (const auto log = ownLog()) {
    std::erase_if(now, [](const auto& value) { return value.first.starts_with(kLog); });
    for (const CompanionLogData& entry : log->data) now[keyOf(entry)] += 1;
  }
  return now;
}

void SharedProgress::count() {
  Sums now = valuesHere();
  std::set<std::string> keys;
  for (const Sums* values : {&now, &seen_})
    for (const auto& [key, value] : *values) keys.insert(key);

  Share& own = shares_[device_];
  bool changed = false;
  for (const std::string& key : keys) {
    const double added = valueIn(now, key) - valueIn(seen_, key, startOf(key));
    if (added == 0) continue;
    changed = true;
    own.sums[key] += added;
    // Two devices may have deleted the same match; noted again, it counts.
    if (key.starts_with(kLog) && added > 0) own.sums[key] += std::max(0.0, valueIn(now, key) - total(key));
  }
  if (changed || own.edition == 0) ++own.edition;
  seen_ = std::move(now);
}

// --- Merging

void SharedProgress::merge(const std::vector<std::string>& copies) {
  for (const std::string& copy : copies)
    GameManagerGoogle::eachPiece(copy, [&](std::string_view key, std::string_view value) {
      if (key == kPiece) read(value, false);
    });
  count();
  GameManagerGoogle::SetPlayerPrefString(mergedSettings(copies) + mergedLog(copies));
  seen_ = valuesHere();  // from now on changes count from these
  store();
}

std::string SharedProgress::mergedSettings(const std::vector<std::string>& copies) {
  const std::string now = GloryTime();
  std::map<std::string, std::string, std::less<>> best;
  for (const std::string& key : GameManagerGoogle::AllPlayerPrefs()) best[key] = GameManagerGoogle::valueOf(key);
  for (const std::string& copy : copies)
    GameManagerGoogle::eachPiece(copy, [&](std::string_view key, std::string_view value) {
      const auto own = best.find(key);
      if (own == best.end() || earnedNumber(key)) return;
      if (key == kGloryTime && value > now) return;  // the other device's clock was ahead
      // The later time, the higher state (which has one digit), and what is won: each is the greater text.
      if (value > own->second) own->second = value;
    });
  for (const EarnedNumber& number : kEarnedNumbers) {
    const std::string key(number.key());
    const double sum = total(key);
    if (sum > number.high) over_[key] += sum - number.high;
    if (sum < number.low) under_[key] += number.low - sum;
    best[key] = textOf(std::clamp(sum, number.low, number.high));
  }
  std::string text;
  for (const auto& [key, value] : best) text += key + "=" + value + "@@";
  return text;
}

// Nothing: it stays as it is here.
std::string SharedProgress::mergedLog(const std::vector<std::string>& copies) const {
  const auto own = ownLog();
  if (!own) return {};
  std::vector<CompanionLogData> known = own->data;
  for (const std::string& copy : copies)
    GameManagerGoogle::eachPiece(copy, [&](std::string_view key, std::string_view value) {
      const auto log = key == "XML" ? companion_log::parse(GameManagerGoogle::fromPiece(value)) : std::nullopt;
      if (log) known.insert(known.end(), log->data.begin(), log->data.end());
    });
  CompanionLogRecord merged;
  std::map<std::string, int> taken;
  for (const CompanionLogData& entry : known)
    if (const std::string key = keyOf(entry); taken[key] < int(total(key))) {
      ++taken[key];
      merged.data.push_back(entry);
    }
  const auto same = [](const CompanionLogData& a, const CompanionLogData& b) { return keyOf(a) == keyOf(b); };
  if (std::ranges::equal(merged.data, own->data, same)) return {};
  return "XML=" + GameManagerGoogle::inPiece(companion_log::textOf(merged));
}
