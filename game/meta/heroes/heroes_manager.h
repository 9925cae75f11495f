#pragma once
#include "game/meta/currencies/purchase.h"
#include "game/meta/heroes/heroes_state.h"

namespace Tovaru::Game {

namespace Blueprints {
struct BlueprintsConfig;
}
struct MainConfig;
class AnalyticsManager;
class MetaCurrencyManager;
class NewBoardManager;
class SlotsState;

// Heroes are opened by their first cards, and level up for more cards and gold.
class HeroesManager {
 public:
  HeroesManager(HeroesState& state, const SlotsState& slots, NewBoardManager& newBoard,
                AnalyticsManager& analytics, const MainConfig& config,
                const Blueprints::BlueprintsConfig* units);  // the units may be none
  // Pays gold for cards that heroes need no more since their levels have become cheaper. That cannot be
  // undone, so it waits for a start on which their tables are the newest.
  void PostInit(bool areTablesCurrent);

  HeroesState& State() const { return state; }
  const engine::Event<const std::string&>& OnUpdateHero() const { return updated; }  // a level up
  const engine::Event<const std::string&>& OnRemoveHero() const { return removed; }
  const engine::Event<>& OnOpenHero() const { return opened; }  // any hero has got cards, or is a gift
  const engine::Event<const std::string&>& OnAddedTemporaryHero() const;

  bool CheckOpenHero(const std::string& key) const { return state.IsOpen(key); }
  int32_t CountOpenHero() const { return int32_t(state.HeroesOpen().size()); }
  bool HeroIsSelect(const std::string& key) const;  // he is in a slot
  bool IsTemporaryHero(const std::string& key) const;
  int64_t GetEndTimeTemporaryHero(const std::string& key) const;  // game seconds, or -1
  HeroStats GetHeroState(const std::string& key) const;           // before the bonus of his slot
  std::optional<HeroSaveData> GetSaveDataHero(const std::string& key) const {
    return state.GetSaveDataHero(key);
  }
  const LevelUpgradeData* GetCurrentLvlUpgrade(const std::string& key) const {
    return state.GetCurrentLvlUpgrade(key);
  }
  const LevelUpgradeData* GetNextLvlUpgrade(const std::string& key) const {
    return state.GetNextLvlUpgrade(key);
  }

  PurchaseCheck CheckUpgradeHero(const std::string& key) const;
  bool UpgradeHero(const std::string& key);
  // Adds them. Returns the cards that he has no use for: the caller pays gold for them.
  int32_t SetCards(const std::string& key, int32_t count);
  void RaiseToLevel(const std::string& key, int32_t level);  // a gift, which also opens him
  double CalculateCardsToGold(const std::string& key, int32_t cards) const;

  // For those who are lent.
  void OpenHero(const std::string& key, int32_t level);
  void RemoveHero(const std::string& key);

 private:
  HeroStats GetUnitStats(const std::string& key) const;
  bool ExpectKnown(const std::string& key) const;

  HeroesState& state;
  const SlotsState& slots;
  NewBoardManager& newBoard;
  AnalyticsManager& analytics;
  const MainConfig& config;
  const Blueprints::BlueprintsConfig* units;
  LazyInject<MetaCurrencyManager> money;
  engine::EventSource<const std::string&> updated, removed;
  engine::EventSource<> opened;
};

}  // namespace Tovaru::Game
