/*
 * Remembers the passes that have started, and starts those whose trigger holds. A change in any
 * pass makes BattlePassInfo add the running ones to the history, and BattlePassManager reads that
 * history to decide what may start next. Triggers are tried at construction and then on each hub
 * second spent on the uncovered home page. Rewards that a pass pays late are collected through
 * LateRewards.
 */
#include "game/meta/shop/battle_passes.h"

#include "foundation/base/logger.h"
#include "game/api/navigation.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

void BattlePassInfo::AfterRead() {
  // A second read would otherwise leave two subscriptions on each pass.
  bag.Clear();
  if (!passes) return;
  for (IBattlePassInstance* each : passes->Instances()) {
    bag += each->OnDataChanged().Subscribe([this] { NoteStarted(); });
  }
  // Catches passes that were already running before the subscriptions above were made.
  NoteStarted();
}

void BattlePassInfo::NoteStarted() {
  for (const IBattlePassInstance* each : passes->Instances()) {
    if (each->IsBattlePassStarted() && !Contains(each->Id())) history->push_back(each->Id());
  }
}

BattlePassManager::BattlePassManager(const MainConfig& config, const StorylineState& storyline,
                                     const BattlePassInfo& history, const IBattlePasses* passes,
                                     const ITimeManager& time)
    : config(config), storyline(storyline), history(history), passes(passes) {
  const auto tellLater = [](const GameCore::BattlePassRewardInfo& given) {
    engine::The<LateRewards>().Add(ParseReward(given.AdditionalInfo));
  };
  if (passes) {
    for (const IBattlePassInstance* each : passes->Instances())
      bag += each->OnPaidLate().Subscribe(tellLater);
  }
  // Comes after the subscriptions, so a late payment set off by this first activation is already
  // heard.
  Init();
  // What the last one has left is paid then, and the home page tells of it.
  bag += time.OnHubSecond().Subscribe([this] {
    if (IsPlayerAtHome()) TryActivateBattlePass();
  });
}

bool BattlePassManager::IsPlayerAtHome() const {
  return navigation && navigation->CurrentRout() == Managers::Router::RoutKeys::Hub::hubBattlePage &&
         navigation->IsUncovered();
}

void BattlePassManager::PayEnded() const {
  if (!passes) return;
  // Has to live until the function returns, so that it spans all the payments of the loop.
  const engine::Subscription late = engine::The<LateRewards>().Give();
  for (IBattlePassInstance* pass : passes->Instances()) {
    if (pass->IsOver()) pass->PayLateRewards();
  }
}

IBattlePassInstance* BattlePassManager::Find(int32_t id) const {
  return passes ? passes->GetBattlePassInstance(id) : nullptr;
}

void BattlePassManager::TryActivateBattlePass() {
  const engine::Subscription late = engine::The<LateRewards>().Give();  // of the one before
  for (const BPTriggerPtr& trigger : config.battlePassTriggers) {
    // Checked within the loop, so a trigger further down sees what an earlier one has just
    // started.
    if (!CheckCondition(trigger.get())) continue;
    IBattlePassInstance* pass = Find(trigger->battlePassId);
    if (!pass) continue;
    pass->TriggerBattlePass();
    DebugUtils::Log("BattlePassManager", "activate battle pass : " + std::to_string(pass->Id()));
  }
}

bool BattlePassManager::CheckCondition(const BPTrigger* trigger) const {
  if (!trigger) return false;
  if (auto* location = dynamic_cast<const LocationBPTrigger*>(trigger))
    return !history.Contains(trigger->battlePassId) && IsPassed(location->triggerLocationIndex);
  if (auto* other = dynamic_cast<const CompleteOtherBPTrigger*>(trigger))
    return CanFollow(*other, other->otherBpId);
  auto* both = dynamic_cast<const CompleteOtherBPLocTrigger*>(trigger);
  return both && IsPassed(both->triggerLocationIndex) && CanFollow(*both, both->otherBpId);
}

std::optional<int32_t> BattlePassManager::LocationOfFirstPass() const {
  std::optional<int32_t> first;
  for (const BPTriggerPtr& trigger : config.battlePassTriggers) {
    const auto* location = dynamic_cast<const LocationBPTrigger*>(trigger.get());
    if (!location || IsPassed(location->triggerLocationIndex)) continue;
    // The lowest index wins whatever the order in the settings: with 5 and 3 still ahead the
    // result is 3.
    first = std::min(first.value_or(location->triggerLocationIndex), location->triggerLocationIndex);
  }
  return first;
}

// Whether a pass may take the place of another one. One that has a trigger of its own must have been there
// first. Where passes follow each other in a ring, each begins anew when its turn comes again.
bool BattlePassManager::CanFollow(const BPTrigger& own, int32_t otherId) const {
  const IBattlePassInstance* pass = Find(own.battlePassId);
  if (!pass || pass->IsBattlePassStarted()) return false;
  const bool isNew = !history.Contains(own.battlePassId);
  const IBattlePassInstance* other = Find(otherId);
  const auto& triggers = config.battlePassTriggers;
  const bool isTriggered = std::any_of(triggers.begin(), triggers.end(), [&](const BPTriggerPtr& each) {
    return each && each->battlePassId == otherId;
  });
  // A pass that names itself has no predecessor to wait for and falls through to the last line.
  if (isTriggered && otherId != own.battlePassId) {
    // Once both passes are in the history, the time since their end decides whose turn it is: -500
    // seconds for the own pass and -10 for the other lets it begin, the reverse does not.
    return other && history.Contains(otherId) && !other->IsBattlePassStarted() &&
           other->GetSecondsToEnd() <= 0 && (isNew || pass->GetSecondsToEnd() <= other->GetSecondsToEnd());
  }
  // Here a pass begins just once: the other has no trigger or is the pass itself.
  return isNew && (!other || !other->IsBattlePassStarted());
}

}  // namespace Tovaru::Game
