/*
 * Runs story, hard mode, clan and demo battles in the played game and compares what each leaves
 * behind. Reports are read from the game's log, offer events from FakeLiveOps, which enters the
 * feature catalogue before the start, and progress from the story's state. A battle goes on over
 * game time once started, so the tests wait for a condition before they read or change anything.
 * The last tests upset the usual course with an overlapping respawn, a preparation that does not
 * end and a screen that does not load.
 */
#include "framework/core/tqgc.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/offers/offer_events.h"
#include "game/meta/skins/meta_player_state.h"
#include "game/meta/slots/slot_manager.h"
#include "game/meta/versus/clans_versus_state.h"
#include "game/testing/live_ops_testing.h"
#include "tests/battle_testing.h"

// What each kind of battle tells the analytics and the offers, and what it leaves of the player's progress.
namespace Tovaru::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Matches a list of one report that holds all three texts, so a second report or none fails as
// well.
auto IsReport(const char* event, const char* step) {
  return ElementsAre(testing::AllOf(HasSubstr(event), HasSubstr(step), HasSubstr("win")));
}

class BattleKindsTest : public PlayedBattleTest {
 protected:
  BattleKindsTest()
      : PlayedBattleTest({.beforeStart = [] {
          The<GameCore::FeatureCatalogue>().Add<FakeLiveOps>(GameCore::FeatureDependencyType::Rate);
        }}) {}

  static FakeLiveOps& LiveOps() { return The<FakeLiveOps>(); }
  static std::vector<WaveData> TwoWaves() { return {Wave(1, {1}), Wave(1, {1})}; }
  static std::string CastleLook() { return Castle().Get<UnitController>().animation->RigIdLast(); }

  // Gives what was reported of its waves until its result.
  std::vector<std::string> Win() {
    game.WaitForBattle();
    // Lines logged earlier are skipped by their count, so each call gives the reports of its own
    // battle.
    const size_t before = game.log.Lines().size();
    SlayUntil([] { return State().Info()->HasResult(); });
    std::vector<std::string> reports;
    for (const engine::LogLine& line : std::span(game.log.Lines()).subspan(before)) {
      if (line.text.find("message: complete_") != std::string::npos) reports.push_back(line.text);
    }
    return reports;
  }
};

TEST_F(BattleKindsTest, OnlyTheStoryCountsItsWavesFromZeroAndTriggersOffers) {
  SetWaves(TwoWaves());
  The<HardModeConfig>().locations[0].waves = TwoWaves();
  auto triggers = [] {
    return std::vector{LiveOps().CountEvents<WavePassedTriggerEvent>(),
                       LiveOps().CountEvents<LocationPassedTriggerEvent>(),
                       LiveOps().CountEvents<BattleStartTriggerEvent>()};
  };
  // Hard mode runs first and must leave all counts at 0, so the later counts of 1 belong to the
  // story. The middle number of the report is 1 here and 0 in the story.
  Battles().StartHardModeBattle(0);
  EXPECT_THAT(Win(), IsReport("complete_hard_mode_waves", "wave_0_1_1"));
  EXPECT_THAT(triggers(), ElementsAre(0, 0, 0));
  game.CloseBattle();

  Battles().StartBattle(0);
  EXPECT_THAT(Win(), IsReport("complete_waves", "wave_0_0_1"));
  EXPECT_THAT(triggers(), ElementsAre(1, 1, 1));
}

TEST_F(BattleKindsTest, AClanBattleIsNamedByItsServerAndKeepsItsProgressOnItsPoint) {
  VersusPointData data{.location = The<MapsDataConfig>().locations[0]};
  data.location.waves = TwoWaves();
  // The point is lent to the battle and read again after it, so it must outlive the battle. Its
  // place, 7, is the first number of the report's wave_7_1_1.
  VersusPointInfo point;
  point.Place(7, data);
  // The callback gets the battle by reference and names it at its start; the same name must still
  // be there when the battle ends.
  const auto naming = The<BattleController>().OnStartBattleComplete().Subscribe(
      [](BattleInfo& info) { info.SetGuid("of the server"); });
  std::vector<std::pair<std::string, BattleResult>> ended;
  const auto ending = Battles().OnEndBattle().Subscribe(
      [&](const BattleProgress& progress) { ended.emplace_back(State().Info()->Guid(), progress.result); });

  Battles().StartCustomBattle({.location = Borrow(&point),
                               .type = BattleType::ClansVersus,
                               .castleRigId = "castle_gold",
                               .locationViewId = "dunes",
                               .upgrades = The<MetaState>().GetStorylineProperties()});
  EXPECT_THAT(Win(), IsReport("complete_versus_waves", "wave_7_1_1"));
  auto& locations = The<LocationsController>();
  EXPECT_EQ(locations.CurrentLocation(), locations.SpawnLocation("dunes").Result().Get());
  EXPECT_EQ(CastleLook(), "castle") << "he fights with his own";
  game.CloseBattle();
  EXPECT_THAT(ended, ElementsAre(std::pair("of the server", BattleResult::Win)));
  EXPECT_TRUE(point.IsPassed());
  // The story has passed no location and its first stands at wave 0, though the clan battle used a
  // copy of that location's data.
  EXPECT_EQ(Story().LastPassedLocation(), -1);
  EXPECT_EQ(Story().Locations()[0].CurrentWave(), 0);
}

TEST_F(BattleKindsTest, ADemoShowsWhatIsOnOfferAndGivesThePlayerNothingOfIt) {
  const std::string ownLook = The<MetaState>().PlayerState().CastleRigId().Get();
  SecondsUntil([] { return Battles().IsHubSpawn(); });
  // Switched on before the demo's location opens and off again before the story's one returns, so
  // each opening runs under its own state.
  Battles().SetDemoState(true);
  const engine::Task<> opening =
      Battles().OpenCustomLocation({.location = Borrow(Story().GetLocation(2)),
                                    .castleRigId = "castle_gold",
                                    .heroesId = {"wizard"},
                                    .upgrades = The<MetaState>().GetStorylineProperties()});
  SecondsUntil([&] { return opening.IsDone(); });
  for (int i = 0; i < 6; ++i) Battles().StartSpawnHubEnemy();
  SecondsUntil([] { return !All<AITag, DeadTag>().empty(); });
  EXPECT_GE(All<AITag>().size(), 6u);
  EXPECT_EQ(All<HeroTag>().size(), 1u);
  The<MetaUpgradeManager>().SetUpgradeCategoryEffect("defence", 1);  // which brings a look when bought
  game.driver->Wait(1);
  EXPECT_EQ(CastleLook(), "castle_gold");
  // At least one enemy is dead by now, yet the reward stays empty.
  EXPECT_TRUE(State().Info()->RewardInfo().Currencies().IsEmpty());

  Battles().SetDemoState(false);
  const engine::Task<> back = Battles().RespawnEnemyHubStoryLocation();
  // The look is read from the castle's controller, so the finished task alone is not enough.
  SecondsUntil([&] { return back.IsDone() && Castle().Has<UnitController>(); });
  EXPECT_EQ(The<MetaState>().PlayerState().CastleRigId().Get(), ownLook);
  EXPECT_EQ(CastleLook(), "castle");
  EXPECT_TRUE(All<HeroTag>().empty());
  EXPECT_EQ(All<SpawnEnemyHubTag>().size(), 1u);
}

TEST_F(BattleKindsTest, AnArmyThatChangedJustBeforeADemoDoesNotEndIt) {
  SecondsUntil([] { return Battles().IsHubSpawn(); });
  // Not awaited, so the respawn and the change of army may still be under way when the demo opens.
  Battles().RespawnEnemyHubStoryLocation().Forget();
  The<HeroesManager>().OpenHero("axeman", 1);
  The<SlotManager>().SelectHero("axeman");
  Battles().SetDemoState(true);
  Battles()
      .OpenCustomLocation({.location = Borrow(Story().GetLocation(2)),
                           .castleRigId = "castle_gold",
                           .upgrades = The<MetaState>().GetStorylineProperties()})
      .Forget();
  game.driver->Wait(3);
  EXPECT_EQ(CastleLook(), "castle_gold");
}

TEST_F(BattleKindsTest, AWarmUpThatNeverEndsHoldsTheStartForTenSeconds) {
  SecondsUntil([] { return Battles().IsHubSpawn(); });
  Battles().StartBattle(0);
  SecondsUntil([] { return !All<PrepareBattleTag>().empty(); });
  // A unit whose preparation nothing completes: the start waits for it until it is removed after
  // ten seconds, and then the battle begins.
  const Entity stuck = CreateEntity(GetWorld(), EntityType::Battle).Add<PrepareBattleUnitTag>();
  EXPECT_NEAR(SecondsUntil([&] { return !stuck.IsAlive(); }), 10, 0.2f);
  game.WaitForBattle();
}

TEST_F(BattleKindsTest, AnEndScreenThatDoesNotOpenIsTriedAgainFromItsAlert) {
  game.AllowError("lost_screen");
  game.StartBattle(0);
  std::string* asset = nullptr;
  std::string screen;
  auto losing = The<Managers::Router::IRouter>().OnStartLoadRout().Subscribe([&](const auto& route) {
    // The route's asset name is changed in place, and std::exchange hands back the right one, to
    // be restored before the second try.
    asset = &const_cast<std::string&>(route.asset);
    screen = std::exchange(*asset, "lost_screen");
  });
  The<BattleController>().SetBattleResult(BattleResult::Defeat);
  The<BattleController>().ShowReward(0).Forget();
  game.driver->WaitForText("Try again");
  // Ended first, or the second try would be given the wrong name again.
  losing.End();
  *asset = screen;
  game.driver->TapText("Try again");
  SecondsUntil([] { return !Battles().IsBattle(); });
  EXPECT_EQ(Story().Locations()[0].BattleCount(), 1);
}

}  // namespace
}  // namespace Tovaru::Game
