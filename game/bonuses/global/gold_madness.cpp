/*
 * Answers questions about gold madness by matching the running battle passes with their types in
 * the main configuration; without the configuration or the passes each answer is no.
 */
#include "game/bonuses/global/gold_madness.h"

#include "framework/core/tqgc.h"
#include "game/meta/shop/battle_passes.h"

namespace Tovaru::Game {

bool IsGoldMadnessPass(int32_t battlePassId) {
  const auto* config = FindThe<MainConfig>();
  const auto* entry =
      config ? FindBy(config->battlePassTypes, &BattlePassTypes::battlePassId, battlePassId) : nullptr;
  return entry && entry->type == TypeOfBattlePass::GoldMadness;
}

bool IsGoldMadnessRunning() {
  const auto* passes = FindThe<IBattlePasses>();
  if (!passes) return false;
  for (const IBattlePassInstance* pass : passes->Instances()) {
    // The first started pass decides, even if its time is up; later ones are not looked at.
    if (IsGoldMadnessPass(pass->Id()) && pass->IsBattlePassStarted()) return pass->GetSecondsToEnd() > 0;
  }
  return false;
}

bool IsGoldMadnessOverFor(float seconds) {
  const auto* passes = FindThe<IBattlePasses>();
  return passes && std::ranges::any_of(passes->Instances(), [seconds](const IBattlePassInstance* pass) {
           // Time past the end is negative: a pass that ended 90 seconds ago gives 90, which
           // satisfies 60.
           return IsGoldMadnessPass(pass->Id()) && double(-pass->GetSecondsToEnd()) >= double(seconds);
         });
}

}  // namespace Tovaru::Game
