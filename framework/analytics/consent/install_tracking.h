#pragma once
#include "foundation/base/callbacks.h"

namespace Tovaru::GameCore::Features::AppTracking::InstallTracking {

class IAttributionRegistrar {
 public:
  virtual ~IAttributionRegistrar() = default;
  virtual void Register() = 0;
};

// For a platform whose ad networks attribute installs themselves.
struct iOSAttributionRegistrar final : IAttributionRegistrar {
  void Register() override;
};

// Knows the links that brought the player here. It answers whenever it does.
class IAttributionProvider {
 public:
  virtual ~IAttributionProvider() = default;
  virtual bool UrlReceived() const = 0;
  virtual void GetAttributionUrl(Block<std::string> onSuccess, FailBlock onFail) = 0;
  virtual void GetOpenUrl(Block<std::string> onSuccess, FailBlock onFail) = 0;
};

class IInstallTrackingService {
 public:
  virtual ~IInstallTrackingService() = default;
  virtual void SendAttributionUrl(const std::string& url) = 0;
  virtual void SendOpenUrl(const std::string& url) = 0;
};

// Passes those links on to whoever reports them.
class InstallTrackingManager {
 public:
  // This game has no provider.
  explicit InstallTrackingManager(std::vector<std::shared_ptr<IAttributionProvider>> providers = {});
  void RegisterForAttribution();
  void SendAttributionToTrackingServices();
  void ProcessAttribution();  // both

 private:
  std::vector<std::shared_ptr<IAttributionRegistrar>> attributionRegistrars;
  std::vector<std::shared_ptr<IAttributionProvider>> attributionProviders;
  std::vector<std::shared_ptr<IInstallTrackingService>> trackingServices;
};

}  // namespace Tovaru::GameCore::Features::AppTracking::InstallTracking
