/*
 * Turns the events of bought upgrades into effects on the units of the open location. The work
 * starts in OnEntityAdded, which both event filters call, so Run stays empty. An event leads to
 * property keys, these to the upgrade entries in the meta configuration, and the entries to the
 * units, castles or attached defenders that match. A category event also updates looks, while a
 * property event only plays effects. Upgrades of skills take a way of their own and show the hit
 * effects of the skill.
 */
#include "game/api/battle_flow.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/flow/declare.h"
#include "game/battle/view/effects/spawn_effect.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/upgrades/upgrade_entity_data.h"
#include "game/meta/upgrades/upgrade_events.h"

namespace Tovaru::Game::Systems {
namespace {

// Behind the hub, those whom an upgrade concerns show it as soon as it is bought.
class UpgradeEffectSystem final : public System {
 public:
  std::string_view Name() const override { return "UpgradeEffectSystem"; }
  void Init() override {
    ListenTo(openedGroups);
    ListenTo(raisedProperties);
  }
  void Run() override {}

  void OnEntityAdded(Entity event) override {
    // This return comes before Destroy is added, so an event that arrives while no location is
    // open shows nothing and is not marked here.
    if (!battles || !battles->IsLocationOpen()) return;
    if (const auto* opened = event.TryGet<UpgradeCategoryEffect>(); opened && opened->group)
      ShowGroup(*opened->group);
    // Each kind of event is tested for by itself, since both filters report to this one method.
    if (const auto* raised = event.TryGet<UpgradePropertyEffect>())
      ShowProperty(UnitPropertyKey(raised->key));
    event.Add<Components::Destroy>();
  }

 private:
  using enum UpgradeEffectType;
  using Entries = std::vector<const UpgradeEntityData*>;

  void ShowGroup(const UnitPropertyGroup& group) {
    const UpgradeEffectType kind = group.upgradeEffect;
    const Entries entries = EntriesOf(group.properties);
    // Leaves before the look is touched: a skill upgrade shows on the skill's hits and changes no
    // look.
    if (kind == SkillEffect) return ShowSkills(entries);
    // The castle's look is saved with the player, and a demo shows what he has not bought yet.
    const bool changesLook = kind == AttachedUnit || !battles->IsDemo();
    // For AttachedUnit a group takes the defenders of the castles whatever its entries say, while
    // ShowProperty goes through TargetsOf and the buildings that the entries name.
    for (Entity target : kind == AttachedUnit ? CastleDefenders() : TargetsOf(kind, entries)) {
      // Looks change once for each key, but the effect plays once for each target: two keys and
      // three targets make six updates and three effects.
      for (const UnitPropertyKey& key : group.properties) {
        if (changesLook) meta->OpenActions().UpdateLook(target, key, kind);
      }
      // A change of skin plays the task held in ChangeSkinFX. A castle that has only the plain
      // UpgradeEffect shows nothing then.
      const UpgradeEffect* effects =
          kind == CastleChangeSkin ? target.TryGet<ChangeSkinFX>() : target.TryGet<UpgradeEffect>();
      if (effects) Show(effects->categoryEffectTask, target);
    }
  }

  // Goes by the upgradeEffect of the property itself, not by that of its group. A key that the
  // configuration does not know ends it quietly.
  void ShowProperty(const UnitPropertyKey& key) {
    const UnitPropertyView* property = meta->PropertiesConfig().FindProperty(key);
    if (!property) return;
    const Entries entries = EntriesOf({key});
    if (property->upgradeEffect == SkillEffect) return ShowSkills(entries);
    for (Entity target : TargetsOf(property->upgradeEffect, entries)) {
      if (const auto* effects = target.TryGet<UpgradeEffect>()) Show(effects->propertyEffectTask, target);
    }
  }

  void ShowSkills(const Entries& entries) {
    for (const UpgradeEntityData* entry : entries) {
      // Entries are asked for one at a time, because the skill must be sought through the very
      // entry that matched the unit. A common list of targets would lose that pairing.
      for (Entity unit : TargetsOf(UpgradeTarget, {entry})) {
        if (const Entity skill = entry->FindSkill(unit); skill.IsAlive()) ShowHitEffects(unit, skill, *world);
      }
    }
  }

  // The effect gets a position and not the unit, so it appears where the unit stands at this
  // moment.
  void Show(SpawnEffectTask effect, Entity unit) const {
    const auto* controller = unit.TryGet<UnitController>();
    if (controller && controller->move) effect.Execute(controller->move->Position(), *world);
  }

  // Puts the entries of all keys into one list, leaving out unknown keys and empty entries. The
  // pointers are borrowed from the configuration, so the list serves for the current call only.
  Entries EntriesOf(const std::vector<UnitPropertyKey>& keys) const {
    Entries entries;
    for (const UnitPropertyKey& key : keys) {
      const UnitPropertyView* property = meta->PropertiesConfig().FindProperty(key);
      if (!property) continue;
      for (const auto& entry : property->upgrades) {
        if (entry) entries.push_back(entry.get());
      }
    }
    return entries;
  }

  // Compares blueprint ids and not entities, so every player unit with that id counts.
  static bool Concerns(const UpgradeEntityData& entry, Entity unit) {
    const auto* data = unit.TryGet<UnitData>();
    return data && data->unitInfo && entry.UnitId() == data->unitInfo->Id();
  }

  // A castle comes once, others once for each entry that is theirs: who gains in two ways shows it twice.
  std::vector<Entity> TargetsOf(UpgradeEffectType kind, const Entries& entries) {
    std::vector<Entity> targets;
    if (kind == Castle || kind == CastleChangeSkin) {
      for (Entity castle : castles) targets.push_back(castle);
    } else if (kind == UpgradeTarget) {
      for (const UpgradeEntityData* entry : entries) {
        for (Entity unit : playerUnits) {
          if (Concerns(*entry, unit)) targets.push_back(unit);
        }
      }
    } else if (kind == AttachedUnit) {
      for (const UpgradeEntityData* entry : entries) {
        // The entry names the building, but the effect goes to what is attached to it, unless that
        // carries a GroupRigObject too.
        for (Entity building : buildings) {
          const Entity defenders = building.Get<GroupRigObject>().attachEntity;
          if (Concerns(*entry, building) && !defenders.Has<GroupRigObject>()) targets.push_back(defenders);
        }
      }
    }
    return targets;
  }

  // Castles with no rig, or with nothing alive attached to it, are left out, so the list can be
  // shorter than that of the castles.
  std::vector<Entity> CastleDefenders() {
    std::vector<Entity> defenders;
    for (Entity castle : castles) {
      const auto* rig = castle.TryGet<GroupRigObject>();
      if (rig && rig->attachEntity.IsAlive()) defenders.push_back(rig->attachEntity);
    }
    return defenders;
  }

  Filter<UpgradeCategoryEffect> openedGroups;
  Filter<UpgradePropertyEffect> raisedProperties;
  Filter<UpgradeEffect, UnitController, PlayerTag> playerUnits;
  Filter<UpgradeEffect, UnitController, MainCastleTag> castles;
  Filter<GroupRigObject, PlayerTag> buildings;
  LazyInject<IBattleFlow> battles;
  LazyInject<MetaState> meta;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareUpgradeEffects() {
  auto& systems = The<Systems::SystemTable>();
  systems.Add<Systems::UpgradeEffectSystem>("UpgradeEffectSystem");
  systems.AddOneFrame<Components::UpgradeCategoryEffect>("UpgradeCategoryEffect");
}

}  // namespace Tovaru::Game
