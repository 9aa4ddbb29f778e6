// A match without the rooms that play it: its state follows an engine, so that every question can be asked of any
// position.
#pragma once

#include <string>

#include "engine/api/java_api_impl.h"
#include "match/model/match.h"
#include "runtime/app.h"

class PlainMatch : public Match {
 public:
  bool CoroutineRunning(bool = false) const override { return false; }
  bool stepUnderWay() const override { return false; }
  void Logger(std::string_view) override {}
  void LoggerEx(const std::exception&) override {}
  void ResetGame() override {}
  void tapped(runtime::Vec2) override {}
  void showTargets(PawnManager&) override {}
  void historyChanged(int) override {}
  void frameStep() override { computer().step(); }
};

class MatchInApp {
 public:
  explicit MatchInApp(God first = God::Mortal, God second = God::Mortal);
  void deal(God first, God second);  // a new game

  void play(const std::string& action);  // the match follows the engine
  void followEngine();
  // The opponent of whoever is to move, and so on.
  PawnManager& addWorker(int player, Square at);

  runtime::App app;
  PlainMatch* gm;
};
