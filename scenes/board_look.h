// How the board of a match looks: the table and its island, the pieces, the workers, what lives around them.
//
// Everything here only makes meshes, materials and objects with a look; what they do is added by those who use them.
#pragma once

#include <memory>

#include "runtime/app.h"
#include "runtime/model.h"

namespace scenes {

// Measures that the game's code is tuned to, in world units.
inline constexpr float kSquare = 2.53366f;   // width of a square
inline constexpr float kGround = 3.582772f;  // upper face of the table
inline constexpr float kStacked = 0.95f;     // share of its height that a piece adds to its tower
inline constexpr float kWorkerHeight = 1.6f;

enum class Piece { kBase, kMiddle, kTop, kDome };
std::shared_ptr<const runtime::Mesh> pieceMesh(Piece);  // its origin is in the middle of its lower face
runtime::Material pieceMaterial(Piece);
float pieceHeight(Piece);

// Worker 0 is a woman: slimmer, with a headband, or with a golden wreath where a power tells her from the man. The
// second player's workers have a crest, so that the sides differ without colour too. The origin is in the middle of the
// body.
std::shared_ptr<const runtime::Mesh> workerMesh(int worker, bool crest, bool wreath = false);
runtime::Material workerMaterial(runtime::Color);

// The scenery's shapes, each standing or floating on its origin.
enum class Scenery { kCypress, kOlive, kSheep, kBoat, kCloud };
std::shared_ptr<const runtime::Mesh> sceneryMesh(Scenery, int variant = 0);
runtime::Material sceneryMaterial(Scenery);

std::shared_ptr<const runtime::Mesh> seaMesh();  // five units in radius, for a scale of ten
runtime::Material seaMaterial();

// Adds the board's ground as children: TableBoard, InnerWalls, Cliff, OuterWall1, OuterWall2, Sea.
void addGround(runtime::Object& board);
// Adds trees, sheep, boats and clouds as children.
void addScenery(runtime::Object& extras);
// Adds the sun and the pivot with the main camera, placed as a match begins.
void addView(runtime::App&);

// From 0 to 1, always the same for the same numbers: the scenery looks the same every time.
float chanceAt(int a, int b = 0);

// Middle of a square's surface; x and z from −2 to 2.
runtime::Vec3 squarePlace(int x, int z);

}  // namespace scenes
