/*
 * Checks what the player hears and sees around a battle: the music of each stage, the range circle
 * and the effects of upgrades on the castle. The tests run the real game and compare its state:
 * the clips of the playing music sources, and entities counted before and after a change. Loading
 * takes game time, so they wait for the hub, the battle or the end screen before they read
 * anything.
 */
#include "game/battle/view/effects/fx_controllers.h"
#include "game/battle/view/projectiles/projectile_view.h"
#include "game/meta/upgrades/unit_properties_config.h"
#include "game/meta/upgrades/upgrade_events.h"
#include "game/sound/game_sound.h"
#include "tests/battle_testing.h"

namespace Tovaru::Game {
namespace {

using testing::ElementsAre;

class BattleShowTest : public PlayedBattleTest {
 protected:
  // Names each playing clip, so a list of exactly one also proves that the former piece has
  // stopped. The cast is by reference and throws if another kind of manager is in place.
  static std::vector<std::string> Music() {
    std::vector<std::string> heard;
    for (const auto& source : dynamic_cast<MusicManager&>(The<IMusicManager>()).Sources()) {
      if (source.IsPlaying()) heard.push_back(source.GetClip()->name);
    }
    return heard;
  }
  // Counts 60 frames to a second and cuts off fractions: 0.05 seconds are 3 frames.
  void Play(float seconds) { game.driver->Step(int(seconds * 60)); }
};

TEST_F(BattleShowTest, ABattleHasItsOwnMusicItsSoundsAndTheRangeCircle) {
  auto seesCircle = [] {
    return Castle().Get<UnitController>().view->SceneObject()->Child("RangeView")->IsActive();
  };
  SecondsUntil([] { return Castle().Has<UnitController>(); });
  Play(1);
  EXPECT_THAT(Music(), ElementsAre("music/hub"));
  EXPECT_FALSE(seesCircle());

  game.StartBattle(0);
  SecondsUntil([] { return !All<ProjectileViewAsset>().empty(); });
  Play(0.05f);
  EXPECT_TRUE(The<ISfxManager>().IsSfxSourcePlaying(SfxSource::World));
  EXPECT_THAT(Music(), ElementsAre("music/battle"));
  EXPECT_TRUE(seesCircle());

  game.CloseBattle();
  Play(1);
  EXPECT_THAT(Music(), ElementsAre("music/hub"));
}

TEST_F(BattleShowTest, AVictoryAndADefeatHaveTheirOwnMusic) {
  const auto& router = The<Managers::Router::IRouter>();
  for (const auto& [result, piece] :
       {std::pair{BattleResult::Defeat, "music/defeat"}, {BattleResult::Win, "music/victory"}}) {
    game.StartBattle(0);
    The<BattleController>().SetBattleResult(result);
    The<BattleController>().ShowReward(0).Forget();
    // Both are needed: the battle has ended, and the router has finished loading what follows it.
    SecondsUntil([&] { return !Battles().IsBattle() && !router.IsOrderLoading(); });
    Play(1);
    EXPECT_THAT(Music(), ElementsAre(piece));
    Battles().CloseBattle();
    SecondsUntil([&] { return Battles().IsLocationOpen() && !router.IsOrderLoading(); });
  }
}

TEST_F(BattleShowTest, WhatIsBoughtInTheHubIsShownOnTheCastle) {
  SecondsUntil([] { return Battles().IsLocationOpen() && Castle().Has<UnitController>(); });
  // Spawning in the hub is stopped and two seconds let running effects go, so the counts below
  // rise by upgrades alone.
  Battles().EndSpawnHubEnemy();
  Play(2);
  auto& upgrades = The<MetaUpgradeManager>();
  const size_t before = All<FxView>().size();
  upgrades.SendUpgradeEvent("damage", *upgrades.GetProperty("damage"));
  EXPECT_EQ(All<FxView>().size(), before + 1);
  upgrades.SetUpgradeCategoryEffect("attack", 0);  // of the defenders
  EXPECT_EQ(All<FxView>().size(), before + 2);
  UnitPropertyGroup twoStats;  // a unit shows each of its gains
  twoStats.upgradeEffect = UpgradeEffectType::UpgradeTarget;
  twoStats.properties = {"damage", "health"};
  // Two properties give two effects, which takes the count from 2 to 4. The entity gets the
  // address of the local group, so the group must live until the effect is shown.
  CreateEntity(GetWorld(), EntityType::Battle).Replace(UpgradeCategoryEffect{&twoStats});
  EXPECT_EQ(All<FxView>().size(), before + 4);
  upgrades.SetUpgradeCategoryEffect("defence", 1);  // with another look
  EXPECT_EQ(All<FxView>().size(), before + 5);
  SecondsUntil([] { return Castle().Get<UnitController>().animation->RigIdLast() == "castle_stone"; });
}

}  // namespace
}  // namespace Tovaru::Game
