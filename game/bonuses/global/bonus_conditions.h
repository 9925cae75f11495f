#pragma once
#include "framework/time/time_module.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/bonuses/global/bonus_blueprint.h"
#include "game/bonuses/global/bonus_components.h"
#include "game/bonuses/levels/countdown.h"
#include "game/bonuses/levels/property_tasks.h"

namespace Tovaru::Game {
class ActivitiesState;
class GoldBonusState;
}  // namespace Tovaru::Game

// While a service that a condition needs is missing, it does not hold.
namespace Tovaru::Game::Blueprints {

// The player has opened the group of a property.
using UnitPropertyBonusConditionTask = UnitPropertyCondition<ConditionBonusTask>;

// The player has taken the extra reward.
class AdsViewConditionBonusTask final : public ConditionBonusTask, public SavedLatch {
 public:
  bool Check(Entity bonus) override;
  void Cancel(Entity) override { isComplete = false; }
};

// For sale on the entity until it is paid, while the conditions before it hold.
class PurchaseBonusConditionTask final : public ConditionBonusTask, public SavedLatch {
 public:
  const Price& GetPrice() const { return price; }
  void SetPaid() { isComplete = true; }
  void Reset(Entity bonus, Entity, World&) override { bonus.Remove<BonusPay>(); }
  bool Check(Entity bonus) override;
  void Cancel(Entity) override { isComplete = false; }

  static void Fields(auto& self, auto& field) {
    ConditionBonusTask::Fields(self, field);
    field("value", self.price.value, {.required = true, .min = 0});
    field("currencyType", self.price.currency);
  }

 private:
  Price price;
};

// It runs from its first check until the bonus is cancelled, whether it holds or not.
class RunningBonusCondition : public ConditionBonusTask {
 public:
  bool IsRunning() const { return isRunning; }
  bool Check(Entity) final {
    isRunning = true;
    return Holds();
  }
  void Cancel(Entity) final { isRunning = false; }

 private:
  virtual bool Holds() const = 0;
  bool isRunning = false;
};

// The gold bonus runs.
class GoldBonusConditionTask final : public RunningBonusCondition {
  bool Holds() const override;
  LazyInject<GoldBonusState> goldBonus;
};

// Only marks its level: whether the pass runs is asked by those who read the factor.
class GoldMadnessConditionTask final : public RunningBonusCondition {
  bool Holds() const override { return true; }
};

// Marks a level whose percent is a lasting benefit.
class BenefitBonusConditionTask final : public ConditionBonusTask {
 public:
  bool Check(Entity) override { return isActive; }

  static void Fields(auto& self, auto& field) {
    ConditionBonusTask::Fields(self, field);
    field("isActive", self.isActive);
  }

 private:
  bool isActive = false;
};

// Holds at a location: that of the battle, or else the one that the story plays next.
class LocationBonusConditionTask : public RunningBonusCondition {
 public:
  int32_t LocationIndex() const { return locationIndex; }

  static void Fields(auto& self, auto& field) {
    ConditionBonusTask::Fields(self, field);
    field("locationIndex", self.locationIndex, {.min = 0, .key = "locationIndexKey"});
  }

 protected:
  int32_t LocationInPlay() const;
  LazyInject<ActivitiesState> activities;

 private:
  bool Holds() const override;
  int32_t locationIndex = 0;
  LazyInject<IGameState> game;
};

// Holds at a location, once the player has fought often enough there.
class BattleCountBonusConditionTask final : public LocationBonusConditionTask {
 public:
  static void Fields(auto& self, auto& field) {
    LocationBonusConditionTask::Fields(self, field);
    field("battleCount", self.battleCount, {.min = 0, .key = "battleCountKey"});
    field("currentAndNext", self.currentAndNext, {.key = "currentAndNextKey"});
  }

 private:
  bool Holds() const override;
  int32_t battleCount = 0;
  bool currentAndNext = false;  // and at every later location
};

// Holds at its first check only. One for gold madness does so again in every run that begins during that
// pass, and after a pause for the next one.
class InstantBonusConditionTask final : public ConditionBonusTask, public SavedLatch {
 public:
  InstantBonusConditionTask() : SavedLatch("triggered") {}
  bool Check(Entity bonus) override;
  void LoadSaveData(const engine::Json& node) override;

  static void Fields(auto& self, auto& field) {
    ConditionBonusTask::Fields(self, field);
    field("isGoldMadness", self.isGoldMadness);
    field("pause", self.pause, {.min = 0});
  }

 private:
  bool isGoldMadness = false;
  float pause = 0;  // seconds from the end of one gold madness to the next; 0: there is only one
  LazyInject<GoldBonusState> goldBonus;
};

// Holds from its first check until its time is over, in game time; the check after that starts it again.
class TimerBonusConditionTask final : public ConditionBonusTask, public ISaveComponent {
 public:
  void OnCreated(const OverridesContainer&) { countdown = Countdown(time); }
  bool Check(Entity bonus) override;
  void Cancel(Entity bonus) override;
  engine::Json CreateSaveData() const override;
  void LoadSaveData(const engine::Json& node) override;

  bool TimerIsExist() const { return countdown.IsStarted() && !isOver; }
  int64_t TimeOriginal() const { return countdown.Total(); }
  int64_t TimeLeft() const { return countdown.TimeLeft(Now()); }
  float Percent() const { return countdown.Percent(Now()); }  // the fraction that is left

  static void Fields(auto& self, auto& field) {
    ConditionBonusTask::Fields(self, field);
    field("time", self.time, {.required = true, .min = 0});
    field("startPercent", self.startPercent, {.min = 0, .max = 100});
  }

 private:
  int64_t Now() const { return The<Chronometer::TimeModule>().TotalTime(); }  // no device can set it

  float time = 0;
  int32_t startPercent = 0;
  Countdown countdown;
  bool isOver = false;  // a check has said so
  LazyInject<ITimeManager> clock;
};

}  // namespace Tovaru::Game::Blueprints
