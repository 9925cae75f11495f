#include <set>

#include "foundation/base/random_items.h"
#include "game/battle/combat/skills/triggers.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_blueprint.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"
#include "game/meta/tutorial/tutorial_manager.h"

namespace Tovaru::Game::Components {
namespace {

using Options = std::vector<IntervalPropertyData>;

// What the dog has to give: the list of what is free, then that of what an ad brings.
struct DogOptions {
  static void Fields(auto& self, auto& field) {
    field("intervalDataList", self.intervalDataList, {.key = ""});
    field("isFromJson", self.isFromJson);
  }

  std::vector<Options> Lists() const {
    const DogMopsData* dog = isFromJson ? FindDogMops() : nullptr;
    if (!dog || !dog->upgradesFree) return {intervalDataList};
    if (!dog->upgradesAds) return {*dog->upgradesFree};
    return {*dog->upgradesFree, *dog->upgradesAds};
  }

  Options intervalDataList;
  bool isFromJson = true;
};

// What the dog can raise until the end of the battle.
class MopsUpgradesComponent final : public TypedEcsComponent<MopsUpgradesData> {
 public:
  static void Fields(auto& self, auto& field) { DogOptions::Fields(self.options, field); }
  MopsUpgradesData GetComponent(Entity, const OverridesContainer& overrides) const override {
    DogOptions own = options;
    overrides.ApplyTo(own, id);
    return {own.Lists()};
  }

 private:
  DogOptions options;
};

// The dog's gift: some free levels of one property. It gives only when every list has something left.
class UpgradeBattlePropertyAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { DogOptions::Fields(self.options, field); }

  bool Execute(Entity, Entity, World&) override {
    if (!manager) return false;
    if (!state->Info()) return true;
    state->Info()->DogUpgrades().Clear();
    std::vector<Options> lists = options.Lists();
    std::set<UnitPropertyKey> offered;
    for (Options& list : lists) {
      std::erase_if(list,
                    [&](const IntervalPropertyData& each) { return LevelsLeft(each.propertyKey) <= 0; });
      if (list.empty()) return true;
      for (const IntervalPropertyData& each : list) offered.insert(each.propertyKey);
    }
    // Where the ad has nothing else to offer, a level stays for it.
    const bool isShared = lists.size() > 1 && offered.size() == 1;
    const IntervalPropertyData& option = *Utils::RandomItem(lists.front());
    const int32_t levels = DrawLevels(option, LevelsLeft(option.propertyKey) - (isShared ? 1 : 0));
    if (levels > 0 || !isShared) Give(option.propertyKey, levels);
    return true;
  }

 private:
  int32_t LevelsLeft(const UnitPropertyKey& key) const {
    const auto property = state->PropertiesInfo()->GetProperty(key);
    return property ? property->MaxLevel() - property->Level() : 0;
  }

  static int32_t DrawLevels(const IntervalPropertyData& option, int32_t most) {
    auto bounded = [&](float levels) { return int32_t(std::clamp(std::trunc(levels), 0.0f, float(most))); };
    const int32_t least = bounded(option.startValue);
    return The<engine::Random>().Range(least, std::max(least, bounded(option.endValue + 1)));
  }

  void Give(const UnitPropertyKey& key, int32_t levels) const {
    manager->GiveUpgrades(key, levels);
    state->Info()->DogUpgrades().AddFreeUpgrade({key, state->PropertiesInfo()->GetProperty(key), levels});
  }

  DogOptions options;
  LazyInject<BattleUpgradeManager> manager;
  LazyInject<BattleState> state;
};

// Lets one skill of each selected unit reach further, by this skill's Percent.
class CreateUpgradeRangeAreaTargetAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("skillTargetId", self.skillTargetId, {.required = true});
    field("percent", self.ownPercent);
  }
  bool Execute(Entity, Entity skill, World&) override {
    const auto* selected = skill.TryGet<SelectedTargets>();
    const auto* percent = skill.TryGet<Percent>();
    if (!selected || !percent) return true;
    for (Entity target : selected->entities) {
      if (target.IsAlive())
        target.Get<AddRangePercent>().Add(skill.Get<Skill>().Id(), skillTargetId, percent->value);
    }
    return true;
  }

 private:
  std::string skillTargetId;
  int32_t ownPercent = 0;  // a file may carry it, but the skill's Percent counts
};

// Only while waves come: not behind the hub or the loading screen.
class ActivationTutorialTriggerAction final : public ActionTask {
 public:
  static void Fields(auto& self, auto& field) { field("triggerKey", self.triggerKey, {.required = true}); }
  bool Execute(Entity, Entity, World& world) override {
    if (tutorial && !world.Shared<EnemyCycles>().all.IsEmpty()) tutorial->StartTrigger(triggerKey);
    return true;
  }

 private:
  struct EnemyCycles {
    Filter<SpawnEnemyCycleTag> all;
  };
  TutorialTriggerKey triggerKey = TutorialTriggerKey::None;
  LazyInject<TutorialManager> tutorial;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareUpgradeActions() {
  using namespace Components;
  AddEcsComponent<MopsUpgradesComponent>("MopsUpgrades");
  AddTask<UpgradeBattlePropertyAction>("UpgradeBattleProperty");
  AddTask<CreateUpgradeRangeAreaTargetAction>("CreateUpgradeRangeAreaTarget");
  AddTask<ActivationTutorialTriggerAction>("ActivationTutorialTrigger");
}

}  // namespace Tovaru::Game
