// CharacterSelectScene: the god selection. Players choose their gods one after the other, and START hands them over.
//
// The screen serves all that gods are chosen for (`setting::pickMode`): what is offered and drawn then is decided by
// GodPicks. Each player has a panel; a strip with both slides between them.
#pragma once

#include <array>
#include <string>

#include "app/godselect/featured_god.h"
#include "app/godselect/god_grid.h"
#include "app/godselect/god_panel.h"
#include "app/godselect/god_picks.h"
#include "app/godselect/versus_panels.h"
#include "app/shell/film_player.h"

class CharacterSelectScene : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Object> panels;  // the strip
    std::array<runtime::Ref<GodPanel>, 2> players;
    runtime::Given<GodGrid> grid;
    runtime::Given<runtime::TextField> search;
    runtime::Given<runtime::Button> clearSearch, next, start, back;
    runtime::Given<runtime::Text> nobodyFound;  // instead of the tiles
    runtime::Given<runtime::Text> opponent;     // of a match of the campaign, on a plate of its own
    runtime::Given<runtime::Text> comparison;   // of the two gods
    runtime::Given<runtime::CanvasGroup> whiteoutOverlay;
    runtime::Given<CharacterSelectVersusPanels> versusPanels;
    runtime::Given<FilmPlayer> films;
  };
  explicit CharacterSelectScene(Parts parts) : parts_(std::move(parts)) {}

  void begin() override;
  void frameStep() override;
  void onShown() override;
  void onHidden() override;
  void onDestroyed() override;

  void SelectCharacter(int id, bool playsound);  // for the player whose panel is shown
  void NextPlayer();
  void StartGame();
  void ExitPressed();
  void TutorialPressed();           // the film of the god that the player looks at
  void PlayFilm(std::string link);  // over the screen, without its music
  void VideoFinished();             // its last picture stays until it is closed
  void TutorialClosed();
  void TrophyPressed();  // all trophies, at this god's
  void OpenRules();      // from the tutorials

  int CurrentPlayer() const { return selectedPlayer; }
  int selected(int player) const { return selectedGod[std::size_t(player)]; }  // −1: nobody

 private:
  using Mode = setting::PickMode;
  GodPicks picks() const { return {GodList(), PickRules::now()}; }
  const CharacterSelectData& god(int id) const { return GodList().data.at(std::size_t(id)); }

  runtime::Sequence OpeningEffect();
  runtime::Sequence StartTutorial(std::string link);
  void setMusic(float godSelect);
  void writeHandOver();
  void writeCaptions();
  void CharacterSelectUpdate();  // the tiles
  void SetupFeaturedGod();
  void SetupInitial();
  void meetOpponent();  // of the campaign
  void pointAtTile();

  void SearchUpdate(const std::string& words);
  bool startsWithNobody() const { return rules_.guided || rules_.mode == Mode::Odyssey; }
  bool hasChosen(int player) const;
  bool knowsPair() const;
  bool hasSecond() const { return hasSeenSecond_ || rules_.mode == Mode::Odyssey; }
  bool isBanned(int id) const;  // for the player who is choosing
  void choose(int player, int id, bool instant);
  void explainLock(int id);
  void refresh();  // all that follows from who has chosen whom

  void refusePair(int one, int other);
  int drawRandom(int player, int opponent);  // both: places in the list
  runtime::Sequence StartGameCoroutine(bool israndom1, bool israndom2);
  runtime::Sequence VersusAnimation();
  void StartOdysseyMatch();
  void closeSelection();
  runtime::Sequence SwitchScene();

  Parts parts_;
  PickRules rules_;
  bool _tutorialPlaying = false;
  bool hasStarted_ = false;
  bool hasSeenSecond_ = false;  // player 2's side was on the screen. Until then his god, by chance, binds nobody
  int selectedPlayer = 0;
  std::array<int, 2> selectedGod{0, 0};
  runtime::Ref<CharacterSelectFeaturedGod> featuredGod;  // null: none this time
  runtime::Ref<runtime::Object> refusal_;                // why two gods can't meet, until somebody chooses again
};
