#pragma once
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Components {

// How long a skill has to wait between two uses. A timer on an entity of its own counts; a changed value
// takes effect when that starts again.
struct CooldownTrigger : EffectSlots {
  void Init(float time, float startPercent, bool isScalable, bool isListenerPaused);
  void CreateTimer(Entity parent, World& world, EntityType type);  // once
  void InitTimer();  // gives the running timer the new value as its total
  void StartTimer() { SetTime(value); }
  void SetTime(float seconds);
  void StopTimer(bool destroyEntity);
  void ApplyEffect(const EffectData& data);  // absolute and percent data shorten it
  void RemoveEffect(const EffectData& data);
  void Reset();

  bool TimerIsExist() const { return timerEntity.IsAlive(); }
  float TimeLeft() const;    // 0 without a timer
  float Percent() const;     // the fraction that is left; 0 without a timer
  bool IsCompleted() const;  // false without a timer

  float value = 0;  // seconds
  bool isScalable = false;
  bool isListenerPaused = false;
  float timeScaleOffsetValue = 0;
  float startPercent = 0;  // per cent that have passed when the timer is made
  Entity timerEntity;

 private:
  void UpdateValue();
};

// Passes when the skill's cooldown is over, and starts it again when the triggers begin anew.
class CooldownTriggerTask : public TriggerTask {
 public:
  void Create(Entity invoker, Entity skill, World& world) override;
  TriggerTaskResult Check(Entity invoker, Entity skill, World& world) override;
  void Reset(Entity invoker, Entity skill, World& world) override;

 protected:
  float time = 0;
  int32_t startPercent = 0;
  bool isScalable = true;
  bool isListenerPaused = false;
};

}  // namespace Tovaru::Game::Components
