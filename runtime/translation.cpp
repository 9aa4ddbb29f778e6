/*
 * Loads a table of translations from a text file and looks texts up by their English words and an
 * optional context. The constructor gathers one entry over several lines and stores it when the
 * next begins or the file ends. A line it can't understand ends the whole load with an exception.
 */
#include "runtime/translation.h"

#include <fstream>
#include <stdexcept>

namespace runtime {

// The byte 4 parts context and text, so the same words with and without a context are two entries.
// Storing and finding must build the same key.
std::string Translation::key(std::string_view english, std::string_view context) {
  return context.empty() ? std::string(english) : std::string(context) + '\4' + std::string(english);
}

const std::string* Translation::find(std::string_view english, std::string_view context) const {
  const auto row = context.empty() ? table_.find(english) : table_.find(key(english, context));
  return row == table_.end() ? nullptr : &row->second;
}

Translation::Translation(const std::string& fileName) {
  std::ifstream file(fileName);
  if (!file) throw std::runtime_error(fileName + " can't be read");
  std::string context, english, translated, line;
  std::string* now = nullptr;  // the text that a line of quotes belongs to
  const auto keep = [&] {
    if (!english.empty() && !table_.emplace(key(english, context), translated).second)
      throw std::runtime_error(fileName + ": \"" + english + "\" stands twice");
    context.clear(), english.clear(), translated.clear();
  };
  for (int number = 1; std::getline(file, line); ++number) {
    if (line.empty() || line[0] == '#') continue;
    const std::size_t quote = line.find('"');
    const std::string_view word = std::string_view(line).substr(0, quote);
    // A `msgid` behind a `msgctxt` still belongs to that entry; only behind a `msgstr` does it
    // begin a new one.
    if (word == "msgctxt " || (word == "msgid " && now == &translated)) keep();
    // A line that starts with its quote has no word and goes on with the text before it.
    if (!word.empty())
      now = word == "msgctxt " ? &context : word == "msgid " ? &english : word == "msgstr " ? &translated : nullptr;
    if (!now || quote == line.npos || line.size() < quote + 2 || line.back() != '"')
      throw std::runtime_error(fileName + ":" + std::to_string(number) + " isn't understood");
    for (std::size_t i = quote + 1; i + 1 < line.size(); ++i)
      *now += line[i] != '\\' ? line[i] : line[++i] == 'n' ? '\n' : line[i];
  }
  keep();
}

}  // namespace runtime
