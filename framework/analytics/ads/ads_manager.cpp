/*
 * Runs a request for an ad from the drawn order of networks to the report of its outcome. The
 * constructor fixes the distribution of each type, drops the networks that cannot be used and
 * starts the rest, possibly after waiting for the tracking status. Show then takes the first
 * network that is ready and wraps the caller's callbacks, so that each outcome also reaches
 * analytics and the view counter. Offer walls go their own way, without events, and their credits
 * pile up until they are taken.
 */
#include "framework/analytics/ads/ads_manager.h"

#include "engine/core/wait.h"
#include "foundation/base/logger.h"

namespace Tovaru::Ads {

using DelegateUtils::SafeInvoke;
using GameCore::Adapters::AppTracking::AppTrackingStatus;

namespace {

constexpr const char* kUnknown = "unknown";

void Refuse(const AdsCallbacks& callbacks, AdsFailCodes code, const char* why) {
  SafeInvoke(callbacks.onFail, int64_t(code), why);
}

}  // namespace

AdsManager::AdsManager(AdsDefaults parameters, AdsModules all, std::string_view country,
                       TrackingStatus* tracking)
    : defaults(std::move(parameters)), modules(std::move(all)) {
  for (AdType type : {AdType::Rewarded, AdType::Interstitial, AdType::OfferWall}) {
    distributions[size_t(type)] = defaults.GetDistribution(type, country);
  }
  const auto& rewarded = distributions[size_t(AdType::Rewarded)];
  // A network that is off for rewarded ads is dropped for the other types too, and without a
  // rewarded distribution none is left. No module is removed after this, so raw pointers to
  // modules hold as long as the manager does.
  std::erase_if(modules, [&](auto& each) {
    return !rewarded || !each->IsEnabled() || !rewarded->IsModuleAvailable(each->Name());
  });
  ActivateModules(tracking).Forget();
}

engine::Task<> AdsManager::ActivateModules(TrackingStatus* tracking) {
  bool mayLoad = true;
  if (tracking) {
    // The wait takes the token of ended, since the code after it works on members of this manager.
    const AppTrackingStatus status = co_await engine::OrCancelled(tracking->GetStatusAsync(), ended.Token());
    mayLoad = CanLoadAds(status) || tracking->AuthorizationRequestedEarlier();
  }
  for (const auto& module : modules) {
    // Listening comes before activation, so that a change raised while a module starts is not
    // missed.
    Listen(*module);
    // Without permission, only a module that asks for a manual first load is held back; the others
    // are told to load all the same.
    module->Activate(mayLoad || !module->ManualFirstAdLoading());
    Logger::Log("AdsManager", "Module activated: " + module->Name());
  }
}

void AdsManager::Listen(AdsNetModule& module) {
  // Interstitial changes are not passed on.
  bag += module.AvailabilityChanged().Subscribe([this](AdType type, bool isReady) {
    if (type == AdType::Rewarded) rewardedChanged.Raise(isReady);
    if (type == AdType::OfferWall) offerWallChanged.Raise(isReady);
  });
  bag += module.OfferWallCreditsReceived().Subscribe([this](double amount) {
    // Listeners get the running total, not the single amount: 2, -3 and 3 raise 2 and then 5.
    if (amount > 0) creditsChanged.Raise(receivedCredits += amount);
  });
}

// Puts each module at the place its name was drawn for. Places stay null where the network was
// dropped or is off for this type, so callers must check each entry.
AdsManager::ModuleOrder AdsManager::DrawOrder(AdType type) const {
  ModuleOrder order{};
  if (!distributions[size_t(type)]) return order;
  const Distribution::Order names = distributions[size_t(type)]->PrioritizeAds();
  for (const auto& module : modules) {
    const auto at = std::find(names.begin(), names.end(), module->Name());
    if (at != names.end()) order[size_t(at - names.begin())] = module.get();
  }
  return order;
}

// Every call draws anew. IsAvailable followed by Show may therefore settle on two different
// networks, though both were ready when asked.
AdsNetModule* AdsManager::FirstReady(AdType type) const {
  for (AdsNetModule* module : DrawOrder(type)) {
    if (module && module->IsAvailable(type)) return module;
  }
  return nullptr;
}

void AdsManager::TryToLoad(AdType type) {
  for (AdsNetModule* module : DrawOrder(type)) {
    if (module) module->TryToLoad(type);
  }
}

engine::Task<bool> AdsManager::TryToLoadAsync(AdType type) {
  std::vector<engine::Task<bool>> loads;
  for (AdsNetModule* module : DrawOrder(type)) {
    if (module) loads.push_back(module->TryToLoadAsync(type));
  }
  bool isAnyReady = false;
  // The await stands on the right of |=, which does not short-circuit, so all loads are waited for
  // even when the first one succeeds.
  for (const auto& load : loads) isAnyReady |= co_await load;
  co_return isAnyReady;
}

void AdsManager::Show(AdType type, AdsCallbacks callbacks, std::string source) {
  // Leaves before the first event, so offer walls never show up as requests.
  if (type == AdType::OfferWall) return ShowOfferWall(callbacks);
  if (source.empty()) source = kUnknown;
  analytics.Request(type, source);
  if (!distributions[size_t(type)]) {
    constexpr const char* kWhy = "No distribution for show";
    Refuse(callbacks, AdsFailCodes::NoDistribution, kWhy);
    return analytics.Error(type, kWhy, kUnknown);
  }
  AdsNetModule* module = FirstReady(type);
  if (!module) {
    Refuse(callbacks, AdsFailCodes::NoAds, "No ads for show");
    analytics.NothingReady(type);
    // The caller has already been refused. This load only serves a later show.
    return TryToLoad(type);
  }
  // The name is told before the show starts, so the caller has it when any outcome arrives.
  SafeInvoke(callbacks.onPlatformSelected, module->Name());
  analytics.Start(type, module->Name());
  module->Show(type, Reporting(type, callbacks, module->Name(), source));
}

// Wraps the callbacks for one show. The handlers hold copies of the callbacks, name and source,
// because a network may answer long after Show has returned.
ShowHandlers AdsManager::Reporting(AdType type, const AdsCallbacks& callbacks, const std::string& name,
                                   const std::string& source) {
  // Shared by the copies of the handlers. When an interstitial fails and then succeeds, the caller
  // hears both, but no view is counted or posted.
  auto hasFailed = std::make_shared<bool>();  // an interstitial ends with a success even then
  ShowHandlers handlers;
  handlers.onSuccess = [=, this] {
    SafeInvoke(callbacks.onSuccess, name);
    if (*hasFailed) return;
    // Counting comes before the view event, so the tenth view posts "ads_10_watched" first and
    // "ads_rew_view" after it.
    SetViewCounter(viewCounter + 1);
    analytics.View(type, name, source);
  };
  handlers.onSkip = [=, this] {
    SafeInvoke(callbacks.onSkip);
    analytics.Skip(name);
  };
  handlers.onClick = [=, this] {
    SafeInvoke(callbacks.onClick);
    if (type == AdType::Rewarded) analytics.Click(name);
  };
  handlers.onFail = [=, this](int64_t code, const ErrorMessage& message) {
    *hasFailed = true;
    SafeInvoke(callbacks.onFail, code, message);
    analytics.Error(type, engine::Format("Code: {0}; Message: {1}", code, message.value_or("")), name);
  };
  return handlers;
}

void AdsManager::ShowOfferWall(const AdsCallbacks& callbacks) {
  if (!distributions[size_t(AdType::OfferWall)])
    return Refuse(callbacks, AdsFailCodes::NoDistribution, "No distribution for offerwall");
  AdsNetModule* module = FirstReady(AdType::OfferWall);
  if (!module) return Refuse(callbacks, AdsFailCodes::NoAds, "No offer wall to show");
  // Skips and clicks are not passed on for an offer wall.
  module->Show(AdType::OfferWall,
               {.onSuccess = [opened = callbacks.onSuccess, module] { SafeInvoke(opened, module->Name()); },
                .onFail = callbacks.onFail});
}

void AdsManager::SetViewCounter(int64_t count) {
  // Setting the same count again reports nothing, and a jump from 9 to 11 passes 10 in silence.
  if (std::exchange(viewCounter, count) == count) return;
  if (viewCounter == 10 || viewCounter == 20 || viewCounter == 30) analytics.Watched(viewCounter);
}

engine::Subscription AdsManager::OnOfferWallCreditsReceived(Block<double> listener) {
  engine::Subscription subscription = creditsChanged.Subscribe(listener);
  // Credits may have come before anyone listened, so the total is told at once. Telling does not
  // clear it; that takes TakeOfferWallCredits.
  if (receivedCredits > 0) listener(receivedCredits);
  return subscription;
}

void AdsManager::SetAnalyticsAdapter(IAnalyticsAdapter* adapter) {
  analytics.adapter = adapter;
  for (const auto& module : modules) module->InjectAnalyticsAdapter(adapter);
}

void AdsManager::OnAppPaused() {
  for (const auto& module : modules) module->OnAppPaused();
}

void AdsManager::OnAppResumed() {
  for (const auto& module : modules) module->OnAppResumed();
}

engine::Json AdsManager::ToJson() const {
  // Credits not yet taken are saved too, so they outlive the run.
  return engine::Json::Object({{"vw_cntr", viewCounter}, {"rcvd_crdts", receivedCredits}});
}

void AdsManager::InitFromJson(const engine::Json& saved) {
  if (saved.IsNothing()) return;
  // Set directly and not through SetViewCounter, so that loading a count of 10 does not report it
  // again.
  viewCounter = saved["vw_cntr"].AsLong();
  // Added and not assigned, because a network may have paid out before the save was read.
  receivedCredits += saved["rcvd_crdts"].AsDouble();
}

void Mocking::AdsManagerMock::TryToLoad(AdType type) {
  Logger::Log("AdsMock", type == AdType::Rewarded ? "TryToLoadRewardedAds" : "TryToLoadInterstitialAds");
}

void Mocking::AdsManagerMock::Show(AdType, AdsCallbacks callbacks, std::string source) {
  // There is no network here, so the success carries the source in the place of its name.
  SafeInvoke(callbacks.onSuccess, source.empty() ? kUnknown : source);
}

}  // namespace Tovaru::Ads
