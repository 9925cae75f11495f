#pragma once
#include <gmock/gmock.h>

#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/ecs/game_systems.h"

namespace Tovaru::Game {

// Time as a test sets it.
class TestTime final : public ITimeManager {
 public:
  float DeltaTime() const override { return delta; }
  float ScaledDeltaTime() const override { return delta * scale; }
  float TimeScale() const override { return scale; }
  void SetTimeScaleOffset(float next, bool isScaled) override {
    offset = next;
    isOffsetScaled = isScaled;
  }
  const engine::Event<float>& OnTimeScaleChangedAsync() const override { return scaleChanged; }
  int64_t OfflineTime() const override { return 0; }
  const engine::Event<float>& OnTick() const override { return ticks; }
  const engine::Event<>& OnSecondPassed() const override { return seconds; }
  const engine::Event<>& OnHubSecond() const override { return hubSeconds; }

  float delta = 0;
  float scale = 1;
  float offset = 0;
  bool isOffsetScaled = false;
  engine::EventSource<float> scaleChanged, ticks;
  engine::EventSource<> seconds, hubSeconds;
};

// An open field, 60 by 60, with a node at every whole coordinate.
class TestLocation final : public ILocationsController {
 public:
  TestLocation() {
    ground.SetGround(engine::paths::Grid(61, 61, 1, {0, 0}, [](Vec2) { return true; }));
  }
  engine::paths::Pathfinder& GetPathfinder() override { return ground; }
  std::optional<Vec3> CastleSpawnPoint() const override { return castleSpawnPoint; }

  engine::paths::Pathfinder ground;
  std::optional<Vec3> castleSpawnPoint;
};

// A battle with its whole schedule, its own time and repeatable chance. Units have views that do as they are
// told.
//
//   using BlowTest = BattleTest;
//   TEST_F(BlowTest, Hurts) {
//     Entity hero = AddUnit(R"({ "components": [{ "type": "Health", "value": 10 }] })", {0, 0}, kPlayer);
//     Tick(0.25f);                      // or Tick(0.25f, 3) for three frames
//     EXPECT_EQ(hero.Get<Health>().currentValue, 10);
//   }
class BattleTest : public testing::Test {
 protected:
  enum Side { kPlayer, kEnemy };

  BattleTest();
  explicit BattleTest(void (*declareViews)());  // with other views
  ~BattleTest() override;

  void Tick(float seconds, int frames = 1);  // real seconds a frame; the speed is time.scale

  // Blueprint data written in place. Other data can refer to it by the name.
  template <class T>
  const T* Define(std::string_view json, const std::string& name = {}) {
    return The<Blueprints::BlueprintStore>().Define<T>(name, json);
  }

  Entity AddUnit(std::string_view json, Vec2 position, Side side);
  Entity AddUnit(const Blueprints::UnitBlueprintData& data, Vec2 position, Side side);
  Entity AddEntity() { return Components::CreateEntity(world, Components::EntityType::Battle); }

  // The n-th skill of a type, in the order of the unit's list.
  static Entity GetSkill(Entity unit, Blueprints::SkillType type = Blueprints::SkillType::Base,
                         size_t index = 0);

  // A skill that does nothing by itself: the unit does not list it. With components, written as in a file.
  Entity AddSkill(Entity invoker, const std::string& components = "");

  // Makes a task or a component as a file would: Create<ActionTask>(R"({ "type": "Delay", "time": 1 })")
  template <class TKind>
  std::shared_ptr<TKind> Create(std::string_view json) {
    engine::Reading reading(true);
    std::shared_ptr<const Blueprints::TaskComponent<TKind>> component;
    engine::ReadInto(engine::Json::ParseContent(json), component, reading);
    for (const engine::Fault& fault : reading.faults) ADD_FAILURE() << fault.message;
    return component->Create({});
  }

  // Offers a service for this test, in place of none.
  template <class T>
  void Offer(T& service) {
    DI::Add<T>(&service);
  }

  engine::Context context;
  CompositionRoot* core;
  TestTime time;
  TestLocation location;
  std::unique_ptr<Systems::GameSystems> systems;
  World& world;

 private:
  std::unique_ptr<Systems::GameSystems> MakeSystems(void (*declareViews)());
};

}  // namespace Tovaru::Game
