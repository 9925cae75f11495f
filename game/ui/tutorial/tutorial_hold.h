#pragma once
#include "engine/scene/object.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/navigation.h"
#include "game/api/tutorial_triggers.h"

namespace Tovaru::Game {

class BattleManager;

// What lessons take from the player. Here he also gets it back, whatever goes wrong with them.
class TutorialHold {
 public:
  engine::Ref<engine::Object> blocker;  // lies over all screens

  void Block(bool isBlocked);  // taps on the screens, and the back key
  bool IsBlocked() const { return blocker->IsSwitchedOn(); }
  void TakeBackKey(bool isTaken);           // also without the taps
  void PauseBattle(bool isPaused) const;    // the field behind the hub goes on
  void TellScreen(TutorialTriggerKey key);  // the current one, which may keep back what opens by itself

  // The input has been blocked for a while, the lesson is on another screen, and nothing is on its way there:
  // a lost pointer was to lead there, or something has opened by itself.
  bool IsStranded(const RoutKey& lesson, float seconds);
  void Release();

 private:
  engine::Subscription backKey;
  Managers::Router::RoutRef blockedScreen;  // the step that frees it may never come
  float strandedSeconds = 0;

  LazyInject<Managers::Router::IRouter> router;
  LazyInject<INavigation> navigation;
  LazyInject<BattleManager> battles;
};

}  // namespace Tovaru::Game
