/*
 * Builds and drops the records of one battle in a fixed order: first its info, then its
 * properties, then both armies, since each step reads what the earlier ones left.
 * CreateStorylineBattle takes all three steps, CreateCustomBattle only the first. A unit's record
 * joins a blueprint with a look, and one of the player's also gets an object that reads the
 * battle's properties later. Reset lets go of all this but keeps the reward record.
 */
#include "game/battle/flow/records/battle_state.h"

#include "foundation/base/logger.h"
#include "foundation/base/random_items.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/looks.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/core/asset_config.h"
#include "game/core/configs/battle_config.h"
#include "game/core/configs/units_view_config.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

using namespace Components;

namespace {

// A new unit gets what an upgrade would tell it: level, card, laboratories and buffs.
class UpgradeInfo final : public IUpgradeInfo {
 public:
  // The pointer is weak so that a unit's record does not keep the properties alive. Once they are
  // gone, Has answers false and Apply sets nothing.
  explicit UpgradeInfo(std::weak_ptr<const BattlePropertiesInfo> properties)
      : properties(std::move(properties)) {}

  bool Has(const UnitPropertyKey& key) const override {
    const auto all = properties.lock();
    return all && all->HasProperty(key);
  }
  void Apply(Entity unit) const override {
    auto& pending = unit.Get<PendingUpgrade>();
    const auto all = properties.lock();
    if (!all) return;
    for (const auto& [key, property] : all->Properties()) {
      // A property without a current value is left out, so the unit gets no entry for it rather
      // than a zero.
      if (property->CurrentValue()) pending.Set(key, property->GetCurrentCalculatedValue());
    }
  }

 private:
  std::weak_ptr<const BattlePropertiesInfo> properties;
};

// The order of the list decides between several units of one class. Null entries are skipped, and
// a class without a unit throws, so callers can use the reference unchecked.
const UnitBlueprintData& FirstOfClass(const std::vector<const UnitBlueprintData*>& units, ClassType type) {
  for (const UnitBlueprintData* unit : units) {
    if (unit && unit->mainClass == type) return *unit;
  }
  throw std::runtime_error("There is no unit of class " + std::string(engine::NameOf(type)));
}

bool IsEnemy(const UnitBlueprintData& unit) {
  return unit.faction == FactionType::Wilds || unit.faction == FactionType::SandPeople ||
         unit.faction == FactionType::North;
}

// Who looks like a wolf fights like one. A look that is no enemy's own is worn by the first of the class.
const UnitBlueprintData& EnemyWithLook(std::vector<const UnitBlueprintData*> units, ClassType type,
                                       const std::string& rigId) {
  // The list came by value, so the caller's own stays whole. Unlike FirstOfClass, this step reads
  // each entry without a null check and needs a list that has none.
  std::erase_if(units, [](const auto* unit) { return !IsEnemy(*unit); });
  for (const UnitBlueprintData* unit : units) {
    if (unit->mainClass == type && DefaultRigIdOf(*unit) == rigId) return *unit;
  }
  return FirstOfClass(units, type);
}

}  // namespace

ArmyInfo::Unit ArmyInfo::Find(std::string_view id) const {
  auto at = std::find_if(units.begin(), units.end(), [&](const Unit& unit) { return unit->Id() == id; });
  return at == units.end() ? nullptr : *at;
}

ArmyInfo::Unit ArmyInfo::Find(ClassType type) const {
  auto at = std::find_if(units.begin(), units.end(), [&](const Unit& unit) { return unit->Class() == type; });
  return at == units.end() ? nullptr : *at;
}

// Those who are summoned or set on a tower join with the player's upgrades too.
class BattleState::UnitRecords final : public IUnitRecords {
 public:
  explicit UnitRecords(const BattleState& state) : state(state) {}
  std::shared_ptr<const UnitInfo> CreateUnit(const UnitBlueprintData& data, bool isPlayer) override {
    // With no look given, the record's rig id stays empty and the unit wears that of its
    // blueprint.
    return state.CreateUnit(data, {}, isPlayer);
  }

 private:
  const BattleState& state;
  engine::Subscription offered = DI::Offer<IUnitRecords>(this);
};

BattleState::BattleState(StorylineState& storyline, MetaState& meta)
    : storyline(storyline), meta(meta), unitRecords(std::make_unique<UnitRecords>(*this)) {}

BattleState::~BattleState() = default;

void BattleState::CreateStorylineBattle(int32_t locationIndex, const std::vector<std::string>& heroes) {
  // The info has to come first: the properties fill its cache, and the armies read its location
  // and the looks chosen for the castle.
  info = std::make_unique<StorylineBattleInfo>(storyline, meta, locationIndex);
  CreateBattleProperties(meta.GetStorylineProperties());
  CreateBattleArmy(heroes);
}

void BattleState::CreateCustomBattle(std::shared_ptr<LocationInfo> location, BattleType type,
                                     int32_t locationIndex) {
  info = std::make_unique<CustomBattleInfo>(storyline, meta, std::move(location), type, locationIndex);
}

void BattleState::CreateBattleProperties(const MetaProperties& metaProperties) {
  properties =
      std::make_shared<BattlePropertiesInfo>(metaProperties, AssetConfig<UnitPropertiesConfig>(), meta);
  // Properties can also be made while there is no battle record; then there is no cache to fill.
  if (info) info->InitPropsCache(*properties);
}

void BattleState::CreateBattleArmy(const std::vector<std::string>& heroes) {
  enemyArmy = CreateEnemyInfos();
  playerArmy = CreatePlayerInfos(heroes);
}

ArmyInfo BattleState::CreateEnemyInfos() const {
  const LocationData& location = info->Location().Data();
  ArmyInfo army;
  for (const WaveData& wave : location.waves) {
    for (const StepData& step : wave.steps) {
      for (const UnitsCount& slot : step.units) {
        // The first slot of a class settles its record for the whole battle. Slots of classes A,
        // B, A and C over several waves give three records, in the order A, B, C.
        if (army.Find(slot.type)) continue;
        // Any rate but 0 turns to the random sets, and the draw is repeated for each class. If no
        // set comes back, the location's own skins serve, and a class without a skin gets an empty
        // look.
        const auto* set = location.randomSkinsRate != 0 ? Utils::RandomItem(location.randomSkins) : nullptr;
        const UnitSkin* skin = FindBy(set ? set->skins : location.skins, &UnitSkin::type, slot.type);
        army.Add(CreateEnemy(slot.type, skin ? skin->viewId : ""));
      }
    }
  }
  return army;
}

ArmyInfo::Unit BattleState::CreateEnemy(ClassType type, const std::string& rigId) const {
  // The look is used twice: it helps to choose the blueprint, and then it is what the unit wears.
  return CreateUnit(EnemyWithLook(AssetConfig<BlueprintsConfig>().InGameUnits(), type, rigId), rigId, false);
}

ArmyInfo BattleState::CreatePlayerInfos(const std::vector<std::string>& heroes) const {
  const auto& blueprints = AssetConfig<BlueprintsConfig>();
  ArmyInfo army;
  for (const std::string& id : heroes) {
    // An empty slot and a hero named twice are passed over, so each id enters the army once.
    if (id.empty() || army.Find(id)) continue;
    if (const UnitBlueprintData* hero = blueprints.GetUnitBlueprintDataById(id)) {
      army.Add(CreateUnit(*hero, DefaultRigIdOf(*hero), true));
    } else {
      DebugUtils::Error("BattleState", "The hero \"" + id + "\" has no unit, and stays at home");
    }
  }

  // The castle and its defenders join after the heroes, so a search by class, which returns the
  // first match, meets a hero before them. An empty choice of look falls back to the default one.
  const BattleProgress& chosen = info->Progress();
  const UnitBlueprintData& castle = FirstOfClass(blueprints.defaultUnits, ClassType::Castle);
  army.Add(
      CreateUnit(castle, chosen.castleRigId.empty() ? DefaultRigIdOf(castle) : chosen.castleRigId, true));
  const auto* defenders = castle.GetComponent<CastleEquipSlotUnitRigComponent>();
  if (defenders && defenders->rigData)
    army.Add(CreateUnit(*defenders->rigData,
                        chosen.castleUnitRigId.empty() ? defenders->idRig : chosen.castleUnitRigId, true));
  return army;
}

ArmyInfo::Unit BattleState::CreateUnit(const UnitBlueprintData& blueprint, const std::string& rigId,
                                       bool isPlayer) const {
  auto unit = std::make_shared<UnitInfo>(&blueprint, isPlayer);
  unit->rigId = KnownLook(rigId);
  // The pointer to the properties is copied at this moment. A player's unit made before
  // CreateBattleProperties would stay without upgrades, even if properties came later.
  if (isPlayer) unit->upgrade = std::make_shared<UpgradeInfo>(properties);
  return unit;
}

std::string BattleState::KnownLook(const std::string& rigId) const {
  // An id that the view config does not know becomes an empty one, just as if none had been given.
  return !rigId.empty() && AssetConfig<UnitsViewConfig>().FindRig(rigId) ? rigId : "";
}

void BattleState::Reset() {
  // The rewards are shared out before the info goes, so they outlive it. A second Reset without a
  // battle in between clears them too.
  lastRewardInfo = info ? info->SharedRewardInfo() : nullptr;
  info = nullptr;
  properties = nullptr;
  playerArmy = {};
  enemyArmy = {};
}

// Those who are on the field keep the records that they came with.
void BattleState::DressEnemies(const std::vector<UnitSkin>& skins) {
  ArmyInfo dressed;
  for (const ArmyInfo::Unit& unit : enemyArmy.Units()) {
    const UnitSkin* skin = FindBy(skins, &UnitSkin::type, unit->Class());
    // Only a class whose skin differs from its present look gets a new record, perhaps with
    // another blueprint. The others keep the same shared record, and the order of the army does
    // not change.
    dressed.Add(skin && skin->viewId != unit->rigId ? CreateEnemy(unit->Class(), skin->viewId) : unit);
  }
  enemyArmy = std::move(dressed);
}

void BattleState::UpdateEnemyRig(const LocationInfo& location) { DressEnemies(location.Data().skins); }

void BattleState::UpdateEnemyRig(const RandomUnitSkins& set) {
  if (!info) return;
  DressEnemies(set.skins);
  // A copy of the list, so that adding the player's units for the preload leaves the enemy army as
  // it is.
  auto units = enemyArmy.Units();
  units.insert(units.end(), playerArmy.Units().begin(), playerArmy.Units().end());
  The<BattlePreloadManager>().UnitsView().Preload({units.begin(), units.end()}).Forget();
}

void BattleState::SetBattleSpeed(int32_t index) { battleSpeed = AssetConfig<BattleConfig>().SpeedAt(index); }

BattleSpeedInfo& BattleState::SpeedInfo() const { return meta.BattleSpeed(); }

}  // namespace Tovaru::Game
