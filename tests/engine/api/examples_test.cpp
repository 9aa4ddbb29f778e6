// The examples at the top of the engine's headers: others copy just these lines. So they stand here, too, are compiled
// and run, and a test sees that both are the same.
#include <gtest/gtest.h>

#include <fstream>
#include <iterator>
#include <string>

#include "engine/api/json_api_impl.h"

namespace {

TEST(Examples, OfTheEngine) {
  api::JavaApiImpl engine;
  engine.init(api::SearchType::MOBILE, api::SearchStrength::MASTER, -1, -1, "APOLLO", "PAN");
  engine.applyMove("c3");
  std::optional<std::string> answer = engine.getBestMove();
  EXPECT_TRUE(answer && !answer->empty());
}

TEST(Examples, OfRequestsAsText) {
  api::json::JsonApiImpl engine;
  try {
    engine.execute(R"({"command": "init", "searchType": "MOBILE", "searchStrength": "NOVICE"})");
  } catch (const orvu::NotSupportedException&) {  // the game has begun all the same
  }
  std::string moves = engine.execute(R"({"command": "getAvailableMoves"})");
  EXPECT_NE(moves.find("c3"), std::string::npos);
}

TEST(Examples, StandInTheHeaders) {
  std::ifstream self(PROJECT_FOLDER "/tests/engine/api/examples_test.cpp");
  const std::string compiled{std::istreambuf_iterator<char>(self), {}};
  for (const char* name : {"java_api_impl.h", "json_api_impl.h"}) {
    std::ifstream header(PROJECT_FOLDER "/engine/api/" + std::string(name));
    std::string example;
    for (std::string line; std::getline(header, line) && line.starts_with("//");)
      if (line.starts_with("//   ")) example += line.substr(3) + "\n";
    EXPECT_FALSE(example.empty()) << name;
    EXPECT_NE(compiled.find(example), std::string::npos) << example;
  }
}

}  // namespace
