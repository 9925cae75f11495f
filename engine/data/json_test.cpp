/*
 * Pins down how the JSON tree parses, writes, reads leniently, changes and compares. Most cases go
 * through text: one is parsed, then the tree is read by name or written again and held against the
 * expected text. Strict Parse and the laxer ParseContent are told apart by what each refuses.
 */
#include "engine/data/json.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

using namespace std::string_literals;

TEST(Json, FaultsAreToldWithTheirLine) {
  const std::pair<std::string, uint32_t> cases[] = {
      {"", 1},
      {"{\n\"a\": 1,\n\"b\" 2}", 3},
      {"[1,\n2,\n", 3},
      {"{}\n{}", 2},
      {"{}\n\0{}"s, 2},
      {"[\"a\0b\"]"s, 1},
      {"[1,]", 1},
      {"// note\n{}", 1},
      {"\n\n[\"\\ud800\"]", 3},
      {"\n" + std::string(100'000, '['), 2},
  };
  for (const auto& [text, line] : cases) {
    try {
      Json::Parse(text);
      ADD_FAILURE() << text;
    } catch (const JsonError& error) {
      EXPECT_EQ(error.line, line) << text.substr(0, 20) << error.what();
    }
  }
}

TEST(Json, ValuesKnowTheirLine) {
  const Json tree = Json::ParseContent("{ // note\n\"a\": [\n1,\n\"x\",], /* b */\n\n\"b\": {}}", 7);
  EXPECT_EQ(tree.Line(), 1u);
  EXPECT_EQ(tree["a"].Line(), 2u);
  EXPECT_EQ(tree["a"][1].Line(), 4u);
  EXPECT_EQ(tree["b"].Line(), 6u);
  EXPECT_EQ(tree["b"].Source(), 7);
}

TEST(Json, OnlyContentRefusesAMemberThatStandsTwice) {
  const char* text = "{\"inner\": {\"a\": 1,\n\"a\": 2}}";
  // Parse lets the later twin win, while ParseContent throws and names the line of the second one.
  EXPECT_EQ(Json::Parse(text)["inner"]["a"], Json(2));
  try {
    Json::ParseContent(text);
    ADD_FAILURE() << "It was accepted";
  } catch (const JsonError& error) {
    EXPECT_STREQ(error.what(), "Line 2: \"a\" stands twice.");
  }
}

TEST(Json, WhatIsWrittenReadsBackTheSame) {
  const char* text =
      R"({"z":-9223372036854775808,"a":9223372036854775807,"real":0.1,"text":"\"\\\n\u0001é🏰","none":null,"list":[[],{}]})";
  // The text is already in the form Write gives, so it can be compared as it is. "z" before "a"
  // shows that nothing is sorted, and the two integers are the ends of int64_t.
  EXPECT_EQ(Json::Parse(text).Write(), text);
  // A byte order mark in front and zero bytes at the end are skipped.
  EXPECT_EQ(Json::Parse("\xEF\xBB\xBF{\"gm\":{}}\0\0\0"s).Write(), R"({"gm":{}})");
  EXPECT_EQ(Json::Parse("18446744073709551615").AsDouble(), 18446744073709551615.0);
  EXPECT_EQ(Json(UINT64_MAX).AsDouble(), 18446744073709551615.0);
  // A real without a fraction is written without a point: 0.5e1 as 5, 10e-1 as 1. Only the
  // negative zero keeps its sign.
  EXPECT_EQ(Json::Parse("[0E-30, 0e38, -0.00e-300, 0e5, 0.5e1, 10e-1]").Write(), "[0,0,-0,0,5,1]");
  EXPECT_EQ(Json::List({0.1f, std::nan(""), INFINITY}).Write(), "[0.1,0,0]");
  EXPECT_EQ(Json::Parse(Json::Parse(text).WriteIndented()), Json::Parse(text));
}

TEST(Json, TheLastOfTwinMembersWinsInPlaceOfTheFirst) {
  // A small and a large object must behave alike. The second "a" adds no member, so 100 others
  // give 102.
  for (int others : {1, 100}) {
    std::string text = R"({"a":1,"b":2)";
    for (int i = 0; i < others; ++i) text += ",\"" + std::to_string(i) + "\":0";
    const Json tree = Json::Parse(text + R"(,"a":3})");
    EXPECT_EQ(tree.Size(), size_t(2 + others));
    EXPECT_EQ(tree.AsObject()[0].name, "a");
    EXPECT_EQ(tree["a"].AsInt(), 3);
  }
}

TEST(Json, ReadingIsLenient) {
  const Json tree = Json::Parse(
      R"({"text":"12","long":"9007199254740993","real":"1.9","word":"12 men","big":1e300,"yes":"True","no":"0","null":null})");
  EXPECT_EQ(tree["text"].AsInt(), 12);
  // This is 2^53 + 1, which a double cannot hold: a detour through one would give
  // 9007199254740992.
  EXPECT_EQ(tree["long"].AsLong(), 9007199254740993);
  EXPECT_EQ(tree["real"].AsInt(), 1);
  EXPECT_EQ(tree["word"].AsInt(5), 5);
  EXPECT_EQ(tree["big"].AsInt(), Json::kMostInt) << "a counter that goes on from there must not overflow";
  EXPECT_EQ(tree["big"].AsLong(), Json::kMostLong);
  EXPECT_TRUE(tree["yes"].AsBool());
  EXPECT_FALSE(tree["no"].AsBool(true));
  EXPECT_TRUE(tree["null"].IsNull());
  EXPECT_TRUE(tree["none"].IsAbsent());
  EXPECT_EQ(tree["none"]["deeper"][3].AsText("x"), "x");
  EXPECT_EQ(tree["big"].Text(), "");
  EXPECT_EQ(Json(7).AsText(), "7");
}

TEST(Json, MembersKeepTheirOrderThroughChanges) {
  for (int count : {3, 50}) {
    Json tree;
    for (int i = 0; i < count; ++i) tree.Set(std::to_string(i), i);
    const Json before = tree;
    tree.Set("1", "changed").Set("new", 1);
    EXPECT_TRUE(tree.Remove("0"));
    EXPECT_FALSE(tree.Remove("0"));
    EXPECT_EQ(tree.AsObject()[0].name, "1");
    // Removing "0" moves every later member one place down, and lookup by name must still find the
    // last.
    EXPECT_EQ(tree[std::to_string(count - 1)].AsInt(), count - 1);
    EXPECT_EQ(tree.AsObject().back().name, "new");
    EXPECT_EQ(before["1"].AsInt(), 1) << "a copy must not change with its original";
    EXPECT_EQ(before.Size(), size_t(count));
  }
}

TEST(Json, EqualityLooksAtValues) {
  EXPECT_EQ(Json::Parse(R"({"a":1,"b":[2.0]})"), Json::Parse(R"({"b":[2],"a":1.0})"));
  EXPECT_NE(Json::Parse(R"({"a":1})"), Json::Parse(R"({"b":1})"));
  EXPECT_NE(Json("1"), Json(1));
}

}  // namespace
}  // namespace engine
