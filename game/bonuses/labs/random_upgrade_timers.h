#pragma once
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/bonuses/levels/saved_tasks.h"

namespace Tovaru::Game {

class MetaState;

// When the next free upgrades come; one for all levels that hand them out. A slot is in use from the start of
// its timer until the player takes what it brought. Found in "core".
class RandomUpgradeTimers {
 public:
  explicit RandomUpgradeTimers(MetaState& meta);

  void Run(int32_t slots, int64_t interval);  // timers that run already keep their end
  bool TakeDueTimer();
  void EndGrant();  // the rewards of that timer have run

  engine::Json Save() const;
  void Load(const engine::Json& node);

 private:
  void FreeSlots(int32_t count);
  bool HasUntakenUpgrades() const;

  MetaState& meta;
  int32_t slots = 0;
  int64_t interval = 0;
  std::vector<int64_t> timers;  // their ends in game time, the oldest first
  int32_t slotsInUse = 0;
  bool isGrantOwed = false;  // a timer has run out, and nothing came of it so far
  engine::Bag bag;
};

namespace Blueprints {

// Lets the rewards of its level run whenever one of those timers has run out.
class TimerLabRandomUpgradesTrigger final : public TriggerTask, public ISaveComponent {
 public:
  int64_t TimeInterval() const { return timeInterval; }
  int32_t CountRewards() const { return countFree; }

  void Create(Entity, Entity, World&) override { timers->Run(countFree, timeInterval); }
  TriggerTaskResult Check(Entity, Entity, World&) override {
    return timers->TakeDueTimer() ? TriggerTaskResult::Success : TriggerTaskResult::Skip;
  }
  void Reset(Entity, Entity, World&) override { timers->EndGrant(); }
  engine::Json CreateSaveData() const override { return timers->Save(); }
  void LoadSaveData(const engine::Json& node) override { timers->Load(node); }

  static void Fields(auto& self, auto& field) {
    field("timeInterval", self.timeInterval, {.required = true, .min = 0, .max = 1e12});
    field("idImmutable", self.idImmutable);
    field("countFree", self.countFree, {.min = 0, .max = 1000});
  }

 private:
  int64_t timeInterval = 0;  // seconds
  std::string idImmutable;
  int32_t countFree = 1;  // slots
  LazyInject<RandomUpgradeTimers> timers;
};

}  // namespace Blueprints
}  // namespace Tovaru::Game
