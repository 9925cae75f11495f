/*
 * Turns one offer's JSON into a MixedOffer. OfferFactory::Create hands the data and two factories,
 * for items and for triggers, to a builder. The shared builder does the common part, and the one
 * here then adds the fields of MixedOffer itself.
 */
#include "game/meta/offers/offer_factory.h"

#include "foundation/base/json_values.h"

namespace Tovaru::Game {

namespace {

class OfferItemFactory final : public GameCore::Features::Offers::IOfferItemFactory {
 public:
  std::unique_ptr<OfferItem> Create(const engine::Json& data) const override {
    if (!data.IsObject()) return nullptr;
    auto item = std::make_unique<MixedOfferItem>();
    GameCore::Features::Offers::ReadElement(data, *item);
    std::erase(item->Rewards, nullptr);  // of kinds that this version does not know
    return item;
  }
};

class MixedOfferBuilder final : public GameCore::Features::Offers::OfferBuilder {
 public:
  std::unique_ptr<Offer> Build() override {
    std::unique_ptr<Offer> built = OfferBuilder::Build();
    if (!built) return nullptr;
    // This cast relies on CreateOfferInstance below, which makes a MixedOffer.
    auto& offer = static_cast<MixedOffer&>(*built);
    offer.StyleId = Data()["style_id"].AsText();
    offer.MiniStyleId = Data()["mini_style_id"].AsText();
    offer.FabricReward = EnumValueOrDefault(Data()["fabric_reward_type"], OfferFabricRewardType::Default);
    return built;
  }

 protected:
  std::unique_ptr<Offer> CreateOfferInstance() const override { return std::make_unique<MixedOffer>(); }
};

}  // namespace

std::unique_ptr<Offer> OfferFactory::Create(const engine::Json& data) const {
  // Lent to the builder by address, so it has to live until Build has returned.
  const OfferItemFactory items;
  return MixedOfferBuilder().FromData(data).WithItemFactory(&items).WithTriggerFactory(&triggers).Build();
}

}  // namespace Tovaru::Game
