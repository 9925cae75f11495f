/*
 * Sets defenders on castles and towers and makes building and defenders act as one picture. Attach
 * hangs a Defenders object on the building and starts Activate, which settles the building's own
 * look and then either redresses living defenders or spawns new ones. Mark ties the two entities
 * into a group. Once both views are there, TryJoin replaces the building's animation with a
 * DefendedPicture, which passes orders on to both and answers most questions from the defenders.
 * Joining can only follow the marking and the loading of both views.
 */
#include "game/battle/view/units/defenders.h"

#include "foundation/base/logger.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/units/unit_view_controller.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

struct DefendersOwner {  // on the building
  std::shared_ptr<Defenders> defenders;
};

// Whatever castles are told later, their defenders stay of the first kind for the whole run.
struct UnitBlueprintCache {
  const UnitBlueprintData* data = nullptr;
};

// An unknown id is logged on each call, so callers ask only when they need the answer.
bool IsKnownLook(const std::string& rigId) {
  if (The<BattlePreloadManager>().Rigs().GetRigData(rigId)) return true;
  DebugUtils::Error("Defenders", "rigId " + rigId + " не найден в конфиге");
  return false;
}

// Finds the unit's own picture on its scene object. UnitController::animation would not do for a
// building, as after the joining it is the DefendedPicture.
Animation::UnitViewController* PictureOf(Entity unit) {
  const auto* controller = unit.TryGet<UnitController>();
  return controller && controller->view
             ? controller->view->SceneObject()->Find<Animation::UnitViewController>()
             : nullptr;
}

// The pictures of a building and its defenders, who lead for as long as they are there.
class DefendedPicture final : public engine::Referable, public IUnitViewController {
 public:
  DefendedPicture(Entity building, IUnitViewController& own) : building(building), own(&own) {}

  // Ready only when both are; until defenders have a picture, Lead is the building itself.
  bool IsAllInit() const override { return own->IsAllInit() && Lead().IsAllInit(); }
  std::string RigIdLast() const override { return own->RigIdLast(); }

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
    // The building is reset only if the leading picture was, so the two do not fall out of step.
    return Lead().TryResetCurrentAnimationState(type) && own->TryResetCurrentAnimationState(type);
  }

  engine::Object* RenderRoot() const override { return own->RenderRoot(); }
  engine::Rect GetSize() const override { return own->GetSize(); }
  Color GetColor() const override { return (Lead().IsAllInit() ? Lead() : *own).GetColor(); }
  // A tint that leaves the alpha as it was read does so for both: ruins do not fade with their defenders.
  void SetColor(Color color) override {
    if (!own) return;  // when the scene ends, an effect may take its tint back after that has gone
    // If the leading alpha reads 1 and ruins have 0.4, a tint with alpha 1 changes only the hue
    // and the ruins stay at 0.4; a tint with alpha 0.5 goes to both as it is. It is compared
    // before either is painted, since painting changes what GetColor reads.
    const bool keepsAlpha = color.a == GetColor().a;
    Both([&](auto& each) { each.SetColor(keepsAlpha ? color.WithAlpha(each.GetColor().a) : color); });
  }

 private:
  IUnitViewController& Lead() const {
    // Looked up on each call, so the lead falls back to the building when its defenders are gone
    // or have no picture yet.
    const auto* group = building.TryGet<GroupRigObject>();
    const auto* defenders = group ? group->attachEntity.TryGet<UnitController>() : nullptr;
    return defenders && defenders->animation ? *defenders->animation : *own;
  }
  template <class Action>
  void Both(Action action) const {
    // Without defenders both are the same picture, which must not get the order twice.
    if (&Lead() != own.Get()) action(Lead());
    action(*own);
  }

  Entity building;
  engine::Ref<IUnitViewController> own;
};

}  // namespace

Defenders* Defenders::Of(Entity building) {
  const auto* owner = building.TryGet<DefendersOwner>();
  return owner ? owner->defenders.get() : nullptr;
}

void Defenders::Attach(Entity building, BattleUnitsController& units) {
  auto& defenders = building.Get<DefendersOwner>().defenders;
  // Stored on the building before the start, since the building's component is what owns it.
  // Attaching again replaces the earlier one.
  defenders = std::make_shared<Defenders>(building);
  defenders->Activate(&units, nullptr).Forget();
}

// ---- Bringing them ----

bool Defenders::IsCastle() const { return building.Get<GroupRigObject>().kind == BuildingKind::Castle; }

std::string Defenders::BuildingRigId() const {
  if (!IsCastle()) return PlayerTowerRigId();
  const BattleProgress* battle = gameState ? gameState->GetBattleInfo() : nullptr;
  // With no battle there is no id, and Activate then leaves the building's look alone.
  return battle ? battle->castleRigId : "";
}

std::string Defenders::RigId() const {
  const BattleProgress* battle = gameState && IsCastle() ? gameState->GetBattleInfo() : nullptr;
  // The unit chosen for the castle goes first; with none chosen, and for towers, the rig named on
  // the building is used.
  const bool isChosen = battle && !battle->castleUnitRigId.empty();
  return isChosen ? battle->castleUnitRigId : building.Get<GroupRigObject>().idRig;
}

const UnitBlueprintData* Defenders::ChooseBlueprint(const UnitBlueprintData* wanted) const {
  const UnitBlueprintData* own = building.Get<GroupRigObject>().rigData;
  if (!IsCastle()) return own;
  // A reference, so the choice made below is kept for all castles. Attach passes none wanted, so a
  // castle's own data is usually what gets kept; if that is null too, a later call can still fill
  // it.
  const UnitBlueprintData*& kept = The<UnitBlueprintCache>().data;
  if (!kept) kept = wanted ? wanted : own;
  return kept;
}

engine::Task<> Defenders::Activate(engine::Ref<BattleUnitsController> units,
                                   const UnitBlueprintData* wanted) {
  const engine::Ref<Defenders> self = this;  // ends with the building
  const UnitBlueprintData* data = ChooseBlueprint(wanted);
  const IUnitViewController* own = PictureOf(building);
  const std::string ownRigId = BuildingRigId(), rigId = RigId();
  // The building is redressed only before its picture is ready and only if the id differs. The
  // check of the config stands last, so it logs nothing when no change is due.
  if (own && !own->IsAllInit() && !ownRigId.empty() && ownRigId != own->RigIdLast() &&
      IsKnownLook(ownRigId)) {
    co_await units->ChangeLook(building, ownRigId, nullptr);
    // The building, and this object with it, may have gone during the change.
    if (!self || !units) co_return;
  }

  const bool hasLook = IsKnownLook(rigId);
  if (unit.IsAlive()) {
    // Living defenders keep their present look if the new one is unknown.
    if (!hasLook) co_return;
    const bool isChanged = co_await units->ChangeLook(unit, rigId, nullptr);
    // The new look has to be joined to the building as the first one was.
    if (self && isChanged) Mark();
  } else if (data) {
    Spawn(*units, *data, hasLook ? rigId : "");
  } else {
    DebugUtils::Error("Defenders", engine::Format("unitBlueprintData {0} не найден в конфиге", rigId));
  }
}

// A castle's are there at once, also while nothing else is spawned; a tower's come like any other unit.
void Defenders::Spawn(BattleUnitsController& units, const UnitBlueprintData& data, std::string rigId) {
  World& world = *building.GetWorld();
  // The defenders stand where the building's view is, so the building must have its view by now.
  const Vec3 place = building.Get<UnitController>().view->Position();
  const auto record = CreateUnitInfo(data, true);
  record->rigId = std::move(rigId);
  unit = BattleUnitsController::Spawn(world, record, place, EntityType::Battle);
  // Done before the return for towers, so that both kinds are grouped with their building from the
  // start.
  Mark();
  if (!IsCastle()) return;
  // With UnitSpawn gone and the unit tagged as rendered, the usual spawning does not take it up a
  // second time.
  unit.Remove<UnitSpawn>().Replace(Position{place}).Add<RenderedTag>();
  // SpawnRigViewUnit gives no view to a unit without a record and a SkeletonAsset, so setting up
  // comes first.
  SetupUnit(unit, record, world);
  units.CreateView(unit).Forget();
}

void Defenders::Mark() {
  // Both get the same group with the building as main entity. Replace overwrites, so marking again
  // is harmless.
  const GroupUnits group{building, {unit}};
  unit.Replace(SummonedUnit{building, {}}).Replace(InjectGroup{this}).Replace(group);
  building.Replace(group).Get<GroupRigObject>().attachEntity = unit;
}

// ---- Joining ----

bool Defenders::TryJoin() {
  Animation::UnitViewController *own = PictureOf(building), *theirs = PictureOf(unit);
  // The listener is added last, when all else is ready, so a failed try leaves nothing behind and
  // can be repeated.
  if (!own || !theirs || !own->IsAllInit() || !theirs->TryAddListenerEventAnimation(building)) return false;

  own->TryEquipObject(theirs->GetObject());
  if (!both) both = std::make_unique<DefendedPicture>(building, *own);
  building.Get<UnitController>().animation = both.get();
  // Whoever asks the building for skeleton points now gets those of its defenders.
  CopyIfAny<SkeletonPointsData>(unit, building);
  // Asks the building's own picture; the joined one would answer with what the defenders play. It
  // has a current animation, as it was found ready above.
  FallIn(*own->CurrentAnimationType());
  return true;
}

// They play what the building plays, and then what it has yet to.
void Defenders::FallIn(AnimationType playing) const {
  using namespace Animation;
  PictureOf(unit)->PlayAnimation(playing, 1, -1, false, true, false);
  CopyIfAny<FSMStack>(building, unit);
  const auto* waiting = building.TryGet<FSMAutoNext>();
  if (!waiting) return;
  // A copy, so the building's own orders stay as they are. If it plays A with B and C waiting, the
  // defenders get A, B, C.
  FSMOrders orders = waiting->orders;
  orders.insert(orders.begin(), {true, ConvertToFSM(playing)});
  unit.Replace(FSMAutoNext{std::move(orders)});
}

}  // namespace Tovaru::Game
