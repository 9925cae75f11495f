#include "game/api/click_target.h"
#include "game/api/quest_events.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/stats/unit_factors.h"
#include "game/battle/combat/units/unit_reward.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/screen_containers.h"
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/slots_config.h"
#include "game/meta/cards/cards_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "tests/battle_testing.h"

// Who comes when, what it pays, and what upgrades make of the units.
namespace Tovaru::Game {
namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pair;

// Adds what these tests share: flat property levels, custom battles with chosen properties, and a
// hero in the first slot.
class BattleWavesTest : public PlayedBattleTest {
 protected:
  // The same for every level.
  static void SetLevels(const UnitPropertyKey& key, float value) {
    for (auto& property : The<UpgradePropertiesConfig>().properties) {
      // Levels of other properties keep their own value, so calls for different keys can follow
      // one another.
      for (auto& level : property.levels) level.value = property.key == key ? value : level.value;
    }
  }

  // Adds up the levels over all properties of the current battle, so a level given to the wrong
  // one shows as well.
  static int32_t BattleLevels() {
    int32_t sum = 0;
    for (const auto& [key, property] : State().PropertiesInfo()->Properties()) sum += property->Level();
    return sum;
  }

  // At the first location, with these properties open beside the player's own.
  void StartWith(std::initializer_list<UnitPropertyKey> keys) {
    // A copy, so the player's own list is not changed. A key that is already in it is skipped, as
    // it would otherwise stand there twice.
    MetaProperties open = The<MetaState>().GetStorylineProperties();
    for (const UnitPropertyKey& key : keys) {
      if (!FindBy(open, &MetaProperties::value_type::first, key))
        open.emplace_back(key, The<MetaUpgradeManager>().GetProperty(key));
    }
    Battles().StartCustomBattle({.location = Borrow(Story().GetLocation(0)), .upgrades = open});
    game.WaitForBattle();
  }

  Entity StartWithKnight() {
    // Two waves of a minute without enemies keep the battle open and leave the hero's values
    // undisturbed.
    SetWaves({Wave(60, {}), Wave(60, {})});
    The<HeroesManager>().OpenHero("knight", 1);
    The<SlotManager>().SelectHero("knight");
    game.StartBattle(0);
    // at() throws if no hero has come, which fails the test here and not later on an invalid
    // entity.
    return All<HeroTag>().at(0);
  }

  static double Wallet() { return The<BattleCurrencyManager>().GetCurrency(CurrencyType::Battle); }
};

TEST_F(BattleWavesTest, EnemiesComeAlongTheirCurveAsTheirClassMakesThem) {
  // With one curve to choose from, the times of arrival are the same in each run and can be
  // compared below.
  The<MapsDataConfig>().spawnPatterns = {0};
  // This replaces the properties from Wave() as a whole. There is no moveSpeed any more, so
  // further down the tank's speed is the bare factor of its class.
  SetWaves({Wave(10, {3, 0, 1}), Wave(10, {})})[0].properties = {
      {"health", "", 50}, {"damage", "", 1}, {"attackSpeed", "", 2}};
  game.StartBattle(0);
  const double start = The<engine::Clock>().Time();
  std::vector<std::pair<ClassType, float>> came;
  Entity tank;
  const Filter<AITag, MainClass> enemies(GetWorld());
  const auto noting = enemies.OnAdded().Subscribe([&](Entity enemy) {
    came.emplace_back(enemy.Get<MainClass>().value, The<engine::Clock>().Time() - start);
    if (came.back().first == ClassType::Tank) tank = enemy;
    EXPECT_THAT(enemy.Get<Position>().value.Flat().Length(), FloatNear(10, 1.5f));
  });
  game.driver->Wait(3);
  using enum ClassType;
  // The order counts here as well as the times: the tank comes between the first two Meele, only
  // 0.02 seconds after the first.
  EXPECT_THAT(came, ElementsAre(Pair(Meele, FloatNear(0.1f, 0.04f)), Pair(Tank, FloatNear(0.12f, 0.04f)),
                                Pair(Meele, FloatNear(0.6f, 0.04f)), Pair(Meele, FloatNear(1.47f, 0.06f))));
  const auto& factors =
      *The<Providers::Configs::IConfigsProvider>().GetConfig<FactorUnits::UnitsFactorsConfig>();
  EXPECT_EQ(tank.Get<Health>().totalValue, 50 * factors.GetFactor(Tank, "health"));
  EXPECT_EQ(tank.Get<MovementSpeed>().value, factors.GetFactor(Tank, "moveSpeed"));
  const auto& pace = tank.Get<Skills>().BaseSkill().Get<CooldownTrigger>();
  // An attackSpeed of 2 halves the time between two strikes.
  EXPECT_EQ(pace.value, pace.originValue / 2) << "also of who strikes in his own time";
}

TEST_F(BattleWavesTest, WavesGoByTheClockAndTheirKillsAndRewardsGoIntoTheRecord) {
  The<MapsDataConfig>().locations[0].rewardFactor = 1.2f;
  for (WaveData& wave : SetWaves({Wave(4, {2}), Wave(4, {2})}))
    wave.rewards = {Money(CurrencyType::Soft, 10)};
  SetLevels("rewardWaveSoft", 3);
  // Waves add nothing in battle currency, so what is found of it later comes from the kills alone.
  SetLevels("rewardWaveBattle", 0);
  const double gold = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft);
  StartWith({"rewardWaveSoft"});
  const double wallet = Wallet();
  // The price is set when the enemy gets its UnitController. SlayUntil() needs that component too,
  // so nobody is slain before he has his price.
  const auto pricing = Filter<UnitWaveInfo, UnitController>(GetWorld()).OnAdded().Subscribe([](Entity enemy) {
    enemy.Replace(UnitReward{{{CurrencyType::Battle, 5, 5}, {CurrencyType::Soft, 2, 2}}});
  });
  const BattleInfo& record = *State().Info();
  // The enemies die at once, yet the wave still takes its full 4 seconds: it ends by the clock.
  EXPECT_NEAR(SlayUntil([] { return !All<WaveCompletedEvent>().empty(); }), 4, 0.1f);
  EXPECT_NEAR(SlayUntil([&] { return record.HasResult(); }), 4, 0.1f);
  EXPECT_EQ(record.Result().Get(), BattleResult::Win);
  // Each wave pays 10 * 1.2 + 3 = 15, so the property's 3 is not multiplied. Four kills add 4 * 2
  // * 1.2 = 9.6, which makes 30 + 9.6 = 39.6. In battle currency it is 4 * 5 = 20.
  EXPECT_NEAR(record.RewardInfo().GetCurrency(CurrencyType::Soft), 39.6, 1e-4);
  EXPECT_EQ(record.RewardInfo().GetCurrency(CurrencyType::Battle), 20);
  EXPECT_EQ(record.RewardInfo().Currencies().begin()->first, CurrencyType::Hard);  // listed, though 0
  EXPECT_EQ(Wallet(), wallet + 20);
  // Gold stays in the record until the battle is over, while battle currency can be spent at once
  // and is already in its wallet.
  EXPECT_EQ(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft), gold);
  EXPECT_NEAR(SecondsUntil([] { return !Battles().IsBattle(); }), 1.5f, 0.15f);
}

struct BattleGold final : engine::Referable, ITakeBattleCurrencyEvents {
  // Amounts of other currencies are heard but add nothing.
  void OnEvent(CurrencyType type, double amount) override { sum += type == CurrencyType::Soft ? amount : 0; }
  double sum = 0;
};

TEST_F(BattleWavesTest, QuestsHearOfGoldThatAWavePaysAtOnce) {
  // The first reward goes into the battle's record. The second goes straight to the player's
  // wallet, and the test is about the quests hearing of that one too.
  SetWaves({Wave(1, {}), Wave(60, {1})})[0].rewards = {
      Money(CurrencyType::Soft, 10),
      std::make_shared<SoftCurrencyReward>(7, TypeOfCrystalsCoefficient::HellMode)};
  const double before = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft);
  BattleGold quests;
  const auto offered = DI::Offer<ITakeBattleCurrencyEvents>(&quests);
  game.StartBattle(0);
  SecondsUntil([] { return State().Info()->CurrentWave() == 1; });
  game.driver->Step();
  const double paid = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft) - before;
  EXPECT_GT(paid, 0);
  // The two ways must add up to what the quests heard, with nothing missing and nothing told
  // twice.
  EXPECT_EQ(quests.sum, paid + State().Info()->RewardInfo().GetCurrency(CurrencyType::Soft));
}

TEST_F(BattleWavesTest, EachPropertyOfTheEconomyRaisesWhatABattleEarns) {
  The<MapsDataConfig>().spawnPatterns = {0};  // one curve, so that as many enemies come in every battle
  SetWaves({Wave(1, {2}), Wave(1, {2})});
  // Plays one battle with the property at the given level and returns what the record holds of the
  // currency. The level goes back to 0 afterwards, so the cases do not influence each other.
  auto earned = [&](const UnitPropertyKey& key, int32_t level, CurrencyType currency) {
    const auto property = The<MetaUpgradeManager>().GetProperty(key);
    property->SetLevel(level);
    StartWith({key});
    SlayUntil([] { return State().Info()->HasResult(); });
    const double amount = State().Info()->RewardInfo().GetCurrency(currency);
    game.CloseBattle();
    property->SetLevel(0);
    return amount;
  };
  const std::pair<UnitPropertyKey, CurrencyType> cases[]{{"rewardUnitSoft", CurrencyType::Soft},
                                                         {"rewardWaveSoft", CurrencyType::Soft},
                                                         {"rewardUnitBattle", CurrencyType::Battle},
                                                         {"rewardWaveBattle", CurrencyType::Battle}};
  for (const auto& [key, currency] : cases) {
    // The same waves are fought twice, with level 0 and level 9, so the property is the one thing
    // that can raise the sum.
    const double plain = earned(key, 0, currency);
    EXPECT_GT(earned(key, 9, currency), plain) << key.Text();
  }
}

TEST_F(BattleWavesTest, WavesThatEndInOneFrameAreAllPaidAndFirstTimeRewardsOnlyOnce) {
  // Only the second wave has an enemy, a Tank. He is left alive until the spawning is over, so the
  // ends of the waves fall together when he is slain.
  auto& waves = SetWaves({Wave(0.5f, {}), Wave(0.5f, {0, 0, 1}), Wave(0.5f, {})});
  waves[1].saveRewards = {Money(CurrencyType::Hard, 1)};
  waves[2].saveRewards = {Money(CurrencyType::Hard, 10)};
  waves[2].rewards = {Money(CurrencyType::Hard, 100), Money(CurrencyType::Keys, 2.5),
                      std::make_shared<ChestReward>(ChestTier::Tier1)};
  // The first battle pays 1 + 10 + 100 = 111 crystals and 2.5 keys, which count as 2. On old
  // ground the first-time rewards and the keys are gone and 100 crystals remain; the chest comes
  // both times.
  for (const auto& [crystals, keys] : {std::pair(111, 2), std::pair(100, 0)}) {
    Battles().StartBattle(0);  // the second time the chest is shown over the home page
    game.WaitForBattle();
    SecondsUntil([] { return All<SpawnEnemyCycleTag>().empty(); });
    SlayUntil([] { return State().Info()->HasResult(); });
    const BattleResultInfo& earned = State().Info()->RewardInfo();
    EXPECT_EQ(earned.GetCurrency(CurrencyType::Hard), crystals);
    EXPECT_EQ(earned.GetCurrency(CurrencyType::Keys), keys);
    EXPECT_EQ(earned.ChestTakeResults().size(), 1u);
    game.CloseBattle();
    Story().SetPassedLocation(1, false);  // from now on it is old ground
  }
}

TEST_F(BattleWavesTest, WavesWaitWhileTheyAreHeldBackAndChangeTheirLooks) {
  SetWaves({Wave(1, {}), Wave(1, {}), Wave(5, {1})});
  LocationData& location = The<MapsDataConfig>().locations[0];
  location.randomSkinsRate = -1;
  location.randomSkins = {{1, location.skins}};
  game.StartBattle(0);
  // Changed after the start, so the enemy of the third wave can have this look only if the battle
  // draws it from randomSkins as it goes.
  location.randomSkins[0].skins[0].viewId = "snow_melee";
  game.driver->Step();
  // As long as an entity with this tag exists, the waves stand still, even one whose second has
  // long passed.
  const Entity stop = CreateEntity(GetWorld(), EntityType::Battle).Add<StopEnemySpawnTag>();
  game.driver->Wait(2);
  EXPECT_EQ(State().Info()->CurrentWave(), 0);
  stop.Destroy();
  game.driver->Step();
  // A single step later it is wave 1 and not 2: the time spent waiting is not made up for.
  EXPECT_EQ(State().Info()->CurrentWave(), 1);
  SecondsUntil([] { return !All<AITag, UnitController>().empty(); });
  EXPECT_EQ(All<AITag>()[0].Get<UnitData>().unitInfo->rigId, "snow_melee");
}

TEST_F(BattleWavesTest, WavesWaitWhileTheSpeedHasAnOffset) {
  SetWaves({Wave(1, {}), Wave(5, {1})});
  game.StartBattle(0);
  game.driver->Step();
  // The clock still runs with an offset, unlike in a pause, yet the first wave must outlast its
  // one second. Once the offset is back at 0, the next wave comes almost at once.
  The<ITimeManager>().SetTimeScaleOffset(0.5f, true);
  game.driver->Wait(2);
  EXPECT_EQ(State().Info()->CurrentWave(), 0);
  The<ITimeManager>().SetTimeScaleOffset(0, true);
  game.driver->Wait(0.1f);
  EXPECT_EQ(State().Info()->CurrentWave(), 1);
}

// Container and item in one: it hands itself out as the free item, so both kinds of calls end up
// in the same list. Ticks of the timer are ignored, which leaves the beginning and the end of the
// wait.
struct HeroStrip final : engine::Referable, ISpawnHeroContainer, ISpawnHeroItem {
  engine::Ref<ISpawnHeroItem> GetFreeItemSpawn() override { return this; }
  void Init(const std::string& text, const std::string& hero) override { told.push_back(hero + " " + text); }
  void UpdateTimer(const std::string&) override {}
  void Hide() override { told.push_back("hidden"); }
  std::vector<std::string> told;
};

TEST_F(BattleWavesTest, AFallenHeroComesBackWhileTheCastleStands) {
  The<HeroesConfig>().spawnTime = 5;
  const Entity first = StartWithKnight();
  HeroStrip strip;
  const auto offered = DI::Offer<ISpawnHeroContainer>(&strip);  // in place of the screen's
  Battles().SetBattleSpeed(1);
  first.Get<Health>().SetValue(0);
  // The fallen hero may still be in the world, so he is taken off the count. While he lies there
  // it is 1 > 1, once he is gone 0 > 0, and with the new one 2 > 1 or 1 > 0. Five seconds at speed
  // 1 take 2.5 real ones.
  EXPECT_NEAR(SecondsUntil([&] { return All<HeroTag>().size() > size_t(first.IsAlive()); }), 2.5f, 0.1f);
  EXPECT_THAT(strip.told, ElementsAre("knight 5", "hidden"));

  // Somebody who was turned puts the defeat off beyond the castle's end.
  const Entity turned = CreateEntity(GetWorld(), EntityType::Battle)
                            .Add<UnitTag>()
                            .Add<PlayerTag>()
                            .Add<SwitchedSides>()
                            .Add<RenderedTag>();
  game.driver->Step(5);
  Castle().Get<Health>().SetValue(0);
  SecondsUntil([] { return All<MainCastleTag>().empty(); });
  // Long enough for a hero to return at this speed, so the empty lists show that nobody comes back
  // once the castle has fallen.
  game.driver->Wait(3);
  EXPECT_TRUE(All<MainCastleTag>().empty());
  EXPECT_TRUE(All<HeroTag>().empty());
  EXPECT_FALSE(State().Info()->HasResult());
  // With the last one on the player's side gone, the defeat is due in the very next step.
  turned.Destroy();
  game.driver->Step();
  EXPECT_EQ(State().Info()->Result().Get(), BattleResult::Defeat);
}

TEST_F(BattleWavesTest, AnUpgradeCostsTheBattlesOwnPriceAndReachesOnlyThePlayersUnits) {
  SetWaves({Wave(60, {1}), Wave(60, {})});
  The<MetaUpgradeManager>().GiveUpgrades("damage", 1);
  const auto& levels = The<UpgradePropertiesConfig>().GetProperty("damage")->levels;
  game.StartBattle(0);
  SecondsUntil([] { return !All<AITag, UnitController>().empty(); });
  // Changes sides by its tags: it now belongs to the player but did not start as his unit, so his
  // upgrades must pass it by.
  const Entity turned = All<AITag>()[0].Remove<AITag>().Add<PlayerTag>();
  EXPECT_EQ(Castle().Get<Power>().value, levels[1].value);

  // The money covers the first level and leaves one less than the second costs, so the second
  // attempt has to fail and must not take anything.
  const double left = levels[1].battlePrice - 1;
  The<BattleCurrencyManager>().SetCurrency(CurrencyType::Battle, levels[0].battlePrice + left);
  const Entity waiting = Castle();  // as if its view were still on the way
  const UnitController view = waiting.Get<UnitController>();
  // The upgrade happens while the castle lacks this component. The level must not be lost when it
  // is put back.
  waiting.Remove<UnitController>();
  EXPECT_TRUE(BattleUpgrades().Upgrade("damage"));
  EXPECT_FALSE(BattleUpgrades().Upgrade("damage"));
  game.driver->Step();
  waiting.Replace(view);
  EXPECT_EQ(Wallet(), left);
  // One level from home and one from the battle add up to levels[2]. The turned unit keeps the
  // damage of 1 from its wave, and after the battle the castle is back at levels[1].
  EXPECT_EQ(Castle().Get<Power>().value, levels[2].value);
  EXPECT_EQ(turned.Get<Power>().value, 1);
  game.CloseBattle();
  EXPECT_EQ(Castle().Get<Power>().value, levels[1].value);
}

TEST_F(BattleWavesTest, AnEquippedCardCountsFromTheStart) {
  // Taken from the castle at home before the card is equipped; the battle's castle must have
  // exactly the card's value more.
  const float plain = Castle().Get<Power>().value;
  auto& cards = The<CardsManager>();
  ASSERT_TRUE(cards.EquipCard(*cards.AddCard("sharp_bolts", 1), 0));
  game.StartBattle(0);
  EXPECT_GT(cards.GetEquippedCardPropertyValue("damage"), 0);
  EXPECT_EQ(Castle().Get<Power>().value, plain + cards.GetEquippedCardPropertyValue("damage"));
}

TEST_F(BattleWavesTest, AHeroGetsHisSlotsBonusOnce) {
  auto& table = The<SlotsConfig>().levels;
  table[0].attack = 10;
  table[1].attack = 25;
  const Entity knight = StartWithKnight();
  const float base = The<HeroesManager>().GetHeroState("knight").power;
  // Each round gives an unrelated upgrade, which makes the values be worked out anew. The bonus of
  // 10 percent must stay at 1.1 and not grow to 1.21.
  for (int i = 0; i < 3; ++i) {
    EXPECT_FLOAT_EQ(knight.Get<Power>().value, base * 1.1f);
    BattleUpgrades().GiveUpgrades("health", 1);
    game.driver->Step();
  }
  The<BattleCurrencyManager>().AddCurrency(CurrencyType::Battle, 100);
  ASSERT_TRUE(The<SlotManager>().UpgradeBattleSlot(0, "knight"));
  game.driver->Step();
  // The next slot level replaces the first: 1.25 times the base, not 1.1 * 1.25.
  EXPECT_FLOAT_EQ(knight.Get<Power>().value, base * 1.25f);
}

TEST_F(BattleWavesTest, AHerosLevelRaisesHisSkillsOnce) {
  // A reference into the config, emptied for the plain value and filled again for the second
  // battle.
  auto& bonuses = const_cast<LevelUpgradeData*>(The<HeroesManager>().GetCurrentLvlUpgrade("knight"))->skills;
  bonuses.clear();
  const float plain = StartWithKnight().Get<Skills>().BaseSkill().Get<Range>().value;
  game.CloseBattle();
  bonuses = {{"blow", TypePropertyUpgrade::RangePercent, 50}, {"blow", TypePropertyUpgrade::Duration, 2}};
  game.StartBattle(0);
  // Forces another calculation. The range must stay at 1.5 times and not reach 2.25, and the
  // duration stays 2.
  BattleUpgrades().GiveUpgrades("health", 1);
  game.driver->Step();
  const Entity blow = All<HeroTag>().at(0).Get<Skills>().BaseSkill();
  EXPECT_FLOAT_EQ(blow.Get<Range>().value, plain * 1.5f);
  EXPECT_EQ(blow.Get<Duration>().value, 2);
}

TEST_F(BattleWavesTest, SkillsEarnOnlyInBattlesAndWhatTheyAddToARangeAddsUp) {
  const auto* data = The<BlueprintStore>().Define<SkillBlueprintData>("", R"({
    "id": "alchemy", "components": [{ "type": "Percent", "value": 20 }],
    "activationTriggers": [], "executionConditions": [], "actionsOnCancel": [], "actionsOnExecute": [
      { "type": "AddCurrency", "value": 5, "currencyType": "Soft", "rewardType": "Alchemy" },
      { "type": "SelectTargets", "who": "Invoker" },
      { "type": "CreateUpgradeRangeAreaTarget", "skillTargetId": "blow" }] })");
  // Builds the skill by hand and runs its actions at once on the castle. With a value given, the
  // first action, the one that pays, is upgraded before it runs.
  auto cast = [&](std::optional<float> upgrade) {
    const Entity skill = CreateEntity(GetWorld(), EntityType::Battle);
    SkillBlueprint(SkillType::Passive, *data, {}).SetupEntity(skill, GetWorld());
    if (upgrade) data->actionsOnExecute->components[0]->Apply(skill, *upgrade);
    for (const auto& task : *skill.Get<Skill>().actionsOnExecuteTasks)
      task->Execute(Castle(), skill, GetWorld());
  };
  // At home the skill runs as well, but nothing may be recorded.
  cast({});
  EXPECT_TRUE(State().Info()->RewardInfo().SkillCurrencies().empty());

  game.StartBattle(0);
  Castle().Get<AddRangePercent>().Add("another", "blow", 10);
  cast({});
  cast(30);
  const auto& [kind, earned] = State().Info()->RewardInfo().SkillCurrencies().at(0);
  EXPECT_EQ(kind, EndBattleRewardType::Alchemy);
  // The plain cast pays 5 and the upgraded one 30. For the range, 10 percent from the other skill
  // and 20 from this one make 0.3, although this one was cast twice.
  EXPECT_EQ(earned.Get(CurrencyType::Soft), 35);
  EXPECT_FLOAT_EQ(Castle().Get<AddRangePercent>().upgrades["blow"], 0.3f);
}

TEST_F(BattleWavesTest, LuckGivesFreeLevelsAtItsPaceAndNoneAtHome) {
  SetWaves({Wave(60, {}), Wave(60, {})});
  // A chance of 1 and a pause of 3 seconds take luck out of it: 10 seconds give levels at about 3,
  // 6 and 9, so three.
  SetLevels("luckChance", 1);
  SetLevels("luckCooldown", 3);
  PropertyUpgradeCategory& economy = *The<MetaState>().CategoriesInfo().GetCategory("economy");
  economy.SetLevel(economy.MaxLevel());
  // The hub's location is built again after the settings were changed, so the zero below holds
  // with the luck turned up.
  const engine::Task<> home = Battles().RespawnEnemyHubStoryLocation();
  SecondsUntil([&] { return home.IsDone(); });
  game.driver->Wait(10);
  EXPECT_EQ(BattleLevels(), 0);

  StartWith({"luckChance", "luckCooldown"});
  const double wallet = Wallet();
  game.driver->Wait(10);
  EXPECT_EQ(BattleLevels(), 3);
  // The levels are free, so the wallet must be untouched.
  EXPECT_EQ(Wallet(), wallet);
}

TEST_F(BattleWavesTest, TheDogVisitsOnceAndGivesItsLevelsWhenItIsTapped) {
  DogMopsData& dog = *The<BattleRewardConfig>().dogMops;
  // A certain visit, allowed at the first location from wave 1 to 2. Wave 0 takes a second, which
  // is when the dog is expected.
  dog.chance = 100;
  dog.locations = {{0}};
  dog.waves = {{1, 2}};
  dog.upgradesFree = {{{"damage", 2, 3}}};
  SetWaves({Wave(1, {}), Wave(3, {}), Wave(60, {})});
  game.StartBattle(0);
  EXPECT_NEAR(SecondsUntil([] { return !All<DogMopsTag>().empty(); }), 1, 0.2f);
  game.driver->WaitFor("ClickTarget/Button");
  EXPECT_EQ(BattleLevels(), 0);
  game.driver->Wait(0.5f);
  const engine::Object& gift = game.driver->Get("ClickTarget/Button/Bubble/Tail");
  const Vec3 time = game.driver->Get("Bars/Lifetime").Position();
  // The time bar is converted into the same space as the bubble and has to lie beyond its edge, so
  // the two do not overlap.
  EXPECT_LT(The<CamerasController>().WorldToScreenPoint(time, &gift).y, gift.Rect().WorldBounds().y)
      << "how long it stays can be read";

  game.driver->Tap("ClickTarget/Button");
  game.driver->WaitFor("DogAlert/Panel");
  // Copied before the alert is closed, so it can be compared after the dog has gone.
  const auto given = State().Info()->DogUpgrades().FreeUpgrades();
  EXPECT_FALSE(game.driver->Find("ClickTarget/Button")) << "it has nothing more to give";
  game.driver->Tap("DogAlert/Panel/Close");
  SecondsUntil([] { return All<DogMopsTag>().empty(); });
  ASSERT_EQ(given.size(), 1u);
  EXPECT_EQ(given[0].key, "damage");
  EXPECT_THAT(given[0].levels, testing::AnyOf(2, 3));
  EXPECT_EQ(BattleLevels(), given[0].levels);
  // By now the third wave has begun, still within the allowed waves and at full chance, yet there
  // must be no second visit.
  game.driver->Wait(4);
  EXPECT_TRUE(All<DogMopsTag>().empty());
}

}  // namespace
}  // namespace Tovaru::Game
