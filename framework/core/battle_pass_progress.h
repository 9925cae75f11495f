#pragma once

namespace Tovaru::GameCore::Features::BattlePass {

// How far the player has come in a battle pass. Its IBattlePassInstance is also one of these.
class IBattlePassProgress {
 public:
  virtual ~IBattlePassProgress() = default;
  virtual int32_t Level() const = 0;  // the one being earned, from 1
  virtual int32_t StageCount() const = 0;
  virtual int32_t Points() const = 0;
  virtual std::optional<int32_t> CurrentCompletionPoints() const = 0;  // that this level takes
  virtual bool CheckCanTakeReward(int32_t level, bool isPaid) const = 0;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
