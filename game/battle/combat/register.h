#pragma once

namespace Tovaru::Game {

// Declares the systems of this module, and the types that may stand in blueprint files. The program calls it
// at start, before the entity world is built.
void RegisterCombat();

// One per topic, each beside what it declares.
void RegisterConfigs();
void RegisterStats();
void RegisterIdentity();
void RegisterSkills();
void RegisterCooldown();
void RegisterDestroyCondition();
void RegisterTriggers();
void RegisterBattleTriggers();
void RegisterConditions();
void RegisterTargets();
void RegisterTargetFilters();
void RegisterTargetSelection();
void RegisterDamage();
void RegisterDamageChain();
void RegisterHealthChange();
void RegisterDeath();
void RegisterMovement();
void RegisterMoveToTarget();
void RegisterCastleMoves();
void RegisterCastleGuards();
void RegisterPush();
void RegisterEntityBlueprints();
void RegisterProjectiles();
void RegisterProjectileCreation();
void RegisterCirclingProjectiles();
void RegisterProjectileFlow();
void RegisterBeams();
void RegisterLastingSkills();
void RegisterEffects();
void RegisterEffectSystems();
void RegisterEffectTasks();
void RegisterCastleBuffs();
void RegisterIceBlock();
void RegisterSummons();
void RegisterRadiusSummons();
void RegisterTimeScale();

}  // namespace Tovaru::Game
