/*
 * Fills the reward list at the end of a battle from the result record. Init empties the old list
 * and rebuilds it: the ads offer, plain currencies, those earned by skills, then chests grouped by
 * tier. Listed items come from CreateItem, which remembers them so that ClearItems can give them
 * back later. Nothing is paid here.
 */
#include "game/battle/ui/end/reward_container.h"

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/localization/localization_feature.h"
#include "game/meta/chests/chests_manager.h"
#include "game/ui/kit/basics/piles.h"

namespace Tovaru::Game {

void RewardContainer::Init(const BattleResultInfo& earned, engine::Ref<TipsAnimationContainer> tips) {
  // Counts the entries in the record, including those that are then left out of the list as too
  // small or ignored.
  const auto logCount = [](const char* what, const auto& shown) {
    DebugUtils::Log("RewardContainer", engine::Format("{0} complete. count {1}", what,
                                                      std::distance(shown.begin(), shown.end())));
  };
  ClearItems();
  ShowAdsReward(earned.AdsCurrencies());
  logCount("ads item", earned.AdsCurrencies());
  ShowCurrencies(earned.Currencies(), EndBattleRewardType::Currency, tips);
  logCount("battle Rewards", earned.Currencies());
  for (const auto& [type, bySkills] : earned.SkillCurrencies()) ShowCurrencies(bySkills, type, tips);
  logCount("skill Rewards", earned.SkillCurrencies());
  ShowChests(earned.ChestTakeResults());
}

void RewardContainer::ClearItems() {
  // Goes first, because the click handlers hold plain pointers to the items released below.
  clicks.Clear();
  for (const auto& item : std::exchange(items, {})) {
    // An item that the views do not take back is destroyed here, so it does not stay in the list.
    if (item && !views->Release(*item)) item->SceneComponent().GetObject().Destroy();
  }
}

void RewardContainer::ShowAdsReward(const Earnings& offered) const {
  // An empty offer becomes an amount of 0, which hides the container below. Otherwise the first
  // entry is the one shown.
  const auto [currency, amount] = offered.IsEmpty() ? std::pair(CurrencyType(), 0.0) : *offered.begin();
  const bool isShown = engine::RoundHalfEven(amount, 2) > 0;
  adsContainer->SetActive(isShown);
  if (isShown && rewardAdsItem) rewardAdsItem->Init(PileOfMoney(currency, amount), RewardAmountText(amount));
}

void RewardContainer::ShowCurrencies(const Earnings& earned, EndBattleRewardType type,
                                     engine::Ref<TipsAnimationContainer> tips) {
  for (const auto& [currency, amount] : earned) {
    // Amounts that round to 0.00 are left out: 0.004 is skipped, while 0.006 counts as 0.01 and is
    // listed.
    if (engine::RoundHalfEven(amount, 2) == 0 || std::ranges::count(ignoredCurrencies, currency) > 0)
      continue;
    IRewardItem* item = CreateItem(type);
    if (!item) continue;
    item->Init(PileOfMoney(currency, amount), RewardAmountText(amount));
    // Just the items that can explain themselves get a click handler; the others are complete once
    // Init has run.
    const auto* explained = dynamic_cast<RewardTipsItem*>(item);
    if (!explained) continue;
    // The description is copied into the handler, so a later click needs no new lookup.
    clicks += explained->OnClick().Subscribe([tips, explained, key = views->Find(type)->description] {
      if (tips) tips->ShowUITips(GameCore::Localize(key.Text()), explained->TipsTarget(), true, 2);
    });
  }
}

void RewardContainer::ShowChests(const BattleResultInfo::Chests& chests) {
  std::vector<ChestTier> tiers;
  for (const auto& chest : chests) tiers.push_back(The<ChestsManager>().GetLocationChestTier(chest->chestId));
  while (!tiers.empty()) {
    // Copied on purpose: std::erase compares with its argument while it moves elements about, so a
    // reference to the front would change under it. Tiers A, B, A give A with a count of 2, then B
    // with 1; since each pass removes its tier entirely, the loop ends.
    const ChestTier tier = tiers.front();
    const size_t count = std::erase(tiers, tier);
    if (IRewardItem* item = CreateItem(EndBattleRewardType::Chest))
      item->Init(FindChestPicture(chestEntities, tier), engine::Format("×{0}", count));
  }
}

// Returns null, after logging an error, when there is no view for the type; callers then leave
// that reward out.
IRewardItem* RewardContainer::CreateItem(EndBattleRewardType type) {
  IRewardItem* item = views->GetInstance(type, *rootItems);
  if (item) {
    items.emplace_back(item);
  } else {
    DebugUtils::Error("RewardContainer", engine::Format("Can't create reward item {0}", type));
  }
  return item;
}

}  // namespace Tovaru::Game
