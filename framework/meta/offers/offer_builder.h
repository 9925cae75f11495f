#pragma once
#include "engine/core/text.h"
#include "framework/meta/offers/offer.h"

// How a game turns the elements of the offers' file into classes of its own.
namespace Tovaru::GameCore::Features::Offers {

struct OfferShopItem;

template <class T>
class IFactory {
 public:
  virtual ~IFactory() = default;
  virtual std::unique_ptr<T> Create(const engine::Json& data) const = 0;  // none: leave this element out
};
using IOfferFactory = IFactory<Offer>;
using IOfferItemFactory = IFactory<OfferItem>;
using IOfferRewardFactory = IFactory<IOfferReward>;
using IOfferShopItemFactory = IFactory<OfferShopItem>;

// Reads what all offers have. Triggers and items are read only when there is a factory for them; without one
// for items, each item holds the one "reward" that the reward factory makes.
//
//   MyBuilder().FromData(data).WithTriggerFactory(&triggers).WithItemFactory(&items).Build();
class OfferBuilder {
 public:
  virtual ~OfferBuilder() = default;

  OfferBuilder& FromData(const engine::Json& offerData);  // throws a JsonError unless it is an object
  OfferBuilder& WithParseOnBuild(bool on) { return parseOnBuild = on, *this; }
  OfferBuilder& WithTriggerFactory(const IOfferTriggerFactory* factory) { return triggers = factory, *this; }
  OfferBuilder& WithItemFactory(const IOfferItemFactory* factory) { return items = factory, *this; }
  OfferBuilder& WithRewardFactory(const IOfferRewardFactory* factory) { return rewards = factory, *this; }
  bool CanCreateItems() const { return items || rewards; }

  virtual std::unique_ptr<Offer> Build();  // none without data
  void Clear();

 protected:
  virtual std::unique_ptr<Offer> CreateOfferInstance() const = 0;
  const engine::Json& Data() const { return data; }

 private:
  std::unique_ptr<OfferItem> CreateItem(const engine::Json& itemData) const;

  std::unique_ptr<Offer> offer;
  engine::Json data;
  const IOfferTriggerFactory* triggers = nullptr;
  const IOfferItemFactory* items = nullptr;
  const IOfferRewardFactory* rewards = nullptr;
  bool parseOnBuild = true;
};

// Throws a JsonError when something is wrong with it, so that it is left out.
template <engine::Record T>
void ReadElement(const engine::Json& data, T& element) {
  const std::string fault = engine::ReadSound(data, element);
  if (!fault.empty()) throw engine::JsonError(fault, data.Line());
}

}  // namespace Tovaru::GameCore::Features::Offers
