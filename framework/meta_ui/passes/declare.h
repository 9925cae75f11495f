/*
 * Declares the one call that registers the feature, components and alerts of battle passes.
 */
#pragma once

namespace Tovaru::GameCore::Features::BattlePass {

void DeclareBattlePass();

}  // namespace Tovaru::GameCore::Features::BattlePass
