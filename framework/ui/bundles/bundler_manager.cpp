#include "framework/ui/bundles/bundler_manager.h"

#include "engine/core/wait.h"
#include "engine/scene/object.h"
#include "foundation/base/logger.h"

using engine::Ref;
using engine::Task;

namespace Tovaru::Bundler {

Task<bool> BundlerManager::CacheBundles() {
  if (caching.IsDone() && !isCached) caching = Cache(this);
  return caching;
}

Task<bool> BundlerManager::Cache(Ref<BundlerManager> self) {
  std::vector<BundleInfo> wanted;
  for (const BundleInfo& info : self->configuration.bundles) {
    if (info.isForceCached && !info.isLocal) wanted.push_back(info);
  }
  CachingStatus status{0, int32_t(wanted.size()), 0};
  for (const BundleInfo& info : wanted) {
    self->statusChanged.Raise(status);
    const BundleDownload download = DownloadBundle(info);
    while (!download.task.IsDone()) {
      co_await engine::NextFrame();
      if (!self) co_return false;
      const float progress = *download.progress;
      if (progress <= status.itemProgress) continue;
      status.itemProgress = progress;
      self->statusChanged.Raise(status);
    }
    try {
      download.task.Result();
    } catch (const std::exception& error) {
      Logger::Error("Bundler", error.what());
      co_return false;
    }
    status = {status.itemIndex + 1, status.itemCount, 0};
  }
  co_return self->isCached = true;
}

}  // namespace Tovaru::Bundler
