/*
 * Plays whole battles in the running game and checks what they leave behind: money, story
 * progress, the page that opens, the clock and the shown location. Most tests get a game waiting
 * at home from PlayedBattleTest, edit configs before the battle starts, drive it by taps or
 * through BattleManager and BattleController, and then read BattleState and the meta managers.
 * What a battle recorded has to be read while it still exists, or through a shared record that
 * outlives it. A restart in the middle of a test shows what was really saved. The last two tests
 * build games of their own instead of using the fixture.
 */
#include "tests/battle_testing.h"

#include <filesystem>

#include "engine/core/haste.h"
#include "engine/core/loop.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "game/api/quest_events.h"
#include "game/battle/combat/skills/cooldown.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/unit_reward.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/slots/slot_manager.h"

// From the start of a battle to the hub again.
namespace Tovaru::Game {
namespace {

using GameCore::Features::Alerts::AlertsFeature;
using GameCore::Features::Alerts::ErrorAlert;
using BattleLifeTest = PlayedBattleTest;
using testing::ElementsAre;

// Casts the constness away from the very object that the provider hands out, so an edit reaches
// the code that reads this config. The pointer is dereferenced unchecked, so the config has to
// exist.
template <class T>
T& Editable() {
  return const_cast<T&>(*The<Providers::Configs::IConfigsProvider>().GetConfig<T>());
}

bool AreBadgesBlocked() {
  return The<AlertsFeature>().HasBlockers(GameCore::Features::Alerts::AlertKinds::Badge);
}

TEST_F(BattleLifeTest, ARoundIsPlayedByTapsPaysOnceAndIsRemembered) {
  // Only the second wave carries a reward. The record must end above 30, so something besides that
  // wave has to pay as well.
  SetWaves({Wave(2, {1}), Wave(2, {1})})[1].rewards = {Money(CurrencyType::Soft, 30)};
  const double gold = The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft);
  // A Const entity is the counterpart to the battle's own ones: the clearing has to destroy those
  // and leave this one alive.
  const Entity lasting = CreateEntity(GetWorld(), EntityType::Const);
  game.driver->Tap("Home/Page/Battle");
  game.driver->WaitFor("BattleScreen/Page/Pause");
  EXPECT_TRUE(AreBadgesBlocked());
  game.driver->WaitForText("VICTORY!", 60);
  // The shared pointer keeps the record beyond the battle, so it can still be compared with
  // LastRewardInfo() after Info() has become null. The entities are gathered here too, since none
  // could be found after the clearing.
  const auto record = State().Info()->SharedRewardInfo();
  const std::vector<Entity> fought = All<BattleEntity>();
  const double earned = record->GetCurrency(CurrencyType::Soft);
  EXPECT_GT(earned, 30);

  game.driver->Wait(0.5f);
  game.driver->Tap("Stage/Next");
  game.driver->WaitUntil([&] { return !State().Info(); }, "the clearing");
  EXPECT_EQ(State().LastRewardInfo(), record.get());
  EXPECT_THAT(fought, testing::Each(testing::Property(&Entity::IsAlive, false)));
  EXPECT_TRUE(lasting.IsAlive());
  EXPECT_FALSE(AreBadgesBlocked());
  game.driver->WaitUntil([&] { return Battles().IsHubSpawn(); }, "the next location");
  // With location 0 won, the hub shows location 1 as its background.
  EXPECT_EQ(State().Info()->CurrentLocation(), 1);

  game.Restart();
  game.WaitForHome();
  // An exact sum: a reward lost in saving, or paid both at the end and after the restart, would
  // break it.
  EXPECT_EQ(The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft), gold + earned);
  EXPECT_EQ(Story().LastPassedLocation(), 0);
}

TEST_F(BattleLifeTest, WhoClosesTheGameDuringABattleKeepsWhatItHasEarned) {
  // Asks for the manager at each call instead of keeping a reference, because the game is
  // restarted between the calls.
  const auto crystals = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); };
  const double before = crystals();
  // The third wave lasts 600 seconds without enemies, so the battle is certainly still running
  // when the game is closed.
  auto& waves = SetWaves({Wave(1, {1}), Wave(1, {1}), Wave(600, {})});
  waves[0].saveRewards = {Money(CurrencyType::Hard, 5)};
  waves[1].saveRewards = {Money(CurrencyType::Hard, 7), Money(CurrencyType::Keys, 3)};
  game.StartBattle(0);
  SlayUntil([] { return Story().GetLocation(0)->LastPassedWave() == 1; });
  // The first-time rewards do not reach the wallet while the battle runs. After the restart both
  // waves have paid: 5 + 7 = 12 crystals, and 3 keys that arrive as keys of the shop's box.
  EXPECT_EQ(crystals(), before);
  game.Restart();
  game.WaitForHome();
  EXPECT_EQ(crystals(), before + 12);
  EXPECT_EQ(The<ShopState>().KeysBox().Count(), 3);
  for (int32_t wave : {0, 1}) EXPECT_FALSE(Story().GetLocation(0)->IsFirstPass(wave)) << "they pay only once";
}

TEST_F(BattleLifeTest, ABattleThatIsLeftWithoutItsEndPaysAsWell) {
  const auto gold = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Soft); };
  const double before = gold();
  game.StartBattle(0);
  // Put into the record by hand, so the amount is known without fighting. CloseBattle() then has
  // to pay it although no result was set.
  State().Info()->RewardInfo().AddReward(CurrencyType::Soft, 300);
  Battles().CloseBattle();  // as the tutorial does
  game.WaitForHome();
  EXPECT_EQ(gold(), before + 300);
}

TEST_F(BattleLifeTest, ANewPlayerWinsTheFirstLocation) {
  game.StartBattle(0);
  Battles().SetBattleSpeed(1);
  EXPECT_EQ(game.PlayBattle().Result().Get(), BattleResult::Win);
}

TEST_F(BattleLifeTest, BehindTheHubEnemiesComeAndPayNothing) {
  // The filter reports each enemy as it is added, so those that fall within the 12 seconds count
  // too.
  int32_t bosses = 0, others = 0;
  const Filter<AITag, MainClass> enemies(GetWorld());
  const auto counting = enemies.OnAdded().Subscribe(
      [&](Entity enemy) { ++(enemy.Get<MainClass>().value == ClassType::Boss ? bosses : others); });
  game.driver->Wait(12);
  EXPECT_EQ(bosses, 0);
  EXPECT_THAT(others, testing::AllOf(testing::Ge(3), testing::Le(6)));
  EXPECT_TRUE(State().Info()->RewardInfo().Currencies().IsEmpty());
}

TEST_F(BattleLifeTest, BehindTheHubNoShooterStaysOutOfReach) {
  // The hero has to be opened before he can be selected; he fights along in the hub.
  The<HeroesManager>().OpenHero("axeman", 1);
  The<SlotManager>().SelectHero("axeman");
  std::vector<std::pair<Entity, double>> came;
  const auto time = [] { return The<engine::Clock>().Time(); };
  const Filter<AITag, MainClass> enemies(GetWorld());
  const auto noting = enemies.OnAdded().Subscribe([&](Entity enemy) { came.emplace_back(enemy, time()); });
  game.driver->Skip(180);
  // An enemy still alive 30 seconds after it came counts as stuck out of reach. Whoever came later
  // than that before the end passes by his age alone, which is why the run is as long as 180
  // seconds.
  for (const auto& [enemy, since] : came) {
    if (enemy.IsAlive()) EXPECT_LT(time() - since, 30) << engine::NameOf(enemy.Get<MainClass>().value);
  }
}

TEST_F(BattleLifeTest, TheHubIsNotSetUpBeforeTheBattleIsLeft) {
  game.StartBattle(0);
  // The order of a battle that ends: first the result, then ShowReward() with its delay, here
  // none. The returned task is dropped on purpose, as the test waits for the button instead.
  The<BattleController>().SetBattleResult(BattleResult::Defeat);
  The<BattleController>().ShowReward(0).Forget();
  game.driver->WaitFor("Stage/Next");
  Battles().CloseBattle();
  game.driver->Step(3);
  // Three frames after CloseBattle() the battle is still being left. A request for the hub must
  // come back finished at once instead of building a location into the one that is being cleared.
  const engine::Task<> refused = Battles().RespawnEnemyHubStoryLocation();
  EXPECT_TRUE(refused.IsDone());
  game.driver->WaitFor("Home/Page/Battle");
  SecondsUntil([] { return Battles().IsHubSpawn(); });
  // The tap shows that the home page takes input again and nothing is left lying over it.
  game.driver->Tap("Home/Page/Mine");
}

TEST_F(BattleLifeTest, ABattleThatIsBeingLeftDoesNotEndAnyMore) {
  game.StartBattle(0);
  Battles().CloseBattle();
  // The reverse of the test above: here the leaving comes first, and the result arrives three
  // frames too late. It must not hold up the way home.
  game.driver->Step(3);
  The<BattleController>().SetBattleResult(BattleResult::Defeat);
  The<BattleController>().ShowReward(0).Forget();
  game.driver->WaitFor("Home/Page/Battle");
  game.driver->Tap("Home/Page/Mine");
}

TEST_F(BattleLifeTest, TheBackKeyDoesNothingWhileABattleComesEndsAndGoes) {
  // Presses the key for as long as the given state lasts. The loop ends only when the condition
  // turns false, so the state has to end by itself in spite of the presses.
  const auto pressWhile = [&](const std::function<bool()>& condition) {
    while (condition()) game.driver->Key("Escape");
  };
  // The first round goes through a defeat and its reward stage, the second leaves a battle without
  // a result.
  for (const bool isFoughtOut : {true, false}) {
    Battles().StartBattle(0);
    pressWhile([] { return Battles().IsStarting(); });
    game.driver->Wait(0.5f);
    EXPECT_TRUE(game.driver->Sees("BattleScreen/Page/Pause"));
    // A press kept from the start of the battle would show up here as a pause.
    EXPECT_FALSE(Battles().IsPausing());
    if (isFoughtOut) {
      The<BattleController>().SetBattleResult(BattleResult::Defeat);
      The<BattleController>().ShowReward(1).Forget();
      pressWhile([] { return Battles().IsBattle(); });
      game.driver->WaitFor("Stage/Next");
    }
    // Collects the routes opened from the closing on. Exactly one is expected; a press that still
    // counted would add another page or open the hub twice.
    std::vector<std::string> opened;
    const auto noting = The<Managers::Router::IRouter>().OnStartLoadRout().Subscribe(
        [&](const auto& route) { opened.push_back(route.identifier); });
    Battles().CloseBattle();
    pressWhile([] { return Battles().IsClosing(); });
    game.driver->WaitFor("Home/Page/Battle");
    EXPECT_THAT(opened, ElementsAre("hub_battle_page"));
    // The second round has to begin from a hub that is fully set up, not from one still loading.
    SecondsUntil([] { return Battles().IsHubSpawn(); });
  }
}

TEST_F(BattleLifeTest, AStartOvertakesALocationThatIsStillOpeningAndASecondStart) {
  int32_t starts = 0;
  const auto counting = Battles().OnStartBattle().Subscribe([&](int32_t) { ++starts; });
  Battles().RespawnEnemyHubStoryLocation().Forget();
  game.driver->Step(5);
  // The precondition of the whole test: if the location had opened within the five frames, there
  // would be nothing left to overtake.
  ASSERT_FALSE(Battles().IsLocationOpen());
  Battles().StartBattle(1);
  // Comes while the first start is under way and must be ignored: one start is reported, and the
  // location stays 1.
  Battles().StartBattle(2);
  game.WaitForBattle();
  // The castle is remembered before the extra second. If the overtaken hub location still
  // finished, a second castle or a hub spawner would turn up in that time.
  const Entity castle = Castle();
  game.driver->Wait(1);
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(State().Info()->CurrentLocation(), 1);
  EXPECT_FALSE(Battles().IsLocationOpen());
  EXPECT_THAT(All<MainCastleTag>(), ElementsAre(castle));
  EXPECT_TRUE(All<SpawnEnemyHubTag>().empty());
}

TEST_F(BattleLifeTest, AStartThatFailsLeadsBackToTheHubAndCanBeTriedAgain) {
  game.AllowError("lost_skeleton");
  // FindRig() gives a const view into the config, so the cast changes the entry in place. The
  // right name is kept for the second attempt.
  auto& look = const_cast<RigData&>(*Editable<UnitsViewConfig>().FindRig("desert_boss"));
  const std::string skeleton = std::exchange(look.frontAsset, "lost_skeleton");
  Story().SetPassedLocation(1, false);  // the hub does not need that look
  Battles().StartBattle(1);
  game.driver->WaitForText("The battlefield could not be loaded.");
  // Closing the message has to lead to a hub that works: no battle, no badge blockers left over
  // from the start, and a page that answers taps.
  game.driver->TapText("OK");
  game.driver->WaitUntil([&] { return Battles().IsHubSpawn(); }, "the hub");
  EXPECT_FALSE(Battles().IsBattle());
  EXPECT_FALSE(AreBadgesBlocked());
  game.driver->Tap("Home/Page/Mine");

  look.frontAsset = skeleton;
  Battles().StartBattle(1);
  game.WaitForBattle();
  // The castle gets its UnitController together with its view, so this shows that the second start
  // got as far as the looks.
  EXPECT_TRUE(Castle().Has<UnitController>());
}

TEST_F(BattleLifeTest, ALocationThatCannotBeShownIsTriedAgainFromItsAlert) {
  game.AllowError("lost_skeleton");
  auto& look = const_cast<RigData&>(*Editable<UnitsViewConfig>().FindRig("desert_boss"));
  const std::string skeleton = std::exchange(look.frontAsset, "lost_skeleton");
  // With location 0 passed the hub moves on to the next one, which needs the broken look.
  Story().SetPassedLocation(0, false);
  // The task stays open across the alert. It is the same task that must finish after the second
  // try, so whoever awaits it does not notice the failure.
  const engine::Task<> opening = Battles().RespawnEnemyHubStoryLocation();
  game.driver->WaitForText("Try again");
  // The asset has to be right again before the tap, or the second try would fail like the first.
  look.frontAsset = skeleton;
  game.driver->TapText("Try again");
  SecondsUntil([&] { return opening.IsDone(); });
  EXPECT_TRUE(Battles().IsLocationOpen());
}

// Takes the place of the quests and notes the key of each event. It registers its own address, so
// it must not be copied or moved. Members are destroyed in reverse order, so offered goes before
// the keys it writes to.
struct HeardByQuests final : IQuestEvents {
  void ExecuteQuests(bool, const EventKey& key, const EventArgs&) override { keys.push_back(key); }
  std::vector<EventKey> keys;
  engine::Subscription offered = DI::Offer<IQuestEvents>(this);
};

TEST_F(BattleLifeTest, AHardLocationKeepsItsOwnProgressAndQuestsHearOfAllItsWaves) {
  std::vector<WaveData>& waves = The<HardModeConfig>().locations[0].waves = {Wave(1, {1}), Wave(1, {1})};
  waves[0].rewards = {Money(CurrencyType::Keys, 2)};
  // Four locations of the normal story are passed. If the hard mode looked at that progress, its
  // location 0 would count as old ground and the two keys would not be paid.
  Story().SetPassedLocation(3, false);
  const HeardByQuests quests;
  Battles().StartHardModeBattle(0);
  game.WaitForBattle();
  SlayUntil([] { return State().Info()->HasResult(); });
  EXPECT_EQ(std::ranges::count(quests.keys, EventKeys::completeWave), 2);
  EXPECT_EQ(State().Info()->RewardInfo().GetCurrency(CurrencyType::Keys), 2) << "it is new ground here";
  EXPECT_EQ(Story().LastPassedHardLocationIndex(), 0);
  EXPECT_EQ(Story().LastPassedLocation(), 3);
}

TEST_F(BattleLifeTest, TheCastleShootsAsOftenAtEveryFrameRateAndSpeed) {
  // Returns how many shots the castle fires in 20 seconds of game time, at the given frame rate
  // and speed index.
  const auto countShots = [&](float rate, int32_t speed) {
    game.StartBattle(0);
    Battles().SetBattleSpeed(speed);
    // Counting starts with the first enemy that has a view; before that the castle has nothing to
    // aim at.
    SecondsUntil([] { return !All<AITag, UnitController>().empty(); });
    int32_t shots = 0;
    float left = 0;
    engine::Subscription watching = The<engine::Loop>().On(engine::Phase::Late, [&] {
      // Both sides are healed in each frame, so neither the castle nor its target falls and the
      // firing is not interrupted.
      for (Entity unit : All<UnitTag, Health>())
        unit.Get<Health>().totalValue = unit.Get<Health>().currentValue = 1e6f;
      const float now = Castle().Get<Skills>().BaseSkill().Get<CooldownTrigger>().TimeLeft();
      // The time left on the cooldown falls from frame to frame and jumps up when a shot restarts
      // it. From 0.9 to 0.8 adds nothing, from 0.1 to 0.9 adds one shot.
      shots += std::exchange(left, now) < now;
    });
    // The end is set on the scaled clock, so a faster battle takes fewer real seconds but gets the
    // same 20 seconds of fighting.
    const double end = The<engine::Clock>().Time() + 20;
    while (The<engine::Clock>().Time() < end) game.program->Step(1 / rate);
    // Ended before the battle closes, as the callback needs a castle with its skills and writes to
    // locals of this call.
    watching.End();
    game.CloseBattle();
    return shots;
  };
  SetWaves({Wave(600, {5})});
  const int32_t usual = countShots(60, 0);
  EXPECT_GT(usual, 10);
  // A quarter of the frames and a higher speed make each frame cover much more game time. A
  // cooldown that dropped the overshoot of a frame would lose shots here; one shot of difference
  // is left for where the 20 seconds are cut.
  EXPECT_NEAR(countShots(15, 1), usual, 1);
}

TEST_F(BattleLifeTest, APauseKeepsTheSpeedAndEndsWithTheResult) {
  const auto& clock = The<engine::Clock>();
  Editable<BattleConfig>().battleSpeeds = {1, 1.5f, 2};
  game.StartBattle(0);
  // The argument is an index into battleSpeeds, not a factor. 9 lies outside the three entries and
  // leaves the normal speed, while index 2 gives the factor 2.
  Battles().SetBattleSpeed(9);
  EXPECT_EQ(clock.TimeScale(), 1);
  Battles().SetBattleSpeed(2);
  Battles().SetPauseState(true);
  EXPECT_EQ(clock.TimeScale(), 0);

  auto& controller = The<BattleController>();
  controller.SetBattleResult(BattleResult::Defeat);
  // The result lifts the pause, and the next request to pause is refused; otherwise the delay
  // before the reward would stand still.
  controller.ShowReward(1.5f).Forget();
  Battles().SetPauseState(true);
  EXPECT_EQ(clock.TimeScale(), 2);
  // A second result and a shorter delay change nothing: the screen says DEFEAT, one battle is
  // counted, and the first delay holds. Its 1.5 seconds pass at double speed, so 0.75 real ones.
  controller.SetBattleResult(BattleResult::Win);
  controller.ShowReward(0).Forget();
  EXPECT_NEAR(SecondsUntil([&] { return !Battles().IsBattle(); }), 0.75f, 0.15f);
  game.driver->WaitForText("DEFEAT");
  EXPECT_EQ(Story().Locations()[0].BattleCount(), 1);
  game.CloseBattle();
  EXPECT_EQ(clock.TimeScale(), 1);
}

TEST_F(BattleLifeTest, ABattleWaitsBehindWhatComesUpByItselfAndStaysPausedIfItWas) {
  const auto& clock = The<engine::Clock>();
  // A directory lies where the backup file should be written, so saving fails and the alert comes
  // up on its own.
  std::filesystem::create_directory(game.folder.Path("main.state.backup"));  // as good as a full disk
  game.StartBattle(0);
  The<GameCore::ISaving>().SaveNow();
  game.driver->WaitForText("Cannot save");
  game.driver->Wait(1);
  EXPECT_EQ(clock.TimeScale(), 0);
  game.driver->Tap("Alert/Panel/Answers/Accept");
  game.driver->Wait(1);
  EXPECT_EQ(clock.TimeScale(), 1);

  // Now the player pauses before the alert comes. Accepting it must take away only the alert's own
  // pause and leave his.
  game.driver->Tap("BattleScreen/Page/Pause");
  game.driver->Wait(0.5f);
  The<AlertsFeature>().AddAlert<ErrorAlert>("", "", "", [] {});
  game.driver->Wait(0.5f);
  game.driver->Tap("Alert/Panel/Answers/Accept");
  game.driver->Wait(1);
  EXPECT_EQ(clock.TimeScale(), 0);
}

TEST_F(BattleLifeTest, TheDoubleSpeedRunsDownOnlyWhileItIsFoughtWith) {
  BattleSpeedInfo& boost = State().SpeedInfo();
  boost.ResetTimer();
  boost.AddTimeValue(3);
  boost.SetSpeedState(true);
  // At home the timer stands still, although the double speed is switched on.
  game.driver->Wait(1);
  EXPECT_EQ(boost.Timer(), 3);
  game.StartBattle(0);
  EXPECT_NEAR(boost.Timer(), 3, 0.05);
  Battles().SetBattleSpeed(1);
  Battles().SetPauseState(true);
  const double left = boost.Timer();
  // Neither a second of pause nor a minute away from the game may use the boost up.
  game.driver->Wait(1);
  Battles().SetPauseState(false);
  game.BeAway(app::kMinute);
  const double rest = boost.Timer();
  EXPECT_NEAR(rest, left, 0.5);
  // SecondsUntil() measures real time, so the timer runs in real seconds too, not twice as fast at
  // double speed. The chosen speed index stays 1 after it has run out.
  EXPECT_NEAR(SecondsUntil([&] { return !boost.IsActive(); }), rest, 0.05);
  EXPECT_EQ(State().BattleSpeed().Get(), 1);

  boost.AddTimeValue(3);
  boost.SetSpeedState(true);
  // With the result the fighting is over, and the timer stops again although the battle is still
  // open.
  The<BattleController>().SetBattleResult(BattleResult::Win);
  game.driver->Wait(1);
  EXPECT_EQ(boost.Timer(), 3);
}

TEST_F(BattleLifeTest, HellModeKeepsItsRecordAndOffersItsGoldAgain) {
  const HeardByQuests quests;
  auto& rules = The<HellModeConfig>();
  rules.stepTime = 1;
  BattleType told = BattleType::None;
  // The type is noted inside the event, so it has to be set by the time listeners are told of the
  // start.
  const auto listening = The<BattleController>().OnStartBattleComplete().Subscribe(
      [&](BattleInfo& info) { told = info.Type(); });
  Battles().StartHellModeBattle();
  game.WaitForBattle();
  EXPECT_EQ(told, BattleType::HellMode);
  const BattleInfo& record = *State().Info();
  // Two waves are beaten by slaying; after that the enemies are left alone while the waves go on.
  // CurrentWave() and BeatenWaves() drift apart, and the record must follow the beaten ones.
  SlayUntil([&] { return record.BeatenWaves() == 2; });
  SecondsUntil([&] { return record.CurrentWave() == 6; });  // they come by the clock, and nobody beats them
  const int32_t beaten = record.BeatenWaves();
  EXPECT_LT(beaten, 6);
  // Held as a shared pointer because the reference to the battle's info is of no use after
  // CloseBattle().
  const auto earned = record.SharedRewardInfo();
  game.CloseBattle();
  EXPECT_EQ(The<HellModeState>().WaveRecord(), beaten);
  EXPECT_EQ(std::ranges::count(quests.keys, EventKeys::completeWave), beaten);
  EXPECT_GT(earned->GetAdsCurrency(CurrencyType::Soft), 0);
  EXPECT_EQ(Story().Locations()[0].CurrentWave(), 0);
}

TEST_F(BattleLifeTest, EachWaveOfHellModePaysItsFirstRewardOnceAlsoTheOneThatWasLost) {
  const auto crystals = [] { return The<MetaCurrencyManager>().GetCurrency(CurrencyType::Hard); };
  const double before = crystals();
  // Starts a battle in hell mode and returns while it is still running, as soon as the wave with
  // this index is beaten. The rules are written at each call because a restart lies between the
  // two calls.
  const auto beat = [&](int32_t wave) {
    auto& rules = The<HellModeConfig>();
    rules.stepTime = 1;
    rules.saveRewardsThreshold = -1;  // every wave
    rules.saveRewards = {Money(CurrencyType::Hard, 7)};
    Battles().StartHellModeBattle();
    game.WaitForBattle();
    SlayUntil([&] { return State().Info()->Location().LastPassedWave() == wave; });
  };
  // Index 1 means that two waves are beaten, so after the restart 2 * 7 = 14 crystals are there.
  // The next battle goes one wave further and adds 7 for that one alone, 21 in all.
  beat(1);
  game.Restart();  // in the middle of the battle
  game.WaitForHome();
  EXPECT_EQ(The<HellModeState>().WaveRecord(), 2);
  EXPECT_EQ(crystals(), before + 14);
  beat(2);
  game.CloseBattle();
  game.WaitForHome();
  EXPECT_EQ(crystals(), before + 21);

  auto& hell = The<HellModeState>();
  // The record and the last paid wave are set apart. The new battle has to go by the paid one, 3,
  // so the later waves within the record of 6 can still pay.
  hell.TryToSetWaveRecord(6);
  hell.NotePaidWave(3);  // as in older saves, whose record counts waves that had only begun
  Battles().StartHellModeBattle();
  game.WaitForBattle();
  EXPECT_EQ(State().Info()->Location().LastPassedWave(), 3);
}

TEST_F(BattleLifeTest, ALocationDissolvesIntoTheNext) {
  auto& locations = The<LocationsController>();
  std::vector<LocationController*> shown;
  // Three locations follow without a frame between them, so the second is replaced while the first
  // is still dissolving.
  for (int32_t index : {0, 1, 2}) {
    locations.ShowLocation(index);
    shown.push_back(locations.CurrentLocation());
  }
  auto states = [&] {
    std::vector<std::pair<bool, int32_t>> found;
    for (auto* each : shown)
      found.emplace_back(each->IsActive(), each->GetObject().FindBelow<TiledGround>(true)->Order());
    return found;
  };
  // The first is switched off at once, since only one location dissolves at a time. The second is
  // on its way out and lies above the third, -1 over -2, so that the new ground appears from under
  // it.
  EXPECT_THAT(states(), ElementsAre(std::pair(false, -3), std::pair(true, -1), std::pair(true, -2)));
  game.driver->Wait(1.1f);
  EXPECT_FALSE(shown[1]->IsActive());

  game.AllowError("No location looks like \"swamp\"");
  // An unknown name falls back to the first location, and the camera has to follow to that
  // castle's point.
  locations.ShowLocation("swamp");
  EXPECT_EQ(locations.CurrentLocation(), shown[0]);
  EXPECT_EQ(The<CamerasController>().Target(), &shown[0]->CastleSpawnPoint());

  // In haste the change happens at once: the old location is off without a single frame having
  // passed.
  The<engine::Haste>().Ask();  // behind a loading screen
  locations.ShowLocation(1);
  EXPECT_FALSE(shown[0]->IsActive());
}

TEST_F(BattleLifeTest, TheCameraDrawsBackWithAnUpgradeAsFarAsTheScreenAllows) {
  The<CameraConfig>().cameraScales = {{"health", 1, 0.1f}};
  The<MetaUpgradeManager>().GiveUpgrades("health", 3);
  game.StartBattle(0);
  const auto& cameras = The<CamerasController>();
  // How far the view can grow on this screen: 4 * 560 / 720, about 3.11. With three levels the
  // half height is 11 + 3.11 * 0.4, about 12.24.
  const float span = 4 * (1280.0f - 720) / 720;
  EXPECT_FLOAT_EQ(cameras.Main()->View().height / 2, 11 + span * 0.4f);
  // The levels add up with those already given. Two more bring the share from 0.4 to 0.6, and ten
  // more would pass 1, where it is capped.
  for (const auto& [levels, share] : {std::pair(2, 0.6f), std::pair(10, 1.0f)}) {
    BattleUpgrades().GiveUpgrades("health", levels);
    game.driver->Wait(0.6f);
    EXPECT_FLOAT_EQ(cameras.Main()->View().height / 2, 11 + span * share);
  }
  // A factor of 1.2 without growth per level gives a share of 0.2, whatever the level is. The
  // config alone moves nothing; the category's change on the next line makes the camera look
  // again.
  The<CameraConfig>().cameraScales = {{"health", 1.2f, 0}};
  The<MetaUpgradeManager>().SetUpgradeCategoryEffect("attack", 0);  // as the castle shows a new group
  game.driver->Wait(0.6f);
  EXPECT_FLOAT_EQ(cameras.Main()->View().height / 2, 11 + span * 0.2f);
  // The castle must stay in the middle of the 720 wide screen at the new scale.
  EXPECT_NEAR(cameras.WorldToScreenPoint(Castle().Get<Position>().value).x, 360, 0.01f);
}

TEST_F(BattleLifeTest, EveryLocationEnemyAndCameraHasWhatBattlesNeed) {
  auto& locations = The<LocationsController>();
  for (const LocationView& view : Editable<LocationsViewConfig>().locations) {
    SCOPED_TRACE(view.id);
    const auto spawning = locations.SpawnLocation(view.id);  // those of the offers are not there yet
    game.driver->WaitUntil([&] { return spawning.IsDone(); }, "the location");
    locations.ShowLocation(view.id);
    const LocationController& shown = *locations.CurrentLocation();
    EXPECT_GE(shown.BigGround(), shown.VisibleGround());
    for (const LocalizeKey& key : {view.nameKey, view.descKey})
      EXPECT_NE(GameCore::Localize(key.Text()), key.Text());
    const auto& ground = locations.GetPathfinder().Ground();
    const Vec2 castle = locations.CastleSpawnPoint()->Flat();
    // The positions are drawn by chance, so many are tried. Each has to lie outside the view, but
    // for 2 units, and in the same connected area of the ground as the castle, or an enemy born
    // there could not reach it.
    for (int i = 0; i < 300; ++i) {
      const Vec2 point = locations.GetSpawnPositionEnemyUnit();
      ASSERT_GT((point - castle).Length(), shown.VisibleGround() - 2) << "the ground does not cover the ring";
      ASSERT_EQ(ground.Area(ground.Nearest(point)->node), ground.Area(ground.Nearest(castle)->node))
          << "no way leads from there";
    }
  }
  const auto& enemies = State().EnemyArmy().Units();
  EXPECT_EQ(enemies.size(), StepData::kSlots);
  for (const auto& enemy : enemies)
    EXPECT_TRUE(enemy->blueprint.Data().GetComponent<TypedEcsComponent<UnitReward>>()) << enemy->Id();
  for (const auto& [name, type] : EnumNames(VirtualType()))
    EXPECT_NO_THROW(The<CamerasController>().SetVirtualCamera(type, {})) << name;
}

TEST(FirstBattleTest, ItsWarmUpPaysNothing) {
  // No fixture here: it would wait for the home page first, while this test needs the scene as
  // soon as BattleManager can be found.
  app::PlayedGame game;
  game.driver->WaitUntil([] { return bool(LazyInject<BattleManager>()); }, "the game's scene");
  int32_t fallen = 0;
  const Filter<PrepareBattleUnitTag, DeadTag> dead(The<Systems::IGameController>().GetWorld());
  const auto counting = dead.OnAdded().Subscribe([&](Entity unit) {
    ++fallen;
    // Each fallen unit of the warm-up is given a price of 5, so the zero at the end cannot come
    // from units that were worth nothing.
    unit.Get<UnitReward>().SetBase(CurrencyType::Soft, 5);
  });
  The<BattleManager>().StartBattle(0);
  game.WaitForBattle();
  EXPECT_GT(fallen, 0);
  EXPECT_TRUE(dead.IsEmpty());
  EXPECT_EQ(The<BattleState>().Info()->RewardInfo().GetCurrency(CurrencyType::Soft), 0);
}

// What an enemy does depends on chance, on the animations and on what the camera sees.
TEST(SeededBattleTest, GoesTheSameWayPaintedOrNot) {
  // Plays 20 seconds in a game of its own and returns the x position and health of each unit. The
  // painted run takes screenshots at seconds 0 and 10. The floats are compared exactly, so a
  // single random draw that painting adds or shifts would show.
  auto play = [](bool isPainted) {
    app::PlayedGame game;
    game.StartBattle(1);
    for (int second = 0; second < 20; ++second) {
      game.driver->Wait(1);
      if (isPainted && second % 10 == 0) game.driver->SaveScreenshot(game.folder.Path("field.png"));
    }
    std::vector<float> field;
    for (Entity unit : Filter<UnitTag, Health>(The<Systems::IGameController>().GetWorld()))
      field.insert(field.end(), {unit.Get<Position>().value.x, unit.Get<Health>().currentValue});
    return field;
  };
  EXPECT_EQ(play(false), play(true));
}

}  // namespace
}  // namespace Tovaru::Game
