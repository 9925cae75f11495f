#pragma once
#include "game/battle/combat/units/looks.h"
#include "game/battle/view/units/battle_units_controller.h"

namespace Tovaru::Game {

// The view of a castle or tower together with its defenders, who are a unit of their own. Until both are
// dressed it answers for the building alone. From then on the defenders stand on it, do all that it is told,
// and their skeleton gives it its events and its points.
class GroupUnitSender final : public engine::Referable, public IUnitController {
 public:
  // Takes the place of the building's own view, unless it has, and sees to its defenders.
  static void Attach(Entity building, IUnitController& own, BattleUnitsController& units);
  static GroupUnitSender* Of(Entity building);  // or none

  GroupUnitSender(Entity building, IUnitController& own);
  ~GroupUnitSender() override;

  // Brings the defenders, or gives those who are there the look that they should have.
  engine::Task<> Activate(engine::Ref<BattleUnitsController> units,
                          const Blueprints::UnitBlueprintData* defenders);
  bool TryInjectGroupActivation();  // false: ask again in the next frame
  IUnitController& Building() const { return *building; }

  void InjectActivation(Entity, std::shared_ptr<UnitTempState>,
                        std::shared_ptr<const AnimTempState>) override;
  void Disable() override;

  IUnitMoveController* MoveController() const override;
  IUnitViewController* ViewController() const override;
  IReleaseAction* ReleaseAction() const override { return building->ReleaseAction(); }
  engine::Object* SceneObject() const override { return building ? building->SceneObject() : nullptr; }
  std::string Id() const override { return building->Id(); }

  void SetTarget(std::optional<Entity> target) override;
  Vec3 DamageInfoPosition() const override { return building->DamageInfoPosition(); }
  Vec3 HitPosition() const override { return building->HitPosition(); }
  Vec3 Position() const override { return building->Position(); }
  void SetPosition(Vec3 position) override { building->SetPosition(position); }
  float ScaleX() const override { return building->ScaleX(); }

 private:
  class GroupMoveController;
  class GroupViewController;

  IUnitController* Defenders() const;  // none while they have no view
  bool IsCastle() const;
  std::string BuildingRigId() const;
  std::string DefendersRigId() const;
  const Blueprints::UnitBlueprintData* ChooseBlueprint(const Blueprints::UnitBlueprintData* wanted) const;
  void SpawnDefenders(BattleUnitsController& units, const Blueprints::UnitBlueprintData& data,
                      std::string rigId);
  void MarkDefenders();
  void FallIn(AnimationType playing) const;

  Entity buildingEntity, unitEntity;
  engine::Ref<IUnitController> building;
  std::unique_ptr<GroupMoveController> groupMove;  // both once they have joined
  std::unique_ptr<GroupViewController> groupView;
  LazyInject<IGameState> gameState;
};

namespace Components {
struct InjectGroup {  // on defenders who are yet to join their building
  engine::Ref<GroupUnitSender> group;
};
}  // namespace Components

}  // namespace Tovaru::Game
