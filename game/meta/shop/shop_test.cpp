/*
 * Checks the economy around the shop, from wallets and purchases to timed gifts, chests and
 * reports. The ShopTest fixture starts each test with 500 crystals, no gold and a small set of
 * settings that a test can replace. Tests act through the managers and then compare balances,
 * events told to listeners and the reports gathered in liveOps. Restart() puts the state through a
 * save and a read, and SetTotalTime moves the clock that the timers compare with.
 */
#include <gmock/gmock.h>

#include "game/api/global_bonuses.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/chests/rarity_draw.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/offers/offer_sales.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/roulette/roulette_manager.h"
#include "game/meta/speed/battle_speed_info.h"
#include "game/meta/status/status_manager.h"
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {
namespace {

using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;
using enum CurrencyType;

struct ShopTest : EconomyTest {
  ShopTest() {
    Hold(0, 500);
    // At location 0 the rate is 7, so a reward of type 9 with amount 3 is worth 3 * 7 * 1.5 = 31.5
    // gold, and a spare card of a hero of rarity 0 is worth 2 * 7 = 14.
    Config<MainConfig>(R"({
      "currency_rate": [{"location_index": 0, "gold_rate": 7}],
      "crystals_to_gold_coeffs": [{"type": 0, "coef": 1.5}, {"type": 11, "coef": 1}],
      "hero_over_cards_coeffs": [{"rarity_id": 0, "coef": 11, "value": 2}],
      "battle_pass_types": [{"battle_pass_id": 1, "type": 0}, {"battle_pass_id": 2, "type": 1},
                            {"battle_pass_id": 3, "type": 1}]})");
    // Item 1 sells crystals for real money, and item 2 sells gold for crystals, alone or as a
    // pack. The null among the awards of item 1 has to be passed over.
    Config<ShopConfig>(R"({
      "shopItems": [
        {"id": 1, "iap": "gems", "real_on": true, "equivalent": 2.99, "awards": [{"currency": 1, "amount": 100}, null]},
        {"id": 2, "name": "GOLD", "price": 3, "price_pack": 12, "ratio_pack": 5, "awards": [{"reward_type": 9, "amount": 3}]},
        {"id": 3, "iap": "skin", "real_on": true, "type": 3, "equivalent": 4.99, "awards": [{"amount": 9}]}],
      "free_shop_items": {"time_reset": 3600,
        "ads_items": [{"id": "a", "award": {"amount": 1}}, {"id": "b", "award": {"amount": 2}}],
        "items": [{"id": "gold", "weights": 1, "award": {"amount": 40}}]},
      "status_items": [
        {"status_type": 1, "crystals_spend": 100},
        {"status_type": 2, "crystals_spend": 50, "crystals_modifier": 0.2, "reset_time": 900, "reward": {"amount": 5}},
        {"status_type": 3, "requirements_type": 2, "dollar_spend": 4.99}]})");
    Config<HeroesConfig>(R"({"heroes": [
        {"id": 1, "key": "a", "isAvailable": true}, {"id": 2, "key": "b", "isAvailable": true},
        {"id": 3, "key": "epic", "isAvailable": true, "rarity": 1},
        {"id": 4, "key": "legend", "isAvailable": true, "rarity": 2},
        {"id": 5, "key": "guest", "isAvailable": true, "is_temporary_hero": true}]})");
    // Four cards are all that hero a can use, since no level follows the second; each further card
    // is spare.
    Config<UpgradeHeroesConfig>(
        R"({"upgrade_heroes": [{"id_hero": "a", "levels": [{"lvl": 1}, {"lvl": 2, "count_card": 4}]}]})");
  }

  // The text in more is put behind the chest list, inside the same object, so it has to begin with
  // a comma.
  void HaveChests(const std::string& chests, const std::string& more = "") {
    Config<ChestsConfig>(R"({"location_chests": [{"id_location": 0, "chests": [
        {"id_chest": "one", "tier": 1}, {"id_chest": "two", "tier": 2}]}], "chests": )" +
                         chests + more + "}");
  }
  // std::get throws when the reward did not end in a chest result, which fails the test.
  ChestTakeResult OpenChest(ChestTier tier) {
    return std::get<ChestTakeResult>(Rewards().TakeReward(ChestReward(tier)));
  }
  // The task is dropped, so the checks that follow rely on the purchase ending at once. The id has
  // to exist, as the pointer is not tested.
  void Buy(int32_t id) {
    Rewards();
    Shopping().BuyShopItem(*Shop().FindItem(id)).Forget();
  }
  StatusType Tier() { return Shop().Status().CurrentStatus(); }
};

struct TenthMoreInPacks final : IGBonusUpgradeManager {
  float GetCurrencyUpgradePercent(CurrencyType) const override { return 0; }
  float GetShopCurrencyUpgradePercent(CurrencyType) const override { return 0.1f; }
  float GetFinalAllCurrencyGBonusFactor(int32_t) const override { return 0; }
};

// ---- Wallets ----

TEST_F(ShopTest, GoldFeedsTheRunningGoldMadnessAndReplacedCrystalsAreSpent) {
  Rewards();
  auto& [base, running, waiting] = liveOps.passes;
  EXPECT_FALSE(Rewards().CheckCanTakeReward(BattlePassExperienceReward()));
  base.Set(true);
  running.Set(true);
  EXPECT_TRUE(Rewards().CheckCanTakeReward(BattlePassExperienceReward()));
  Money().AddCurrency(Soft, 10.7);
  Money().AddCurrency(Soft, 1e12);
  // 10.7 gold gives 10 points, and 1e12 is cut to the largest int32_t instead of overflowing. The
  // base pass is set as well and still gets none.
  EXPECT_THAT(running.points, ElementsAre(10, INT32_MAX));
  EXPECT_THAT(base.points, IsEmpty());
  EXPECT_THAT(waiting.points, IsEmpty());

  Money().ReplaceCurrency(Hard, 20);
  EXPECT_EQ(Tier(), StatusType::Bronze);  // replaced crystals count as spent

  EXPECT_FALSE(Money().Buy({VersusStars, 1}));
  EXPECT_FALSE(Money().HasCurrency(VersusStars));
  Money().ReplaceCurrency(VersusStars, 5);
  Money().ReplaceCurrency(VersusStars, 0);
  EXPECT_EQ(Money().GetCurrency(VersusStars), 0);
  EXPECT_FALSE(HasLogged("Corrupted"));
  Money().ReplaceCurrency(VersusStars, 4);
  // A value that is not a number is refused, and the 4 stays.
  Money().ReplaceCurrency(VersusStars, std::nan(""));
  EXPECT_EQ(Money().GetCurrency(VersusStars), 4);
}

TEST_F(ShopTest, AWalletWithATableOfItsOwnPaysOnlyWhatItHolds) {
  BattleCurrencyManager wallet(Config<HubConfig>().currencies);
  std::string told;
  engine::Bag bag;
  bag += wallet.OnCurrencyUpdated().Subscribe([&](CurrencyType) { told += "updated "; });
  bag +=
      wallet.OnAddCurrency().Subscribe([&](CurrencyType, double amount) { told += engine::ToText(amount); });
  EXPECT_FALSE(wallet.Buy({Battle, 0}));
  EXPECT_FALSE(wallet.AddCurrency(Battle, INFINITY));
  wallet.AddCurrency(Battle, 5);
  // The update is told before the amount, and the refused infinity has told nothing.
  EXPECT_EQ(told, "updated 5");
  EXPECT_FALSE(wallet.Buy({Battle, 6}));
  EXPECT_TRUE(wallet.Buy({Battle, 5}));
  EXPECT_EQ(wallet.GetCurrency(Battle), 0);
}

// ---- Purchases ----

TEST_F(ShopTest, PacksHoldMoreByBonusAndStatus) {
  TenthMoreInPacks bonuses;
  DI::Add<IGBonusUpgradeManager>(&bonuses);
  Buy(1);  // the first tier has no record at all
  EXPECT_EQ(Crystals(), 500 + 110);
  Shop().Status().OverrideStatus(StatusType::Bronze);
  Buy(1);
  // The status adds 20 of the base 100 beside the 10 from the bonus; the two are summed, not
  // multiplied, which would give 132.
  EXPECT_EQ(Crystals(), 610 + 130);
  Buy(2);
  // 31.5 is cut to 31 first, and the tenth is then added unrounded: 31 + 3.1. The status adds
  // nothing to gold.
  EXPECT_EQ(Gold(), 34.1);
  Buy(3);
  EXPECT_EQ(Gold(), 34.1);  // only packs give their awards
  EXPECT_TRUE(Shop().FindItem(3)->Purchased());
}

TEST_F(ShopTest, NoPartOfMoneyIsPaidThatAFloatHasTooMuch) {
  for (const int32_t amount : {80, 260, 460, 1000, 2200, 6000}) {
    for (const int32_t percent : {1, 2, 5, 8, 12, 16, 20}) {
      const CurrencyTakeAdditionalInfo more{{{Hard, float(percent) / 100}}};
      const double before = Crystals();
      Rewards().TakeReward(CurrencyReward(Hard, amount), more);
      // The expected extra is rounded up in whole numbers: 260 with 5 percent gives (1300 + 99) /
      // 100 = 13. The float nearest to 0.05 is slightly larger than 0.05, and simply rounding its
      // product up would give 14.
      EXPECT_EQ(Crystals() - before, amount + (amount * percent + 99) / 100) << amount << ", " << percent;
    }
  }
}

TEST_F(ShopTest, AnItemForCrystalsIsPaidAndGivenOnceAndARefusedOneCostsNothing) {
  Rewards();
  const ShopItem& item = *Shop().FindItem(2);
  // The pack multiplies the rounded award, 5 * 31 = 155, and not 31.5. Its price is a field of its
  // own, not five times the single one.
  for (const auto& [lot, price, gold, target] : {std::tuple(ShopLot::Single, 3, 31, "GOLD"),
                                                 {ShopLot::Pack, 12, 5 * 31, "GOLD_Pack"},
                                                 {ShopLot::Tutorial, 0, 31, "tutorial_OpenChest"}}) {
    const double goldBefore = Gold(), crystalsBefore = Crystals();
    liveOps.reports.clear();
    EXPECT_EQ(Shopping().CheckBuyItem(item, lot).price.value, price);
    Shopping().BuyItem(item, lot);
    EXPECT_EQ(Gold() - goldBefore, gold) << target;
    EXPECT_EQ(crystalsBefore - Crystals(), price) << target;
    EXPECT_THAT(liveOps.reports,
                ElementsAre(engine::Format(R"(spend_crystals {{"spend_target":"{0}"}})", target)));
  }
  Money().ReplaceCurrency(Hard, 2);
  const double gold = Gold();
  EXPECT_EQ(Shopping().CheckBuyItem(item).refusal, Refusal::NotEnoughMoney);
  Shopping().BuyItem(item);
  Shopping().BuyItem(*Shop().FindItem(1));  // which is sold for real money
  EXPECT_EQ(Gold(), gold);
  EXPECT_EQ(Crystals(), 2);
}

TEST_F(ShopTest, WhatCostsRealMoneyGoesThroughTheStore) {
  struct Offers final : IOfferSales {
    std::vector<PELX::PELXShopItem*> ShopItems() const override { return {&item}; }
    void OfferItemPurchased(PELX::PELXShopItem&, const std::string& id) override { paid += id; }
    mutable PELX::PELXShopItem item{Json::Object({{"iap", "offer"}}), "player"};
    std::string paid;
  } offers;
  DI::Add<IOfferSales>(&offers);
  PELX::PELXShopItem pass(Json::Object({{"iap", "pass"}}), "player");
  liveOps.passItems = {&pass};
  Rewards();
  // Item 2 is left out, since crystals buy it. The order is the shop's own items, then offers,
  // then passes.
  EXPECT_THAT(Shopping().Catalogue(),
              ElementsAre(Shop().FindItem(1), Shop().FindItem(3), &offers.item, &pass));

  auto buy = [&](PELX::PELXShopItem& item) {
    const auto bought = Shopping().BuyShopItem(item, "starter").Result();
    return bought.Success() ? bought.Result.Source : *bought.ErrorMessage;
  };
  EXPECT_EQ(buy(*Shop().FindItem(1)), "shop_item_1");
  EXPECT_EQ(buy(offers.item), "offer_item_starter");
  EXPECT_EQ(offers.paid, "starter");
  The<engine::Store>().EndNextWith(engine::Purchase::Outcome::Cancelled);
  EXPECT_EQ(buy(*Shop().FindItem(1)), "cancel");
  EXPECT_EQ(Crystals(), 600);
  EXPECT_EQ(buy(*Shop().FindItem(2)), "");  // it is sold for crystals
  EXPECT_EQ(Gold(), 31);
  EXPECT_EQ(Crystals(), 597);
}

TEST_F(ShopTest, PurchasesAndStatusOutlastARunOnOlderFiles) {
  Buy(3);
  Money().Buy({Hard, 60});
  Restart();
  // The second run has a shop without items and tiers, while the save still holds records for
  // both.
  const ShopConfig whole = std::exchange(Config<ShopConfig>(), {});
  Rewards();
  Money().Buy({Hard, 200});
  EXPECT_EQ(Status().TakeReward().index(), 0);
  Restart();
  Config<ShopConfig>() = whole;
  EXPECT_TRUE(Shop().FindItem(3)->Purchased());
  EXPECT_FALSE(Shop().FindItem(1)->Purchased());
  // The 200 spent without configured tiers add nothing, and the 60 from before is kept.
  EXPECT_EQ(Shop().Status().Requirements()->spent, 60);
}

TEST_F(ShopTest, SpendingClimbsTheTiersAndEachHasItsTimedReward) {
  Rewards();
  std::vector<StatusType> told;
  auto listening = Shop().Status().StatusChanged().Subscribe([&](StatusType now) { told.push_back(now); });
  Money().Buy({Hard, 150});
  EXPECT_THAT(told, ElementsAre(StatusType::Bronze));
  EXPECT_TRUE(Shop().Status().IsRequiredShowAlert());
  Status().TakeReward();
  Status().TakeReward();
  EXPECT_EQ(Gold(), 5);
  // 899 seconds pass over the restart, and the 1.2 after them cross the limit of 900.
  Restart(899);
  EXPECT_FALSE(Status().CanTakeReward());
  Wait(1.2);
  EXPECT_TRUE(Status().CanTakeReward());

  Buy(1);
  Buy(1);
  Money().Buy({Hard, 300});
  // Two purchases of 2.99 come to 5.98, more than the 4.99 asked for, but the tier wants one
  // purchase of that size; spending crystals does not help either.
  EXPECT_EQ(Tier(), StatusType::Bronze);
  Buy(3);
  EXPECT_EQ(Tier(), StatusType::Iron);
  EXPECT_FALSE(Shop().Status().Requirements());
}

// ---- What comes back with time ----

TEST_F(ShopTest, AFreeGiftIsTakenOnceAndDrawnAnewAfterItsTime) {
  auto gift = [this](FreeRewardType type) { return *Shop().Free().ActiveRewards().Find(type); };
  Rewards();
  SetTotalTime(1000);
  Shop().Free().Execute();
  EXPECT_EQ(Shop().Free().ActiveRewards().Size(), 2);
  EXPECT_EQ(gift(FreeRewardType::Ads)->Id(), "0_a");  // none has any weight
  EXPECT_TRUE(gift(FreeRewardType::Free)->TryTakeReward());
  Restart();
  // The end is the time of taking plus time_reset, 1000 + 3600 = 4600, and both times are saved as
  // text.
  EXPECT_EQ(save.root["str_stt_im"]["free_itms"]["arr"][1], Json::Parse(R"({"id": "1_gold", "free_itm": {
      "1_gold_timer": {"end_time": "4600", "start_time": "1000", "is_start": true},
      "1_gold_reward": {"isTakeReward": true}, "1_gold_activate": {"isActive": true}}})"));

  Rewards();
  int updates = 0;
  auto listening = Shop().Free().OnUpdate().Subscribe([&](auto&) { ++updates; });
  SetTotalTime(4600);
  Shop().Free().Execute();
  // At the very second of the end the gift is still away; it needs one more.
  EXPECT_FALSE(gift(FreeRewardType::Free)->TryTakeReward());
  SetTotalTime(4601);
  Shop().Free().Execute();
  EXPECT_EQ(updates, 2);  // it has left, and come again
  EXPECT_TRUE(gift(FreeRewardType::Free)->TryTakeReward());
  EXPECT_EQ(Gold(), 80);
}

TEST_F(ShopTest, TheKeysBoxFillsAndIsLostAfterItsLastChance) {
  Config<HubConfig>().keysBox = {.timeCountdown = 100, .maxKeys = 10};
  HaveSaved("str_stt_im", R"({"ks_strg": {"ks_cnt_nw": 3, "ks_dl_tmr": 100, "ks_ads_avlbl": false}})");
  SetTotalTime(50);
  Shop().KeysBox().Add(9);
  // Only one key fits, and the sum must not overflow. The box is full at 50, so its countdown ends
  // at 50 + 100 = 150.
  Shop().KeysBox().Add(INT32_MAX);
  SetTotalTime(149);
  // A full box takes no more, and its end must not move to 249.
  Shop().KeysBox().Add(1);
  Restart(150);
  EXPECT_EQ(Shop().KeysStorage().Count(), 0);
  EXPECT_TRUE(Shop().KeysStorage().IsAdsAvailable());
  EXPECT_TRUE(Shop().KeysBox().IsFull());
  EXPECT_EQ(Shop().KeysBox().CompleteTime(), 150);

  Shop().KeysBox().SetLastChanceAlertState(true);
  Restart();
  // Reading a save whose last chance was shown empties the box and reports the chance as not
  // taken.
  EXPECT_EQ(Shop().KeysBox().Count(), 0);
  EXPECT_THAT(liveOps.reports, ElementsAre(R"(piggy_bank_last_chance {"no":null})"));
}

TEST_F(ShopTest, WhoeverPaysToEmptyTheKeysStorageHasUsedItsAdToo) {
  Hold(0, 100);
  Config<HubConfig>().keysStorage = {.maxKeys = 10, .resetPrice = 20};
  HaveSaved("str_stt_im", R"({"ks_strg": {"ks_cnt_nw": 10}})");
  Rewards();
  EXPECT_TRUE(Shopping().BuyKeysReset());
  EXPECT_FALSE(Shopping().BuyKeysReset()) << "It is empty";
  EXPECT_FALSE(Shop().KeysStorage().IsAdsAvailable());
  EXPECT_EQ(Crystals(), 80);
}

TEST_F(ShopTest, SpinsForAdsComeBackEachAfterItsTime) {
  HaveChests(R"([{"id": "one", "tier": 1}])");
  // The list of times is broken text: it has to read as empty without harming the counter beside
  // it.
  HaveSaved("str_stt_im", R"({"rlt": {"rlt_ads_tmr": "[1,", "rlt_spin_cnt": 7}})");
  auto roulette = [this]() -> RouletteManager& { return Rewards(), The<RouletteManager>(); };
  EXPECT_EQ(roulette().AdsEndTimer(), -1);
  EXPECT_EQ(liveOps.season, 1);
  for (int64_t time : {100, 200}) {
    SetTotalTime(time);
    roulette().ClickSpin(true, false);
  }
  roulette().ClickSpin(false, true);
  roulette().ClickSpin(false, false);
  Restart();
  // 7 from the save, 2 for ads, 1 free and 1 bought; only the last raises paidSpins.
  EXPECT_EQ(roulette().SpinCounter(), 11);
  EXPECT_EQ(liveOps.paidSpins, 1);
  // Of 3 spins for ads, both used ones are still away at 700, the one of 100 is back at 750 and
  // the other by 900.
  for (auto [time, available] : {std::pair{700, 1}, {750, 2}, {900, 3}}) {
    SetTotalTime(time);
    roulette().TickTimerAds();
    EXPECT_EQ(roulette().AmountAdsForSpin(), available);
  }

  std::string chests;
  auto listening = roulette().OnOpenChest().Subscribe([&](auto& chest) { chests += chest.chestId; });
  for (const char* reward : {R"({"amount": 3})", R"({"reward_type": 1, "chest_tire": 1})", "{"})
    roulette().TakeReward({.AdditionalInfo = reward});
  EXPECT_EQ(chests, "one");
  EXPECT_EQ(Gold(), 3);
}

// ---- Rewards ----

TEST_F(ShopTest, EachKindOfMoneyIsRoundedInItsOwnWay) {
  const CurrencyTakeAdditionalInfo halfMore{{{Soft, 0.5f}}};
  // 10.2 is rounded up to 11, and 15.3 with the half more to 16. Type 9 is cut from 31.5 to 31
  // before the extra, which then stays 15.5. Ten cards of hero a leave 6 spare, worth 2 * 7 each.
  // The cases with 0 must leave the gold alone.
  const struct {
    const char* reward;
    CurrencyTakeAdditionalInfo info;
    double gold;
  } cases[] = {{R"({"amount": 10.2})", {}, 11},
               {R"({"amount": 10.2})", halfMore, 16},
               {R"({"reward_type": 9, "amount": 3})", {}, 31},
               {R"({"reward_type": 9, "amount": 3})", halfMore, 46.5},
               {R"({"reward_type": 6, "min": 5, "max": 9})", {}, 0},
               {R"({"reward_type": 3, "amount": 5})", {}, 0},
               {R"({"reward_type": 2, "hero_key": "nobody", "cards_amount": 5})", {}, 0},
               {R"({"reward_type": 2, "hero_key": "a", "cards_amount": 10})", {}, 6 * 2 * 7}};
  for (const auto& each : cases) {
    const double before = Gold();
    Rewards().TakeReward(ParseReward(each.reward), each.info);
    EXPECT_EQ(Gold() - before, each.gold) << each.reward;
  }
  EXPECT_EQ(Heroes().CountOpenHero(), 1);
  EXPECT_FALSE(Rewards().CheckCanTakeReward(CurrencyRandomReward()));
  EXPECT_FALSE(Rewards().CheckCanTakeReward(RewardPtr()));
}

TEST_F(ShopTest, TimeAtDoubleSpeedIsOfUseOnlyWhereItIsSoldAsTime) {
  const RewardPtr reward = ParseReward(R"({"reward_type": 7, "amount": 90})");
  const auto& speed = Manager<BattleSpeedInfo>();
  for (bool isSoldAsTime : {false, true}) {
    Config<BattleRewardConfig>().useSpeedX2Timer = isSoldAsTime;
    EXPECT_EQ(Rewards().CheckCanTakeReward(reward), isSoldAsTime);
  }
  Rewards().TakeReward(reward);
  EXPECT_EQ(speed.Timer(), 90);
  const auto isOn = [](const char* saved) {
    return engine::Read<BattleSpeedInfo>(Json::Parse(saved)).IsActive();
  };
  // The flag counts only when the save also holds the time, even if that is 0.
  EXPECT_TRUE(isOn(R"({"btl_spd_time": 0, "btl_spd_active": true})"));
  EXPECT_FALSE(isOn(R"({"btl_spd_active": true})"));
}

// ---- Chests ----

TEST_F(ShopTest, ChestsWithinChestsOpenOnceAndSpareCardsBecomeGold) {
  HaveChests(R"([
    {"id": "one", "tier": 1, "cards_by_default": [{"id_card": 1, "count": 3}, {"id_card": 5, "count": 1}],
     "rewards": [{"reward_type": 1, "chest_tire": 2}, {"reward_type": 2, "hero_key": "b", "cards_amount": 1}]},
    {"id": "two", "tier": 2, "rewards": [{"currency": 1, "amount": 10}, {"reward_type": 1, "chest_tire": 1},
                                         {"reward_type": 1, "chest_tire": 2}]}])",
             R"(, "chest_random_rewards": [{"tier": 1, "rewards": []},
                  {"tier": 2, "rewards": [{"reward_type": 6, "currency": 1, "min": 100, "max": 3}]}])");
  // Chest two lists chest one and itself, which must not open again within the same opening. Hero
  // 5 is temporary, so its default card does not appear.
  EXPECT_THAT(OpenChest(ChestTier::Tier1).rewards, ElementsAre(RewardChestData(RewardType::Chest, "two", 0),
                                                               RewardChestData(RewardType::Hero, "a", 3)));
  // 10 from the fixed reward and 100 from the random one, whose min holds though it is above its
  // max.
  EXPECT_EQ(Crystals(), 500 + 10 + 100);
  // Hero a has 3 of 4 cards, so 1 of the next 3 is taken and 2 become 2 * 14 = 28 gold. The third
  // opening finds no room: 3 * 14 = 42.
  EXPECT_THAT(OpenChest(ChestTier::Tier1).rewards[1].replacedChestData,
              ElementsAre(RewardChestData(RewardType::Currency, Soft, 28),
                          RewardChestData(RewardType::Hero, "a", 1)));
  EXPECT_THAT(OpenChest(ChestTier::Tier1).rewards[1].replacedChestData,
              ElementsAre(RewardChestData(RewardType::Currency, Soft, 42)));
  EXPECT_EQ(Gold(), 70);
  EXPECT_THAT(OpenChest(ChestTier::Tier6).rewards, IsEmpty());
  // One event for each of the four calls: nested chests add none, and the tier without a chest
  // still counts.
  EXPECT_EQ(liveOps.CountEvents<ChestOpenTriggerEvent>(), 4);
}

TEST_F(ShopTest, RaritiesAreComparedWithTheRollOneByOne) {
  using enum RaritySlot;
  const auto all = Heroes().State().HeroesAvailable();
  // Only Epic and Legendary heroes: a roll that misses both still has to give one of them, until
  // their counts are used up.
  const std::vector rare{all[2], all[3]};
  // Each weight is compared on its own and not as part of a running sum. With 10, 30 and 60 a roll
  // of 0.35 is above Epic's 0.30 and gives Regular, while a sum of 0.10 + 0.30 would have given
  // Epic.
  const struct {
    std::array<int32_t, 3> weights, counts;  // of Legendary, Epic and Regular
    std::vector<const HeroData*> heroes;
    std::vector<std::pair<float, std::optional<RaritySlot>>> draws;
  } cases[] = {
      {{5, 15, 80}, {1, 2, -1}, all, {{0.04f, Legendary}, {0.04f, Epic}, {0.9f, Regular}}},
      {{10, 30, 60}, {-1, -1, -1}, all, {{0.05f, Legendary}, {0.2f, Epic}, {0.35f, Regular}}},
      {{5, 15, 80}, {1, 1, -1}, rare, {{0.9f, Epic}, {0.9f, Legendary}, {0.9f, std::nullopt}}},
      {{0, 0, 0}, {-1, -1, -1}, all, {{0, Regular}}},
      {{50, 0, 50}, {0, -1, -1}, all, {{0.1f, Legendary}, {0.1f, Regular}}},
  };
  for (const auto& each : cases) {
    ChestData chest;
    for (size_t i : {2u, 0u, 1u})
      chest.rarities.push_back({each.counts[i], RaritySlot(2 - i), each.weights[i]});
    // One object serves all the rolls of a case, because it keeps count of what has been drawn.
    RarityDraw draw(chest);
    for (const auto& [roll, rarity] : each.draws)
      EXPECT_EQ(draw.Next(roll, each.heroes), rarity) << &each - cases;
  }
}

TEST_F(ShopTest, ChestsHoldEachHeroWithinReachOnce) {
  HaveChests(
      R"([{"id": "one", "tier": 1, "time_open": 60, "card_slots": [0, 0, 0, 1, 2, 3], "rare_description": [
                  {"rarity": 0, "min_cards": 3, "max_cards": 5}, {"rarity": 1, "min_cards": 1, "max_cards": 1}]}])",
      R"(, "hero_available": [{"id_hero": 1, "id_location": 0}, {"id_hero": 2, "id_location": 1},
                                     {"id_hero": 5, "id_location": 0}])");
  std::set<double> counts;
  auto drawn = [&](bool isShopChest) {
    std::multiset<std::string> heroes;
    const auto entries = Chests().GenerateRewardChest("one", isShopChest, true);
    for (const RewardChestData& entry : *entries) {
      heroes.insert(entry.keyReward);
      counts.insert(entry.count);
    }
    return heroes;
  };
  // Hero b belongs to a later location, hero 5 is temporary, and the epic one has no location and
  // is not yet owned.
  EXPECT_THAT(drawn(false), ElementsAre("a"));
  // A shop chest looks past location and ownership; the legendary hero stays out, since no card
  // range is given for its rarity.
  for (int i = 0; i < 30; ++i) EXPECT_THAT(drawn(true), ElementsAre("a", "b", "epic"));
  // The upper bound is exclusive: 3 to 5 gives 3 or 4, while 1 to 1 still gives 1.
  EXPECT_THAT(counts, ElementsAre(1, 3, 4));
  Heroes().SetCards("epic", 1);
  Storyline().SetPassedLocation(0, false);
  EXPECT_THAT(drawn(false), ElementsAre("a", "b", "epic"));

  EXPECT_FALSE(Chests().AddChest("nowhere"));
  Chests().AddChest("one");
  // Drawn before its 60 seconds are over, the stored chest has to stay.
  drawn(false);
  Restart();
  EXPECT_THAT(Chests().GetReadyChests(), IsEmpty());
  SetTotalTime(60);
  EXPECT_EQ(Chests().GetReadyChests().size(), 1);
  drawn(false);
  EXPECT_THAT(Chests().GetSaveChests(), IsEmpty());
}

// ---- Reports ----

TEST_F(ShopTest, ReportsHaveTheShapeThatTheMakersCount) {
  const FreeShopItemConfig item;
  const FreeBaseReward gift(FreeRewardType::Pro, item, 0);
  Analytics().ReportStorylineWaveComplete({{"damage", 4}}, 3, 7, 1, true);
  Analytics().ReportHellModeWaveComplete({}, 0, 1, 0, false);
  Analytics().ReportOpenCategory("attack");
  Analytics().ReportQuestComplete("");
  Analytics().ReportStoreTakeFreeReward(nullptr);
  Analytics().ReportStoreTakeFreeReward(&gift);
  // Six calls give four reports: a quest without a name and a missing gift are left out. A lost
  // wave without values still has its lose entry.
  EXPECT_THAT(liveOps.reports, ElementsAre(R"(complete_waves {"wave_3_7_1":{"win":{"damage":4}}})",
                                           R"(complete_hell_mode_waves {"wave_0_1_0":{"lose":{}}})",
                                           R"(open_prop_category {"category_attack":""})",
                                           R"(shop_take_free_reward {"take_pro":null})"));
}

}  // namespace
}  // namespace Tovaru::Game
