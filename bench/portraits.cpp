// Sheets of the portraits and what belongs to them, to look at all at once.
//
//   portraits FILE.png [WIDTH [SPRITE…]]
//
// WIDTH: of one picture, in pixels. "tiles" and "portraits" stand for those of all gods, which is also what comes
// without a name; "marks" for frames, trophies, locks and medals.
#include "scenes/portraits/portraits.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <vector>

#include "match/catalogue/gods.h"
#include "runtime/app.h"
#include "runtime/renderer.h"
#include "scenes/parts.h"

namespace {

// One word of the command line becomes one or many sprite names. A group word is expanded; any
// other text is passed on as it is, without checking that such a sprite exists.
std::vector<std::string> spritesCalled(const std::string& name) {
  std::vector<std::string> made;
  if (name == "tiles" || name == "portraits")
    for (int i = 0; i < kGods; ++i) made.push_back((name == "tiles" ? "Tile " : "Portrait ") + namesOf(God(i)).list);
  else if (name == "marks")
    made = {"frame_white", "frame_yellow", "frame_blue",   "frame_coral", "frame_bluecoral",
            "GoldActive",  "GoldInctive",  "SilverActive", "HeroMark",    "SilverInactive",
            "lock.closed", "lock.open",    "CPU1",         "CPU2",        "CPU3",
            "CPU4",        "CPU5"};
  else
    made = {name};
  return made;
}

}  // namespace

int main(int count, char** words) {
  if (count < 2) {
    std::fputs("Usage: portraits FILE.png [WIDTH [SPRITE...]]\n", stderr);
    return 2;
  }
  // Text that isn't a number gives 0, which is raised to 16 like any other width that is too
  // small.
  const int width = std::max(count > 2 ? std::atoi(words[2]) : 100, 16);
  std::vector<std::string> names;
  for (int i = 3; i < count; ++i) std::ranges::copy(spritesCalled(words[i]), std::back_inserter(names));
  if (names.empty()) names = spritesCalled("tiles");

  constexpr int kGap = 6;
  const std::string& first = names[0];
  // Height over width, judged by the first name only: all pictures get its shape, even when kinds
  // are mixed.
  const double high = first.starts_with("Tile") || first.starts_with("frame")        ? 403. / 281
                      : first.starts_with("Portrait") || first.starts_with("Figure") ? 2160. / 1280
                                                                                     : 1;
  const int height = int(width * high), all = int(names.size());
  // Aims at a sheet about 1.6 times as wide as it is high. The 17 marks begin with a frame, so
  // high is 1.434 and sqrt(39.0) + 0.9 gives 7 columns; rounding up, (17 + 6) / 7 makes 3 rows.
  const int columns = std::clamp(int(std::sqrt(all * 1.6 * high) + 0.9), 1, all), rows = (all + columns - 1) / columns;
  const int sheetWidth = columns * (width + kGap) + kGap, sheetHeight = rows * (height + kGap) + kGap;

  runtime::App app;
  scenes::addPortraits();
  scenes::addMarks();
  app.setAspect(float(sheetWidth) / float(sheetHeight));
  runtime::Object& sheet = scenes::canvas(app, "Sheet", 0, float(sheetWidth));
  for (int i = 0; i < all; ++i) {
    // x and y are the top left corner, y counted downwards. The picture is placed by its centre
    // and with y pointing up, hence the halves and the minus signs.
    const int x = kGap + i % columns * (width + kGap), y = kGap + i / columns * (height + kGap);
    scenes::picture(
        sheet, names[std::size_t(i)],
        {scenes::kTopLeft, {float(x) + float(width) / 2, -float(y) - float(height) / 2}, {float(width), float(height)}},
        names[std::size_t(i)]);
  }
  return runtime::savePicture(app, words[1], sheetWidth, sheetHeight) ? 0 : 1;
}
