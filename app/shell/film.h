// Film: a scene of a FilmScript, played by the match itself in a second app inside the running one.
//
// It has its own settings and its own clock: of it only the sounds of the board reach the game around it. Whoever shows
// it draws `app()`.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "match/catalogue/films.h"
#include "match/model/actions.h"
#include "runtime/app.h"

class GameManager;

class Film {
 public:
  struct Options {
    std::function<void(runtime::App&)> addMatch;  // the scene "MenuMultiplayer", and "ForbiddenSpace", a cross
    float aspect = 16.f / 9;
  };
  // The position stands when it returns. Throws std::runtime_error when an action before it can't be played.
  Film(FilmScene, runtime::App& around, const Options&);

  void step(double seconds);
  bool isOver() const { return isOver_; }
  const std::string& words() const { return words_; }  // to the latest step, in the language of the app around it
  double length() const { return length_; }            // so far, in seconds

  runtime::App& app() { return app_; }
  const GameManager& match() const { return *gm_; }

 private:
  void prepare(const Options&);
  void playOpening();
  void hideWidgets();
  bool rests() const;
  void direct();
  bool announce(const FilmStep&);  // false: there is nothing to say before it
  std::vector<Action> forbidden(const FilmStep& next) const;
  std::vector<Action> forbiddenToOpponent(const FilmStep& next) const;
  void tell(const std::string& action);

  FilmScene scene_;
  runtime::App app_;
  GameManager* gm_ = nullptr;
  std::size_t next_ = 0, announced_ = 0;  // of the steps shown
  std::vector<runtime::Ref<runtime::Object>> crosses_;
  std::string words_;
  double rested_ = 0, pause_ = 0, length_ = 0;
  bool isOver_ = false;
};
