#pragma once
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// What a battle at a location can bring. An index beyond the list means its nearest end.
class BattleButtonViewModel {
 public:
  // What the player's upgrades and bonuses have to do with it.
  struct Income {
    std::function<float(int32_t locationIndex)> bonusFactor;
    bool paysGoldForKills = false;
    bool isGoldMadness = false;
    int32_t maxKeys = 0;  // of the keys storage

    static Income OfThePlayer();
  };

  BattleButtonViewModel(std::span<const LocationInfo> locations, int32_t lastPassedLocation, Income income)
      : locations(locations), lastPassedLocation(lastPassedLocation), income(std::move(income)) {}

  std::vector<CurrencyType> GetAvailableCurrencyTypes(int32_t index) const;
  std::vector<RewardType> GetRewardsExcludeCurrency(int32_t index) const;
  bool IsCheckKeysReward(int32_t index) const { return IsAtFront(index, lastPassedLocation); }
  float GetRewardFactorFloat(int32_t index) const;
  std::string GetRewardFactor(int32_t index) const;
  bool IsGoldMadnessActive() const { return income.isGoldMadness; }

 private:
  const LocationInfo& GetLocationInfo(int32_t index) const;
  bool IsAvailableCurrency(CurrencyType type, int32_t index) const;

  std::span<const LocationInfo> locations;  // never empty
  int32_t lastPassedLocation;
  Income income;
};

}  // namespace Tovaru::Game
