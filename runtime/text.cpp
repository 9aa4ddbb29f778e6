#include "runtime/text.h"

#include <algorithm>
#include <charconv>

#include "runtime/font.h"
#include "runtime/utf8.h"

namespace runtime {

namespace {

struct Style {
  float size = 0;  // 0: the text's own
  bool coloured = false, bold = false;
  Color color;
  friend bool operator==(const Style&, const Style&) = default;
};
// A word, or the spaces after it, in one style.
struct Chunk {
  enum Kind { kWord, kSpace, kNewLine } kind;
  std::string_view text;
  Style style;
};

// Reads "size=40" or "/size" into the styles; false: that is no mark but text.
bool readMark(std::string_view mark, std::vector<Style>& styles) {
  if (mark == "/size" || mark == "/color" || mark == "/b" || mark == "/i") {
    if (styles.size() > 1) styles.pop_back();
    return true;
  }
  Style style = styles.back();
  if (mark.starts_with("size=")) {
    int size = 0;
    std::from_chars(mark.data() + 5, mark.data() + mark.size(), size);
    if (size <= 0) return false;
    style.size = float(size);
  } else if (mark.starts_with("color=#")) {
    std::uint32_t rgb = 0;
    std::from_chars(mark.data() + 7, mark.data() + std::min(mark.size(), std::size_t(13)), rgb, 16);
    style.coloured = true;
    style.color = Color::hex(rgb);
  } else if (mark == "b") {
    style.bold = true;
  } else if (mark != "i") {
    return false;
  }
  styles.push_back(style);
  return true;
}

std::vector<Chunk> chunksOf(std::string_view text, bool plain) {
  std::vector<Chunk> chunks;
  std::vector<Style> styles(1);
  for (std::size_t i = 0; i < text.size();) {
    if (text[i] == '<' && !plain) {
      const std::size_t end = text.find('>', i);
      if (end != text.npos && readMark(text.substr(i + 1, end - i - 1), styles)) {
        i = end + 1;
        continue;
      }
    }
    std::size_t end = i + 1;
    if (text[i] == '\n') {
      chunks.push_back({Chunk::kNewLine, text.substr(i, 1), styles.back()});
    } else if (text[i] == ' ') {
      while (end < text.size() && text[end] == ' ') ++end;
      chunks.push_back({Chunk::kSpace, text.substr(i, end - i), styles.back()});
    } else {
      end = std::min(text.find_first_of(plain ? " \n" : " \n<", i + 1), text.size());
      chunks.push_back({Chunk::kWord, text.substr(i, end - i), styles.back()});
    }
    i = end;
  }
  return chunks;
}

// Sets the chunks in lines of one size. Pieces get their place along the line; `lines` tells where each line ends.
class Setter {
 public:
  Setter(const Text::Layout& layout, const std::vector<Chunk>& chunks, const char* text)
      : layout_(layout), chunks_(chunks), text_(text) {}

  struct Line {
    std::size_t end;  // index after its last piece
    float width, size;
    std::size_t from;  // where it begins in the text
  };
  std::vector<Text::Layout::Piece> pieces;
  std::vector<Line> lines;
  float width = 0, height = 0;  // from the first line's capitals to the last baseline

  void set(float size) {
    pieces.clear();
    lines.clear();
    x_ = 0;
    tallest_ = 0;
    own_ = size;
    from_ = 0;
    const float room = layout_.wraps ? layout_.room.width : 1e9f;
    for (std::size_t i = 0; i < chunks_.size(); ++i) {
      const Chunk& chunk = chunks_[i];
      if (chunk.kind == Chunk::kNewLine) {
        endLine(placeOf(chunk) + 1);
        continue;
      }
      if (chunks_[i].kind == Chunk::kWord && (i == 0 || chunks_[i - 1].kind != Chunk::kWord)) {
        float word = 0;  // it may change its style on the way
        for (std::size_t j = i; j < chunks_.size() && chunks_[j].kind == Chunk::kWord; ++j) word += widthOf(chunks_[j]);
        if (x_ > 0 && x_ + word > room + 0.01f) endLine(placeOf(chunk));
        if (layout_.plain && word > room) {
          addBroken(chunk, room);
          continue;
        }
      }
      const bool typed = layout_.plain && (i == 0 || chunks_[i - 1].kind == Chunk::kNewLine);  // these stay
      if (chunk.kind == Chunk::kSpace && x_ == 0 && !typed) continue;
      add(chunk);
    }
    endLine(0);
    while (lines.size() > 1 && lines.back().width == 0) lines.pop_back();
    width = height = 0;
    for (const Line& line : lines) width = std::max(width, line.width);
    for (std::size_t i = 1; i < lines.size(); ++i) height += step(i);
    height += measuresOf(layout_.font).capitals * lines[0].size;
  }
  float step(std::size_t line) const { return measuresOf(layout_.font).line * lines[line].size; }

  // Takes letters from the end of the only line until it fits, with three dots to say so.
  void shorten() {
    const std::string dots = "…";
    while (!pieces.empty()) {
      Text::Layout::Piece& last = pieces.back();
      last.text.resize(characterBefore(last.text, last.text.size()));
      const float wide = last.start.x + glyphsOf(last.font, last.text + dots).width * last.size;
      if (wide <= layout_.room.width || (pieces.size() == 1 && last.text.empty())) {
        last.text += dots;
        lines[0].width = width = wide;
        break;
      }
      if (last.text.empty()) pieces.pop_back();
    }
    lines[0].end = pieces.size();
  }

 private:
  Font fontOf(const Style& style) const {
    return style.bold && layout_.font == Font::kText ? Font::kTextBold : layout_.font;
  }
  float sizeOf(const Style& style) const { return style.size > 0 ? style.size : own_; }
  float widthOf(const Chunk& c) const { return glyphsOf(fontOf(c.style), c.text).width * sizeOf(c.style); }

  std::size_t placeOf(const Chunk& c) const { return std::size_t(c.text.data() - text_); }

  // A word that is wider than the line goes on in the next.
  void addBroken(Chunk c, float room) {
    while (!c.text.empty()) {
      Chunk part = c;
      std::size_t fits = 0, letters = countCharacters(c.text);
      for (std::size_t more = letters; more > 0; more /= 2)
        while (fits + more <= letters) {
          part.text = firstCharacters(c.text, fits + more);
          if (widthOf(part) > room) break;
          fits += more;
        }
      part.text = firstCharacters(c.text, std::max<std::size_t>(fits, 1));
      if (x_ > 0) endLine(placeOf(part));
      add(part);
      c.text.remove_prefix(part.text.size());
    }
  }

  void add(const Chunk& c) {
    const std::size_t first = lines.empty() ? 0 : lines.back().end;
    const float size = sizeOf(c.style), width_ = widthOf(c);
    tallest_ = std::max(tallest_, size);
    if (pieces.size() > first && style_ == c.style) {
      pieces.back().text += c.text;
    } else {
      pieces.push_back(
          {std::string(c.text), fontOf(c.style), size, c.style.coloured, c.style.color, placeOf(c), {x_, 0}});
      style_ = c.style;
    }
    x_ += width_;
    if (c.kind == Chunk::kWord) inked_ = x_;
  }
  void endLine(std::size_t next) {
    lines.push_back({pieces.size(), inked_, tallest_ > 0 ? tallest_ : own_, std::exchange(from_, next)});
    x_ = inked_ = tallest_ = 0;
  }
  const Text::Layout& layout_;
  const std::vector<Chunk>& chunks_;
  const char* text_;
  std::size_t from_ = 0;
  float own_ = 0, x_ = 0, inked_ = 0, tallest_ = 0;
  Style style_;
};

void setText(Text::Layout& layout) {
  std::string text = layout.text;
  if (layout.oneLine) std::ranges::replace(text, '\n', ' ');
  const std::vector<Chunk> chunks = chunksOf(text, layout.plain);
  Setter setter(layout, chunks, text.data());
  const Rect& room = layout.room;
  float size = layout.size;
  auto fits = [&](float s) {
    setter.set(s);
    return setter.width <= room.width + 0.5f && (setter.height <= room.height + 0.5f || !layout.automaticSize);
  };
  const float largest = layout.automaticSize ? layout.largest : layout.size;
  if ((layout.automaticSize || layout.oneLine) && !fits(size = largest)) {
    float low = std::min(layout.smallest, largest), high = largest;
    for (int i = 0; i < 8; ++i) (fits((low + high) / 2) ? low : high) = (low + high) / 2;
    size = low;
  }
  setter.set(size);
  if (layout.oneLine && setter.width > room.width + 0.5f) setter.shorten();
  layout.shownSize = size;
  layout.extent = {setter.width, setter.height};

  // In the middle, capitals are centred; at the edges, accents and tails still have room.
  const FontMeasures& font = measuresOf(layout.font);
  const float first = setter.lines[0].size, high = room.y + room.height - font.ascent * first;
  const float middle = room.y + room.height / 2 + setter.height / 2 - font.capitals * first;
  const float low = room.y + font.descent * setter.lines.back().size + setter.height - font.capitals * first;
  float y =
      layout.vertical >= 0.5f ? mix(middle, high, layout.vertical * 2 - 1) : mix(low, middle, layout.vertical * 2);
  std::size_t piece = 0;
  layout.lines.clear();
  for (std::size_t i = 0; i < setter.lines.size(); ++i) {
    if (i > 0) y -= setter.step(i);
    const float spare = room.width - setter.lines[i].width;
    const float x = room.x + (layout.align == Align::kLeft ? 0 : layout.align == Align::kRight ? spare : spare / 2);
    layout.lines.push_back({setter.lines[i].from, piece, setter.lines[i].end, {x, y}, setter.lines[i].size});
    for (; piece < setter.lines[i].end; ++piece) setter.pieces[piece].start = {x + setter.pieces[piece].start.x, y};
  }
  layout.pieces = std::move(setter.pieces);
}

}  // namespace

std::size_t Text::Layout::lineOf(std::size_t index) const {
  std::size_t line = lines.size() - 1;
  while (line > 0 && lines[line].from > index) --line;
  return line;
}

Vec2 Text::Layout::placeOf(std::size_t index) const {
  const Line& line = lines[lineOf(index)];
  Vec2 place = line.start;
  for (std::size_t i = line.firstPiece; i < line.endPiece && pieces[i].from < index; ++i) {
    const Piece& piece = pieces[i];
    const std::string_view before = std::string_view(piece.text).substr(0, index - piece.from);
    place.x = piece.start.x + glyphsOf(piece.font, before).width * piece.size;
  }
  return place;
}

std::size_t Text::Layout::indexAt(Vec2 point) const {
  const FontMeasures& measures = measuresOf(font);
  std::size_t line = 0;
  while (line + 1 < lines.size() && point.y < lines[line].start.y - measures.descent * lines[line].size) ++line;
  std::size_t nearest = lines[line].from;
  for (std::size_t i = lines[line].firstPiece; i < lines[line].endPiece; ++i)
    for (std::size_t at = 0; at < pieces[i].text.size();) {
      const std::size_t before = at;
      nextCharacter(pieces[i].text, at);
      if (point.x < (placeOf(pieces[i].from + before).x + placeOf(pieces[i].from + at).x) / 2) return nearest;
      nearest = pieces[i].from + at;
    }
  // A space at which the line was broken belongs to it, but the place behind it to the next one.
  return line + 1 < lines.size() && nearest >= lines[line + 1].from ? characterBefore(text, nearest) : nearest;
}

const Text::Layout& Text::layout() const {
  const Box* box = object().get<Box>();
  const Rect room = box ? box->localRect() : Rect{};
  if (layout_) {
    const Layout& l = *layout_;
    if (l.text == text && l.font == font && l.align == align && l.size == size && l.smallest == smallest &&
        l.largest == largest && l.vertical == vertical && l.automaticSize == automaticSize && l.wraps == wraps &&
        l.plain == plain && l.oneLine == oneLine && l.room == room)
      return l;
  } else {
    layout_ = std::make_shared<Layout>();
  }
  *layout_ = {text,  font,    align, size, smallest, largest, vertical, automaticSize, wraps && !oneLine,
              plain, oneLine, room,  {},   {},       0,       {}};
  setText(*layout_);
  return *layout_;
}

float Text::shownSize() const { return layout().shownSize; }
Vec2 Text::extent() const { return layout().extent; }

}  // namespace runtime
