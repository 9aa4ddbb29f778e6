#include "runtime/font.h"

#include <SDL2/SDL.h>
#include <hb.h>

#include <array>
#include <string>
#include <unordered_map>

#include "runtime/assets.h"
#include "runtime/font_face.h"
#include "runtime/utf8.h"

namespace runtime {

std::filesystem::path findAssets() {
  namespace fs = std::filesystem;
  std::error_code ignored;
  std::vector<fs::path> starts;
  if (char* base = SDL_GetBasePath()) {
    starts.emplace_back(base);
    SDL_free(base);
  }
  starts.push_back(fs::current_path(ignored));
  for (fs::path folder : starts)
    for (int up = 0; up < 6 && !folder.empty(); ++up, folder = folder.parent_path())
      if (fs::is_directory(folder / "assets" / "fonts", ignored)) return folder / "assets";
  return {};
}

namespace {

std::filesystem::path givenAssets;

bool isLetter(char32_t c) {
  const hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
  return kind >= HB_UNICODE_GENERAL_CATEGORY_LOWERCASE_LETTER && kind <= HB_UNICODE_GENERAL_CATEGORY_UPPERCASE_LETTER;
}

// Blanks, and what only tells how the letters beside it are joined.
bool isUnseen(char32_t c) {
  const hb_unicode_general_category_t kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
  return kind == HB_UNICODE_GENERAL_CATEGORY_CONTROL || kind == HB_UNICODE_GENERAL_CATEGORY_FORMAT ||
         kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind >= HB_UNICODE_GENERAL_CATEGORY_LINE_SEPARATOR;
}

void appendFrame(Glyphs& line) {
  constexpr float kLeft = 0.06f, kRight = 0.5f, kTop = 0.7f, kEdge = 0.05f;
  static const Outline frame{{{kLeft, 0},
                              {kRight, 0},
                              {kRight, kTop},
                              {kLeft, kTop},
                              {kLeft + kEdge, kEdge},
                              {kLeft + kEdge, kTop - kEdge},
                              {kRight - kEdge, kTop - kEdge},
                              {kRight - kEdge, kEdge}},
                             {4, 8}};
  line.glyphs.push_back({&frame, {line.width, 0}});
  line.width += kLeft + kRight;
}

// A font, and those that step in for the letters it lacks: ours first, then one of the system's, and then a frame.
class Family {
 public:
  Family(std::initializer_list<std::string_view> files, bool bold) : bold_(bold) {
    const std::filesystem::path folder = (givenAssets.empty() ? findAssets() : givenAssets) / "fonts";
    for (const std::string_view file : files) fonts_.push_back({{folder / (std::string(file) + "-normal.woff")}});
  }

  const FontMeasures& measures() { return fonts_.front().open().measures(); }

  const Glyphs& shape(std::string_view text) {
    if (const auto known = lines_.find(text); known != lines_.end()) return known->second;
    if (lines_.size() > 4000) lines_.clear();  // a running number leaves a new line behind every second
    Glyphs& line = lines_[std::string(text)];
    // As far as one font reaches; blanks and marks stay with the letters before them.
    FontFace* face = &fonts_.front().open();
    std::size_t begin = 0;
    for (std::size_t at = 0; at < text.size();) {
      const std::size_t here = at;
      const char32_t c = nextCharacter(text, at);
      FontFace* own = face && !isLetter(c) && face->has(c) ? face : faceWith(c);
      if (own == face && own) continue;
      if (face) face->append(text.substr(begin, here - begin), line);
      if (!own && !isUnseen(c)) appendFrame(line);
      face = own, begin = own ? here : at;
    }
    if (face) face->append(text.substr(begin), line);
    return line;
  }

 private:
  // None: nobody has it.
  FontFace* faceWith(char32_t c) {
    for (Member& font : fonts_)
      if (font.open().has(c)) return font.face;
    const auto [known, isNew] = fromSystem_.try_emplace(c, nullptr);
    if (!isNew || isUnseen(c)) return known->second;
    const auto file = systemFontWith(c, bold_);
    if (!file || !FontFace::in(*file).draws(c)) return nullptr;
    fonts_.push_back({*file});
    return known->second = &fonts_.back().open();
  }

  struct Hash {
    using is_transparent = void;
    std::size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
  };
  const bool bold_;
  struct Member {
    FontFile file;
    FontFace* face = nullptr;  // not opened yet: most are never needed
    FontFace& open() { return face ? *face : *(face = &FontFace::in(file)); }
  };
  std::vector<Member> fonts_;
  std::unordered_map<char32_t, FontFace*> fromSystem_;
  std::unordered_map<std::string, Glyphs, Hash, std::equal_to<>> lines_;
};

Family& family(Font font) {
  static std::array<Family, 3> families{
      Family{{"cinzel-latin-700", "cinzel-latin-ext-700", "alegreya-sans-latin-700", "alegreya-sans-latin-ext-700",
              "alegreya-sans-greek-700", "alegreya-sans-cyrillic-700", "alegreya-sans-vietnamese-700"},
             true},
      Family{{"alegreya-sans-latin-500", "alegreya-sans-latin-ext-500", "alegreya-sans-greek-500",
              "alegreya-sans-cyrillic-500", "alegreya-sans-vietnamese-500"},
             false},
      Family{{"alegreya-sans-latin-700", "alegreya-sans-latin-ext-700", "alegreya-sans-greek-700",
              "alegreya-sans-cyrillic-700", "alegreya-sans-vietnamese-700"},
             true}};
  return families[std::size_t(font)];
}

}  // namespace

void takeFontsFrom(const std::string& assetsFolder) { givenAssets = assetsFolder; }

const Glyphs& glyphsOf(Font font, std::string_view utf8) { return family(font).shape(utf8); }
const FontMeasures& measuresOf(Font font) { return family(font).measures(); }

}  // namespace runtime
