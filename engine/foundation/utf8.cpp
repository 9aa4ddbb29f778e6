/*
 * Decodes UTF-8 into code points and encodes single ones back, putting the same replacement
 * character for an invalid sequence and for a value that is no character.
 */
#include "engine/foundation/utf8.h"

namespace orvu {

namespace {

constexpr char32_t REPLACEMENT = 0xFFFD;

bool isCharacter(char32_t c) { return c < 0x110000 && (c < 0xD800 || c > 0xDFFF); }

}  // namespace

std::u32string fromUtf8(std::string_view text) {
  constexpr char32_t least[] = {0, 0x80, 0x800,
                                0x10000};  // by number of further bytes: a longer form than needed is wrong
  std::u32string result;
  result.reserve(text.size());
  for (size_t i = 0; i < text.size(); ++i) {
    const auto first = static_cast<unsigned char>(text[i]);
    const int further = first < 0x80   ? 0
                        : first < 0xC0 ? -1
                        : first < 0xE0 ? 1
                        : first < 0xF0 ? 2
                        : first < 0xF8 ? 3
                                       : -1;
    // The mask keeps the first byte's own bits, 0x0F for two further bytes: E2 82 AC starts as 2,
    // then grows to 0x82 and 0x20AC.
    char32_t character = further < 1 ? first : first & (0x3F >> further);
    bool valid = further >= 0;
    size_t next = i;
    for (int k = 0; valid && k < further; ++k) {
      valid = next + 1 < text.size() && (text[next + 1] & 0xC0) == 0x80;
      if (valid) character = character << 6 | (text[++next] & 0x3F);
    }
    valid = valid && character >= least[further] && isCharacter(character);
    result += valid ? character : REPLACEMENT;
    // A failure uses up only the first byte, and the next is read afresh: C0 41 gives U+FFFD and
    // then A.
    if (valid) i = next;
  }
  return result;
}

void appendUtf8(std::string& text, char32_t c) {
  if (!isCharacter(c)) c = REPLACEMENT;
  if (c < 0x80) {
    text += static_cast<char>(c);
    return;
  }
  const int further = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
  // The cast drops all above 8 bits: for two further bytes, 0xFF00 >> 3 is 0x1FE0, which leaves
  // E0.
  text += static_cast<char>(0xFF00 >> (further + 1) | c >> (6 * further));
  for (int k = further - 1; k >= 0; --k) text += static_cast<char>(0x80 | (c >> (6 * k) & 0x3F));
}

}  // namespace orvu
