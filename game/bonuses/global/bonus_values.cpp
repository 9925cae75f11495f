/*
 * Answers what a row on the bonus screen shows: price, percent, time and state. The systems set
 * the level, and with it the view model looks up the tasks that hold these values; later questions
 * read the tasks directly, so the time is current whenever it is asked for. The component at the
 * end ties such a view model to an entity when the content asks for it.
 */
#include "game/bonuses/global/bonus_values.h"

#include "engine/core/format.h"
#include "framework/localization/countdown_text.h"
#include "game/bonuses/declare.h"
#include "game/bonuses/global/bonus_conditions.h"
#include "game/bonuses/global/bonus_info.h"
#include "game/bonuses/global/bonus_rewards.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game::Blueprints {
namespace {

class BonusPropertyValuesView final : public IBonusValuesViewModel {
 public:
  BonusPropertyValuesView(Entity entity, std::shared_ptr<const GBonusInfo> bonus)
      : entity(entity), bonus(std::move(bonus)) {}

  bool IsMaxLevel() const override { return !level || *level >= bonus->MaxLevelUpgrades(); }
  bool IsAvailablePay() const override {
    // Without a timer the progress is 0, so such a bonus can be paid for whenever the money is
    // there.
    return purchase && wallet && wallet->CanBuy(purchase->GetPrice()) && ProgressPercent() <= 0;
  }
  bool IsCurrentActive() const override {
    // An open bonus whose level conditions fail gives nothing and is not active.
    return entity.Has<GBonusOpenTag>() && entity.Has<GBonusRewardApplyTag>();
  }
  std::optional<int32_t> CurrentLevel() const override { return level; }
  std::string CurrentValue() const override {
    // The sign is dropped: 50 and -50 both give "50%".
    return reward ? engine::Format("{0}%", std::abs(reward->PercentApply())) : "";
  }
  float ProgressPercent() const override { return timer ? timer->Percent() : 0; }
  std::optional<float> TimeFullOriginal() const override {
    return timer ? std::optional(float(timer->TimeOriginal())) : std::nullopt;
  }
  std::string TimeRemainder() const override {
    return timer ? GameCore::CountdownText(double(timer->TimeLeft())) : "";
  }
  std::optional<Price> PriceCurrentLevel() const override {
    return purchase ? std::optional(purchase->GetPrice()) : std::nullopt;
  }
  std::string TitleBonusKey() const override { return entity.IsAlive() ? bonus->Data().title : ""; }

  // An empty or negative level is stored, but the tasks found for an earlier level stay.
  void SetCurrentLevel(std::optional<int32_t> next) override {
    level = next;
    if (!level || *level < 0) return;
    purchase = bonus->GetConditionOpenLvl<PurchaseBonusConditionTask>(*level);
    reward = bonus->GetUpgradeLevelTask<AllCurrencyGBonusTask>(*level);
    // The timer belongs to the whole bonus, so it is the same for each level.
    timer = bonus->GetCancelCondition<TimerBonusConditionTask>();
  }

 private:
  Entity entity;
  // Shared, because the task pointers below point into it.
  std::shared_ptr<const GBonusInfo> bonus;
  std::optional<int32_t> level;
  const PurchaseBonusConditionTask* purchase = nullptr;
  const AllCurrencyGBonusTask* reward = nullptr;
  const TimerBonusConditionTask* timer = nullptr;
  LazyInject<MetaCurrencyManager> wallet;
};

// Shows a bonus that costs money and runs for some time.
struct BonusPayTimerSoftViewComponent final : BonusBlueprintComponent {
  void Create(Entity bonus, std::shared_ptr<const GBonusInfo> info) const override {
    bonus.Replace(BonusViewValuesModel{std::make_shared<BonusPropertyValuesView>(bonus, std::move(info))});
  }
};

}  // namespace

void DeclareBonusViews() {
  // The name is the "type" that content writes in its "components".
  The<engine::TypeTable<BonusBlueprintComponent>>().Add<BonusPayTimerSoftViewComponent>("PayTimerView");
}

}  // namespace Tovaru::Game::Blueprints
