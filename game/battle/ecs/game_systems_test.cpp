/*
 * Checks the schedule from outside: the first test records which systems a tick runs and in what
 * order under each switch, the second checks what a tick removes. Systems are declared before
 * GameSystems is built, because its constructor reads the table once.
 */
#include "game/battle/ecs/game_systems.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "foundation/base/di.h"
#include "game/battle/ecs/declare.h"

namespace Tovaru::Game::Systems {
namespace {

using namespace Components;
using testing::ElementsAre;

struct Diary {
  std::vector<int> runs;
};

// The number is a template argument because the table takes types: each number makes a system of
// its own.
template <int kNumber>
struct Note final : System {
  void Run() override { The<Diary>().runs.push_back(kNumber); }
};
struct Request {};
struct SwitchOff final : System {
  void Run() override {
    The<Diary>().runs.push_back(0);
    The<IGameController>().SetBattleFinishState(false);
  }
};

class GameSystemsTest : public testing::Test {
 protected:
  GameSystemsTest() {
    The<engine::Log>().SilenceConsole();
    The<DInjector>().CreateCompositionRoot(DITag::core);
  }
  std::vector<int> RunsOf(GameSystems& systems) {
    // Cleared first, so the result holds one tick only.
    The<Diary>().runs.clear();
    systems.Tick();
    return The<Diary>().runs;
  }
  engine::Context context;
};

TEST_F(GameSystemsTest, RunsEverybodyInItsPlaceAndOnlyTheGroupsThatAreOn) {
  auto& places = The<SystemTable>();
  // Declared nearly backwards, so that the expected order can only come from the schedule.
  places.Add<Note<9>>("UpdateCustomSkin");
  places.Add<Note<8>>("DestroyUnitViewSystem");
  places.Add<SwitchOff>("CheckCompleteBattleSystem");
  places.Add<Note<7>>("CheckCompleteWaveSystem");
  places.Add<Note<6>>("CheckDeadSystem");
  places.Add<Note<5>>("CreateUnitViewSystem");
  places.Add<Note<4>>("ExecutingSkillSystem");
  places.Add<Note<3>>("HealthCheckSystem");
  places.Add<Note<2>>("PrepareBattleSystem");
  places.Add<Note<1>>("GBonusCancelSystem");
  EXPECT_THROW(places.Add<Note<0>>("HealthCheckSystem"), std::logic_error);
  EXPECT_THROW(places.Add<Note<0>>("HealthChekSystem"), std::logic_error);

  GameSystems systems;
  EXPECT_EQ(FindThe<IGameController>(), &systems);
  // 2 and 5 stand in the pre-battle groups, which are on from the start; 3, 4, 6, 0 and 7 wait for
  // their switches.
  EXPECT_THAT(RunsOf(systems), ElementsAre(1, 2, 5, 8, 9));
  systems.SetBattleSystemsState(true);
  EXPECT_THAT(RunsOf(systems), ElementsAre(1, 2, 3, 4, 5, 6, 8, 9)) << "nobody wins or loses yet";
  systems.SetBattleFinishState(true);
  // 0 switches off its own group, yet 7 behind it still runs in this tick.
  EXPECT_THAT(RunsOf(systems), ElementsAre(1, 2, 3, 4, 5, 6, 0, 7, 8, 9))
      << "a group that runs finishes its run";
  systems.SetPreBattleSystemsState(false);
  // 2 and 5 went with the pre-battle switch, 0 and 7 because SwitchOff ended their group in the
  // tick before.
  EXPECT_THAT(RunsOf(systems), ElementsAre(1, 3, 4, 6, 8, 9));
}

TEST_F(GameSystemsTest, ClearsBattlesAndWhatBelongsToThem) {
  // Brings in the systems that do the clearing. Their groups have no name, so they run although
  // the battle is off.
  DeclareBattleEcs();
  The<SystemTable>().AddOneFrame<Request>("CreateSfx");
  GameSystems systems;
  World& world = systems.GetWorld();
  Entity bonus = CreateEntity(world, EntityType::Const).Add<Request>();
  Entity unit = CreateEntity(world, EntityType::Battle);
  // Not a battle entity, so RemoveAllEntities passes it over and only its tie to the unit can take
  // it along.
  Entity helper = CreateEntity(world, EntityType::Const);
  unit.Get<RelatedEntities>().Add(helper);

  systems.RemoveAllEntities<BattleEntity>();
  EXPECT_TRUE(unit.IsAlive()) << "until the next run";
  systems.Tick();
  EXPECT_FALSE(unit.IsAlive());
  EXPECT_FALSE(helper.IsAlive()) << "it belonged to the unit";
  EXPECT_TRUE(bonus.IsAlive());
  EXPECT_FALSE(bonus.Has<Request>())
      << "a component of one frame, added between two of them, lives for the next one";
}

}  // namespace
}  // namespace Tovaru::Game::Systems
