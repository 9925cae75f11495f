/*
 * Ties the offer storage to the feature system and supplies its catalogue. InitProcess must run
 * first, as it gives both this class and the storage access to the other features. The
 * configuration is read from the remote file on each call until a patch has fitted; from then on
 * the patched copy is used. The Written types only describe what the file may hold, so that
 * mistakes in it can be found.
 */
#include "framework/meta/offers/offers_feature.h"

#include "foundation/base/json_patch.h"
#include "foundation/base/logger.h"
#include "framework/core/feature_storage.h"
#include "framework/core/remote_files.h"
#include "framework/core/track_reward.h"
#include "framework/meta/offers/offer_shop_item.h"

namespace Tovaru::GameCore::Features::Offers {

namespace {

// What may stand in the file. It is read by element, as a bad one costs only itself; but the game's own copy
// is checked as a whole first.
struct WrittenItem : OfferItem {
  RewardData rewards;

  static void Fields(auto& self, auto& field) {
    OfferItem::Fields(self, field);
    field("rewards", self.rewards);
    // Either name fills the same field.
    field("reward", self.rewards);
  }
};

struct WrittenOffer : Offer {
  std::vector<WrittenItem> items;
  std::vector<engine::Json> triggers;
  engine::Json other;  // looks that only the game knows

  static void Fields(auto& self, auto& field) {
    Offer::Fields(self, field);
    field("items", self.items);
    field("triggers", self.triggers);
    // Only the names must be known here, so one field takes their values in turn.
    for (const char* name : {"platforms", "regions", "style_id", "mini_style_id", "fabric_reward_type"})
      field(name, self.other);
  }
};

struct WrittenFile {
  std::vector<engine::Json> offers;
  std::vector<OfferProduct> products;

  static void Fields(auto& self, auto& field) {
    field("offers", self.offers);
    field("iaps", self.products);
  }
};

void CheckOwn(const engine::Json& copy, engine::Reading& reading) {
  if (!reading.IsStrict()) return;
  WrittenFile file;
  engine::ReadInto(copy, file, reading);
  const auto* game = FindThe<GameTriggers>();
  // The offers were read only as raw JSON above, so their fields are checked here. What is read is
  // dropped; just what the reading notes counts.
  for (const engine::Json& each : file.offers) {
    WrittenOffer offer;
    engine::ReadInto(each, offer, reading);
    if (!game) continue;
    for (const engine::Json& trigger : offer.triggers) game->read(trigger, reading);
  }
}

}  // namespace

engine::Task<AsyncResult> OffersFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& all) {
  features = &all;
  storage.Inject(all);
  co_return {};
}

engine::Json OffersFeature::Configuration() const {
  return patched ? *patched : ReadRemoteJson(*features, config.ParamsFileName, CheckOwn);
}

void OffersFeature::ApplyConfigurationPatch(std::string_view patch) {
  if (patched) return;
  auto result = JsonPatching::JsonPatcher::ApplyToText(Configuration().Write(), patch);
  // A patch that does not fit leaves patched empty, so a later one can still count. One that comes
  // after the start does not change the running catalogue.
  if (!result.IsSuccess())
    return Logger::Warning(Name(), "A patch does not fit: " + result.Message.value_or(""));
  patched = std::move(result.Result);
}

void OffersFeature::RegisterPurchase(const std::string& offerId) {
  // Without a run there is nothing to end and no event is sent; the purchase goes straight into
  // the history.
  if (!storage.FindActivationById(offerId)) return storage.CountPurchase(offerId);
  RegisterLifetimeEvent(PurchaseLifetimeEvent(offerId));
}

void DeclareOffers() {
  engine::The<FeatureCatalogue>().Add<OffersFeature, OffersFeatureConfig>(FeatureDependencyType::Offers);
}

}  // namespace Tovaru::GameCore::Features::Offers
