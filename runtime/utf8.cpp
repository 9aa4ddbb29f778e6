/*
 * Reads and writes UTF-8 one character at a time, and counts, cuts and measures text by it.
 * Damaged bytes are read as U+FFFD, one byte each, so a walk through any text gets on and ends.
 * Those walks all rest on `nextCharacter`, which keeps them agreed on where a character begins.
 */
#include "runtime/utf8.h"

namespace runtime {

// `at` must be less than the length of the text. It moves by one byte at once, and by the rest
// only when the whole character has proved valid.
char32_t nextCharacter(std::string_view text, std::size_t& at) {
  constexpr char32_t kReplacement = 0xFFFD;
  const auto first = static_cast<unsigned char>(text[at++]);
  if (first < 0x80) return first;
  const int more = first >= 0xF0 && first < 0xF5   ? 3
                   : first >= 0xE0 && first < 0xF0 ? 2
                   : first >= 0xC2 && first < 0xE0 ? 1
                                                   : 0;
  if (more == 0 || text.size() - at < std::size_t(more)) return kReplacement;
  // Keeps the payload of the first byte: 5 bits with one byte to follow, 4 with two, 3 with three.
  char32_t character = first & (0x3Fu >> more);
  for (int i = 0; i < more; ++i) {
    const auto next = static_cast<unsigned char>(text[at + std::size_t(i)]);
    if ((next & 0xC0) != 0x80) return kReplacement;
    character = character << 6 | (next & 0x3Fu);
  }
  // Rejects characters written longer than needed: E0 81 81 would give 0x41, which is less than
  // 0x800.
  const char32_t smallest = more == 3 ? 0x10000 : more == 2 ? 0x800 : 0x80;
  if (character < smallest || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) return kReplacement;
  at += std::size_t(more);
  return character;
}

// U+20AC, for example, becomes E2 82 AC.
void appendCharacter(std::string& text, char32_t c) {
  const auto tail = [&](int shift) { text += char(0x80 | (c >> shift & 0x3F)); };
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += char(0xC0 | c >> 6);
    tail(0);
  } else if (c < 0x10000) {
    text += char(0xE0 | c >> 12);
    tail(6);
    tail(0);
  } else {
    text += char(0xF0 | c >> 18);
    tail(12);
    tail(6);
    tail(0);
  }
}

std::size_t bytesOfCharacters(std::string_view text, std::size_t count) {
  std::size_t at = 0;
  for (; count > 0 && at < text.size(); --count) nextCharacter(text, at);
  return at;
}

std::string_view firstCharacters(std::string_view text, std::size_t count) {
  return text.substr(0, bytesOfCharacters(text, count));
}

std::size_t characterBefore(std::string_view text, std::size_t at) {
  std::size_t start = 0;
  // A character has at most four bytes. Those of a damaged one count for themselves.
  for (std::size_t from = at < 4 ? 0 : at - 4; from < at; ++from) {
    std::size_t next = from;
    if ((text[from] & 0xC0) != 0x80 && (nextCharacter(text, next), next == at)) return from;
    start = from;
  }
  return start;
}

std::size_t countCharacters(std::string_view text) {
  std::size_t count = 0;
  for (std::size_t at = 0; at < text.size(); ++count) nextCharacter(text, at);
  return count;
}

std::size_t utf16Length(std::string_view text) {
  std::size_t length = 0;
  // Characters from 0x10000 on take a pair of units in UTF-16.
  for (std::size_t at = 0; at < text.size();) length += nextCharacter(text, at) >= 0x10000 ? 2 : 1;
  return length;
}

}  // namespace runtime
