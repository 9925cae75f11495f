/*
 * Answers what the platform allows in tracking and hands out the advertising id, through one
 * interface with a provider for each ProviderKind. Callers read the status, ask for the permission
 * or fetch the id; the providers that depend on a permission return DefaultAdvertisingId while it
 * is not given. The trackers work the other way and pass the permission on to a library once that
 * is ready. Two factories at the end choose the implementations.
 */
#include "framework/analytics/consent/tracking_providers.h"

#include "engine/platform/app_platform.h"
#include "engine/platform/consent.h"
#include "engine/platform/device.h"
#include "engine/platform/links.h"
#include "foundation/base/guid.h"
#include "foundation/base/logger.h"
#include "framework/device/platform_services.h"

namespace Tovaru::GameCore::Features::AppTracking {

using engine::The;

AppTrackingProvider::Answer<bool> AppTrackingProvider::GetAdvertisingIdAvailability() {
  const AsyncResultOf<std::string> id = co_await GetAdvertisingIdAsync();
  // A failure keeps its code and message and does not become false, so the caller can tell an
  // error from an id that is not available.
  if (!id.Success()) co_return {id.ErrorCodeOrDefault(), id.ErrorMessage};
  // AppTrackingConsentProvider relies on this: when tracking is denied it hands out
  // DefaultAdvertisingId, and the answer here becomes false.
  co_return !id.Result.empty() && id.Result != DefaultAdvertisingId;
}

namespace {

class AppTrackingAndroidProvider final : public AppTrackingProvider {
 public:
  Answer<AppTrackingStatus> GetAppTrackingStatusAsync() override { co_return AppTrackingStatus::Authorized; }
  Answer<bool> GetAdvertisingIdAvailability() override { co_return true; }
  Answer<std::string> GetAdvertisingIdAsync() override { co_return The<engine::Device>().advertisingId; }
  // Nobody is asked here; the request gives the same Authorized as the status.
  Answer<AppTrackingStatus> RequestAppTrackingAuthorizationAsync() override {
    return GetAppTrackingStatusAsync();
  }
  void RequestAppTrackingSystemSettings() override {
    Logger::Log("AppTrackingAndroidProvider", "System settings requested");
  }
};

class AppTrackingEditorProvider final : public AppTrackingProvider {
 public:
  Answer<AppTrackingStatus> GetAppTrackingStatusAsync() override {
    Say("Requested app tracking status");
    co_return status;
  }
  Answer<bool> GetAdvertisingIdAvailability() override { co_return status == AppTrackingStatus::Authorized; }
  Answer<std::string> GetAdvertisingIdAsync() override {
    const bool may = status == AppTrackingStatus::Authorized;
    Say(may ? "Requested advertising id, generating random in editor"
            : "Requested advertising id, not authorized, returning zeroes");
    // A new id is made for each call, so it must not be taken as the mark of one device.
    co_return may ? GuidUtils::Generate() : std::string(DefaultAdvertisingId);
  }
  Answer<AppTrackingStatus> RequestAppTrackingAuthorizationAsync() override {
    // Set before the status is read below, so the answer is Authorized already. The value lives in
    // this object, and a new provider starts undecided again.
    status = AppTrackingStatus::Authorized;
    Say("Requested authorization, allowing in editor");
    return GetAppTrackingStatusAsync();
  }
  void RequestAppTrackingSystemSettings() override { Say("Open system settings"); }

 private:
  static void Say(const char* line) { Logger::Log("AppTracking", line); }
  AppTrackingStatus status = AppTrackingStatus::Undefined;
};

// The two enumerations count alike.
class AppTrackingConsentProvider final : public AppTrackingProvider {
 public:
  Answer<AppTrackingStatus> GetAppTrackingStatusAsync() override {
    // The cast checks nothing. A value added to one enumeration has to get the same number in the
    // other, or one status would silently turn into another.
    co_return AppTrackingStatus(The<engine::Consent>().Tracking());
  }
  Answer<std::string> GetAdvertisingIdAsync() override {
    const bool may = The<engine::Consent>().Tracking() == engine::TrackingConsent::Authorized;
    co_return may ? The<engine::Device>().advertisingId : std::string(DefaultAdvertisingId);
  }
  Answer<AppTrackingStatus> RequestAppTrackingAuthorizationAsync() override {
    co_return AppTrackingStatus(co_await The<engine::Consent>().RequestTracking());
  }
  void RequestAppTrackingSystemSettings() override { The<engine::Links>().OpenNotificationSettings(); }
};

class SocialSdkAppTracker final : public IAppTracker {
 public:
  void SetTrackingStatus(bool enabled) override { SetWhenReady(enabled).Forget(); }

 private:
  static engine::Task<> SetWhenReady(bool enabled) {
    // The SDK gets the value only when Init is over. The task is static and has its own copy of
    // enabled, so it does not need the tracker while it waits.
    co_await The<SocialSdkService>().Init();
    The<engine::SocialSdk>().SetTracking(enabled);
  }
};

}  // namespace

std::unique_ptr<AppTrackingProvider> CreateAppTrackingProvider(ProviderKind kind) {
  if (kind == ProviderKind::Editor) return std::make_unique<AppTrackingEditorProvider>();
  if (kind == ProviderKind::Consent) return std::make_unique<AppTrackingConsentProvider>();
  // Always ends up here, and so would a new kind without a line of its own above.
  return std::make_unique<AppTrackingAndroidProvider>();
}

std::vector<std::unique_ptr<IAppTracker>> CreateAppTrackers() {
  std::vector<std::unique_ptr<IAppTracker>> trackers;
  trackers.push_back(std::make_unique<SocialSdkAppTracker>());
  return trackers;
}

}  // namespace Tovaru::GameCore::Features::AppTracking
