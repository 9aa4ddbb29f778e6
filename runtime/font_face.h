// FontFace: one font file, and its letters as outlines.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "runtime/font.h"
#include "runtime/system_fonts.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_font_t;
struct hb_buffer_t;

namespace runtime {

class FontFace {
 public:
  static FontFace& in(const FontFile&);        // loaded at the first use, kept to the program's end
  FontFace(const FontFile&, FT_LibraryRec_*);  // a missing one has no letter
  FontFace(const FontFace&) = delete;
  ~FontFace();

  bool has(char32_t letter) const;
  bool draws(char32_t letter);  // has it, and not as a bitmap only
  const FontMeasures& measures() const { return measures_; }
  void append(std::string_view text, Glyphs& line);  // the outlines live as long as this

 private:
  const Outline& outline(unsigned glyph);

  FT_FaceRec_* face_ = nullptr;
  hb_font_t* shaper_ = nullptr;
  hb_buffer_t* buffer_ = nullptr;
  FontMeasures measures_;
  std::unordered_map<unsigned, std::unique_ptr<Outline>> outlines_;
};

}  // namespace runtime
