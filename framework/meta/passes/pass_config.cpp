/*
 * Finds the first reason to refuse a pass, checking its type before its stages.
 */
#include "framework/meta/passes/pass_config.h"

namespace Tovaru::GameCore::Features::BattlePass {

std::string BattlePassDataConfig::Fault() const {
  if (type != BattlePassType::Default && type != BattlePassType::Season) return "its type is neither 1 nor 2";
  if (stages.empty()) return "it has no stages";
  for (size_t i = 0; i < stages.size(); ++i) {
    // Ids 1, 2, 4 fail at i = 2, where 3 is due.
    if (std::cmp_not_equal(stages[i].id, i + 1)) return "the ids of its stages do not count up from 1";
  }
  return {};
}

}  // namespace Tovaru::GameCore::Features::BattlePass
