#pragma once
#include "engine/core/event.h"

namespace Tovaru::GameCore::Features::BattlePass {

// One battle pass: a row of rewards that the player earns while it lasts.
class IBattlePassInstance {
 public:
  virtual ~IBattlePassInstance() = default;
  virtual int32_t Id() const = 0;
  virtual bool IsBattlePassStarted() const = 0;
  virtual int64_t GetSecondsToEnd() const = 0;  // 0 or less when it is over
  virtual void TriggerBattlePass() = 0;         // starts it
  virtual const engine::Event<>& OnDataChanged() const = 0;
};

// The feature that has them. When they start, the game decides.
class IBattlePasses {
 public:
  virtual ~IBattlePasses() = default;
  virtual std::vector<IBattlePassInstance*> Instances() const = 0;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
