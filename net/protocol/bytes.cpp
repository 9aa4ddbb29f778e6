#include "net/protocol/bytes.h"

#include <bit>
#include <cmath>
#include <cstdlib>
#include <utility>

#include "runtime/utf8.h"

namespace protocol {

namespace {

constexpr std::size_t kLongestText = 32767, kLongestList = 65535;

// Packed numbers: up to 240 in one byte; up to 2287 in two, of which the first is 241 to 248; above that the first one
// tells how many follow.
constexpr std::uint32_t kTwoBytes = 241, kThreeBytes = 2288, kFourBytes = 67824, kFiveBytes = 1u << 24;
constexpr std::uint8_t kTwoFollow = 249, kThreeFollow = 250, kFourFollow = 251;

bool isWithin(Square s, int reach) { return s.x >= -reach && s.x <= reach && s.z >= -reach && s.z <= reach; }

}  // namespace

// --- Writing

void Writer::fixed16(std::uint16_t v) {
  for (int shift = 0; shift < 16; shift += 8) bytes.push_back(std::uint8_t(v >> shift));
}

void Writer::fixed32(std::uint32_t v) {
  for (int shift = 0; shift < 32; shift += 8) bytes.push_back(std::uint8_t(v >> shift));
}

void Writer::packed(std::uint32_t v) {
  const auto put = [this](auto... all) { (bytes.push_back(std::uint8_t(all)), ...); };
  if (v < kTwoBytes) return put(v);
  if (v < kThreeBytes) return put((v - 240) / 256 + 241, v - 240);
  if (v < kFourBytes) return put(kTwoFollow, (v - kThreeBytes) / 256, v - kThreeBytes);
  if (v < kFiveBytes) return put(kThreeFollow, v, v >> 8, v >> 16);
  put(kFourFollow, v, v >> 8, v >> 16, v >> 24);
}

void Writer::field(float v) { fixed32(std::bit_cast<std::uint32_t>(v)); }

void Writer::field(const std::string& text) {
  if (text.size() > kLongestText)
    return fail("a text of " + std::to_string(runtime::utf16Length(text)) + " characters is too long");
  fixed16(std::uint16_t(text.size()));
  bytes.insert(bytes.end(), text.begin(), text.end());
}

void Writer::field(const std::vector<int>& list) {
  if (list.size() > kLongestList) return fail("a list of " + std::to_string(list.size()) + " is too long");
  fixed16(std::uint16_t(list.size()));
  for (const int v : list) field(v);
}

void Writer::field(runtime::Color c) {
  for (const float part : {c.r, c.g, c.b, c.a}) field(part);
}

void Writer::square(Square s, SquareForm form) {
  if (!isWithin(s, form.reach)) return fail("no such square: " + std::to_string(s.x) + ", " + std::to_string(s.z));
  for (const int v : {s.x, s.z}) form.floats ? field(float(v)) : field(v);
}

void Writer::fail(std::string why) {
  if (fault_.empty()) fault_ = std::move(why);
}

// --- Reading

std::uint8_t Reader::next() {
  if (left_.empty()) {
    fail("it ends too early");
    return 0;
  }
  const std::uint8_t byte = left_.front();
  left_ = left_.subspan(1);
  return byte;
}

std::uint16_t Reader::fixed16() {
  const unsigned low = next();
  return std::uint16_t(low | unsigned(next()) << 8);
}

std::uint32_t Reader::fixed32() {
  const std::uint32_t low = fixed16();
  return low | std::uint32_t(fixed16()) << 16;
}

std::uint32_t Reader::packed() {
  const std::uint32_t first = next();
  if (first < kTwoBytes) return first;
  if (first < kTwoFollow) return (first - 241) * 256 + next() + 240;
  if (first == kTwoFollow) {
    const std::uint32_t high = next();
    return high * 256 + next() + kThreeBytes;
  }
  if (first > kThreeFollow) return fixed32();
  const std::uint32_t low = fixed16();
  return low | std::uint32_t(next()) << 16;
}

void Reader::field(float& v) { v = std::bit_cast<float>(fixed32()); }

void Reader::field(std::string& text) {
  const std::size_t size = fixed16();
  if (size > kLongestText || size > left()) return fail("a text of " + std::to_string(size) + " bytes");
  const std::string_view sent(reinterpret_cast<const char*>(left_.data()), size);
  text.clear();
  for (std::size_t at = 0; at < size;) runtime::appendCharacter(text, runtime::nextCharacter(sent, at));
  left_ = left_.subspan(size);
}

void Reader::field(std::vector<int>& list) {
  const std::size_t size = fixed16();
  if (size > left()) return fail("a list of " + std::to_string(size));  // each takes a byte at least
  list.resize(size);
  for (int& v : list) field(v);
}

void Reader::field(runtime::Color& c) {
  for (float* part : {&c.r, &c.g, &c.b, &c.a}) field(*part);
}

void Reader::square(Square& s, SquareForm form) {
  for (int* v : {&s.x, &s.z}) {
    if (!form.floats) {
      field(*v);
      continue;
    }
    float sent = 0;
    field(sent);
    // Before it is made a whole number: that isn't defined for large ones.
    if (!(std::abs(sent) <= float(form.reach)) || sent != std::trunc(sent)) return fail("no such square");
    *v = int(sent);
  }
  if (!isWithin(s, form.reach)) fail("no such square");
}

void Reader::fail(std::string why) {
  if (fault_.empty()) fault_ = std::move(why);
  left_ = {};
}

}  // namespace protocol
