#pragma once
#include "framework/core/purchaser_segment.h"
#include "framework/meta/offers/offer_trigger.h"

namespace Tovaru::GameCore::Features::Offers {

enum class OfferType : int32_t { Mixed = 1, Custom = 15 };
inline engine::NameTable<OfferType> EnumNames(OfferType) {
  return {{"Mixed", OfferType::Mixed}, {"Custom", OfferType::Custom}};
}
inline bool IsCustom(OfferType type) { return type >= OfferType::Custom; }

// The back end's segments by their numbers, and one for all that have no item of their own.
enum class OfferUserType : int32_t { Default, Newbie, Meanie, PoorGuy, Minnow, Dolphin, Whale };
engine::NameTable<OfferUserType> EnumNames(OfferUserType);
inline PELX::PurchaserType ToPurchaserType(OfferUserType type) { return PELX::PurchaserType(type); }
inline OfferUserType ToOfferPurchaserType(PELX::PurchaserType type) { return OfferUserType(type); }

enum class OfferPlatformTypes : int32_t { None = 0, Android = 1, IOS = 2, Standalone = 4, All = 7 };  // flags
engine::NameTable<OfferPlatformTypes> EnumNames(OfferPlatformTypes);

// Why an offer may not start. Fallbacks name it in words.
enum class FallbackOfferReason : int32_t {
  Undefined,
  Any,
  WrongPlatform,
  WrongUserType,
  WrongRegion,
  NoLocalization,
  AlreadyActivated,
  PreviouslyActivated,
  RecentlyActivated,
  PreviouslyPurchased,
  Custom = 20
};
engine::NameTable<FallbackOfferReason> EnumNames(FallbackOfferReason);

// Whatever a game gives.
struct IOfferReward {
  virtual ~IOfferReward() = default;
};

// What an offer holds for one kind of player.
struct OfferItem {
  virtual ~OfferItem() = default;
  bool BoundToShopItem() const { return !ShopItemName.empty(); }
  bool HasHardPrice() const { return HardPrice.has_value(); }

  OfferUserType UserType = OfferUserType::Default;
  std::string ShopItemName;  // among the "iaps"
  std::optional<double> HardPrice;
  std::shared_ptr<const IOfferReward> Reward;

  static void Fields(auto& self, auto& field) {
    field("user_type", self.UserType);
    field("offer_name", self.ShopItemName);
    field("hard_price", self.HardPrice);
  }
};

// The offer that starts in place of a refused one.
struct FallbackOffer {
  bool IsAnyReason() const { return Reasons.empty() || (Reasons.size() == 1 && Reasons[0] == "Any"); }
  bool ContainsReason(std::string_view reason) const;

  std::string OfferId;
  std::vector<std::string> Reasons;

  static void Fields(auto& self, auto& field) {
    field("offer_id", self.OfferId);
    field("reasons", self.Reasons);
  }
};

using OfferRegion = std::string;  // "RU"

// One entry of the catalogue. Times are seconds.
class Offer {
 public:
  virtual ~Offer() = default;

  std::string Id;
  OfferType Type{};
  std::string Name, Description;  // keys of texts
  bool DurationOn = true;         // whether it runs out
  int64_t DefaultDuration = 0;
  std::optional<int64_t> AwaitSecondsFromPrevious;  // between the end of one run and the next
  OfferPlatformTypes PlatformTypes = OfferPlatformTypes::All;
  bool EndOnClose = false;  // of its screen
  bool OneTimeActivation = false, OneTimePurchase = false;

  const OfferTriggers& Triggers() const { return triggers; }
  const std::vector<OfferRegion>& Regions() const { return regions; }  // none: everywhere
  const std::vector<FallbackOffer>& Fallbacks() const { return fallbacks; }
  const std::vector<std::unique_ptr<OfferItem>>& Items() const { return items; }

  void AddTrigger(std::unique_ptr<OfferTrigger> trigger);
  void AddRegion(OfferRegion region);
  void AddItem(std::unique_ptr<OfferItem> item);  // the first one of a user type stays
  void AddFallback(FallbackOffer fallback) { fallbacks.push_back(std::move(fallback)); }

  const OfferItem* GetItemByUserType(OfferUserType type) const;  // else the default one, else none
  // One that names the reason goes before one for any reason.
  const FallbackOffer* GetFallbackForReason(std::string_view reason) const;
  int64_t CalculateOfferDuration(int64_t actualTime) const;  // of a run that begins then

  static void Fields(auto& self, auto& field) {
    field("id", self.Id);
    field("name", self.Name);
    field("description", self.Description);
    field("duration_on", self.DurationOn);
    field("duration", self.DefaultDuration);
    field("time_between_offers", self.AwaitSecondsFromPrevious);
    field("end_on_close", self.EndOnClose);
    field("one_time_activation", self.OneTimeActivation);
    field("one_time_purchase", self.OneTimePurchase);
    field("fallback_offers", self.fallbacks);
  }

 private:
  const OfferItem* FindItem(OfferUserType type) const;

  OfferTriggers triggers;
  std::vector<OfferRegion> regions;
  std::vector<FallbackOffer> fallbacks;
  std::vector<std::unique_ptr<OfferItem>> items;
};

}  // namespace Tovaru::GameCore::Features::Offers
