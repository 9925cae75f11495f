/*
 * Registers the ten components of the roulette screen with the engine's registry of component
 * types, each under a string equal to its class name; the strings are written out, so renaming a
 * class does not change them.
 */
#include "game/ui/shop/roulette/declare.h"

#include "game/ui/shop/roulette/roulette_canvas.h"

namespace Tovaru::Game {

void DeclareRouletteScreen() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<RouletteCanvas>("RouletteCanvas");
  types.Add<RouletteSlotController>("RouletteSlotController");
  types.Add<RouletteAnimationController>("RouletteAnimationController");
  types.Add<RouletteButtonController>("RouletteButtonController");
  types.Add<RouletteAdsButtonContainer>("RouletteAdsButtonContainer");
  types.Add<MultiImageTargetGraphics>("MultiImageTargetGraphics");
  types.Add<SpendHardConfirmPanel>("SpendHardConfirmPanel");
  types.Add<RouletteRewardPanel>("RouletteRewardPanel");
  types.Add<HeroRouletteReward>("HeroRouletteReward");
  types.Add<HeroRouletteRewardContainer>("HeroRouletteRewardContainer");
}

}  // namespace Tovaru::Game
