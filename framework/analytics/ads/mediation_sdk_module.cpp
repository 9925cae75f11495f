/*
 * Loads and shows rewarded and interstitial ads through the engine's ads library, and loads the
 * next one after each ends. Show only parks the caller's handlers; the outcome comes later as an
 * event, whose handler takes them out of their slot and calls them. So Init has to subscribe
 * before it loads anything. A failed load is tried again after a pause, and rewarded load errors
 * are kept until an analytics adapter is there to take them.
 */
#include "framework/analytics/ads/mediation_sdk_module.h"

#include "engine/core/wait.h"
#include "foundation/base/logger.h"

namespace Tovaru::Ads {

using DelegateUtils::SafeInvoke;
using engine::AdEvent;
using engine::AdKind;

namespace {

constexpr float kRetrySeconds = 3;
// A rewarded load that fails with this code is logged and retried like the others, but does not
// reach analytics.
constexpr int32_t kUnreportedLoadError = -103;

engine::Ads& Sdk() { return engine::The<engine::Ads>(); }
// An offer wall would come out as an interstitial here, so callers rule it out first.
AdKind KindOf(AdType type) { return type == AdType::Rewarded ? AdKind::Rewarded : AdKind::Interstitial; }
void Say(const std::string& line) { Logger::Log("MediationSdkProcessor", line); }

}  // namespace

MediationSdkModule::MediationSdkModule(const engine::Json& section)
    : AdsNetModule(section, Constants::MediationSdkKey),
      rewardedId(Setting("rewarded_placement_id_android")),
      interstitialId(Setting("interstitial_placement_id_android")) {}

engine::Task<> MediationSdkModule::Init(bool loadAdsOnInit) {
  co_await engine::OrCancelled(Sdk().Start(Setting("sdk_key")), ended.Token());
  events = Sdk().OnEvent().Subscribe([this](const AdEvent& event) {
    if (event.kind == AdKind::Rewarded) return OnRewardedEvent(event);
    // Without an interstitial placement its events are dropped, as no ad of that kind is loaded
    // from here either.
    if (!interstitialId.empty()) OnInterstitialEvent(event);
  });
  if (!loadAdsOnInit) co_return;
  if (!interstitialId.empty()) Reload(AdType::Interstitial);
  Reload(AdType::Rewarded);
}

bool MediationSdkModule::IsAvailable(AdType type) const {
  return type != AdType::OfferWall && Sdk().IsReady(KindOf(type), UnitOf(type));
}

void MediationSdkModule::TryToLoad(AdType type) {
  if (type != AdType::OfferWall) Sdk().Load(KindOf(type), UnitOf(type));
}

engine::Task<bool> MediationSdkModule::TryToLoadAsync(AdType type) {
  // An offer wall ends here with false, an ad that is already ready with true.
  if (type == AdType::OfferWall || IsAvailable(type)) co_return IsAvailable(type);
  engine::Completion<bool> result;
  // Listening starts before the load, so an answer that comes during the call is not missed. The
  // local keeps the subscription for the whole wait.
  const engine::Subscription listening =
      Sdk().OnEvent().Subscribe([result, type](const AdEvent& event) mutable {
        const bool isLoaded = event.what == AdEvent::What::Loaded;
        if (event.kind == KindOf(type) && (isLoaded || event.what == AdEvent::What::LoadFailed))
          result.Complete(isLoaded);
      });
  TryToLoad(type);
  co_return co_await result;
}

void MediationSdkModule::Reload(AdType type) {
  // Raised before the load, so that the true of a quick Loaded event comes after this false and
  // not before it.
  if (type == AdType::Rewarded) availabilityChanged.Raise(type, false);
  TryToLoad(type);
}

engine::Task<> MediationSdkModule::ReloadSoon(AdType type) {
  // There are two entries, so only the rewarded and interstitial types may get here.
  engine::CancelSource& retry = retries[size_t(type)];
  retry.Cancel();  // else each load that the player asks for would be repeated beside it
  co_await engine::Delay(kRetrySeconds, retry.Token());
  Reload(type);
}

void MediationSdkModule::Show(AdType type, ShowHandlers handlers) {
  // With nothing to show, a rewarded ad counts as skipped and any other type as failed; the
  // handlers are not stored.
  if (!IsAvailable(type) || UnitOf(type).empty()) {
    return type == AdType::Rewarded ? SafeInvoke(handlers.onSkip) : SafeInvoke(handlers.onFail);
  }
  (type == AdType::Rewarded ? rewardedShow : interstitialShow) = std::move(handlers);
  // The handlers must be in their slot by now, since the events look for them there.
  Sdk().Show(KindOf(type), UnitOf(type));
}

void MediationSdkModule::OnRewardedEvent(const AdEvent& event) {
  switch (event.what) {
    case AdEvent::What::Loaded:
      availabilityChanged.Raise(AdType::Rewarded, true);
      return Say("Rewarded ad loaded");
    case AdEvent::What::LoadFailed:
      Say(engine::Format("Rewarded ad failed to load with error code: {0}. {1}", event.code, event.error));
      if (event.code != kUnreportedLoadError) errorsCache.emplace_back(event.unit, event.code);
      ReportLoadErrors();
      return ReloadSoon(AdType::Rewarded).Forget();
    case AdEvent::What::Displayed:
      return Say("Rewarded ad displayed.");
    case AdEvent::What::DisplayFailed:
      Say(engine::Format("Rewarded ad failed to display with error code: {0}.", event.code));
      Reload(AdType::Rewarded);
      // The slot is emptied before the handler runs, so a handler that calls Show again does not
      // lose its new handlers.
      return SafeInvoke(std::exchange(rewardedShow, {}).onFail, event.code, "Fail display event rewarded");
    case AdEvent::What::Clicked:
      Say("Rewarded ad clicked.");
      // Called through a copy: the handler stays for further clicks, and the call survives a
      // change of the slot.
      return SafeInvoke(Block<>(rewardedShow.onClick));
    case AdEvent::What::Rewarded:
      Say("Rewarded ad received reward.");
      isReward = true;
      // Only onSuccess is taken out; onSkip must stay until the ad is hidden.
      return SafeInvoke(std::exchange(rewardedShow.onSuccess, {}));
    case AdEvent::What::Hidden:
      Say("Rewarded ad dismissed.");
      Reload(AdType::Rewarded);
      const ShowHandlers shown = std::exchange(rewardedShow, {});
      // Rewarded and then Hidden gives onSuccess alone; Hidden alone gives onSkip. The exchange
      // also clears the flag for the next ad.
      if (!std::exchange(isReward, false)) SafeInvoke(shown.onSkip);
  }
}

// Its success marks its end, also after a failure.
void MediationSdkModule::OnInterstitialEvent(const AdEvent& event) {
  if (event.what == AdEvent::What::Loaded) return Say("Interstitial loaded.");
  if (event.what == AdEvent::What::LoadFailed) {
    Say(engine::Format("Interstitial failed to load with error code: {0}.", event.code));
    return ReloadSoon(AdType::Interstitial).Forget();
  }
  const bool hasFailed = event.what == AdEvent::What::DisplayFailed;
  // Displayed, clicked and the like need no answer here; only the two ways to end go on.
  if (!hasFailed && event.what != AdEvent::What::Hidden) return;
  Say(hasFailed ? engine::Format("Interstitial failed to display with error code: {0}.", event.code)
                : "Interstitial dismissed");
  Reload(AdType::Interstitial);
  const ShowHandlers shown = std::exchange(interstitialShow, {});
  if (hasFailed) SafeInvoke(shown.onFail, event.code, "Error display interstitial");
  SafeInvoke(shown.onSuccess);
}

void MediationSdkModule::InjectAnalyticsAdapter(IAnalyticsAdapter* adapter) {
  analytics.adapter = adapter;
  // Sends what failed before the adapter came.
  ReportLoadErrors();
}

void MediationSdkModule::ReportLoadErrors() {
  if (!analytics.adapter) return;
  // The exchange empties the cache, so each error is sent once.
  for (const auto& [unit, code] : std::exchange(errorsCache, {})) analytics.MediationSdkFailLoad(unit, code);
}

}  // namespace Tovaru::Ads
