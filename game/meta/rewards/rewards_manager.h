#pragma once
#include "foundation/base/di.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/rewards/upgrade_rewards.h"

namespace Tovaru::GameCore::Features::BattlePass {
class IBattlePasses;
}

namespace Tovaru::Game {

struct BattleRewardConfig;
struct MainConfig;
class BattleSpeedInfo;
class ChestsManager;
class GoldBonusManager;
class HeroRewardsTemporaryInfo;
class HeroesManager;
class MetaCurrencyManager;
class UnitSkinManager;

// Raises the money of a reward.
struct CurrencyTakeAdditionalInfo {
  std::map<CurrencyType, float> currencyMultiplier;  // fractions: 0.25 is a quarter more

  double Raise(CurrencyType type, double amount) const;
};

// A reward as the framework's features carry it, as JSON text. None when it is no reward.
RewardPtr ParseReward(std::string_view text);

// Gives the player whatever he has won or bought:
//
//   TakeResult result = rewards->TakeReward(ChestReward(ChestTier::Tier2));
//
// A reward that is none, or names something unknown, gives nothing and is logged.
class RewardsManager {
 public:
  RewardsManager(MetaCurrencyManager& money, HeroRewardsTemporaryInfo& temporaryHeroes, HeroesManager& heroes,
                 ChestsManager& chests, GoldBonusManager& goldBonus, const MainConfig& config,
                 const BattleRewardConfig& battleConfig);

  TakeResult TakeReward(const BaseReward& reward, const CurrencyTakeAdditionalInfo& info = {});
  TakeResult TakeReward(const RewardPtr& reward, const CurrencyTakeAdditionalInfo& info = {});
  // How much money it pays, for whoever shows that: 0 when it is none.
  double AmountOf(const BaseReward& reward, const CurrencyTakeAdditionalInfo& info = {}) const;
  // Whether it would do the player any good now.
  bool CheckCanTakeReward(const BaseReward& reward) const;
  bool CheckCanTakeReward(const RewardPtr& reward) const { return reward && CheckCanTakeReward(*reward); }

 private:
  void Take(const CurrencyReward& reward, const CurrencyTakeAdditionalInfo& info);
  TakeResult Take(const SoftCurrencyReward& reward, const CurrencyTakeAdditionalInfo& info);
  TakeResult Take(const HeroReward& reward);
  TakeResult Take(const TemporaryHeroReward& reward);
  TakeResult Take(const ChestReward& reward);
  void Take(const BattleSpeedReward& reward);
  void Take(const BattlePassExperienceReward& reward);

  // `opening` has the chests that this one lies in.
  std::vector<RewardChestData> Open(const std::string& chestId, std::vector<std::string> opening);
  void TakeCards(RewardChestData& entry);
  bool IsAnyPassStarted() const;

  MetaCurrencyManager& money;
  HeroRewardsTemporaryInfo& temporaryHeroes;
  HeroesManager& heroes;
  ChestsManager& chests;
  GoldBonusManager& goldBonus;
  const MainConfig& config;
  const BattleRewardConfig& battleConfig;
  const GameCore::Features::BattlePass::IBattlePasses* passes;  // may be none
  LazyInject<BattleSpeedInfo> speed;
  LazyInject<UnitSkinManager> skins;
  UpgradeRewards upgrades;
};

}  // namespace Tovaru::Game
