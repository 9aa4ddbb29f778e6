#include "scenes/show_board.h"

#include "runtime/input.h"
#include "scenes/board_look.h"
#include "scenes/parts.h"

namespace scenes {

using namespace runtime;

namespace {

// Turns the view with a finger: sideways around the board, up and down within what a match allows.
class TurnByDrag : public Component {
 public:
  void frameStep() override {
    Vec3 angles = object().localAngles();
    if (angles.x > 180) angles.x -= 360;
    for (const Touch& touch : app().input().touches()) {
      if (touch.finger != app().input().touches().front().finger) continue;
      speed_ = touch.phase == Touch::kEnded ? speed_ : touch.moved * 0.12f;
    }
    const bool held = !app().input().touches().empty();
    object().setLocalAngles({std::clamp(angles.x - speed_.y, -25.f, 40.f), angles.y + speed_.x, 0});
    speed_ = held ? Vec2{} : speed_ * std::exp(-6 * float(app().clock.realFrame));
  }

 private:
  Vec2 speed_;
};

Object& addPiece(Object& board, Piece piece, Vec3 place) {
  Object& o = board.app().create("Piece", &board);
  auto& model = o.add<MeshRenderer>();
  model.mesh = pieceMesh(piece);
  model.material = pieceMaterial(piece);
  o.setLocalPosition(place);
  return o;
}

}  // namespace

void buildShowBoard(App& app) {
  Object& board = app.create("Board");
  addGround(board);
  addScenery(app.create("BoardExtras", &board));
  addView(app);
  app.find("CameraPivot")->add<TurnByDrag>();

  Object& screen = canvas(app, "Canvas");
  Object& title = picture(screen, "Title", {kTop, {0, -62}, {560, 84}}, "ribbon").object();
  text(title, "Name", {kCentre, {0, 0}, {520, 80}}, "KELVARION", 44, color::kMarble, Font::kTitle);
  Text& hint = text(screen, "Hint", {kBottom, {0, 44}, {900, 40}}, "Drag to turn the board", 30, color::kMarble);
  hint.shadow = {0.05f, 0.12f, 0.18f, 0.6f};

  const int levels[5][5] = {{0, 1, 2, 0, 0}, {0, 3, 4, 1, 0}, {1, 2, 0, 0, 2}, {0, 0, 1, 3, 0}, {0, 0, 0, 4, 1}};
  float tops[5][5];
  for (int x = 0; x < 5; ++x)
    for (int z = 0; z < 5; ++z) {
      Vec3 place = squarePlace(x - 2, z - 2);
      for (int level = 0; level < levels[x][z]; ++level) {
        addPiece(board, Piece(level), place);
        place.y += kStacked * pieceHeight(Piece(level));
      }
      tops[x][z] = place.y;
    }
  struct Worker {
    int x, z, number, player;
  };
  for (const Worker& w : {Worker{2, 2, 0, 0}, {3, 0, 1, 0}, {0, 2, 0, 1}, {4, 1, 1, 1}}) {
    Object& o = app.create("Worker", &board);
    auto& model = o.add<MeshRenderer>();
    model.mesh = workerMesh(w.number, w.player == 1);
    model.material = workerMaterial(color::kPlayers[w.player ? 1 : 0]);
    Vec3 place = squarePlace(w.x - 2, w.z - 2);
    place.y = tops[w.x][w.z] + kWorkerHeight / 2;
    o.setLocalPosition(place);
  }
}

}  // namespace scenes
