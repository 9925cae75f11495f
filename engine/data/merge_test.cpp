/*
 * Checks what a merge yields, as written text, and which source and line its parts then claim.
 */
#include "engine/data/merge.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(MergeTest, WhatLiesAboveCounts) {
  // With byName, the two items named "A" become one with x and y, "B" stays in its place, and "C"
  // and the nameless {} are added at the end.
  const MergeRules byName{.lists = {{"children", "name"}}}, removing{.nullRemoves = true};
  const struct {
    const char *base, *over, *merged;
    const MergeRules& rules;
  } cases[] = {
      {R"({"a": 1, "b": {"c": 2}})", R"({"b": {"d": 3}, "e": 4})", R"({"a":1,"b":{"c":2,"d":3},"e":4})", {}},
      {R"({"a": {"b": 1}})", R"({"a": null})", R"({"a":null})", {}},
      {R"({"a": {"b": 1}, "c": 2})", R"({"a": null})", R"({"c":2})", removing},
      {R"({"children": [1, 2]})", R"({"children": [3]})", R"({"children":[3]})", {}},
      {R"({"children": [{"name": "A", "x": 1}, {"name": "B"}]})",
       R"({"children": [{"name": "A", "y": 2}, {"name": "C"}, {}]})",
       R"({"children":[{"name":"A","x":1,"y":2},{"name":"B"},{"name":"C"},{}]})", byName},
  };
  for (const auto& each : cases)
    EXPECT_EQ(Merge(Json::Parse(each.base), Json::Parse(each.over), each.rules).Write(), each.merged);
}

// Who looks for a fault in what he has changed must not be led to the file below.
TEST(MergeTest, WhatWasChangedStandsWhereTheChangeIs) {
  const Json base = Json::ParseContent("{\"head\": {\"at\": 1},\n\"tail\": {}}", 1);
  const Json merged = Merge(base, Json::ParseContent("{\n\n\"head\": {\"glow\": 1}}", 2));
  EXPECT_EQ(merged["head"].Source(), 2);
  EXPECT_EQ(merged["head"].Line(), 3u);
  EXPECT_EQ(merged["tail"].Source(), 1);
}

}  // namespace
}  // namespace engine
