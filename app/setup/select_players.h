// SelectPlayers: the older set-up screen. Two people at one device choose names, colours, levels and gods; two or three
// at the table have gods dealt to them; and there is an older list of rooms for online play.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "app/setup/god_carousel.h"
#include "runtime/object.h"
#include "runtime/widgets.h"

class SelectPlayers : public runtime::Component {
 public:
  struct Seat {
    runtime::Ref<runtime::Box> row;     // the ribbon behind all of it
    runtime::Ref<runtime::Text> label;  // in the player's colour
    runtime::Ref<runtime::TextField> name;
    runtime::Ref<runtime::Button> color;
    runtime::Ref<runtime::Toggle> cpu;  // on: a human
    runtime::Ref<runtime::Picture> level;
    runtime::Ref<runtime::Toggle> godChoice;  // on: he chooses; off: the die does
    runtime::Ref<runtime::Picture> die;
    runtime::Ref<runtime::Button> selectGod;
    // Why START does nothing: small labels on what must change.
    runtime::Ref<runtime::Picture> sameName, sameColor, noGod;
  };
  struct Parts {
    std::array<Seat, 3> seats;
    std::array<runtime::Ref<runtime::Button>, 6> palette;  // each has the colour that it gives
    runtime::Given<runtime::DropDown> numberOfPlayers, roomList;
    runtime::Given<runtime::Button> start, back;
    runtime::Given<runtime::Button> automatch, createRoom, getRoom, joinRoom;
    runtime::Given<runtime::Button> randomGod, secretSelection, iCutYouChoose, eliminationDraft, scrollGod;
    runtime::Given<runtime::Text> godSelected, godSelectedDescription;
    runtime::Given<GodCarousel> carousel;
  };
  explicit SelectPlayers(Parts parts) : parts_(std::move(parts)) {}

  void begin() override;
  void frameStep() override;

  void StartGame();
  void onBackClick();
  void SelectColor(int playerid);  // from 1
  void AssignColor(runtime::Color);
  // "Player1": opens the carousel for him; again: he takes the card in the middle.
  void SelectGod(const std::string& PlayerId);

  // The older rooms. Each asks the host of matches, which answers through the settings.
  void AutoMatch();
  void CreateRoom();
  void GetRoom();
  void JoinRoom();

  // Gods for a match on the table. The results stand beside the players' names and are kept nowhere.
  void SelectRandomGod();     // one after the other, by the turning carousel
  void SecretSelectionGod();  // everybody gets four cards and keeps one
  void ICutYouChose();        // the first player picks the cards, the others choose first
  void ScrollGodsPower();     // look at all; again: done
  void EliminationDraft();    // an empty table
  bool CheckDuplicates(const std::vector<int>& cards) const;  // one twice, or two that may not meet; -1 is no card

 private:
  enum class SetUp { None, OneDevice, Online, Companion };
  enum class Draft { None, Running, Scrolling, Cleared };

  int seatsInPlay() const;
  void readSeats();
  void arrange();  // what can be seen now
  void listRooms();
  void stepLevel(int seat, bool human);
  void showLevel(int seat, int level);
  void chooseByDie(int seat, bool chooses);
  runtime::Color freeColor(int seat, runtime::Color wanted) const;
  void nameSeat(int seat, std::string_view god = {});
  void takeGod();
  void announce(std::string text);
  bool refuseStart();
  bool sameNames() const;  // of the two who play here
  bool sameColors() const;

  bool leavesForRooms();
  void keepIdentity(bool withRating);

  bool beginDraft();
  void endDraft();
  int draw(std::vector<int>& dealt, int notThis = -1);
  int tappedCard(const std::vector<int>& among) const;
  bool turnByHand();  // arrows and swipes; true when a finger was lifted that has turned nothing
  bool middleCardTaken();
  runtime::Sequence randomDraw();
  runtime::Sequence secretSelection();
  runtime::Sequence cutAndChoose();
  void askForCards(int number);
  bool addToHand(std::vector<int>& hand);  // the card in the middle; false, with a reason, when it can't be
  runtime::Sequence tapAnywhere();

  Parts parts_;
  SetUp setUp_ = SetUp::None;
  Draft draft_ = Draft::None;
  int coloring_ = -1;            // the seat whose palette is open
  std::array<int, 3> levels_{};  // of the computers; 0: a human
  std::string choosing_;         // for whom the carousel is open: "Player1"
  runtime::Vec2 touchBegan_;
  bool touching_ = false;  // the finger came down while the cards could be seen
  std::vector<std::string> rooms_;
  std::vector<int> roomNumbers_;
};
