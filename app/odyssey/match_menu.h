// The matches of one island: against whom, how strong, what a win earns. A tap starts one.
//
// A match opens when the one before it is won; a won one isn't played again. In some the player chooses his god and
// meets the island's own.
#pragma once

#include <vector>

#include "match/catalogue/campaign.h"
#include "runtime/widgets.h"

class OdysseyMenu;

class OdysseyMatchMenu : public runtime::Component {
 public:
  enum class Reward { None, Route, God, Trophy };
  struct Match {
    runtime::Ref<runtime::CanvasGroup> panel, wonMark, startMark;
    runtime::Ref<runtime::Picture> portrait, badge, lock;
    runtime::Ref<runtime::Text> versus, level;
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
  void Disable();  // closes it

  void frameStep() override;

 private:
  void show(int match);
  Reward rewardOf(int match) const;
  runtime::Sequence StartMatch();
  runtime::Sequence DisableCoroutine();
  Parts p;
  const CampaignNode* node_ = nullptr;
  runtime::Ref<OdysseyMenu> map_;
  bool done_ = false;  // a match has been started, or it closes
};
