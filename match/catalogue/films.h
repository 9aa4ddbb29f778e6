// Films: short matches written down, which show a god's power or the rules. The game plays them itself
// (app/shell/film.h).
//
// They are edited in assets/films/; gods.txt there says how.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "match/catalogue/gods.h"

namespace runtime {
class App;
}

struct FilmStep {
  std::string action;            // as the engine writes it; empty: only the words
  std::string english, italian;  // to be read before it; empty: what was said last stays
};

struct FilmScene {
  God god = God::Mortal;            // of the first player; the other one has no power
  std::vector<std::string> before;  // leads to the position, unseen
  std::vector<FilmStep> shown;
  std::vector<std::string> forbidden;  // to the opponent
  std::vector<std::string> noWin;      // spaces where he can't win, although he may go there
  std::vector<std::string> limits;     // to the god himself, in the last action shown
};

using FilmScript = std::vector<FilmScene>;
using FilmList = std::map<std::string, FilmScript, std::less<>>;

// All films that ship with the app, by name: "Medusa", "Rules". Throws std::runtime_error that names the file, the line
// and the fault.
FilmList ReadFilms(const runtime::App&);

// The film of a link such as "film:Medusa"; empty when there is none.
FilmScript FilmOf(const runtime::App&, std::string_view link);
