/*
 * Tests the currencies, the storyline, the battle passes and the shop's saved data against small
 * configurations written as JSON text. The fixture offers a storyline of four locations with five
 * waves, read from an empty save as for a new player. Where saving matters, a test writes one
 * state with CreateSave and reads the result into a second object, or restarts the services.
 */
#include "framework/core/start_services.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/story/common_condition_manager.h"
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {
namespace {

using engine::Json;

// Each number is the wave count of one location, so {5, 5} makes two locations with five waves.
MapsDataConfig Locations(std::vector<int> waves) {
  MapsDataConfig maps;
  for (int count : waves) maps.locations.emplace_back().waves.resize(size_t(count));
  return maps;
}

template <class T>
T ReadAs(const char* text) {
  return engine::Read<T>(Json::Parse(text));
}

// The configurations stand before the storyline because members are built in the order of their
// declaration and the storyline is constructed from them.
struct MetaTest : EconomyTest {
  MapsDataConfig maps = Locations({5, 5, 5, 5});
  HardModeConfig hardMode;
  StorylineState storyline{maps, hardMode};
  MetaTest() { storyline.ReadSave({}); }
};

// The save knows only currency 0, so its 12.5 wins over the start amount of 500. Currency 5 is
// missing from the save and gets its 3.
TEST_F(MetaTest, NewPlayersAndNewCurrenciesBeginWithTheirStartAmount) {
  Config<HubConfig>(R"({"currencies": {"start_currency": [{"currency": 0, "amount": 500},
                                                                          {"currency": 5, "amount": 3}]}})");
  HaveSaved("cur_stt_sk", R"({"cur_stt_arr": [{"cur_stt_tp": 0, "cur_stt_vl": 12.5}]})");
  MetaCurrencyManager& money = Money();
  CurrenciesState& state = State<CurrenciesState>();
  EXPECT_EQ(money.GetCurrency(CurrencyType::Soft), 12.5);
  EXPECT_EQ(money.GetCurrency(CurrencyType::Keys), 3);
  EXPECT_FALSE(money.HasCurrency(CurrencyType::Battle));
  // A currency found in neither the save nor the start amounts gets its entry with the first
  // payment, and that entry has to survive saving.
  money.AddCurrency(CurrencyType::Battle, 2);
  CurrenciesState later;
  later.ReadSave(state.CreateSave());
  EXPECT_EQ(later.Currencies(), state.Currencies());
}

TEST_F(MetaTest, MoneyIsOnlyTakenWhenThereIsEnough) {
  Hold(0, 0);
  const auto config = ReadAs<MainConfig>(R"({"crystals_to_gold_coeffs": [{"type": 5, "coef": 2.5}],
      "currency_rate": [{"location_index": 0, "gold_rate": 100}, {"location_index": 3, "gold_rate": 250}]})");
  MetaCurrencyManager money(State<CurrenciesState>(), Shopping(), storyline, config);
  std::vector<double> told;
  engine::Bag bag;
  bag += money.OnCurrencyUpdated().Subscribe(
      [&](CurrencyType type) { told.push_back(money.GetCurrency(type)); });
  EXPECT_TRUE(money.AddCurrency(CurrencyType::Hard, 30));
  // NaN needs a case of its own: it fails every comparison, so a mere test for values of zero or
  // less would let it through.
  for (double wrong :
       {0.0, -1.0, std::numeric_limits<double>::quiet_NaN(), std::numeric_limits<double>::infinity()}) {
    EXPECT_FALSE(money.AddCurrency(CurrencyType::Hard, wrong));
  }
  EXPECT_FALSE(money.Buy({CurrencyType::Hard, 31}));
  EXPECT_TRUE(money.Buy({CurrencyType::Hard, 30}));
  EXPECT_EQ(money.GetCurrency(CurrencyType::Hard), 0);
  // Two entries prove that the refused payments and the refused purchase told the listeners
  // nothing.
  EXPECT_EQ(told, (std::vector<double>{30, 0}));

  const auto kind = TypeOfCrystalsCoefficient::UpgradeProperty;
  // Location 3 has its own rate: 3 * 2.5 * 250 = 1875. Location 7 is not listed and is expected to
  // use the rate of 100: 3 * 2.5 * 100 = 750. The way back gives 1000 / (2.5 * 250) = 1.6,
  // expected as 1.
  EXPECT_EQ(money.GetSoftValueByHard(kind, 3, 3), 1875);
  EXPECT_EQ(money.GetSoftValueByHard(kind, 3, 7), 750);
  EXPECT_EQ(money.GetHardValueBySoft(kind, 1000, 3), 1);
}

TEST_F(MetaTest, WhatAListenerPaysIsSavedToo) {
  Hold(0, 0);
  MetaCurrencyManager& money = Money();
  CurrenciesState& state = State<CurrenciesState>();
  bool paid = false;
  const auto reward = money.OnCurrencyUpdated().Subscribe([&](CurrencyType type) {
    // The payment inside the listener raises the same event again. The flag is set before paying,
    // which ends the recursion after one round, and both sums must remain: 450 + 100 = 550.
    if (!std::exchange(paid, true)) money.AddCurrency(type, 100);
  });
  money.AddCurrency(CurrencyType::Soft, 450);
  EXPECT_EQ(state.Currencies().at(CurrencyType::Soft), 550);
}

TEST_F(MetaTest, TheStoryGoesOnAndCodesCanSetItBack) {
  EXPECT_EQ(storyline.GetNextLocation(), 0);
  const HubConfig hub;
  const ShopConfig shop;
  const CommonConditionManager manager(hub, shop, storyline);
  EXPECT_FALSE(manager.IsVisibleSpeedButton() || manager.HasChests() || manager.HasDailyRewards() ||
               manager.HasStatus());
  EXPECT_TRUE(storyline.SetPassedLocation(3, false));
  EXPECT_TRUE(manager.IsVisibleSpeedButton() && manager.HasChests() && manager.HasStatus());
  // Index 3 is the last of the four locations, so the next location stays there even though it is
  // passed.
  EXPECT_EQ(storyline.GetNextLocation(), 3);
  // Without the second argument set to true the story does not go back; with it, the locations
  // after the new one lose their mark.
  EXPECT_FALSE(storyline.SetPassedLocation(1, false));
  EXPECT_TRUE(storyline.SetPassedLocation(1, true));
  EXPECT_FALSE(storyline.Locations()[3].IsPassed());

  // A save made with four locations must load into a game with five: old progress stays and the
  // added location is not passed.
  const MapsDataConfig longer = Locations({5, 5, 5, 5, 5});
  StorylineState later(longer, hardMode);
  later.ReadSave(storyline.CreateSave());
  EXPECT_TRUE(later.Locations()[1].IsPassed());
  EXPECT_FALSE(later.Locations()[4].IsPassed());
  EXPECT_EQ(later.LastPassedLocation(), 1);
}

// Passes 2 and 4 name each other, and pass 2 also waits for pass 1. The test expects that this
// ring does not block pass 2 once pass 1 has ended. The entry of type 7 names no pass and must do
// no harm.
TEST_F(MetaTest, BattlePassesFollowTheStoryAndEachOther) {
  const auto config = ReadAs<MainConfig>(R"({"battle_pass_triggers": [
      {"battle_pass_id": 1, "trigger_location_index": 2}, {"trigger_type": 7},
      {"trigger_type": 2, "battle_pass_id": 2, "other_id_battle_pass": 1},
      {"trigger_type": 2, "battle_pass_id": 4, "other_id_battle_pass": 2},
      {"trigger_type": 2, "battle_pass_id": 2, "other_id_battle_pass": 4},
      {"trigger_type": 1, "battle_pass_id": 3, "other_id_battle_pass": 9, "trigger_location_index": 0}]})");
  auto& [first, second, third] = liveOps.passes;
  BattlePassManager manager(config, storyline, Shop().BattlePasses(), &liveOps, Time());
  EXPECT_FALSE(first.isStarted || second.isStarted || third.isStarted);

  storyline.SetPassedLocation(2, false);
  manager.TryActivateBattlePass();
  EXPECT_TRUE(first.isStarted);
  EXPECT_FALSE(second.isStarted);  // the first one is still running, and the fourth is still to come
  EXPECT_TRUE(third.isStarted);    // nothing starts the one that it waits for
  first.Set(false);
  manager.TryActivateBattlePass();
  EXPECT_TRUE(second.isStarted);
  EXPECT_FALSE(first.isStarted);  // once is enough

  Restart();
  EXPECT_TRUE(Shop().BattlePasses().Contains(1));
}

// Before ReadParts the shop must give its saved values back as they came. Afterwards item 5, which
// the empty configuration does not know, must still be written, or a purchase would be lost with
// the next save.
TEST_F(MetaTest, WhatTheShopDoesNotReadStays) {
  const Json saved =
      Json::Parse(R"({"shp_itms": [{"id": 5, "prchd": true}], "bp_stt": {"bp_hstry": "[4]"}})");
  const ShopConfig withoutItems;
  ShopState shop(withoutItems, Config<HubConfig>(), Config<HeroesConfig>(), nullptr, nullptr);
  shop.ReadSave(saved);
  for (const auto& [key, value] : saved.AsObject()) EXPECT_EQ(shop.CreateSave()[key], value);  // not read yet
  shop.ReadParts("player");
  EXPECT_EQ(shop.CreateSave()["shp_itms"], saved["shp_itms"]);
}

}  // namespace
}  // namespace Tovaru::Game
