/*
 * Answers what a screen asks about a laboratory. A view component puts a view model on the entity;
 * the systems then set its current and next level, and from these it picks the purchase and timer
 * tasks that know price and time. The rest is read from the entity's tags and the laboratory's
 * info at the moment of the question, so a change there needs no refresh here.
 */
#include "game/bonuses/labs/lab_values.h"

#include "foundation/base/amounts.h"
#include "game/bonuses/declare.h"
#include "game/bonuses/labs/lab_conditions.h"
#include "game/bonuses/labs/lab_info.h"
#include "game/bonuses/labs/lab_rewards.h"
#include "game/bonuses/labs/random_upgrade_timers.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/view_config/time_texts.h"

namespace Tovaru::Game {

namespace Blueprints {
namespace {

// How a laboratory is shown. Its kinds differ in what a level is worth.
struct LabViewComponent : LabBlueprintComponent {
  void Create(Entity lab, std::shared_ptr<const LabInfo> info) const final;
  virtual std::string ValueOf(const LabInfo& lab, int32_t level) const = 0;  // also of one that there is not

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("nameKey", self.nameKey);
    field("descriptionKey", self.descriptionKey);
    field("spentKey", self.spentKey);
  }

  AddressableSprites::AddressableSprite icon;
  LocalizeKey nameKey, descriptionKey;
  LocalizeKey spentKey;  // the description once it has nothing left to give
};

// Shows by how many percent each level makes a property better.
struct LabUnitPropertyViewComponent final : LabViewComponent {
  std::string ValueOf(const LabInfo& lab, int32_t level) const override {
    const auto* reward = lab.GetUpgradeLevelTask<UnitPropertyUpgradeLabTask>(level);
    // Both -10 and 10 read "10%", and a level without this reward reads "0%".
    return Utils::AmountUtils::ToPrettyString(reward ? std::abs(reward->UpgradePercent()) : 0) + "%";
  }
};

// Shows how often a level raises a property by chance.
struct LabRandomUnitPropertyViewComponent final : LabViewComponent {
  std::string ValueOf(const LabInfo& lab, int32_t level) const override {
    const auto* trigger = lab.GetTriggerActivateLevelTask<TimerLabRandomUpgradesTrigger>(level);
    return trigger ? DurationText(trigger->TimeInterval()) : "–";
  }
};

// The purchase and timer pointers lead into the laboratory, which the shared pointer keeps alive.
// The look is a plain reference, so the view component has to outlive this object.
class LabValuesView final : public ILabValuesViewModel {
 public:
  LabValuesView(const LabViewComponent& look, Entity entity, std::shared_ptr<const LabInfo> lab)
      : look(look), entity(entity), lab(std::move(lab)) {}

  bool IsLockedNextLearnDefault() const override { return entity.Has<LabLockedLearnTag>(); }
  // A running research keeps this false even when no level is left to count, so NextValue can
  // still answer.
  bool IsMaxLevel() const override { return !currentLevel || (lab->LevelsLeft() == 0 && !IsLearn()); }
  bool IsAvailableUpgrade() const override {
    // The task knows the price, and LabPay on the entity shows that the offer stands now; one
    // without the other is not enough.
    return purchase && entity.Has<LabPay>() && lab->LevelsLeft() > 0 && wallet &&
           wallet->CanBuy(purchase->GetPrice());
  }
  bool IsAvailableAcceleration() const override { return timer && timer->IsAvailableAcceleration(); }
  bool IsLearn() const override { return entity.Has<LabTimerProgressTag>(); }
  std::optional<int32_t> CurrentLevel() const override { return currentLevel; }
  std::string CurrentValue() const override {
    // Before a level is known this asks for level -1, which is shown like a level without a
    // reward.
    return lab->IsSpent() ? "" : look.ValueOf(*lab, currentLevel.value_or(-1));
  }
  std::string NextValue() const override {
    return IsMaxLevel() || !nextLevel ? "" : look.ValueOf(*lab, *nextLevel);
  }
  // The timer task is known before its research starts, so the tag decides whether there is
  // progress to show.
  float ProgressNext() const override { return timer && IsLearn() ? timer->Percent() : 0; }
  int64_t SecondsLeft() const override { return timer && IsLearn() ? timer->TimeLeft() : 0; }
  std::optional<float> TimeUpgradeNext() const override {
    return timer ? std::optional(float(timer->TimeOriginal())) : std::nullopt;
  }
  std::optional<Price> PriceNextLevel() const override {
    return purchase ? std::optional(purchase->GetPrice()) : std::nullopt;
  }
  Price PriceAcceleration() const override { return timer ? timer->PriceAcceleration() : Price(); }

  std::string NameKey() const override {
    // Without a name of its own it shows the title from the laboratory's data.
    return look.nameKey.IsEmpty() ? TitleLabKey() : look.nameKey.Text();
  }
  std::string DescriptionKey() const override { return lab->IsSpent() ? look.spentKey : look.descriptionKey; }
  std::string TitleLabKey() const override { return entity.IsAlive() ? lab->Data().title : ""; }
  AddressableSprites::AddressableSprite Icon() const override { return look.icon; }

  void SetCurrentLevel(std::optional<int32_t> level) override { ShowResearchOf(currentLevel = level); }
  void SetNextLevel(std::optional<int32_t> level) override { ShowResearchOf(nextLevel = level); }

 private:
  // No level, or a negative one, keeps the tasks as they are. With current -1 and next 0, the
  // first call changes nothing and the second picks the tasks of level 0. With current 3 and no
  // next, those of level 3 stay.
  void ShowResearchOf(std::optional<int32_t> level) {
    if (!level || *level < 0) return;
    purchase = lab->GetConditionOpenLvl<PurchaseLabConditionTask>(*level);
    timer = lab->GetConditionOpenLvl<TimerLabConditionTask>(*level);
  }

  const LabViewComponent& look;
  Entity entity;
  std::shared_ptr<const LabInfo> lab;
  std::optional<int32_t> currentLevel, nextLevel;
  const PurchaseLabConditionTask* purchase = nullptr;
  const TimerLabConditionTask* timer = nullptr;
  LazyInject<MetaCurrencyManager> wallet;
};

void LabViewComponent::Create(Entity lab, std::shared_ptr<const LabInfo> info) const {
  // A new model has no levels until the systems set them; until then IsMaxLevel is true and there
  // is no price.
  lab.Replace(LabViewValuesModel{std::make_shared<LabValuesView>(*this, lab, std::move(info))});
}

}  // namespace

// The texts are the names under which the table knows the two kinds of view.
void DeclareLabViews() {
  auto& views = The<engine::TypeTable<LabBlueprintComponent>>();
  views.Add<LabUnitPropertyViewComponent>("UnitPropertyView");
  views.Add<LabRandomUnitPropertyViewComponent>("RandomUnitPropertyView");
}

}  // namespace Blueprints

}  // namespace Tovaru::Game
