#include "app/online/connection.h"

#include "app/online/post_account.h"
#include "app/shell/back_key.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "net/online/custom_manager.h"
#include "presentation/popups.h"
#include "runtime/app.h"
#include "runtime/post_box.h"
#include "runtime/words.h"

using runtime::say;

bool isOnline(const runtime::App& app) { return app.post && app.post->connected(); }

std::string whyOffline(const runtime::App& app) {
  if (!app.post) return say("To play online, one of you runs the server. The README tells how.");
  const std::string trouble = app.post->trouble();
  if (trouble == runtime::kSignedInElsewhere) return say("You are signed in on another device.");
  const std::string server = serverAddress.get();
  if (trouble == runtime::kNotKnown)
    return say("The server {} doesn't know you. Start the game with the line that it has printed for you.", {server});
  return say("The server {} doesn't answer. Is it running, and are you both on the same network?", {server});
}

namespace {

bool isElsewhere(const runtime::App& app) { return app.post && app.post->trouble() == runtime::kSignedInElsewhere; }

// Null: one is open already, or there is no screen for it.
runtime::Object* open(runtime::App& app, const std::string& notice) {
  runtime::Object* screen = app.find("Canvas");
  if (!screen || app.find(notice + "(Clone)")) return nullptr;
  runtime::Object& made = app.createFrom(notice, screen);
  made.setLocalScale(screen->get<runtime::Canvas>()->unitsWide / runtime::App::kScreenWidth);
  return &made;
}

}  // namespace

bool askForConnection(runtime::App& app) {
  if (isOnline(app)) return true;
  if (isElsewhere(app))
    open(app, "PlayHereQuestion");
  else if (const runtime::Object* notice = open(app, "NoInternetPopupPrefab")) {
    notice->child("Dim")->setActive(true);
    notice->getInChildren<runtime::Text>()->text = whyOffline(app);
  }
  return false;
}

bool tellSignedOut(runtime::App& app) {
  const auto* connection = app.findComponent<CustomManager>();
  if (connection && (connection->inMatch() || setting::autoMatch() == setting::Request::Asked)) {
    // Nobody can be found any more, and what two devices have begun can't be taken up again. Its end can be looked at.
    const GameManager* gm = GameManager::current();
    if (!gm || !gm->Multiplayer || !gm->GameEnd) setting::stopServer = setting::Stop::StopIt;
    return false;
  }
  return open(app, "PlayHereQuestion") != nullptr;
}

void PlayHereQuestion::PlayHere() {
  if (!answer()) return;
  if (auto* account = app().findComponent<PostAccount>()) account->playHere();
  start(goAway());
}

bool showMessage(runtime::App& app, const std::string& words) {
  runtime::Object* screen = app.find("Canvas");
  if (!screen || GenericPopupMessage::shown()) return false;
  runtime::Object& popup = app.createFrom("PopupMessagePrefab", screen);
  popup.setLocalScale(screen->get<runtime::Canvas>()->unitsWide / runtime::App::kScreenWidth);
  popup.child("Button")->add<WayBack>();
  popup.get<GenericPopupMessage>()->Enable(words, false);
  return true;
}
