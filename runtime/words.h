// Words that the player reads. Code has the English ones, assets/words/it.po the Italian.
//
//   message->text = say("YOU EARNED {} GLORY!", {number});
//   constexpr Row kRows[] = {{Step::Move, Words("MOVE")}, …};   // in tables; later say(row.words)
//
// Nothing else makes a text for players, so a test reads the sources and finds what the file lacks or has too much.
// Whole sentences, never pieces: other languages have another order.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

namespace runtime {

// A literal. `context` tells two uses of the same English words apart.
class Words {
 public:
  constexpr Words() = default;  // nothing is said
  explicit consteval Words(const char* english, const char* context = "") : english_(english), context_(context) {}
  constexpr const char* english() const { return english_; }
  constexpr const char* context() const { return context_; }
  constexpr bool empty() const { return *english_ == 0; }
  bool operator==(const Words&) const = default;

 private:
  const char *english_ = "", *context_ = "";
};

struct Sentence {
  consteval Sentence(const char* english) : words(english) {}
  constexpr Sentence(const Words& w) : words(w) {}
  Words words;
};

// In the language of the running app; `{}` stands for the next of the values. A widget whose text stays follows a
// change of the language by itself when it is given Words (scenes/parts.h).
std::string say(Sentence, std::initializer_list<std::string_view> values = {});
std::string inEnglish(Sentence, std::initializer_list<std::string_view> values = {});  // for the developers' log

// In capital letters, whatever the alphabet of Europe: "può" gives "PUÒ". The text keeps its length in bytes.
std::string upper(std::string text);

std::string_view trimmed(std::string_view text);  // without blanks and line ends around it

}  // namespace runtime
