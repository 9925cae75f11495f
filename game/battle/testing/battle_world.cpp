/*
 * Sets up the battle that tests run in. The constructor injects the test's clock and field,
 * declares blueprints and systems, and only then creates GameSystems, which owns the world. Units
 * and skills are afterwards built straight from JSON, and Tick runs the whole schedule.
 */
#include "game/battle/testing/battle_world.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "game/battle/combat/declare.h"
#include "game/battle/ecs/declare.h"
#include "game/battle/flow/declare.h"
#include "game/battle/testing/headless_unit.h"

namespace Tovaru::Game {

BattleTest::BattleTest() : BattleTest(DeclareHeadlessViews) {}

// Members are built in the order of the header, so time and location exist before MakeSystems
// hands out their addresses, and systems before world refers into it. Keep that order when adding
// members.
BattleTest::BattleTest(void (*declareViews)())
    : core(The<DInjector>().CreateCompositionRoot(DITag::core)),
      systems(MakeSystems(declareViews)),
      world(systems->GetWorld()) {
  systems->SetBattleSystemsState(true);
}

BattleTest::~BattleTest() = default;

std::unique_ptr<Systems::GameSystems> BattleTest::MakeSystems(void (*declareViews)()) {
  The<engine::Log>().SilenceConsole();
  // A fixed seed, so that each test draws the same random numbers in every run.
  The<engine::Random>().Seed(1);
  DI::Add<ITimeManager>(&time);
  DI::Add<ILocationsController>(&location);
  DeclareBattleEcs();
  DeclareCombat();
  DeclareFlowBlueprints();
  declareViews();
  return std::make_unique<Systems::GameSystems>();
}

void BattleTest::Tick(float seconds, int frames) {
  // The speed is applied on reading: 0.25 seconds at a scale of 2 give a scaled step of 0.5.
  time.delta = seconds;
  for (int i = 0; i < frames; ++i) systems->Tick();
}

Entity BattleTest::AddUnit(std::string_view json, Vec2 position, Side side) {
  return AddUnit(*Define<Blueprints::UnitBlueprintData>(json), position, side);
}

Entity BattleTest::AddUnit(const Blueprints::UnitBlueprintData& data, Vec2 position, Side side) {
  Entity unit = AddEntity().Replace(Components::Position{position});
  Components::SetupUnit(unit, std::make_shared<Components::UnitInfo>(&data, side == kPlayer), world);
  return unit;
}

Entity BattleTest::AddSkill(Entity invoker, const std::string& components) {
  using namespace Blueprints;
  // The text goes between the brackets of a list, so several components are separated by commas
  // and an empty string gives an empty list.
  const auto* data = Define<SkillBlueprintData>(R"({ "components": [)" + components + R"(],
    "activationTriggers": [], "executionConditions": [], "actionsOnExecute": [], "actionsOnCancel": [] })");
  Entity skill = AddEntity().Replace(Components::Invoker{invoker});
  SkillBlueprint(SkillType::Passive, *data, {}).SetupEntity(skill, world);
  return skill;
}

Entity BattleTest::GetSkill(Entity unit, Blueprints::SkillType type, size_t index) {
  const auto* list = unit.Get<Components::Skills>().Find(type);
  // A type without a list, or an index past its end, gives an empty Entity instead of a failure.
  return list && index < list->size() ? (*list)[index] : Entity();
}

}  // namespace Tovaru::Game
