/*
 * Plays the part of ads, analytics, battle passes, offers and roulette, so that tests can drive
 * them and read what the game asked for. What the game reports is noted in public fields such as
 * reports, offerEvents, points and paidSpins. In the other direction, a test sets hasAd, passItems
 * or the fields of a pass to decide the answers. Nothing moves by itself: an ad ends when the test
 * calls its stored callbacks, and the seconds of a pass do not run down.
 */
#pragma once
#include "framework/backend/shop/shop_item.h"
#include "framework/core/analytics_events.h"
#include "framework/core/feature.h"
#include "framework/core/offer_events.h"
#include "framework/core/rewarded_ads.h"
#include "framework/core/roulette.h"
#include "framework/meta/passes/pass_instance.h"

namespace Tovaru::Game {

// A pass that runs when the test says so, and only notes its points.
struct FakeBattlePass final : GameCore::Features::BattlePass::BattlePassInstance {
  using StageConfig = GameCore::Features::BattlePass::StageConfig;

  explicit FakeBattlePass(int32_t id) : BattlePassInstance({.id = id}, nobody) {}

  bool IsBattlePassStarted() const override { return isStarted; }
  int64_t GetSecondsToEnd() const override {
    // A pass that is not started has no time left: 60 gives 0, while -5 stays -5.
    return isStarted ? secondsLeft : std::min<int64_t>(secondsLeft, 0);
  }
  void DebugAddTime(int64_t seconds) override { secondsLeft += seconds; }
  void TriggerBattlePass() override { Set(true); }
  void AddPoints(int32_t more) override { points.push_back(more); }
  // The span looks into stages, so a test that grows the vector can leave spans taken earlier
  // invalid.
  std::span<const StageConfig> GetStagesList() const override { return stages; }
  bool CheckRewardTaken(const GameCore::BattlePassLevelInfo& info) const override {
    // Level and track must both match: a taken (3, false) says nothing about the paid reward of
    // level 3.
    return std::count(taken.begin(), taken.end(), std::pair(info.Level, info.IsPaid)) > 0;
  }
  void Set(bool started) {
    isStarted = started;
    // Raised after the flag is set, so listeners that ask get the new answer. It is raised even
    // when the flag stays the same.
    changed.Raise();
  }

  GameCore::Features::BattlePass::PassServices nobody;
  int64_t secondsLeft = 60;
  bool isStarted = false;
  std::vector<int32_t> points;
  std::vector<StageConfig> stages;
  std::vector<std::pair<int32_t, bool>> taken;  // levels, and whether on the paid track
};

// The framework's features that the game's rules talk to, in one. It remembers what it is told.
struct FakeLiveOps final : GameCore::Feature,
                           GameCore::Features::Ads::IRewardedAds,
                           GameCore::Features::Analytics::IAnalyticsEvents,
                           GameCore::Features::BattlePass::IBattlePasses,
                           GameCore::Features::Offers::IOfferEvents,
                           GameCore::Features::Roulette::IRoulette {
  using TriggerEvent = GameCore::Features::Offers::OfferTriggerEvent;
  using LifetimeEvent = GameCore::Features::Offers::OfferLifetimeEvent;
  FakeLiveOps() : Feature(GameCore::FeatureDependencyType::Offers, "Live Ops") {}

  // ---- Ads: the test ends the one that is shown ----
  bool IsRewardedAdsAvailable() const override { return hasAd; }
  void ShowRewarded(GameCore::Features::Ads::RewardedCallbacks callbacks, const std::string&) override {
    // There is room for one ad, so a second call replaces the callbacks of the first.
    ad = std::move(callbacks);
  }
  bool hasAd = true;
  GameCore::Features::Ads::RewardedCallbacks ad;

  // ---- Analytics ----
  engine::Json CreateDictionaryParameters(bool) const override { return engine::Json::Object(); }
  void SendEvent(const std::string& name, const engine::Json& parameters) override {
    reports.push_back(name + " " + parameters.Write());
  }
  std::vector<std::string> reports;  // upgrade_slot {"slot_index":0,"lvl":2}

  // ---- Battle passes ----
  std::vector<GameCore::Features::BattlePass::IBattlePassInstance*> Instances() const override {
    // Indices 0 to 2 hold the ids 1 to 3. The array is mutable so that this const method can hand
    // out pointers through which the passes change.
    return {&passes[0], &passes[1], &passes[2]};
  }
  std::vector<PELX::PELXShopItem*> ShopItems() const override { return passItems; }
  mutable FakeBattlePass passes[3]{FakeBattlePass(1), FakeBattlePass(2), FakeBattlePass(3)};
  std::vector<PELX::PELXShopItem*> passItems;

  // ---- Offers ----
  void RegisterTriggerEvent(const TriggerEvent& event) override { offerEvents.emplace_back(typeid(event)); }
  void RegisterLifetimeEvent(const LifetimeEvent& event) override { offerEvents.emplace_back(typeid(event)); }
  void RefreshActivations() override { ++refreshes; }
  template <class Event>
  auto CountEvents() const {
    // Trigger and lifetime events share one list, and this counts those whose noted type is
    // exactly Event.
    return std::count(offerEvents.begin(), offerEvents.end(), std::type_index(typeid(Event)));
  }
  std::vector<std::type_index> offerEvents;
  int refreshes = 0;

  // ---- Roulette ----
  int64_t RecoveryAdsTime() const override { return 600; }
  int32_t AmountSpinForAds() const override { return 3; }
  void TriggerRoulette(int32_t id, int64_t, int64_t) override { season = id; }
  int32_t GetSpinPrice() const override { return 25; }
  // Counts the spin without asking for the price.
  void IncreaseSpinCount() override { ++paidSpins; }
  int32_t season = 0, paidSpins = 0;

 protected:
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions, GameCore::IFeatureStorage&) override {
    // Ready at once, with a default result, so starting the features does not wait for this one.
    co_return {};
  }
};

}  // namespace Tovaru::Game
