#pragma once
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Blueprints {

// The player's upgrades as tasks see them: in a battle those that the battle was started with, otherwise the
// player's own.
class Upgrades {
 public:
  bool IsBattle() const { return battle && battle->IsBattle(); }
  bool IsBattleOrDemo() const { return battle && (battle->IsBattle() || battle->IsDemo()); }
  std::shared_ptr<IPropertiesInfo> OfBattle() const { return state ? state->BattleProperties() : nullptr; }
  std::shared_ptr<IPropertiesInfo> OfPlayer() const { return state ? state->MetaProperties() : nullptr; }

  std::optional<bool> IsOpenInBattle(const UnitPropertyKey& key) const;  // none while it can't be known
  bool IsOpenForPlayer(const UnitPropertyKey& key) const;
  std::shared_ptr<IUpgradeProperty> FindProperty(const UnitPropertyKey& key) const;  // or none

 private:
  LazyInject<IGameState> state;
  LazyInject<IBattleManager> battle;
  LazyInject<IMetaUpgradeManager> meta;
};

// An action that works with the values of several upgraded properties. A property that is not open is worth
// 0.
class ActionPropertyTask : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("propertyKeys", self.propertyKeys);
    field("isEveryCheckProperty", self.isEveryCheckProperty);
  }
  void OnCreated(const OverridesContainer&) { InitProperty(); }

 protected:
  bool IsOpenProperty(const UnitPropertyKey& key) const;
  float GetPropertyValue(const UnitPropertyKey& key);

  std::vector<UnitPropertyKey> propertyKeys;
  bool isEveryCheckProperty = false;  // also sees what is opened later

 private:
  using OpenByKey = std::map<UnitPropertyKey, bool>;
  void InitProperty();
  OpenByKey& KnownInBattle() const;  // shared by all tasks of this battle

  Upgrades upgrades;
  OpenByKey known;  // outside of battles
};

// A condition that depends on one upgraded property.
class ConditionPropertyTask : public ConditionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("propertyKey", self.propertyKey);
    field("isEveryCheckProperty", self.isEveryCheckProperty);
  }
  void OnCreated(const OverridesContainer&) { InitProperty(); }

 protected:
  bool IsOpenProperty();
  float OriginalValue();  // of the current level; 0 unless the property is open

  UnitPropertyKey propertyKey;
  bool isEveryCheckProperty = false;

 private:
  std::shared_ptr<IUpgradeProperty> InitProperty();

  Upgrades upgrades;
  std::weak_ptr<IUpgradeProperty> property;
  std::optional<bool> isOpenCache;
};

}  // namespace Tovaru::Game::Blueprints
