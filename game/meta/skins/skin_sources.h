#pragma once
#include "engine/data/json.h"
#include "foundation/adapters/adapter_records.h"
#include "framework/core/battle_passes.h"

// The live events in which skins are won, as far as their conditions ask. Each is found in "core", and an
// event that is not there counts as not running.
namespace Tovaru::Game {

class IBattlePassSkinSource {
 public:
  // The additional info of a stage's rewards, base and alternate, on either track.
  struct Stage {
    std::vector<engine::Json> free, paid;
  };
  virtual ~IBattlePassSkinSource() = default;
  virtual const GameCore::Features::BattlePass::IBattlePassInstance* GetBattlePassInstance(
      int32_t id) const = 0;
  virtual std::vector<Stage> GetStagesList(int32_t id) const = 0;
  virtual bool CheckRewardTaken(int32_t id, const GameCore::BattlePassLevelInfo& level) const = 0;
  virtual void OpenBattlePass(int32_t id, int32_t scrollToStage) = 0;
};

class IDailyLoginSkinSource {
 public:
  virtual ~IDailyLoginSkinSource() = default;
  virtual std::optional<int32_t> RunningDailyLoginId() const = 0;
  virtual void OpenDailyLoginPanel() = 0;
};

class IVersusSkinSource {
 public:
  virtual ~IVersusSkinSource() = default;
  virtual bool IsClansOpen() const = 0;
  virtual bool IsUserInClan() const = 0;
  virtual void OpenEvents() = 0;
};

// Rewards on their way into the counters. They arrive at once before another screen covers them.
class IFlyingRewards {
 public:
  virtual ~IFlyingRewards() = default;
  virtual void ForceComplete() = 0;
};

}  // namespace Tovaru::Game
