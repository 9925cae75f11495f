#pragma once
#include "engine/core/event.h"
#include "foundation/assets/addressable_sprite.h"
#include "framework/ui/bundles/bundles.h"

namespace Tovaru::Clans {

enum class StickerType : int32_t {
  Buyable,
  Hided,  // shown only to those who own it
};

struct StickerConfig {
  std::string Id;
  int64_t Price = 0;        // hard currency
  std::string PicturePath;  // within its pack
  Clans::StickerType StickerType = Clans::StickerType::Buyable;

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("price", self.Price, {.required = true, .min = 0});
    field("picture_path_key", self.PicturePath);
    field("sticker_type", self.StickerType);
  }
};

struct StickerData : StickerConfig {
  AddressableSprites::AddressableSprite Picture;  // nothing while its pack is not loaded
};

// Loads all packs together, and lets go of them together. A pack is a bundle with a "config.json":
//
//   {"id": "knight", "stickers": [{"id": "hello", "price": 0, "picture_path_key": "stickers/hello"}]}
class StickersCache {
 public:
  explicit StickersCache(std::vector<Bundler::BundleInfo> bundles) : infos(std::move(bundles)) {}

  void LoadStickerBundles();    // unless they are loaded, or on their way
  void UnloadStickerBundles();  // not while they are on their way
  bool IsLoaded() const { return !bundles.empty(); }

  // Pack after pack. There are none before the first load has ended; later they outlast their pictures.
  const std::optional<std::vector<StickerData>>& Stickers() const { return stickers; }
  const engine::Event<>& OnStickerPacksLoaded() const { return loaded; }

 private:
  engine::Task<> Load();

  std::vector<Bundler::BundleInfo> infos;
  std::vector<engine::Asset<engine::Bundle>> bundles;
  std::optional<std::vector<StickerData>> stickers;
  bool isLoading = false;
  engine::EventSource<> loaded;
};

}  // namespace Tovaru::Clans
