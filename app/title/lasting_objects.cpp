#include "app/title/lasting_objects.h"

#include "app/online/post_account.h"
#include "app/shell/back_key.h"
#include "app/shell/button_sounds.h"
#include "app/shell/confirm_popups.h"
#include "app/shell/glory_timer.h"
#include "app/shell/internet_date.h"
#include "app/shell/loading_screen.h"
#include "app/shell/sound_start.h"
#include "app/shell/trophy_notice.h"
#include "app/title/menu_script.h"
#include "app/title/saving_notice.h"
#include "match/game_manager.h"
#include "match/services/online.h"
#include "runtime/app.h"
#include "runtime/notices.h"
#include "runtime/sound.h"

namespace {

runtime::Object& lasting(runtime::App& app, const char* name) {
  runtime::Object& made = app.create(name);
  made.makePersistent();
  return made;
}

// A running match would be lost.
bool mayClose(runtime::App& app) {
  const auto* gm = app.findComponent<GameManager>();
  const bool hasBegun = gm && (gm->NumPawns > 0 || gm->online().losesByLeaving());
  if (!hasBegun || gm->GameEnd) return true;
  if (app.findComponent<QuitConfirmMessagePopup>()) return false;
  app.createFrom("QuitConfirmMessagePrefab", app.find("Canvas")).get<QuitConfirmMessagePopup>()->closesGame = true;
  if (!gm->Multiplayer) app.clock.scale = 0;  // the match waits for the answer, another player wouldn't
  return false;
}

}  // namespace

void CreateMusicPlayers(runtime::App& app) {
  for (const auto& [name, event] : {std::pair{"Music", "event:/Music/Menu"},
                                    {"MusicOdyssey", "event:/Music/Odyssey"},
                                    {"MusicOnline", "event:/Music/Online"},
                                    {"MusicHelperMenu", "event:/Music/HelperMenu"}})
    if (!app.find(name)) lasting(app, name).add<runtime::Emitter>().event = event;
}

void CreateLastingObjects(runtime::App& app) {
  CreateMusicPlayers(app);
  lasting(app, "Account").add<PostAccount>();
  lasting(app, "SoundStart").add<SoundStart>();
  lasting(app, "ButtonSounds").add<ButtonSounds>();
  lasting(app, "BackKey").add<BackKey>().otherwise = [&app] {
    if (auto* title = app.findComponent<MenuScript>()) title->AskToLeave();
  };
  app.mayClose = [&app] { return mayClose(app); };
  lasting(app, "LoadingScreen").add<LoadingScreen>();
  lasting(app, "SavingNotice").add<SavingNotice>();
  lasting(app, "TrophyNotice").add<TrophyNotice>();
  lasting(app, "Notices").add<runtime::Notices>();
  lasting(app, "InternetDate").add<InternetDate>();
  lasting(app, "GloryTimer").add<ExManager>();
}
