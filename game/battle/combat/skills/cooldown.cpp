/*
 * Keeps the cooldown of a skill on a timer entity of its own. CooldownTrigger holds the time with
 * its changes, while the Timer counts down. The trigger task sets up both, passes once the timer
 * has completed and starts it again on Reset. The two tasks at the end add upgrades: these change
 * the stored value, which reaches an existing timer only through InitTimer.
 */
#include "game/battle/combat/skills/cooldown.h"

#include "game/battle/combat/skills/declare.h"
#include "game/battle/ecs/teardown.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {

// Sets only the stored numbers; a timer that already exists is not touched. The elapsed part is a
// percentage, from 0 to 100.
void CooldownTrigger::Init(float time, float elapsed, bool scalable, bool listenerPaused) {
  value = originValue = effectExact = time;
  timeScaleOffsetValue = 0;
  startPercent = elapsed;
  isScalable = scalable;
  isListenerPaused = listenerPaused;
}

void CooldownTrigger::CreateTimer(Entity parent, World& world, EntityType type) {
  // A timer that exists is kept with its time, so a second call changes nothing.
  if (TimerIsExist()) return;
  timerEntity = CreateEntity(world, type);
  parent.Get<RelatedEntities>().Add(timerEntity);
  // The second number is the time left: 8 seconds with 25 percent elapsed start at 6. Only a timer
  // of the battle follows the time scale, even if the cooldown is scalable.
  timerEntity.Get<Timer>().Init(value, value * (1 - startPercent / 100),
                                isScalable && type == EntityType::Battle, isListenerPaused);
}

// Replaces the total but hands the timer its own time left back, so a changed value does not by
// itself move the current countdown.
void CooldownTrigger::InitTimer() {
  if (Timer* timer = timerEntity.TryGet<Timer>()) timer->Init(value, timer->timeLeft, isScalable, false);
}

void CooldownTrigger::SetTime(float seconds) {
  if (Timer* timer = timerEntity.TryGet<Timer>()) timer->timeLeft = seconds;
}

// When the entity is destroyed as well, the handle is gone and IsCompleted answers false;
// otherwise the cooldown counts as completed.
void CooldownTrigger::StopTimer(bool destroyEntity) {
  if (Timer* timer = timerEntity.TryGet<Timer>()) timer->Complete();
  if (destroyEntity) Reset();
}

void CooldownTrigger::Reset() {
  if (timerEntity.IsAlive()) timerEntity.Add<Destroy>();
  // The marked entity may live on for a while. Clearing the handle now keeps later calls from
  // reaching it.
  timerEntity = {};
}

void CooldownTrigger::ApplyEffect(const EffectData& data) {
  Apply(data);
  UpdateValue();
}

void CooldownTrigger::RemoveEffect(const EffectData& data) {
  Remove(data);
  UpdateValue();
}

void CooldownTrigger::UpdateValue() {
  constexpr float kShortest = 0.001f;
  const float exact = effectExact > 0 ? effectExact : originValue;
  const float changed = std::fmax(exact - effectValue - exact * effectPercent, kShortest);
  value = std::fmax(changed + changed * timeScaleOffsetValue, kShortest);
}

float CooldownTrigger::TimeLeft() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer ? timer->timeLeft : 0;
}

float CooldownTrigger::Percent() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer ? timer->Percent() : 0;
}

// Without a timer this is false, so a skill whose timer was destroyed does not pass.
bool CooldownTrigger::IsCompleted() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer && timer->IsCompleted();
}

void CooldownTriggerTask::Create(Entity, Entity skill, World& world) {
  auto& cooldown = skill.Get<CooldownTrigger>();
  // Init comes first, as CreateTimer reads the values it sets.
  cooldown.Init(time, float(startPercent), isScalable, isListenerPaused);
  cooldown.CreateTimer(skill, world, EntityType::Battle);
}

// Asking does not use the cooldown up: it passes at every check until Reset starts the timer
// again.
TriggerTaskResult CooldownTriggerTask::Check(Entity, Entity skill, World&) {
  const auto* cooldown = skill.TryGet<CooldownTrigger>();
  return cooldown && cooldown->IsCompleted() ? TriggerTaskResult::Success : TriggerTaskResult::Skip;
}

void CooldownTriggerTask::Reset(Entity, Entity skill, World&) {
  if (auto* cooldown = skill.TryGet<CooldownTrigger>()) cooldown->StartTimer();
}

namespace {

enum class UpgradeType : int32_t {
  Attack = 0,  // upgrades give the speed: twice as fast halves the skill's own time
  Skill = 1,   // upgrades give the time
};
engine::NameTable<UpgradeType> EnumNames(UpgradeType) {
  return {{"Attack", UpgradeType::Attack}, {"Skill", UpgradeType::Skill}};
}

// Passes from so many seconds after the last start of the skill on; upgrades shorten them.
class UpgradableCooldownTask final : public CooldownTriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("upgradedBy", self.type, {.key = ""});
    field("time", self.time, {.min = 0});
    field("isScalable", self.isScalable);
    field("isListenerPaused", self.isListenerPaused);
    field("startPercent", self.startPercent, {.min = 0, .max = 100});
  }

  // Divides the original time, not the current one, so repeated upgrades do not pile up: 2 seconds
  // at a speed of 4 give 0.5, whatever the speed was before.
  void Upgrade(Entity entity, float value, bool isApplied) const {
    auto* cooldown = entity.TryGet<CooldownTrigger>();
    if (!cooldown) return;
    // A speed of 0 leaves the time as it was.
    const float seconds = type == UpgradeType::Skill ? value : value > 0 ? cooldown->originValue / value : 0;
    if (isApplied) {
      cooldown->ApplyEffect(ExactData(seconds));
    } else {
      cooldown->RemoveEffect(ExactData(seconds));
    }
    // Needed after either branch, since both change only the stored value.
    cooldown->InitTimer();
  }

 private:
  UpgradeType type = UpgradeType::Attack;
};

// Keeps the seconds that have passed when an upgrade changes the time.
class ExactCooldownTask final : public CooldownTriggerTask {
 public:
  static void Fields(auto& self, auto& field) {
    field("time", self.time, {.min = 0});
    field("startPercent", self.startPercent, {.min = 0, .max = 100});
    field("isScalableTime", self.isScalable);
    field("isListenerPaused", self.isListenerPaused);
  }

  void Upgrade(Entity entity, float value, bool isApplied) const {
    auto* cooldown = entity.TryGet<CooldownTrigger>();
    if (!cooldown) return;
    // Removal keeps the time left as it is; the seconds passed are carried over only when an
    // upgrade is applied.
    if (!isApplied) {
      cooldown->RemoveEffect(ExactData(value));
      cooldown->InitTimer();
      return;
    }
    // Has to be read before the effect changes the value. With 4 of 10 seconds left, 6 have
    // passed, so a new time of 8 leaves 2.
    const float passed = cooldown->value - cooldown->TimeLeft();
    cooldown->ApplyEffect(ExactData(value));
    cooldown->InitTimer();
    // Comes after InitTimer, which passes on the old time left.
    cooldown->SetTime(value - passed);
  }
};

}  // namespace
}  // namespace Tovaru::Game::Components

namespace Tovaru::Game {

// Blueprints choose by these names how an upgrade treats a running cooldown: the first keeps the
// time left, the second the time passed.
void DeclareCooldown() {
  using namespace Components;
  AddTask<UpgradableCooldownTask>("Cooldown");
  AddTask<ExactCooldownTask>("CooldownNotPercent");
}

}  // namespace Tovaru::Game
