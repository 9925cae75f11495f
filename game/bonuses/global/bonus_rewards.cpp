/*
 * Puts the rewards of a bonus into force: percents go into tables on its entity, and a battle pass
 * is triggered. Rewards may be run again, so the currency task remembers the entity it was applied
 * to, and gold madness keeps a flag in GoldBonusState.
 */
#include "game/bonuses/global/bonus_rewards.h"

#include "framework/core/tqgc.h"
#include "game/bonuses/global/gold_madness.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/shop/battle_passes.h"

namespace Tovaru::Game::Blueprints {

bool CurrencyGBonusTask::TryRun(Entity bonus) {
  if (std::exchange(appliedTo, bonus) != bonus) Add(bonus, percentApply);
  return true;
}

void CurrencyGBonusTask::Cancel(Entity bonus) {
  // Only what was added is subtracted, so a second Cancel changes nothing.
  if (appliedTo != bonus) return;
  appliedTo = {};
  Add(bonus, -percentApply);
}

void CurrencyGBonusTask::Add(Entity bonus, int32_t percent) const {
  auto& percents = bonus.Get<GBonusUpgradeValues>().*table;
  // Rewards for one currency share a sum: 25 and 50 make 75, and cancelling the 50 leaves 25. At 0
  // the entry goes.
  if ((percents[currencyType] += percent) == 0) percents.erase(currencyType);
}

void BattlePassGBonusTask::OnCreated(const OverridesContainer&) {
  passes = FindThe<IBattlePasses>();
  isGoldMadness = passes && IsGoldMadnessPass(battlePassId);
}

bool BattlePassGBonusTask::TryRun(Entity) {
  if (isGoldMadness && !goldBonus) return false;
  if (isGoldMadness && goldBonus->isStartGoldMadness) return true;
  IBattlePassInstance* pass = passes ? passes->GetBattlePassInstance(battlePassId) : nullptr;
  if (!pass) return true;
  if (isGoldMadness) {
    goldBonus->isStartGoldMadness = true;
    // Who was away may not have been at home since the one before, which had been explained.
    if (!pass->IsBattlePassStarted()) goldBonus->isNeedOpenInfo = true;
  }
  // Held until the return, and so while the pass is triggered.
  const engine::Subscription late = The<LateRewards>().Give();  // of the one before
  pass->TriggerBattlePass();
  return true;
}

bool UnitPropertyUpgradeBonusTask::TryRun(Entity bonus) {
  auto& percents = bonus.Get<GBonusUpgradeValues>().unitPropertyValues;
  return RaiseIn(percents, "UnitPropertyUpgradeBonusTask") != Result::NotReady;
}

}  // namespace Tovaru::Game::Blueprints
