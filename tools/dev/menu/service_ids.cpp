/*
 * Lists the names that may have an id and looks one up in the service settings. The list is built
 * anew for each lookup, from fixed names and the gods' table.
 */
#include "tools/dev/menu/service_ids.h"

#include <algorithm>

#include "match/catalogue/gods.h"
#include "match/services/service_file.h"

namespace service_ids {

std::vector<std::string> names() {
  std::vector<std::string> all{"achievement_heroic", "achievement_ascension", "achievement_descension", "event_elo",
                               "leaderboard_multiplayerelo"};
  const auto add = [&all](const std::string& god) {
    for (const char* kind : {"_challenge", "_odyssey"}) all.push_back("achievement_" + god + kind);
  };
  // Gods without an achievement name are passed over. "pan" gives "achievement_pan_challenge" and
  // "achievement_pan_odyssey".
  for (int god = 0; god < kGods; ++god)
    if (const std::string& name = namesOf(God(god)).achievement; !name.empty()) add(name);
  add("circe");  // has her names there, though nobody can play her yet
  return all;
}

std::string of(const runtime::App& app, std::string_view name) {
  const std::vector<std::string> known = names();
  // Checked first, so other settings in that file cannot be read as ids.
  if (std::ranges::find(known, name) == known.end()) return "";
  return serviceSettings(app).text(std::string(name));
}

}  // namespace service_ids
