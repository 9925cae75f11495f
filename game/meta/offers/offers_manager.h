#pragma once
#include "foundation/adapters/adapter_records.h"
#include "foundation/base/di.h"
#include "framework/meta/offers/offers_feature.h"
#include "game/meta/offers/mixed_offer.h"
#include "game/meta/offers/offer_sales.h"
#include "game/meta/rewards/take_result.h"

namespace Tovaru::Game {

using GameCore::Features::Offers::OfferActivation;

class OffersState;
class RewardsManager;
class ShoppingManager;

// A running offer with all that belongs to it.
struct RunningOffer {
  OfferActivation activation;
  const MixedOffer* offer = nullptr;  // never none
  std::span<const RewardPtr> rewards;
  PELX::PELXShopItem* shopItem = nullptr;  // none when nothing in the store sells it
};

// The game's side of the offers: one runs only while all its rewards would do the player good, and here it is
// paid. With the feature switched off there are simply none.
class OffersManager final : public IOfferSales,
                            public GameCore::Features::Offers::IOfferActivationVerifier,
                            public GameCore::Features::Offers::IOfferLifetimeManager,
                            public engine::Referable {
 public:
  using LifetimeCommand = GameCore::Features::Offers::LifetimeCommand;
  using CheckResult = GameCore::Features::Offers::OfferActivationCheckResult;
  using Providers = GameCore::Features::Offers::OfferProviderCollection;

  explicit OffersManager(OffersState& state);
  void PostInit();  // builds the offers, once rewards can be given

  // ---- For screens ----
  std::vector<RunningOffer> Running() const;  // in the order in which they began
  std::optional<RunningOffer> FindRunning(std::string_view id) const;
  const engine::Event<>& OnChanged() const { return changed; }  // one has begun or ended
  const engine::Event<>& OnEnded() const { return ended; }      // bought, run out or stopped
  // The first running offer that the player has not seen. From now on he has, and the offer hears of it. None
  // after a defeat, and in his first hour only one.
  std::optional<std::string> TakeUnseenOffer();
  void OfferClosed(const std::string& id);  // its screen

  // ---- Selling ----
  std::vector<PELX::PELXShopItem*> ShopItems() const override;
  engine::Task<AsyncResultOf<PELX::PELXPurchaseResult>> BuyOfferShopItem(const OfferActivation& activation);
  // Pays what the store item stands for, also when its offer has ended or its id is lost. Throws when no
  // offer holds it, so that the purchase stays open until one does.
  void OfferItemPurchased(PELX::PELXShopItem& item, const std::string& activationId) override;

  // ---- Rules ----
  bool IsCanTakeReward(const OfferItem* item) const;
  CheckResult CanActivateOffer(const Offer& offer, const Providers& providers) const override;
  LifetimeCommand CheckActivation(const Offer& offer, const OfferActivation& activation) override;
  LifetimeCommand ProcessEvent(const GameCore::Features::Offers::OfferLifetimeEvent& event,
                               const Offer& offer, const OfferActivation& activation) override;

 private:
  bool MayShowOffer() const;
  std::pair<const Offer*, const OfferItem*> FindSold(const std::string& shopItemName,
                                                     const std::string& offerId) const;
  LifetimeCommand StopIf(bool isUseless, const Offer& offer) const;
  void End(const OfferActivation& activation);

  OffersState& state;
  GameCore::Features::Offers::OffersFeature* feature;  // may be none
  LazyInject<ShoppingManager> shopping;
  LazyInject<RewardsManager> rewards;
  const Offer* beingPaid = nullptr;
  engine::EventSource<> changed, ended;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
