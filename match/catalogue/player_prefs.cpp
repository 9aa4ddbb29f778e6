#include "match/catalogue/player_prefs.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cmath>
#include <fstream>
#include <optional>
#include <stdexcept>
#include <tuple>
#include <unordered_map>

#include "match/catalogue/md5.h"
#include "runtime/app.h"
#include "runtime/store.h"

using runtime::App;
using runtime::Store;

namespace {

// Mixed into every check value. They ship with the app as a setting and appear nowhere else, logs included.
struct Keys {
  std::string privateKey;
  std::array<std::string, 5> salts;
};

Keys readKeys(const std::string& assetsFolder) {
  if (assetsFolder.empty()) return {};  // a small test without assets, whose store nobody edits
  const std::string file = assetsFolder + "/preference-keys.txt";
  std::ifstream in(file);
  std::vector<std::string> words;
  for (std::string line; std::getline(in, line);) {
    if (!line.empty() && line[0] != '#') words.push_back(line);
  }
  const auto isKey = [](const std::string& word, std::size_t length) {
    return word.size() == length && std::ranges::all_of(word, [](unsigned char c) { return std::isalnum(c); });
  };
  if (words.size() != 6 || !isKey(words[0], 21) ||
      !std::all_of(words.begin() + 1, words.end(), [&](const auto& word) { return isKey(word, 8); })) {
    // Going on with other keys would read all progress as missing, and then overwrite it.
    throw std::runtime_error(file + " is missing or damaged: the stored settings cannot be read");
  }
  Keys keys{words[0], {}};
  std::copy(words.begin() + 1, words.end(), keys.salts.begin());
  return keys;
}

struct TextHash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class T>
using Reads = std::unordered_map<std::string, std::optional<T>, TextHash, std::equal_to<>>;  // none: failed its check

struct Checked {
  std::optional<Keys> keys;
  std::uint64_t changes = 0;  // of the store, when the reads were made
  std::tuple<Reads<int>, Reads<float>, Reads<std::string>> reads;
};
const runtime::PerApp<Checked> checked;

// What was read so far, as long as nobody else has written to the store since.
Checked& upToDate(const Store& store) {
  Checked& all = checked;
  if (all.changes != store.changes()) all.reads = {};
  all.changes = store.changes();
  return all;
}

// A value as its check sees it. Numbers are written the same on every device; a float counts in whole thousandths.
std::string valueText(int value) { return std::to_string(value); }
std::string valueText(const std::string& value) { return value; }
std::string valueText(float value) {
  const float thousandths = std::floor(value * 1000.f) + 0.f;  // + 0: no negative zero
  char text[32];
  char* end = std::to_chars(text, text + sizeof text, thousandths, std::chars_format::general, 7).ptr;
  std::transform(text, end, text, [](unsigned char c) { return char(std::toupper(c)); });
  return std::string(text, end);
}

template <class T>
constexpr std::string_view kTypeWord = "string";
template <>
constexpr std::string_view kTypeWord<int> = "int";
template <>
constexpr std::string_view kTypeWord<float> = "float";

template <class T>
std::string checkValue(const T& value, int salt) {
  Checked& all = checked;
  if (!all.keys) all.keys = readKeys(App::current().options().assetsFolder);
  std::string joined(kTypeWord<T>);
  for (const std::string& part : {all.keys->privateKey, all.keys->salts[std::size_t(salt)], valueText(value)})
    joined.append("_").append(part);
  return Md5(joined);
}

constexpr std::string_view kCheck = "_encryption_check";
std::string checkKey(std::string_view key) { return std::string(key).append(kCheck); }
std::string saltKey(std::string_view key) { return std::string(key) + "_used_key"; }

void put(Store& store, std::string_view key, int value) { store.setWhole(key, value); }
void put(Store& store, std::string_view key, float value) { store.setNumber(key, value); }
void put(Store& store, std::string_view key, const std::string& value) { store.setText(key, value); }
void get(const Store& store, std::string_view key, int& value) { value = store.whole(key); }
void get(const Store& store, std::string_view key, float& value) { value = store.number(key); }
void get(const Store& store, std::string_view key, std::string& value) { value = store.text(key); }

// Runs a change of one key and forgets only what was read of that key.
template <class Change>
void change(std::string_view key, Change make) {
  Store& store = App::current().store();
  Checked& all = upToDate(store);
  make(store);
  std::apply(
      [&](auto&... reads) {
        const auto forget = [&](auto& read) {
          if (const auto found = read.find(key); found != read.end()) read.erase(found);
        };
        (forget(reads), ...);
      },
      all.reads);
  all.changes = store.changes();
}

template <class T>
const std::optional<T>& read(std::string_view key) {
  const Store& store = App::current().store();
  auto& reads = std::get<Reads<T>>(upToDate(store).reads);
  if (const auto found = reads.find(key); found != reads.end()) return found->second;

  T value;
  get(store, key, value);
  const int salt = store.whole(saltKey(key));
  const bool passes = salt >= 0 && salt < 5 && store.text(checkKey(key)) == checkValue(value, salt);
  return reads.emplace(key, passes ? std::optional<T>(std::move(value)) : std::nullopt).first->second;
}

template <class T>
void set(std::string_view key, const T& value) {
  if (read<T>(key) == value) return;
  const int salt = std::min(int(App::current().random(0, 1) * 5), 4);
  const std::string check = checkValue(value, salt);  // first: it may throw, and then nothing is written
  change(key, [&](Store& store) {
    put(store, key, value);
    store.setText(checkKey(key), check);
    store.setWhole(saltKey(key), salt);
  });
}

}  // namespace

void PlayerPrefs::SetInt(std::string_view key, int value) { set(key, value); }
void PlayerPrefs::SetFloat(std::string_view key, float value) { set(key, value); }
void PlayerPrefs::SetString(std::string_view key, std::string_view value) { set(key, std::string(value)); }

int PlayerPrefs::GetInt(std::string_view key, int defaultValue) { return read<int>(key).value_or(defaultValue); }
float PlayerPrefs::GetFloat(std::string_view key, float defaultValue) {
  return read<float>(key).value_or(defaultValue);
}
std::string PlayerPrefs::GetString(std::string_view key, std::string_view defaultValue) {
  const auto& value = read<std::string>(key);
  return value ? *value : std::string(defaultValue);
}

bool PlayerPrefs::HasKey(std::string_view key) { return App::current().store().has(key); }

bool PlayerPrefs::IsDamaged(std::string_view key) {
  return HasKey(key) && !read<std::string>(key) && !read<int>(key) && !read<float>(key);
}

int PlayerPrefs::CountDamaged() {
  return int(std::ranges::count_if(App::current().store().keys(), [](const std::string& key) {
    return key.ends_with(kCheck) && IsDamaged(std::string_view(key).substr(0, key.size() - kCheck.size()));
  }));
}

void PlayerPrefs::DeleteKey(std::string_view key) {
  change(key, [&](Store& store) {
    for (const std::string& entry : {std::string(key), checkKey(key), saltKey(key)}) store.remove(entry);
  });
}

void PlayerPrefs::DeleteAll() { App::current().store().removeAll(); }
