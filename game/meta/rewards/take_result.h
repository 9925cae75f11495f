#pragma once
#include "game/core/configs/rewards.h"

// What has come of a reward, for those who show it.
namespace Tovaru::Game {

// One of the things in an opened chest.
struct RewardChestData {
  RewardChestData() = default;
  RewardChestData(RewardType type, CurrencyType currency, double count)
      : rewardType(type), currencyType(currency), count(count) {}
  RewardChestData(RewardType type, std::string key, double count, RaritySlot rarity = RaritySlot::Regular)
      : rewardType(type), rarity(rarity), keyReward(std::move(key)), count(count) {}
  int32_t CardsCount() const;
  friend bool operator==(const RewardChestData&, const RewardChestData&) = default;

  RewardType rewardType = RewardType::Currency;
  RaritySlot rarity = RaritySlot::Regular;
  CurrencyType currencyType = CurrencyType::Soft;
  std::string keyReward;  // the hero, chest, property or skin
  double count = 0;       // money, cards or levels
  // When the hero had no use for all cards: the gold for those, then the cards that he took, if any.
  std::vector<RewardChestData> replacedChestData;
};

struct ChestTakeResult {
  std::string chestId;
  std::vector<RewardChestData> rewards;
};

struct HeroTakeResult {
  double addCards = 0;      // those that the hero took
  double softCurrency = 0;  // paid for the others
  std::string heroKey;
};

struct SoftCurrencyTakeResult {
  double amount = 0;
};

// Most kinds of reward have nothing to tell:   if (auto* chest = std::get_if<ChestTakeResult>(&result)) ...
using TakeResult = std::variant<std::monostate, ChestTakeResult, HeroTakeResult, SoftCurrencyTakeResult>;

}  // namespace Tovaru::Game
