// Figure: what a god's portrait is put together from. Each part is a function that draws it; a god is one entry of
// parts and colours in gods.cpp.
//
// A part's units: the head is 2 high, from the chin at (0, −1) to the crown; shoulders lie at y −2, the waist at −5.
#pragma once

#include "match/catalogue/gods.h"
#include "scenes/portraits/brush.h"

namespace scenes {

struct Figure;
using Draw = void (*)(const Brush&, const Figure&);

// Some parts have a side behind the body and one before it.
struct Part {
  Draw behind = nullptr, before = nullptr;
  bool sleeves = false;  // a dress that covers the arms
};

// A picture shows the whole figure, down to the knees, or head and shoulders.
enum class View { kWhole, kBust };
using Scene = void (*)(const Brush&, const Figure&, View);

enum class Build { kMan, kWoman };
enum class Eyes { kOpen, kClosed, kGlowing, kOne };
enum class Mouth { kCalm, kSmile, kStern, kOpen };
struct Face {
  double frown = 0.3;  // the brows: 1 stern, −1 sad
  double turn = 0;     // where it looks: −1 to the picture's left, 1 to its right
  double tilt = 0;     // of the whole head, in degrees
  double width = 1;
  Eyes eyes = Eyes::kOpen;
  Mouth mouth = Mouth::kCalm;
  double age = 0;     // lines, to 1
  double hunger = 0;  // hollow cheeks, to 1
};

// How an arm holds a thing: like a staff, high up, or at the height of the chest. Without one it hangs, rests on the
// hip, or lifts what is above. Things are drawn from the hand.
enum class Hold { kNone, kHidden, kHip, kLift, kStaff, kHigh, kOffered };
struct Thing {
  Hold hold = Hold::kNone;
  Draw draw = nullptr;
  bool hidesHand = false;
};

struct Figure {
  God god = God::Mortal;
  Draw ground = nullptr;
  Tone sky{runtime::Color::hex(0xCEECF2), runtime::Color::hex(0x60B0CE)};  // from top to bottom
  Build build = Build::kMan;
  double bulk = 1;  // of the body against the head: below 1 a child's, above a giant's
  Tone skin{0xE9B88F};
  Tone iris{0x4C6E78};
  Face face{};
  Part hair{};
  Tone hairTone{0x5A3A28};
  Draw beard = nullptr;
  Part crown{};
  Part dress{};
  Tone cloth{0xF6F1E5};
  Tone trim{0xE2B24A};
  Part back{};            // wings, cloaks, what stands behind
  Draw beast = nullptr;   // at its right hand, in the portrait
  Thing right{}, left{};  // its right hand is on the picture's left; the tile shows what the left one holds
  Scene scene = nullptr;  // draws several figures, or a creature, in place of the one that the parts make
};

const Figure& figureOf(God);

// --- Parts

// The figure that the parts make.
void drawPerson(const Brush&, const Figure&, View);
// Face and body are drawn for everybody.
void drawFace(const Brush&, const Figure&);
void drawBody(const Brush&, const Figure&);
struct ArmPlace {
  Brush::Vec2 elbow, hand;
};
enum class ArmPart { kAll, kForearm };
void drawArm(const Brush&, const Figure&, ArmPlace, const Thing&, ArmPart = ArmPart::kAll);
// The god's sign of the match, in one colour.
void drawEmblemOn(const Brush&, God, double x, double y, double radius, runtime::Color);

}  // namespace scenes
