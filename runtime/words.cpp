#include "runtime/words.h"

#include <optional>
#include <stdexcept>

#include "runtime/app.h"
#include "runtime/translation.h"

namespace runtime {

namespace {

const PerApp<std::optional<Translation>> italian;  // of each app, as its folder of assets is

const Translation& italianOf(App& app) {
  auto& words = italian.get();
  if (words) return *words;
  words.emplace();
  const std::string& assets = app.options().assetsFolder;
  if (assets.empty()) return *words;  // a small test, which reads English
  try {
    *words = Translation(assets + "/words/it.po");  // unlike emplace, leaves an empty one where this throws
  } catch (const std::runtime_error& error) {
    app.log(error.what());
  }
  return *words;
}

std::string filled(std::string text, std::initializer_list<std::string_view> values) {
  std::size_t at = 0;
  for (const std::string_view value : values) {
    at = text.find("{}", at);
    if (at == text.npos) break;
    text.replace(at, 2, value);
    at += value.size();
  }
  return text;
}

}  // namespace

std::string say(Sentence sentence, std::initializer_list<std::string_view> values) {
  const Words& words = sentence.words;
  App& app = App::current();
  if (app.language() != "Italian" || words.empty()) return inEnglish(sentence, values);
  if (const std::string* translated = italianOf(app).find(words.english(), words.context()))
    return filled(*translated, values);
  app.log(std::string("No Italian words for: ") + words.english());
  return inEnglish(sentence, values);
}

std::string inEnglish(Sentence sentence, std::initializer_list<std::string_view> values) {
  return filled(sentence.words.english(), values);
}

namespace {

// Of a letter that UTF-8 writes in two bytes. Small and capital letters lie in blocks or side by side.
unsigned capital(unsigned c) {
  const auto in = [c](unsigned first, unsigned last) { return c >= first && c <= last; };
  if (in(0xE0, 0xFE) && c != 0xF7) return c - 0x20;  // à to þ, but for the sign ÷
  if (c == 0xFF) return 0x178;                       // ÿ
  if (in(0x139, 0x148) || in(0x179, 0x17E)) return c % 2 == 0 ? c - 1 : c;
  if ((in(0x100, 0x137) && c != 0x131) || in(0x14A, 0x177)) return c & ~1u;  // ı would become shorter
  if (c == 0x3AC) return 0x386;                                              // ά
  if (in(0x3AD, 0x3AF)) return c - 37;                                       // έ ή ί
  if (c == 0x3C2) return 0x3A3;                                              // ς
  if (in(0x3B1, 0x3CB)) return c - 0x20;                                     // α to ϋ
  if (c == 0x3CC) return 0x38C;                                              // ό
  if (in(0x3CD, 0x3CE)) return c - 63;                                       // ύ ώ
  if (in(0x430, 0x44F)) return c - 0x20;                                     // а to я
  if (in(0x450, 0x45F)) return c - 0x50;
  return c;
}

}  // namespace

std::string upper(std::string text) {
  for (std::size_t i = 0; i < text.size(); ++i) {
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(text[at]); };
    if (byte(i) >= 'a' && byte(i) <= 'z') text[i] = char(text[i] - 'a' + 'A');
    if ((byte(i) & 0xE0) != 0xC0 || i + 1 == text.size() || (byte(i + 1) & 0xC0) != 0x80) continue;
    const unsigned letter = capital((byte(i) & 0x1Fu) << 6 | (byte(i + 1) & 0x3Fu));
    text[i] = char(0xC0 | letter >> 6);
    text[++i] = char(0x80 | (letter & 0x3F));
  }
  return text;
}

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  const std::size_t from = text.find_first_not_of(kBlanks);
  return from == text.npos ? std::string_view() : text.substr(from, text.find_last_not_of(kBlanks) + 1 - from);
}

}  // namespace runtime
