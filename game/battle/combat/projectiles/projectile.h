#pragma once
#include "game/api/unit_view.h"
#include "game/battle/combat/skills/chance.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/ecs/entities.h"
#include "game/battle/ecs/tasks.h"

namespace Tovaru::Game::Components {

class CreateBeamTask;

struct ProjectileTag {};
struct ProjectileMoveTag {};       // its flight has been set up
struct ProjectileNotTargetTag {};  // had no living target then
struct FixedPointTag {};

// Links a projectile to its picture.
struct ProjectileController {
  engine::Ref<IProjectileMoveController> move;
  engine::Ref<IProjectileViewController> view;
};

// Such a projectile is not moved by the common system: its own actions move it, or it circles around a
// castle.
struct SkillProjectile {
  Entity skill;
};

enum class CircleMovingType : int32_t { Left = -1, Right = 1 };
engine::NameTable<CircleMovingType> EnumNames(CircleMovingType);
struct CircleMoveComponent {
  Entity invoker;
  Entity skill;
  CircleMovingType movingType = CircleMovingType::Right;
};

struct ProjectileSpawnPosition {  // where a skill's projectiles appear; one frame
  float fallAngle = 0;            // degrees
  Vec2 offset;
};

// Given to units by the player's bonuses.
struct BonusMultiShot {
  float percent = 0;  // the chance of a shot at a second target
};
// Sometimes a second shot follows the first.
struct BonusDoubleAttack {
  int32_t delay = 0;  // milliseconds
  float percent = 0;  // the chance of a second shot after that time
};

// A unit that can bounce hits a chain of enemies with beams.
struct Rebound {
  void ApplyEffect(const EffectData& data);  // Chance, Range or int32_t, each in place of what was there
  void RemoveEffect(const EffectData&) {}

  Chance originChance;
  Range originRange;
  int32_t originCount = 0;
  std::shared_ptr<CreateBeamTask> task;  // makes the beams; none: does not bounce
  Entity skill;                          // that armed it
};
struct CreateRebound {
  std::vector<Entity> targets;      // a beam for each: a unit may have shot at several in this frame
  std::vector<Entity> lastTargets;  // hit already along the chain
};
struct BeamComponent {
  Entity target;
};
struct ProjectileRebound {};  // has its speed

IProjectileMoveController* FindFlight(Entity projectile);  // none before it has a picture

// Tells the pictures of a shot that is not flown, from its owner to its target, where both stand.
void DescribeStandingShot(Entity projectile, Entity skill, Entity target, bool isUseCastlePosition);

void SetOnlyTarget(Entity projectile, Entity target);

// Whether, by chance, a chain of beams takes the place of a shot or a hit.
bool WillRebound(Entity entity);

// One too many of its kind on a unit: it goes.
struct LimitCountTag {};

}  // namespace Tovaru::Game::Components
