/*
 * Works out what a battle in a location can bring. It joins the rewards of the location's waves,
 * those from GetSaveReward and the player's Income into a list of currencies, a factor of gold and
 * the pass points. The view turns these into icons and text.
 */
#include "game/ui/hub/selector/battle_button_model.h"

#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/core/configs/hub_config.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {

namespace {

constexpr double kLeastSavedAmount = 0.01;

// Gives 0 for a null reward, another kind of reward or another currency, so callers can sum or
// compare without checks.
double AmountIn(const RewardPtr& reward, CurrencyType type) {
  const auto* money = dynamic_cast<const CurrencyReward*>(reward.get());
  return money && money->currency == type ? money->amount : 0;
}

bool GivesPassPoints(const RewardPtr& reward) {
  const auto* points = dynamic_cast<const BattlePassExperienceReward*>(reward.get());
  return points && points->amount > 0;
}

std::vector<RewardPtr> RewardsOfAllWaves(const LocationInfo& location) {
  std::vector<RewardPtr> all;
  for (const WaveData& wave : location.Data().waves)
    all.insert(all.end(), wave.rewards.begin(), wave.rewards.end());
  return all;
}

}  // namespace

BattleButtonViewModel::Income BattleButtonViewModel::Income::OfThePlayer() {
  const GBonusUpgradeManager& bonuses = The<GBonusUpgradeManager>();
  // Asked anew on each call, while the other three values are read once and stay as they were when
  // the Income was made.
  return {.bonusFactor = [&bonuses](int32_t index) { return bonuses.GetBattleFactor(index); },
          .paysGoldForKills =
              The<MetaUpgradeManager>().IsAvailableUnitPropertyInCategory(UnitPropertyKeys::rewardUnitSoft),
          .isGoldMadness = bonuses.GetGoldMadnessPercentFactor() > 0,
          .maxKeys = The<HubConfig>().keysStorage.maxKeys};
}

const LocationInfo& BattleButtonViewModel::GetLocationInfo(int32_t index) const {
  // With 10 locations, index 12 gives the last one and -1 the first. There must be at least one
  // location.
  return locations[size_t(std::clamp(index, 0, int32_t(locations.size()) - 1))];
}

std::vector<CurrencyType> BattleButtonViewModel::GetAvailableCurrencyTypes(int32_t index) const {
  using enum CurrencyType;
  const std::vector<RewardPtr> once = GetLocationInfo(index).GetSaveReward();
  std::vector<CurrencyType> types;
  for (const CurrencyType type : {Soft, Hard, Soft2, SpeedTickets, Keys, VersusStars}) {
    const auto givesIt = [type](const RewardPtr& each) { return AmountIn(each, type) > kLeastSavedAmount; };
    // A currency is listed if the waves or the player's income bring it, or if a single saved
    // reward holds more than 0.01 of it.
    if (IsAvailableCurrency(type, index) || std::ranges::any_of(once, givesIt)) types.push_back(type);
  }
  return types;
}

bool BattleButtonViewModel::IsAvailableCurrency(CurrencyType type, int32_t index) const {
  // Keys do not depend on the amounts in the waves, but on the location's check and on room to
  // store them.
  if (type == CurrencyType::Keys) return IsCheckKeysReward(index) && income.maxKeys > 0;
  // Gold counts even when no wave lists it, as kills or a factor above 0 can bring it.
  if (type == CurrencyType::Soft && (income.paysGoldForKills || GetRewardFactorFloat(index) > 0)) return true;
  double sum = 0;
  for (const RewardPtr& reward : RewardsOfAllWaves(GetLocationInfo(index))) sum += AmountIn(reward, type);
  return sum > 0;
}

std::vector<RewardType> BattleButtonViewModel::GetRewardsExcludeCurrency(int32_t index) const {
  const LocationInfo& location = GetLocationInfo(index);
  const bool hasPoints = std::ranges::any_of(location.GetSaveReward(), GivesPassPoints) ||
                         std::ranges::any_of(RewardsOfAllWaves(location), GivesPassPoints);
  // Pass points alone are not enough: the check that governs the keys must hold too.
  if (hasPoints && IsCheckKeysReward(index)) return {RewardType::BattlePassExperience};
  return {};
}

float BattleButtonViewModel::GetRewardFactorFloat(int32_t index) const {
  return income.bonusFactor(index) + GetLocationInfo(index).RewardFactor();
}

std::string BattleButtonViewModel::GetRewardFactor(int32_t index) const {
  // At most two decimals, and none that are not needed: 1.5 stays "1.5" and 2 becomes "2".
  return engine::Format("{0:0.##}", GetRewardFactorFloat(index));
}

}  // namespace Tovaru::Game
