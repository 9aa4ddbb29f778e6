// The campaign's map: a tall picture that scrolls from the sunlit shore down to the underworld, with 59 islands on it.
//
// A tap on an open island zooms in and shows its matches (match_menu.h). After a match that was won for the first time
// the map gives what was earned at once, so that it can't be lost, and then lets the player watch: the trophy or the
// god, the new paths, the islands that they open.
#pragma once

#include <vector>

#include "app/odyssey/level_node.h"
#include "runtime/tween.h"
#include "runtime/widgets.h"

class CharacterSelectVersusPanels;
class OdysseyMatchMenu;
class PowerCard;

class OdysseyMenu : public runtime::Component {
 public:
  struct Parts {
    runtime::Given<runtime::Object> map;  // all that the zoom enlarges
    runtime::Given<runtime::ScrollView> scroll;
    runtime::Given<runtime::Box> content;
    runtime::Given<runtime::CanvasGroup> zoomCover, whiteCover;
    runtime::Given<runtime::CanvasGroup> glory, help;         // buttons that make room for the zoom
    runtime::Given<runtime::CanvasGroup> upwards, downwards;  // seen while the map goes on there
    runtime::Given<CharacterSelectVersusPanels> versusPanels;
    runtime::Given<PowerCard> power;
  };
  explicit OdysseyMenu(Parts parts) : p(std::move(parts)) {}
  const Parts& parts() const { return p; }

  void begin() override;
  void lateFrameStep() override;
  void onDestroyed() override;

  void IslandPressed();  // one of them, where the pointer is
  void BackPressed();    // closes the open challenge, or leaves the map
  void HelpPressed();
  void travel(bool down);  // the map, or up
  void ZoomOut();          // the challenge has closed; meanwhile the map can be used

 private:
  enum class State { Arriving, Free, Zooming, Challenge, Closing };
  std::vector<OdysseyLevelNode*> islands() const;
  OdysseyLevelNode* island(const CampaignNode*) const;
  OdysseyLevelNode* islandAt(runtime::Vec2 screenPoint) const;
  void choose(OdysseyLevelNode&);
  runtime::Sequence arrive(std::optional<campaign::Started> won);
  runtime::Sequence showReward(campaign::Started);
  runtime::Sequence openChallenge(runtime::Ref<OdysseyLevelNode>);
  void zoomBy(float scale);
  float scrollTo(const OdysseyLevelNode&) const;
  void place(float scroll);
  float nextStop(bool down) const;
  float top() const;  // where the map begins
  void showWaysOn();

  Parts p;
  State state_ = State::Arriving;
  runtime::Ref<OdysseyLevelNode> wanted_;  // tapped while the map still fades in
  std::vector<OdysseyLevelNode*> opened_;  // by the match that was just won, from above
  float furthest_ = 0;                     // the lower end of what can be seen
  runtime::Vec2 focus_, focusAt_;          // of the zoom: a point of the map, and where it stays
  runtime::Tween travelling_, zoomingOut_;
  runtime::Ref<OdysseyMatchMenu> challenge_;
};
