#include "scenes/waiting_room.h"

#include <algorithm>

#include "app/online/connection_notice.h"
#include "app/online/waiting_room.h"
#include "app/shell/back_key.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/settings.h"
#include "match/game_manager.h"
#include "net/online/match_making.h"
#include "runtime/model.h"
#include "scenes/loading.h"
#include "scenes/menu_parts.h"
#include "scenes/parts.h"
#include "scenes/skies.h"

namespace scenes {

using namespace runtime;

namespace {

// The canvas has finer units; what is made for the usual ones stands on it twice as large.
constexpr float kUnitsWide = 3840, kUsual = 2;

void addCodeCopied(Object& o) {
  asWidget(o, {kCentre, {0, -300}, {1000, 100}});
  o.setLocalScale(kUsual);
  picture(o, "Panel", {kCentre, {0, 0}, {1000, 100}}, "panel.gold").takesTaps = false;
  text(o, "Text", {kCentre, {0, 0}, {940, 70}}, Words("The code is on your clipboard. Send it to your friend."), 34);
  leaveSoon(o);
}

// Where it covers nothing that one needs: between caption and buttons here, at the lower edge where gods are picked. In
// a match over the line that tells the time, which stands still meanwhile: below it lies the board.
Place placeOfNotice(const std::string& scene) {
  if (scene == "MultiplayerWaitingRoom") return {kCentre, {0, -249}, {1040, 60}};
  if (scene == "MultiplayerLobby") return {kBottom, {0, 32}, {600, 56}};
  if (scene == "MainMenu") return {kTop, {0, -33}, {760, 48}};          // above the game's name
  if (scene == "CharacterSelect") return {kTop, {0, -62}, {610, 100}};  // between the cards
  if (GameManager::current()) return {kTop, {0, -50}, {760, 64}};
  return {kTop, {0, -130}, {760, 56}};
}

// While two play it lies above everything; on a menu cards and films cover it. Taps go through it.
void addConnectionNotice(Object& o) {
  const std::string& scene = o.app().sceneName();
  const bool isPlaying = GameManager::current() || scene == "MultiplayerWaitingRoom" || scene == "MultiplayerLobby";
  auto& screen = o.add<Canvas>();
  screen.order = isPlaying ? 400 : 1;
  screen.place();
  const Place place = placeOfNotice(scene);
  Picture& line = picture(o, "Line", place, "ribbon");
  Text& words = text(line.object(), "Words", {kCentre, {0, 0}, place.size - Vec2{60, 14}}, "", 32, color::kMarble,
                     Font::kTextBold);
  words.automaticSize = true;
  words.smallest = 20, words.largest = 32;
  line.takesTaps = false;
}

void build(App& app) {
  app.create("Main Camera").add<Camera>();
  createNetworkManager(app);
  Object& connection = *app.find("NetworkManager");
  if (!connection.get<ConnectionNotice>()) connection.add<ConnectionNotice>();
  Object& screen = canvas(app, "Canvas", 0, kUnitsWide);
  sky(screen, Hour::kNight);
  cloudLayer(screen, "Clouds", {kCentre, {0, -1150}, {4400, 1500}}, [](Object& stage) {
    addCloudRow(stage, {0, 1, 0}, 46, 2.2f, 0, 11);
    addCloudRow(stage, {0, -4, -4}, 46, 3, 0, 7);
  });
  Object& all = widget(screen, "All", {kCentre, {0, 0}, {kUnitsWide / kUsual, 1080}}).object();
  all.setLocalScale(kUsual);
  Object& hourglass = turningHourglass(all, {0, 256});
  hourglass.setLocalScale(0.16f);

  Text& caption = text(all, "Caption", {kCentre, {0, 40}, {1400, 190}}, "", 62, color::kMarble, Font::kTitle);
  caption.shadow = color::kNight;
  // The dots move, the words don't.
  caption.object().add<WaitingRoomText>(caption);

  Picture& notice = picture(all, "NoConnection", {kCentre, {0, -150}, {1200, 130}}, "panel.gold");
  text(notice.object(), "Text", {kCentre, {0, 0}, {1140, 110}},
       Words("Nobody here yet. Check your connection, or just wait a little longer."), 36);
  const float foot = std::max(-378.f, 70 - app.screenHeight() / 2);  // on a very wide screen they stand higher
  Button& cancel = button(all, "Cancel", {kCentre, {0, foot}, {360, 100}}, Words("CANCEL"));
  cancel.object().add<WayBack>();
  Button& goOn = button(all, "Continue", {kCentre, {200, foot}, {360, 100}}, Words("TO THE MENUS"), "button.main");
  auto& room = app.create("Controller")
                   .add<MultiplayerWaitingRoom>(
                       MultiplayerWaitingRoom::Parts{.m_btnCancel = cancel,
                                                     .m_btnContinueSearch = goOn,
                                                     .m_noConnectionMessage = notice.object().add<CanvasGroup>(),
                                                     .hourglass = hourglass});
  for (const int player : {0, 1})
    if (withDeveloperTools)
      button(all, "LobbyAs" + std::to_string(player + 1), {kTopRight, {-150, -60 - 100 * float(player)}, {260, 90}},
             "LOBBY AS " + std::to_string(player + 1))
          .pressed.add(&room, [&room, player] { room.EnterLobby(player); });
  if (setting::privateRoom() && setting::privateRoomRole() == setting::Role::Server)
    app.createFrom("CodeCopied", &screen);
}

}  // namespace

void addWaitingRoom(App& app) {
  addSkies();
  app.addTemplate("CodeCopied", addCodeCopied);
  app.addTemplate("ConnectionNotice", addConnectionNotice);
  app.addScene("MultiplayerWaitingRoom", build);
}

}  // namespace scenes
