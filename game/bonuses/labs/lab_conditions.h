#pragma once
#include "framework/time/time_module.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"
#include "game/bonuses/labs/lab_blueprint.h"
#include "game/bonuses/labs/lab_components.h"
#include "game/bonuses/levels/countdown.h"
#include "game/bonuses/levels/property_tasks.h"

namespace Tovaru::Game {
struct HubConfig;
}  // namespace Tovaru::Game

// All of these stay met once they were. While a service that one needs is missing, it does not hold.
namespace Tovaru::Game::Blueprints {

// The player has opened the group of a property.
using UnitPropertyLabConditionTask = UnitPropertyCondition<ConditionLabTask>;

// Met in the first battle after the story has passed a location.
class LocationWaveLabConditionTask final : public ConditionLabTask, public SavedLatch {
 public:
  void OnCreated(const OverridesContainer&);
  bool Check(Entity lab) override;

  static void Fields(auto& self, auto& field) {
    field("locationId", self.locationId);
    field("wave", self.wave);
    field("battleResult", self.battleResult);
  }

 private:
  std::optional<std::string> locationId;  // its index, as text
  [[maybe_unused]] int32_t wave = 0;      // these two have no effect
  [[maybe_unused]] BattleResult battleResult = BattleResult::None;
  std::optional<int32_t> location;  // none for an id that is no number: it is never met
  LazyInject<IGameState> game;
};

// For sale on the entity until it is paid.
class PurchaseLabConditionTask final : public ConditionLabTask, public SavedLatch {
 public:
  const Price& GetPrice() const { return price; }
  void SetPaid() { isComplete = true; }
  bool Check(Entity lab) override;

  static void Fields(auto& self, auto& field) {
    field("value", self.price.value, {.required = true, .min = 0});
    field("currencyType", self.price.currency);
  }

 private:
  Price price;
};

// A research. It runs from its first check, in game time, and can be paid off.
class TimerLabConditionTask final : public ConditionLabTask, public SavedLatch {
 public:
  void OnCreated(const OverridesContainer&) { countdown = Countdown(time); }
  bool Check(Entity lab) override;
  engine::Json CreateSaveData() const override;
  void LoadSaveData(const engine::Json& node) override;

  bool IsAvailableAcceleration() const { return isAvailableAcceleration; }  // screens offer it
  int64_t TimeOriginal() const { return countdown.Total(); }
  int64_t TimeLeft() const { return isComplete ? -1 : countdown.TimeLeft(Now()); }
  float Percent() const { return countdown.Percent(Now()); }  // the fraction that is left
  Price PriceAcceleration() const;                            // of all steps that are left
  void Finish(Entity lab);

  static void Fields(auto& self, auto& field) {
    field("time", self.time, {.required = true, .min = 0});
    field("startPercent", self.startPercent, {.min = 0, .max = 100});
    field("isLimit", self.isLimit);
    field("isAvailableAcceleration", self.isAvailableAcceleration);
  }

 private:
  int64_t Now() const { return The<Chronometer::TimeModule>().TotalTime(); }
  int32_t GetTimePart() const;

  float time = 0;
  int32_t startPercent = 0;
  bool isLimit = true;
  bool isAvailableAcceleration = false;
  Countdown countdown;
  LazyInject<ITimeManager> clock;
  LazyInject<HubConfig> hub;
};

}  // namespace Tovaru::Game::Blueprints
