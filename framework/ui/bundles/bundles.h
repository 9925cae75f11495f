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
  std::string localPath;                         // below the content folder
  std::string remotePathAndroid, remotePathIOS;  // the game downloads from the first
  bool isForceCached = false;                    // downloaded when the game starts

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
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

  const BundleInfo* Find(int32_t id) const;
  const BundleInfo* Find(std::string_view name) const;  // in any letter case
  // {"data": [bundles]}: those with a known id are replaced, others added.
  void ApplyPatch(const engine::Json& patch);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("bundles", self.bundles);
  }
};

// Downloads a bundle unless this device has it. It is there when the task has ended; a failure is thrown.
struct BundleDownload {
  engine::Task<> task;
  std::shared_ptr<std::atomic<float>> progress;  // 0 to 1
};
BundleDownload DownloadBundle(BundleInfo info);

// The bundle, ready to be used for as long as it is held:
//
//   Task<Asset<Bundle>> loading = LoadBundle(info);
//   Asset<Bundle> stickers = co_await loading;
//   Task<Asset<Sprite>> wave = The<Assets<Sprite>>().Load("stickers/wave");
//
// All who ask at the same time share one load. A failure is thrown, and the next one tries again.
engine::Task<engine::Asset<engine::Bundle>> LoadBundle(BundleInfo info);

}  // namespace Tovaru::Bundler
