#include "runtime/words.h"

#include <gtest/gtest.h>

#include "runtime/app.h"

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
  runtime::App app;
  EXPECT_EQ(runtime::localized("UNDO", "ANNULLA"), "UNDO");
  app.setLanguage("Italian");
  EXPECT_EQ(runtime::localized("UNDO", "ANNULLA"), "ANNULLA");
}

}  // namespace
