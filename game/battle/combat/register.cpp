/*
 * Runs the register function of each topic of the combat module in a fixed order, with no result
 * passed from one to the next. A new topic needs both a prototype in the header and a call here;
 * with the prototype alone it compiles, but RegisterCombat leaves it undeclared.
 */
#include "game/battle/combat/register.h"

namespace Tovaru::Game {

void RegisterCombat() {
  RegisterConfigs();
  RegisterStats();
  RegisterIdentity();
  RegisterSkills();
  RegisterCooldown();
  RegisterDestroyCondition();
  RegisterTriggers();
  RegisterBattleTriggers();
  RegisterConditions();
  RegisterTargets();
  RegisterTargetFilters();
  RegisterTargetSelection();
  RegisterDamage();
  RegisterDamageChain();
  RegisterHealthChange();
  RegisterDeath();
  RegisterMovement();
  RegisterMoveToTarget();
  RegisterCastleMoves();
  RegisterCastleGuards();
  RegisterPush();
  RegisterEntityBlueprints();
  RegisterProjectiles();
  RegisterProjectileCreation();
  RegisterCirclingProjectiles();
  RegisterProjectileFlow();
  RegisterBeams();
  RegisterLastingSkills();
  RegisterEffects();
  RegisterEffectSystems();
  RegisterEffectTasks();
  RegisterCastleBuffs();
  RegisterIceBlock();
  RegisterSummons();
  RegisterRadiusSummons();
  RegisterTimeScale();
}

}  // namespace Tovaru::Game
