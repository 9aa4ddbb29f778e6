#include "match/catalogue/gods_list.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "match/catalogue/texts.h"
#include "runtime/app.h"
#include "runtime/words.h"

using runtime::trimmed;

namespace {

const std::string kHeadingStart = "<size=110><b>", kHeadingEnd = ":</b></size>";

std::string lowered(std::string_view text) {
  std::string result(text);
  for (char& c : result)
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c - 'A' + 'a');
  return result;
}

class Reader {
 public:
  explicit Reader(const std::string& fileName) : fileName_(fileName) {}

  CharacterSelectRecord read(std::string_view text) {
    while (!text.empty()) {
      const auto end = std::min(text.find('\n'), text.size());
      ++line_;
      readLine(trimmed(text.substr(0, end)));
      text.remove_prefix(std::min(end + 1, text.size()));
    }
    finishEntry();
    for (int i = 0; i < kGods; ++i) {
      if (const std::string& god = namesOf(static_cast<God>(i)).list; list_.getID(god) < 0) fail("no entry for " + god);
    }
    numberTheOthers();
    return std::move(list_);
  }

 private:
  using Words = std::map<std::string, std::string, std::less<>>;  // English to Italian

  [[noreturn]] void fail(const std::string& fault) const {
    throw std::runtime_error(fileName_ + ":" + std::to_string(line_) + ": " + fault);
  }

  void readLine(std::string_view line) {
    if (line.empty() || line.front() == '#') return;
    if (line.front() == '[') {
      if (line.back() != ']') fail("] is missing");
      finishEntry();
      return openBlock(line.substr(1, line.size() - 2));
    }
    const auto equals = line.find('=');
    const auto key = trimmed(line.substr(0, equals));
    const auto value = equals == std::string_view::npos ? "" : trimmed(line.substr(equals + 1));
    if (words_) {
      if (value.empty()) fail("the Italian of \"" + std::string(key) + "\" is missing");
      words_->emplace(key, value);
    } else if (entry_) {
      readField(key, value);
    } else {
      fail("a block such as [Apollo] must come first");
    }
  }

  void openBlock(std::string_view name) {
    words_ = name == "packs" ? &packs_ : name == "headings" ? &headings_ : nullptr;
    if (words_) return;
    if (!findGod(&GodNames::list, name)) fail("there is no god \"" + std::string(name) + "\"");
    if (list_.getID(name) >= 0) fail("a second entry for " + std::string(name));
    entry_.emplace();
    entry_->name = entry_->nameENG = name;
    entry_->isavailable = true;
    keys_.clear();
    goal_ = false;
  }

  void readField(std::string_view key, std::string_view value) {
    auto& entry = *entry_;
    const bool mayRepeat = key == "when" || key == "en" || key == "it";
    if (!mayRepeat && !keys_.emplace(key).second) fail(entry.name + " has \"" + std::string(key) + "\" twice");
    if (key == "goal") {
      checkTexts();
      goal_ = true;
    } else if (value.empty()) {
      fail("\"" + std::string(key) + "\" has no value");
    } else if (key == "when") {
      const auto heading = headings_.find(value);
      if (heading == headings_.end()) fail("unknown heading \"" + std::string(value) + "\"");
      checkTexts();
      goal_ = false;
      addLine(entry.descriptionENG, kHeadingStart + heading->first + kHeadingEnd);
      addLine(entry.descriptionITA, kHeadingStart + heading->second + kHeadingEnd);
    } else if (key == "en") {
      addLine(goal_ ? entry.SilverAchievementENG : entry.descriptionENG, value);
    } else if (key == "it") {
      addLine(goal_ ? entry.SilverAchievementITA : entry.descriptionITA, value);
    } else if (key == "id") {
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), entry.id);
      if (error != std::errc() || end != value.data() + value.size() || entry.id < 1 || !ids_.insert(entry.id).second)
        fail("the id must be a number that no other god has");
    } else if (key == "set") {
      if (value != "Base" && value != "Promo" && value != "Veltharn")
        fail("unknown set \"" + std::string(value) + "\"");
      entry.BoardGamePack = value;
    } else if (key == "pack") {
      const auto pack = packs_.find(value);
      if (pack == packs_.end()) fail("unknown pack \"" + std::string(value) + "\"");
      entry.Pack = entry.PackENG = pack->first;
      entry.PackITA = pack->second;
    } else if (key == "hero") {
      entry.ishero = yesOrNo(value);
    } else if (key == "playable") {
      entry.isavailable = yesOrNo(value);
    } else if (key == "italian") {
      entry.nameITA = value;
    } else if (key == "bans") {
      readBans(value);
    } else if (key == "video") {
      entry.tutorialYoutubeString = value;
    } else {
      fail("unknown key \"" + std::string(key) + "\"");
    }
  }

  static void addLine(std::string& text, std::string_view line) {
    if (!text.empty()) text += "\r\n";
    text += line;
  }

  // What stands so far must say something in both languages.
  void checkTexts() const {
    for (const auto* text : {&entry_->descriptionENG, &entry_->descriptionITA})
      if (text->ends_with(kHeadingEnd)) fail(entry_->name + " needs a text under each heading, in both languages");
  }

  bool yesOrNo(std::string_view value) const {
    if (value != "yes" && value != "no") fail("must be yes or no");
    return value == "yes";
  }

  void readBans(std::string_view names) {
    while (!names.empty()) {
      const auto comma = std::min(names.find(','), names.size());
      const auto name = trimmed(names.substr(0, comma));
      if (!findGod(&GodNames::list, name)) fail("there is no god \"" + std::string(name) + "\"");
      entry_->banNames.emplace_back(name);
      names.remove_prefix(std::min(comma + 1, names.size()));
    }
  }

  void finishEntry() {
    if (!entry_) return;
    auto& entry = *entry_;
    if (entry.nameITA.empty()) fail(entry.name + " needs an Italian name");
    checkTexts();
    if (entry.descriptionENG.empty() || entry.descriptionITA.empty() ||
        entry.SilverAchievementENG.empty() != entry.SilverAchievementITA.empty())
      fail(entry.name + " needs its texts in both languages");
    entry.visible = entry.isavailable;
    entry.description = entry.descriptionENG;
    entry.SilverAchievement = entry.SilverAchievementENG;
    entry.fullPortrait = "Portrait " + entry.name;
    entry.selectPortrait = "Tile " + entry.name;
    entry.godPodiumImage = "Podium " + entry.name;
    if (entry.name != "Mortal" && entry.name != "Random") entry.godPowerImage = "Power " + entry.name;
    list_.data.push_back(std::move(entry));
    entry_.reset();
  }

  // Who has no number of his own follows: first the gods with a card.
  void numberTheOthers() {
    int last = ids_.empty() ? 0 : *ids_.rbegin();
    for (const bool hasCard : {true, false})
      for (CharacterSelectData& god : list_.data)
        if (god.id == 0 && namesOf(*findGod(&GodNames::list, god.name)).card.empty() != hasCard) god.id = ++last;
  }

  const std::string& fileName_;
  int line_ = 0;
  CharacterSelectRecord list_;
  std::set<int> ids_;
  Words packs_, headings_;
  Words* words_ = nullptr;  // the list of words being read
  std::optional<CharacterSelectData> entry_;
  std::set<std::string> keys_;  // what the entry has had
  bool goal_ = false;           // en and it are the goal's
};

runtime::PerApp<std::optional<CharacterSelectRecord>> theList;

}  // namespace

std::string CharacterSelectData::shownName() const {
  return runtime::App::current().language() == "Italian" ? nameITA : nameENG;
}

namespace {

// Names that want their article in a sentence.
struct WithArticle {
  std::string_view name;
  runtime::Words inSentence, whose;
};

const WithArticle* withArticle(std::string_view name) {
  using runtime::Words;
  static constexpr WithArticle kNames[] = {
      {"Graeae", Words("The Graeae", "in a sentence"), Words("The Graeae", "whose")},
      {"Harpies", Words("The Harpies", "in a sentence"), Words("The Harpies", "whose")},
      {"Maenads", Words("The Maenads", "in a sentence"), Words("The Maenads", "whose")},
      {"Minotaur", Words("The Minotaur", "in a sentence"), Words("The Minotaur", "whose")},
      {"Siren", Words("The Siren", "in a sentence"), Words("The Siren", "whose")}};
  const auto* found = std::ranges::find(kNames, name, &WithArticle::name);
  return found == std::end(kNames) ? nullptr : found;
}

}  // namespace

std::string CharacterSelectData::inSentence() const {
  const WithArticle* row = withArticle(name);
  return row ? runtime::say(row->inSentence) : shownName();
}

std::string CharacterSelectData::whose() const {
  const WithArticle* row = withArticle(name);
  return row ? runtime::say(row->whose) : runtime::say(runtime::Words("{}", "whose"), {shownName()});
}

std::string CharacterSelectData::powerAndGoal() const {
  if (SilverAchievement.empty()) return description;
  return description + "\n<size=110><b>" + runtime::say("Achievement:") + "</b></size>\n" + SilverAchievement;
}

bool CharacterSelectData::isSeveral() const {
  constexpr std::string_view kGroups[] = {"Graeae", "Harpies", "Maenads", "Moerae"};
  return name.find('&') != std::string::npos || std::ranges::count(kGroups, name) > 0;
}

void CharacterSelectRecord::SortByID() {
  std::stable_sort(data.begin(), data.end(), [](const auto& a, const auto& b) { return a.id < b.id; });
}

int CharacterSelectRecord::getID(std::string_view name) const {
  const std::string wanted = lowered(name);
  const auto found = std::ranges::find_if(data, [&](const auto& entry) { return lowered(entry.name) == wanted; });
  return found == data.end() ? -1 : static_cast<int>(found - data.begin());
}

const CharacterSelectData* CharacterSelectRecord::find(std::string_view name) const {
  const int id = getID(name);
  return id == -1 ? nullptr : &data[static_cast<std::size_t>(id)];
}

void CharacterSelectRecord::RemoveAt(int i) {
  (void)data.at(static_cast<std::size_t>(i));  // throws when there is no such entry
  data.erase(data.begin() + i);
}

CharacterSelectRecord ReadGodList(std::string_view text, const std::string& fileName) {
  return Reader(fileName).read(text);
}

CharacterSelectRecord ReadGodList(const runtime::App& app) {
  const std::string fileName = app.options().assetsFolder + "/gods.txt";
  std::ifstream file(fileName, std::ios::binary);
  if (!file) throw std::runtime_error(fileName + " cannot be read: there are no gods without it");
  std::ostringstream text;
  text << file.rdbuf();
  return ReadGodList(text.str(), fileName);
}

CharacterSelectRecord& GodList() {
  auto& list = theList.get();
  if (!list) {
    runtime::App& app = runtime::App::current();
    list = ReadGodList(app);
    const auto followLanguage = [&list, &app] { UpdateGoddescriptionLanguage(*list, app.language()); };
    followLanguage();
    app.languageChanged.add(&theList, followLanguage);
  }
  return *list;
}

const CharacterSelectData& entryOf(God god) {
  const CharacterSelectRecord& gods = GodList();
  return gods.data.at(static_cast<std::size_t>(gods.getID(namesOf(god).list)));
}
