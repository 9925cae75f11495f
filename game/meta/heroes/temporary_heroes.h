#pragma once
#include "game/core/configs/heroes_config.h"
#include "game/core/configs/rewards.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

class HeroesManager;
class IBattleManager;
class ITimeManager;
class RewardsManager;
class SlotManager;

// Heroes that are lent to the player for a while. Time that he has no use for is paid as gold: that of a hero
// whom he owns or comes to own, and that of one who cannot be lent.
class HeroRewardsTemporaryInfo {
 public:
  explicit HeroRewardsTemporaryInfo(const HeroesConfig& config) : config(config) {}
  void Init();  // once all managers are there, as it may have to pay

  double AddHero(const TemporaryHeroReward& reward);  // the gold that is paid in his place
  void RemoveHero(const std::string& key, bool isRemoveHeroState);
  void EndLoan(const std::string& key);  // before a lent hero becomes the player's own, who starts over
  const engine::Event<const std::string&>& OnAddedHero() const { return added; }
  const engine::Event<double>& OnEndLoan() const { return ended; }  // the gold for the rest of its time

  bool ContainsCurrent(const std::string& key) const { return current->contains(key); }
  int64_t GetEndTime(const std::string& key) const;  // game seconds; -1 for one who is not lent
  // Chests give no cards of those who are lent, nor of those who can only be lent.
  std::vector<std::string> GetExcludeHeroForChestFilter() const;

  static void Fields(auto& self, auto& field) {
    field("rt_hrt_itms", self.current);
    field("rt_hrt_hstry", self.history);
  }

 private:
  struct Loan {
    int64_t endTime = 0;
    std::vector<RewardPtr> rewards;  // those that made and extended it

    static void Fields(auto& self, auto& field) {
      field("Item1", self.endTime);
      field("Item2", self.rewards);
    }
  };

  void Verify();
  void OnTick();
  double PayOut(const Loan& loan);  // in gold
  void Remember(const std::string& key);
  bool IsTemporaryType(const std::string& key) const;

  const HeroesConfig& config;
  InText<std::map<std::string, Loan>> current;
  InText<std::vector<std::string>> history;  // all whom the player has ever had
  LazyInject<HeroesManager> heroes;
  LazyInject<SlotManager> slots;
  LazyInject<RewardsManager> rewards;
  LazyInject<ITimeManager> time;
  LazyInject<IBattleManager> battles;
  engine::EventSource<const std::string&> added;
  engine::EventSource<double> ended;
  engine::Subscription ticks;
};

class RewardsTemporaryInfo final : public StateOf<RewardsTemporaryInfo, BaseSubState> {
 public:
  explicit RewardsTemporaryInfo(const HeroesConfig& config) : heroes(config) {}
  std::string Key() const override { return "rt_stt"; }
  HeroRewardsTemporaryInfo& Heroes() { return heroes; }

  static void Fields(auto& self, auto& field) { field("rt_hrt", self.heroes); }

 private:
  HeroRewardsTemporaryInfo heroes;
};

}  // namespace Tovaru::Game
