/*
 * Marks entities whose health has run out as dead and measures lifetimes by a separate timer
 * entity. HealthCheckSystem looks only at those not yet dead, so the tags of a death are given
 * once. A Lifetime merely answers whether its time is up; nothing here acts on the answer.
 */
#include "game/battle/combat/death.h"

#include "game/battle/combat/register.h"
#include "game/battle/combat/stats.h"
#include "game/battle/ecs/ecs_component.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/ecs/timer.h"

namespace Tovaru::Game::Components {

// A timer that is still alive is kept, so a repeated call does not start the time anew.
void Lifetime::CreateTimer(Entity parent, World& world) {
  if (timerEntity.IsAlive()) return;
  timerEntity = CreateEntity(world, EntityType::Battle);
  timerEntity.Get<Timer>().Init(duration, duration, true, false);
  parent.Get<RelatedEntities>().Add(timerEntity);
}

// A missing timer counts as run out, and TimeLeft gives 0 for it accordingly.
bool Lifetime::Alive() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer && !timer->IsCompleted();
}

float Lifetime::TimeLeft() const {
  const Timer* timer = timerEntity.TryGet<Timer>();
  return timer ? timer->timeLeft : 0;
}

}  // namespace Tovaru::Game::Components

namespace Tovaru::Game::Systems {

// Whose health ran out in the last frame is dead from now on.
class HealthCheckSystem final : public System {
 public:
  std::string_view Name() const override { return "HealthCheckSystem"; }
  void Run() override {
    for (auto entity : living) {
      if (entity.Get<Health>().currentValue > 0) continue;  // no number is death, too
      entity.Add<DeadTag>().Add<VampirismTag>().Add<ReceivedDeathBlowTag>();
    }
  }

 private:
  Filter<Health> living{Exclude<DeadTag>()};
};

}  // namespace Tovaru::Game::Systems

namespace Tovaru::Game {

// The clearing of ReceivedDeathBlowTag is declared before the system that sets it.
void RegisterDeath() {
  using namespace Systems;
  auto& systems = The<SystemTable>();
  systems.AddOneFrame<ReceivedDeathBlowTag>("ReceivedDeathBlowTag");
  systems.Add<HealthCheckSystem>("HealthCheckSystem");
  systems.AddOneFrame<DeathTargetsByInvoker>("DeathTargetsByInvoker");
  AddRecord<Lifetime>("Lifetime");
}

}  // namespace Tovaru::Game
