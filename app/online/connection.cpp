#include "app/online/connection.h"

#include "presentation/popups.h"
#include "runtime/app.h"
#include "runtime/post_box.h"
#include "runtime/words.h"

using runtime::localized;

bool isOnline(const runtime::App& app) { return app.post && app.post->connected(); }

std::string whyOffline(const runtime::App& app) {
  if (!app.post)
    return localized("Online play needs a server. Ask a friend for the line that starts your game, or see the README.",
                     "Per giocare online serve un server. Chiedi a un amico la riga che avvia il gioco, o leggi il "
                     "README.");
  const std::string trouble = app.post->trouble();
  if (trouble == runtime::kSignedInElsewhere)
    return localized(std::string(trouble), "Hai effettuato l’accesso su un altro dispositivo.");
  return localized("The server " + serverAddress.get() + " doesn't answer, or doesn't know you.",
                   "Il server " + serverAddress.get() + " non risponde, o non ti conosce.");
}

bool askForConnection(runtime::App& app) {
  if (isOnline(app)) return true;
  runtime::Object* screen = app.find("Canvas");
  if (!screen || app.find("NoInternetPopupPrefab(Clone)")) return false;
  runtime::Object& notice = app.createFrom("NoInternetPopupPrefab", screen);
  notice.setLocalScale(screen->get<runtime::Canvas>()->unitsWide / runtime::App::kScreenWidth);
  std::string why = whyOffline(app);
  if (app.post && app.post->trouble() == runtime::kSignedInElsewhere)
    why += localized(" To play here, start the game again.", " Per giocare qui, riavvia il gioco.");
  notice.getInChildren<runtime::Text>()->text = why;
  return false;
}

bool showMessage(runtime::App& app, const std::string& words) {
  runtime::Object* screen = app.find("Canvas");
  if (!screen || GenericPopupMessage::shown()) return false;
  runtime::Object& popup = app.createFrom("PopupMessagePrefab", screen);
  popup.setLocalScale(screen->get<runtime::Canvas>()->unitsWide / runtime::App::kScreenWidth);
  popup.get<GenericPopupMessage>()->Enable(words, true);
  return true;
}
