// One island of the campaign's map: closed, open, or with the trophy of its god, and the paths that lead on from it.
//
// The map sets all islands up at once and tells which of them a won match has just opened. Those stay closed until the
// player watches: then their path is drawn, dot by dot, the lock breaks, and the paths beyond them appear.
#pragma once

#include <vector>

#include "match/catalogue/campaign.h"
#include "runtime/widgets.h"

class OdysseyLevelNode : public runtime::Component {
 public:
  struct Parts {
    const CampaignNode* node = nullptr;
    runtime::Given<runtime::CanvasGroup> lock;          // over a closed island
    runtime::Given<runtime::CanvasGroup> podium;        // the god, on an open one
    runtime::Given<runtime::CanvasGroup> name;          // seen on a closed one, too, where the god is to be won
    runtime::Given<runtime::CanvasGroup> trophy;        // on the podium
    std::vector<runtime::Ref<runtime::Picture>> marks;  // one a match
    runtime::Given<runtime::Picture> backing;           // gold when all of the god's trophies are won
    const runtime::Sprite* goldenBacking = nullptr;
  };
  explicit OdysseyLevelNode(Parts parts) : p(std::move(parts)) {}

  const CampaignNode& node() const { return *p.node; }
  int section() const { return p.node->section; }
  bool isOpen() const { return open_; }

  // `opened`: the islands that the player is about to see opening.
  void setUp(const std::vector<OdysseyLevelNode*>& opened);
  runtime::Sequence drawPaths();  // those that setUp has held back
  void showTrophy(bool);
  void TryChangeGoldPortrait();
  void refuse();  // it is closed: its lock shakes

 private:
  struct Path {
    runtime::Ref<OdysseyLevelNode> to;
    std::vector<runtime::Ref<runtime::Object>> dots;
  };
  void showState(bool open);
  void showMatches();
  void makePaths(bool hidden, const std::vector<OdysseyLevelNode*>& opened);
  runtime::Sequence open();
  Parts p;
  bool open_ = false;
  std::vector<Path> hidden_;  // paths still to be drawn
};
