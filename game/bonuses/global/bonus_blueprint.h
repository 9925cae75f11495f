#pragma once
#include "foundation/base/configs_provider.h"
#include "game/bonuses/levels/definitions.h"
#include "game/bonuses/levels/levels.h"

namespace Tovaru::Game::Components {
class GBonusInfo;
}

// What a global bonus is made of; content/assets/bonuses/README.md shows how.
namespace Tovaru::Game::Blueprints {

// What opens a bonus or one of its levels.
class ConditionBonusTask : public Task {
 public:
  using Kind = ConditionBonusTask;
  virtual bool Check(Entity bonus) = 0;
  virtual void Cancel(Entity /*bonus*/) {}  // the bonus starts over
  bool IsHidden() const { return isHidden; }

  static void Fields(auto& self, auto& field) { field("isHidden", self.isHidden, {.key = ""}); }

 private:
  bool isHidden = false;  // among the activation conditions: the bonus is not shown before it opens
};

// What a level of a bonus gives while it runs.
class BonusUpgradeLevelTask : public Task {
 public:
  using Kind = BonusUpgradeLevelTask;
  virtual bool TryRun(Entity bonus) = 0;    // again and again, as the rewards of laboratories
  virtual void Cancel(Entity /*bonus*/) {}  // in every frame in which its level does not apply
};

// Puts what screens read on the entity of a bonus.
class BonusBlueprintComponent : public Component {
 public:
  virtual void Create(Entity bonus, std::shared_ptr<const GBonusInfo> info) const = 0;
};

using ConditionBonusBlueprintData = TasksBlueprintData<ConditionBonusTask>;
using BonusUpgradesLevelBlueprintData = LevelBlueprintData<ConditionBonusTask, BonusUpgradeLevelTask>;

class BonusPropertyView final : public TypedBlueprintData<BonusBlueprintComponent> {
 public:
  static void Fields(auto& self, auto& field) {
    TypedBlueprintData::Fields(self, field);
    field("conditions", self.conditions);
    field("cancelConditions", self.cancelConditions);
    field("levelsUpgrades", self.levelsUpgrades);
  }

  const ConditionBonusBlueprintData* conditions = nullptr;        // all must hold to open it
  const ConditionBonusBlueprintData* cancelConditions = nullptr;  // it stays open while one of them holds
  std::vector<const BonusUpgradesLevelBlueprintData*> levelsUpgrades;
};

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game {

// The bonuses that can run for all of the game.
struct BonusPropertiesConfig : Providers::Configs::BaseConfig {
  Definitions<Blueprints::BonusPropertyView> bonusProperties;

  static void Fields(auto& self, auto& field) { field("bonusProperties", self.bonusProperties); }
};

}  // namespace Tovaru::Game
