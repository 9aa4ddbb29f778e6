// Bytes of a message: numbers take as few as they need, texts and lists begin with their length.
//
// Both sides remember what went wrong first and do nothing from then on: ask `fault()` at the end.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "match/model/square.h"
#include "runtime/math.h"

namespace protocol {

// A square travels as two whole numbers or as two floats. It is at most `reach` from the middle, or from the worker.
struct SquareForm {
  bool floats;
  int reach;
};

class Writer {
 public:
  void fixed16(std::uint16_t);
  void fixed32(std::uint32_t);
  void packed(std::uint32_t);

  void field(int v) { packed(static_cast<std::uint32_t>(v)); }
  void field(float);
  void field(bool v) { bytes.push_back(v); }
  void field(const std::string&);
  void field(const std::vector<int>&);
  void field(runtime::Color);
  void square(Square, SquareForm);

  const std::string& fault() const { return fault_; }

  std::vector<std::uint8_t> bytes;

 private:
  void fail(std::string why);
  std::string fault_;
};

// Reads whatever a stranger has sent.
class Reader {
 public:
  explicit Reader(std::span<const std::uint8_t> bytes) : left_(bytes) {}

  std::uint16_t fixed16();
  std::uint32_t fixed32();
  std::uint32_t packed();

  void field(int& v) { v = static_cast<int>(packed()); }
  void field(float&);
  void field(bool& v) { v = next() == 1; }
  void field(std::string&);  // what is no UTF-8 in it reads as U+FFFD
  void field(std::vector<int>&);
  void field(runtime::Color&);
  void square(Square&, SquareForm);

  std::size_t left() const { return left_.size(); }
  const std::string& fault() const { return fault_; }

 private:
  std::uint8_t next();
  void fail(std::string why);

  std::span<const std::uint8_t> left_;
  std::string fault_;
};

}  // namespace protocol
