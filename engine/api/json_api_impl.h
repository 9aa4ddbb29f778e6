// The engine's door for callers that speak text only: a JSON request goes in, a text comes out.
//
//   api::json::JsonApiImpl engine;
//   try {
//     engine.execute(R"({"command": "init", "searchType": "MOBILE", "searchStrength": "NOVICE"})");
//   } catch (const orvu::NotSupportedException&) {  // the game has begun all the same
//   }
//   std::string moves = engine.execute(R"({"command": "getAvailableMoves"})");
//
// The state of a game has no text form. So everything that would answer with one (init, applyMove, undo, redo,
// getState, getPositionAfterMove, applyHistory, restore) does its work and then throws NotSupportedException.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/api/java_api_impl.h"
#include "engine/foundation/errors.h"  // what it throws

namespace api::json {

class JsonApiImpl : public JavaApiImpl {
 public:
  // Carries out the request by its "command". Throws std::out_of_range for one that it doesn't know.
  std::string execute(std::string_view strJson);

  // Each takes the whole request and reads what it needs.
  std::string jsonInit(std::string_view request);
  std::string jsonApplyMove(std::string_view request);
  std::string jsonUndo(std::string_view request);
  std::string jsonRedo(std::string_view request);
  std::string jsonGetState(std::string_view request);
  std::string jsonGetPositionAfterMove(std::string_view request);
  std::string jsonGetAvailableMoves(std::string_view request);  // a list of {"move", "moveType"}
  std::string jsonGetHistory(std::string_view request);
  std::string jsonApplyHistory(std::string_view request);
  std::string jsonGetBackupData(std::string_view request);
  std::string jsonRestore(std::string_view request);  // the request is the saved engine
  std::string jsonGetPowerList(std::string_view request);
  std::string jsonGetPowerDetails(std::string_view request);  // {"name", "startPieces"}
  std::string jsonValidatePowerCombination(std::string_view request);
  std::string jsonGetVersion(std::string_view request);
  std::string jsonSearchMoves(std::string_view request);
  std::optional<std::string> jsonGetBestMove(std::string_view request);
};

}  // namespace api::json
