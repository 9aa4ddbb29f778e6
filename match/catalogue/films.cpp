#include "match/catalogue/films.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <utility>

#include "runtime/app.h"
#include "runtime/words.h"

using runtime::trimmed;

namespace {

// Commas stand within actions, too: "c4->d3,d3=>e2".
std::vector<std::string> actionsOf(std::string_view text) {
  constexpr std::string_view kBetween = ", ";
  std::vector<std::string> actions;
  while (!text.empty()) {
    const auto end = std::min(text.find(kBetween), text.size());
    actions.emplace_back(trimmed(text.substr(0, end)));
    text.remove_prefix(std::min(end + kBetween.size(), text.size()));
  }
  return actions;
}

class Reader {
 public:
  Reader(FilmList& films, std::string fileName) : films_(films), fileName_(std::move(fileName)) {
    std::ifstream file(fileName_, std::ios::binary);
    if (!file) fail("cannot be read");
    for (std::string line; std::getline(file, line);) {
      ++line_;
      readLine(trimmed(line));
    }
    finishWords();
  }

 private:
  [[noreturn]] void fail(const std::string& fault) const {
    throw std::runtime_error(fileName_ + ":" + std::to_string(line_) + ": " + fault);
  }

  void readLine(std::string_view line) {
    if (line.empty() || line.front() == '#') return;
    if (line.front() == '[' && line.back() == ']') return beginFilm(std::string(line.substr(1, line.size() - 2)));
    if (!film_) fail("a film's name in brackets comes first");
    const auto equals = std::min(line.find('='), line.size());
    const auto key = trimmed(line.substr(0, equals));
    const auto value = trimmed(line.substr(std::min(equals + 1, line.size())));
    if (key == "scene") return beginScene(value);
    if (value.empty()) fail("nothing stands behind \"" + std::string(key) + "\"");
    if (key == "before")
      scene().before = actionsOf(value);
    else if (key == "shown")
      show(actionsOf(value));
    else if (key == "forbidden")
      scene().forbidden = actionsOf(value);
    else if (key == "no-win")
      scene().noWin = actionsOf(value);
    else if (key == "limits")
      scene().limits = actionsOf(value);
    else if (key == "en")
      words_.english = value;
    else if (key == "it")
      words_.italian = value;
    else
      fail("unknown key \"" + std::string(key) + "\"");
  }

  void beginFilm(const std::string& name) {
    finishWords();
    const auto [place, isNew] = films_.try_emplace(name);
    if (!isNew) fail("there are two films \"" + name + "\"");
    film_ = &place->second;
    god_ = findGod(&GodNames::list, name).value_or(God::Mortal);
  }

  void beginScene(std::string_view ofGod) {
    finishWords();
    if (ofGod.empty()) {
      film_->emplace_back();
      return;
    }
    const auto film = films_.find(ofGod);
    if (film == films_.end() || film->second.empty()) fail("there is no film \"" + std::string(ofGod) + "\"");
    film_->push_back(film->second.front());
  }

  FilmScene& scene() {
    if (film_->empty()) film_->emplace_back().god = god_;
    return film_->back();
  }

  void show(const std::vector<std::string>& actions) {
    checkWords();
    for (const std::string& action : actions) {
      words_.action = action;
      scene().shown.push_back(std::exchange(words_, {}));
    }
  }

  // Words without actions of their own belong to those of the scene, which come from another film.
  void finishWords() {
    if (words_.english.empty() && words_.italian.empty()) return;
    checkWords();
    if (scene().shown.empty()) fail("nothing is shown with these words");
    FilmStep& first = scene().shown.front();
    first.english = std::move(words_.english);
    first.italian = std::move(words_.italian);
    words_ = {};
  }

  void checkWords() const {
    if (words_.english.empty() != words_.italian.empty()) fail("the words are wanted in both languages");
  }

  FilmList& films_;
  std::string fileName_;
  int line_ = 0;
  FilmScript* film_ = nullptr;
  God god_ = God::Mortal;
  FilmStep words_;  // of the next action
};

}  // namespace

FilmList ReadFilms(const runtime::App& app) {
  FilmList films;
  for (const char* file : {"gods.txt", "rules.txt"}) Reader(films, app.options().assetsFolder + "/films/" + file);
  return films;
}

FilmScript FilmOf(const runtime::App& app, std::string_view link) {
  constexpr std::string_view kFilm = "film:";
  if (!link.starts_with(kFilm)) return {};
  const FilmList films = ReadFilms(app);
  const auto film = films.find(link.substr(kFilm.size()));
  return film == films.end() ? FilmScript() : film->second;
}
