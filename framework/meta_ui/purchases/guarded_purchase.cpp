/*
 * Runs one purchase from click to finish: loader on, attempt, loader off, then a pause after
 * success. The phase blocks a second Start until all of that is over. Since this object is a
 * member of the view, Run checks the view after each wait before it touches the phase or calls
 * back.
 */
#include "framework/meta_ui/purchases/guarded_purchase.h"

#include "engine/audio/play.h"
#include "engine/core/wait.h"

namespace Tovaru::GameCore {

using engine::Task;

namespace {

constexpr float kPauseAfterPurchase = 1;

using PurchaseLoader = engine::Ref<StateButtonLoaderAnimator>;

// A loader that is switched off calls nobody, so these two watch it instead. False: it did not get that far.
Task<bool> ShowPurchaseLoader(PurchaseLoader loader) {
  // Shared with the callback, which may still be held by the loader when this coroutine has ended.
  const auto isShown = std::make_shared<bool>();
  loader->StartLoadingAnimation([isShown] { *isShown = true; });
  // The wait also ends if the loader is destroyed or stops early; the result is then false.
  co_await engine::Until([=] { return *isShown || !loader || !loader->LoadingStarted(); });
  co_return *isShown;
}

Task<> StopPurchaseLoader(PurchaseLoader loader, bool success, OnStoppedBehaviour behaviour) {
  if (!loader || !loader->LoadingStarted()) co_return;
  loader->StopLoadingAnimation(0, success, behaviour);
  co_await engine::Until([=] { return !loader || !loader->LoadingStarted(); });
}

}  // namespace

void GuardedPurchase::Start(engine::Component& view, Plan plan) {
  if (!IsIdle()) return;
  phase = Phase::Buying;
  Run(&view, std::move(plan)).Forget();
}

// `this` lives as long as the view.
Task<> GuardedPurchase::Run(engine::Ref<engine::Component> view, Plan plan) {
  bool mayBegin = true;
  if (plan.loader) {
    const Task<bool> showing = ShowPurchaseLoader(plan.loader);
    if (plan.waitsForLoader) mayBegin = co_await showing;
  }
  if (!view) co_return;

  // If the loader was awaited but never got shown, no attempt is made and the purchase counts as
  // failed.
  const bool success = mayBegin && (co_await plan.attempt()).Success();
  if (!view) co_return;
  const Task<> stopping =
      StopPurchaseLoader(plan.loader, success, success ? plan.afterSuccess : OnStoppedBehaviour::Reset);
  if (success) {
    engine::audio::PlaySound("buy");
    DelegateUtils::SafeInvoke(plan.onSuccess);
  }
  co_await stopping;
  if (!view) co_return;

  // Success leaves the phase busy for the pause, so Start is still ignored; a failure allows a new
  // try at once.
  phase = success ? Phase::Pausing : Phase::Idle;
  if (!success) co_return;
  co_await engine::DelayUnscaled(kPauseAfterPurchase);
  if (!view) co_return;
  // Idle comes before the callback, so afterPause may itself start another purchase.
  phase = Phase::Idle;
  DelegateUtils::SafeInvoke(plan.afterPause);
}

}  // namespace Tovaru::GameCore
