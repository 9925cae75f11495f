/*
 * Runs a battle with its real views inside a headless program. The constructor loads the configs,
 * offers the services, creates the controllers of the views and last of all hooks RunWorld to the
 * engine's frame, so that stepping the driver moves everything. RunWorld turns spawn wishes into
 * units and then ticks the battle. Stage preloads a unit, adds it and lets frames pass until its
 * view is ready.
 */
#include "game/battle/testing/staged_battle.h"

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/program/declare.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/view/declare.h"
#include "game/battle/view/effects/battle_vfx_controller.h"
#include "game/battle/view/units/defenders.h"

namespace Tovaru::Game {

using namespace Components;

StagedBattleTest::StagedBattleTest() : BattleTest(DeclareBattleViews) {
  // Listening starts before the engine is declared and the configs are loaded, so errors of the
  // setup also reach the check in the destructor.
  log.Listen();
  engine::DeclareEngine();
  configs.Load({"config/battle/looks.json", "config/battle/battle.json", "config/battle/prepool.json",
                "config/battle/units.json", "config/fx.json"});
  // Their templates are made of the components of the battle's screen, which is not here.
  auto& battleConfig = const_cast<BattleConfig&>(*configs.GetConfig<BattleConfig>());
  // The config is changed in place through the cast, and this has to happen before the controllers
  // below are initialised.
  battleConfig.clickTargetAsset.clear();
  battleConfig.damageInfoPresets.clear();
  mainConfig.battleBodyLiveTime = 2000;
  mainConfig.battleBodyCastleLiveTime = 3000;
  Offer<Providers::Configs::IConfigsProvider>(configs);
  Offer<ICamerasController>(*this);
  Offer(mainConfig);
  Offer(pools);
  player.StartBattle();

  camera = &engine::CreateObject("Camera").Add<engine::Camera>();
  camera->SetSize(10);
  engine::CreateObject("Preloaded").Add<BattlePreloadController>().Init();
  engine::CreateObject("Units").Add<BattleUnitsController>().Init();
  engine::CreateObject("Effects").Add<BattleVfxController>().Init();
  // Comes last, when the configs, services and controllers that the world's systems may need are
  // in place.
  ticking = The<engine::Loop>().On(engine::Phase::Frame, [this] { RunWorld(); });
}

StagedBattleTest::~StagedBattleTest() { EXPECT_THAT(log.UnexpectedErrors(), testing::IsEmpty()); }

void StagedBattleTest::RunWorld() {
  for (auto wish : Filter<UnitSpawn>(world)) {  // as the battle's flow would
    // A copy, because the next statement removes the component and a reference to it would dangle.
    const UnitSpawn spawn = wish.Get<UnitSpawn>();
    SetupUnit(wish.Remove<UnitSpawn>().Replace(Position{spawn.position}), spawn.unitInfo, world);
  }
  const engine::Clock& clock = The<engine::Clock>();
  // The scale and the delta are handed over separately: Tick gets unscaled seconds, not ones
  // already multiplied by the scale.
  time.scale = clock.TimeScale();
  Tick(clock.UnscaledDelta());
}

bool StagedBattleTest::IsVisible(Vec3 center, Vec3 halfSize) const {
  // Only the flat extent counts: a centre of (3, 0) with a half size of (1, 1) asks about the
  // rectangle from (2, -1) to (4, 1).
  return camera->Sees(engine::Rect::Between((center - halfSize).Flat(), (center + halfSize).Flat()));
}

void StagedBattleTest::Finish(const engine::Task<>& task) {
  // A task that is already done costs no frames. Result is called although it has no value to
  // give, because that is where a failure comes out.
  if (!task.IsDone()) driver.WaitUntil([&] { return task.IsDone(); }, "a task");
  task.Result();
}

const UnitBlueprintData& StagedBattleTest::Kind(const std::string& unit) {
  auto& store = The<BlueprintStore>();
  // An opening brace marks a blueprint written in place; any other text is taken as a name to
  // load.
  return unit.starts_with('{') ? *store.Define<UnitBlueprintData>({}, unit)
                               : *store.Load<UnitBlueprintData>(unit);
}

void StagedBattleTest::Preload(const UnitBlueprintData& data, Side side) {
  Finish(Preloaded().Preload({std::make_shared<UnitInfo>(&data, side == kPlayer)}));
}

Entity StagedBattleTest::Stage(const std::string& unit, Vec2 position, Side side) {
  const UnitBlueprintData& data = Kind(unit);
  Preload(data, side);
  const Entity staged = AddUnit(data, position, side);
  // The view comes some frames after the entity, so both the controller and its finished
  // initialisation are awaited. A group is ready only when its first related entity has also lost
  // InjectGroup.
  driver.WaitUntil(
      [&] {
        const auto* group = staged.TryGet<GroupUnits>();
        const auto* controller = staged.TryGet<UnitController>();
        return controller && controller->animation->IsAllInit() &&
               (!group || !group->relatedEntities[0].Has<InjectGroup>());
      },
      "the unit's view");
  return staged;
}

// The unit must already have its controller, as it does after Stage; there is no check for a
// missing one.
IUnitViewController& StagedBattleTest::ViewOf(Entity unit) { return *unit.Get<UnitController>().animation; }

}  // namespace Tovaru::Game
