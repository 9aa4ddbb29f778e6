#include "match/catalogue/texts.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "match/catalogue/gods_list.h"
#include "runtime/app.h"
#include "runtime/sound.h"
#include "runtime/store.h"
#include "runtime/words.h"

namespace {

using Entry = CharacterSelectData;
using Text = std::string Entry::*;

struct Tool {
  std::string_view name;
  Text writes, from;
};
constexpr std::array<Tool, 10> kTools{{
    {"SetGodDescription", &Entry::description, &Entry::descriptionENG},
    {"SetGodDescriptionENG", &Entry::descriptionENG, &Entry::descriptionENG},
    {"SetGoddescriptionITA", &Entry::descriptionITA, &Entry::descriptionITA},
    {"SetSilverAchievement", &Entry::SilverAchievement, &Entry::SilverAchievementENG},
    {"SetSilverAchievementENG", &Entry::SilverAchievementENG, &Entry::SilverAchievementENG},
    {"SetSilverAchievementITA", &Entry::SilverAchievementITA, &Entry::SilverAchievementITA},
    {"SetGodPackENG", &Entry::PackENG, &Entry::PackENG},
    {"SetGodPackITA", &Entry::PackITA, &Entry::PackITA},
    {"SetGodNameITA", &Entry::nameITA, &Entry::nameITA},
    {"SetGodNameENG", &Entry::nameENG, &Entry::name},
}};

}  // namespace

void ChangeLanguage(const std::string& language) {
  runtime::App& app = runtime::App::current();
  if (app.store().text("FMODLoad") == "True")  // the sounds are loaded
    app.sound().play("event:/SFX/Generic/Select Icon", setting::soundVolume());
  setting::language = language;
  app.setLanguage(language);
}

std::string levelName(setting::Controller who) {
  using runtime::Words;
  constexpr std::array kNames{Words("HUMAN"),      Words("NOVICE AI"), Words("MODEST AI"),
                              Words("SKILLED AI"), Words("EXPERT AI"), Words("GODLIKE AI")};
  return runtime::say(kNames[std::size_t(who)]);
}

void UpdateGoddescriptionLanguage(CharacterSelectRecord& record, std::string_view language) {
  const bool italian = language == "Italian";
  if (!italian && language != "English") return;
  for (Entry& god : record.data) {
    god.description = italian ? god.descriptionITA : god.descriptionENG;
    god.SilverAchievement = italian ? god.SilverAchievementITA : god.SilverAchievementENG;
  }
}

void RunGodTextTool(std::string_view name, CharacterSelectRecord& record) {
  runtime::App& app = runtime::App::current();
  const std::string title(name);
  app.log(title);
  if (name == "PrintGodDescription" || name == "PrintGodPack") {
    for (const Entry& god : record.data)
      app.log("[" + god.name + "] " + (name == "PrintGodPack" ? god.Pack : god.description));
    return;
  }
  const auto tool = std::ranges::find(kTools, name, &Tool::name);
  if (tool == kTools.end()) throw std::invalid_argument("there is no tool " + title);
  const CharacterSelectRecord shipped = ReadGodList(app);
  for (Entry& god : record.data) {
    std::string shown = god.name;
    if (const auto at = shown.find('&'); at != std::string::npos) shown.replace(at, 1, " and ");
    app.log(title + "   " + shown);
    const auto known = std::ranges::find(shipped.data, god.name, &Entry::name);
    if (tool->from == &Entry::name) {
      god.nameENG = god.name;
    } else if (known != shipped.data.end()) {
      god.*tool->writes = (*known).*tool->from;
    } else if (name.starts_with("SetSilver")) {
      (god.*tool->writes).clear();  // a god without a goal
    }
  }
}
