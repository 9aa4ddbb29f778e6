// The game's program: a window, or a picture without one.
#include <SDL2/SDL_messagebox.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <optional>
#include <string>

#include "app/godselect/versus_panels.h"
#include "app/online/account_folder.h"
#include "app/online/connection.h"
#include "app/title/lasting_objects.h"
#include "engine/rules/kelvarion_game.h"
#include "match/catalogue/cards.h"
#include "match/catalogue/developer.h"
#include "match/catalogue/first_run.h"
#include "match/catalogue/gods.h"
#include "match/catalogue/gods_list.h"
#include "match/catalogue/settings.h"
#include "match/services/screens.h"
#include "runtime/app.h"
#include "runtime/assets.h"
#include "runtime/files.h"
#include "runtime/input.h"
#include "runtime/mqtt_post.h"
#include "runtime/renderer.h"
#include "runtime/settings_file.h"
#include "runtime/store.h"
#include "runtime/window.h"
#include "runtime/words.h"
#include "scenes/all_screens.h"
#include "scenes/clay_body.h"

namespace {

constexpr const char* kTitle = "Kelvarion";
constexpr const char* kUsage =
    "Usage: play [OPTIONS]\n"
    "Opens the title. With a seat, or guided, a match begins at once.\n"
    "  --seat1 WHO, --seat2 WHO   who plays: \"human\" or \"CPU1\" to \"CPU5\", and a god: human:Apollo, CPU4:\"Castor "
    "& Pollux\"\n"
    "  --guided                   the first game, with a helping hand\n"
    "  --italian, --english       the language, this time\n"
    "  --notifications on|off     desktop notices of the god of the week and of full glory, while the game runs\n"
    "  --online WHO               ann:KEY@SERVER, as ./serve has printed it; it is kept for next time\n"
    "  --full-screen\n"
    "  --developer                with the developers' tools\n"
    "  --data FOLDER              keeps settings and progress there instead of the usual place\n"
    "  --screen NAME              begins there: ModeSelect, CharacterSelect, Credits …\n"
    "  --picture FILE [WIDTHxHEIGHT]   writes a picture of the screen, without a window, and ends\n";

struct Options {
  bool wrong = false, help = false, fullScreen = false, guided = false, developer = false;
  std::string picture, dataFolder, language, notifications, online, screen, seats[2];
  bool match() const { return guided || !seats[0].empty() || !seats[1].empty(); }
  int width = 1280, height = 720;
};

bool readSize(const char* word, Options& o) {
  char rest = 0;
  return std::sscanf(word, "%5dx%5d%c", &o.width, &o.height, &rest) == 2 && o.width >= 16 && o.height >= 16 &&
         o.width <= 16384 && o.height <= 16384;
}

Options read(int count, char** words) {
  Options o;
  for (int i = 1; i < count && !o.wrong; ++i) {
    const std::string word = words[i];
    const bool more = i + 1 < count;
    if (word == "--help") {
      o.help = true;
    } else if (word == "--full-screen") {
      o.fullScreen = true;
    } else if (word == "--developer") {
      o.developer = true;
    } else if (word == "--guided") {
      o.guided = true;
    } else if (word == "--notifications" && more) {
      o.notifications = words[++i];
      o.wrong = o.notifications != "on" && o.notifications != "off";
    } else if (word == "--italian" || word == "--english") {
      o.language = word == "--italian" ? "Italian" : "English";
    } else if ((word == "--seat1" || word == "--seat2") && more) {
      o.seats[word.back() - '1'] = words[++i];
    } else if (word == "--online" && more) {
      o.online = words[++i];
      o.wrong = !runtime::PostAddress::read(o.online);
    } else if (word == "--data" && more) {
      o.dataFolder = words[++i];
    } else if (word == "--screen" && more) {
      o.screen = words[++i];
    } else if (word == "--picture" && more) {
      o.picture = words[++i];
      if (i + 1 < count && words[i + 1][0] != '-') o.wrong = !readSize(words[++i], o);
    } else {
      o.wrong = true;
    }
  }
  return o;
}

// Where the system keeps what programs store for their user.
std::string usualFolder() {
  const auto given = [](const char* name) { return std::filesystem::path(std::getenv(name) ? std::getenv(name) : ""); };
  const std::filesystem::path data = given("XDG_DATA_HOME"), home = given("HOME");
  if (data.empty() && home.empty()) return "";
  return ((data.empty() ? home / ".local/share" : data) / "Kelvarion").string();
}

std::string languageOf(const Options& o) {
  if (!o.language.empty()) return o.language;
  if (setting::language.isStored()) return setting::language();
  const char* language = std::getenv("LANG");
  return language && std::string(language).starts_with("it") ? "Italian" : "English";
}

// "CPU4:Apollo" into the settings that a match reads. False: there is no such player.
bool takeSeat(int player, std::string who) {
  std::string god = "MORTAL";
  if (const std::size_t colon = who.find(':'); colon != std::string::npos) {
    god = runtime::upper(who.substr(colon + 1));
    who.resize(colon);
  }
  const bool human = who == "human";
  const bool computer = who.size() == 4 && who.starts_with("CPU") && who[3] >= '1' && who[3] <= '5';
  const auto found = findGod(&GodNames::handOff, god);
  if ((!human && !computer) || !found || (*found != God::Random && !entryOf(*found).isavailable)) return false;
  const setting::Seat seat = setting::seat(player);
  seat.cpu = human ? setting::Controller::Human : setting::Controller(who[3] - '0');
  seat.godName = god;
  seat.godChoice = god == "RANDOM" ? setting::GodChoice::Random : setting::GodChoice::Select;
  return true;
}

// What the screens before a match would hand over. Without a word from the player he plays against the third level; in
// the guided game against the first one.
bool prepareMatch(const Options& o) {
  const runtime::Store::ForNow thisTime(runtime::App::current().store());
  setMode(Mode::OneDevice);
  setting::pickMode = setting::PickMode::Local;
  setting::tutorialMode = o.guided;
  const std::string usual[] = {"human", o.guided ? "CPU1" : "CPU3"};
  for (int player : {0, 1})
    if (const std::string& who = o.seats[player]; !takeSeat(player, o.guided || who.empty() ? usual[player] : who)) {
      std::fprintf(stderr, "There is no player \"%s\".\n%s", who.c_str(), kUsage);
      return false;
    }
  if (!Cards::CheckGodCompatible(setting::seat(0).godName(), setting::seat(1).godName())) {
    std::fprintf(stderr, "\"%s\" and \"%s\" can't meet.\n", o.seats[0].c_str(), o.seats[1].c_str());
    return false;
  }
  handOver(Screen::MenuMultiplayer);
  return true;
}

// Where the player's account is; none: he has no account. The file has his key: nobody else may read it.
std::optional<runtime::PostAddress> findAccount(const std::string& folder, const std::string& given) {
  const std::filesystem::path file = folder + "/online.cfg";
  if (!given.empty())
    if (const std::error_code problem = runtime::replaceFile(file, "account = " + given + "\n"))
      std::fprintf(stderr, "Can't keep the account: %s\n", problem.message().c_str());
  return runtime::PostAddress::read(given.empty() ? runtime::SettingsFile(file).text("account") : given);
}

int play(const Options& options, std::optional<runtime::App>& made) {
  const bool window = options.picture.empty();
  runtime::AppOptions settings;
  settings.assetsFolder = runtime::findAssets().string();
  std::optional<runtime::PostAddress> account;
  if (window) {
    const std::string folder = options.dataFolder.empty() ? usualFolder() : options.dataFolder;
    account = findAccount(folder, options.online);
    const auto own = folderOf(folder, account ? account->account : "");
    if (!own) account.reset();
    settings.dataFolder = own.value_or(folder);
    settings.withSound = true;
  }
  settings.aspect = float(options.width) / float(options.height);
  runtime::App& app = made.emplace(settings);
  withDeveloperTools = options.developer;
  KelvarionGame::SetLog(options.developer);
  app.setLanguage(languageOf(options));
  WriteStartDefaults();
  WriteMatchDefaults();
  ForgetRequests();
  if (!options.notifications.empty()) setting::notifications = options.notifications == "on";
  if (options.match() && !prepareMatch(options)) return 2;
  scenes::addAllScreens(app);
  CreateLastingObjects(app);
  const std::string_view usual = nameOf(options.match() ? Screen::MenuMultiplayer : Screen::MainMenu);
  const std::string screen = options.screen.empty() ? std::string(usual) : options.screen;
  if (!app.hasScene(screen)) {
    std::fprintf(stderr, "There is no screen \"%s\".\n", screen.c_str());
    return 2;
  }
  app.loadScene(screen);
  if (account && !app.options().dataFolder.empty()) {  // a second game on one folder plays without
    app.post = runtime::connectPost(app, *account);
    serverAddress = account->host;
  }
  if (window)
    return runtime::runWindow(app, {kTitle, options.width, options.height, options.fullScreen, "Podium Poseidon"});

  app.onDraw = [](runtime::App&) {};  // somebody will look at it
  constexpr int kCurtainUp = 300;     // frames until the board is open
  for (int i = 0; i < kCurtainUp || scenes::isBeingMade(app); ++i) {
    if (i == 2) app.input().key("Return", true);                                      // the title needs no flight
    if (auto* gods = app.findComponent<CharacterSelectVersusPanels>()) gods->goOn();  // nobody reads them
    app.frame(1.0 / 60);
  }
  return runtime::savePicture(app, options.picture, options.width, options.height) ? 0 : 1;
}

// Something went wrong that nobody expected. What was won is kept, and the player isn't left in front of nothing.
int giveUp(runtime::App* app, const std::exception& fault, bool window) {
  std::fprintf(stderr, "The game ends: %s\n", fault.what());
  if (app) app->store().save();
  if (app && window)
    SDL_ShowSimpleMessageBox(
        SDL_MESSAGEBOX_ERROR, "Kelvarion",
        runtime::say("Something went wrong, and the game has to end. You can start it again.").c_str(), nullptr);
  return 1;
}

}  // namespace

int main(int count, char** words) {
  const Options options = read(count, words);
  if (options.wrong || options.help) {
    std::fputs(kUsage, options.wrong ? stderr : stdout);
    return options.wrong ? 2 : 0;
  }
  const bool window = options.picture.empty();
  SDL_setenv("SDL_VIDEO_X11_WMCLASS", kTitle, 0);  // task bars sort windows by it
  if (window && !runtime::findDisplay()) return 1;
  std::optional<runtime::App> app;
  try {
    return play(options, app);
  } catch (const std::exception& fault) {
    return giveUp(app ? &*app : nullptr, fault, window);
  }
}
