#pragma once
#include "engine/core/numbers.h"
#include "foundation/adapters/adapter_records.h"
#include "foundation/adapters/badges.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Adapters {

// What the game does for the framework. It hands its one adapter over when it starts; tests have a
// FakeGameAdapter.
class IGameAdapter {
 public:
  using GameResource = Resources::GameResource;
  virtual ~IGameAdapter() = default;

  // ---- The player ----
  virtual std::string PlayerId() const = 0;  // "" before there is one
  virtual std::string PlayerKey() const = 0;
  // Done once the servers have said who he is there: from then on these two are his at them. Fails as long as
  // they cannot be asked, and tries again when it is asked again. Whom they refuse stays out in this run.
  virtual engine::Task<AsyncResult> MeetServer() = 0;
  virtual std::string Icon() const = 0;
  virtual std::string Nickname() const = 0;
  virtual std::string Country() const = 0;
  virtual std::string ConfigVersion() const = 0;
  virtual int64_t League() const = 0;
  virtual int64_t StartGameDate() const = 0;  // Unix seconds
  virtual double Score() const = 0;
  virtual double WeeklyScore() const = 0;
  virtual int64_t Spheres() const = 0;
  virtual int64_t WeeklySpheres() const = 0;
  virtual void RegisterPlayer(std::string nickname, std::string icon, std::string country, Block<> done,
                              FailBlock failed) = 0;
  // The price in hard currency is taken once the server has the change, also when its answer was lost.
  virtual void UpdatePlayer(std::string nickname, std::string icon, std::string country, double price,
                            Block<> done, FailBlock failed) = 0;
  virtual void UpdateWeeklyScores() = 0;
  virtual engine::Json GenerateAdditionalScoreData() = 0;

  // ---- Currencies ----
  virtual const engine::Event<>& OnChangeCurrency() const = 0;
  virtual std::string AmountToPrettyString(double amount) const = 0;
  virtual std::string CurrencyAmount() const = 0;  // of hard currency, in full
  std::string ShortCurrencyAmount() const {        // the same as on the counters: 48.88K
    return AmountToPrettyString(engine::ParseNumber<double>(CurrencyAmount()).value_or(0));
  }
  virtual double CoinsPerSecond() const = 0;
  // Done when there is enough of it; takes nothing yet.
  virtual void PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock failed) = 0;
  virtual void AddHardCurrency(int64_t amount) = 0;
  virtual void SpendHardCurrency(int64_t amount, PlaceOfSpendResources place) = 0;
  virtual bool AddSoftCurrency(int64_t amount) = 0;

  // ---- Clans ----
  virtual engine::Json GenerateAdditionalDataForCreateClan() = 0;
  virtual std::string ClanJoinToken() const = 0;
  virtual void UpdateClanJoinToken(std::string token) = 0;
  virtual std::vector<GameResource> CreateResourceList() = 0;
  virtual void GetInGameResourceDependInfo(int32_t type, int64_t id, int32_t mostPictures,
                                           Block<Resources::ResourceDependInfo> done) = 0;
  virtual bool IsAvailableResource(int32_t type, int64_t id) const = 0;
  bool IsAvailableResource(const GameResource& resource) const {
    return IsAvailableResource(resource.type, resource.id);
  }
  virtual double GetCurrentAmountOfResources(const GameResource& resource) const = 0;
  virtual double GetRequestingAmountOfResources(const GameResource& resource) const = 0;
  virtual bool CanSpendResource(int32_t type, int64_t id, double amount) const = 0;
  virtual bool AddResource(int32_t type, int64_t id, double amount) = 0;
  virtual bool SpendResource(int32_t type, int64_t id, double amount) = 0;
  virtual void GiveClanBattleReward(int32_t position) = 0;
  virtual void GiveClanTopReward(int32_t position) = 0;
  virtual void LeagueTakeReward(int32_t league) = 0;

  // ---- Badges ----
  virtual Adapters::ActiveBadge ActiveBadge() const = 0;
  virtual void SetActiveBadge(Adapters::ActiveBadge badge) = 0;
  virtual std::vector<PlayerBadge> UnlockedBadges() const = 0;
  virtual void SetUnlockedBadges(std::vector<PlayerBadge> badges) = 0;
  virtual const IBadgeConfigurationRepository* PlayerBadgesConfig() const = 0;  // may be none
  virtual const IBadgeConfigurationRepository* ClanBadgesConfig() const = 0;

  // ---- Events, battle pass, daily login ----
  virtual void ShowEventScreen(int32_t eventId) = 0;
  virtual void TakeEventReward(int32_t eventType, int32_t place, engine::Json extra, Block<> done) = 0;
  virtual bool CheckCanBattle(int32_t eventId, int64_t endTime, const engine::Json& extra) const = 0;
  virtual void TakeBattlePassReward(int32_t battlePass, const BattlePassRewardInfo& reward) = 0;
  // Alternative: the level's own reward would do the player no good.
  virtual BattlePassRewardType CanTakeBattlePassReward(int32_t battlePass,
                                                       const BattlePassLevelInfo& level) const = 0;
  virtual void PurchaseBattlePass(int32_t battlePass, Block<> done, FailBlock failed) = 0;
  virtual void StartBattlePassBattle(int32_t battlePass) = 0;
  virtual bool CanTakeDailyLoginMainReward(int32_t day) const = 0;
  virtual void TakeDailyLoginReward(const DailyLoginRewardInfo& reward) = 0;

  // ---- Ads, rating, shop, debugging ----
  virtual void ShowRewarded(Block<AdsShowResult> done, FailBlock failed) = 0;
  virtual void ShowInterstitial(Block<AdsShowResult> done, FailBlock failed) = 0;
  virtual void ShowAds(Block<> done, FailBlock failed) = 0;
  virtual void GiveRateReward(int64_t amount) = 0;
  virtual void PurchaseShopItem(Block<PELX::PELXPurchaseResult> done, FailBlock failed) = 0;
  virtual engine::Json GetDebugModeData() const = 0;  // an object, or null
};

}  // namespace Tovaru::GameCore::Adapters
