/*
 * Shows adverts as windows inside the game. LocalAds::Present opens a LocalAdWindow, whose task
 * ends when the window is gone and tells whether the countdown had run out by then.
 * AdsDebuggerWindow does not open that window itself: it asks AdsFeature, and shows what is ready
 * and how the last advert ended. InstallLocalAds puts the service into the current context, so one
 * must exist by then.
 */
#include "app/stand_ins/local_ads.h"

#include "app/stand_ins/local_window.h"
#include "engine/core/clock.h"
#include "engine/core/wait.h"
#include "engine/data/translations.h"
#include "engine/platform/ads.h"
#include "engine/scene/templates.h"
#include "framework/analytics/ads/ads_feature.h"
#include "framework/core/tqgc.h"

namespace app {

namespace {

using namespace engine;
using namespace Tovaru::GameCore;
using Features::Ads::AdType;

// Stands in for an advert: five seconds to wait, a picture to tap, and a cross.
class LocalAdWindow final : public LocalWindow {
 public:
  static Task<bool> Run(AdKind kind, std::function<void()> onClick) {
    const Ref<LocalAdWindow> window = &Instantiate("stand_ins/ad").Get<LocalAdWindow>();
    const Subscription clicks = window->picture->OnClick().Subscribe(onClick);
    const char* done = kind == AdKind::Rewarded ? "LOCAL_AD_REWARD" : "LOCAL_AD_DONE";
    float left = 5;
    // Only the closing of the window ends this loop; the countdown runs on below zero until then.
    // Closed with 1.2 seconds left, the result is false; closed after the five seconds, it is
    // true. The window may go during the wait for a frame, so it is tested again before each use.
    for (; window; left -= The<Clock>().UnscaledDelta()) {
      // Rounded up, so 4.2 shows as 5 and 0.3 as 1, and a 0 is not shown before the closing text.
      window->status->SetText(left > 0 ? Format("{0}", int32_t(std::ceil(left))) : Translate(done));
      co_await NextFrame();
    }
    co_return left <= 0;
  }

  static void Fields(auto& self, auto& field) {
    LocalWindow::Fields(self, field);
    field("picture", self.picture);
  }

 private:
  Ref<ui::Button> picture;
};

// Says which adverts are ready, and plays them.
class AdsDebuggerWindow final : public LocalWindow {
 public:
  void OnCreated() override {
    // Without this call the cross, the back key and the farewell would not close the window.
    LocalWindow::OnCreated();
    bag += rewarded->OnClick().Subscribe([this] { Show(AdType::Rewarded); });
    bag += interstitial->OnClick().Subscribe([this] { Show(AdType::Interstitial); });
  }
  void OnFrame() override {
    // Looked up in each frame; as long as there is no such feature, both kinds are shown as not
    // ready.
    auto* ads = FindThe<Features::Ads::AdsFeature>();
    auto line = [ads](const char* name, AdType type) {
      const bool isReady = ads && ads->Manager().IsAvailable(type);
      return Translate(name) + ": " + Translate(isReady ? "LOCAL_AD_READY" : "LOCAL_AD_NOT_READY") + "\n";
    };
    status->SetText(line("LOCAL_AD_REWARDED", AdType::Rewarded) +
                    line("LOCAL_AD_INTERSTITIAL", AdType::Interstitial) + Translate(outcome));
  }

  static void Fields(auto& self, auto& field) {
    LocalWindow::Fields(self, field);
    field("rewarded", self.rewarded);
    field("interstitial", self.interstitial);
  }

 private:
  void Show(AdType type) {
    // Makes one callback for each ending, whatever arguments it is called with. An advert can end
    // after this window has been closed, so the callback holds a reference that it can test.
    auto ending = [self = Ref<AdsDebuggerWindow>(this)](const char* key) {
      return [self, key](const auto&...) {
        if (self) self->outcome = key;
      };
    };
    auto* ads = FindThe<Features::Ads::AdsFeature>();
    if (ads)
      ads->Show(type,
                {.onSuccess = ending("LOCAL_AD_WATCHED"),
                 .onSkip = ending("LOCAL_AD_SKIPPED"),
                 .onFail = ending("LOCAL_AD_FAILED")},
                "debugger");
  }
  Ref<ui::Button> rewarded, interstitial;
  // A key and not a finished text: OnFrame translates it each time, so it follows a change of
  // language.
  const char* outcome = "LOCAL_AD_CHOOSE";
};

class LocalAds final : public engine::Ads {
 public:
  void ShowDebugger() override { Instantiate("stand_ins/ads_debugger"); }

 private:
  Task<bool> Present(AdKind kind, std::string unit) override {
    // Copies kind and unit, because a tap comes after Present has returned and its parameters are
    // gone.
    return LocalAdWindow::Run(kind, [=, this] { events.Raise({AdEvent::What::Clicked, kind, unit}); });
  }
};

}  // namespace

void InstallLocalAds() {
  The<ComponentTypes>().Add<LocalAdWindow>("LocalAdWindow");
  The<ComponentTypes>().Add<AdsDebuggerWindow>("AdsDebuggerWindow");
  Context::Current().Put<engine::Ads>(std::make_unique<LocalAds>());
}

}  // namespace app
