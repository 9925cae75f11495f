#pragma once
#include "engine/data/bundles.h"
#include "engine/data/fields.h"

namespace Tovaru::Bundler {

// Which bundle, and where it is to be had.
struct BundleInfo {
  int32_t id = 0;  // changes from afar name bundles by it
  std::string name;
  uint32_t version = 0;                          // another one takes the place of what was downloaded
  bool isLocal = false;                          // came with the game
  std::optional<std::string> localPath;          // below the content folder
  std::string remotePathAndroid, remotePathIOS;  // the game downloads from the first
  bool isForceCached = false;                    // downloaded when the game starts

  bool IsPackaged() const { return isLocal && localPath; }  // a local one without a path is downloaded
  const std::string& Path() const { return IsPackaged() ? *localPath : remotePathAndroid; }

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("name", self.name);
    field("version", self.version);
    field("is_local", self.isLocal);
    field("local_path", self.localPath);
    field("remote_path_android", self.remotePathAndroid);
    field("remote_path_ios", self.remotePathIOS);
    field("is_force_cached", self.isForceCached);
  }
};

// All bundles that the game knows.
struct BundleConfiguration {
  std::vector<BundleInfo> bundles;

  const BundleInfo* Find(int32_t id) const;             // of two with one id, the later
  const BundleInfo* Find(std::string_view name) const;  // in any letter case
  // {"data": [bundles]}: each replaces the first with its id, or is added.
  void ApplyPatch(const engine::Json& patch);

  static void Fields(auto& self, auto& field) { field("bundles", self.bundles); }
};

// Which bundles there are, and which of them the start waits for.
class BundleMetaConfiguration {
 public:
  virtual ~BundleMetaConfiguration() = default;
  virtual std::vector<BundleInfo> GenerateAllBundleInfoList() const = 0;
  virtual std::vector<BundleInfo> GenerateBundleInfoToCacheList() const = 0;  // in the order of downloading
  virtual void ApplyPatch(const engine::Json& patch) = 0;
};

// One list, in which those for the start are marked: {"type": "BundleList", "bundles": [...]}.
class BundleList final : public BundleMetaConfiguration {
 public:
  std::vector<BundleInfo> GenerateAllBundleInfoList() const override { return list.bundles; }
  std::vector<BundleInfo> GenerateBundleInfoToCacheList() const override;
  void ApplyPatch(const engine::Json& patch) override { list.ApplyPatch(patch); }

  static void Fields(auto& self, auto& field) { BundleConfiguration::Fields(self.list, field); }

 private:
  BundleConfiguration list;
};

// Downloads a bundle unless this device has it. It is there when the task has ended; a failure is thrown.
struct BundleDownload {
  engine::Task<> task;
  std::shared_ptr<std::atomic<float>> progress;  // 0 to 1
};
BundleDownload DownloadBundle(BundleInfo info);

// The bundle, ready to be used for as long as it is held:
//
//   Asset<Bundle> stickers = co_await LoadBundle(info);
//   Task<Asset<Sprite>> wave = The<Assets<Sprite>>().Load("stickers/wave");
//
// All who ask at the same time share one load. A failure is thrown, and the next one tries again.
engine::Task<engine::Asset<engine::Bundle>> LoadBundle(BundleInfo info);

void ClearBundleCache(const BundleInfo& info);  // deletes every version that was downloaded

template <class T>
struct AssetLoadInfo {
  engine::Asset<T> asset;
  engine::Asset<engine::Bundle> bundle;
  bool Success() const { return asset != nullptr; }
};

bool HasAsset(const engine::Bundle& bundle, std::string_view address);

// Without an asset when there is no bundle, or it has no T of that address.
template <class T>
engine::Task<AssetLoadInfo<T>> LoadAsset(engine::Asset<engine::Bundle> bundle, std::string address) {
  auto& assets = engine::The<engine::Assets<T>>();
  AssetLoadInfo<T> loaded{nullptr, bundle};
  if (bundle && HasAsset(*bundle, address) && assets.Exists(address))
    loaded.asset = co_await assets.Load(address);
  co_return loaded;
}

}  // namespace Tovaru::Bundler
