#include "game/ui/progression/heroes/hub_rebuild.h"

#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/router/router.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"

namespace Tovaru::Game {

void HubRebuild::Request() {
  constexpr float kQuietSeconds = 0.4f;
  delay.Kill();
  delay = engine::Tween::After(kQuietSeconds, [this] { Run().Forget(); }).SetRealTime().SetTarget(*this);
}

engine::Task<> HubRebuild::Run() {
  const engine::Ref<HubRebuild> self = this;
  isWantedAgain = true;
  if (std::exchange(isRunning, true)) co_return;
  const auto finish = engine::Subscription::Do([self] {
    if (self) self->isRunning = false;
  });
  while (self && std::exchange(isWantedAgain, false)) {
    const engine::Task<> rebuild = Rebuild();
    co_await rebuild;
  }
}

engine::Task<> HubRebuild::Rebuild() {
  const engine::Ref<HubRebuild> self = this;
  if (!MayRebuild()) co_return;
  battles->CloseLocation();
  const engine::Task<bool> closing = WaitForLocation(false);
  if (!co_await closing) co_return;
  battles->OpenStorylineLocation();
  const engine::Task<bool> opening = WaitForLocation(true);
  if (!co_await opening) co_return;
  co_await engine::NextFrame();
  co_await engine::Delay(0.2f);  // the heroes step out before the first enemy comes
  if (self && MayRebuild()) battles->StartSpawnHubEnemy();
}

// False when it takes too long, or the rebuild cannot go on.
engine::Task<bool> HubRebuild::WaitForLocation(bool isOpen) {
  constexpr float kPatience = 10;
  const engine::Ref<HubRebuild> self = this;
  const engine::Tween patience = engine::Tween::After(kPatience, [] {}).SetRealTime();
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
  const engine::Task<> showing = router->ShowLoadingScreen(LoadingScreenKeys::battle, false);
  co_await showing;
  while (self && IsBusy()) co_await engine::NextFrame();
  if (router) router->HideLoadingScreen(LoadingScreenKeys::battle).Forget();
}

}  // namespace Tovaru::Game
