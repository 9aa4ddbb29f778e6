// HelpTutorialScreen: a button that answers with a film over the whole screen, or with a page in the browser.
#pragma once

#include <string>

#include "app/shell/film_player.h"
#include "runtime/widgets.h"

class HelpTutorialScreen : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Button> m_tutorialButton;
    runtime::Ref<runtime::Button> m_altTutorialButton = {};  // opens it, too
    runtime::Given<runtime::Button> m_backButton;            // on the film
    runtime::Given<runtime::CanvasGroup> m_CanvasToHide;     // what the film covers
    runtime::Given<FilmPlayer> player;
    std::string url;
  };
  explicit HelpTutorialScreen(Parts parts) : p(std::move(parts)) {}

  void OpenScreen();
  void TutorialClosed();
  void VideoFinished();

  void onShown() override;
  void onHidden() override;

 private:
  runtime::Sequence StartTutorial();
  Parts p;
  bool isOpen_ = false;
};

// In the browser, while the screen stays as it is. Without a network a notice says so.
void openPage(runtime::App&, const std::string& address);
