/*
 * Loads sticker packs from bundles and merges them into one catalogue in the configured order.
 * LoadPack reads a pack's description and starts its pictures; Load waits for the packs, drops
 * repeated ids and raises loaded. Trouble with a pack, sticker or picture is logged and costs only
 * that part. Unloading drops pictures and bundles but keeps the catalogue.
 */
#include "clans/core/modules/stickers_cache.h"

#include <set>

#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"

namespace Tovaru::Clans {

using engine::Asset;
using engine::Bundle;
using engine::Json;
using engine::Task;

namespace {

struct StickerPack {
  std::string id;
  std::vector<StickerData> stickers;
  Asset<Bundle> bundle;  // none: the pack could not be loaded
};

void WarnOfPack(std::string_view message) { Logger::Warning("[StickersCache]", message); }

// A pack may be downloaded. What it names must be its own, and no file of the game or of this device.
bool IsOwnPicture(const Bundle& bundle, const std::string& address) {
  // The address "stickers/hello" becomes "art/stickers/hello.svg". It passes only if the pack
  // lists that file in lower case and no file can be read at the same place under the content
  // root.
  const std::string file = "art/" + address + ".svg";
  const auto beside = engine::PathInside(engine::The<engine::Content>().Root(), file);
  return bundle.GetFiles().contains(engine::ToLower(file)) && beside && !engine::ReadFile(*beside);
}

Task<Asset<engine::Sprite>> LoadStickerPicture(Asset<Bundle> bundle, std::string address) {
  try {
    if (IsOwnPicture(*bundle, address))
      co_return co_await engine::The<engine::Assets<engine::Sprite>>().Load(address);
    WarnOfPack("The pack has no picture of its own named \"" + address + "\"");
  } catch (const std::exception& error) {
    WarnOfPack(error.what());
  }
  // Without a picture the sticker still stays in its pack.
  co_return nullptr;
}

Json PackDescription(const Bundle& bundle) {
  // A missing or unreadable description gives a Json that isn't an object, which LoadPack takes as
  // a failed pack.
  const auto file = bundle.GetFiles().find("config.json");
  return file == bundle.GetFiles().end() ? Json() : Json::TryParse(file->second).value_or(Json());
}

Task<StickerPack> LoadPack(Bundler::BundleInfo info) {
  const std::string which = engine::Format("Bundle with id:{0}]", info.id);
  Asset<Bundle> bundle;
  try {
    bundle = co_await Bundler::LoadBundle(info);
  } catch (const std::exception& error) {
    WarnOfPack(which + " Loading Error: " + error.what());
    // An empty pack has no bundle, and by that Load knows to skip it.
    co_return {};
  }
  const Json description = PackDescription(*bundle);
  if (!description.IsObject()) {
    WarnOfPack(which + (bundle->GetFiles().empty() ? " does not have" : " Bundle Config Loading Error"));
    co_return {};
  }

  StickerPack pack{.id = description["id"].AsText(), .bundle = bundle};
  std::vector<Task<Asset<engine::Sprite>>> pictures;
  for (const Json& entry : description["stickers"].AsList()) {
    StickerData sticker;
    if (const std::string fault = engine::ReadSound<StickerConfig>(entry, sticker); !fault.empty()) {
      WarnOfPack("The sticker \"" + sticker.Id + "\" is left out: " + fault);
      continue;
    }
    // Started before the sticker is moved away with its path. Both lists grow together and skipped
    // entries join neither, so pictures[i] belongs to stickers[i].
    pictures.push_back(LoadStickerPicture(bundle, sticker.PicturePath));
    pack.stickers.push_back(std::move(sticker));
  }
  for (size_t i = 0; i < pictures.size(); ++i) pack.stickers[i].Picture = co_await pictures[i];
  co_return pack;
}

}  // namespace

void StickersCache::LoadStickerBundles() {
  // Loaded means that at least one bundle is held, so when all packs have failed a later call
  // tries again.
  if (!isLoading && !IsLoaded() && !infos.empty()) Load().Forget();
}

Task<> StickersCache::Load() {
  isLoading = true;
  std::vector<Task<StickerPack>> loads;
  for (const Bundler::BundleInfo& info : infos) loads.push_back(LoadPack(info));
  std::vector<StickerPack> packs;
  // Awaited in the order of infos, whichever ends first, so packs[i] and infos[i] stay a pair.
  for (const Task<StickerPack>& load : loads) packs.push_back(co_await load);

  // The old list stays readable during the waits above and is replaced only here, which ends all
  // pointers into it.
  stickers.emplace();
  std::set<std::string> packIds, stickerIds;
  for (size_t i = 0; i < packs.size(); ++i) {
    if (!packs[i].bundle) continue;
    // The first pack with an id wins; a later one is dropped whole, with its bundle.
    if (!packIds.insert(packs[i].id).second) {
      WarnOfPack(engine::Format("Packs already contains pack with id:{0}", infos[i].id));
      continue;
    }
    bundles.push_back(packs[i].bundle);
    for (StickerData& sticker : packs[i].stickers) {
      if (stickerIds.insert(sticker.Id).second) {
        stickers->push_back(std::move(sticker));
      } else {
        WarnOfPack("Stickers Dictionary already contains sticker with id:" + sticker.Id);
      }
    }
  }
  isLoading = false;
  // Raised even when no pack could be loaded; the catalogue is then empty, but it exists.
  loaded.Raise();
}

void StickersCache::UnloadStickerBundles() {
  if (!IsLoaded()) return;
  for (StickerData& sticker : *stickers) sticker.Picture = {};
  bundles.clear();
}

}  // namespace Tovaru::Clans
