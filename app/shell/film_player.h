// The player of films, "Fullscreen Player": over the whole screen, with the film's title, and what it shows below it.
//
//   player->play("film:Medusa");
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "app/shell/film.h"
#include "runtime/bitmap.h"
#include "runtime/renderer.h"
#include "runtime/widgets.h"

// The app's event "OnVideoFinished" tells that a film has ended by itself. Its last picture stays until somebody stops
// the player.
class FilmPlayer : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::CanvasGroup> screen;
    runtime::Given<runtime::Picture> picture;
    runtime::Given<runtime::Picture> pauseSign;         // on the button that holds the film, and lets it go on
    runtime::Given<runtime::Text> title, words, speed;  // speed: on the button that changes it
    runtime::Given<runtime::Object> controls;           // the buttons for a film that runs
    std::function<void(runtime::App&)> addMatch;        // as Film wants it
  };
  explicit FilmPlayer(Parts parts) : parts_(std::move(parts)) {}

  void play(std::string_view link);  // one that leads nowhere ends at once
  void stop();
  bool isPlaying() const { return isPlaying_; }
  void pause();        // or go on
  void changeSpeed();  // the next one of three

  void awaken() override;
  void frameStep() override;

 private:
  void open(std::size_t scene);
  void end();
  runtime::Sequence catchLateTaps();
  void setPaused(bool);
  void fitPicture();
  void fitPixels();
  void draw();

  Parts parts_;
  FilmScript script_;
  std::string power_;  // below the film when it says nothing itself
  std::size_t scene_ = 0;
  double shown_ = 0;  // seconds of the scenes before
  std::unique_ptr<Film> film_;
  std::unique_ptr<runtime::Renderer> renderer_;
  std::shared_ptr<runtime::Bitmap> pixels_;
  double due_ = 0;
  std::size_t speed_ = 0;
  bool isPlaying_ = false, isPaused_ = false;
};
