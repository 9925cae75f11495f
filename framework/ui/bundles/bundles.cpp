/*
 * Keeps and patches the list of known bundles, and opens a bundle from the content folder or after
 * a download. DownloadBundle sees to it that the file is there, and callers who want the same file
 * share one running download. LoadBundle waits for that and then opens the file. The shared state
 * is the Downloads table, keyed by local file.
 */
#include "framework/ui/bundles/bundles.h"

#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/net/http.h"
#include "foundation/net/server_address.h"

using engine::Asset;
using engine::Bundle;
using engine::Task;
using engine::The;

namespace Tovaru::Bundler {

const BundleInfo* BundleConfiguration::Find(int32_t id) const {
  // Searches from the back, so the last of several entries with one id wins; the search by name
  // takes the first.
  auto at = std::find_if(bundles.rbegin(), bundles.rend(), [&](auto& each) { return each.id == id; });
  // Points into the vector, so it holds only until the list changes, as in ApplyPatch.
  return at == bundles.rend() ? nullptr : &*at;
}

const BundleInfo* BundleConfiguration::Find(std::string_view name) const {
  auto at = std::find_if(bundles.begin(), bundles.end(),
                         [&](auto& each) { return engine::EqualsIgnoringCase(each.name, name); });
  return at == bundles.end() ? nullptr : &*at;
}

void BundleConfiguration::ApplyPatch(const engine::Json& patch) {
  for (const engine::Json& each : patch["data"].AsList()) {
    auto info = engine::Read<BundleInfo>(each);
    // Ids below 1 are passed over. A known id has its whole entry replaced, not merged field by
    // field.
    if (info.id < 1) continue;
    auto known = std::find_if(bundles.begin(), bundles.end(), [&](auto& old) { return old.id == info.id; });
    if (known != bundles.end()) {
      *known = std::move(info);
    } else {
      bundles.push_back(std::move(info));
    }
  }
}

std::vector<BundleInfo> BundleList::GenerateBundleInfoToCacheList() const {
  // A copy, so that the erasing leaves the list itself whole.
  std::vector<BundleInfo> marked = list.bundles;
  std::erase_if(marked, [](const BundleInfo& info) { return !info.isForceCached; });
  return marked;
}

// ---- Loading ----

namespace {

constexpr int32_t kLongestDownload = 600;  // seconds

struct Downloads {
  std::map<std::string, BundleDownload> byFile;
};

std::string NameOf(const BundleInfo& info) { return info.name.empty() ? info.remotePathAndroid : info.name; }

// A broken file goes, so that the next one who wants it downloads it anew.
Task<Asset<Bundle>> OpenDownloaded(std::string file) {
  try {
    co_return co_await The<engine::Assets<Bundle>>().Load(file);
  } catch (const std::exception&) {
    engine::DeleteFile(file);
    throw;
  }
}

Task<> Download(BundleInfo info, std::string file, std::shared_ptr<std::atomic<float>> progress) {
  auto request = engine::HttpRequest::Download(WholeAddress(info.remotePathAndroid), file);
  request.timeout = kLongestDownload;
  request.progress = progress;
  const engine::HttpReply reply = co_await The<engine::Http>().Fetch(std::move(request));
  if (!reply.IsDone()) {
    throw std::runtime_error("The bundle \"" + NameOf(info) + "\" cannot be downloaded: " + reply.error);
  }
  // Opened once as a test before the clean-up: a broken file throws here, and the clean-up is not
  // reached.
  co_await OpenDownloaded(file);
  engine::DeleteDownloadedBundles(NameOf(info), info.version);
}

std::string LocalFile(const BundleInfo& info) {
  // A path that leads out of the content folder, such as through "..", gives nothing and ends in
  // the error below.
  if (auto path = engine::PathInside(The<engine::Content>().Root(), info.Path())) return *path;
  throw std::runtime_error("The bundle \"" + info.name + "\" does not lie in the content folder: \"" +
                           info.Path() + "\"");
}

// Says whether it really came with the game.
Task<> TryLocal(BundleInfo info) { co_await LoadBundle(std::move(info)); }

}  // namespace

BundleDownload DownloadBundle(BundleInfo info) {
  // Nothing is downloaded, so the progress stays 0; the task fails if the bundle cannot be loaded.
  if (info.IsPackaged()) return {TryLocal(std::move(info)), std::make_shared<std::atomic<float>>(0.0f)};
  const std::string file = engine::DownloadedBundle(NameOf(info), info.version);
  // A reference into a std::map stays valid when other entries are added.
  BundleDownload& download = The<Downloads>().byFile[file];
  // Tested before the file is looked for, since a running download may already have left a part of
  // it on disk. A new entry holds a default task, which counts as done and falls through.
  if (!download.task.IsDone()) return download;
  // Done, with no progress object: callers must test the task before they read the progress.
  if (The<engine::Assets<Bundle>>().Exists(file)) return {};
  download.progress = std::make_shared<std::atomic<float>>(0.0f);
  download.task = Download(std::move(info), file, download.progress);
  return download;
}

Task<Asset<Bundle>> LoadBundle(BundleInfo info) {
  if (info.IsPackaged()) {
    co_return co_await The<engine::Assets<Bundle>>().Load(LocalFile(info));
  }
  const BundleDownload download = DownloadBundle(info);
  // A failed download throws here, before the file is opened.
  co_await download.task;
  co_return co_await OpenDownloaded(engine::DownloadedBundle(NameOf(info), info.version));
}

void ClearBundleCache(const BundleInfo& info) { engine::DeleteDownloadedBundles(NameOf(info)); }

// An address is a path without the folder of its kind and without its ending.
bool HasAsset(const Bundle& bundle, std::string_view address) {
  // "UI/Shop" becomes "/ui/shop.", which is found in "assets/ui/shop.png" but not in
  // "assets/ui/shopping.png" or "assets/gui/shop.png". The file names are not lowered, so they
  // must be in lower case already.
  const std::string stem = "/" + engine::ToLower(address) + ".";
  const Bundle::Files& files = bundle.GetFiles();
  return std::any_of(files.begin(), files.end(),
                     [&](auto& file) { return file.first.find(stem) != std::string::npos; });
}

}  // namespace Tovaru::Bundler
