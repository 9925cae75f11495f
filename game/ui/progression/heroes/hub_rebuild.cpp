/*
 * Closes the location behind the hub, opens it again and starts its enemies. Request waits for a
 * quiet moment and starts Run, which repeats Rebuild for as long as new wishes came in meanwhile.
 * The coroutines hold a reference to their own object and test it after waiting, because the
 * object may be gone by then.
 */
#include "game/ui/progression/heroes/hub_rebuild.h"

#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"

namespace Tovaru::Game {

void HubRebuild::Request() {
  constexpr float kQuietSeconds = 0.4f;
  // Each request starts the wait afresh: requests at 0, 0.2 and 0.3 seconds lead to one run at
  // 0.7.
  delay.Kill();
  delay = engine::Tween::After(kQuietSeconds, [this] { Run().Forget(); }).SetRealTime().SetTarget(*this);
}

engine::Task<> HubRebuild::Run() {
  const engine::Ref<HubRebuild> self = this;
  // Set before the test below, so a call during a run leaves its wish for the loop and returns.
  // The loop clears the wish before it rebuilds, so one that comes during the rebuild brings
  // another round.
  isWantedAgain = true;
  if (std::exchange(isRunning, true)) co_return;
  const auto finish = engine::Subscription::Do([self] {
    if (self) self->isRunning = false;
  });
  while (self && std::exchange(isWantedAgain, false)) {
    co_await Rebuild();
  }
}

engine::Task<> HubRebuild::Rebuild() {
  const engine::Ref<HubRebuild> self = this;
  if (!MayRebuild()) co_return;
  battles->CloseLocation();
  // False also covers an object that is gone, so leaving at once keeps battles from being touched.
  if (!co_await WaitForLocation(false)) co_return;
  battles->OpenStorylineLocation();
  if (!co_await WaitForLocation(true)) co_return;
  co_await engine::NextFrame();
  co_await engine::Delay(0.2f);  // the heroes step out before the first enemy comes
  if (self && MayRebuild()) battles->StartSpawnHubEnemy();
}

// False when it takes too long, or the rebuild cannot go on.
engine::Task<bool> HubRebuild::WaitForLocation(bool isOpen) {
  constexpr float kPatience = 10;
  const engine::Ref<HubRebuild> self = this;
  const engine::Tween patience = engine::Tween::After(kPatience, [] {}).SetRealTime();
  // Waits a frame before the first look, and asks each time whether a battle has begun.
  do {
    co_await engine::NextFrame();
    if (!self || !MayRebuild()) co_return false;
    if (battles->IsLocationOpen() == isOpen) co_return true;
  } while (patience.IsActive());
  DebugUtils::Warning("HubRebuild", "The location behind the hub does not answer");
  co_return false;
}

bool HubRebuild::MayRebuild() const { return battles && !battles->IsBattle(); }

engine::Task<> HubRebuild::ShowLoader() {
  using namespace Managers::Router;
  const engine::Ref<HubRebuild> self = this;
  const LazyInject<IRouter> router;
  co_await router->ShowLoadingScreen(LoadingScreenKeys::battle, false);
  while (self && IsBusy()) co_await engine::NextFrame();
  // The router is tested again, as it may have gone during the wait.
  if (router) router->HideLoadingScreen(LoadingScreenKeys::battle).Forget();
}

}  // namespace Tovaru::Game
