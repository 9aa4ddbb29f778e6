// Tutorial: the guided first match, without gods' powers.
//
// Every action of both players is written down beforehand. A card tells the rules; behind it the opening is played at
// once. Then the player follows the script, with a word for each step, up to the victory. The marks on the board
// (match/table/indicators.cpp), taps (match/table/choosing.cpp) and the computer (match/model/computer_player.cpp) keep
// to the script by themselves.
#pragma once

#include <string>

#include "match/room.h"
#include "runtime/app.h"
#include "runtime/object.h"
#include "runtime/sequence.h"
#include "runtime/widgets.h"

class Tutorial : public Room {
 public:
  using Room::Room;

  static bool running();  // the setting "TutorialMode"

  // Who has never played reads the rules before his first match, whichever it is. The choice of gods and the campaign
  // ask for that: films, replays and online matches begin without.
  static void beginWithRules();
  static bool rulesAreRead();  // until then nothing happens in the match

  void prepare();  // as a match begins
  void step();     // every frame

 private:
  static inline const runtime::PerApp<bool> withRules_{false};
  runtime::Sequence playOpening();
  void show(const std::string& words);
};

// What every match takes for granted. It covers the whole screen until it has been read.
class RulesCard : public runtime::Component {
 public:
  explicit RulesCard(runtime::Button& start) : start_(start) {}
  bool isRead() const { return read_; }
  void leave();

  void onShown() override;
  void onDestroyed() override;

 private:
  runtime::Sequence fadeOut();
  runtime::Ref<runtime::Button> start_;
  bool read_ = false;
};
