/*
 * Keeps what a battle earns as short lists of pairs, searched from the front, so that a repeated
 * key adds to its entry and a new one goes to the end.
 */
#include "game/meta/story/battle_result_info.h"

namespace Tovaru::Game {
namespace {

template <class Name, class Value>
Value& EntryOf(std::vector<std::pair<Name, Value>>& entries, Name name) {
  for (auto& [each, value] : entries) {
    if (each == name) return value;
  }
  // The reference holds only until the next new entry, which may move the storage.
  return entries.emplace_back(name, Value()).second;
}

}  // namespace

void Earnings::Add(CurrencyType type, double amount) { EntryOf(sums, type) += amount; }

double Earnings::Get(CurrencyType type) const {
  for (const auto& [each, amount] : sums) {
    if (each == type) return amount;
  }
  return 0;
}

void BattleResultInfo::AddAdsReward(CurrencyType type, double amount) {
  if (amount != 0) adsCurrencies.Add(type, amount);
}

void BattleResultInfo::AddSkillReward(EndBattleRewardType rewardType, CurrencyType type, double amount) {
  EntryOf(skillCurrencies, rewardType).Add(type, amount);
}

// Rewards for ads stay out: 10 in currencies and 5 from a skill give 15.
Earnings BattleResultInfo::Unpaid() const {
  if (isPaid) return {};
  Earnings all = currencies;
  for (const auto& [kind, bySkills] : skillCurrencies) {
    for (const auto& [type, amount] : bySkills) all.Add(type, amount);
  }
  return all;
}

}  // namespace Tovaru::Game
