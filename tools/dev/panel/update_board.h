// UpdateBoard: shows on the island what is typed into the test board.
#pragma once

#include "runtime/object.h"
#include "tools/dev/panel/cells.h"

class TestPanel;

class UpdateBoard : public runtime::Component {
 public:
  explicit UpdateBoard(runtime::Given<TestPanel> panel) : panel_(panel) {}

  void StopSimulation();  // leaves the scene

  void begin() override;
  void frameStep() override;

 private:
  void build();
  float buildTower(Square, int code);  // its height
  runtime::Object& put(const std::string& thing, Square, float height);

  runtime::Ref<TestPanel> panel_;
  panel::Cells shown_;
  float gridSize_ = 1, boardSize_ = 0;
};
