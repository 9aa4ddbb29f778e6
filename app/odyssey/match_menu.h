// The matches of one island: against whom, how strong, what a win earns. A tap starts one.
//
// A match opens when the one before it is won, and can be played again: for the feat that earns the silver trophy, or
// for fun. In some the player chooses his god and meets the island's own. A tap on a picture tells what that god can
// do.
#pragma once

#include <vector>

#include "match/catalogue/campaign.h"
#include "runtime/widgets.h"

class OdysseyMenu;

class OdysseyMatchMenu : public runtime::Component {
 public:
  enum class Reward { None, Route, God, Trophy };
  struct Match {
    runtime::Ref<runtime::Button> panel;
    runtime::Ref<runtime::CanvasGroup> wonMark, startMark;
    runtime::Ref<runtime::Text> start;  // on its button
    runtime::Ref<runtime::Picture> portrait, badge, lock;
    runtime::Ref<runtime::Text> player, versus, level;  // who plays against whom
    runtime::Ref<runtime::Picture> reward;
  };
  struct Parts {
    runtime::Given<runtime::Object> panel;  // shrinks where the window is low
    runtime::Given<runtime::Picture> portrait;
    runtime::Given<runtime::Text> banner;
    std::vector<Match> matches;
  };
  explicit OdysseyMatchMenu(Parts parts) : p(std::move(parts)) {}

  void Init(const CampaignNode&, OdysseyMenu& map);
  void StartPressed(int match);
  void RewardButtonPressed(int match);
  void ShowPower();           // of the island's god
  void ShowPower(int match);  // of the god in its row
  void Disable();             // closes it

  void frameStep() override;

 private:
  void show(int match);
  Reward rewardOf(int match) const;
  God opponentIn(int match) const;
  runtime::Sequence StartMatch();
  runtime::Sequence DisableCoroutine();
  Parts p;
  const CampaignNode* node_ = nullptr;
  runtime::Ref<OdysseyMenu> map_;
  bool done_ = false;  // a match has been started, or it closes
};
