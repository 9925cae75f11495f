/*
 * Downloads the required bundles one after another and reports on it through two events.
 * CacheBundles starts a run or hands out the one under way, Cache wraps it in flags and state
 * events, and DownloadAll polls the progress every frame. The component may go during a wait, so
 * the coroutines are static and test their reference afterwards.
 */
#include "framework/ui/bundles/bundler_manager.h"

#include "engine/core/wait.h"
#include "engine/scene/object.h"
#include "foundation/base/logger.h"

using engine::Ref;
using engine::Task;

namespace Tovaru::Bundler {

constexpr float kLeastProgress = 0.001f;  // that is worth telling

void BundlerManager::ApplyPatch(const engine::Json& patch) {
  if (configuration) configuration->ApplyPatch(patch);
}

void BundlerManager::CleanCacheObservables() {
  statusChanged.Clear();
  itemCount = 0;
}

Task<bool> BundlerManager::CacheBundles() {
  if (!configuration || isCached) return Task<bool>::Done(true);
  // Callers during a run share its task. After a failure isCached is still false, so the next call
  // tries again.
  if (!isPreparing) caching = Cache(this);
  return caching;
}

Task<bool> BundlerManager::Cache(Ref<BundlerManager> self) {
  std::vector<BundleInfo> wanted = self->configuration->GenerateBundleInfoToCacheList();
  self->isPreparing = true;
  self->itemCount = int32_t(wanted.size());
  self->statusChanged.Raise({});
  self->stateChanged.Raise({.IsStarted = true});
  bool isCached = false;
  try {
    isCached = co_await DownloadAll(self, std::move(wanted));
  } catch (const std::exception& error) {
    // A failure is logged and becomes false, so the code below still resets the flags.
    Logger::Error("Bundler", error.what());
  }
  if (!self) co_return false;
  self->isCached = isCached;
  self->isPreparing = false;
  self->stateChanged.Raise({.Error = isCached ? "" : "Caching failed"});
  // Comes after the last state event, so its listeners can still read the item count.
  self->CleanCacheObservables();
  co_return isCached;
}

Task<bool> BundlerManager::DownloadAll(Ref<BundlerManager> self, std::vector<BundleInfo> bundles) {
  for (size_t index = 0; index < bundles.size(); ++index) {
    CachingStatusEventArgs status{int32_t(index)};
    // Cache has already raised the status for item 0.
    if (index > 0) self->statusChanged.Raise(status);
    const BundleDownload download = DownloadBundle(bundles[index]);
    while (!download.task.IsDone()) {
      co_await engine::NextFrame();
      if (!self) co_return false;
      const float progress = *download.progress;
      // Measured from the last value told: after 0.5, 0.5005 is passed over and 0.502 is told.
      if (progress - status.ItemProgress <= kLeastProgress) continue;
      status.ItemProgress = progress;
      self->statusChanged.Raise(status);
    }
    // Called for the error that a failed download raises here.
    download.task.Result();
  }
  co_return true;
}

}  // namespace Tovaru::Bundler
