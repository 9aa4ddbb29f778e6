#include "app/online/connection_notice.h"

#include <cmath>

#include "match/catalogue/settings.h"
#include "match/catalogue/version.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "match/services/screens.h"
#include "net/online/match_making.h"
#include "runtime/words.h"

using runtime::say;

std::string ConnectionNotice::words() const {
  const auto& search = *object().get<NetworkManagerHUDCustomNew>();
  const auto& connection = *object().get<CustomManager>();
  constexpr double kShort = 2;  // nobody needs to know
  if (!connection.isJoined()) {
    if (app().clock.realTime - connectedAt_ > kShort) return say("Your connection is lost. Still trying...");
    if (const auto& other = connection.otherVersion)
      return say("{} has version {}, you have {}: both need the newer one.",
                 {runtime::upper(other->account), other->version(), kVersion});
    const bool isSaid = app().sceneName() == nameOf(Screen::MultiplayerWaitingRoom);
    return setting::searchGoesOn() && !isSaid ? say("Looking for an opponent") : "";
  }
  const auto silence = search.silence();
  const GameManager* gm = GameManager::current();
  if (gm && gm->GameEnd) return "";
  if (!silence || silence->lasts < kShort)
    return gm && gm->online().unconfirmed() > kShort ? say("Your last step hasn't arrived yet. Still trying...") : "";
  const std::string left = std::to_string(std::lround(std::ceil(silence->left)));
  if (connection.line().ownLost) return say("Your connection is lost. Still trying: {} s", {left});
  const std::string other = runtime::upper(connection.other());
  return say("{} can't be reached. Waiting: {} s", {other, left});
}

void ConnectionNotice::awaken() { connectedAt_ = app().clock.realTime; }

void ConnectionNotice::frameStep() {
  if (!app().post || app().post->connected()) connectedAt_ = app().clock.realTime;
  const std::string line = words();
  if (line.empty()) return onDestroyed();
  if (!shown_) shown_ = app().createFrom("ConnectionNotice");
  shown_->getInChildren<runtime::Text>()->text = line;
}

void ConnectionNotice::onDestroyed() {
  if (shown_) shown_->destroy();
}
