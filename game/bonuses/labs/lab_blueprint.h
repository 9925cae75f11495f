#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/configs_provider.h"
#include "game/bonuses/levels/definitions.h"
#include "game/bonuses/levels/levels.h"

namespace Tovaru::Game::Components {
class LabInfo;
}

// What a laboratory is made of; content/assets/labs/README.md shows how.
namespace Tovaru::Game::Blueprints {

// What a laboratory or one of its levels waits for.
class ConditionLabTask : public Task {
 public:
  using Kind = ConditionLabTask;
  virtual bool Check(Entity lab) = 0;
};

// What a level of a laboratory gives.
class LabUpgradeLevelTask : public Task {
 public:
  using Kind = LabUpgradeLevelTask;
  // Runs while its level is the one reached, again and again: in every second frame, unless a trigger of the
  // level holds it back, and after each start. So whoever gives something once is a SavedLatch too, and notes
  // it there. False: it is not done, and those after it wait until it is.
  virtual bool TryRun(Entity lab) = 0;
  virtual void Cancel(Entity /*lab*/) {}
  // What it gives is on the entity and not in the save, so it is given anew for every level reached.
  virtual bool IsLasting() const { return false; }
  virtual bool IsSpent() const { return false; }  // nothing can come of it any more
};

// Puts what screens read on the entity of a laboratory.
class LabBlueprintComponent : public Component {
 public:
  virtual void Create(Entity lab, std::shared_ptr<const LabInfo> info) const = 0;
};

using ConditionLabBlueprintData = TasksBlueprintData<ConditionLabTask>;
using LabUpgradesLevelBlueprintData = LevelBlueprintData<ConditionLabTask, LabUpgradeLevelTask>;

class LabPropertyView final : public TypedBlueprintData<LabBlueprintComponent> {
 public:
  static void Fields(auto& self, auto& field) {
    TypedBlueprintData::Fields(self, field);
    field("conditions", self.conditions);
    field("levelsUpgrades", self.levelsUpgrades);
  }

  const ConditionLabBlueprintData* conditions = nullptr;  // all must hold, once, to open it
  std::vector<const LabUpgradesLevelBlueprintData*> levelsUpgrades;
};

}  // namespace Tovaru::Game::Blueprints

namespace Tovaru::Game {

// The laboratories, and how many researches may run at once.
struct LabPropertiesConfig : Providers::Configs::BaseConfig {
  int32_t limitLearn = 1;          // researches that may run at once
  int32_t limitLearnSubBonus = 1;  // has no effect
  int32_t id = 1;                  // of the main laboratory, in the save
  AddressableSprites::AddressableSprite icon;
  const Blueprints::ConditionLabBlueprintData* mainConditions = nullptr;  // no laboratory opens before
  Definitions<Blueprints::LabPropertyView> labProperties;

  static void Fields(auto& self, auto& field) {
    field("limitLearn", self.limitLearn, {.min = 1});
    field("limitLearnSubBonus", self.limitLearnSubBonus);
    field("id", self.id);
    field("icon", self.icon);
    field("mainConditions", self.mainConditions);
    field("labProperties", self.labProperties);
  }
};

}  // namespace Tovaru::Game
