// The look of the interface: its colours, and the sprites that all screens share.
#pragma once

#include "match/catalogue/seat_color.h"
#include "runtime/painter.h"

namespace scenes {

namespace color {
using runtime::Color;
inline constexpr Color kMarble = Color::hex(0xF6F1E5), kStone = Color::hex(0xE2D3B4);
inline constexpr Color kInk = Color::hex(0x1C2A38), kSoftInk = Color::hex(0x465460);  // text on light
inline constexpr Color kGold = Color::hex(0xE2B24A);
inline constexpr Color kTerracotta = Color::hex(0xDE7846), kDarkTerracotta = Color::hex(0xB4502C);
inline constexpr Color kBlue = Color::hex(0x246E96), kDarkBlue = Color::hex(0x184E70);
inline constexpr Color kNight = Color::hex(0x1C344A), kDarkNight = Color::hex(0x142638);
inline constexpr Color kOlive = Color::hex(0x84AC60), kDarkOlive = Color::hex(0x769E54);
inline constexpr Color kDome = Color::hex(0x265CB0);
inline constexpr Color kPlayers[2] = {coat::kBlue, coat::kOrange};
// Medals of the gods.
inline constexpr Color kMedals[5] = {Color::hex(0x4096BE), Color::hex(0xCD6E4C), Color::hex(0x789650),
                                     Color::hex(0x9664AA), Color::hex(0xD2A046)};
}  // namespace color

// Registers all sprites below; once, at the program's start.
//
//   panel, panel.gold, .player1, .player2       rounded plates
//   ribbon                                      a dark one, for a line of text
//   button.main, .blue, .light, .round          faces to press; the tint shows their state
//   button.chosen                               while its screen is loaded
//   medal.1 to medal.5                          round, with a gold rim, for a god's emblem
//   toggle, check, field                        and slider.track, .fill, .handle
//   dim, veil                                   over what waits; under a panel of its own
//   icon.pause, .info, .mail                    and .hourglass, .close, .speaker, .music, .settings, .trophy, arrows
void addSprites();

inline const runtime::Fill kPlateFace{runtime::Color::hex(0xFBF8F0), runtime::Color::hex(0xE9DDC4)};

// What the sprites are drawn with, for those who need another colour or a picture of their own.
void drawPlate(runtime::Painter&, runtime::Rect, float radius, runtime::Fill face, runtime::Color edge, float edgeWidth,
               runtime::Color tint);
void drawButton(runtime::Painter&, runtime::Rect, runtime::Fill face, runtime::Color tint);
void drawMedal(runtime::Painter&, runtime::Rect, runtime::Color face, runtime::Color tint);
void drawRays(runtime::Painter&, runtime::Rect, runtime::Color);  // around something that was won; clear in the middle

}  // namespace scenes
