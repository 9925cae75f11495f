/*
 * Declares the events that a pass sends to analytics when it starts, is bought, gains a level or
 * finishes.
 */
#pragma once
#include "foundation/adapters/analytics_service.h"
#include "framework/meta/passes/pass_config.h"

namespace Tovaru::GameCore::Features::BattlePass {

// Tells whether points or a paid skip completed the level.
enum class BattlePassLevelUpMethod : int32_t { Experience, Skip };

// Without an adapter they send nothing.
namespace BattlePassAnalyticsExtensions {

using Adapters::IAnalyticsAdapter;

// Takes seconds, but the event carries days.
void BattlePassTriggered(IAnalyticsAdapter* analytics, int32_t passId, int64_t secondsToEnd);
void PurchaseBattlePass(IAnalyticsAdapter* analytics, int32_t passId, int64_t secondsToEnd,
                        bool isLastChance);
void BattlePassFinished(IAnalyticsAdapter* analytics, int32_t passId, int32_t level);
// completedLevel is the level just left, not the one reached.
void ReportBattlePassUpLevel(IAnalyticsAdapter* analytics, int32_t completedLevel, int32_t passId,
                             BattlePassType type, BattlePassLevelUpMethod method);

}  // namespace BattlePassAnalyticsExtensions
}  // namespace Tovaru::GameCore::Features::BattlePass
