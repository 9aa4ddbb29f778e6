// The parts that figures are put together from, by what they are.
#pragma once

#include "scenes/portraits/figure.h"

namespace scenes {

namespace hair {
extern const Part kShort, kCurls, kLong, kWaves, kBun, kTail, kWild, kMane, kBlown, kBraids, kSnakes, kFeathers;
}
namespace beard {
void shortOne(const Brush&, const Figure&);
void full(const Brush&, const Figure&);
void longOne(const Brush&, const Figure&);
void pointed(const Brush&, const Figure&);
}  // namespace beard

namespace crown {
extern const Part kLaurel, kIvy, kWheat, kFlowers, kLeaves, kDiadem, kTall, kRays, kTowers, kStars, kMoon, kHeadband,
    kHelmet, kClosedHelmet, kAtticHelmet, kPilos, kWingedHat, kPhrygian, kHood, kVeil, kLion, kCoral, kHorns,
    kTempleWing, kSpikes;
}

namespace dress {
extern const Part kChiton, kPeplos, kHimation, kTunic, kCuirass, kRobe, kLionSkin, kFleece, kPelt, kScales;
}

namespace back {
extern const Part kWings, kDarkWings, kBrownWings, kDreamWings, kGusts, kStarCloak, kRainbow, kPeacock, kShell, kSun,
    kMoon, kSphere, kWaves;
}

namespace thing {
extern const Thing kTrident, kBident, kSpear, kThunderbolt, kCaduceus, kLyre, kBow, kClub, kHammer, kTorch, kScales,
    kSword, kAxe, kScroll, kGoblet, kWheat, kThyrsus, kPipes, kHorn, kScythe, kApple, kPomegranate, kConch, kOar,
    kFlask, kSpindle, kGlobe, kPitcher, kBowl, kFlame, kPoppy, kThread, kShield, kMask, kHourglass, kLantern, kOwl,
    kBlock, kFist, kHeartArrow, kSheep, kScepter, kStar, kMirror, kDagger, kDie;
}

// Company in the portrait.
namespace beast {
void deer(const Brush&, const Figure&);
void hound(const Brush&, const Figure&);
void pig(const Brush&, const Figure&);
void boar(const Brush&, const Figure&);
void leopard(const Brush&, const Figure&);
void eagle(const Brush&, const Figure&);
void dolphin(const Brush&, const Figure&);
void goat(const Brush&, const Figure&);
}  // namespace beast

// In place of a single human figure.
namespace scene {
void twins(const Brush&, const Figure&, View);
void chaos(const Brush&, const Figure&, View);
void whirlpool(const Brush&, const Figure&, View);
void bronzeGiant(const Brush&, const Figure&, View);
void greySisters(const Brush&, const Figure&, View);
void fates(const Brush&, const Figure&, View);
void threeFaces(const Brush&, const Figure&, View);
void hydra(const Brush&, const Figure&, View);
void scylla(const Brush&, const Figure&, View);
void maenads(const Brush&, const Figure&, View);
void minotaur(const Brush&, const Figure&, View);
void horse(const Brush&, const Figure&, View);
void rider(const Brush&, const Figure&, View);
void abyss(const Brush&, const Figure&, View);
void bearer(const Brush&, const Figure&, View);
void shifter(const Brush&, const Figure&, View);
void unknown(const Brush&, const Figure&, View);
}  // namespace scene

namespace ground {
void sky(const Brush&, const Figure&);
void sea(const Brush&, const Figure&);
void shore(const Brush&, const Figure&);
void temple(const Brush&, const Figure&);
void underworld(const Brush&, const Figure&);
void night(const Brush&, const Figure&);
void meadow(const Brush&, const Figure&);
void fire(const Brush&, const Figure&);
void vase(const Brush&, const Figure&);  // of the heroes
}  // namespace ground
void drawWing(const Brush&, const Tone&);  // the left one of a pair; it grows from the shoulder
// A running key from (0, 0) to the right.
void keyPattern(const Brush&, double length, double high, runtime::Color);

}  // namespace scenes
