#pragma once
#include "engine/scene/component.h"
#include "framework/core/start_services.h"
#include "framework/ui/bundles/bundles.h"

namespace Tovaru::Bundler {

struct CachingStatus {
  int32_t itemIndex = 0, itemCount = 0;
  float itemProgress = 0;  // 0 to 1
};

// Downloads at the start what the game must have, before it goes on. It stands in the root scene; without a
// configuration there is nothing to do.
class BundlerManager final : public engine::Component, public GameCore::IBundler {
 public:
  engine::Task<bool> CacheBundles() override;
  const engine::Event<const CachingStatus&>& OnCachingStatus() const { return statusChanged; }
  const BundleConfiguration& Configuration() const { return configuration; }
  void ApplyPatch(const engine::Json& patch) { configuration.ApplyPatch(patch); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("configuration", self.configuration);
  }

 private:
  static engine::Task<bool> Cache(engine::Ref<BundlerManager> self);

  BundleConfiguration configuration;
  engine::Task<bool> caching;
  bool isCached = false;
  engine::EventSource<const CachingStatus&> statusChanged;
};

}  // namespace Tovaru::Bundler
