/*
 * Pays the player for dead enemies and completed waves, but only while the field is in its battle
 * phase. Two systems walk the enemies that are dead and still targets: one books their currencies,
 * the other rolls for drops to tap. The third answers wave events with the wave's own rewards and
 * the bonuses from upgrades. Booked amounts go through the shared CurrencyMultiplyManager, and
 * what is to be seen goes to the screen's containers, which may be absent.
 */
#include "engine/core/random.h"
#include "foundation/base/logger.h"
#include "game/api/quest_events.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/unit_reward.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/declare.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/battle/flow/rewards/currency_multiply_manager.h"
#include "game/battle/flow/screen_containers.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_manager.h"

namespace Tovaru::Game::Systems {
namespace {

// Those who fall behind the hub or behind the loading screen are worth nothing.
class RewardSystem : public System {
 protected:
  bool IsEarning() const { return state->Phase().Get() == FieldPhase::Battle; }

  LazyInject<BattleState> state;
  LazyInject<CurrencyMultiplyManager> multiplier;
  LazyInject<IUnitsRewardContainer> rising;
};

// Pays for each enemy in the frame of its death; afterwards it is no target any more.
class BattleRewardSystem final : public RewardSystem {
 public:
  std::string_view Name() const override { return "BattleRewardSystem"; }
  void Init() override { ListenTo(armyRequests); }
  // So that every record lists gold.
  void OnEntityAdded(Entity) override { multiplier->SetCurrency(CurrencyType::Soft, 0); }
  void Run() override {
    // Nothing here marks an enemy as paid. That it is paid once depends on NotTargetTag or Destroy
    // taking it out of the filter before the next Run.
    if (dying.IsEmpty() || !IsEarning()) return;
    for (auto enemy : dying) {
      Earnings paid;
      for (const UnitReward::Entry& each : enemy.Get<UnitReward>().rewards) {
        // An entry of 10 with a factor of 1.5 books and shows 15.
        const double amount =
            each.amount * multiplier->GetUpgradeFactor(KeyFor(each.currencyType), each.currencyType);
        multiplier->SetCurrency(each.currencyType, amount);
        paid.Add(each.currencyType, amount);
      }
      // One item holds all currencies of this enemy, so it comes after the loop over its entries.
      if (rising) rising->CreateWorldPositionItem(paid, enemy.Get<Position>().value, false);
    }
  }

 private:
  // Picks the property that raises this currency. A property that is not open, or a currency that
  // has none, gives the empty key, so the factor is asked for without an upgrade.
  UnitPropertyKey KeyFor(CurrencyType type) const {
    const UnitPropertyKey key = type == CurrencyType::Soft     ? UnitPropertyKeys::rewardUnitSoft
                                : type == CurrencyType::Battle ? UnitPropertyKeys::rewardUnitBattle
                                                               : UnitPropertyKey();
    return state->Info()->Progress().IsOpen(key) ? key : UnitPropertyKey();
  }

  Filter<AITag, DeadTag, UnitReward, Position> dying{Exclude<Components::Destroy, NotTargetTag>()};
  Filter<SpawnPlayerCycleTag> armyRequests;
};

// Rolls for each possible drop of each dying enemy on its own, so one enemy may leave several
// items or none. Nothing is booked here, as an item pays when it is tapped.
class TapRewardSystem final : public RewardSystem {
 public:
  std::string_view Name() const override { return "TapRewardSystem"; }
  void Run() override {
    if (dying.IsEmpty() || !drops || !IsEarning()) return;
    for (auto enemy : dying) {
      const auto& view = enemy.Get<UnitController>().view;
      // The view's place is preferred, as that is where the player sees the enemy; without a view
      // the position in the world has to do.
      const Vec3 position = view ? view->Position() : enemy.Get<Position>().value;
      for (const TapChanceData& drop : config->tapChances) {
        if (The<engine::Random>().Chance(drop.chance)) drops->CreateTapItem(drop, position);
      }
      // This and the tutorial's trigger follow each death, even when no roll has hit.
      drops->SetLastRewardPosition(position.Flat());
      if (tutorial) tutorial->StartTrigger(TutorialTriggerKey::DropTapCurrency);
    }
  }

 private:
  Filter<AITag, DeadTag, Position, UnitController> dying{Exclude<Components::Destroy, NotTargetTag>()};
  LazyInject<ITapRewardContainer> drops;
  LazyInject<BattleRewardConfig> config;
  LazyInject<TutorialManager> tutorial;
};

// Pays for each completed wave. The events are only read, so they must be gone by the next Run, or
// the wave would be paid again.
class WaveRewardSystem final : public RewardSystem {
 public:
  std::string_view Name() const override { return "WaveRewardSystem"; }
  void Run() override {
    if (events.IsEmpty() || !IsEarning()) return;
    for (auto event : events) PayWave(event.Get<WaveCompletedEvent>().waveIndex, *state->Info());
  }

 private:
  // Gathers what one wave has given, so that it is shown together once everything is paid.
  struct Shown {
    Earnings currencies;
    std::vector<RewardPtr> others;
  };

  void PayWave(int32_t index, BattleInfo& info) const {
    // With 10 waves, 0 to 9 are valid. The check comes before the index is turned into an unsigned
    // one.
    if (index < 0 || index >= std::ssize(info.Waves()))
      return DebugUtils::Error(Name(), engine::Format("Invalid wave index for rewarding: {0}", index));
    const WaveData& wave = info.Waves()[size_t(index)];
    Shown shown;
    for (const RewardPtr& reward : wave.rewards) Pay(reward, info, shown);
    // Asked before NoteBeatenWave below, so that this very win cannot influence the answer.
    if (info.Location().IsFirstPass(index)) {
      for (const RewardPtr& reward : wave.saveRewards) Pay(reward, info, shown);
    }
    // Bonuses from upgrades, on top of the wave's own rewards. Credit drops them when they come to
    // nothing.
    Credit(CurrencyType::Battle,
           multiplier->GetUpgradeValue(UnitPropertyKeys::rewardWaveBattle, CurrencyType::Battle), shown);
    Credit(CurrencyType::Soft,
           multiplier->GetUpgradeValue(UnitPropertyKeys::rewardWaveSoft, CurrencyType::Soft), shown);
    info.NoteBeatenWave(index);
    Show(shown);
  }

  // Plain currency goes into the record. All else is the player's at once.
  void Pay(const RewardPtr& reward, BattleInfo& info, Shown& shown) const {
    // The concrete type decides where a reward goes, and a kind that no branch names is passed
    // over. Plain currency is multiplied first, with the empty key because no single property
    // stands behind it.
    if (const auto* money = dynamic_cast<const CurrencyReward*>(reward.get())) {
      const double amount = money->amount * multiplier->GetUpgradeFactor({}, money->currency);
      // Keys go into the shop's storage at once, and the amount that the storage returns is what
      // gets booked and shown.
      Credit(money->currency, money->currency == CurrencyType::Keys ? TakeKeys(amount, info) : amount, shown);
    } else if (dynamic_cast<const SoftCurrencyReward*>(reward.get())) {
      const TakeResult result = rewards->TakeReward(reward);
      if (const auto* gold = std::get_if<SoftCurrencyTakeResult>(&result)) {
        // TakeReward has already given this gold, so it is reported to the quests and shown, but
        // does not go through Credit into the multiplier's account.
        if (quests) quests->OnEvent(CurrencyType::Soft, gold->amount);
        shown.currencies.Add(CurrencyType::Soft, gold->amount);
      }
    } else if (dynamic_cast<const ChestReward*>(reward.get())) {
      // A chest's content is kept with the battle's rewards and does not rise above the castle.
      const TakeResult result = rewards->TakeReward(reward);
      if (const auto* chest = std::get_if<ChestTakeResult>(&result))
        info.RewardInfo().AddChestReward(std::make_shared<ChestTakeResult>(*chest));
    } else if (dynamic_cast<const BattlePassExperienceReward*>(reward.get()) && info.IsAtFront()) {
      rewards->TakeReward(reward);
      shown.others.push_back(reward);
    }
  }

  double TakeKeys(double amount, const BattleInfo& info) const {
    // Away from the front no keys are stored, and Credit then ignores the zero.
    if (!info.IsAtFront()) return 0;
    // The clamp keeps the conversion defined, since a double outside the range of int32_t must not
    // be cast to it. Fractions are cut off: 2.7 becomes 2, and -1 becomes 0.
    return shop->KeysStorage().Add(
        int32_t(std::clamp<double>(amount, 0, std::numeric_limits<int32_t>::max())));
  }

  void Credit(CurrencyType type, double amount, Shown& shown) const {
    // Zero or less is neither booked nor shown.
    if (amount <= 0) return;
    multiplier->SetCurrency(type, amount);
    shown.currencies.Add(type, amount);
  }

  void Show(const Shown& shown) const {
    // The panel needs the rising container too, to turn the castle's place into a point on the
    // screen, so without the container nothing is shown at all.
    if (!rising) return;
    for (auto castle : castles) {
      const Vec3 above = castle.Get<Position>().value + Vec3{0, 2.5f, 0};
      rising->CreateWorldPositionItem(shown.currencies, above, false);
      rising->CreateWorldPositionItem(shown.others, above, true);
      if (!panel) continue;
      panel->StartView(shown.currencies, rising->WorldToScreenPoint(above));
      panel->StartView(shown.others, rising->WorldToScreenPoint(above));
    }
  }

  Filter<WaveCompletedEvent> events;
  Filter<MainCastleTag, Position> castles;
  LazyInject<RewardsManager> rewards;
  LazyInject<ShopState> shop;
  LazyInject<IRewardPanel> panel;
  LazyInject<ITakeBattleCurrencyEvents> quests;
};

}  // namespace
}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

void DeclareBattleRewards() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.Add<TapRewardSystem>("TapRewardSystem");
  systems.Add<BattleRewardSystem>("BattleRewardSystem");
  systems.Add<WaveRewardSystem>("WaveRewardSystem");
}

}  // namespace Tovaru::Game
