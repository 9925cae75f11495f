#include "engine/core/format.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "tests/battle_testing.h"

namespace Tovaru::Game {
namespace {

class StoryTest : public PlayedBattleTest {
 protected:
  void KeepPicture(int32_t location) {
    if (const char* folder = std::getenv("SCREEN_PICTURES"))
      game.driver->SaveScreenshot(engine::Format("{0}/story/{1}.png", folder, location + 1));
  }
};

// A pond or a rock in the wrong place would hold enemies out of range, and the battle would never end.
TEST_F(StoryTest, AtEveryLocationAllEnemiesFindTheirWayToTheCastle) {
  constexpr size_t kEnemies = 30;
  for (int32_t location = 0; location < std::ssize(Story().Locations()); ++location) {
    SCOPED_TRACE(location);
    SetWaves({Wave(6, {kEnemies - 15, 5, 4, 6}), Wave(60, {})}, size_t(location))[0].properties[0].value =
        1e6f;
    Battles().StartBattle(location);
    game.WaitForBattle();
    game.driver->Wait(5);
    KeepPicture(location);
    game.driver->Skip(12);
    const std::vector<Entity> enemies = All<AITag, UnitController>();
    EXPECT_GE(enemies.size(), kEnemies / 2);  // a step's curve does not send them all
    for (Entity enemy : enemies) {
      if (enemy.Get<UnitData>().unitInfo->Class() != ClassType::Ranger) continue;
      EXPECT_LT(enemy.Get<Position>().value.Flat().Length(), 6.5);
      enemy.Add<Components::Destroy>();  // he may hold up others between two trees, until he is shot
    }
    game.driver->Skip(5);
    for (Entity enemy : All<AITag, UnitController>())
      EXPECT_LT(enemy.Get<Position>().value.Flat().Length(), 5);
    Story().SetPassedLocation(location, false);
    Story().GetLocation(location)->SetRewardState(true);
    game.CloseBattle();
    game.driver->Skip(2);
  }
}

TEST_F(StoryTest, TheSceneryOfTheHomePageIsInTheWayOnlyThere) {
  auto& locations = The<LocationsController>();
  auto blockedProps = [&] {
    const engine::paths::Grid& ground = locations.GetPathfinder().Ground();
    const auto& props = locations.CurrentLocation()->GetObject().Child("HubProps")->Children();
    return double(std::ranges::count_if(props,
                                        [&](const auto& prop) {
                                          const Vec2 feet = prop->Position().Flat();
                                          return Distance(ground.Nearest(feet)->point, feet) > 0.01f;
                                        })) /
           double(props.size());
  };
  EXPECT_EQ(blockedProps(), 1);
  game.StartBattle(0);
  EXPECT_LT(blockedProps(), 0.2);  // one may stand on the roots of a tree that stays
  game.CloseBattle();
  EXPECT_EQ(blockedProps(), 1);
}

}  // namespace
}  // namespace Tovaru::Game
