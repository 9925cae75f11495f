/*
 * Answers what quests ask by reading the current state of the storyline, heroes, upgrades, labs,
 * battle and shop, and passes rewards and reports on to the game. What is unknown comes back as
 * nullopt, -1, 0 or an empty key, so that callers need no checks of their own against the
 * configuration. The counts of upgrades left are built on PropertyLevels through LevelsLeft, and
 * the names of groups and categories on the view configuration.
 */
#include "game/quests/game_host.h"

#include "framework/time/time_module.h"
#include "game/api/battle.h"
#include "game/api/lab_levels.h"
#include "game/core/asset_config.h"
#include "game/core/time_manager.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/heroes/heroes_state.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/meta/view_config/ui_config.h"
#include "game/quests/model/quest_host.h"

namespace Tovaru::Game::Quests {

namespace {

// Keeps no copies of game state, only handles to the services, so two calls in a row may give
// different answers.
class GameHost final : public IQuestHost {
 public:
  int64_t TotalTime() const override { return The<Chronometer::TimeModule>().TotalTime(); }

  int32_t NextLocation() const override { return Storyline().GetNextLocation(); }
  // An index, not a count: ten locations give 9, and an empty storyline gives -1.
  int32_t LastLocation() const override { return int32_t(Storyline().Locations().size()) - 1; }
  int32_t LastPassedLocation(BattleType mode) const override {
    // None asks for the storyline's normal progress. Of the other modes only HardMode has an index
    // here.
    if (mode == BattleType::None) return Storyline().LastPassedLocation();
    return mode == BattleType::HardMode ? Storyline().LastPassedHardLocationIndex() : -1;
  }
  int32_t HellWaveRecord() const override { return hellMode->WaveRecord(); }
  bool IsAvailableBattleMode(BattleType mode) const override { return Storyline().IsOpen(mode); }
  bool IsBattle() const override { return battles && battles->IsBattle(); }
  std::optional<int32_t> BattleLocation() const override {
    // No battle info gives nullopt, which keeps it apart from a battle at location 0.
    const BattleProgress* battle = game->GetBattleInfo();
    return battle ? std::optional(battle->currentLocation) : std::nullopt;
  }

  int32_t BestHeroLevel() const override {
    // Stays 0 when no hero is open.
    int32_t best = 0;
    for (const HeroSaveData& hero : heroes->HeroesOpen()) best = std::max(best, hero.level);
    return best;
  }
  std::optional<Levels> PropertyLevels(const UnitPropertyKey& key) const override {
    const auto property = meta->PropertiesInfo()->Find(key);
    return property ? std::optional(Levels{property->Level(), property->MaxLevel()}) : std::nullopt;
  }
  std::vector<int32_t> LevelsLeftOfEachProperty() const override {
    std::vector<int32_t> left;
    // A finished property adds a 0 rather than being left out, so the list has one entry for each
    // property.
    for (const auto& [key, property] : meta->PropertiesInfo()->Properties()) left.push_back(LevelsLeft(key));
    return left;
  }
  std::optional<int32_t> LevelsLeftInCategory(const UnitPropertyCategoryKey& category) const override {
    // Begins as none and becomes a number at the first property. A category whose properties are
    // at their maximum thus gives 0, while one that is unknown or has no properties gives nullopt.
    std::optional<int32_t> left;
    for (const UnitPropertyGroup& group : GroupsOf(category)) {
      for (const UnitPropertyKey& key : group.properties) left = left.value_or(0) + LevelsLeft(key);
    }
    return left;
  }
  int32_t LevelsLeftInLabs() const override { return labs ? labs->LevelsLeftToResearch() : 0; }
  bool IsOpenGroup(const UnitPropertyCategoryKey& category, const std::string& group) const override {
    return meta->CategoriesInfo().IsOpenGroup(category, group);
  }

  LocalizeKey PropertyName(const UnitPropertyKey& key) const override {
    const UnitPropertyView* view = meta->PropertiesConfig().FindProperty(key);
    return view ? view->NameKey() : "";
  }
  LocalizeKey CategoryName(const UnitPropertyCategoryKey& category) const override {
    // The test for a negative tab must come before the cast to size_t, which would turn -1 into a
    // huge index.
    const int32_t tab = CastleTabOf(category);
    return tab < 0 ? LocalizeKey() : CastleTabs()[size_t(tab)].nameKey;
  }
  LocalizeKey GroupName(const UnitPropertyCategoryKey& category, const std::string& id) const override {
    // Only the groups of this category are searched, so a group of the same id elsewhere is not
    // found.
    for (const UnitPropertyGroup& group : GroupsOf(category)) {
      if (group.id == id) return group.Name();
    }
    return {};
  }

  UnitPropertyCategoryKey CategoryOf(const UnitPropertyKey& key) const override {
    return meta->CategoriesInfo().GetPropertyCategoryKey(key);
  }
  int32_t CastleTabOf(const UnitPropertyCategoryKey& category) const override {
    // An empty category is turned away first, as it would match a tab whose own key is empty.
    const auto* tab =
        category.IsEmpty() ? nullptr : FindBy(CastleTabs(), &PropertyTabViewConfig::categoryKey, category);
    // The distance from the start of the list is the index: the third tab gives 2. This needs
    // CastleTabs to return a reference to the same list at both calls, not a copy.
    return tab ? int32_t(tab - CastleTabs().data()) : -1;
  }
  bool IsFreeAdRewardOnOffer() const override {
    // Both the pointer to the entry and the reward in it may be null, and either means that
    // nothing is on offer.
    const auto* gift = The<ShopState>().Free().ActiveRewards().Find(FreeRewardType::Ads);
    return gift && *gift && !(*gift)->IsTakeReward();
  }

  void TakeReward(const BaseReward& reward) override {
    ShowIfChest(The<RewardsManager>().TakeReward(reward));
  }
  engine::Subscription PayLate() override { return The<LateRewards>().Give(); }
  void TellPaidLate(const RewardPtr& reward) override { The<LateRewards>().Add(reward); }
  void ReportQuestComplete(const std::string& description) override {
    // Without an analytics manager the report is dropped and the quest goes on.
    if (auto* analytics = FindThe<AnalyticsManager>()) analytics->ReportQuestComplete(description);
  }

 private:
  const StorylineState& Storyline() const { return activities->Storyline(); }
  static const std::vector<PropertyTabViewConfig>& CastleTabs() {
    return AssetConfig<UiConfig>().tabsConfig.tabs;
  }
  int32_t LevelsLeft(const UnitPropertyKey& key) const {
    const auto levels = PropertyLevels(key);
    // Level 12 of a maximum of 10 counts as 0 and not as -2, which would lower the sum for a
    // category. An unknown property counts as 0 too.
    return levels ? std::max(0, levels->max - levels->current) : 0;
  }
  std::span<const UnitPropertyGroup> GroupsOf(const UnitPropertyCategoryKey& key) const {
    const UnitPropertyCategory* category = meta->PropertiesConfig().FindCategory(key);
    // The span points into the configuration and copies nothing, so it must not outlive it.
    return category ? category->groups : std::span<const UnitPropertyGroup>();
  }

  LazyInject<IGameState> game;
  LazyInject<ActivitiesState> activities;
  LazyInject<HellModeState> hellMode;
  LazyInject<HeroesState> heroes;
  LazyInject<MetaState> meta;
  LazyInject<IBattleManager> battles;
  LazyInject<ILabLevels> labs;
};

}  // namespace

std::unique_ptr<IQuestHost> MakeGameHost() { return std::make_unique<GameHost>(); }

}  // namespace Tovaru::Game::Quests
