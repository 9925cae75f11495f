#pragma once
#include "foundation/base/di.h"
#include "game/battle/flow/records/battle_info.h"
#include "game/battle/flow/records/battle_properties_info.h"
#include "game/meta/speed/battle_speed_info.h"

namespace Tovaru::Game {

namespace Blueprints {
class UnitBlueprintData;
}
namespace Components {
class UnitInfo;
}

// The kinds of units on one side, in the order in which they were entered. The enemy has one of each class.
class ArmyInfo {
 public:
  using Unit = std::shared_ptr<Components::UnitInfo>;

  void Add(Unit unit) { units.push_back(std::move(unit)); }
  const std::vector<Unit>& Units() const { return units; }
  Unit Find(std::string_view id) const;  // or none
  Unit Find(ClassType type) const;       // the first one, or none

 private:
  std::vector<Unit> units;
};

// What the field is used for, which the hub and all battles share.
enum class FieldPhase : int32_t {
  Empty,
  Opening,   // a location behind the hub is being set up
  Location,  // it stands there
  HubSpawn,  // and enemies come
  Starting,  // a battle, behind its loading screen
  Battle,
  Ended,    // its end screen is open
  Closing,  // until the way home is free
};

// The battle that is being fought, or the location behind the hub. Nothing of it is saved. Found in "core".
class BattleState {
 public:
  BattleState(StorylineState& storyline, MetaState& meta);
  ~BattleState();

  BattleInfo* Info() const { return info.get(); }  // none between Reset and the next Create…
  const std::shared_ptr<BattlePropertiesInfo>& PropertiesInfo() const { return properties; }
  const ArmyInfo& PlayerArmy() const { return playerArmy; }
  const ArmyInfo& EnemyArmy() const { return enemyArmy; }
  Earnings Unpaid() const { return info ? info->RewardInfo().Unpaid() : Earnings(); }
  const BattleResultInfo* LastRewardInfo() const { return lastRewardInfo.get(); }  // of what was reset last

  void CreateStorylineBattle(int32_t locationIndex, const std::vector<std::string>& heroes);
  // The record alone; its properties and then its armies follow.
  void CreateCustomBattle(std::shared_ptr<LocationInfo> location, BattleType type, int32_t locationIndex);
  void CreateBattleProperties(const MetaProperties& metaProperties);
  void CreateBattleArmy(const std::vector<std::string>& heroes);
  // With an empty look it wears that of its blueprint.
  ArmyInfo::Unit CreateUnit(const Blueprints::UnitBlueprintData& blueprint, const std::string& rigId,
                            bool isPlayer) const;
  void Reset();

  // From now on the enemies with these looks come.
  void UpdateEnemyRig(const LocationInfo& location);
  void UpdateEnemyRig(const RandomUnitSkins& set);

  const engine::Observable<FieldPhase>& Phase() const { return phase; }
  // For those who use the field. A location that takes the place of one that is still opening is told, too.
  void SetPhase(FieldPhase next) { phase.SetAndNotify(next); }
  bool IsLocationOpen() const {
    return phase.Get() == FieldPhase::Location || phase.Get() == FieldPhase::HubSpawn;
  }

  const engine::Observable<float>& BattleSpeed() const { return battleSpeed; }
  void SetBattleSpeed(int32_t index);  // one that is not in the list is the default one
  BattleSpeedInfo& SpeedInfo() const;

 private:
  class UnitRecords;
  ArmyInfo CreateEnemyInfos() const;
  ArmyInfo::Unit CreateEnemy(ClassType type, const std::string& rigId) const;
  ArmyInfo CreatePlayerInfos(const std::vector<std::string>& heroes) const;
  std::string KnownLook(const std::string& rigId) const;
  void DressEnemies(const std::vector<UnitSkin>& skins);

  StorylineState& storyline;
  MetaState& meta;
  std::unique_ptr<BattleInfo> info;
  std::shared_ptr<BattlePropertiesInfo> properties;
  ArmyInfo playerArmy, enemyArmy;
  std::shared_ptr<const BattleResultInfo> lastRewardInfo;
  engine::Property<float> battleSpeed{0};
  engine::Property<FieldPhase> phase{FieldPhase::Empty};
  std::unique_ptr<UnitRecords> unitRecords;
};

}  // namespace Tovaru::Game
