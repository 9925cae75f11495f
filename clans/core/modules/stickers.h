#pragma once
#include "clans/core/clan_core.h"
#include "clans/core/modules/stickers_cache.h"

namespace Tovaru::Clans {

struct OwnedSticker {
  std::string Id;
  int32_t UsageCount = 0;  // how often the player has sent it
};

struct SaveEventArgs {
  bool OnInitializing = false;  // the packs have been loaded; else something of the player's has changed
};

// The stickers that there are, and those that the player owns. He buys them here; no server knows of it.
class StickersStorage final : public ClanModule {
 public:
  explicit StickersStorage(ClanCore& core);  // begins to load the packs

  // A screen that shows stickers holds this token. The pictures go with the last one, and come again with the
  // next, which OnStickersUpdated tells.
  [[nodiscard]] engine::Subscription LoadStickersFromCache();
  bool IsLoaded() const { return cache.IsLoaded(); }
  const engine::Event<const SaveEventArgs&>& OnStickersUpdated() const { return updated; }

  // These two are good until the packs are loaded again: keep ids or copies.
  std::span<const StickerData> StickersDictionary() const;         // in the order in which they are shown
  const StickerData* GetStickerData(const std::string& id) const;  // or none

  const OwnedSticker* GetOwnedSticker(const std::string& id) const;
  bool CheckStickerOwned(const std::string& id) const { return GetOwnedSticker(id) != nullptr; }
  bool CheckStickerToShow(const StickerData& sticker) const;
  int32_t TotalUsageCount() const;

  // Says in a toast how the payment went. What is not for sale fails with 1, without one.
  Outcome TryBuySticker(std::string id);
  void AddStickerToPlayer(const std::string& id, bool showNewStickerAlert);  // as a gift
  void AddStickerUsage(const std::string& id);                               // for the core

  std::string SaveKey() const override { return "stckrs"; }
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override;

 private:
  std::string WhyNotForSale(const std::string& id) const;  // "" when it is
  void OnChanged();

  ClanCore& core;
  StickersCache cache;
  std::vector<OwnedSticker> owned;
  int32_t holders = 0;
  engine::EventSource<const SaveEventArgs&> updated;
  engine::Subscription loads;
};

}  // namespace Tovaru::Clans
