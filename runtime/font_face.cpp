#include "runtime/font_face.h"

#include <SDL2/SDL.h>
#include <hb-ft.h>
#include FT_OUTLINE_H

#include <algorithm>
#include <cmath>
#include <map>

namespace runtime {

namespace {

constexpr float kUnits = 1000 * 64;  // of the font library, for one font size

// Turns a letter's curves into short lines. They are far shorter than a pixel's error at any size on the screen.
struct Flattener {
  Outline& outline;
  Vec2 last;

  static Vec2 point(const FT_Vector* v) { return {float(v->x) / kUnits, float(v->y) / kUnits}; }
  void closeLoop() {
    if (!outline.points.empty() && (outline.ends.empty() || outline.ends.back() != int(outline.points.size())))
      outline.ends.push_back(int(outline.points.size()));
  }
  void curve(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    const Vec2 bendA = a - b * 2 + c, bendB = b - c * 2 + d;
    const float bend = std::max(std::hypot(bendA.x, bendA.y), std::hypot(bendB.x, bendB.y));
    const int steps = std::clamp(int(std::ceil(std::sqrt(bend * 0.75f / 0.0015f))), 1, 24);
    for (int i = 1; i <= steps; ++i) {
      const float t = float(i) / float(steps), u = 1 - t;
      outline.points.push_back(a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t));
    }
    last = d;
  }
};

}  // namespace

FontFace& FontFace::in(const FontFile& file) {
  static const struct Library {  // before the faces, as it has to outlive them
    FT_Library it = nullptr;
    Library() { FT_Init_FreeType(&it); }
    ~Library() { FT_Done_FreeType(it); }
  } library;
  static std::map<std::pair<std::filesystem::path, int>, std::unique_ptr<FontFace>> faces;
  std::unique_ptr<FontFace>& face = faces[{file.path, file.face}];
  if (!face) face = std::make_unique<FontFace>(file, library.it);
  return *face;
}

FontFace::FontFace(const FontFile& file, FT_LibraryRec_* library) {
  if (!library || FT_New_Face(library, file.path.c_str(), file.face, &face_) != 0) {
    SDL_Log("font missing: %s", file.path.filename().c_str());
    face_ = nullptr;
    return;
  }
  FT_Set_Char_Size(face_, 1000 * 64, 0, 72, 72);
  shaper_ = hb_ft_font_create_referenced(face_);
  hb_ft_font_set_load_flags(shaper_, FT_LOAD_NO_HINTING);
  buffer_ = hb_buffer_create();
  const auto share = [&](long units) { return float(units) / float(face_->units_per_EM); };
  measures_ = {share(face_->ascender), -share(face_->descender), 0.7f, share(face_->height)};
  if (FT_Load_Char(face_, 'H', FT_LOAD_NO_HINTING) == 0)
    measures_.capitals = float(face_->glyph->metrics.height) / kUnits;
}

FontFace::~FontFace() {
  hb_buffer_destroy(buffer_);
  hb_font_destroy(shaper_);
  if (face_) FT_Done_Face(face_);
}

bool FontFace::has(char32_t letter) const { return face_ && FT_Get_Char_Index(face_, letter) != 0; }

bool FontFace::draws(char32_t letter) {
  return has(letter) && !outline(FT_Get_Char_Index(face_, letter)).points.empty();
}

void FontFace::append(std::string_view text, Glyphs& line) {
  if (!face_) {  // nothing can be drawn, but the text keeps its room
    line.width += 0.5f * float(text.size());
    return;
  }
  hb_buffer_clear_contents(buffer_);
  hb_buffer_add_utf8(buffer_, text.data(), int(text.size()), 0, int(text.size()));
  unsigned count = 0;
  hb_glyph_info_t* letters = hb_buffer_get_glyph_infos(buffer_, &count);
  for (unsigned i = 0; i < count; ++i)
    if (letters[i].codepoint == U'\'') letters[i].codepoint = U'\u2019';  // as it is printed
  hb_buffer_guess_segment_properties(buffer_);
  hb_shape(shaper_, buffer_, nullptr, 0);
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer_, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer_, &count);
  for (unsigned i = 0; i < count; ++i) {
    const Vec2 at{line.width + float(places[i].x_offset) / kUnits, float(places[i].y_offset) / kUnits};
    if (const Outline& o = outline(info[i].codepoint); !o.points.empty()) line.glyphs.push_back({&o, at});
    line.width += float(places[i].x_advance) / kUnits;
  }
}

const Outline& FontFace::outline(unsigned glyph) {
  std::unique_ptr<Outline>& known = outlines_[glyph];
  if (known) return *known;
  known = std::make_unique<Outline>();
  if (FT_Load_Glyph(face_, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return *known;
  Flattener flat{*known, {}};
  FT_Outline_Funcs steps{};
  steps.move_to = [](const FT_Vector* to, void* f) {
    auto& self = *static_cast<Flattener*>(f);
    self.closeLoop();
    self.outline.points.push_back(self.last = Flattener::point(to));
    return 0;
  };
  steps.line_to = [](const FT_Vector* to, void* f) {
    auto& self = *static_cast<Flattener*>(f);
    self.outline.points.push_back(self.last = Flattener::point(to));
    return 0;
  };
  steps.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* f) {
    auto& self = *static_cast<Flattener*>(f);
    const Vec2 a = self.last, b = Flattener::point(control), c = Flattener::point(to);
    self.curve(a, mix(a, b, 2 / 3.f), mix(c, b, 2 / 3.f), c);
    return 0;
  };
  steps.cubic_to = [](const FT_Vector* b, const FT_Vector* c, const FT_Vector* to, void* f) {
    auto& self = *static_cast<Flattener*>(f);
    self.curve(self.last, Flattener::point(b), Flattener::point(c), Flattener::point(to));
    return 0;
  };
  FT_Outline_Decompose(&face_->glyph->outline, &steps, &flat);
  flat.closeLoop();
  return *known;
}

}  // namespace runtime
