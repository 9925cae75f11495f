#pragma once
#include "foundation/base/callbacks.h"
#include "framework/router/router.h"

namespace Tovaru::Game {

// Leads new players through the game. There is nothing to teach yet, so everybody has finished.
struct TutorialController {
  void Init(Managers::Router::IRouter& router, const Block<>& onComplete) {
    router.SetTutorialBackPressState(true);
    DelegateUtils::SafeInvoke(onComplete);
  }
};

}  // namespace Tovaru::Game
