/*
 * Looks the tutorial up at each call; where none is found, the answer is false.
 */
#include "game/ui/kit/basics/tutorial_target.h"

#include "foundation/base/di.h"

namespace Tovaru::Game {

bool IsTutorialActive() {
  const LazyInject<ITutorialController> tutorial;
  return tutorial && tutorial->IsActive();
}

}  // namespace Tovaru::Game
