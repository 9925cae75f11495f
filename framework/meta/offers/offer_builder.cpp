/*
 * Turns one JSON element of the catalogue into an Offer. FromData checks the data and makes the
 * instance, and Build fills it: plain fields first, then type, platforms, triggers, regions and
 * items. Build gives the offer away, so the builder needs FromData again before the next one.
 */
#include "framework/meta/offers/offer_builder.h"

#include "foundation/base/json_values.h"

namespace Tovaru::GameCore::Features::Offers {

using engine::Json;

namespace {

// "Android, IOS". None at all when one of them is unknown.
int32_t ReadPlatformFlags(const std::string& list) {
  int32_t flags = 0;
  for (const auto& name : engine::Split(list, ",")) {
    const auto platform = EnumValue<OfferPlatformTypes>(name);
    if (!platform) return 0;
    // Android and IOS together give 1 | 2 = 3.
    flags |= int32_t(*platform);
  }
  return flags;
}

OfferPlatformTypes ReadPlatforms(const Json& platforms) {
  int32_t flags = 0;
  for (const Json& each : platforms.AsList()) flags |= ReadPlatformFlags(each.AsText());
  // Zero means that no platform was named or understood, and such an offer is open to all of them.
  // "Android" and "Standalone" as two entries give 1 | 4 = 5.
  return flags ? OfferPlatformTypes(flags) : OfferPlatformTypes::All;
}

}  // namespace

OfferBuilder& OfferBuilder::FromData(const Json& offerData) {
  // Clearing before the check means that a throw leaves no earlier offer behind for Build to
  // return.
  Clear();
  if (!offerData.IsObject()) throw engine::JsonError("An offer is no JSON object", offerData.Line());
  data = offerData;
  offer = CreateOfferInstance();
  return *this;
}

void OfferBuilder::Clear() {
  offer = nullptr;
  data = nullptr;
}

std::unique_ptr<Offer> OfferBuilder::Build() {
  // With parsing switched off the instance goes out just as CreateOfferInstance made it. The move
  // is needed because offer is a member, and it leaves null behind.
  if (!offer || !parseOnBuild) return std::move(offer);
  ReadElement(data, *offer);
  offer->Type = EnumValueOrDefault(data["type"], OfferType{});
  offer->PlatformTypes = ReadPlatforms(data["platforms"]);
  if (triggers) {
    for (auto& trigger : triggers->CreateAll(data["triggers"])) offer->AddTrigger(std::move(trigger));
  }
  for (const Json& region : data["regions"].AsList()) {
    // An empty region must not get in: a list with any entry no longer means everywhere.
    if (!region.Text().empty()) offer->AddRegion(region.Text());
  }
  // CreateItem uses the reward factory without a test when there is no item factory, so one of the
  // two has to be present.
  if (CanCreateItems()) {
    for (const Json& item : data["items"].AsList()) offer->AddItem(CreateItem(item));
  }
  return std::move(offer);
}

// An item factory takes precedence over the reward factory. Null, as for an item without a reward,
// is dropped by AddItem.
std::unique_ptr<OfferItem> OfferBuilder::CreateItem(const Json& itemData) const {
  if (items) return items->Create(itemData);
  auto reward = itemData["reward"].IsNothing() ? nullptr : rewards->Create(itemData["reward"]);
  if (!reward) return nullptr;
  auto item = std::make_unique<OfferItem>();
  ReadElement(itemData, *item);
  item->Reward = std::move(reward);
  return item;
}

}  // namespace Tovaru::GameCore::Features::Offers
