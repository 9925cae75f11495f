#pragma once
#include "framework/meta/offers/offer_analytics.h"
#include "framework/meta/offers/offer_builder.h"
#include "framework/meta/offers/offer_shop_item.h"
#include "framework/meta/offers/offer_verifier.h"

namespace Tovaru::GameCore {
class IFeatureStorage;
}

namespace Tovaru::GameCore::Features::Offers {

// What the game gives the offers. The factories serve only during the start, the others for as long as events
// come.
struct OfferServiceCollection {
  const IOfferFactory& OfferFactory;
  IOfferLifetimeManager& LifetimeManager;
  const IOfferShopItemFactory* ShopItemFactory = nullptr;
  const IOfferActivationVerifier* ActivationVerifier = nullptr;
};

// What screens read. Offers and store items stay for the whole run; copy an activation to keep it.
class IOfferStorage {
 public:
  virtual ~IOfferStorage() = default;
  virtual const std::vector<std::unique_ptr<Offer>>& Offers() const = 0;
  virtual const std::vector<std::unique_ptr<OfferShopItem>>& ShopItems() const = 0;
  virtual const std::vector<OfferActivation>& Activations() const = 0;
  virtual const std::vector<OfferActivationHistory>& ActivationHistories() const = 0;

  virtual const Offer* FindOfferById(std::string_view id) const = 0;
  virtual const OfferActivation* FindActivationById(std::string_view id) const = 0;
  virtual const OfferActivationHistory* FindHistoryById(std::string_view id) const = 0;
  OfferShopItem* FindShopItemByName(std::string_view name) const;
  const OfferItem* FindOfferItemByActivation(const OfferActivation& activation) const;
  OfferShopItem* FindShopItemByActivation(const OfferActivation& activation) const;
};

// The catalogue and what runs of it. Each game second, offers first run out and then start.
class OfferStorage final : public IOfferStorage {
 public:
  void Inject(const IFeatureStorage& storage) { features = &storage; }
  // After the save has been read. With an empty configuration nothing starts and nothing ends, so that the
  // save stays as it is until there is a catalogue again.
  void Initialize(const OfferServiceCollection& services, const engine::Json& configuration);
  bool IsRunning() const { return lifetime.has_value(); }

  void ProcessTriggerEvent(const OfferTriggerEvent& event);
  void ProcessLifetimeEvent(const OfferLifetimeEvent& event);
  void RefreshActivations();
  void CountPurchase(const std::string& offerId);  // of an offer that no longer runs
  const OfferEventSources& Events() const { return events; }

  const std::vector<std::unique_ptr<Offer>>& Offers() const override { return offers; }
  const std::vector<std::unique_ptr<OfferShopItem>>& ShopItems() const override { return shopItems; }
  const std::vector<OfferActivation>& Activations() const override { return state.Activations; }
  const std::vector<OfferActivationHistory>& ActivationHistories() const override { return state.Histories; }
  const Offer* FindOfferById(std::string_view id) const override;
  const OfferActivation* FindActivationById(std::string_view id) const override {
    return state.GetActivationById(id);
  }
  const OfferActivationHistory* FindHistoryById(std::string_view id) const override {
    return state.GetHistoryById(id);
  }

  engine::Json ToJson() const { return engine::Write(state); }
  void PopulateWithJson(const engine::Json& section);

 private:
  void Parse(const OfferServiceCollection& services, const engine::Json& configuration,
             const std::string& playerId);
  void Migrate();
  void StartTimer();
  void Tick(int64_t actualTime, int64_t totalTime);
  void OfflineTick(int64_t seconds, int64_t actualTime, int64_t totalTime);

  const IFeatureStorage* features = nullptr;
  std::vector<std::unique_ptr<Offer>> offers;
  std::unordered_map<std::string_view, const Offer*> offersById;
  std::vector<std::unique_ptr<OfferShopItem>> shopItems;
  OfferStorageState state;
  OfferEventSources events;
  OfferProviderCollection providers;
  std::optional<AnalyticsHelper> analytics;
  std::optional<OfferActivationVerifier> verifier;
  std::optional<OfferLifetimeManager> lifetime;
  engine::Subscription ticks;
};

}  // namespace Tovaru::GameCore::Features::Offers
