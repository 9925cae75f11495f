/*
 * Ties the ads manager to the life of the game: it builds the manager from the parameters file,
 * feeds it pause, resume and saved state, and passes shows on to it. The manager exists only once
 * InitProcess has run, so saving, loading and showing each have a path for the time before. Around
 * a show the feature adds the time of the last success and, for rewarded ads, a result that is
 * shared by all callbacks.
 */
#include "framework/analytics/ads/ads_feature.h"

#include "engine/data/settings.h"
#include "engine/platform/device.h"
#include "foundation/base/app_events.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Ads {

using Tovaru::Ads::AdsManager;

std::vector<FeatureDependencyType> AdsFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::AppTracking, Kind::Chronometer, Kind::CoreDefaults, Kind::PELX, Kind::PELXFiles};
}

engine::Task<AsyncResult> AdsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  if (const auto* game = storage.GetFeature<IGameConnection>()) {
    bag += game->OnGameConnectedToCore().Subscribe(
        [this, game] { manager->SetAnalyticsAdapter(game->AnalyticsAdapter()); });
  }
  engine::Json parameters;
  // The raw JSON is kept beside the parsed defaults, because each network reads its own section
  // from it.
  auto defaults = ReadRemoteFile<Tovaru::Ads::AdsDefaults>(storage, config.paramsFileName, &parameters);
  const auto* backend = storage.GetFeature<IBackend>();
  manager.emplace(std::move(defaults),
                  Tovaru::Ads::CreateModules(parameters, {The<engine::Settings>().Text("ads_alpha_key")}),
                  backend ? backend->CurrentLocale() : The<engine::Locale>().Country(),
                  storage.GetFeature<AdsManager::TrackingStatus>());
  // A save that was read before the start was parked in earlyState and is applied now. If there
  // was none, this changes nothing.
  manager->InitFromJson(earlyState);

  bag += The<AppEvents>().OnPause(AppEventPriority::Ads, [this] { manager->OnAppPaused(); });
  bag += The<AppEvents>().OnResume(AppEventPriority::Ads, [this] {
    manager->OnAppResumed();
    if (manager->Defaults().ReloadAdsOnResume) ReloadAfterPause().Forget();
  });
  co_return {};
}

engine::Task<> AdsFeature::ReloadAfterPause() {
  // With the default of 1800, a pause of exactly 1800 seconds reloads nothing and one of 1801
  // does. Neither event is raised when it returns here.
  if (The<Chronometer::TimeModule>().TimeFromLastSave() <= manager->Defaults().AfterResumeAdsReloadTimer)
    co_return;
  reloadStarted.Raise();
  co_await TryToLoadRewardedAdsAsync();
  reloadEnded.Raise();
}

void AdsFeature::Show(AdType type, AdsCallbacks callbacks, const std::string& source) {
  if (!manager) return DelegateUtils::SafeInvoke(callbacks.onFail);
  // The time is noted before the caller hears of the success. An interstitial that failed to
  // display also ends in a success, so it counts as a show here.
  callbacks.onSuccess = [this, type, succeed = callbacks.onSuccess](const std::string& network) {
    lastShow[size_t(type)] = The<Chronometer::TimeModule>().TotalTime();
    DelegateUtils::SafeInvoke(succeed, network);
  };
  manager->Show(type, std::move(callbacks), source);
}

void AdsFeature::ShowRewarded(RewardedCallbacks callbacks, const std::string& source) {
  // The network is known only when the manager selects it, which happens before any outcome. The
  // handlers share this one result, so they see the name that was filled in by then.
  auto result = std::make_shared<Adapters::AdsShowResult>(Adapters::AdsShowResult{.Source = source});
  auto telling = [result](const Block<Adapters::AdsShowResult>& handler) {
    return [result, handler](const auto&...) { DelegateUtils::SafeInvoke(handler, *result); };
  };
  Show(AdType::Rewarded,
       {.onPlatformSelected = [result](const std::string& network) { result->Name = network; },
        .onSuccess = telling(callbacks.onSuccess),
        .onSkip = telling(callbacks.onSkip),
        .onClick = telling(callbacks.onClick),
        .onFail = callbacks.onFail},
       source);
}

int64_t AdsFeature::TimeSinceLastShow(AdType type) const {
  // The entries start at -1, so at a total time of 500 a type not yet shown gives 501. Longer
  // times are cut to the maximum.
  return std::min(The<Chronometer::TimeModule>().TotalTime() - lastShow[size_t(type)], MaximumTimeBetweenAds);
}

engine::Json AdsFeature::GenerateSaveData() const {
  // Before the start the parked state is written back as it is, so an early save does not wipe the
  // counters.
  return engine::Json::Object({{AdsManager::SaveKey, manager ? manager->ToJson() : earlyState}});
}

void AdsFeature::PrepareFromSave(const engine::Json& section) {
  if (manager) return manager->InitFromJson(section[AdsManager::SaveKey]);
  earlyState = section[AdsManager::SaveKey];
}

}  // namespace Tovaru::GameCore::Features::Ads
