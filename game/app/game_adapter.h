/*
 * Declares the adapter through which the framework reads the player's state and changes the game.
 * Simple questions are answered right here from PlayerState, PlayerManager or the warehouse
 * config, while whatever needs the wallet, rewards or a wait is left to the source file. The
 * adapter owns none of the objects it refers to; it keeps only its subscriptions and the sum of
 * gold for one pending toast. Calls the game cannot serve either do nothing or throw through
 * Unsupported, depending on their group.
 */
#pragma once
#include "foundation/adapters/game_adapter.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/meta/player/player_manager.h"

namespace Tovaru::Game {

struct ClansWarehouseConfig;
struct CurrencyReward;
class RewardsManager;
class MetaCurrencyManager;

// The game as the framework sees it. What this game does not support throws.
class GameAdapter final : public GameCore::Adapters::IGameAdapter, public engine::Referable {
 public:
  using AdsShowResult = GameCore::Adapters::AdsShowResult;
  using Badge = GameCore::Adapters::ActiveBadge;
  using Badges = std::vector<GameCore::Adapters::PlayerBadge>;
  using BadgesConfig = GameCore::Adapters::IBadgeConfigurationRepository;

  // Both arguments are kept as references and must outlive the adapter. The shop state must exist
  // too, as the constructor subscribes to the end of hero loans there.
  GameAdapter(PlayerManager& players, const ClansWarehouseConfig& warehouse);
  // Not part of the framework's interface: AppController calls it, again and again if need be,
  // before it hands the adapter over.
  engine::Task<AsyncResult> ValidateLocalPlayer() { return players.ValidatePlayer(); }

  // ---- The player ----
  std::string PlayerId() const override { return player.Id; }
  std::string PlayerKey() const override { return player.PrivateKey; }
  engine::Task<AsyncResult> MeetServer() override { return players.MeetServer(); }
  std::string Icon() const override { return player.Icon; }
  // Taken from the manager and not straight from the state as its neighbours are, so the name
  // given out is the validated one.
  std::string Nickname() const override { return players.ValidatedNickname(); }
  std::string Country() const override { return player.Country; }
  std::string ConfigVersion() const override { return "0.1.0"; }
  int64_t League() const override { return player.League; }
  int64_t StartGameDate() const override { return player.StartGameDate(); }
  double Score() const override { return player.Score; }
  double WeeklyScore() const override { return player.WeeklyScore(); }
  int64_t Spheres() const override { return player.Spheres; }
  int64_t WeeklySpheres() const override { return player.WeeklySpheres(); }
  void RegisterPlayer(std::string nickname, std::string icon, std::string country, Block<> done,
                      FailBlock failed) override;
  void UpdatePlayer(std::string nickname, std::string icon, std::string country, double price, Block<> done,
                    FailBlock failed) override;
  void UpdateWeeklyScores() override { players.UpdateWeeklyScores(); }
  engine::Json GenerateAdditionalScoreData() override { return engine::Json::Object(); }

  // ---- Currencies ----
  const engine::Event<>& OnChangeCurrency() const override;
  std::string AmountToPrettyString(double amount) const override;
  std::string CurrencyAmount() const override;
  double CoinsPerSecond() const override { return 0; }  // nothing is earned by waiting, outside the mine
  void PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock failed) override;
  void AddHardCurrency(int64_t amount) override;
  void SpendHardCurrency(int64_t amount, GameCore::Adapters::PlaceOfSpendResources place) override;
  bool AddSoftCurrency(int64_t amount) override;
  // The reward for rating is hard currency, paid like any other gift of it.
  void GiveRateReward(int64_t amount) override { AddHardCurrency(amount); }

  // ---- Clans: each resource of their warehouse is one of the game's currencies ----
  engine::Json GenerateAdditionalDataForCreateClan() override;
  std::string ClanJoinToken() const override { return player.ClanJoinToken; }
  void UpdateClanJoinToken(std::string token) override { player.ClanJoinToken = std::move(token); }
  std::vector<GameResource> CreateResourceList() override;
  void GetInGameResourceDependInfo(int32_t type, int64_t id, int32_t mostPictures,
                                   Block<GameCore::Adapters::Resources::ResourceDependInfo> done) override;
  using IGameAdapter::IsAvailableResource;
  // The type is ignored: a resource exists if its id leads to a currency pack.
  bool IsAvailableResource(int32_t, int64_t id) const override { return FindPack(id) != nullptr; }
  double GetCurrentAmountOfResources(const GameResource& resource) const override {
    return std::floor(Held(resource.id));  // as the counters show it
  }
  double GetRequestingAmountOfResources(const GameResource& resource) const override;
  // Compares with the exact amount, not the rounded one: of 12.7 held the framework is shown 12,
  // yet 12.5 can be spent. An unknown id counts as 0 held, and SpendResource refuses it before it
  // gets here.
  bool CanSpendResource(int32_t, int64_t id, double amount) const override { return amount <= Held(id); }
  bool AddResource(int32_t type, int64_t id, double amount) override;
  bool SpendResource(int32_t type, int64_t id, double amount) override;

  // ---- Badges: the game has none of its own ----
  Badge ActiveBadge() const override { return player.ActiveBadge.value_or(Badge()); }
  // Goes through the manager, while the list of unlocked badges below is written straight into the
  // player's state.
  void SetActiveBadge(Badge badge) override { players.WearBadge(std::move(badge)); }
  Badges UnlockedBadges() const override { return player.UnlockedBadges; }
  void SetUnlockedBadges(Badges badges) override { player.UnlockedBadges = std::move(badges); }
  // Null here and for the clans, as there is no badge configuration to give.
  const BadgesConfig* PlayerBadgesConfig() const override { return nullptr; }
  const BadgesConfig* ClanBadgesConfig() const override { return nullptr; }

  // ---- Events, battle pass, daily login ----
  bool CheckCanBattle(int32_t eventId, int64_t endTime, const engine::Json& extra) const override;
  void TakeBattlePassReward(int32_t battlePass, const GameCore::BattlePassRewardInfo& reward) override;
  GameCore::BattlePassRewardType CanTakeBattlePassReward(
      int32_t battlePass, const GameCore::BattlePassLevelInfo& level) const override;
  // Exactly one of the callbacks is meant to end the purchase; a refusal before it starts calls
  // the failing one directly, without a result.
  void PurchaseBattlePass(int32_t battlePass, Block<> done, FailBlock failed) override;
  bool CanTakeDailyLoginMainReward(int32_t day) const override;
  void TakeDailyLoginReward(const GameCore::DailyLoginRewardInfo& reward) override;
  void ShowAds(Block<> done, FailBlock failed) override;  // of the daily login

  // ---- What the game has no use for: its events have screens and rewards of their own ----
  void ShowEventScreen(int32_t) override {}
  // Empty, so a call passes without effect, unlike the group below, where it throws.
  void TakeEventReward(int32_t, int32_t, engine::Json, Block<>) override {}
  engine::Json GetDebugModeData() const override { return {}; }

  // ---- Not supported ----
  void ShowRewarded(Block<AdsShowResult>, FailBlock) override { Unsupported("ShowRewarded"); }
  void ShowInterstitial(Block<AdsShowResult>, FailBlock) override { Unsupported("ShowInterstitial"); }
  void GiveClanBattleReward(int32_t) override { Unsupported("GiveClanBattleReward"); }
  void GiveClanTopReward(int32_t) override { Unsupported("GiveClanTopReward"); }
  void LeagueTakeReward(int32_t) override { Unsupported("LeagueTakeReward"); }
  void StartBattlePassBattle(int32_t) override { Unsupported("StartBattlePassBattle"); }
  void PurchaseShopItem(Block<PELX::PELXPurchaseResult>, FailBlock) override {
    Unsupported("PurchaseShopItem");
  }

 private:
  // Throws std::logic_error with the operation's name in its message, so an unexpected call shows
  // at once which one it was.
  [[noreturn]] static void Unsupported(const std::string& operation);
  engine::Task<AsyncResult> PrepareForSpend(Price price);
  void TakeReward(const std::string& text);
  void AddGoldForHeroes(double gold, const char* why);
  // Static and given a Ref, so that nothing is reached through a bare this after the wait for the
  // next frame.
  static engine::Task<> TellOfGoldForHeroes(engine::Ref<GameAdapter> self);
  // Null for an unknown id. All the resource methods go through it, directly or by way of Held.
  const CurrencyReward* FindPack(int64_t id) const;
  double Held(int64_t id) const;

  PlayerManager& players;
  // Belongs to the manager above; writing to it changes the state that the manager works on.
  PlayerState& player;
  const ClansWarehouseConfig& warehouse;
  // Resolved late, because the adapter is constructed before the wallet. Code that may run earlier
  // has to test it, as CurrencyAmount does.
  LazyInject<MetaCurrencyManager> money;
  LazyInject<RewardsManager> rewards;
  // Zero also means that no toast is pending, so only amounts above zero may be added.
  double goldForHeroes = 0;  // that he has no use for, or not any more, given in this frame
  // A bare pointer that is read a frame later, so it must point to text that lasts, such as a
  // string literal.
  const char* whyGoldForHeroes = "";
  engine::EventSource<> currencyChanged;
  // Mutable because OnChangeCurrency is const and yet subscribes at its first call.
  mutable engine::Subscription changes;  // of the wallet
  // Declared last and so destroyed first: the adapter is withdrawn and the loans fall silent while
  // the other members are still whole.
  engine::Subscription offered, loans;
};

}  // namespace Tovaru::Game
