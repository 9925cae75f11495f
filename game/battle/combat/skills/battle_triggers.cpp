#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/skills/declare.h"
#include "game/battle/combat/skills/triggers.h"
#include "game/battle/combat/stats/upgrade_tasks.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/battle_records.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"

// Triggers that look at the battle and at the player's progress.
namespace Tovaru::Game::Components {

const DogMopsData* FindDogMops() {
  const auto* config = FindThe<BattleRewardConfig>();
  return config && config->dogMops ? &*config->dogMops : nullptr;
}

namespace {

// It is a battle of the chosen kinds: a usual one, or one for the clan.
class BattleModeTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("defaultBattleMode", self.defaultBattleMode);
    field("clanVersusBattleMode", self.clanVersusBattleMode);
  }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    if (clanVersus && clanVersus->StartBattle()) return SuccessIf(clanVersusBattleMode);
    return SuccessIf(defaultBattleMode && battle && battle->IsBattle());
  }

 private:
  bool defaultBattleMode = false;
  bool clanVersusBattleMode = false;
  LazyInject<IBattleManager> battle;
  LazyInject<IClansVersusManager> clanVersus;
};

// A battle runs, or none does.
class BattleStatusTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("inBattle", self.inBattle); }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    return SuccessIf(battle && battle->IsBattle() == inBattle);
  }

 private:
  bool inBattle = false;
  LazyInject<IBattleManager> battle;
};

// Passes once per battle. Its mark goes with the battle.
class InstantEveryBattleTriggerTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity, Entity, World& world) override {
    if (mark.IsAlive() || world.Shared<BattleEntities>().all.IsEmpty()) return TriggerTaskResult::Skip;
    mark = CreateEntity(world, EntityType::Battle).Add<NotTargetTag>();
    return TriggerTaskResult::Success;
  }

 private:
  struct BattleEntities {
    Filter<BattleEntity> all;
  };
  Entity mark;
};

// The player's castle stands, and his units are being placed.
class CompletePrepareBattleTriggerTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity, Entity, World& world) override {
    const auto& prepared = world.Shared<Prepared>();
    return SuccessIf(!prepared.playerSpawns.IsEmpty() && !prepared.mainCastles.IsEmpty());
  }

 private:
  struct Prepared {
    Filter<SpawnPlayerCycleTag> playerSpawns;
    Filter<MainCastleTag> mainCastles;
  };
};

// The castle has less than this share of its health left.
class CheckHealthCastleTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("percent", self.percent, {.min = 0, .max = 1}); }
  TriggerTaskResult Check(Entity, Entity, World& world) override {
    if (!castle.IsAlive()) castle = world.Shared<MainCastles>().all.Last();
    const auto* health = castle.TryGet<Health>();
    return SuccessIf(health && health->Percent() < percent);
  }

 private:
  struct MainCastles {
    Filter<MainCastleTag> all;
  };
  float percent = 0;
  Entity castle;
};

// Passes at the first check of every wave.
class StartWaveTriggerTask final : public TriggerTask {
 public:
  void Create(Entity, Entity, World&) override { currentWave = -1; }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    const BattleProgress* info = state ? state->GetBattleInfo() : nullptr;
    if (!info || info->currentWave <= currentWave) return TriggerTaskResult::Skip;
    currentWave = info->currentWave;
    return TriggerTaskResult::Success;
  }

 private:
  int32_t currentWave = -1;
  LazyInject<IGameState> state;
};

// Numbers of locations or waves: those of the dog's configuration, an interval, or a single one.
class ListTriggerTask : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("startInterval", self.startInterval);
    field("endInterval", self.endInterval);
    field("isInterval", self.isInterval);
    field("isFromJson", self.isFromJson);
    field("value", self.value);
  }

 protected:
  using Numbers = std::optional<std::vector<int32_t>>;
  void Choose(Numbers DogMopsData::*list) {
    const DogMopsData* dogMops = FindDogMops();
    const bool hasOwnInterval = startInterval >= 1 && endInterval >= 1;
    isConfigured = isFromJson && !(hasOwnInterval && dogMops && dogMops->*list);
    if (isConfigured && dogMops) configured = dogMops->*list;
  }
  bool HasList() const { return !isConfigured || configured; }
  bool Contains(int32_t number) const {
    if (isConfigured)
      return configured && std::find(configured->begin(), configured->end(), number) != configured->end();
    return isInterval ? startInterval <= number && number <= endInterval : number == value;
  }

 private:
  int32_t startInterval = -2;
  int32_t endInterval = -2;
  bool isInterval = false;
  bool isFromJson = true;
  int32_t value = 0;
  bool isConfigured = false;
  Numbers configured;
};

// The battle is in one of the locations that the dog's settings list.
class LocationTriggerTask final : public ListTriggerTask {
 public:
  void OnCreated(const OverridesContainer&) { Choose(&DogMopsData::locations); }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    if (!HasList()) return TriggerTaskResult::Skip;
    if (!isCompleted) isCompleted = Contains(CurrentLocation());
    return SuccessIf(*isCompleted);
  }

 private:
  int32_t CurrentLocation() const {
    if (!state) return 0;
    const BattleProgress* info = state->GetBattleInfo();
    return info ? info->currentLocation : state->LastPassedLocation() + 1;
  }
  std::optional<bool> isCompleted;  // the first answer holds
  LazyInject<IGameState> state;
};

// The battle is in one of the waves that the dog's settings list.
class WaveTriggerTask final : public ListTriggerTask {
 public:
  void OnCreated(const OverridesContainer&) { Choose(&DogMopsData::waves); }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    const BattleProgress* info = state ? state->GetBattleInfo() : nullptr;
    return SuccessIf(Contains(info ? info->currentWave : 0));
  }

 private:
  LazyInject<IGameState> state;
};

// An episode of the tutorial is over, or still to come.
class CheckEpisodeTutorialTrigger final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("idEpisode", self.idEpisode);
    field("isComplete", self.isComplete);
  }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    if (idEpisode.empty() || !state) return TriggerTaskResult::Skip;
    for (const TutorialEpisodeInfo& episode : state->TutorialEpisodes()) {
      if (episode.id != idEpisode) continue;
      return episode.isComplete == isComplete ? TriggerTaskResult::Success : TriggerTaskResult::Reset;
    }
    return TriggerTaskResult::Skip;
  }

 private:
  std::string idEpisode;
  bool isComplete = false;
  LazyInject<IGameState> state;
};

// Passes once the player can upgrade this property, and from then on always. A battle asks for more: its unit
// must have the upgrade.
class UnitPropertyTriggerTask final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("propertyKey", self.propertyKey); }
  TriggerTaskResult Check(Entity invoker, Entity, World&) override {
    if (!resultCache) {
      resultCache = upgrades.IsBattleOrDemo()
                        ? HasUpgrade(invoker) && upgrades.IsOpenInBattle(propertyKey).value_or(false)
                        : upgrades.IsOpenForPlayer(propertyKey);
    }
    return SuccessIf(resultCache);
  }

 private:
  bool HasUpgrade(Entity unit) const {
    const auto* data = unit.TryGet<UnitData>();
    return data && data->unitInfo && data->unitInfo->upgrade && data->unitInfo->upgrade->Has(propertyKey);
  }
  UnitPropertyKey propertyKey;
  bool resultCache = false;
  Upgrades upgrades;
};

// There are just so many dogs on the field.
class CheckMopsCountTrigger final : public TriggerTask {
 public:
  static void Fields(auto& self, auto& field) { field("checkCount", self.checkCount); }
  TriggerTaskResult Check(Entity, Entity, World& world) override {
    return SuccessIf(int32_t(world.Shared<Dogs>().all.Count()) == checkCount);
  }

 private:
  struct Dogs {
    Filter<DogMopsTag> all;
  };
  int32_t checkCount = 0;
};

// Passes when the rewarding dog still has something to give: health for a weak castle, or levels.
class CheckMopsUpgradesTask final : public TriggerTask {
 public:
  TriggerTaskResult Check(Entity invoker, Entity skill, World&) override {
    const auto properties = upgrades.OfBattle();
    if (!properties) return TriggerTaskResult::Skip;
    const Entity subject = invoker.Has<MopsUpgradesData>() ? invoker : skill;
    const bool restores = WantsHealth(subject);
    return SuccessIf(HasLevels(subject, *properties) || restores);
  }

 private:
  static bool WantsHealth(Entity subject) {
    const auto* health = subject.TryGet<Health>();
    const DogMopsData* dogMops = FindDogMops();
    return health && dogMops && health->Percent() < dogMops->castleHealthThreshold &&
           Chance{dogMops->castleHealthAddChance}.Check();
  }

  // Each list offers its own upgrade, so each needs a property that can still rise. A single offer leaves the
  // last level to the player.
  static bool HasLevels(Entity subject, const IPropertiesInfo& properties) {
    const auto* data = subject.TryGet<MopsUpgradesData>();
    if (!data || data->intervalPropertyDatas.empty()) return false;
    const auto& lists = data->intervalPropertyDatas;
    auto mostLevels = [&](const auto& list) {
      int32_t most = 0;
      for (const auto& each : list) most = std::max(most, LevelsLeft(each.propertyKey, properties));
      return most;
    };
    const bool isSingle = lists.size() == 1 && lists[0].size() == 1;
    return std::all_of(lists.begin(), lists.end(),
                       [&](const auto& list) { return mostLevels(list) > (isSingle ? 1 : 0); });
  }
  static int32_t LevelsLeft(const UnitPropertyKey& key, const IPropertiesInfo& properties) {
    const auto property = key.IsEmpty() ? nullptr : properties.GetProperty(key);
    return property ? property->MaxLevel() - property->Level() : 0;
  }
  Upgrades upgrades;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareBattleTriggers() {
  using namespace Components;
  AddTask<BattleModeTriggerTask>("BattleMode");
  AddTask<BattleStatusTriggerTask>("BattleStatus");
  AddTask<InstantEveryBattleTriggerTask>("InstantEveryBattle");
  AddTask<CompletePrepareBattleTriggerTask>("CompletePrepareBattle");
  AddTask<CheckHealthCastleTriggerTask>("CheckHealthCastle");
  AddTask<StartWaveTriggerTask>("StartWave");
  AddTask<LocationTriggerTask>("Location");
  AddTask<WaveTriggerTask>("Wave");
  AddTask<CheckEpisodeTutorialTrigger>("CheckEpisodeTutorial");
  AddTask<UnitPropertyTriggerTask>("UnitProperty");
  AddTask<CheckMopsCountTrigger>("CheckMopsCount");
  AddTask<CheckMopsUpgradesTask>("CheckMopsUpgrades");
}

}  // namespace Tovaru::Game
