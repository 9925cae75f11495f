#pragma once
#include "engine/core/cancel.h"
#include "engine/core/event.h"
#include "engine/core/task.h"
#include "foundation/adapters/analytics_service.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::Ads {

using GameCore::Adapters::IAnalyticsAdapter;

// The networks, as the parameters name them.
namespace Constants {
constexpr const char *AlphaAdsKey = "alpha", *BravoAdsKey = "bravo", *CharlieAdsKey = "charlie",
                     *DeltaAdsKey = "delta", *EchoAdsKey = "echo", *MediationSdkKey = "mediation",
                     *FoxtrotAdsKey = "foxtrot";
}

enum class AdType : int32_t { Rewarded, Interstitial, OfferWall };

struct AdsSettings {
  std::string AlphaSdkKey;
};

// What a network tells of one show. Only rewarded ads are ever skipped.
struct ShowHandlers {
  Block<> onSuccess, onSkip, onClick;
  FailBlock onFail;
};

// One network. As it stands here it is connected to nothing, and so never has anything to show.
class AdsNetModule {
 public:
  AdsNetModule(const engine::Json& section, std::string name);
  virtual ~AdsNetModule() = default;

  const std::string& Name() const { return name; }
  bool IsEnabled() const { return !section.IsNothing(); }
  bool ManualFirstAdLoading() const { return section["manual_first_loading"].AsBool(); }
  void Activate(bool loadAdsOnActivation);  // once

  virtual bool IsAvailable(AdType) const { return false; }
  virtual void Show(AdType type, ShowHandlers handlers);
  virtual void TryToLoad(AdType) {}
  // Whether one is ready then.
  virtual engine::Task<bool> TryToLoadAsync(AdType) { return engine::Task<bool>::Done(false); }
  virtual void InjectAnalyticsAdapter(IAnalyticsAdapter*) {}
  virtual void OnAppPaused() {}
  virtual void OnAppResumed() {}

  const engine::Event<AdType, bool>& AvailabilityChanged() const { return availabilityChanged; }
  const engine::Event<double>& OfferWallCreditsReceived() const { return creditsReceived; }

 protected:
  virtual void ProcessActivate(bool /*loadAdsOnActivation*/) {}
  std::string Setting(const char* key) const { return section[key].AsText(); }

  engine::EventSource<AdType, bool> availabilityChanged;
  engine::EventSource<double> creditsReceived;

 private:
  const engine::Json section;  // of the parameters: its keys and ad units
  std::string name;
  bool activated = false;
};

using AdsModules = std::vector<std::unique_ptr<AdsNetModule>>;

// All seven, also those that the parameters leave out, in the order in which they start.
AdsModules CreateModules(const engine::Json& parameters, const AdsSettings& settings);

}  // namespace Tovaru::Ads
