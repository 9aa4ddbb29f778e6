#include "match/catalogue/letters.h"

namespace {

// The accented letters follow ASCII in one block: capitals first, the small ones 32 places later.
constexpr char kBlock = char(0xC3);
constexpr unsigned kFirst = 0x80, kSmall = 0xA0, kTimes = 0x97, kSharpS = 0x9F, kDivided = 0xB7, kLast = 0xBE;
constexpr std::string_view kPlain = "AAAAAAACEEEEIIIIDNOOOOO*OUUUUYTS";

bool isSmall(unsigned letter) { return letter >= kSmall && letter <= kLast && letter != kDivided; }

template <class Accented>
std::string inCapitals(std::string_view utf8, Accented add) {
  std::string result;
  for (std::size_t i = 0; i < utf8.size(); ++i) {
    const char c = utf8[i];
    if (c >= 'a' && c <= 'z')
      result += char(c - 'a' + 'A');
    else if (c == kBlock && i + 1 < utf8.size())
      add(result, static_cast<unsigned char>(utf8[++i]));
    else
      result += c;
  }
  return result;
}

}  // namespace

std::string UpperCase(std::string_view utf8) {
  return inCapitals(utf8, [](std::string& result, unsigned letter) {
    result += kBlock;
    result += char(isSmall(letter) ? letter - (kSmall - kFirst) : letter);
  });
}

std::string PlainLetters(std::string_view utf8) {
  std::string result = inCapitals(utf8, [](std::string& plain, unsigned letter) {
    if (isSmall(letter)) letter -= kSmall - kFirst;
    if (letter >= kFirst && letter <= kSharpS && letter != kTimes) plain += kPlain[letter - kFirst];
  });
  for (const std::string_view curved : {"’", "‘"})
    for (std::size_t at = 0; (at = result.find(curved, at)) != std::string::npos;)
      result.replace(at, curved.size(), "'");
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
