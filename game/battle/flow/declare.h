#pragma once

namespace Tovaru::Game {

void DeclareBattleFlow();      // all of it
void DeclareFlowBlueprints();  // only what the files of units and skills name

void DeclareBattleLifecycle();
void DeclarePlayerArmy();
void DeclareEnemyWaves();
void DeclareWaveActions();
void DeclareBattleRewards();
void DeclareLuck();
void DeclareRewardActions();
void DeclareUnitUpgrades();
void DeclareUpgradeEffects();
void DeclareUpgradeActions();

}  // namespace Tovaru::Game
