/*
 * Two actions for skills that deal with an amount of a currency: one lets it rise above the
 * invoker, the other books it as a skill reward of the battle. Neither does the other's work, so a
 * skill that should both pay and show needs both. They share a base that holds the amount from the
 * data and an optional replacement, which upgrades set and take back through the skill.
 */
#include "foundation/base/logger.h"
#include "game/battle/combat/skills/skill.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/warm_up.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/battle/flow/screen_containers.h"

namespace Tovaru::Game::Components {
namespace {

// An action with an amount of a currency, which an upgrade can replace.
template <class TAction>
class AmountAction : public ActionTask, public IChangeableByEffect {
 public:
  static void Fields(auto& self, auto& field) {
    field("value", self.originalValue);
    field("currencyType", self.type);
  }

  // The upgrade goes through the skill on the entity, and TAction tells the skill which kind of
  // action it is for. An entity without a skill is left as it is.
  void Upgrade(Entity entity, float value, bool isApplied) const {
    const auto* skill = entity.TryGet<Skill>();
    if (!skill) return;
    const ExactDataEntity data{entity, value};
    isApplied ? skill->ApplyActionExecuteEffect<TAction>(data)
              : skill->RemoveActionExecuteEffect<TAction>(data);
  }
  void ApplyEffect(const EffectData& data) override {
    // The pointer form of any_cast gives null for another type instead of throwing, and the amount
    // then stays as it was.
    const auto* exact = std::any_cast<ExactDataEntity>(&data);
    if (!exact) return DebugUtils::Error("AmountAction", "Not provided");
    upgradeValue = exact->value;
  }
  void RemoveEffect(const EffectData&) override { upgradeValue = -1; }

 protected:
  // Negative means no replacement, while zero is a real one. With 5 in the data, an effect of 8
  // gives 8, an effect of 0 gives 0, and removal gives 5 again.
  float Value() const { return upgradeValue >= 0 ? upgradeValue : originalValue; }
  CurrencyType type = CurrencyType::Soft;

 private:
  float originalValue = 0, upgradeValue = -1;
};

// Only shows the amount, above its unit.
class CreateRewardAlertAction final : public AmountAction<CreateRewardAlertAction> {
 public:
  bool Execute(Entity invoker, Entity, World&) override {
    const auto* position = invoker.TryGet<Position>();
    // Having nowhere to show the amount still counts as done.
    if (!rising || !position) return true;
    Earnings shown;
    shown.Add(type, Value());
    rising->CreateWorldPositionItem(shown, position->value + Vec3{0, 2.7f, 0}, false);
    return true;
  }

 private:
  LazyInject<IUnitsRewardContainer> rising;
};

// Enters the amount among what skills have earned in this battle.
class AddCurrencyAction final : public AmountAction<AddCurrencyAction> {
 public:
  static void Fields(auto& self, auto& field) {
    // The base's fields have to be named here too, since this Fields hides the one it inherits.
    AmountAction::Fields(self, field);
    field("rewardType", self.rewardType);
  }
  bool Execute(Entity, Entity, World& world) override {
    // Fails only without a battle manager. Outside a battle or during the warm-up it succeeds and
    // books nothing.
    if (!battle) return false;
    if (battle->IsBattle() && state->Info() && !IsWarmingUp(world))
      state->Info()->RewardInfo().AddSkillReward(rewardType, type, Value());
    return true;
  }

 private:
  EndBattleRewardType rewardType = EndBattleRewardType::Currency;
  LazyInject<IBattleManager> battle;
  LazyInject<BattleState> state;
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

void DeclareRewardActions() {
  using namespace Components;
  AddTask<CreateRewardAlertAction>("CreateRewardAlert");
  AddTask<AddCurrencyAction>("AddCurrency");
}

}  // namespace Tovaru::Game
