#include "app/online/older_room.h"

#include "app/online/connection.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "net/online/custom_manager.h"
#include "presentation/sounds.h"
#include "runtime/app.h"
#include "runtime/words.h"

using runtime::say;

void OlderRoom::begin() {
  p.cancel->pressed.add(this, [] {
    playClick();
    setting::stopServer = setting::Stop::StopIt;
  });
}

void OlderRoom::frameStep() {
  const GameManager* gm = GameManager::current();
  if (gm && gm->MultiplayerPlayer1Started) return object().destroy();
  const bool alone = !gm || !gm->online().bothAreHere();
  p.all->opacity = alone ? 1 : 0;
  p.all->takesTaps = alone;
  if (alone) p.words->text = words();
}

std::string OlderRoom::words() const {
  using setting::Request;
  if (!isOnline(app())) return whyOffline(app());
  const auto* connection = app().findComponent<CustomManager>();
  if (connection && connection->otherHasLeft()) return say("Your opponent has left.");
  if (connection && connection->isHost() && !connection->isJoined())
    return say("Nobody is here yet. Your room is open.");
  const bool isOver =
      connection && (connection->inMatch() ? connection->joinFailed() : setting::joinRoom() == Request::Served);
  return isOver ? say("Nobody answers from this room any more.") : say("One moment …");
}
