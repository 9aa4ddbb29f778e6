// The pair of gods for the board on the table: who they are, what they can do, and a film of each.
#pragma once

#include <array>
#include <string>

#include "app/shell/film_player.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

struct CharacterSelectData;

class CompanionVersus : public runtime::Component {
 public:
  struct Side {
    runtime::Given<runtime::Picture> portrait;
    runtime::Given<runtime::Text> name, description;
    runtime::Given<runtime::Button> tutorial;
  };
  struct Parts {
    std::array<Side, 2> players;
    runtime::Given<runtime::CanvasGroup> panels;  // all that makes room for a film
    runtime::Given<FilmPlayer> films;
    runtime::Given<runtime::Button> closeFilm, back;
  };
  explicit CompanionVersus(Parts parts) : parts_(std::move(parts)) {}

  void begin() override;
  void onShown() override;
  void onHidden() override;

  void TutorialPressed(int player);
  void TutorialClosed();
  void VideoFinished();  // its last picture stays until it is closed
  void BackPressed();
  static void SetRandomGods();  // another pair, for the next visit

 private:
  void showGod(int player);
  runtime::Sequence StartTutorial(std::string link);
  Parts parts_;
  bool _tutorialPlaying = false;
};
