#pragma once
#include "game/core/configs/common.h"

namespace Tovaru::Game {

struct ChestTakeResult;

// Where the end of a battle lists what a skill has earned.
enum class EndBattleRewardType : int32_t { Currency = 0, CurrencyAds = 1, Alchemy = 2, Chest = 3 };
inline engine::NameTable<EndBattleRewardType> EnumNames(EndBattleRewardType) {
  using enum EndBattleRewardType;
  return {{"Currency", Currency}, {"CurrencyAds", CurrencyAds}, {"Alchemy", Alchemy}, {"Chest", Chest}};
}

// Sums of money, in the order in which their currencies first came.
class Earnings {
 public:
  void Add(CurrencyType type, double amount);  // also 0 lists the currency
  double Get(CurrencyType type) const;         // 0 for one that is not listed
  bool IsEmpty() const { return sums.empty(); }
  auto begin() const { return sums.begin(); }
  auto end() const { return sums.end(); }

 private:
  std::vector<std::pair<CurrencyType, double>> sums;
};

// What a battle has earned. Its end pays the currencies; the chests have been given already.
class BattleResultInfo {
 public:
  using Chests = std::vector<std::shared_ptr<const ChestTakeResult>>;

  void AddReward(CurrencyType type, double amount) { currencies.Add(type, amount); }
  void AddAdsReward(CurrencyType type, double amount);  // 0 offers nothing
  void AddSkillReward(EndBattleRewardType rewardType, CurrencyType type, double amount);
  void AddChestReward(std::shared_ptr<const ChestTakeResult> chest) { chests.push_back(std::move(chest)); }

  double GetCurrency(CurrencyType type) const { return currencies.Get(type); }
  double GetAdsCurrency(CurrencyType type) const { return adsCurrencies.Get(type); }
  const Earnings& Currencies() const { return currencies; }
  const Earnings& AdsCurrencies() const { return adsCurrencies; }  // offered on top, for watching an ad
  bool OffersDouble() const { return !isTakeAdsReward && !adsCurrencies.IsEmpty(); }
  const auto& SkillCurrencies() const { return skillCurrencies; }
  const Chests& ChestTakeResults() const { return chests; }
  Earnings Unpaid() const;  // what the end of the battle will pay; until then a save counts it in

  bool isPaid = false, isTakeAdsReward = false;
  bool isDefeat = false;  // not of hell mode, which always ends in one

 private:
  Earnings currencies, adsCurrencies;
  std::vector<std::pair<EndBattleRewardType, Earnings>> skillCurrencies;
  Chests chests;
};

}  // namespace Tovaru::Game
