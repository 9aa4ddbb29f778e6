/*
 * Checks the capital letters and the translated texts of the game, and that the Italian file and
 * the sources agree. For the latter, a small reader walks through the source folders and collects
 * the string literals that stand behind certain calls. Their keys are then compared with the table
 * of the file in both directions, so a text without translation fails as well as a translation
 * that no source uses. The reader knows only literals: a text put together at run time isn't
 * found.
 */
#include "runtime/words.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "runtime/app.h"
#include "runtime/translation.h"

namespace {

TEST(Words, CapitalLettersOfEveryAlphabetThatTheFontsHave) {
  // Signs without a capital of their own stay, like "÷" and "ß" here. The final "ς" becomes the
  // ordinary "Σ", and marks inside the text are changed like any other letters.
  const std::pair<std::string, std::string> cases[] = {
      {"Il lavoratore può salire: è ipnotizzato, perché…", "IL LAVORATORE PUÒ SALIRE: È IPNOTIZZATO, PERCHÉ…"},
      {"àéîõüçñøþÿ ÷ß", "ÀÉÎÕÜÇÑØÞŸ ÷ß"},
      {"łódź, žluťoučký, őű, ığİ", "ŁÓDŹ, ŽLUŤOUČKÝ, ŐŰ, ıĞİ"},
      {"Ἀθηνᾶ: άέήίόύώ ϊϋ ως", "ἈΘΗΝᾶ: ΆΈΉΊΌΎΏ ΪΫ ΩΣ"},  // the old accents stay
      {"ёлка Щука", "ЁЛКА ЩУКА"},
      {"</size=110> 東京 a\xC3", "</SIZE=110> 東京 A\xC3"},  // a letter cut in two stays as it is
  };
  for (const auto& [text, capitals] : cases) EXPECT_EQ(runtime::upper(text), capitals);
}

TEST(Words, InThePlayersLanguage) {
  runtime::App app({.assetsFolder = PROJECT_FOLDER "/assets"});
  // A value that is filled in isn't searched for gaps again, so the "{}" inside "a{}b" stays as it
  // is.
  EXPECT_EQ(runtime::say("{} wins: {}", {"Pan", "a{}b"}), "Pan wins: a{}b");
  app.setLanguage("Italian");
  EXPECT_EQ(runtime::say("UNDO"), "ANNULLA");
  EXPECT_EQ(runtime::say("{} wins: {}", {"Pan", "a{}b"}), "Vince Pan: a{}b");
}

TEST(Words, WithoutTheFileAreEnglishAndItIsToldOnce) {
  runtime::App app({.assetsFolder = "/nowhere"});
  app.setLanguage("Italian");
  EXPECT_EQ(runtime::say("UNDO"), "UNDO");
  EXPECT_EQ(runtime::say("{} wins: {}", {"Pan", "Ares"}), "Pan wins: Ares");
  const auto tells = [](const std::string& line) { return line.ends_with("can't be read"); };
  // Two texts are asked for, but the missing file is told of once and not for each text.
  EXPECT_EQ(std::ranges::count_if(app.logLines(), tells), 1);
}

// --- The texts of the sources: literals behind say(, inEnglish( and Words(

void skipBlanks(std::string_view& code) { code.remove_prefix(std::min(code.find_first_not_of(" \t\n"), code.size())); }

// Literals side by side are one, as the compiler reads them. Nothing, where none stands here.
std::string takeLiteral(std::string_view& code) {
  std::string text;
  for (skipBlanks(code); code.starts_with('"'); skipBlanks(code)) {
    std::size_t i = 1;
    for (; i < code.size() && code[i] != '"'; ++i)
      text += code[i] != '\\' ? code[i] : code[++i] == 'n' ? '\n' : code[i];
    // Skips the closing quote too. Where the text ends without one, the minimum keeps the step
    // within what is left.
    code.remove_prefix(std::min(i + 1, code.size()));
  }
  return text;
}

void addTexts(const std::filesystem::path& file, std::set<std::string>& found) {
  std::ostringstream source;
  source << std::ifstream(file).rdbuf();
  const std::string all = source.str();
  for (const std::string_view before : {"say(", "inEnglish(", "Words("})
    for (std::size_t at = 0; (at = all.find(before, at)) != all.npos;) {
      // Moves `at` behind the opening bracket, so the next search starts beyond this find and the
      // loop comes to an end.
      std::string_view code = std::string_view(all).substr(at += before.size());
      const std::string english = takeLiteral(code);
      std::string context;
      // A second literal is the context and becomes part of the key. In say("{} wins", {"Pan"}) a
      // brace follows the comma, so the context stays empty.
      if (code.starts_with(',')) code.remove_prefix(1), context = takeLiteral(code);
      if (!english.empty()) found.insert(runtime::Translation::key(english, context));
    }
}

std::set<std::string> textsOfTheSources() {
  std::set<std::string> found;
  addTexts(PROJECT_FOLDER "/main.cpp", found);
  // A folder with texts has to be listed here, or its translations count as unused below. If one
  // of these is missing, the iterator throws and the test fails.
  for (const char* room : {"app", "match", "net", "presentation", "scenes", "tools"})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(std::string(PROJECT_FOLDER "/") + room))
      if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h") addTexts(entry.path(), found);
  return found;
}

TEST(Words, TheFileHasEachTextOfTheGameAndNoOther) {
  const runtime::Translation italian(PROJECT_FOLDER "/assets/words/it.po");
  const std::set<std::string> texts = textsOfTheSources();
  // If the search found next to nothing, the loop below would pass with hardly a check; this lower
  // bound prevents that.
  EXPECT_GT(texts.size(), 300u);
  for (const std::string& text : texts) {
    const auto row = italian.table().find(text);
    EXPECT_TRUE(row != italian.table().end()) << "it.po lacks: " << text;
    if (row == italian.table().end()) continue;
    const auto gaps = [](std::string_view words) {
      int count = 0;
      for (std::size_t at = 0; (at = words.find("{}", at)) != words.npos; ++at) ++count;
      return count;
    };
    EXPECT_FALSE(row->second.empty()) << text;
    // Each gap takes one value, so a translation with more or fewer gaps than the English text
    // would lose a value or show an empty gap.
    EXPECT_EQ(gaps(text), gaps(row->second)) << text;
  }
  for (const auto& [text, translated] : italian.table())
    EXPECT_TRUE(texts.contains(text)) << "nobody says any more: " << text;
}

}  // namespace
