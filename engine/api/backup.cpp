// A whole engine as text: how it searches, who plays with which power, and
// every move so far.
#include <utility>

#include "engine/api/java_api_impl.h"
#include "engine/foundation/json.h"

namespace api {

namespace Keys = language::Keys;
namespace JSON = orvu::JSONUtilities;

std::string JavaApiImpl::getBackupData() const {
  if (!searchType) throw std::logic_error("The engine has no game yet: init or restore comes first");
  const orvu::Map json = orvu::map();
  json->set(Keys::SEARCH_TYPE, searchType->key);
  if (searchStrength) json->set(Keys::SEARCH_STRENGTH, searchStrength->key);
  json->set(Keys::SEARCH_DURATION, secs);
  json->set(Keys::ITERS_PER_SEC, ips);
  json->set(Keys::SEARCH_DEPTH, depth);
  json->set(Keys::MOVE_DROP_PERCENTAGE, drop);
  json->set(Keys::POWER_SELECTIONS, orvu::listOf(powers));
  json->set(Keys::MOVE_HISTORY, orvu::listOf(history));
  json->set(Keys::API_VERSION, VERSION);
  json->set(Keys::UNLOCK_TOKENS, orvu::listOf(unlockTokens));
  return JSON::objectToString(json);
}

StateForApi JavaApiImpl::restore(std::string_view jsonString) {
  // All that can be wrong with the text itself shows before anything changes.
  const orvu::Value json = orvu::JSONParser(jsonString).nextValue();
  const SearchType* type = SearchType::fromJsonKey(JSON::findString(json, Keys::SEARCH_TYPE, ""));
  const std::string key = JSON::findString(json, Keys::SEARCH_STRENGTH, "");
  const SearchStrength* strength = key.empty() ? nullptr : SearchStrength::fromJsonKey(key);
  const auto names = JSON::findTexts(json, Keys::POWER_SELECTIONS);
  const auto moves = JSON::findTexts(json, Keys::MOVE_HISTORY);
  auto tokens = JSON::findTexts(json, Keys::UNLOCK_TOKENS).value_or(std::vector<std::string>());
  if (!names || !moves) throw std::invalid_argument("A saved engine needs its powers and its moves");
  auto name = [&](size_t player) { return player < names->size() ? std::string_view((*names)[player]) : ""; };

  init(type, strength, JSON::findDouble(json, Keys::ITERS_PER_SEC, -1),
       JSON::findDouble(json, Keys::SEARCH_DURATION, -1), JSON::findInt(json, Keys::SEARCH_DEPTH, -1), 0, name(0),
       name(1));
  unlockTokens = std::move(tokens);
  for (const std::string& move : *moves) applyMove(move);
  return getState();
}

}  // namespace api
