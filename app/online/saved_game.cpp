#include "app/online/saved_game.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "app/companion/companion_log_file.h"
#include "match/catalogue/achievements.h"
#include "match/catalogue/campaign.h"
#include "match/catalogue/settings.h"
#include "runtime/app.h"

namespace {

constexpr std::string_view kParts = "@@", kLog = "XML";
constexpr int kMatches = 3;  // of an island; where there are only two the third one has its entry, too

bool isOfCampaign(std::string_view key) { return key.starts_with("OdysseyLevel"); }  // an island's state, or a match's

std::vector<std::string> listKeys() {
  std::vector<std::string> keys;
  for (const CampaignNode& node : campaign::nodes()) {
    keys.push_back(campaign::nodeKey(node));
    for (int match = 0; match < kMatches; ++match) keys.push_back(campaign::matchKey(node, match));
  }
  std::vector<const CampaignNode*> byName;
  for (int god = 0; god < kGods; ++god)
    if (const CampaignNode* node = campaign::nodeOf(God(god))) byName.push_back(node);
  for (const CampaignNode* node : byName)
    if (node->wonHere) keys.emplace_back(setting::godWon(namesOf(node->god).list).key());
  keys.emplace_back(setting::gloryPoints.key());
  keys.emplace_back(setting::gloryLastUpdate.key());
  for (int god = 0; god < kGods; ++god)
    if (!namesOf(God(god)).achievement.empty()) keys.push_back(silverTrophy(God(god)));
  for (const CampaignNode* node : byName) keys.push_back(goldTrophy(node->god));
  for (const GreatAchievement& great : greatAchievements()) keys.emplace_back(great.key);
  for (const EarnedNumber& number : kEarnedNumbers)
    if (number.key() != setting::gloryPoints.key()) keys.emplace_back(number.key());  // it stands above
  return keys;
}

// How a value is kept.
enum class Form { Whole, Number, Text };
Form formOf(std::string_view key) {
  if (isOfCampaign(key)) return Form::Whole;
  const EarnedNumber* number = earnedNumber(key);
  if (!number || std::holds_alternative<setting::Digits>(number->entry)) return Form::Text;
  return std::holds_alternative<setting::Whole>(number->entry) ? Form::Whole : Form::Number;
}

std::string replaced(std::string_view text, std::string_view what, std::string_view with) {
  std::string out;
  std::size_t from = 0;
  for (std::size_t at; (at = text.find(what, from)) != text.npos; from = at + what.size())
    out.append(text, from, at - from).append(with);
  return out.append(text, from);
}

template <class Value>
std::optional<Value> read(std::string_view text) {
  Value value{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

// False: there was nothing to store, or it can't be read.
bool store(const std::string& key, std::string_view value) {
  switch (formOf(key)) {
    case Form::Whole: {
      const setting::Whole entry{setting::Key(key)};
      const auto whole = read<int>(value);
      if (!whole || (isOfCampaign(key) && entry.isStored() && entry() >= *whole)) return false;
      entry = *whole;  // the campaign only rises
      return true;
    }
    case Form::Number: {
      const auto number = read<float>(replaced(value, ",", "."));  // some devices wrote a comma
      if (!number || !std::isfinite(*number)) return false;
      setting::Number{setting::Key(key)} = *number;
      return true;
    }
    case Form::Text:
      setting::Text{setting::Key(key)} = value;
      return true;
  }
  return false;
}

}  // namespace

std::string_view EarnedNumber::key() const {
  return std::visit([](const auto& setting) { return setting.key(); }, entry);
}
double EarnedNumber::start() const {
  return std::visit([](const auto& setting) { return double(setting.otherwise()); }, entry);
}
double EarnedNumber::now() const {
  return std::visit([](const auto& setting) { return double(setting()); }, entry);
}
const EarnedNumber* earnedNumber(std::string_view key) {
  const auto* found = std::ranges::find_if(kEarnedNumbers, [&](const auto& number) { return number.key() == key; });
  return found == kEarnedNumbers.end() ? nullptr : found;
}

const std::vector<std::string>& GameManagerGoogle::AllPlayerPrefs() {
  static const std::vector<std::string> keys = listKeys();
  return keys;
}

std::string GameManagerGoogle::valueOf(const std::string& key) {
  const setting::Key name(key);
  if (formOf(key) == Form::Text) return setting::Text{name}();
  if (formOf(key) == Form::Whole) return std::to_string(setting::Whole{name}());
  char text[32];
  return {text, std::to_chars(text, text + sizeof text, setting::Number{name}()).ptr};
}

std::string GameManagerGoogle::GeneratePlayerPrefString() {
  std::string text;
  for (const std::string& key : AllPlayerPrefs()) text.append(kParts).append(key).append("=").append(valueOf(key));
  if (const auto log = companion_log::text()) text.append(kParts).append(kLog).append("=").append(inPiece(*log));
  return text.substr(kParts.size());
}

void GameManagerGoogle::SetPlayerPrefString(std::string_view input) {
  if (input.empty()) return;
  eachPiece(input, [](std::string_view key, std::string_view value) {
    if (key == kLog) {
      companion_log::replace(value == "<?xml version" ? "" : fromPiece(value) + "\n");
    } else if (std::ranges::find(AllPlayerPrefs(), key) != AllPlayerPrefs().end()) {
      store(std::string(key), value);
    }
  });
  const CampaignNode& first = campaign::nodes().front();
  if (setting::Whole{setting::Key(campaign::nodeKey(first))}() == 0) setting::soundVolume = 1, setting::musicVolume = 1;
  campaign::openFirstNode();
  runtime::App::current().note("---GOOGLE SAVE GAME--- Game Loaded");
}

void GameManagerGoogle::eachPiece(std::string_view text,
                                  const std::function<void(std::string_view, std::string_view)>& visit) {
  for (bool more = true; more;) {
    const std::size_t end = text.find(kParts);
    more = end != text.npos;
    const std::string_view piece = text.substr(0, end);
    if (more) text.remove_prefix(end + kParts.size());
    const std::size_t equal = piece.find('=');
    if (equal == piece.npos) continue;
    const std::string_view value = piece.substr(equal + 1);
    visit(piece.substr(0, equal), value.substr(0, value.find('=')));
  }
}

// What stands for something else here is written as XML has it for any letter.
std::string GameManagerGoogle::inPiece(std::string log) {
  log = replaced(log, "EQUAL", "&#69;QUAL");
  log = replaced(log, kParts, "&#64;&#64;");
  return replaced(log, "=", "EQUAL");
}

std::string GameManagerGoogle::fromPiece(std::string_view piece) { return replaced(piece, "EQUAL", "="); }
