#include "match/catalogue/letters.h"

#include "runtime/words.h"

std::string PlainLetters(std::string_view utf8) {
  // The accented capitals, À to Þ, follow each other after this byte.
  constexpr char kAccented = char(0xC3);
  constexpr std::string_view kPlain = "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYT";
  constexpr std::string_view kApostrophe = "’";
  const std::string text = runtime::upper(std::string(utf8));
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == kAccented && i + 1 < text.size()) {
      const auto letter = std::size_t(static_cast<unsigned char>(text[++i]) - 0x80);
      if (letter < kPlain.size()) result += kPlain[letter];
    } else if (text.compare(i, kApostrophe.size(), kApostrophe) == 0) {
      result += '\'';
      i += kApostrophe.size() - 1;
    } else {
      result += text[i];
    }
  }
  return result;
}

std::string WithoutMarks(std::string_view richText) {
  std::string result;
  for (bool inMark = false; const char c : richText) {
    if (c == '<') inMark = true;
    if (!inMark) result += c;
    if (c == '>') inMark = false;
  }
  return result;
}
