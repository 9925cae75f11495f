/*
 * Turns a quest's tasks into text, a mean progress and reward cells for a screen. The GetRewards
 * that takes a token waits for the cells' assets, gives back the earlier cells and has
 * SpawnRewards fill new ones from the plain GetRewards. Cells in use are held in spawnedRewards
 * until ReleaseRewards empties it.
 */
#include "game/quests/view/quest_view_model.h"

#include "foundation/base/amounts.h"
#include "foundation/base/di.h"
#include "game/core/asset_config.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/ui_config.h"
#include "game/quests/view/events_config.h"

namespace Tovaru::Game::Quests {

const BaseReward* ShownOf(const std::vector<RewardPtr>& rewards) {
  const BaseReward* shown = nullptr;
  for (const RewardPtr& each : rewards) {
    if (CurrencyOf(each.get()) || !CurrencyOf(shown)) shown = each.get();
  }
  return shown;
}

std::string QuestViewModel::GetDescription() const {
  std::string lines;
  for (const auto& task : quest.Tasks().Triggers()) lines += task->GetDescription() + "\n";
  return lines;
}

std::string QuestViewModel::GetProgressText() const {
  std::string lines;
  for (const auto& task : quest.Tasks().Triggers()) lines += task->GetProgressText() + "\n";
  return lines;
}

float QuestViewModel::GetProgress() const {
  const auto& tasks = quest.Tasks().Triggers();
  float sum = 0;
  for (const auto& task : tasks) sum += task->GetProgress();
  // Tasks at 1 and 0.5 give 1.5 / 2 = 0.75. A quest without tasks answers 0, which also avoids a
  // division by zero.
  return tasks.empty() ? 0 : std::clamp(sum / float(tasks.size()), 0.f, 1.f);
}

std::vector<RewardPtr> QuestViewModel::GetRewards() const {
  const auto lastPhase = quest.GetMaxPhaseTasks();
  if (!lastPhase) return {};
  int32_t level = 0;
  // The highest level among the tasks picks the rewards: levels 2 and 5 give 5. Without tasks it
  // stays 0.
  for (const auto& task : quest.Tasks().Triggers()) level = std::max(level, task->Level());
  return quest.Reward().RewardsOfPhase(level, *lastPhase);
}

engine::Task<std::vector<IRewardItem*>> QuestViewModel::GetRewards(engine::CancelToken token) {
  const engine::Ref<QuestViewModel> self = this;
  co_await AssetConfig<EventsConfig>().rewardsConfig.Preload();
  // The model may be destroyed during the preload, so this comes before a member is touched.
  if (!self) co_return {};
  // Comes before the token check, so a cancelled call still gives back the earlier cells.
  ReleaseRewards();
  if (token.IsCancelled()) co_return {};
  co_return SpawnRewards();
}

std::vector<IRewardItem*> QuestViewModel::SpawnRewards() {
  std::vector<IRewardItem*> items;
  for (const RewardPtr& reward : GetRewards()) {
    const auto* money = dynamic_cast<const CurrencyReward*>(reward.get());
    if (!money) throw std::runtime_error("Не поддерживается тип награды");
    IRewardItem* item =
        AssetConfig<EventsConfig>().rewardsConfig.GetInstance(RewardsConfig::RewardType::Currency);
    if (!item) continue;
    // Noted before Init, so that ReleaseRewards still finds this cell if a later reward throws.
    spawnedRewards.emplace_back(&item->SceneComponent().GetObject());
    const CurrencyView* view = AssetConfig<UiConfig>().currenciesConfig.GetCurrencyView(money->currency);
    item->Init(view ? view->icon : Picture(), Utils::AmountUtils::ToPrettyString(money->amount));
    items.push_back(item);
  }
  return items;
}

void QuestViewModel::ReleaseRewards() {
  // The list is emptied first, so a second call finds nothing to release twice.
  for (const auto& object : std::exchange(spawnedRewards, {})) {
    if (object) RewardsConfig::Release(*object->Find<IRewardItem>());
  }
}

}  // namespace Tovaru::Game::Quests
