/*
 * Gives the framework's game adapter a full set of answers where the game has none of its own.
 * Every override goes through one helper, which logs the operation's name, runs the failure block
 * if one was passed, and returns the empty value of the result type. Nothing is stored or changed,
 * so calls may come in any order. The class is open to inheritance, so a derived adapter can
 * override just the operations that the game does support.
 */
#pragma once
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/logger.h"

namespace Tovaru::GameCore::Adapters {

// What the game cannot do for the framework yet: each of these fails and logs its name.
class MissingOperations : public IGameAdapter {
 public:
  // Texts come back empty, so a caller cannot tell a missing answer from an empty one except by
  // the log.
  std::string PlayerKey() const override { return Missing<std::string>("PlayerKey"); }
  std::string Icon() const override { return Missing<std::string>("Icon"); }
  std::string Nickname() const override { return Missing<std::string>("Nickname"); }
  std::string Country() const override { return Missing<std::string>("Country"); }
  std::string ConfigVersion() const override { return Missing<std::string>("ConfigVersion"); }
  // Numbers come back as 0, which reads like a real value: a league of 0, a score of 0.
  int64_t League() const override { return Missing<int64_t>("League"); }
  int64_t StartGameDate() const override { return Missing<int64_t>("StartGameDate"); }
  double Score() const override { return Missing<double>("Score"); }
  double WeeklyScore() const override { return Missing<double>("WeeklyScore"); }
  int64_t Spheres() const override { return Missing<int64_t>("Spheres"); }
  int64_t WeeklySpheres() const override { return Missing<int64_t>("WeeklySpheres"); }
  // The failure block runs before this returns, so the caller must be ready for it during the call
  // itself. The success block has no name because it is never run.
  void RegisterPlayer(std::string, std::string, std::string, Block<>, FailBlock failed) override {
    Missing("RegisterPlayer", failed);
  }
  void UpdatePlayer(std::string, std::string, std::string, Block<>, FailBlock failed) override {
    Missing("UpdatePlayer", failed);
  }
  // With neither a result nor a block to report through, the log is the only trace of the call.
  void UpdateWeeklyScores() override { Missing("UpdateWeeklyScores"); }
  // The result is a default-made Json, without any of the game's data.
  engine::Json GenerateAdditionalScoreData() override {
    return Missing<engine::Json>("GenerateAdditionalScoreData");
  }
  double CoinsPerSecond() const override { return Missing<double>("CoinsPerSecond"); }
  engine::Json GenerateAdditionalDataForCreateClan() override {
    return Missing<engine::Json>("GenerateAdditionalDataForCreateClan");
  }
  std::string ClanJoinToken() const override { return Missing<std::string>("ClanJoinToken"); }
  void UpdateClanJoinToken(std::string) override { Missing("UpdateClanJoinToken"); }
  // The list is empty, so a loop over it simply does nothing.
  std::vector<GameResource> CreateResourceList() override {
    return Missing<std::vector<GameResource>>("CreateResourceList");
  }
  // There is no failure block here, and the one for the result is not run.
  void GetInGameResourceDependInfo(int32_t, int64_t, int32_t, Block<Resources::ResourceDependInfo>) override {
    Missing("GetInGameResourceDependInfo");
  }
  // False means that no resource counts as available, whatever its type or number.
  bool IsAvailableResource(int32_t, int64_t) const override { return Missing<bool>("IsAvailableResource"); }
  double GetCurrentAmountOfResources(const GameResource&) const override {
    return Missing<double>("GetCurrentAmountOfResources");
  }
  double GetRequestingAmountOfResources(const GameResource&) const override {
    return Missing<double>("GetRequestingAmountOfResources");
  }
  // The three answers agree with each other: nothing can be spent, and adding or spending reports
  // false and changes nothing.
  bool CanSpendResource(int32_t, int64_t, double) const override { return Missing<bool>("CanSpendResource"); }
  bool AddResource(int32_t, int64_t, double) override { return Missing<bool>("AddResource"); }
  bool SpendResource(int32_t, int64_t, double) override { return Missing<bool>("SpendResource"); }
  void GiveClanBattleReward(int32_t) override { Missing("GiveClanBattleReward"); }
  void GiveClanTopReward(int32_t) override { Missing("GiveClanTopReward"); }
  void LeagueTakeReward(int32_t) override { Missing("LeagueTakeReward"); }
  // Within the class the name ActiveBadge means this method, so the type of the same name has to
  // be written with its namespace.
  Adapters::ActiveBadge ActiveBadge() const override { return Missing<Adapters::ActiveBadge>("ActiveBadge"); }
  void SetActiveBadge(Adapters::ActiveBadge) override { Missing("SetActiveBadge"); }
  // Stays empty even after SetUnlockedBadges(), which keeps nothing.
  std::vector<PlayerBadge> UnlockedBadges() const override {
    return Missing<std::vector<PlayerBadge>>("UnlockedBadges");
  }
  void SetUnlockedBadges(std::vector<PlayerBadge>) override { Missing("SetUnlockedBadges"); }
  // The result is a null pointer, so callers have to check it before use; the same holds for the
  // clan badges below.
  const IBadgeConfigurationRepository* PlayerBadgesConfig() const override {
    return Missing<const IBadgeConfigurationRepository*>("PlayerBadgesConfig");
  }
  const IBadgeConfigurationRepository* ClanBadgesConfig() const override {
    return Missing<const IBadgeConfigurationRepository*>("ClanBadgesConfig");
  }
  void ShowEventScreen(int32_t) override { Missing("ShowEventScreen"); }
  void TakeEventReward(int32_t, int32_t, engine::Json, Block<>) override { Missing("TakeEventReward"); }
  // False for any event and any data, so a caller that asks first starts no battle.
  bool CheckCanBattle(int32_t, int64_t, const engine::Json&) const override {
    return Missing<bool>("CheckCanBattle");
  }
  void TakeBattlePassReward(int32_t, const BattlePassRewardInfo&) override {
    Missing("TakeBattlePassReward");
  }
  // Matches TakeBattlePassReward(), which gives nothing: no level is reported as ready to be
  // taken.
  bool CanTakeBattlePassReward(int32_t, const BattlePassLevelInfo&) const override {
    return Missing<bool>("CanTakeBattlePassReward");
  }
  // A purchase ends in the failure block at once, and the success block is not run.
  void PurchaseBattlePass(int32_t, Block<>, FailBlock failed) override {
    Missing("PurchaseBattlePass", failed);
  }
  void StartBattlePassBattle(int32_t) override { Missing("StartBattlePassBattle"); }
  bool CanTakeDailyLoginMainReward(int32_t) const override {
    return Missing<bool>("CanTakeDailyLoginMainReward");
  }
  void TakeDailyLoginReward(const DailyLoginRewardInfo&) override { Missing("TakeDailyLoginReward"); }
  // No ad is shown and no result is made up: the caller goes on through its failure block. The
  // other two kinds of ads answer alike.
  void ShowRewarded(Block<AdsShowResult>, FailBlock failed) override { Missing("ShowRewarded", failed); }
  void ShowInterstitial(Block<AdsShowResult>, FailBlock failed) override {
    Missing("ShowInterstitial", failed);
  }
  void ShowAds(Block<>, FailBlock failed) override { Missing("ShowAds", failed); }
  void GiveRateReward(int64_t) override { Missing("GiveRateReward"); }
  // No purchase result is produced; the failure block is the whole answer.
  void PurchaseShopItem(Block<PELX::PELXPurchaseResult>, FailBlock failed) override {
    Missing("PurchaseShopItem", failed);
  }
  engine::Json GetDebugModeData() const override { return Missing<engine::Json>("GetDebugModeData"); }

 private:
  // T() gives 0, false, null or an empty object, depending on the type. With the default void the
  // same return statement is valid and returns nothing, so operations without a result can share
  // this helper. It is static because it needs no state, and const and other methods can both call
  // it.
  template <class T = void>
  static T Missing(const std::string& name, const FailBlock& failed = {}) {
    // Logged before the block runs, so the name stands ahead of anything the block may log. For
    // UpdatePlayer the line reads "The game has no UpdatePlayer".
    Logger::Warning("GameAdapter", "The game has no " + name);
    // Operations without a failure block leave the argument out, so an empty block arrives here.
    DelegateUtils::SafeInvoke(failed);
    return T();
  }
};

}  // namespace Tovaru::GameCore::Adapters
