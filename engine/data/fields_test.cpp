/*
 * Gives small types a static Fields function that names their members, then checks what the
 * library makes of them: values read from JSON, text written back, a described catalogue and a
 * list of faults. Each Fields takes the object and the visitor as auto, so one listing serves all
 * these uses. The tests that register or name a TypeTable make a Context first. FaultIn shortens
 * the checks of single values to their first message.
 */
#include "engine/data/fields.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Prize {
  virtual ~Prize() = default;
  int amount = 1;
  static void Fields(auto& self, auto& field) { field("amount", self.amount, {.min = 1}); }
};
struct Coins : Prize {
  bool gold = false;
  // Names only what Coins adds. The texts below still expect "amount" ahead of "gold", so the
  // members of Prize take part without being listed again.
  static void Fields(auto& self, auto& field) { field("gold", self.gold); }
};
enum class Side : int32_t { Left, Right };
// The argument only selects the overload by its type; its value is not used.
inline NameTable<Side> EnumNames(Side) { return {{"left", Side::Left}, {"right", Side::Right}}; }

struct Chest {
  std::string name;
  Side side = Side::Left;
  std::optional<std::string> note;
  std::vector<std::shared_ptr<const Prize>> prizes;
  static void Fields(auto& self, auto& field) {
    field("name", self.name, {.required = true});
    field("side", self.side);
    field("note", self.note);
    field("prizes", self.prizes);
  }
};

TEST(Fields, WhatIsWrittenReadsBackTheSame) {
  Context context;
  The<TypeTable<Prize>>().Add<Coins>("Coins");
  const char* text =
      R"({"name":"big","side":7,"note":"","prizes":[{"type":"Coins","amount":12,"gold":true},null]})";
  Chest chest = Read<Chest>(Json::Parse(text));
  // No name belongs to 7, yet this way of reading keeps the number, and writing gives 7 back.
  // Strict reading reports it instead, as a later test shows.
  EXPECT_EQ(chest.side, Side(7));
  // An empty note is a note: the optional holds "", and the member is written again.
  EXPECT_EQ(chest.note, "");
  EXPECT_TRUE(dynamic_cast<const Coins&>(*chest.prizes[0]).gold);
  EXPECT_EQ(Write(chest).Write(), text);
}

struct Shelf {
  int32_t width = 3;
  std::vector<Chest> chests;
  static void Fields(auto& self, auto& field) {
    field("width", self.width, {.min = 1, .max = 9});
    field("chests", self.chests, {.required = true});
  }
};

TEST(Fields, TheCatalogueListsThemWithTheirLimitsAndDefaults) {
  Context context;
  The<TypeTable<Prize>>().kind = "prize";
  EXPECT_EQ(Expects<Shelf>(),
            "{}\n"
            "- `width`: whole number, at least 1, at most 9, default 3\n"
            "- `chests`: list of {}, required\n"
            "  - `name`: text, required\n"
            "  - `side`: left | right, default left\n"
            "  - `note`: text\n"
            "  - `prizes`: list of prize");
}

TEST(Fields, ContentIsToldWhereItIsWrong) {
  Context context;
  The<TypeTable<Prize>>().Add<Coins>("Coins");
  // Faults are gathered here and not thrown, so one pass can report all five.
  Reading reading(true);
  Chest chest;
  ReadInto(Json::ParseContent(
               "{\"side\": \"up\",\n\"prizes\": [{\"type\": \"Coins\", \"amount\": 0, \"glod\": 1},\n"
               "{\"type\": \"Gems\"}]}  // no name"),
           chest, reading);
  std::vector<std::string> found;
  for (auto& fault : reading.faults) found.push_back(std::to_string(fault.line) + ": " + fault.message);
  EXPECT_EQ(found, (std::vector<std::string>{"1: \"name\" is missing", "1: unknown name \"up\"",
                                             "2: \"amount\" must be at least 1", "2: unknown member \"glod\"",
                                             "3: unknown type \"Gems\""}));
  // The entry of unknown type keeps its place in the list as a null pointer.
  EXPECT_EQ(chest.prizes[1], nullptr);
}

enum class Size : int32_t { Small, Large };  // has no names

template <class T>
std::string FaultIn(const char* text, bool strictly = true) {
  Reading reading(strictly);
  T value{};
  ReadInto(Json::Parse(text), value, reading);
  return reading.faults.empty() ? "" : reading.faults[0].message;
}

TEST(Fields, ContentIsToldWhichNumbersFit) {
  EXPECT_EQ(FaultIn<int>("1.5"), "expected a whole number");
  EXPECT_EQ(FaultIn<float>("1.5"), "");
  EXPECT_EQ(FaultIn<Size>("\"large\""), "expected a number, not \"large\"");
  // 2000000000 would fit into 32 bits, whose most is 2147483647, so the limit for int is a tighter
  // one. As int64_t the same number passes.
  EXPECT_EQ(FaultIn<std::vector<int>>("[2000000000]"), "2000000000 is too large a number");
  EXPECT_EQ(FaultIn<int64_t>("2000000000"), "");
  EXPECT_EQ(FaultIn<double>("-1e13"), "-1e+13 is too large a number");
  EXPECT_EQ(FaultIn<Side>("7"), "unknown name 7");
  EXPECT_EQ(FaultIn<Side>("1"), "");
  EXPECT_EQ(FaultIn<std::vector<Chest>>("[null]"), "expected an object");
  EXPECT_EQ(FaultIn<Chest>(R"({"name": null})"), "\"name\" is missing");
  EXPECT_EQ(FaultIn<Chest>(R"({"nmae": "box"})"), "unknown member \"nmae\"");
}

struct Price {
  int32_t gold = 0;
  static void Fields(auto& self, auto& field) { field("gold", self.gold, {.required = true}); }
};

TEST(Fields, AServedNumberMayBeATextButNotAnyText) {
  for (const char* sound : {"5", "\"5\"", "\"1.5\"", "\"\"", "null", "true"})
    EXPECT_EQ(FaultIn<double>(sound, false), "") << sound;
  EXPECT_EQ(FaultIn<double>("\"5 gold\"", false), "expected a number, not \"5 gold\"");
  EXPECT_EQ(FaultIn<int>("[5]", false), "expected a number");
  // Alone, null and an empty text pass; as items of a list of numbers they are faults.
  for (const char* list : {"[5, null]", "[\"\", 5]"})
    EXPECT_EQ(FaultIn<std::vector<int>>(list, false), "expected a number") << "a price among others";
  EXPECT_EQ(Read<Side>(Json("1")), Side::Right);
  EXPECT_EQ(FaultIn<Side>("\"up\"", false), "expected a number, not \"up\"");
  // For a required number an empty text counts as missing.
  EXPECT_EQ(FaultIn<Price>(R"({"gold": ""})", false), "\"gold\" is missing");
}

}  // namespace
}  // namespace engine
