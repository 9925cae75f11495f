#pragma once
#include "game/battle/combat/units/looks.h"
#include "game/battle/view/units/battle_units_controller.h"

namespace Tovaru::Game {

// The defenders of a castle or tower, who are a unit of their own. Once both are dressed they stand on it and
// do all that it is told, and their skeleton gives it its events and its points.
class Defenders final : public engine::Referable {
 public:
  static Defenders* Of(Entity building);  // or none
  static void Attach(Entity building, BattleUnitsController& units);

  explicit Defenders(Entity building) : building(building) {}

  // Brings them, or gives those who are there the look that they should have.
  engine::Task<> Activate(engine::Ref<BattleUnitsController> units,
                          const Blueprints::UnitBlueprintData* wanted);
  bool TryJoin();  // false: ask again in the next frame

 private:
  bool IsCastle() const;
  std::string BuildingRigId() const;
  std::string RigId() const;
  const Blueprints::UnitBlueprintData* ChooseBlueprint(const Blueprints::UnitBlueprintData* wanted) const;
  void Spawn(BattleUnitsController& units, const Blueprints::UnitBlueprintData& data, std::string rigId);
  void Mark();
  void FallIn(AnimationType playing) const;

  Entity building, unit;
  std::unique_ptr<IUnitViewController> both;  // their pictures as one, once they have joined
  LazyInject<IGameState> gameState;
};

namespace Components {
struct InjectGroup {  // on defenders who are yet to join their building
  engine::Ref<Defenders> group;
};
}  // namespace Components

}  // namespace Tovaru::Game
