/*
 * Turns a JSON request into a call on the engine, and the answer into text. execute parses the
 * request only for its command and hands the whole text on; a handler that needs fields parses it
 * again. The work is done by the base class on the one game this object holds, so requests build
 * on each other and init or restore has to come before play. Some answers are plain text instead
 * of JSON.
 */
#include "engine/api/json_api_impl.h"

#include <array>
#include <stdexcept>
#include <utility>

#include "engine/foundation/json.h"

namespace api::json {

namespace Keys = language::Keys;
namespace JSON = orvu::JSONUtilities;
using language::Command;

namespace {

constexpr std::string_view NO_RESPONSE = "";

orvu::Value parse(std::string_view request) { return orvu::JSONParser(request).nextValue(); }

// Requests name these in capitals. Without a name there is none; a misspelt strength would mean to think without end.
template <class Named, size_t N>
const Named* named(const std::string& name, const std::array<std::pair<std::string_view, const Named*>, N>& known) {
  // Letter case counts: "master" isn't found and throws. The null for an empty name means
  // different things to init: without a strength the request's own limits hold, but without a
  // search type it throws std::invalid_argument.
  for (const auto& [key, value] : known) {
    if (key == name) return value;
  }
  if (!name.empty()) throw std::out_of_range("The engine doesn't know \"" + name + "\"");
  return nullptr;
}

std::string write(const orvu::List& list) { return JSON::objectToString(list); }

}  // namespace

std::string JsonApiImpl::execute(std::string_view strJson) {
  switch (language::commandFromString(JSON::findString(parse(strJson), Keys::COMMAND, ""))) {
    case Command::INIT:
      return jsonInit(strJson);
    case Command::APPLY_MOVE:
      return jsonApplyMove(strJson);
    case Command::UNDO:
      return jsonUndo(strJson);
    case Command::REDO:
      return jsonRedo(strJson);
    case Command::GET_AVAILABLE_MOVES:
      return jsonGetAvailableMoves(strJson);
    case Command::GET_STATE:
      return jsonGetState(strJson);
    case Command::GET_POSITION_AFTER_MOVE:
      return jsonGetPositionAfterMove(strJson);
    case Command::GET_HISTORY:
      return jsonGetHistory(strJson);
    case Command::GET_BACKUP_DATA:
      return jsonGetBackupData(strJson);
    case Command::RESTORE:
      return jsonRestore(strJson);
    case Command::GET_POWER_LIST:
      return jsonGetPowerList(strJson);
    case Command::GET_POWER_DETAILS:
      return jsonGetPowerDetails(strJson);
    case Command::VALIDATE_POWER_COMBINATION:
      return jsonValidatePowerCombination(strJson);
    case Command::HELP:
      return write(orvu::listOf(language::getCommands()));
    case Command::GET_VERSION:
      return jsonGetVersion(strJson);
  }
  return std::string(NO_RESPONSE);
}

std::string JsonApiImpl::jsonInit(std::string_view request) {
  static const std::array<std::pair<std::string_view, const SearchType*>, 2> types{
      {{"MOBILE", SearchType::MOBILE}, {"DESKTOP", SearchType::DESKTOP}}};
  static const std::array<std::pair<std::string_view, const SearchStrength*>, 5> strengths{
      {{"BEGINNER", SearchStrength::BEGINNER},
       {"COMPETENT", SearchStrength::COMPETENT},
       {"EXPERT", SearchStrength::EXPERT},
       {"MASTER", SearchStrength::MASTER},
       {"NOVICE", SearchStrength::NOVICE}}};
  const orvu::Value json = parse(request);
  auto names = JSON::findTexts(json, Keys::POWER_SELECTIONS).value_or(std::vector<std::string>());
  // Brings the list to the two names that init takes. A single "APOLLO" gets an empty second name,
  // which init turns into MAN; without names both are empty and the game has no gods; a third name
  // is dropped.
  names.resize(2);
  // The speed of -1 counts as unknown, so a strength's time isn't scaled. Duration and depth
  // matter only without a strength; left out, they are -1, no limit.
  return init(named(JSON::findString(json, Keys::SEARCH_TYPE, ""), types),
              named(JSON::findString(json, Keys::SEARCH_STRENGTH, ""), strengths), -1,
              JSON::findDouble(json, Keys::SEARCH_DURATION, -1), JSON::findInt(json, Keys::SEARCH_DEPTH, -1), 0,
              names[0], names[1])
      .toJsonString();
}

std::string JsonApiImpl::jsonApplyMove(std::string_view request) {
  return applyMove(JSON::findString(parse(request), Keys::MOVE_DESCRIPTION, "")).toJsonString();
}

std::string JsonApiImpl::jsonUndo(std::string_view) { return undo().toJsonString(); }
std::string JsonApiImpl::jsonRedo(std::string_view) { return redo().toJsonString(); }
std::string JsonApiImpl::jsonGetState(std::string_view) { return getState().toJsonString(); }

std::string JsonApiImpl::jsonGetPositionAfterMove(std::string_view request) {
  return getPositionAfterMove(JSON::findString(parse(request), Keys::MOVE_DESCRIPTION, "")).toJsonString();
}

std::string JsonApiImpl::jsonGetAvailableMoves(std::string_view) {
  const orvu::List list = orvu::list();
  // getAvailableMoves swallows its errors, so before init this writes an empty list instead of
  // throwing.
  for (const MoveDescriptor& move : getAvailableMoves()) {
    list->push_back(orvu::map({{"move", move.move}, {"moveType", move.moveType}}));
  }
  return write(list);
}

std::string JsonApiImpl::jsonGetHistory(std::string_view) { return write(orvu::listOf(history)); }

std::string JsonApiImpl::jsonApplyHistory(std::string_view request) {
  // A request without a history counts as an empty one: the game goes back to its start and the
  // redo buffer is cleared.
  return applyHistory(JSON::findTexts(parse(request), Keys::MOVE_HISTORY).value_or(std::vector<std::string>()))
      .toJsonString();
}

std::string JsonApiImpl::jsonGetBackupData(std::string_view) { return getBackupData(); }
std::string JsonApiImpl::jsonRestore(std::string_view request) { return restore(request).toJsonString(); }

std::string JsonApiImpl::jsonGetPowerList(std::string_view request) {
  for (const std::string& token :
       JSON::findTexts(parse(request), Keys::UNLOCK_TOKENS).value_or(std::vector<std::string>())) {
    // This request also changes the engine: its tokens are added to those already stored and stay
    // after the answer.
    unlock(token);
  }
  return write(orvu::listOf(getPowerList()));
}

std::string JsonApiImpl::jsonGetPowerDetails(std::string_view request) {
  const std::string name = JSON::findString(parse(request), Keys::POWER, "");
  if (name.empty()) return std::string(NO_RESPONSE);
  const auto details = getPowerDetails(name);
  // There are two kinds of nothing: a request without a name gets NO_RESPONSE, while a name that
  // the engine doesn't know gets a JSON null.
  if (!details) return JSON::objectToString(nullptr);
  return JSON::objectToString(orvu::map({{"name", details->name}, {"startPieces", details->startPieces}}));
}

std::string JsonApiImpl::jsonValidatePowerCombination(std::string_view request) {
  const auto names = JSON::findTexts(parse(request), Keys::POWER_SELECTIONS);
  // The reply is the message itself, not JSON. An empty list of names is treated like a missing
  // one and isn't passed on to the check.
  return names && !names->empty() ? validatePowerCombination(*names) : std::string(NO_RESPONSE);
}

std::string JsonApiImpl::jsonGetVersion(std::string_view) { return getVersion(); }

std::string JsonApiImpl::jsonSearchMoves(std::string_view) {
  const orvu::List list = orvu::list();
  for (const MoveDetails& move : searchMoves()) list->push_back(move.toJson());
  return write(list);
}

// Gives the bare text of the move, not JSON, and no value when the search failed, so a caller has
// to test the result before using it.
std::optional<std::string> JsonApiImpl::jsonGetBestMove(std::string_view) { return getBestMove(); }

}  // namespace api::json
