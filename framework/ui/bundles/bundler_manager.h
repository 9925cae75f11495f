#pragma once
#include "engine/scene/component.h"
#include "framework/core/start_services.h"
#include "framework/ui/bundles/bundles.h"

namespace Tovaru::Bundler {

struct BundlerEventArgs {
  bool IsStarted = false;
  std::string Error;
  bool IsFinished() const { return !IsStarted; }
  bool HasError() const { return !Error.empty(); }
};

struct CachingStatusEventArgs {
  int32_t ItemIndex = 0;
  float ItemProgress = 0;  // 0 to 1
};

// Downloads at the start what the game must have, before it goes on. It stands in the root scene; without a
// configuration there is nothing to do.
class BundlerManager final : public engine::Component, public GameCore::IBundler {
 public:
  engine::Task<bool> CacheBundles() override;
  bool ConfigurationExists() const { return configuration != nullptr; }
  void ApplyPatch(const engine::Json& patch);

  bool OnCachePreparing() const { return isPreparing; }
  bool CachePrepared() const { return isCached; }
  int32_t CacheItemCount() const { return itemCount; }  // 0 unless it is at work
  const engine::Event<const BundlerEventArgs&>& OnCachingStateChanged() const { return stateChanged; }
  // Its listeners hear one caching only.
  const engine::Event<const CachingStatusEventArgs&>& OnCachingItemStatusChanged() const {
    return statusChanged;
  }
  void CleanCacheObservables();

  static void Fields(auto& self, auto& field) { field("configuration", self.configuration); }

 private:
  static engine::Task<bool> Cache(engine::Ref<BundlerManager> self);
  // Whether they all are there now.
  static engine::Task<bool> DownloadAll(engine::Ref<BundlerManager> self, std::vector<BundleInfo> bundles);

  std::shared_ptr<BundleMetaConfiguration> configuration;
  engine::Task<bool> caching;
  bool isPreparing = false, isCached = false;
  int32_t itemCount = 0;
  engine::EventSource<const BundlerEventArgs&> stateChanged;
  engine::EventSource<const CachingStatusEventArgs&> statusChanged;
};

}  // namespace Tovaru::Bundler
