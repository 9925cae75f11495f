#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/meta/offers/offer_storage.h"

namespace Tovaru::GameCore::Features::Offers {

struct OffersFeatureConfig {
  std::string ParamsFileName = "offers_defaults.json";

  static void Fields(auto& self, auto& field) { field("paramsFileName", self.ParamsFileName); }
};

// Sells things for a limited time. An offer starts when one of its triggers fires, and ends when it is
// bought, runs out or is stopped. The game starts all this with Initialize. Offers may start and end within
// that call, so screens read the storage and never count on having heard an event.
class OffersFeature final : public Feature, public ICoreSaveable, public IOfferEvents {
 public:
  explicit OffersFeature(OffersFeatureConfig config = {})
      : Feature(FeatureDependencyType::Offers, "Offers Feature"), config(std::move(config)) {}

  engine::Json Configuration() const;
  void ApplyConfigurationPatch(std::string_view patch);  // only the first one that fits counts
  using Feature::Initialize;
  void Initialize(const OfferServiceCollection& services) { storage.Initialize(services, Configuration()); }
  bool HasCatalogue() const { return storage.IsRunning(); }

  void RegisterTriggerEvent(const OfferTriggerEvent& event) override { storage.ProcessTriggerEvent(event); }
  void RegisterLifetimeEvent(const OfferLifetimeEvent& event) override {
    storage.ProcessLifetimeEvent(event);
  }
  void RefreshActivations() override { storage.RefreshActivations(); }
  // The store may finish a purchase long after its offer has ended: it counts all the same.
  void RegisterPurchase(const std::string& offerId);

  const IOfferStorage& Storage() const { return storage; }
  const OfferEvent& OfferActivated() const { return storage.Events().activated; }
  const OfferEvent& OfferPurchased() const { return storage.Events().purchased; }
  const OfferEvent& OfferExpired() const { return storage.Events().expired; }
  const OfferEvent& OfferStopped() const { return storage.Events().stopped; }

  std::string SaveKey() const override { return "offrs"; }
  engine::Json GenerateSaveData() const override { return storage.ToJson(); }
  void PrepareFromSave(const engine::Json& section) override { storage.PopulateWithJson(section); }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& all) override;

 private:
  OfferStorage storage;
  OffersFeatureConfig config;
  const IFeatureStorage* features = nullptr;
  std::optional<engine::Json> patched;
};

void DeclareOffers();

}  // namespace Tovaru::GameCore::Features::Offers
