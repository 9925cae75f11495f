/*
 * Builds the analytics events of a battle pass and posts them through the given adapter. The start
 * and purchase events share one helper that turns the seconds left into days, while the finish and
 * level-up events carry levels. Each function checks the adapter itself, so callers may pass null.
 */
#include "framework/meta/passes/pass_analytics.h"

#include "foundation/base/dates.h"

namespace Tovaru::GameCore::Features::BattlePass::BattlePassAnalyticsExtensions {

using engine::Json;

namespace {

// The common part of two events, so that both count the days to the end in the same way.
Json PassWithDaysLeft(int32_t passId, int64_t seconds) {
  return Json::Object(
      {{"battle_pass_id", passId}, {"days_to_end", Utils::DateUtils::SecondsToFullDays(double(seconds))}});
}

}  // namespace

void BattlePassTriggered(IAnalyticsAdapter* analytics, int32_t passId, int64_t secondsToEnd) {
  if (analytics) analytics->PostEvent("core_battle_pass_triggered", PassWithDaysLeft(passId, secondsToEnd));
}

void PurchaseBattlePass(IAnalyticsAdapter* analytics, int32_t passId, int64_t secondsToEnd,
                        bool isLastChance) {
  Json data = PassWithDaysLeft(passId, secondsToEnd);
  data.Set("is_last_chance", isLastChance);
  // The data is moved into the call and must not be read after it.
  if (analytics) analytics->PostEvent("core_battle_pass_purchase", std::move(data));
}

void BattlePassFinished(IAnalyticsAdapter* analytics, int32_t passId, int32_t level) {
  if (!analytics) return;
  analytics->PostEvent("core_battle_pass_finished",
                       Json::Object({{"battle_pass_id", passId}, {"level", level}}));
}

// Skipping level 3 of default pass 7 sends id 7, type "Default" and up_level {"3": {"hard":
// true}}. With points the inner key is "xp". The level is a key here, not a value.
void ReportBattlePassUpLevel(IAnalyticsAdapter* analytics, int32_t completedLevel, int32_t passId,
                             BattlePassType type, BattlePassLevelUpMethod method) {
  if (!analytics) return;
  const Json how = Json::Object({{method == BattlePassLevelUpMethod::Skip ? "hard" : "xp", true}});
  analytics->PostEvent("battle_pass",
                       Json::Object({{"id", passId},
                                     {"type", type == BattlePassType::Season ? "Season" : "Default"},
                                     {"up_level", Json::Object({{std::to_string(completedLevel), how}})}}),
                       Adapters::AdditionalProps{.currentSession = true});
}

}  // namespace Tovaru::GameCore::Features::BattlePass::BattlePassAnalyticsExtensions
