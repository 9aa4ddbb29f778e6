#include "presentation/popups.h"

#include <gtest/gtest.h>

TEST(Popups, KnowMailAddressesThatCanBeAnswered) {
  for (const char* good : {"a@bc.it", "ann+games@example.org", "max@firma.online", "me@1und1.de", "a.b@x-y.de",
                           "ann@xy.museum", "1@x.com", "j.d@10.0.0.255"})
    EXPECT_TRUE(canBeAnswered(good)) << good;
  for (const char* bad : {"", "ann", "@xy.it", "ann@", "ann@host", "ann@host.", "ann@example.org.", "ann@.it",
                          "a.b@host", "ann@b@xy.it", "ann b@xy.it", "ann@xy.it\nBcc:all@xy.it"})
    EXPECT_FALSE(canBeAnswered(bad)) << bad;
}
