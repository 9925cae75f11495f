/*
 * Collects the links that brought the player to the game and reports them to analytics. The
 * manager asks each provider that has not received its link yet, and gives it callbacks that pass
 * the answers to the tracking services. Those send each link as a special event, named after its
 * kind. Empty links are dropped on the way.
 */
#include "framework/analytics/consent/install_tracking.h"

#include "engine/core/context.h"
#include "engine/platform/analytics.h"
#include "foundation/base/logger.h"

namespace Tovaru::GameCore::Features::AppTracking::InstallTracking {

namespace {

struct AttributionRegistrarMock final : IAttributionRegistrar {
  void Register() override { Logger::Log("AttributionRegistrarMock", "Registered for attribution."); }
};

class AnalyticsSdkTrackingService final : public IInstallTrackingService {
 public:
  void SendAttributionUrl(const std::string& url) override { Report("referral", url); }
  void SendOpenUrl(const std::string& url) override { Report("app_open", url); }

 private:
  static void Report(const std::string& kind, const std::string& url) {
    if (url.empty()) return;
    Logger::Log("AnalyticsSdkTrackingService",
                engine::Format("Reporting the {0} link {1} to analytics", kind, url));
    engine::The<engine::Analytics>().SendSpecial(kind, engine::Json::Object({{"url", url}}));
  }
};

}  // namespace

void iOSAttributionRegistrar::Register() {
  Logger::Log("iOSAttributionRegistrar", "Registered for ad network attribution");
}

InstallTrackingManager::InstallTrackingManager(std::vector<std::shared_ptr<IAttributionProvider>> providers)
    : attributionRegistrars{std::make_shared<AttributionRegistrarMock>()},
      attributionProviders(std::move(providers)),
      trackingServices{std::make_shared<AnalyticsSdkTrackingService>()} {}

void InstallTrackingManager::ProcessAttribution() {
  RegisterForAttribution();
  SendAttributionToTrackingServices();
}

void InstallTrackingManager::RegisterForAttribution() {
  for (const auto& registrar : attributionRegistrars) registrar->Register();
}

void InstallTrackingManager::SendAttributionToTrackingServices() {
  auto toAll = [this](auto send) {
    // The closure copies the list of services and does not hold the manager, so a late answer
    // still finds them when the manager is gone. send points to the member to call, which lets one
    // closure serve both kinds of link.
    return [services = trackingServices, send](const std::string& url) {
      if (url.empty()) return;
      for (const auto& service : services) (*service.*send)(url);
    };
  };
  auto log = [](int64_t, const ErrorMessage& message) {
    Logger::Log("InstallTrackingManager", message.value_or(""));
  };
  for (const auto& provider : attributionProviders) {
    // Checked once for both requests, so a provider whose flag flips during GetAttributionUrl is
    // still asked for its open link in this pass. The next pass skips it for both.
    if (provider->UrlReceived()) continue;
    provider->GetAttributionUrl(toAll(&IInstallTrackingService::SendAttributionUrl), log);
    provider->GetOpenUrl(toAll(&IInstallTrackingService::SendOpenUrl), log);
  }
}

}  // namespace Tovaru::GameCore::Features::AppTracking::InstallTracking
