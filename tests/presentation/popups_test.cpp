#include "presentation/popups.h"

#include <gtest/gtest.h>

TEST(Popups, KnowMailAddressesThatCanBeAnswered) {
  for (const char* good : {"a@bc.it", "ann@xy.com", "a.b@x-y.de", "ann_b-c@mail.xy.info", "j.d@10.0.0.255"})
    EXPECT_TRUE(isMailAddress(good)) << good;
  for (const char* bad : {"", "ann", "@xy.it", "1@xy.it", "ann@x.com", "ann@host", "ann@xy..it", "ann.@xy.it",
                          "ann@xy.museum", "ann@10.0.0.256", "ann@b@xy.it", "ann b@xy.it"})
    EXPECT_FALSE(isMailAddress(bad)) << bad;
}
