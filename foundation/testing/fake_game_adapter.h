/*
 * Stands in for the game in tests and keeps its state in plain fields. Getters read those fields
 * and the changing methods write to them, so a test can arrange a state, run its code and look at
 * the outcome. Actions with a pair of callbacks choose between them by `agrees`, and the callback
 * is invoked within the call itself. The private helpers Note, Change and Answer do the recording;
 * methods that bypass them leave no trace in `calls`.
 */
#pragma once
#include "foundation/adapters/game_adapter.h"

namespace Tovaru::GameCore::Adapters {

// A game that agrees to everything and remembers it. Tests set its fields and read `calls`:
//
//   FakeGameAdapter game;
//   game.hardCurrency = 5;
//   ... EXPECT_EQ(game.calls.back(), "GiveRateReward 10");
class FakeGameAdapter : public IGameAdapter {
 public:
  std::string playerId = "player", playerKey = "key", icon = R"({"t":0,"id":0})", nickname = "Nick",
              country = "us";
  int64_t league = 0, startGameDate = 0, spheres = 0, weeklySpheres = 0;
  double score = 0, weeklyScore = 0, coinsPerSecond = 0;
  int64_t hardCurrency = 0, softCurrency = 0;
  std::string clanJoinToken;
  std::vector<GameResource> resources;
  // A pair that is not in the map counts as an amount of 0.
  std::map<std::pair<int32_t, int64_t>, double> amounts;  // by type and id
  Adapters::ActiveBadge activeBadge;
  std::vector<PlayerBadge> badges;
  bool agrees = true;  // off: whatever can fail or be refused is
  std::vector<std::string> calls;

  std::string PlayerId() const override { return playerId; }
  std::string PlayerKey() const override { return playerKey; }
  // The task is finished from the start, whatever `agrees` says.
  engine::Task<AsyncResult> MeetServer() override { return engine::Task<AsyncResult>::Done(); }
  std::string Icon() const override { return icon; }
  std::string Nickname() const override { return nickname; }
  std::string Country() const override { return country; }
  std::string ConfigVersion() const override { return "0.1.0"; }
  int64_t League() const override { return league; }
  int64_t StartGameDate() const override { return startGameDate; }
  double Score() const override { return score; }
  double WeeklyScore() const override { return weeklyScore; }
  int64_t Spheres() const override { return spheres; }
  int64_t WeeklySpheres() const override { return weeklySpheres; }
  // Goes through UpdatePlayer at a price of 0, so `calls` shows it as "UpdatePlayer" with the
  // nickname.
  void RegisterPlayer(std::string nick, std::string picture, std::string land, Block<> done,
                      FailBlock fail) override {
    UpdatePlayer(std::move(nick), std::move(picture), std::move(land), 0, std::move(done), std::move(fail));
  }
  void UpdatePlayer(std::string nick, std::string picture, std::string land, double price, Block<> done,
                    FailBlock fail) override {
    // The commas keep all three assignments under the one condition.
    if (agrees) nickname = std::move(nick), icon = std::move(picture), country = std::move(land);
    // The price is cut to a whole number: 2.9 takes 2.
    if (agrees) hardCurrency -= int64_t(price);
    // The note carries the nickname as it is by now, which after a refusal is the old one.
    Answer("UpdatePlayer " + nickname, done, fail);
  }
  void UpdateWeeklyScores() override { Note("UpdateWeeklyScores"); }
  engine::Json GenerateAdditionalScoreData() override { return engine::Json::Object(); }

  const engine::Event<>& OnChangeCurrency() const override { return currencyChanged; }
  // Drops the fraction: 12.7 becomes "12".
  std::string AmountToPrettyString(double amount) const override { return std::to_string(int64_t(amount)); }
  std::string CurrencyAmount() const override { return std::to_string(hardCurrency); }
  double CoinsPerSecond() const override { return coinsPerSecond; }
  // Only asks whether the amount is there. It takes nothing and notes nothing; SpendHardCurrency
  // does the taking.
  void PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock fail) override {
    if (agrees && amount <= hardCurrency) return DelegateUtils::SafeInvoke(done);
    DelegateUtils::SafeInvoke(fail);
  }
  // Neither adding nor spending hard currency looks at `agrees` or at the balance: with 5 in hand,
  // spending 8 leaves -3 and notes "SpendHardCurrency 8".
  void AddHardCurrency(int64_t amount) override { Change(hardCurrency, amount, "AddHardCurrency"); }
  void SpendHardCurrency(int64_t amount, PlaceOfSpendResources) override {
    Change(hardCurrency, -amount, "SpendHardCurrency");
  }
  // A refusal shows in the returned value alone: there is no note and no currency event.
  bool AddSoftCurrency(int64_t amount) override {
    if (agrees) Change(softCurrency, amount, "AddSoftCurrency");
    return agrees;
  }

  engine::Json GenerateAdditionalDataForCreateClan() override { return engine::Json::Object(); }
  std::string ClanJoinToken() const override { return clanJoinToken; }
  void UpdateClanJoinToken(std::string token) override { clanJoinToken = std::move(token); }
  std::vector<GameResource> CreateResourceList() override { return resources; }
  void GetInGameResourceDependInfo(int32_t, int64_t, int32_t,
                                   Block<Resources::ResourceDependInfo> done) override {
    DelegateUtils::SafeInvoke(done, Resources::ResourceDependInfo());
  }
  using IGameAdapter::IsAvailableResource;
  // The using line above keeps the base's other overloads visible, which this override would hide.
  bool IsAvailableResource(int32_t, int64_t) const override { return agrees; }
  double GetCurrentAmountOfResources(const GameResource& resource) const override {
    return Amount(resource.type, resource.id);
  }
  double GetRequestingAmountOfResources(const GameResource&) const override { return 1; }
  // Goes by the stock alone; `agrees` has its say in AddResource.
  bool CanSpendResource(int32_t type, int64_t id, double amount) const override {
    return Amount(type, id) >= amount;
  }
  bool AddResource(int32_t type, int64_t id, double amount) override {
    if (agrees) amounts[{type, id}] += amount;
    return agrees;
  }
  // The check comes first, so a short stock stays untouched. With 5 in stock, spending 3 leaves 2,
  // while spending 6 returns false. With `agrees` off it returns false as well, from AddResource.
  bool SpendResource(int32_t type, int64_t id, double amount) override {
    return CanSpendResource(type, id, amount) && AddResource(type, id, -amount);
  }
  void GiveClanBattleReward(int32_t position) override { Note("GiveClanBattleReward", position); }
  void GiveClanTopReward(int32_t position) override { Note("GiveClanTopReward", position); }
  void LeagueTakeReward(int32_t number) override { Note("LeagueTakeReward", number); }

  Adapters::ActiveBadge ActiveBadge() const override { return activeBadge; }
  void SetActiveBadge(Adapters::ActiveBadge badge) override { activeBadge = std::move(badge); }
  std::vector<PlayerBadge> UnlockedBadges() const override { return badges; }
  void SetUnlockedBadges(std::vector<PlayerBadge> all) override { badges = std::move(all); }
  // This game has no badge configuration, so code that asks for one gets null.
  const IBadgeConfigurationRepository* PlayerBadgesConfig() const override { return nullptr; }
  const IBadgeConfigurationRepository* ClanBadgesConfig() const override { return nullptr; }

  void ShowEventScreen(int32_t eventId) override { Note("ShowEventScreen", eventId); }
  // Type 2 and place 1 are noted as "TakeEventReward 2 1". There is no way to refuse: `done` is
  // invoked whatever `agrees` says.
  void TakeEventReward(int32_t type, int32_t place, engine::Json, Block<> done) override {
    Note("TakeEventReward " + std::to_string(type), place);
    DelegateUtils::SafeInvoke(done);
  }
  bool CheckCanBattle(int32_t, int64_t, const engine::Json&) const override { return agrees; }
  void TakeBattlePassReward(int32_t, const BattlePassRewardInfo& reward) override {
    Note("TakeBattlePassReward", reward.Id);
  }
  // With `agrees` off the answer is another type of reward, not a refusal.
  BattlePassRewardType CanTakeBattlePassReward(int32_t, const BattlePassLevelInfo&) const override {
    return agrees ? BattlePassRewardType::Base : BattlePassRewardType::Alternative;
  }
  void PurchaseBattlePass(int32_t id, Block<> done, FailBlock fail) override {
    Answer("PurchaseBattlePass " + std::to_string(id), done, fail);
  }
  void StartBattlePassBattle(int32_t id) override { Note("StartBattlePassBattle", id); }
  bool CanTakeDailyLoginMainReward(int32_t) const override { return agrees; }
  void TakeDailyLoginReward(const DailyLoginRewardInfo& reward) override {
    Note("TakeDailyLoginReward", reward.Id);
  }

  // Answer takes a callback without arguments, so a lambda wraps `done` and hands it a default
  // result. It captures a copy of `done`. ShowInterstitial and PurchaseShopItem do the same.
  void ShowRewarded(Block<AdsShowResult> done, FailBlock fail) override {
    Answer(
        "ShowRewarded", [done] { DelegateUtils::SafeInvoke(done, AdsShowResult()); }, fail);
  }
  void ShowInterstitial(Block<AdsShowResult> done, FailBlock fail) override {
    Answer(
        "ShowInterstitial", [done] { DelegateUtils::SafeInvoke(done, AdsShowResult()); }, fail);
  }
  void ShowAds(Block<> done, FailBlock fail) override { Answer("ShowAds", done, fail); }
  void GiveRateReward(int64_t amount) override { Note("GiveRateReward", amount); }
  void PurchaseShopItem(Block<PELX::PELXPurchaseResult> done, FailBlock fail) override {
    Answer(
        "PurchaseShopItem", [done] { DelegateUtils::SafeInvoke(done, PELX::PELXPurchaseResult()); }, fail);
  }
  engine::Json GetDebugModeData() const override { return {}; }

 private:
  // Looks up with find, as operator[] would add an entry and cannot be used in a const method.
  double Amount(int32_t type, int64_t id) const {
    auto at = amounts.find({type, id});
    return at == amounts.end() ? 0 : at->second;
  }
  void Note(std::string call) { calls.push_back(std::move(call)); }
  void Note(const std::string& call, int64_t number) { Note(call + " " + std::to_string(number)); }
  // The balance and the note are in place before the event is raised, so listeners see the new
  // state. The note has the amount without its sign; the name of the call tells the direction.
  void Change(int64_t& currency, int64_t by, const std::string& call) {
    currency += by;
    Note(call, std::abs(by));
    currencyChanged.Raise();
  }
  // Notes the call before it chooses a callback, so refused calls are recorded too, and a callback
  // that reads `calls` finds its own call there.
  void Answer(std::string call, const Block<>& done, const FailBlock& fail) {
    Note(std::move(call));
    if (agrees) return DelegateUtils::SafeInvoke(done);
    DelegateUtils::SafeInvoke(fail);
  }
  engine::EventSource<> currencyChanged;
};

}  // namespace Tovaru::GameCore::Adapters
