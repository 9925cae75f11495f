/*
 * Turns what players do into named events with parameters. The reports all end in Send, which sets
 * their values on the dictionary that the analytics service makes and passes both on. The wave
 * reports go through ReportComplete first and differ only in the name of the event.
 */
#include "game/meta/player/analytics_manager.h"

#include "engine/core/format.h"
#include "framework/core/analytics_events.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "game/api/upgrades.h"
#include "game/meta/free_rewards/free_reward.h"
#include "game/meta/upgrades/unit_properties_config.h"

namespace Tovaru::Game {

using engine::Json;

// The service is looked up once, here. One that appears later is not noticed, so it has to stand
// before this object is made.
AnalyticsManager::AnalyticsManager(const UnitPropertiesConfig* properties)
    : properties(properties), analytics(FindThe<GameCore::Features::Analytics::IAnalyticsEvents>()) {}

void AnalyticsManager::Send(const std::string& event, Parameters parameters) {
  if (!analytics) return;
  Json all = analytics->CreateDictionaryParameters(true);
  for (const auto& [name, value] : parameters) all.Set(name, value);
  analytics->SendEvent(event, all);
}

// ---- Waves ----

void AnalyticsManager::ReportComplete(const std::string& event, const PropertyLevels& openProps,
                                      int32_t location, int32_t wave, int32_t step, bool isWin) {
  // Each open property becomes a field with its key as the name and its level as the value. With
  // none open, the empty object is still sent.
  Json levels = Json::Object();
  for (const auto& [key, level] : openProps) levels.Set(key.Text(), level);
  // Location 2, wave 5 and step 1 give the parameter wave_2_5_1. Its value has a single field, win
  // or lose, and that holds the levels.
  Send(event, {{engine::Format("wave_{0}_{1}_{2}", location, wave, step),
                Json::Object({{isWin ? "win" : "lose", levels}})}});
}

void AnalyticsManager::ReportStorylineWaveComplete(const PropertyLevels& openProps, int32_t location,
                                                   int32_t wave, int32_t step, bool isWin) {
  // The storyline has the plain event name; the other modes put their own between complete and
  // waves.
  ReportComplete("complete_waves", openProps, location, wave, step, isWin);
}

void AnalyticsManager::ReportClansVersusWaveComplete(const PropertyLevels& openProps, int32_t location,
                                                     int32_t wave, int32_t step, bool isWin) {
  ReportComplete("complete_versus_waves", openProps, location, wave, step, isWin);
}

void AnalyticsManager::ReportHardModeWaveComplete(const PropertyLevels& openProps, int32_t location,
                                                  int32_t wave, int32_t step, bool isWin) {
  ReportComplete("complete_hard_mode_waves", openProps, location, wave, step, isWin);
}

void AnalyticsManager::ReportHellModeWaveComplete(const PropertyLevels& openProps, int32_t location,
                                                  int32_t wave, int32_t step, bool isWin) {
  ReportComplete("complete_hell_mode_waves", openProps, location, wave, step, isWin);
}

void AnalyticsManager::ReportCustomWaveComplete(const PropertyLevels& openProps, int32_t location,
                                                int32_t wave, int32_t step, bool isWin) {
  ReportComplete("complete_custom_waves", openProps, location, wave, step, isWin);
}

// ---- Upgrades ----

void AnalyticsManager::ReportUpgradeProperty(const std::string& type, const UnitPropertyKey& key) {
  // Without the properties, or for a key they do not know, the key itself is reported, so the
  // upgrade is counted all the same.
  const auto* view = properties ? properties->GetProperty(key) : nullptr;
  Send("upgrade_property", {{"type", Json::Object({{type, view ? view->nameKey.Text() : key.Text()}})}});
}

void AnalyticsManager::ReportOpenCategory(const std::string& nameCategory) {
  // The category is part of the parameter's name: heroes is sent as category_heroes.
  Send("open_prop_category", {{"category_" + nameCategory, ""}});
}

void AnalyticsManager::ReportUpgradeHero(const std::string& heroKey, int32_t heroLevel) {
  Send("upgrade_hero", {{"hero_key", heroKey}, {"lvl", heroLevel}});
}

void AnalyticsManager::ReportUpgradeMetaSlot(int32_t index, int32_t slotLevel) {
  // The index goes out as the caller counts it, with no shift.
  Send("upgrade_slot", {{"slot_index", index}, {"lvl", slotLevel}});
}

void AnalyticsManager::ReportCrystalsSpend(const std::string& target) {
  Send("spend_crystals", {{"spend_target", target}});
}

// ---- The hub. Where a parameter has no value, its name is what is counted. ----

void AnalyticsManager::ReportAdsFree(const std::string& source) {
  Send("ads_rew_free", {{"ads_source", source}});
}

void AnalyticsManager::ReportAdsNotReady(const std::string& source) {
  // The parameter has the same name as in ReportAdsFree, so both events can be compared by source.
  Send("ads_not_ready", {{"ads_source", source}});
}

void AnalyticsManager::ReportTutorialScreen(const LocalizeKey& key) {
  const auto* texts = FindThe<GameCore::Features::Localization::LocalizationFeature>();
  // Without the texts or a key there would be no name to send the screen under.
  if (!texts || key.IsEmpty()) return;
  // The text itself becomes the name. It is taken in the report language, so a screen is counted
  // as one whatever language the player has chosen.
  Send("tutorial", {{texts->Get(key.Text(), {}, {}, kReportLanguage), nullptr}});
}

void AnalyticsManager::ReportQuestComplete(std::string_view description) {
  // An empty description would leave the parameter without a name, so nothing is sent.
  if (!description.empty()) Send("quest_complited", {{description, nullptr}});
}

void AnalyticsManager::ReportPiggyBankTakeLastChance(bool isTake) {
  Send("piggy_bank_last_chance", {{isTake ? "yes" : "no", nullptr}});
}

void AnalyticsManager::ReportStoreTakeFreeReward(const FreeBaseReward* reward) {
  if (!reward) return;
  const FreeRewardType type = reward->Type();
  // Whatever is neither Ads nor Free is reported as take_pro. A type that is added later falls
  // there too until it gets a name of its own.
  const char* name = type == FreeRewardType::Ads    ? "take_ads"
                     : type == FreeRewardType::Free ? "take_free"
                                                    : "take_pro";
  Send("shop_take_free_reward", {{name, nullptr}});
}

// ---- Clans ----

void AnalyticsManager::ReportEndVersusBattlePoint(const std::string& battleHistory) {
  Send("clans_versus_end_history", {{"clans_versus_point_rewards", battleHistory}});
}

void AnalyticsManager::ReportTakeVersusRewards(bool isOpenRewardsScreen, int32_t slotsCount) {
  // The flag is sent as a word, the count beside it as a number.
  Send("clans_versus_take_rewards", {{"open_rewards_screen", isOpenRewardsScreen ? "open" : "not opened"},
                                     {"chests_slots_count", slotsCount}});
}

}  // namespace Tovaru::Game
