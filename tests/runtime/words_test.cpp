#include "runtime/words.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <sstream>

#include "runtime/app.h"
#include "runtime/translation.h"

namespace {

TEST(Words, CapitalLettersOfEveryAlphabetThatTheFontsHave) {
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
  EXPECT_EQ(runtime::say("{} wins: {}", {"Pan", "a{}b"}), "Pan wins: a{}b");
  app.setLanguage("Italian");
  EXPECT_EQ(runtime::say("UNDO"), "ANNULLA");
  EXPECT_EQ(runtime::say("{} wins: {}", {"Pan", "a{}b"}), "Vince Pan: a{}b");
}

// The texts of the sources, read as the compiler reads them: literals side by side are one.
std::set<std::string> textsOfTheSources() {
  const std::string literal = R"re("((?:[^"\\]|\\.)*)")re", literals = "(" + literal + R"((?:\s*)" + literal + ")*)";
  const std::regex text(R"(\b(?:say|inEnglish|Words(?:\s+\w+)?)\(\s*)" + literals + R"((?:,\s*)" + literal + ")?"),
      one(literal);
  std::set<std::string> found;
  const auto read = [&](const std::filesystem::path& file) {
    std::ostringstream source;
    source << std::ifstream(file).rdbuf();
    const std::string all = source.str();
    for (std::sregex_iterator at(all.begin(), all.end(), text), end; at != end; ++at) {
      const std::string written = (*at)[1].str();
      std::string english;
      for (std::sregex_iterator part(written.begin(), written.end(), one), last; part != last; ++part) {
        const std::string letters = (*part)[1].str();
        for (std::size_t i = 0; i < letters.size(); ++i)
          english += letters[i] != '\\' ? letters[i] : letters[++i] == 'n' ? '\n' : letters[i];
      }
      if (!english.empty()) found.insert(runtime::Translation::key(english, (*at)[4].str()));
    }
  };
  read(PROJECT_FOLDER "/main.cpp");
  for (const char* room : {"app", "match", "net", "presentation", "scenes", "tools"})
    for (const auto& entry : std::filesystem::recursive_directory_iterator(std::string(PROJECT_FOLDER "/") + room))
      if (entry.path().extension() == ".cpp" || entry.path().extension() == ".h") read(entry.path());
  return found;
}

TEST(Words, TheFileHasEachTextOfTheGameAndNoOther) {
  const runtime::Translation italian(PROJECT_FOLDER "/assets/words/it.po");
  const std::set<std::string> texts = textsOfTheSources();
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
    EXPECT_EQ(gaps(text), gaps(row->second)) << text;
  }
  for (const auto& [text, translated] : italian.table())
    EXPECT_TRUE(texts.contains(text)) << "nobody says any more: " << text;
}

}  // namespace
