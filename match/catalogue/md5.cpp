#include "match/catalogue/md5.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {

using Digest = std::array<std::uint32_t, 4>;

const std::array<std::uint32_t, 64> kSines = [] {
  std::array<std::uint32_t, 64> sines{};
  for (int i = 0; i < 64; ++i) sines[i] = std::uint32_t(std::floor(std::abs(std::sin(i + 1.0)) * 4294967296.0));
  return sines;
}();
constexpr int kShifts[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};

void addBlock(Digest& digest, const char* block) {
  std::uint32_t words[16];
  for (int i = 0; i < 16; ++i) {
    words[i] = 0;
    for (int b = 3; b >= 0; --b) words[i] = words[i] << 8 | std::uint8_t(block[4 * i + b]);
  }
  auto [a, b, c, d] = digest;
  for (int i = 0; i < 64; ++i) {
    std::uint32_t mixed = 0;
    int word = 0;
    switch (i / 16) {
      case 0:
        mixed = (b & c) | (~b & d), word = i;
        break;
      case 1:
        mixed = (d & b) | (~d & c), word = (5 * i + 1) % 16;
        break;
      case 2:
        mixed = b ^ c ^ d, word = (3 * i + 5) % 16;
        break;
      case 3:
        mixed = c ^ (b | ~d), word = 7 * i % 16;
        break;
    }
    const std::uint32_t turned = std::rotl(a + mixed + kSines[i] + words[word], kShifts[i / 16][i % 4]);
    a = d;
    d = c;
    c = b;
    b += turned;
  }
  digest = {digest[0] + a, digest[1] + b, digest[2] + c, digest[3] + d};
}

}  // namespace

std::string Md5(std::string_view text) {
  Digest digest = {0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
  const std::uint64_t bits = std::uint64_t(text.size()) * 8;
  for (; text.size() >= 64; text.remove_prefix(64)) addBlock(digest, text.data());

  std::string last(text);  // one or two blocks: the rest, a mark, zeros, the length
  last += '\x80';
  last.resize(last.size() <= 56 ? 56 : 120);
  for (int i = 0; i < 8; ++i) last += char(bits >> 8 * i);
  for (std::size_t i = 0; i < last.size(); i += 64) addBlock(digest, last.data() + i);

  std::string out;
  for (const std::uint32_t word : digest) {
    for (int i = 0; i < 8; ++i) out += "0123456789abcdef"[word >> (8 * (i / 2) + (i % 2 ? 0 : 4)) & 15];
  }
  return out;
}
