/*
 * Checks the JSON reader and writer, the Value they exchange and the TryGet functions that callers
 * use on top of it. Most parser tests send a text through reading and writing at once, so one
 * comparison covers both directions. Value converts strictly, whereas the TryGet functions accept
 * more kinds and take a policy for what happens when a key is missing or unfit.
 */
#include "platform/base/json.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/base/json_tools.h"
#include "support/log_lines.h"

namespace base {
namespace {

// Gives "refused" for a text that cannot be parsed, which no written JSON can equal because it
// would need quotes.
std::string Rewritten(std::string_view text, JsonRules rules = JsonRules::Strict) {
  std::optional<Value> value = ParseJson(text, rules);
  return value ? WriteJson(*value) : "refused";
}

std::string Nested(int levels) { return std::string(levels, '[') + std::string(levels, ']'); }

TEST(Json, ReadsAndWritesValues) {
  struct {
    std::string text, written;
  } cases[] = {
      {R"( { "b" : [ 1 , -2.5e-3, true ] , "a":{}, "b2":null } )", R"({"b":[1,-0.0025,true],"a":{},"b2":null})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
      {"1e3", "1000"},
      {"0.1", "0.1"},
      {"9007199254740993", "9007199254740993"},
      {"-9223372036854775808", "-9223372036854775808"},
      {"1e300", "1e+300"},
      {R"("\u0041\t\/\u00e9é\ud83c\udfc8🏈")", R"("A\t/\u00e9\u00e9\ud83c\udfc8\ud83c\udfc8")"},
      {R"("\ud83c\u0041")", R"("\ufffdA")"},
      {Nested(64), Nested(64)},
  };
  for (const auto& [text, written] : cases) EXPECT_EQ(Rewritten(text), written) << text;
}

TEST(Json, RefusesWhatIsNoJson) {
  for (std::string_view text :
       {"",           " ",         "tru",         "01",     "1.",       ".5",       "+1",
        "-",          "1e",        "1e999",       "0x10",   "NaN",      "[1,]",     "[,1]",
        "[1 2]",      "[1:2]",     "[1",          "{",      "{\"a\"",   "{\"a\":",  "{\"a\" 1}",
        "{\"a\":1,}", "{a:1}",     "{\"a\":}",    "]",      "1 2",      "\"a",      "\"\\",
        "\"\\q\"",    "\"\\u12\"", "\"\\u12g4\"", "\"\n\"", "\"\xff\"", "\"\xc3\"", "\"\xed\xa0\x80\""}) {
    EXPECT_EQ(Rewritten(text), "refused") << text;
  }
  // 64 levels are read above and 65 are refused.
  EXPECT_EQ(Rewritten(Nested(65)), "refused");
  EXPECT_EQ(Rewritten(std::string(1'000'000, '['), JsonRules::Lenient), "refused");
}

// Empty places between commas vanish and text after the end is ignored. A broken value counts as
// null or 0 inside an object, but the same "tru" in a list refuses the whole text. An unknown
// escape disappears with its letter, so a\qb gives ab.
TEST(Json, ForgivesPeople) {
  struct {
    std::string text, written;
  } cases[] = {
      {"[1,,2,] and more", "[1,2]"},  {"{,\"a\":tru \"b\":,\"c\":12abc}", R"({"a":null,"b":null,"c":0})"},
      {"\"a\\qb\nc\"", R"("ab\nc")"}, {"[1:2]", "refused"},
      {"{\"a\" 1}", "refused"},       {"[1, tru]", "refused"},
      {"{\"a\":", "refused"},         {"", "refused"},
  };
  for (const auto& [text, written] : cases) EXPECT_EQ(Rewritten(text, JsonRules::Lenient), written) << text;
}

// Every cut and every changed byte of a text is either refused or gives a value that can be written and read again.
TEST(Json, SurvivesDamage) {
  const std::string good = R"({"name":"\u00e9\ud83c\udfc8é","list":[1,-2.5e3,[true,false,null],{}],"last":"a\\b"})";
  for (JsonRules rules : {JsonRules::Strict, JsonRules::Lenient}) {
    for (std::size_t i = 0; i < good.size(); ++i) {
      // Every cut lacks the closing brace, so even the lenient rules must refuse it.
      EXPECT_EQ(Rewritten(std::string(good, 0, i), rules), "refused") << i;
      for (int byte = 0; byte < 256; ++byte) {
        std::string damaged = good;
        damaged[i] = static_cast<char>(byte);
        std::string once = Rewritten(damaged, rules);
        if (once != "refused") {
          // The second reading uses the strict rules, so whatever the lenient ones let through
          // must come out as proper JSON.
          ASSERT_EQ(Rewritten(once), once) << damaged;
        }
      }
    }
  }
}

// Brackets and commas inside a text are left alone. The formatter also takes text that is no valid
// JSON: closing brackets without an opening one do not push the indentation below zero.
TEST(Json, IndentsAndMinifiesOutsideOfTexts) {
  std::string text = R"({"a":["}, {",2],"b\"":3})";
  EXPECT_EQ(FormatJson(text), "{\n    \"a\":[\n        \"}, {\",\n        2\n    ],\n    \"b\\\"\":3\n}");
  EXPECT_EQ(MinifyJson(FormatJson(text)), text);
  EXPECT_EQ(FormatJson("]]{"), "\n]\n]{\n    ");
}

TEST(Value, CopiesShareListsAndMapsUntilCloned) {
  Value map = *ParseJson(R"({"card":{"level":1}})");
  Value copy = map, clone = map.Clone();
  copy.Find("card")->Set("level", 2);
  EXPECT_EQ(WriteJson(map), R"({"card":{"level":2}})");
  EXPECT_EQ(WriteJson(clone), R"({"card":{"level":1}})");
}

// Erasing the even keys leaves 500 odd ones, and key4 comes back as entry 501. It goes to the end,
// since an erased key does not keep its old place.
TEST(Value, LargeMapsKeepTheirOrderAndFindEveryKey) {
  Value map;
  for (int i = 0; i < 1000; ++i) map.Set("key" + std::to_string(i), i);
  for (int i = 0; i < 1000; i += 2) map.Erase("key" + std::to_string(i));
  map.Set("key4", "again");
  ASSERT_EQ(map.Entries().size(), 501u);
  EXPECT_EQ(map.Entries()[1].first, "key3");
  EXPECT_EQ(map.Entries().back().first, "key4");
  for (int i = 1; i < 1000; i += 2) ASSERT_EQ(map["key" + std::to_string(i)].As<int>(), i);
  // A missing key gives an empty value that can be asked for a key again, so lookups may be
  // chained.
  EXPECT_TRUE(map["key2"]["missing"].IsNone());
}

// A double passes as an integer when it is whole and in range: 5.0 does, 2.5 and 1e300 do not.
// Booleans and texts are not converted here.
TEST(Value, GivesOnlyNumbersThatFit) {
  EXPECT_EQ(Value(5.0).As<std::uint8_t>(), 5);
  EXPECT_EQ(Value(256).As<std::uint8_t>(), std::nullopt);
  EXPECT_EQ(Value(2.5).As<int>(), std::nullopt);
  EXPECT_EQ(Value(-1).As<std::uint64_t>(), std::nullopt);
  EXPECT_EQ(Value(1e300).As<std::int64_t>(), std::nullopt);
  EXPECT_EQ(Value(1e300).As<float>(), std::nullopt);
  EXPECT_EQ(Value(NAN).As<int>(), std::nullopt);
  EXPECT_EQ(Value(true).As<int>(), std::nullopt);
  EXPECT_EQ(Value("5").As<double>(), std::nullopt);
}

// The gap at 2 gives the enum test below a number without a name.
enum class Rarity { Common, Rare = 3 };

TEST(JsonTools, ConvertsAsCallersExpect) {
  Value map =
      *ParseJson(R"({"five":5,"half":2.5,"half3":3.5,"big":3000000000,"id":9007199254740993,"text":" 12 ","no":null,
                            "yes":true,"rare":"Rare","low":"rare","three":"3","two":"2","place":{"x":1,"y":2.5},"list":[1]})");
  auto nothing = EOnNotFound::Nothing;
  // Tells success from failure in one number: a failed call leaves the default -7, which comes
  // back as -70.
  auto number = [&](std::string_view key) {
    std::int32_t value = -1;
    return TryGetInt(map, key, value, nothing, -7) ? value : value * 10;
  };
  EXPECT_EQ(number("five"), 5);
  // Halves go to the even neighbour, so 2.5 gives 2 while 3.5 gives 4.
  EXPECT_EQ(number("half"), 2);
  EXPECT_EQ(number("half3"), 4);
  EXPECT_EQ(number("text"), 12);
  EXPECT_EQ(number("yes"), 1);
  // A null counts as found and gives 0, unlike a missing key.
  EXPECT_EQ(number("no"), 0);
  for (std::string_view key : {"big", "rare", "list", "missing"}) EXPECT_EQ(number(key), -70) << key;

  std::int64_t id = 0;
  EXPECT_TRUE(TryGetLong(map, "id", id));
  EXPECT_EQ(id, 9007199254740993);

  float real = 0;
  // Under the policy Nothing the text " 12 " is no number and the default 9 is set; under the
  // standard policy the same text gives 12.
  EXPECT_FALSE(TryGetFloat(map, "text", real, nothing, 9));
  EXPECT_EQ(real, 9);
  EXPECT_TRUE(TryGetFloat(map, "text", real));
  EXPECT_EQ(real, 12);

  std::string text;
  EXPECT_TRUE(TryGetString(map, "five", text) && text == "5");
  EXPECT_TRUE(TryGetString(map, "yes", text) && text == "True");
  // A null gives the default here without throwing, even though the policy asks for exceptions.
  EXPECT_TRUE(!TryGetString(map, "no", text, EOnNotFound::ThrowException, "default") && text == "default");

  Rarity rarity{};
  EXPECT_TRUE(TryGetEnum(map, "rare", rarity) && rarity == Rarity::Rare);
  EXPECT_FALSE(TryGetEnum(map, "low", rarity, nothing));
  EXPECT_TRUE(TryGetEnum(map, "low", rarity, nothing, {}, true) && rarity == Rarity::Rare);
  EXPECT_TRUE(TryGetEnum(map, "three", rarity) && rarity == Rarity::Rare);
  // A failed call also overwrites the variable, so Rare from the line before is gone.
  EXPECT_TRUE(!TryGetEnum(map, "two", rarity, nothing) && rarity == Rarity::Common);

  struct Place {
    float x, y;
  } place{};
  EXPECT_TRUE(TryGetVector2(map, "place", place) && place.y == 2.5f);

  bool truth = false;
  EXPECT_TRUE(TryGetBool(map, "half", truth) && truth);
  EXPECT_FALSE(TryGetValueFromDic(map, "five", truth, nothing));
  Value inner;
  EXPECT_TRUE(TryGetDictionary(map, "place", inner) && inner.IsMap());
  EXPECT_TRUE(TryGetDictionary(map, "no", inner) && inner.IsNone());
  EXPECT_FALSE(TryGetList(map, "place", inner, nothing));
  // The result may be written over the map it is read from. Afterwards map is the place itself,
  // whose "x" is a number and so no dictionary.
  EXPECT_TRUE(TryGetDictionary(map, "place", map) && !TryGetDictionary(map, "x", map, nothing));
}

TEST(JsonTools, ThrowsByPolicyAndAlwaysWithoutMap) {
  LogLines log;
  std::int32_t value = 5;
  try {
    TryGetInt(Value::Map(), "level", value);
    FAIL();
  } catch (const std::runtime_error& error) {
    EXPECT_STREQ(error.what(), "Failed to get value missing object key: [level]");
  }
  // The variable is reset before the throw, so the 5 it held does not survive.
  EXPECT_EQ(value, 0);
  EXPECT_EQ(log.Take(), std::vector<std::string>{"Exception: Failed to get value from object current key: [level]"});
  // The policy Nothing covers a missing key; a value that is no map throws all the same.
  EXPECT_THROW(TryGetInt(Value(), "level", value, EOnNotFound::Nothing), std::runtime_error);
  EXPECT_THROW(DeserializeDictionary("[1]"), std::runtime_error);
  EXPECT_THROW(DeserializeObject("{\"a\""), std::runtime_error);
}

}  // namespace
}  // namespace base
