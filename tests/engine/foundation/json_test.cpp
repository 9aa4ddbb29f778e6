#include "engine/foundation/json.h"

#include <gtest/gtest.h>

namespace orvu {
namespace {

using namespace JSONUtilities;

std::string compact(const std::string& text) { return toJSONString(JSONParser(text).nextValue()); }

TEST(JsonReader, ReadsLeniently) {
  const std::pair<const char*, const char*> cases[] = {
      {"{}", "{}"},
      {" [ ,1,2,] ", "[1,2]"},
      {"[1 2]", "[1,2]"},
      {"1 2", "1"},
      {"{} and more", "{}"},
      {"{\"a\":1 \"b\":2,,\"a\":3}", R"({"a":3,"b":2})"},
      {"[true,false,null,trueish]", nullptr},
      {"[true false null]", "[true,false,null]"},
      {"\u00a0-12", "-12"},
      {"0x1e", "30"},
      {"0xffffffffffffffff", "-1"},
      {"9223372036854775807", "9223372036854775807"},
      {"1E5", "100000"},
      {"-0.5", "-0.5"},
      {"0.1234567890123456789", "0.123456789012346"},
      {"1e-400", "0"},
      {R"("a\u0041\n\t\/")", "\"aA\n\t/\""},
      {R"("\ud83d\ude00 \ud83d.")", "\"😀 \uFFFD.\""},
      {"\"raw\n\tline\"", "\"raw\n\tline\""},
  };
  for (const auto& [text, expected] : cases) {
    SCOPED_TRACE(text);
    if (expected) {
      EXPECT_EQ(compact(text), expected);
    } else {
      EXPECT_THROW(compact(text), JSONParserException);
    }
  }
}

TEST(JsonReader, SaysWhatIsWrongAndWhere) {
  const std::pair<std::string, const char*> cases[] = {
      {"[1 x]", "Found unexpected x at 4. Context: [1 x###]EOF"},
      {"{\"a\" 1}", "Expected :, found 1 at 6. Context: {\"a\" 1###}EOF"},
      {"{1", "Expected a key, found 1 at 2. Context: {1"},
      {"  ", "Found unexpected  end of file  at 2. Context:   "},
      {"+1", "Found unexpected + at 1. Context: +###1EOF"},
      {"tru", "Expected true, found something else. Context: tru"},
      {"\"\\q\"", "Found unexpected escape code q at 3. Context: \"\\q###\"EOF"},
      {"\"\\u12G4\"", "Expected 4 hexadecimal digits after \\u but found G at 6. Context: \"\\u12G###4\"|EOF"},
      {"1.2.3", "Tried to parse 1.2.3 as number at 5. Context: 1.2.3"},
      {"12abc]", "Tried to parse 12abc as number at 5. Context: 12abc###]EOF"},
      {"-0x1", "Tried to parse -0x1 as number at 4. Context: -0x1"},
      {R"(["ééééééééééééééééééééééééé" ? )" + std::string(30, '-'),
       "Found unexpected ? at 30. Context: ...ééééééééééééééééé\" ?### -------------------..."},
  };
  for (const auto& [text, message] : cases) {
    SCOPED_TRACE(text);
    try {
      JSONParser(text).nextValue();
      ADD_FAILURE() << "was read";
    } catch (const JSONParserException& e) {
      EXPECT_STREQ(e.what(), message);
    }
  }
}

TEST(JsonReader, StopsAtBrokenEndlessAndHugeText) {
  for (const char* text : {"", "[1", "{\"a\":1", "\"ab", "\"ab\\", "\"\\u00", "{\"a\"", "{\"a\":", "n"}) {
    EXPECT_THROW(JSONParser(text).nextValue(), JSONParserException) << text;
  }
  for (const char* text : {"99999999999999999999", "1e30", "0x12345678901234567"}) {
    EXPECT_THROW(JSONParser(text).nextValue(), std::out_of_range) << text;
  }
  const auto nested = [](int depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_EQ(compact(nested(500)), nested(500));
  EXPECT_THROW(compact(nested(501)), JSONParserException);
  EXPECT_THROW(compact(std::string(1000000, '[')), JSONParserException);
  EXPECT_TRUE(stringToJSON("[1,").isNull());
  EXPECT_EQ(stringToMap("[1]"), nullptr);
}

TEST(Json, WritesWhatItReads) {
  const Map tree = map({{"a", 1}, {"b", list({true, "x"})}, {"c", map()}});
  EXPECT_EQ(objectToString(tree), "\n{\n\t\"a\":1,\n\t\"b\":\n\t[\n\ttrue,\n\t\"x\"\n\t],\n\t\"c\":\n\t{\n\t}\n}");

  const Map settings = map({{"int", -8},
                            {"whole", 5.0},
                            {"small", 0.00001},
                            {"large", 1e20},
                            {"none", nullptr},
                            {"endless", std::numeric_limits<double>::infinity()},
                            {"text", "a \"b\" \\ c/d\n\t\r\b\f é"}});
  const Value back = stringToJSON(objectToString(settings));
  EXPECT_EQ(toJSONString(back),
            "{\"int\":-8,\"whole\":5,\"small\":1E-05,\"large\":1E+20,\"none\":null,\"endless\":null,"
            "\"text\":\"a \"b\" \\ c/d\n\t\r\b\f é\"}");
  EXPECT_EQ(findInt(back, "int", 0), -8);
  EXPECT_EQ(findDouble(back, "whole", 0), 5.0);
  EXPECT_EQ(findDouble(back, "large", 0), 1e20);
  EXPECT_FALSE(findBoolean(back, "int", false));
}

TEST(Json, LooksUpByKindAnywhereInTheTree) {
  const Map tree = map({{"size", nullptr},
                        {"world", map({{"numPlayers", 2}, {"size", 8}, {"name", "inner"}})},
                        {"list", list({1, map({{"deep", 3.0}})})},
                        {"name", "outer"}});
  EXPECT_EQ(findInt(tree, "numPlayers", 0), 2);
  EXPECT_EQ(findInt(tree, "size", 5), 5) << "the map's own null ends the search";
  EXPECT_EQ(findString(tree, "name", ""), "outer");
  EXPECT_EQ(findDouble(tree, "deep", 0), 3.0);
  EXPECT_EQ(findInt(tree, "deep", 7), 7) << "a double is no int";
  EXPECT_EQ(findDouble(tree, "numPlayers", 0.5), 0.5) << "an int is no double";
  EXPECT_EQ(findLong(tree, "numPlayers", 0), 2);

  const Map defaults = map({{"numPlayers", 9}, {"depth", 4}, {"text", "t"}});
  EXPECT_EQ(findInt(tree, "numPlayers", defaults), 2);
  EXPECT_EQ(findInt(tree, "depth", defaults), 4);
  EXPECT_EQ(findString(tree, "text", defaults), "t");
  EXPECT_THROW(findInt(tree, "unknown", defaults), std::out_of_range);
  EXPECT_THROW(findInt(tree, "text", defaults), std::bad_variant_access);

  const Value numbers = stringToJSON(R"({"big":5000000000,"half":0.5,"five":5.0})");
  EXPECT_EQ(findInt(numbers, "big", -1), -1);
  EXPECT_EQ(findLong(numbers, "big", -1), 5000000000);
  EXPECT_EQ(findInt(numbers, "half", -1), -1);
  EXPECT_EQ(findInt(numbers, "five", -1), 5);

  EXPECT_EQ(findTexts(tree, "name"), std::vector<std::string>{"outer"});
  EXPECT_EQ(findTexts(tree, "unknown"), std::nullopt);
  EXPECT_THROW(findTexts(tree, "list"), std::bad_variant_access);
  EXPECT_EQ(findList(tree, "unknown", map({{"unknown", list({1, 2})}}))->size(), 2u);
}

TEST(Json, FollowsPathsAndEditsInPlace) {
  const Map tree = map({{"a", map({{"b", 1}, {"k", 2}})}, {"k", 3}, {"list", list({map({{"b", 4}})})}});
  EXPECT_EQ(toJSONString(objectFromPath(tree, "a.b")), "1");
  EXPECT_EQ(toJSONString(objectFromPath(tree, "a\\b")), "1");
  EXPECT_TRUE(objectFromPath(tree, "list.b").isNull());
  EXPECT_TRUE(objectFromPath(tree, "a..b").isNull());
  EXPECT_THROW(objectFromPath(tree, "a.b", map()), std::runtime_error);
  EXPECT_EQ(toJSONString(objectFromPath(tree, "x.y", map({{"x.y", 5}}))), "5");

  const Value copy = deepCopy(tree);
  EXPECT_TRUE(setParameter(tree, "k", 7));
  EXPECT_FALSE(setParameter(tree, "unknown", 7));
  EXPECT_EQ(toJSONString(tree), R"({"a":{"b":1,"k":2},"k":7,"list":[{"b":4}]})");
  EXPECT_EQ(findInt(copy, "k", 0), 3);
}

TEST(Json, MergesTheChildOverTheParent) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"[true,\"b\",\"c\"]", "[\"x\"]", R"(["x","b","c"])"},
      {"[true]", "[\"x\",\"y\"]", R"(["x","y"])"},
      {R"({"a":"1","b":{"c":"2"}})", R"({"d":"3","b":{"c":"4","e":"5"}})",
       R"({"a":"1","b":{"c":"4","e":"5"},"d":"3"})"},
      {R"({"a":"1"})", "[]", "[]"},
      {R"({"a":"1"})", R"({"a":null})", R"({"a":null})"},
  };
  for (const auto& [parent, child, expected] : cases) {
    EXPECT_EQ(toJSONString(mergeRecurse(stringToJSON(parent), stringToJSON(child))), expected);
  }
  EXPECT_THROW(mergeRecurse(1, 2.0), std::runtime_error);
}

}  // namespace
}  // namespace orvu
