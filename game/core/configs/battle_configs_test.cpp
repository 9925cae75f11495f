/*
 * Checks how configurations are read and which mistakes in them are noticed. Some tests read small
 * JSON texts and look at the values or defaults that come out. Others take the files in
 * config/remote, make sure that they are sound, damage one place and read them again. `ReadSound`
 * answers with the fault it found, or with an empty string when the record can be used.
 */
#include <gmock/gmock.h>

#include "engine/core/text.h"
#include "engine/data/content.h"
#include "game/core/configs/all_configs.h"

namespace Tovaru::Game {
namespace {

using testing::SizeIs;

template <class T>
T ReadText(const char* text) {
  return engine::Read<T>(engine::Json::Parse(text));
}

TEST(MainConfigTest, CrystalsHaveAPriceInGoldEverywhere) {
  const auto config = ReadText<MainConfig>(R"({
      "currency_rate": [{ "location_index": 0, "gold_rate": 10 }, { "location_index": 1, "gold_rate": 20 }],
      "crystals_to_gold_coeffs": [{ "type": 10, "coef": 1.5 }] })");
  // The rate of location 1 times the coefficient: 20 * 1.5 = 30.
  EXPECT_EQ(config.GoldPerCrystal(TypeOfCrystalsCoefficient::HellMode, 1), 30);
  // Location 7 has no rate, so the 10 of the first entry counts: 10 * 1.5 = 15.
  EXPECT_EQ(config.GoldPerCrystal(TypeOfCrystalsCoefficient::HellMode, 7), 15)
      << "that of the first location";
  // A kind without a coefficient leaves the rate of the location as it is.
  EXPECT_EQ(config.GoldPerCrystal(TypeOfCrystalsCoefficient::GoldPack_1, 1), 20) << "no such kind";
  EXPECT_EQ(MainConfig().GoldPerCrystal(TypeOfCrystalsCoefficient::HellMode, 0), 1);
}

TEST(MainConfigTest, BattlePassesStartForDifferentReasons) {
  const auto config = ReadText<MainConfig>(R"({ "battle_pass_triggers": [
      { "battle_pass_id": 5, "trigger_location_index": 2 },
      { "trigger_type": 2, "battle_pass_id": 6, "other_id_battle_pass": 5 },
      { "trigger_type": 3, "battle_pass_id": 7 }] })");
  ASSERT_THAT(config.battlePassTriggers, SizeIs(3));
  // A cast to a reference throws when the trigger is of another type, so this checks the type as
  // well. An entry without `trigger_type` is one for a location.
  EXPECT_EQ(dynamic_cast<const LocationBPTrigger&>(*config.battlePassTriggers[0]).triggerLocationIndex, 2);
  EXPECT_EQ(dynamic_cast<const CompleteOtherBPTrigger&>(*config.battlePassTriggers[1]).otherBpId, 5);
  // An entry of a type that cannot be read keeps its place as null, so whoever walks the list has
  // to check for it.
  EXPECT_EQ(config.battlePassTriggers[2], nullptr);
}

// Battles take it as 100, so a served file is not given up for it.
TEST(BattleRewardConfigTest, TheDogMayComeMoreThanAlways) {
  engine::Reading served;
  DogMopsData dog;
  ReadInto(engine::Json::Object({{"unit_id", "dog"}, {"chance", 150}}), dog, served);
  EXPECT_TRUE(served.faults.empty());
}

TEST(HubConfigTest, TheFirstEntryOfACurrencyCounts) {
  const auto config =
      ReadText<HubConfig>(R"({ "mining": { "level_data": {} }, "currencies": { "start_currency": [
      { "reward_type": 1, "chest_tire": 1 }, { "currency": 1, "amount": 50 }, { "currency": 1, "amount": 7 }] } })");
  // The chest in front is passed over, and the later 7 is neither added nor put in place of the
  // 50.
  EXPECT_EQ(config.currencies.GetStartCurrency(CurrencyType::Hard), 50);
  EXPECT_EQ(config.currencies.GetStartCurrency(CurrencyType::Soft), 0);
  EXPECT_EQ(config.mining.levelData.softTickSize, 2);
}

// It would end the tutorial's first lesson, and a new player would never be told how to play.
TEST(HubConfigTest, TheSpeedButtonCannotComeBeforeTheFirstLocation) {
  // The lowest index allowed is 0, so -1 has to give a fault and 0 none.
  for (const int32_t index : {-1, 0}) {
    engine::Reading reading;
    ConditionsConfig config;
    ReadInto(engine::Json::Object({{"battle_speed_location_index", index}}), config, reading);
    EXPECT_EQ(reading.faults.empty(), index == 0);
  }
}

// Cuts the waves of the first entry in `list` down to one and returns the fault that follows.
// `location` names the member that holds the waves, or is empty when the entry holds them itself.
template <class T>
std::string FaultWithOneWave(const std::string& file, const char* list, const char* location) {
  engine::Json json = engine::The<engine::Content>().ReadJson("config/remote/" + file + ".json");
  T config;
  // Shows that the file is sound before the cut, so that a later fault can come from nothing else.
  EXPECT_EQ(ReadSound(json, config), "");
  engine::Json& first = *json.At(list).FindAt(0);
  // A reference into `json`, so the assignment below changes the document that is read again.
  engine::Json& waves = (*location ? first.At(location) : first).At("waves");
  waves = engine::Json::List({waves[0]});
  return ReadSound(json, config);
}

TEST(WaveRulesTest, AServedPlaceWhoseBattleWouldNeverEndIsNoticedInEveryFile) {
  engine::Context context;
  const std::string told = "it needs two waves at least";
  EXPECT_EQ(FaultWithOneWave<MapsDataConfig>("wave_config", "locations", ""), told);
  EXPECT_EQ(FaultWithOneWave<HardModeConfig>("hard_mode_config", "locations", ""), told);
  EXPECT_EQ(FaultWithOneWave<ClansVersusConfig>("clans_versus_config", "points", "location"), told);
}

// A file, named as in `AllConfigs::Files()`, and a JSON member that it cannot do without.
struct Member {
  std::string file, name;
};

// Read as 0, it would be given away, or nothing would come of it.
TEST(ServedConfigsTest, OneWhosePriceOrAmountIsMisspeltGivesWay) {
  engine::Context context;
  const Member members[]{{"slots_config", "price_gold"},     {"cards_config", "new_card_price"},
                         {"hub_config", "price_skip"},       {"hell_mode_config", "energy_hard_price"},
                         {"upgrade_heroes_config", "price"}, {"shop_config", "price"},
                         {"shop_config", "default_price"},   {"shop_config", "price_pack"},
                         {"shop_config", "crystals_spend"},  {"clans_versus_config", "time_energy_prices"},
                         {"chests_config", "max_cards"},     {"wave_config", "amount"},
                         {"quests_config", "rewards"},       {"quests_config", "count"},
                         {"main_config", "upgrade_hard_min"}};
  for (const Member& each : members) {
    SCOPED_TRACE(each.file + ": " + each.name);
    const std::string text = engine::The<engine::Content>().Read("config/remote/" + each.file + ".json");
    AllConfigs configs;
    AllConfigs::Files(configs, [&](const std::string& file, auto& record) {
      // Picks the record by its file, which gives `ReadSound` the right type. The name in
      // `members` has to match one in `Files()`, or nothing would be compared.
      if (file != each.file) return;
      EXPECT_EQ(ReadSound(engine::Json::Parse(text), record), "");
      // The quotes are part of what is searched for, so `"price"` becomes `"pricex"` while
      // `"price_pack"` stays.
      const std::string misspelt = engine::Replace(text, '"' + each.name + '"', '"' + each.name + "x\"");
      // The fault has to name the member that is missing. With its closing quote, the misspelt
      // name would not match.
      EXPECT_THAT(ReadSound(engine::Json::Parse(misspelt), record),
                  testing::HasSubstr('"' + each.name + '"'));
    });
  }
}

// Servers serve all versions of the game the same files.
TEST(ServedConfigsTest, WhatOnlyALaterVersionKnowsDoesNotCostTheFile) {
  // A quest type that this version does not know must not be a fault, or one new quest would cost
  // players the whole file.
  AvailableTrigger quests;
  EXPECT_EQ(ReadSound(engine::Json::Parse(R"({ "tasks": [{ "id": "fly", "quest_type": 31 }] })"), quests),
            "");
  StatusItemData status;
  EXPECT_EQ(ReadSound(engine::Json::Parse(R"({ "status_type": 1, "requirements_type": 3,
                                              "crystals_modifier": 0.1 })"),
                      status),
            "");
}

TEST(ClansWarehouseConfigTest, OnlyCurrenciesAreShared) {
  const auto config = ReadText<ClansWarehouseConfig>(R"({ "resource_packs": [
      { "id": 1, "resource": { "currency": 5, "amount": 3 } },
      { "id": 2, "resource": { "reward_type": 1, "chest_tire": 1 } }] })");
  // Stops the test here when nothing is found, as the next line dereferences the result.
  ASSERT_TRUE(config.FindCurrency(1));
  EXPECT_EQ(config.FindCurrency(1)->amount, 3);
  // Pack 2 is in the list but holds a chest, and pack 3 is not there at all. Both give nothing.
  EXPECT_FALSE(config.FindCurrency(2));
  EXPECT_FALSE(config.FindCurrency(3));
}

}  // namespace
}  // namespace Tovaru::Game
