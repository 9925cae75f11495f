/*
 * Tests property upgrades, cards and battle bonuses through their managers, on small configs whose
 * numbers can be worked out by hand. A typical test seeds a save or swaps tables, acts, and then
 * checks the wallet, the levels and the events posted to the world; Restart shows what the save
 * brings back. Seeded saves and swapped tables come before the first use of the managers that read
 * them. Posted events pile up until TakePosted collects them, so a test that cares about later
 * ones drains the earlier ones first.
 */
#include "game/api/quest_events.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/identity.h"
#include "game/meta/battle_bonuses/bonus_manager.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/upgrades/shown_values.h"
#include "game/meta/upgrades/upgrade_events.h"
#include "game/testing/upgrades_testing.h"

namespace Tovaru::Game {
namespace {

using namespace Components;
using engine::Json;
using testing::ElementsAre;
using testing::IsEmpty;

// Level i of each property is worth 100 + 10 i, and costs 1000 (i + 1) gold or i + 1 in battle.
class PropertiesTest : public UpgradesTest {
 protected:
  PropertiesTest() {
    // The category has four groups but two prices, so it ends at level 2 and "fourth" stays
    // closed. The key "gone" is listed in a group without being a property, which lets tests ask
    // for something unknown.
    Asset<UnitPropertiesConfig>(R"({
      "properties": [{ "id": "damage" }, { "id": "range" }, { "id": "poison" }],
      "categories": [{ "id": "attack", "groups": [
        { "id": "bolts", "properties": ["damage", "range"] }, { "id": "alchemy", "properties": ["gone", "poison"] },
        { "id": "third" }, { "id": "fourth" }] }] })");
    Config<UpgradeCategoriesConfig>(
        R"({ "upgrade_categories": [{ "key": "attack", "prices": [300, 400] }] })");
    Config<CardsConfig>(
        R"({ "cards_count_for_level_up": [1, 3, 5], "new_card_price": 10, "level_up_card_price": 100,
      "equipped_card_slot_price": 50, "default_equipped_cards_count": 2, "max_equipped_cards_count": 3,
      "cards": [{ "id": "bolts", "card_property": { "key": "damage", "value": [10, 20, 35] } },
                { "id": "glass", "card_property": { "key": "range", "value": [2, 4, 7] } }] })");
    Config<MainConfig>(R"({ "currency_rate": [{ "location_index": 0, "gold_rate": 100 }],
      "crystals_paid_property_upgrade": { "after_battle_count": 3, "chance": 1, "upgrade_hard_min": 5,
                                          "upgrade_level_min": 2, "upgrade_level_max": 3, "duration": 2 } })");
    // Ten records make the levels 0 to 9, with values from 100 to 190.
    SetTables({"damage", "range", "poison"}, 10);
    Hold(100'000, 1000);
  }

  // Replaces all tables. Meta properties view these level vectors through spans, so this has to
  // happen before properties are built from them, not while they are in use.
  void SetTables(std::initializer_list<const char*> keys, int32_t count) {
    auto& tables = Config<UpgradePropertiesConfig>().properties;
    tables.clear();
    for (const char* key : keys) {
      tables.push_back({.key = key});
      for (int32_t i = 0; i < count; ++i)
        tables.back().levels.push_back(
            {.value = 100.0f + 10.0f * float(i), .battlePrice = i + 1, .metaPrice = 1000 * (i + 1)});
    }
  }
  int32_t LevelOf(const char* key) { return Upgrades().GetProperty(key)->Level(); }
  RandomByHardUpgradePropertiesInfo& Offer() { return Meta().RandomHardUpgradeInfo(); }
  void Fight(int32_t battles) {
    for (; battles > 0; --battles) Offer().OnEndBattle();
  }
};

// Stands in for the quests: it keeps the first argument of each event, and the number of saves
// made before it came. The subscription is the last member and so is destroyed first, which ends
// the offer while the rest of the object is still whole.
struct HeardByQuests final : IQuestEvents {
  explicit HeardByQuests(const SaveInMemory& save) : save(save) {}
  void ExecuteQuests(bool, const EventKey&, const EventArgs& args) override {
    heard.push_back(args.at(0));
    savesBefore = save.saves;
  }
  const SaveInMemory& save;
  EventArgs heard;
  int savesBefore = 0;
  engine::Subscription offered = DI::Offer<IQuestEvents>(this);
};

TEST_F(PropertiesTest, AnUpgradeDoesWhatItsCheckSaidAndTellsEverybody) {
  HeardByQuests quests(save);
  std::vector<int32_t> told;
  const auto listening =
      Upgrades().OnUpgrade().Subscribe([&](IUpgradeProperty& raised) { told.push_back(raised.Level()); });

  const UpgradeCheck check = Upgrades().CheckUpgrade("damage");
  // A check takes no money: the 99'000 left further down is a single payment of 1000.
  ASSERT_TRUE(check);
  EXPECT_EQ(check.price.value, 1000);
  EXPECT_EQ(check.nextValue, 110);
  ASSERT_TRUE(Upgrades().Upgrade("damage", "Attack"));

  EXPECT_EQ(Gold(), 99'000);
  EXPECT_THAT(told, ElementsAre(1));
  EXPECT_EQ(Upgrades().GetProperty("damage")->GetPrice().value, 2000);
  // Level 1 is worth 110, and with no card, laboratory or buff the posted value is just that.
  EXPECT_EQ(TakePosted<UpgradeEvent>().at(0).value, 110);
  EXPECT_EQ(liveOps.CountEvents<PropertyLevelUpTriggerEvent>(), 1);
  // The quests get the category's id from the config, "attack", although the caller passed
  // "Attack".
  EXPECT_EQ(std::get<PropertyUpgraded>(quests.heard.at(0).value).category.Text(), "attack");
  Restart();
  EXPECT_EQ(LevelOf("damage"), 1);
}

TEST_F(PropertiesTest, ARefusedUpgradeCostsAndChangesNothing) {
  // One gold short of the 1000 that the first level costs.
  Hold(999, 0);
  // The step is cut to the room left before it is added, min(INT32_MAX, 9 - 0) = 9, so even the
  // largest request cannot overflow the level.
  ASSERT_TRUE(Upgrades().GiveUpgrades("range", INT32_MAX));
  // Drops the event of the gift, so that the check for none below speaks of the refused upgrades
  // alone.
  TakePosted<UpgradeEvent>();
  // At level 9 "range" has a price of 10'000, which 999 gold does not cover either, so being at
  // the maximum is reported ahead of the lack of money.
  for (const auto& [key, refusal] : {std::pair("damage", Refusal::NotEnoughMoney),
                                     {"range", Refusal::AtMaximum},
                                     {"gone", Refusal::Unknown}}) {
    EXPECT_EQ(Upgrades().CheckUpgrade(key).refusal, refusal) << key;
    EXPECT_FALSE(Upgrades().Upgrade(key)) << key;
  }
  // A negative gift is answered with false, while Upgrade of the property itself throws for it.
  EXPECT_FALSE(Upgrades().GiveUpgrades("damage", -1));
  EXPECT_EQ(Gold(), 999);
  EXPECT_EQ(LevelOf("damage"), 0);
  EXPECT_EQ(LevelOf("range"), 9);
  EXPECT_THAT(TakePosted<UpgradeEvent>(), IsEmpty());
  EXPECT_TRUE(HasLogged("Trying to upgrade not existing property with key 'gone'!"));
}

TEST_F(PropertiesTest, WhatRaisesAPropertyCountsWhereverItIsAsked) {
  // Gives every property a fixed fifth, so the share of the laboratories can be told from the card
  // and the buffs in the sums below.
  struct Laboratories final : ILabsUpgradeManager {
    float GetUnitPropertyUpgradePercent(const UnitPropertyKey&) const override { return 0.2f; }
    bool IsAvailableLabButton() const override { return true; }
    bool HasOpenAnyLab() const override { return true; }
    int32_t GetUpgradeAvailableCount() const override { return 0; }
  } laboratories;
  const auto offered = DI::Offer<ILabsUpgradeManager>(&laboratories);
  Cards().EquipCard(*Cards().AddCard("bolts", 1), 0);
  const auto damage = Upgrades().GetProperty("damage");
  // Each buff posts an event of its own: 137 after the flat 5 (115 and a fifth of 110), then 148.5
  // with the tenth. The explicit call posts the third, together with the effect for the hub.
  damage->SetAbsBuffWithoutHero(5);
  damage->SetBuffWithoutHero(0.1f);
  Upgrades().SendUpgradeEvent("damage", *damage);

  const auto posted = TakePosted<UpgradeEvent>();
  ASSERT_EQ(posted.size(), 3u);
  EXPECT_FLOAT_EQ(posted[1].value, 148.5f) << "110 and 5, a fifth of 110, and a tenth of 115";
  EXPECT_FLOAT_EQ(posted[2].value, 148.5f);
  EXPECT_EQ(TakePosted<UpgradePropertyEffect>().size(), 1u);
  using namespace UnitPropertyKeyExtensions;
  EXPECT_FLOAT_EQ(MetaGetCurrentCalculatedValue("damage"), 148.5f);
  // The next level is worth 110, with the card 120 and with the flat buff 125; a fifth of 120 is
  // 24 and a tenth of 125 is 12.5, which makes 161.5.
  EXPECT_FLOAT_EQ(MetaGetNextCalculatedValue("damage"), 161.5f);
  EXPECT_EQ(MetaGetCalculatedValue("damage", 99), MetaGetCalculatedValue("damage", 9));
  EXPECT_EQ(BattleGetCurrentCalculatedValue("damage"), 0) << "there is no battle";
}

TEST_F(PropertiesTest, ABattleBuildsOnCopiesOfTheOpenProperties) {
  // Levels 0 to 5 for two properties. "range" has no table and "poison" sits in a closed group, so
  // one copy is expected below.
  SetTables({"damage", "poison"}, 6);
  Upgrades().GiveUpgrades("damage", 2);
  Upgrades().GetProperty("damage")->SetBuffWithoutHero(0.5f);
  Upgrades().GetProperty("damage")->SetBuff(0.25f, "healer");
  const MetaProperties copies = Meta().GetStorylineProperties();
  ASSERT_EQ(copies.size(), 1u);

  BattleUpgradeProperty battle("damage", copies[0].second, CurrencyType::Battle, 0);
  // The player is at level 2 of 5, which leaves three levels for the battle.
  EXPECT_EQ(battle.MaxLevel(), 3);
  ASSERT_TRUE(battle.Upgrade(1));
  EXPECT_EQ(battle.GetPrice().value, 2);
  // Battle level 1 on top of 2 reads record 3, worth 130, so the event says 195; the hero's
  // quarter would have made it 227.5. The last event is taken because the constructor's setters
  // post some too.
  EXPECT_EQ(TakePosted<UpgradeEvent>().back().value, 130 * 1.5f) << "with the skin's buff, not the hero's";
  EXPECT_EQ(LevelOf("damage"), 2);

  // Takes the copy from 2 to 5, the last record, which brings the battle's MaxLevel down to 0
  // while its own level is still 1.
  copies[0].second->Upgrade(3);
  EXPECT_EQ(battle.CurrentValue(), 150) << "the player's own levels have overtaken the battle's";
  EXPECT_FALSE(battle.Upgrade(1));
  // Zero levels are accepted even at the maximum. The step is min(0, 0 - 1) = -1, so this call
  // also brings the battle level back from 1 to 0.
  EXPECT_TRUE(battle.Upgrade(0));
}

TEST_F(PropertiesTest, ACategoryOpensOneGroupForEachOfItsPrices) {
  HeardByQuests quests(save);
  // At level 0 only "bolts" is open, and "poison" belongs to the second group.
  EXPECT_FALSE(Upgrades().IsAvailableUnitPropertyInCategory("poison"));
  ASSERT_TRUE(Upgrades().UpgradeCategory("attack", false));
  EXPECT_TRUE(Upgrades().IsAvailableUnitPropertyInCategory("poison"));
  EXPECT_FALSE(Upgrades().IsOpenGroup("attack", "third"));
  EXPECT_EQ(std::get<GroupOpened>(quests.heard.at(0).value).groupId, "alchemy");
  // Exactly one save follows the event, so progress made by the quests in answer to it is written
  // too.
  EXPECT_EQ(save.saves, quests.savesBefore + 1) << "the save must hold what they have counted";
  EXPECT_EQ(liveOps.CountEvents<CategoryUpgradeLifetimeEvent>(), 1);
  EXPECT_EQ(liveOps.CountEvents<BuyPackOfStatsTriggerEvent>(), 1);

  // Group 1 is "alchemy"; -1 names no group and adds no events. The upgrade of a category tells
  // its listeners alone, so the one UpgradeEvent counted below is that of "poison".
  Upgrades().SetUpgradeCategoryEffect("attack", 1);
  Upgrades().SetUpgradeCategoryEffect("attack", -1);
  EXPECT_EQ(TakePosted<UpgradeEvent>().size(), 1u) << "\"gone\" is no property";
  EXPECT_EQ(TakePosted<UpgradeCategoryEffect>().at(0).group->id, "alchemy");

  EXPECT_TRUE(Upgrades().UpgradeCategory("attack", false));
  // Level 2 is the last one, as there are two prices. The two upgrades before cost 300 + 400,
  // which is what the wallet shows at the end.
  EXPECT_FALSE(Upgrades().UpgradeCategory("attack", false));
  EXPECT_FALSE(Upgrades().UpgradeCategory("magic", true));
  EXPECT_EQ(Gold(), 99'300);
}

TEST_F(PropertiesTest, AStartOnOlderTuningLosesNothing) {
  // Holds levels beyond the shorter tables set below, a negative one, and bonuses and laboratories
  // under ids that the configs here do not list.
  HaveSaved(
      "meta_st",
      R"({ "props": [{ "key": "damage", "lvl": 8 }, { "key": "range", "lvl": 4 }, { "key": "poison", "lvl": -3 }],
    "cats": [{ "key": "attack", "lvl": 1 }], "gBonus": [{ "key": "far", "array": { "x": 1 } }],
    "labs": { "main_lab": [{ "key": 7, "array": { "y": 2 } }], "rnd_fr_upgr": { "items": "{\"damage\":1,\"range\":2}" } },
    "rnd_hrd_upgr": { "lvls_t_upgrd": 2, "upgrd_b_crystls": "range" } })");
  // The card sits in the fourth slot, although the config allows three; it still has to count once
  // its config is back.
  HaveSaved("cards_state", R"({ "collection": [{ "id": "glass", "level": 3, "count": 2 }],
    "equipped_cards": { "equipped_ids": ["", "", "", "glass"], "equipped_count": 4 } })");
  // Five records cut "damage" from 8 to 4, the negative level of "poison" counts as 0, and "range"
  // has no table at all.
  SetTables({"damage", "poison"}, 5);
  // The exchange empties the configs and keeps their contents, to be put back after the restart.
  const auto prices = std::exchange(Config<UpgradeCategoriesConfig>(), {});
  const auto cards = std::exchange(Config<CardsConfig>().cards, {});

  EXPECT_EQ(LevelOf("damage"), 4);
  EXPECT_EQ(LevelOf("poison"), 0);
  // At its last level "damage" has no room for the free one that was saved for it.
  EXPECT_FALSE(Meta().FreeUpgradesInfo().Contains("damage"));
  EXPECT_TRUE(Offer().UpgradeByCrystalsKey().IsEmpty());
  EXPECT_EQ(Cards().GetEquippedCardPropertyValue("range"), 0);
  // Progress made on the short tables must survive next to what they could not show, so something
  // is raised before the restart.
  Upgrades().GiveUpgrades("poison", 4);
  Restart();

  SetTables({"damage", "range", "poison"}, 10);
  Config<UpgradeCategoriesConfig>() = prices;
  Config<CardsConfig>().cards = cards;
  // The saved 8 is back, so the cut to 4 applied to the level in use and did not overwrite the
  // save.
  EXPECT_EQ(LevelOf("damage"), 8);
  EXPECT_EQ(LevelOf("range"), 4);
  EXPECT_EQ(LevelOf("poison"), 4);
  EXPECT_TRUE(Upgrades().IsOpenGroup("attack", "alchemy"));
  EXPECT_EQ(Meta().FreeUpgradesInfo().GetCountUpgrades("attack"), 2);
  EXPECT_EQ(Cards().GetEquippedCardPropertyValue("range"), 7);
  EXPECT_EQ(Meta().SavedBonuses()["far"].data["x"].AsInt(), 1);
  EXPECT_EQ(Meta().SavedMainLabs()[7].data["y"].AsInt(), 2);
}

TEST_F(PropertiesTest, CrystalsBuyTheOfferThatEnoughBattlesAndAnUpgradeBring) {
  // An offer takes three battles, so the upgrade after two brings none.
  Fight(2);
  Upgrades().GiveUpgrades("damage", 1);
  EXPECT_FALSE(Upgrades().UpgradeByCrystals("damage", ""));
  Fight(1);
  Upgrades().GiveUpgrades("damage", 1);
  // The offer is for two levels. From level 2 they cost 3000 and 4000 gold, and at 100 gold for a
  // crystal that is 30 + 40.
  EXPECT_EQ(Upgrades().CheckUpgradeByCrystals("damage").price.value, 30 + 40);
  Upgrades().GiveUpgrades("range", 1);
  Upgrades().GiveUpgrades("damage", 1);
  EXPECT_EQ(Offer().ByCrystalsPrice().value, 40 + 50) << "it follows its property";
  int32_t& goldRate = Config<MainConfig>().currencyRates.at(0).goldRate;
  // At 200 gold for a crystal the same 9000 gold comes to 45. The rate is put back below, so that
  // the purchase costs 90.
  goldRate *= 2;
  EXPECT_EQ(Upgrades().CheckUpgradeByCrystals("damage").price.value, 45) << "and the worth of a crystal";
  goldRate /= 2;
  EXPECT_FALSE(Upgrades().UpgradeByCrystals("range", ""));
  EXPECT_TRUE(HasLogged("not selected upgradable property with key 'range'"));

  Restart();
  // The offer outlives the restart, raises "damage" from 3 to 5 and is used up, so the second try
  // fails. Of the 1000 crystals 910 remain.
  ASSERT_TRUE(Upgrades().UpgradeByCrystals("damage", ""));
  EXPECT_EQ(LevelOf("damage"), 5);
  EXPECT_FALSE(Upgrades().UpgradeByCrystals("damage", ""));
  EXPECT_EQ(Crystals(), 910);
}

TEST_F(PropertiesTest, AnOfferEndsWithItsBattlesOrItsRoomAndIsNeverMadeForSome) {
  // Index 1 is "range", by the order in which the fixture fills the tables.
  Config<UpgradePropertiesConfig>().properties[1].byCrystalsUpgradeBlock = true;
  // Three battles are enough and the chance is 1, so a refusal comes from the property and not
  // from the draw.
  auto isOfferedAfterUpgrade = [&](const char* key) {
    Fight(3);
    Upgrades().GiveUpgrades(key, 1);
    return Offer().UpgradeByCrystalsKey().Equals(UnitPropertyKey(key));
  };
  EXPECT_FALSE(isOfferedAfterUpgrade("range")) << "it is blocked";
  EXPECT_FALSE(isOfferedAfterUpgrade("poison")) << "it is not open";
  ASSERT_TRUE(isOfferedAfterUpgrade("damage"));
  // The offer lasts two battles: it still stands after the first and is gone after the second.
  Fight(1);
  EXPECT_TRUE(Upgrades().CheckUpgradeByCrystals("damage"));
  Fight(1);
  EXPECT_FALSE(Upgrades().CheckUpgradeByCrystals("damage"));

  ASSERT_TRUE(isOfferedAfterUpgrade("damage"));
  // The two offered upgrades brought "damage" to level 2, and six more make it 8 of 9.
  Upgrades().GiveUpgrades("damage", 6);
  EXPECT_TRUE(Offer().UpgradeByCrystalsKey().IsEmpty()) << "one level is left, and it was for two";
}

TEST_F(PropertiesTest, FreeLevelsWaitUntilTheyAreTakenOrOfNoUse) {
  // The list of free levels is text inside the save and cannot be parsed here; the start has to
  // get past it, and new levels must still be kept.
  HaveSaved("meta_st", R"({ "labs": { "rnd_fr_upgr": { "items": "{ broken" } } })");
  Meta().FreeUpgradesInfo().Add("damage", 1);
  Meta().FreeUpgradesInfo().Add("damage", 2);
  Meta().FreeUpgradesInfo().Add("range", 2);
  Restart();
  auto& pending = Upgrades().State().FreeUpgradesInfo();
  std::vector<int32_t> removed;
  const auto listening =
      pending.OnRemoveFreeUpgrade().Subscribe([&](auto&, int32_t levels) { removed.push_back(levels); });

  // The levels add up to 1 + 2 = 3. The second call finds nothing left to give, as level 3 below
  // shows.
  pending.ApplyRewards("damage");
  pending.ApplyRewards("damage");
  // Nine levels fill "range", so its two waiting ones are of no use and are removed, the 2 at the
  // end of the list.
  Upgrades().GiveUpgrades("range", 9);
  EXPECT_EQ(LevelOf("damage"), 3);
  EXPECT_EQ(Gold(), 100'000);
  EXPECT_THAT(removed, ElementsAre(3, 3, 3, 2));
  EXPECT_EQ(pending.GetCountUpgrades("attack"), 0);
}

using CardsTest = PropertiesTest;

TEST_F(CardsTest, CopiesRaiseACardThatWorksWhileItIsEquipped) {
  CardInfo& card = *Cards().BuyCard("glass");
  // The first copy opens the card at level 1 and still counts towards the three copies that level
  // 2 takes.
  EXPECT_EQ(card.Level(), 1);
  EXPECT_FALSE(Cards().LevelUpCard(card));
  Cards().BuyCard("glass");
  Cards().BuyCard("glass");
  EXPECT_EQ(card.Count(), 3);
  ASSERT_TRUE(Cards().LevelUpCard(card));
  EXPECT_EQ(card.Count(), 0);
  EXPECT_EQ(Cards().GetEquippedCardPropertyValue("range"), 0);

  // There are two slots at the start, so index 2 does not exist yet. The refusal after the next
  // line comes from the card being equipped already.
  EXPECT_FALSE(Cards().EquipCard(card, 2));
  EXPECT_TRUE(Cards().EquipCard(card, 1));
  EXPECT_FALSE(Cards().EquipCard(card, 0));
  Restart();
  // The empty first place is written too, so the card returns to the same slot.
  EXPECT_EQ(save.root["cards_state"]["equipped_cards"].Write(),
            R"({"equipped_ids":["","glass"],"equipped_count":2})");
  EXPECT_EQ(Cards().GetEquippedCardPropertyValue("range"), 4);
  // One level up cost 100 gold, and three copies at 10 crystals each cost 30.
  EXPECT_EQ(Gold(), 99'900);
  EXPECT_EQ(Crystals(), 970);
  EXPECT_FALSE(Cards().UnequipCard(-1));
  EXPECT_TRUE(Cards().UnequipCard(1));
  EXPECT_EQ(Cards().GetEquippedCardPropertyValue("range"), 0);
}

TEST_F(CardsTest, WhatCannotBeGivenIsNotPaidFor) {
  // Level 3 is the last one, so further copies have no use and are not sold, even though money is
  // there.
  HaveSaved("cards_state", R"({ "collection": [{ "id": "glass", "level": 3, "count": 4 }] })");
  EXPECT_FALSE(Cards().BuyCard("glass"));
  EXPECT_FALSE(Cards().BuyCard("joker"));
  EXPECT_FALSE(Cards().LevelUpCard(*Cards().State().GetCard("glass")));
  // Goes from two slots to the limit of three for 50 crystals; the second purchase is refused and
  // costs nothing.
  EXPECT_TRUE(Cards().BuySlot());
  EXPECT_FALSE(Cards().BuySlot());
  EXPECT_EQ(Cards().State().EquippedCount(), 3);
  EXPECT_EQ(Crystals(), 950);
  EXPECT_EQ(Gold(), 100'000);
}

TEST_F(CardsTest, NoMoreCopiesAreSoldThanTheLevelsTake) {
  int32_t bought = 0;
  // The loop has to end for want of useful copies, not of money: 16 copies at 10 crystals take 160
  // of the 1000.
  while (CardInfo* card = Cards().BuyRandomCard()) {
    ++bought;
    if (Cards().CheckLevelUp(*card)) Cards().LevelUpCard(*card);
  }
  EXPECT_EQ(bought, 2 * (3 + 5));  // the first one opens its card, and counts all the same
  for (const CardInfo& card : Cards().State().CardsCollection())
    EXPECT_EQ(std::pair(card.Level(), card.Count()), std::pair(3, 0)) << card.Id();
}

using BattleBonusesTest = UpgradesTest;

TEST_F(BattleBonusesTest, EachOfferIsMadeOnceWhenItIsDue) {
  // The first item waits for 10 of the battle currency and offers five rewards. The second has no
  // condition and a single reward, the one that is excluded below.
  BonusManager bonuses(Asset<BonusConfig>(R"({ "bonusItems": [
    { "conditions": [{ "type": "ConditionCheckBattleCurrency", "targetCount": 10 }],
      "rewards": [{ "typeReward": "Heal" }, { "typeReward": "Power" }, { "typeReward": "HP" },
                  { "typeReward": "MultiShot" }, { "typeReward": "DoubleAttack" }] },
    { "rewards": [{ "typeReward": "Heal" }] }] })"));
  auto& wallet = Manager<BattleCurrencyManager>(Config<HubConfig>().currencies);
  bonuses.InitBonuses();
  bonuses.AddExcludedBonuses(TypeReward::Heal);
  wallet.AddCurrency(CurrencyType::Battle, 6);
  // Soft currency must not count: 6 and 6 would already have reached the 10.
  wallet.AddCurrency(CurrencyType::Soft, 6);
  // An item that is due with all its rewards excluded gives an empty list, while no item being due
  // gives no value at all, as the next line shows.
  EXPECT_THAT(bonuses.CheckBonuses().value(), IsEmpty());
  EXPECT_FALSE(bonuses.CheckBonuses());

  // Makes 6 into 10, so the first item is due. Four of its rewards are left without Heal, and
  // three are offered.
  wallet.AddCurrency(CurrencyType::Battle, 4);
  const auto choices = bonuses.CheckBonuses().value();
  EXPECT_EQ(choices.size(), 3u);
  for (const RewardBonus* choice : choices) EXPECT_NE(choice->typeReward, TypeReward::Heal);
  EXPECT_FALSE(bonuses.CheckBonuses());

  bonuses.ResetBonuses();
  bonuses.InitBonuses();
  // The single choice is the Heal of the item without a condition, so the reset has also lifted
  // the exclusion and made the item due again.
  EXPECT_EQ(bonuses.CheckBonuses().value().size(), 1u);
}

TEST_F(BattleBonusesTest, KillsExplodeAndHealButAnExplosionSetsOffNoOther) {
  BonusManager bonuses({});
  const RewardBonus bonus{.data = {{TypeRewardData::HP, 5}}};
  bonuses.EnableBonusExplosionEnemy(bonus);
  bonuses.EnableBonusLifestealForKill(bonus);
  World& world = systems->GetWorld();
  // Makes a new unit for each call, at (1, 2) and with health 40, the numbers that the posted
  // events must carry.
  auto fallen = [&] { return world.Create().Replace(Position{{1, 2}}).Replace(Health(40)); };
  // This one fell to an explosion: it sets off no other, but still heals by its health.
  bonuses.BonusHandler(fallen().Add<TakeBonusExplosionDamageTag>(), world);
  EXPECT_THAT(TakePosted<BonusExplosionEnemyData>(), IsEmpty());
  EXPECT_EQ(TakePosted<BonusLifestealKillData>().at(0).healthUnit, 40);
  // A fallen unit of the player shows the reverse: it explodes where it stood, and its death heals
  // nobody.
  bonuses.BonusHandler(fallen().Add<PlayerTag>(), world);
  EXPECT_EQ(TakePosted<BonusExplosionEnemyData>().at(0).positionExplosion, Vec2(1, 2));
  EXPECT_THAT(TakePosted<BonusLifestealKillData>(), IsEmpty());
}

}  // namespace
}  // namespace Tovaru::Game
