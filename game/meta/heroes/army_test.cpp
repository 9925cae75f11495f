/*
 * Runs heroes, loans, slots, the mine, hell mode energy and the gold bonus against small tables,
 * most of them written in the fixture. A test sets up money or a save, acts through the managers,
 * and compares levels, cards and money afterwards. Many call Restart in between, so that what is
 * compared has been through the save. Tests of loans move the clock with SetTotalTime and then
 * call Step, which lets the loans react to it.
 */
#include <gmock/gmock.h>

#include "game/api/battle_flow.h"
#include "game/api/global_bonuses.h"
#include "game/api/quest_events.h"
#include "game/battle/ecs/game_systems.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/hell_mode/hell_mode_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/slots/upgrade_slot_event.h"
#include "game/meta/versus/clans_versus_state.h"
#include "game/testing/economy_testing.h"

namespace Tovaru::Game {
namespace {

using testing::ElementsAre;
using testing::FieldsAre;
using testing::Optional;

struct Quests final : IQuestEvents {
  void ExecuteQuests(bool, const EventKey&, const EventArgs& args) override { last = args; }
  EventArgs last;
};

struct ArmyTest : EconomyTest {
  ArmyTest() {
    DI::Add<IQuestEvents>(&quests);
    Hold(0, 0);
    // A hero's card too many is worth 500 gold here: value 2 times coefficient 2.5 times the rate
    // of 100.
    Config<MainConfig>(R"({"currency_rate": [{"location_index": 0, "gold_rate": 100}],
      "crystals_to_gold_coeffs": [{"type": 9, "coef": 1}, {"type": 11, "coef": 2.5}],
      "hero_over_cards_coeffs": [{"rarity_id": 0, "coef": 11, "value": 2}]})");
    Config<HeroesConfig>(R"({"heroes": [{"key": "a", "isAvailable": true}, {"key": "b", "isAvailable": true},
      {"key": "guest", "isAvailable": true, "is_temporary_hero": true}]})");
    // Going from level 1 to the last, 5, takes 10 + 20 + 30 + 40 = 100 cards. The guest gets a
    // copy of this table below, while "b" has none.
    auto& tables = Config<UpgradeHeroesConfig>(R"({"upgrade_heroes": [{"id_hero": "a", "levels": [
      {"lvl": 1, "stats": {"health": 50, "power": 5}}, {"lvl": 2, "count_card": 10, "price": 70},
      {"lvl": 3, "count_card": 20}, {"lvl": 4, "count_card": 30}, {"lvl": 5, "count_card": 40}]}]})")
                       .heroes;
    tables.push_back(tables[0]);
    tables[1].idHero = "guest";
    Config<SlotsConfig>(R"({"count_slots": 3, "price_buy_slot": [0, 80, 200, 1], "slots_upgrade": [
      {"lvl": 1, "price_iron": 12}, {"lvl": 2, "attack": 5, "price_gold": 100, "price_iron": 15},
      {"lvl": 3, "attack": 10, "hp": 20, "price_gold": 200}]})");
  }

  void Lend(const char* hero, int64_t seconds, int32_t level = 3) {  // each second is worth 50 gold
    // Half a crystal for each second, at coefficient 1 and a rate of 100, makes those 50.
    Rewards().TakeReward(
        TemporaryHeroReward(hero, level, seconds, TypeOfCrystalsCoefficient::TemporaryHero, 0.5f));
  }
  static auto Has(int32_t level, int32_t cards) { return Optional(FieldsAre(testing::_, level, cards)); }

  Quests quests;
};

// ---- Heroes ----

TEST_F(ArmyTest, CardsOpenAHeroAndThoseBeyondHisLevelsArePaid) {
  // His levels can use 100 of the 150 cards, and the other 50 bring 50 * 500 = 25,000 gold.
  const auto result = std::get<HeroTakeResult>(Rewards().TakeReward(HeroReward("a", 150)));
  EXPECT_THAT(result, FieldsAre(100, 25'000, "a"));
  EXPECT_EQ(Heroes().State().CountNewHero(), 1);
  Restart();
  EXPECT_THAT(Heroes().GetSaveDataHero("a"), Has(1, 100));
  EXPECT_EQ(Gold(), 25'000);
  EXPECT_TRUE(NewBoard().IsNew(RewardType::Hero, "a"));
  EXPECT_FALSE(NewBoard().IsNew(RewardType::TemporaryHero, "a"));
  EXPECT_TRUE(NewBoard().Delete(RewardType::Hero, "a"));
  Heroes().SetCards("a", 1);
  EXPECT_FALSE(NewBoard().IsNew(RewardType::Hero, "a"));
}

TEST_F(ArmyTest, AnUpgradeThatIsRefusedCostsNothing) {
  Hold(100, 0);
  auto refusal = [this](const char* hero) {
    const double before = Gold();
    EXPECT_FALSE(Heroes().UpgradeHero(hero));
    EXPECT_EQ(Gold(), before);
    return Heroes().CheckUpgradeHero(hero).refusal;
  };
  EXPECT_EQ(refusal("nobody"), Refusal::Unknown);
  EXPECT_EQ(refusal("a"), Refusal::Closed);
  Heroes().SetCards("a", 9);
  EXPECT_EQ(refusal("a"), Refusal::NotEnoughCards);
  // That makes 9 + 3 = 12 cards. The level takes 10 of them and 70 of the 100 gold, which leaves 2
  // and 30.
  Heroes().SetCards("a", 3);
  EXPECT_TRUE(Heroes().UpgradeHero("a"));
  EXPECT_THAT(Heroes().GetSaveDataHero("a"), Has(2, 2));
  EXPECT_EQ(Gold(), 30);
  EXPECT_THAT(liveOps.reports, ElementsAre(R"(upgrade_hero {"hero_key":"a","lvl":2})"));
  EXPECT_EQ(std::get<int32_t>(quests.last.at(0).value), 2);
  EXPECT_THAT(Heroes().GetHeroState("a"), FieldsAre(50, 5));  // that level has no stats of its own

  Heroes().SetCards("guest", 10);
  EXPECT_EQ(refusal("guest"), Refusal::NotEnoughMoney);
  Heroes().State().SetHeroLevel("a", 5);
  EXPECT_EQ(refusal("a"), Refusal::AtMaximum);
}

TEST_F(ArmyTest, CardsAndLevelsOutlastTablesThatAreMissingOrShort) {
  // Each hero is a case of his own: "a" will stand above the shortened table, "b" has no table,
  // "gone" is not in the list of heroes, and "guest" holds more cards than his levels will need.
  HaveSaved("heroes_state", R"({"heroes_open": [{"id_hero": "a", "lvl_hero": 4, "count_cards": 35},
      {"id_hero": "b", "lvl_hero": 7, "count_cards": 8}, {"id_hero": "gone", "lvl_hero": 2, "count_cards": 3},
      {"id_hero": "guest", "lvl_hero": 1, "count_cards": 100}]})");
  const auto before = save.root["heroes_state"];
  for (auto& table : Config<UpgradeHeroesConfig>().heroes) table.levels.resize(3);
  Heroes().PostInit(false);
  EXPECT_EQ(Heroes().State().GetLvlHero("a"), 3);
  // He holds 100 cards and now needs 10 + 20 = 30, so there is no room for these 2, and his own 70
  // too many are not handed back.
  EXPECT_EQ(Heroes().SetCards("guest", 2), 2);  // only the new ones
  Restart();
  EXPECT_EQ(save.root["heroes_state"], before);

  Config<HeroesConfig>().heroes[2].isAvailable = false;  // his cards would be paid with nothing
  // The guest's surplus is worth 0 while he is unavailable, so it is left alone. The others count
  // as having none, for want of a table or of their saved level in it.
  Heroes().PostInit(true);
  Restart();
  EXPECT_EQ(save.root["heroes_state"], before);

  Config<HeroesConfig>().heroes[2].isAvailable = true;
  Heroes().PostInit(true);
  EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(1, 30));
  EXPECT_EQ(Gold(), 70 * 500);
}

// ---- Heroes who are lent ----

struct Battles final : IBattleManager {
  bool IsBattle() const override { return isOn; }
  bool IsDemo() const override { return false; }
  bool isOn = true;
};

TEST_F(ArmyTest, ALentHeroLeavesWhenHisTimeAndTheBattleAreOver) {
  SetTotalTime(1000);
  Lend("guest", 3600);
  // The second loan extends the first: 1000 + 3600 + 1800 = 6400.
  Lend("guest", 1800);
  Slots().SelectHero("guest");
  Restart();
  Rewards();
  EXPECT_EQ(Heroes().GetEndTimeTemporaryHero("guest"), 6400);
  EXPECT_TRUE(NewBoard().IsNew(RewardType::TemporaryHero, "guest"));
  SetTotalTime(6399);
  Step();
  EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(3, 0));

  Battles battles;
  DI::Add<IBattleManager>(&battles);
  SetTotalTime(6400);
  Step();
  EXPECT_TRUE(Heroes().HeroIsSelect("guest"));
  battles.isOn = false;
  // Now he goes, his slot is emptied and his mark on the board is deleted. Time that he has served
  // is not paid.
  Step();
  EXPECT_FALSE(Heroes().CheckOpenHero("guest"));
  EXPECT_THAT(Slots().GetSelectHeroesId(), ElementsAre(""));
  EXPECT_FALSE(NewBoard().IsNew(RewardType::TemporaryHero, "guest"));
  EXPECT_EQ(Gold(), 0);
}

TEST_F(ArmyTest, ALentHeroHasTheBestLevelThatWasPromised) {
  // All three loans go to the same hero, and OpenHero keeps the higher level, so a promise of 3
  // after one of 4 leaves him at 4.
  for (const auto& [promised, level] : {std::pair(2, 2), {4, 4}, {3, 4}}) {
    Lend("guest", 100, promised);
    EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(level, 0));
  }
}

TEST_F(ArmyTest, TimeThatIsOfNoUseIsPaidAndTheOwnedHeroIsLeftAlone) {
  Heroes().State().SetHeroLevel("guest", 5);  // he holds no cards
  Slots().SelectHero("guest");
  Lend("guest", 10);
  EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(5, 0));
  EXPECT_TRUE(Heroes().HeroIsSelect("guest"));
  EXPECT_FALSE(Heroes().IsTemporaryHero("guest"));
  Lend("a", 10);  // who is never lent
  Lend("nobody", 10);
  EXPECT_EQ(Heroes().CountOpenHero(), 1);
  // This is the worth of 20 of the 30 seconds offered, at 50 gold each.
  EXPECT_EQ(Gold(), 1000);
  EXPECT_EQ(Heroes().State().HeroesAvailableChestFilter().size(), 3);
}

TEST_F(ArmyTest, CardsMakeALentHeroThePlayersOwn) {
  Lend("guest", 100);
  EXPECT_EQ(Heroes().State().HeroesAvailableChestFilter().size(), 2);
  Slots().SelectHero("guest");
  SetTotalTime(60);
  // The loan ends first. Its last 40 seconds are paid, and he starts over at level 1, where all 90
  // cards are of use. At level 3 he would need only 30 + 40 = 70, and 20 cards would be paid as
  // well.
  Rewards().TakeReward(HeroReward("guest", 90));  // his lent level would need fewer
  EXPECT_EQ(Gold(), 40 * 50);
  SetTotalTime(200);
  Step();
  EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(1, 90));
  EXPECT_TRUE(Heroes().HeroIsSelect("guest"));
}

TEST_F(ArmyTest, ALentHeroWhoIsAGiftStays) {
  Lend("guest", 100);
  // He was lent at level 3 but ends at 2, so the lent level must be gone before the gift is
  // compared with it.
  Heroes().RaiseToLevel("guest", 2);
  SetTotalTime(200);
  Step();
  EXPECT_THAT(Heroes().GetSaveDataHero("guest"), Has(2, 0));
}

TEST_F(ArmyTest, OneWhoCannotBeLentAnyMoreIsPaidAtTheStart) {
  Lend("guest", 100);
  Restart();
  Config<HeroesConfig>().heroes[2].isTemporaryHero = false;
  Rewards();
  EXPECT_EQ(Gold(), 5000);
  EXPECT_EQ(Heroes().CountOpenHero(), 0);
}

// ---- Slots ----

TEST_F(ArmyTest, SlotsAreBoughtInTheirOrderAndNoOtherCostsAnything) {
  Hold(0, 300);
  // Slot 2 has to wait for slot 1, and slot 3 lies beyond the count of three although the table
  // has a price for it.
  for (int32_t index : {-1, 0, 2, 3}) EXPECT_FALSE(Slots().BuySlot(index)) << index;
  EXPECT_TRUE(Slots().SelectHero("a"));
  EXPECT_TRUE(Slots().SelectHero("b"));  // in place of the first
  EXPECT_TRUE(Slots().BuySlot(1));
  EXPECT_TRUE(Slots().BuySlot(2));
  EXPECT_FALSE(Slots().BuySlot(3));
  EXPECT_EQ(Crystals(), 20);
  // "b" is in the first slot already and stays there, "a" takes the next free one, and an unknown
  // hero takes none.
  for (const char* hero : {"b", "a", "nobody"}) Slots().SelectHero(hero);
  Restart();
  EXPECT_THAT(Slots().GetSelectHeroesId(), ElementsAre("b", "a", ""));
}

TEST_F(ArmyTest, AHeroWhoIsNotInTheGameTodayLeavesHisSlotToOthers) {
  Hold(0, 80);
  Slots().BuySlot(1);
  for (const char* hero : {"a", "b"}) Slots().SelectHero(hero);
  for (const bool isAvailable : {false, true, false}) {
    Config<HeroesConfig>().heroes[1].isAvailable = isAvailable;
    Restart();
    EXPECT_THAT(Slots().GetSelectHeroesId(), ElementsAre("a", isAvailable ? "b" : ""));
  }
  // While "b" is unavailable his slot counts as free, so the next hero chosen takes it.
  Slots().SelectHero("guest");
  EXPECT_THAT(Slots().GetSelectHeroesId(), ElementsAre("a", "guest"));
}

TEST_F(ArmyTest, ASlotIsNotRaisedWithoutItsWholePrice) {
  Hold(99, 0);
  EXPECT_FALSE(Slots().UpgradeSlot(0));
  EXPECT_EQ(Slots().CheckUpgradeSlot(0).refusal, Refusal::NotEnoughMoney);
  EXPECT_EQ(Gold(), 99);
  Money().AddCurrency(CurrencyType::Soft, 1);
  EXPECT_TRUE(Slots().UpgradeSlot(0));
  EXPECT_EQ(Gold(), 0);
}

TEST_F(ArmyTest, RaisesInABattleStartFromTheSlotsLevelAtTheFirstPrice) {
  Hold(100, 0);
  Systems::GameSystems game;
  auto& wallet = Manager<BattleCurrencyManager>(Config<HubConfig>().currencies);
  wallet.AddCurrency(CurrencyType::Battle, 50);
  Slots().SelectHero("a");
  EXPECT_TRUE(Slots().UpgradeSlot(0));
  EXPECT_EQ(liveOps.CountEvents<SlotLevelUpTriggerEvent>(), 1);
  EXPECT_FALSE(Slots().UpgradeBattleSlot(0, "a"));  // no battle has begun

  Slots().ResetBattleUpgrade();
  // The slot stands at level 2, so this raise reaches 3 with its bonus of 10 and 20. It still
  // costs the first iron price, 12 and not 15, which leaves 50 - 12 = 38.
  EXPECT_TRUE(Slots().UpgradeBattleSlot(0, "a"));
  EXPECT_FALSE(Slots().UpgradeBattleSlot(0, "a"));  // at the top
  EXPECT_EQ(wallet.GetCurrency(CurrencyType::Battle), 38);
  EXPECT_THAT(Slots().GetBonusFromSlotByIdHero("a"), FieldsAre(10, 20));
  EXPECT_THAT(Slots().GetBonusFromSlotByIdHero("b"), FieldsAre(0, 0));
  const Filter<Components::UpgradeSlotEvent> events(game.GetWorld());
  EXPECT_EQ(events.First().Get<Components::UpgradeSlotEvent>().keyHero, "a");
  Slots().ResetBattleUpgrade();
  EXPECT_THAT(Slots().GetBonusFromSlotByIdHero("a"), FieldsAre(5, 0));
}

TEST_F(ArmyTest, SlotsAndPointsBeyondTheConfiguredOnesStayInTheSave) {
  HaveSaved("slot_state", R"({"heroes_select": [{"id_hero": "a"}, {"id_hero": ""}, {"id_hero": "b"}],
                              "lvl_upg_slots": [9, 1, 2]})");
  HaveSaved("clans_versus",
            R"({"loc_s": [{"wv_indx": 1, "lst_psed_indx": 0}, {"wv_indx": 4, "lst_psed_indx": 3}]})");
  const auto before = save.root;
  // Only two slots are shown now, which hides "b" in the third, and the saved level 9 reads as 3,
  // the last in the table. The save must keep both.
  Config<SlotsConfig>().countSlots = 2;
  EXPECT_THAT(Slots().GetSelectHeroesId(), ElementsAre("a", ""));
  EXPECT_EQ(Slots().GetSlotLvl(0), 3);
  Config<ClansVersusConfig>().points.resize(1);
  const auto points = State<ClansVersusState>(Config<ClansVersusConfig>()).Points();
  ASSERT_EQ(points.size(), 1);
  EXPECT_EQ(points[0].Id(), 1);
  EXPECT_EQ(points[0].CurrentWave(), 1);
  Restart();
  for (const char* key : {"slot_state", "clans_versus"}) EXPECT_EQ(save.root[key], before[key]);
}

// ---- What runs while the player is away ----

TEST_F(ArmyTest, TheMineFillsUpToItsCapacity) {
  struct HalfMore final : IGBonusUpgradeManager {
    float GetCurrencyUpgradePercent(CurrencyType) const override { return 0; }
    float GetShopCurrencyUpgradePercent(CurrencyType) const override { return 0; }
    float GetFinalAllCurrencyGBonusFactor(int32_t) const override { return 0.5f; }
  } bonuses;
  DI::Add<IGBonusUpgradeManager>(&bonuses);
  MiningConfig config{{.softTickSizeTime = 60, .softTickSize = 2}};
  LocationData& location = Config<MapsDataConfig>().locations[0];
  location.rewardFactor = 1.5f;
  location.maxMineCapacity = 110.5f;
  auto mine = [&]() -> MineManager& {
    Money();
    return Manager<MineManager>(State<MineState>(), config, Storyline(), Time());
  };
  mine();
  // With the step of 0.2 this comes to 59.7 seconds, just short of the 60 that a tick takes. The
  // wait after it carries the mine over.
  Restart(59.5f);
  mine();
  Step(1, 0.2f);
  EXPECT_EQ(mine().SoftCurrent(), 0);
  Wait(0.5);
  EXPECT_EQ(mine().SoftCurrent(), 12);

  Restart(36'000);
  int overflows = 0;
  auto listening = mine().OnMineComplete().Subscribe([&](float) { ++overflows; });
  Step();
  EXPECT_EQ(overflows, 1);
  mine().SetTutorialCapacity();  // which shows what is there
  EXPECT_EQ(mine().TakeReward(false), 110.5f);
  EXPECT_EQ(Gold(), 110);
  mine().AddGold(10.5f);
  // True doubles the 10.5 to 21, and 110 + 21 = 131 in whole gold.
  mine().TakeReward(true);
  EXPECT_EQ(Gold(), 131);
  EXPECT_EQ(std::get<CurrencyTaken>(quests.last.at(0).value).amount, 21);

  config.levelData.softTickSizeTime = 0;
  log.clear();
  Step(3);
  EXPECT_EQ(log.size(), 1);
}

TEST_F(ArmyTest, EnergyReturnsUnitByUnit) {
  Config<HellModeConfig>(R"({"max_energy": 5, "energy_regen_rate": 600, "energy_by_ads_regen_rate": 50})");
  auto hell = [this]() -> HellModeState& { return State<HellModeState>(Config<HellModeConfig>()); };
  EXPECT_EQ(hell().EnergyCount(), 5);
  for (int i = 0; i < 3; ++i) hell().SpendEnergy();
  Restart(500);
  EXPECT_EQ(hell().EnergyCount(), 2);
  EXPECT_EQ(hell().EnergyRestoreTime(), 100);
  // These are the 100 seconds left and two whole waits of 600, so three units come, and the next
  // wait stands at its full 600.
  Restart(1300);
  EXPECT_EQ(hell().EnergyCount(), 5);
  EXPECT_EQ(hell().EnergyRestoreTime(), 600);

  // An ad is accepted at full energy too. It starts a wait of 50 seconds, within which the second
  // ad is refused.
  EXPECT_TRUE(hell().RestoreEnergy(true));
  while (hell().SpendEnergy()) {
  }
  EXPECT_FALSE(hell().RestoreEnergy(true));
  EXPECT_FALSE(Manager<HellModeManager>(hell(), Time()).HellModeBattleStart());
  EXPECT_EQ(hell().EnergyCount(), 0);
  Wait(51);
  EXPECT_TRUE(hell().RestoreEnergy(true));
}

TEST_F(ArmyTest, ALongGoldBonusRunsDownFrameByFrame) {
  const RewardPtr tenDays = ParseReward(R"({"reward_type": 11, "time": 864000})");
  Rewards().TakeReward(tenDays);
  Rewards().TakeReward(tenDays);
  // The 60 frames make one second. At 1.7 million a float moves in steps of 0.125, so taking a
  // sixtieth from it would round back to the same number and the bonus would never end. The time
  // is therefore a double.
  Step(60);
  EXPECT_NEAR(GoldBonus().State().time, 2 * 864'000 - 1, 0.05);
  // This is about a second more than is left, and the time stops at 0 instead of going below.
  Restart(2 * 864'000);
  EXPECT_FALSE(GoldBonus().State().IsActive());
  EXPECT_EQ(GoldBonus().State().time, 0);
}

}  // namespace
}  // namespace Tovaru::Game
