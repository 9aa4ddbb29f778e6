// The board's scenery without a match: workers and pieces on which animations are tried.
#pragma once

#include <string>

#include "presentation/speed.h"
#include "runtime/app.h"
#include "runtime/model.h"
#include "scenes/board_look.h"
#include "scenes/match_scene.h"

struct Stage {
  using Object = runtime::Object;
  using Vec3 = runtime::Vec3;

  runtime::App app{{.assetsFolder = PROJECT_FOLDER "/assets", .randomSeed = 7}};
  Object* board = nullptr;
  Object* host = nullptr;  // runs the animations

  Stage() {
    scenes::addMatchScene(app);
    board = &app.create("Board", &app.create("World"));
    host = &app.create("Host");
    scenes::addGround(*board);
    scenes::addView(app);
    app.create("ControlPanel", &app.create("Canvas"));
    frames(1);
  }

  // As workers and pieces are made: a body below the thing that moves.
  Object& thing(Vec3 place) {
    Object& made = app.create("Thing", board);
    app.create("Body", &made).add<runtime::MeshRenderer>().mesh = runtime::Mesh::box({1, 1, 1});
    made.setLocalPosition(place);
    return made;
  }

  static constexpr double kFrame = 1.0 / 400;
  void frames(int count) {
    for (int i = 0; i < count; ++i) app.frame(kFrame);
  }
  void run(double seconds) { frames(int(seconds / kFrame) + 1); }
};
