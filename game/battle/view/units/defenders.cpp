#include "game/battle/view/units/defenders.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/view/animation/base_state.h"
#include "game/battle/view/preload/battle_preload.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

struct GroupSenderOwner {  // on the building
  std::shared_ptr<GroupUnitSender> sender;
};

// Whatever castles are told later, their defenders stay of the first kind for the whole run.
struct UnitBlueprintCache {
  const UnitBlueprintData* data = nullptr;
};

bool IsKnownLook(const std::string& rigId) {
  if (The<BattlePreloadManager>().Rigs().GetRigData(rigId)) return true;
  DebugUtils::Error("GroupUnitSender", "rigId " + rigId + " не найден в конфиге");
  return false;
}

}  // namespace

// ---- Two as one ----

class GroupUnitSender::GroupMoveController final : public engine::Referable, public IUnitMoveController {
 public:
  explicit GroupMoveController(const GroupUnitSender& group) : group(group) {}

  void InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp) override {
    Own().InjectActivation(entity, std::move(setUp));
  }
  void Disable() override {}

  void SetSpeed(float speed) override { Both(&IUnitMoveController::SetSpeed, speed); }
  void SetMoveState(bool canMove) override { Both(&IUnitMoveController::SetMoveState, canMove); }
  void SetTargetPosition(std::optional<Vec3> point) override {
    Both(&IUnitMoveController::SetTargetPosition, point);
  }
  void SetDeathState(bool isDead) override { Both(&IUnitMoveController::SetDeathState, isDead); }
  // A building is not thrown about, and keeps to the battle's time.
  void Warp(std::optional<Vec3>) override {}
  void Place(Vec3) override {}
  void SetUnscaledState(bool) override {}

  const engine::paths::Agent* PathAgent() const override { return Own().PathAgent(); }
  Vec3 Position() const override { return Own().Position(); }
  Vec3 Velocity() const override { return Own().Velocity(); }
  float VelocityPercent() const override { return Own().VelocityPercent(); }
  bool ReachedDestination() const override { return Own().ReachedDestination(); }
  Vec3 GetDirectionForView() const override { return Own().GetDirectionForView(); }
  float Rotation() const override { return ViewRotation(); }
  float ViewRotation() const override { return (Theirs() ? *Theirs() : Own()).ViewRotation(); }

 private:
  IUnitMoveController& Own() const { return *group.building->MoveController(); }
  IUnitMoveController* Theirs() const {
    return group.Defenders() ? group.Defenders()->MoveController() : nullptr;
  }
  template <class T>
  void Both(void (IUnitMoveController::*tell)(T), T value) const {
    (Own().*tell)(value);
    if (Theirs()) (Theirs()->*tell)(value);
  }
  const GroupUnitSender& group;
};

class GroupUnitSender::GroupViewController final : public engine::Referable, public IUnitViewController {
 public:
  explicit GroupViewController(const GroupUnitSender& group) : group(group) {}

  void InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp,
                        std::shared_ptr<const AnimTempState> look) override {
    Own().InjectActivation(entity, std::move(setUp), std::move(look));
  }
  void Disable() override {
    Both([](auto& each) { each.Disable(); });
  }
  void ClearResource() override {
    Both([](auto& each) { each.ClearResource(); });
  }

  bool IsInitAnimationNames() const override {
    return Own().IsInitAnimationNames() && Lead().IsInitAnimationNames();
  }
  bool IsAllInit() const override { return Own().IsAllInit() && Lead().IsAllInit(); }
  std::string RigIdDefault() const override { return Own().RigIdDefault(); }
  std::string RigIdLast() const override { return Own().RigIdLast(); }

  std::optional<AnimationType> CurrentAnimationType() const override { return Lead().CurrentAnimationType(); }
  float GetAnimationDuration(AnimationType type) const override { return Lead().GetAnimationDuration(type); }
  void PlayAnimation(AnimationType type, int32_t repeats, float timeScale, bool isSub, bool isForced,
                     bool ignoresLoop) override {
    Both([&](auto& each) { each.PlayAnimation(type, repeats, timeScale, isSub, isForced, ignoresLoop); });
  }
  void ResetAnimationState(bool subAnimation) override {
    Both([&](auto& each) { each.ResetAnimationState(subAnimation); });
  }
  bool TryResetCurrentAnimationState(AnimationType type) override {
    return Lead().TryResetCurrentAnimationState(type) && Own().TryResetCurrentAnimationState(type);
  }
  bool TryAddListenerEventAnimation(Entity) override { return false; }

  engine::Object* RenderRoot() const override { return Own().RenderRoot(); }
  engine::Rect GetSize() const override { return Own().GetSize(); }
  void SetDrawPosition(Vec3, bool) override {}
  bool TryEquipObject(engine::Object&) override { return false; }
  Color GetColor() const override { return (Lead().IsAllInit() ? Lead() : Own()).GetColor(); }
  // A tint that leaves the alpha as it was read does so for both: ruins do not fade with their defenders.
  void SetColor(Color color) override {
    if (!group.building) return;  // when the scene ends, an effect may take its tint back after that has gone
    const bool keepsAlpha = color.a == GetColor().a;
    Both([&](auto& each) { each.SetColor(keepsAlpha ? color.WithAlpha(each.GetColor().a) : color); });
  }

 private:
  IUnitViewController& Own() const { return *group.building->ViewController(); }
  IUnitViewController& Lead() const {  // the defenders, for as long as they are there
    const IUnitController* defenders = group.Defenders();
    return defenders && defenders->ViewController() ? *defenders->ViewController() : Own();
  }
  template <class Action>
  void Both(Action action) const {
    if (&Lead() != &Own()) action(Lead());
    action(Own());
  }
  const GroupUnitSender& group;
};

GroupUnitSender::GroupUnitSender(Entity building, IUnitController& own)
    : buildingEntity(building), building(&own) {}

GroupUnitSender::~GroupUnitSender() = default;

IUnitController* GroupUnitSender::Defenders() const {
  const auto* controller = unitEntity.TryGet<UnitController>();
  return controller ? controller->view.Get() : nullptr;
}

IUnitMoveController* GroupUnitSender::MoveController() const {
  return groupMove ? groupMove.get() : building->MoveController();
}

IUnitViewController* GroupUnitSender::ViewController() const {
  return groupView ? groupView.get() : building->ViewController();
}

void GroupUnitSender::InjectActivation(Entity entity, std::shared_ptr<UnitTempState> setUp,
                                       std::shared_ptr<const AnimTempState> look) {
  building->InjectActivation(entity, std::move(setUp), std::move(look));
}

void GroupUnitSender::Disable() {
  building->Disable();
  if (Defenders()) Defenders()->Disable();
}

void GroupUnitSender::SetTarget(std::optional<Entity> target) {
  if (Defenders()) Defenders()->SetTarget(target);
  building->SetTarget(target);
}

// ---- Bringing the defenders ----

GroupUnitSender* GroupUnitSender::Of(Entity building) {
  const auto* owner = building.TryGet<GroupSenderOwner>();
  return owner ? owner->sender.get() : nullptr;
}

void GroupUnitSender::Attach(Entity building, IUnitController& own, BattleUnitsController& units) {
  auto& sender = building.Get<GroupSenderOwner>().sender;
  if (!sender) sender = std::make_shared<GroupUnitSender>(building, own);
  building.Replace(UnitController::Of(*sender));
  sender->Activate(&units, nullptr).Forget();
}

bool GroupUnitSender::IsCastle() const {
  return buildingEntity.Get<GroupRigObject>().kind == BuildingKind::Castle;
}

std::string GroupUnitSender::BuildingRigId() const {
  if (!IsCastle()) return PlayerTowerRigId();
  const BattleProgress* battle = gameState ? gameState->GetBattleInfo() : nullptr;
  return battle ? battle->castleRigId : "";
}

std::string GroupUnitSender::DefendersRigId() const {
  const BattleProgress* battle = gameState && IsCastle() ? gameState->GetBattleInfo() : nullptr;
  const bool isChosen = battle && !battle->castleUnitRigId.empty();
  return isChosen ? battle->castleUnitRigId : buildingEntity.Get<GroupRigObject>().idRig;
}

const UnitBlueprintData* GroupUnitSender::ChooseBlueprint(const UnitBlueprintData* wanted) const {
  const UnitBlueprintData* own = buildingEntity.Get<GroupRigObject>().rigData;
  if (!IsCastle()) return own;
  const UnitBlueprintData*& kept = The<UnitBlueprintCache>().data;
  if (!kept) kept = wanted ? wanted : own;
  return kept;
}

engine::Task<> GroupUnitSender::Activate(engine::Ref<BattleUnitsController> units,
                                         const UnitBlueprintData* defenders) {
  const engine::Ref<GroupUnitSender> self = this;  // ends with the building
  const UnitBlueprintData* data = ChooseBlueprint(defenders);
  const IUnitViewController* own = building->ViewController();
  const std::string ownRigId = BuildingRigId(), rigId = DefendersRigId();
  if (own && !own->IsAllInit() && !ownRigId.empty() && ownRigId != own->RigIdLast() &&
      IsKnownLook(ownRigId)) {
    co_await units->ChangeLook(buildingEntity, ownRigId, nullptr);
    if (!self || !units) co_return;
  }

  const bool hasLook = IsKnownLook(rigId);
  if (unitEntity.IsAlive()) {
    if (!hasLook) co_return;
    const bool isChanged = co_await units->ChangeLook(unitEntity, rigId, nullptr);
    if (self && isChanged) MarkDefenders();
  } else if (data) {
    SpawnDefenders(*units, *data, hasLook ? rigId : "");
  } else {
    DebugUtils::Error("GroupUnitSender", engine::Format("unitBlueprintData {0} не найден в конфиге", rigId));
  }
}

// A castle's are there at once, also while nothing else is spawned; a tower's come like any other unit.
void GroupUnitSender::SpawnDefenders(BattleUnitsController& units, const UnitBlueprintData& data,
                                     std::string rigId) {
  World& world = *buildingEntity.GetWorld();
  const auto record = CreateUnitInfo(data, true);
  record->rigId = std::move(rigId);
  unitEntity = BattleUnitsController::Spawn(world, record, Position(), EntityType::Battle);
  MarkDefenders();
  if (!IsCastle()) return;
  unitEntity.Remove<UnitSpawn>().Replace(Components::Position{Position()}).Add<RenderedTag>();
  SetupUnit(unitEntity, record, world);
  units.CreateView(unitEntity).Forget();
}

void GroupUnitSender::MarkDefenders() {
  const GroupUnits group{buildingEntity, {unitEntity}};
  unitEntity.Replace(SummonedUnit{buildingEntity, {}}).Replace(InjectGroup{this}).Replace(group);
  buildingEntity.Replace(group).Get<GroupRigObject>().attachEntity = unitEntity;
}

// ---- Joining ----

bool GroupUnitSender::TryInjectGroupActivation() {
  if (!building || !Defenders() || !buildingEntity.Has<UnitController>()) return false;
  IUnitViewController *own = building->ViewController(), *theirs = Defenders()->ViewController();
  if (!own || !theirs || !own->IsAllInit() || !theirs->TryAddListenerEventAnimation(buildingEntity))
    return false;

  if (!groupView) {
    groupMove = std::make_unique<GroupMoveController>(*this);
    groupView = std::make_unique<GroupViewController>(*this);
  }
  own->TryEquipObject(*Defenders()->SceneObject());
  buildingEntity.Replace(UnitController::Of(*this));
  CopyIfAny<SkeletonPointsData>(unitEntity, buildingEntity);
  FallIn(*own->CurrentAnimationType());
  return true;
}

// They play what the building plays, and then what it has yet to.
void GroupUnitSender::FallIn(AnimationType playing) const {
  using namespace Animation;
  Defenders()->ViewController()->PlayAnimation(playing, 1, -1, false, true, false);
  CopyIfAny<FSMStack>(buildingEntity, unitEntity);
  const auto* waiting = buildingEntity.TryGet<FSMAutoNext>();
  if (!waiting) return;
  FSMOrders orders = waiting->orders;
  orders.insert(orders.begin(), {true, ConvertToFSM(playing)});
  unitEntity.Replace(FSMAutoNext{std::move(orders)});
}

}  // namespace Tovaru::Game
