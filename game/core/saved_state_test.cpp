/*
 * Reads a Farm with a Shed inside it from JSON, changes it and compares what CreateSave gives
 * back. ReadSave is called directly, without Init, so save stays null and no offline time is told.
 */
#include "game/core/saved_state.h"

#include <gtest/gtest.h>

namespace Tovaru::Game {
namespace {

using engine::Json;

struct Tool {
  std::string id;
  SavedLevel level;
  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("lvl", self.level);
  }
};

struct Shed final : StateOf<Shed, BaseSubState> {
  std::string Key() const override { return "shed"; }
  ById<Tool> tools;
  static void Fields(auto& self, auto& field) { field("tools", self.tools); }
};

struct Farm final : StateOf<Farm> {
  std::string Key() const override { return "farm"; }
  // Stands for two configured places: a longer saved list keeps its tail, and a shorter one is
  // filled up.
  void AfterRead() override { fields.Fit(2); }
  Shed shed;
  ByPlace<int32_t> fields;
  InText<std::vector<int32_t>> harvests;
  static void Fields(auto& self, auto& field) {
    field("fields", self.fields);
    field("harvests", self.harvests);
    field(self.shed);
  }
};

// The third field, the tool "gone" and the unlisted "barn" come back unchanged. The axe keeps its
// level 8 although UpTo(5) gives 5, and "saw" is appended because no entry has that id.
TEST(StateOf, WritesBackWhatItCannotPlace) {
  engine::Context context;
  Farm farm;
  farm.ReadSave(Json::Parse(R"({"fields": [1, 2, 3], "harvests": "[7]", "barn": true,
      "shed": {"tools": [{"id": "gone", "lvl": 2}, {"id": "axe", "lvl": 8}]}})"));
  EXPECT_EQ(farm.fields.Placed().size(), 2u);
  EXPECT_EQ(farm.shed.tools["axe"].level.UpTo(5), 5);
  farm.fields.Placed()[1] = 9;
  farm.harvests->push_back(8);
  farm.shed.tools["saw"].level.saved = 1;
  EXPECT_EQ(farm.CreateSave(), Json::Parse(R"({"fields": [1, 9, 3], "harvests": "[7,8]", "barn": true,
      "shed": {"tools": [{"id": "gone", "lvl": 2}, {"id": "axe", "lvl": 8}, {"id": "saw", "lvl": 1}]}})"));
}

// A 4 is no list, so fields is read as empty and Fit(2) makes it [0, 0]. The broken text becomes
// an empty list, and level -3 is raised to 0.
TEST(StateOf, ReadsDamagedFieldsAsEmpty) {
  engine::Context context;
  Farm farm;
  farm.ReadSave(
      Json::Parse(R"({"fields": 4, "harvests": "[7", "shed": {"tools": [{"id": "axe", "lvl": -3}]}})"));
  EXPECT_EQ(
      farm.CreateSave(),
      Json::Parse(R"({"fields": [0, 0], "harvests": "[]", "shed": {"tools": [{"id": "axe", "lvl": 0}]}})"));
}

}  // namespace
}  // namespace Tovaru::Game
