/*
 * Answers questions about a pass from its stage list and current level, and finds a pass by its
 * id.
 */
#include "framework/core/battle_passes.h"

namespace Tovaru::GameCore::Features::BattlePass {

std::optional<int32_t> IBattlePassInstance::GetLevelCompletionPoints(int32_t level) const {
  // Clamping needs at least one stage; with five of them, level 7 reads index 4.
  if (StageCount() == 0) return std::nullopt;
  return GetStagesList()[size_t(std::clamp(level, 1, StageCount()) - 1)].completionPoints;
}

float IBattlePassInstance::ShareOfLevel() const {
  const int32_t needed = CurrentCompletionPoints().value_or(0);
  return needed <= 0 || IsComplete() ? 1 : std::clamp(float(Points()) / float(needed), 0.0f, 1.0f);
}

std::optional<int64_t> IBattlePassInstance::GetSkipPrice() const {
  // Once the pass is complete, Level() - 1 would lie past the end of the list.
  if (Level() < 1 || IsComplete()) return std::nullopt;
  return GetStagesList()[size_t(Level() - 1)].skipPrice;
}

IBattlePassInstance* IBattlePasses::GetBattlePassInstance(int32_t id) const {
  const auto all = Instances();
  const auto at = std::find_if(all.begin(), all.end(), [&](auto* each) { return each->Id() == id; });
  return at == all.end() ? nullptr : *at;
}

}  // namespace Tovaru::GameCore::Features::BattlePass
