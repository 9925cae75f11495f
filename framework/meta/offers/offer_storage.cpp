/*
 * Builds the offer catalogue from JSON and drives the runs of its offers. Initialize makes the
 * helpers, parses the catalogue, migrates the save, listens to the clock and rechecks the saved
 * runs, in that order. From then on a tick goes as a lifetime event to the running offers and then
 * as a trigger event to the catalogue. The verifier picks what may start, and the lifetime manager
 * starts and ends runs on the same state that is saved.
 */
#include "framework/meta/offers/offer_storage.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/offers/time_triggers.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Offers {

using engine::Json;

namespace {

constexpr int32_t kStateVersion = 1;

// A bad element costs only itself.
template <class Read>
void ReadElements(const Json& configuration, const char* list, Read read) {
  for (size_t index = 0; index < configuration[list].AsList().size(); ++index) {
    try {
      const Json& element = configuration[list][index];
      // A bare number among the offers stops here, is logged with its index and list, and the loop
      // goes on.
      if (!element.IsObject()) throw engine::JsonError("It is no JSON object", element.Line());
      read(element);
    } catch (const std::exception& error) {
      Logger::Error("Offers Feature",
                    engine::Format("Element {0} of \"{1}\" is left out: {2}", index, list, error.what()));
    }
  }
}

}  // namespace

OfferShopItem* IOfferStorage::FindShopItemByName(std::string_view name) const {
  for (const auto& item : ShopItems()) {
    if (item->Name() == name) return item.get();
  }
  return nullptr;
}

const OfferItem* IOfferStorage::FindOfferItemByActivation(const OfferActivation& activation) const {
  const Offer* offer = FindOfferById(activation.Id);
  // The user type is the one kept in the run, which may differ from the player's present one.
  return offer ? offer->GetItemByUserType(activation.UserType) : nullptr;
}

OfferShopItem* IOfferStorage::FindShopItemByActivation(const OfferActivation& activation) const {
  const OfferItem* item = FindOfferItemByActivation(activation);
  return item && item->BoundToShopItem() ? FindShopItemByName(item->ShopItemName) : nullptr;
}

// ---- Starting ----

void OfferStorage::PopulateWithJson(const Json& section) {
  if (!section.IsNothing()) state = engine::Read<OfferStorageState>(section);
}

void OfferStorage::Initialize(const OfferServiceCollection& services, const Json& configuration) {
  if (IsRunning()) throw std::logic_error("The offers start only once");
  // Returns before lifetime is filled, so IsRunning stays false and a later call may still start
  // the offers.
  if (configuration.Size() == 0) return;
  const auto* core = features->GetFeature<CoreDefaults::CoreDefaultsFeature>();
  // Filled before the verifier is made, as that keeps a reference to this member.
  providers = OfferProviderCollection(features->GetFeature<PELX::IPurchaserSegment>());
  analytics.emplace(core, providers);
  verifier.emplace(*this, services.ActivationVerifier, providers,
                   features->GetFeature<Localization::LocalizationFeature>());
  lifetime.emplace(state, services.LifetimeManager, providers, *analytics, events);

  const std::string playerId = core ? core->PlayerId() : "";
  Parse(services, configuration, playerId.empty() ? "1" : playerId);
  // Needs the parsed catalogue, and comes before StartTimer, which may hand the offline time to
  // the saved runs at once.
  Migrate();
  StartTimer();
  RefreshActivations();
}

void OfferStorage::Parse(const OfferServiceCollection& services, const Json& configuration,
                         const std::string& playerId) {
  ReadElements(configuration, "offers", [&](const Json& data) {
    std::unique_ptr<Offer> offer = services.OfferFactory.Create(data);
    if (!offer) return;
    // The key views the offer's own Id. Moving the pointer into the list leaves the offer, and so
    // the key, in place.
    offersById.emplace(offer->Id, offer.get());
    offers.push_back(std::move(offer));
  });
  ReadElements(configuration, "iaps", [&](const Json& data) {
    OfferProduct product;
    ReadElement(data, product);
    auto item = services.ShopItemFactory ? services.ShopItemFactory->Create(data)
                                         : std::make_unique<OfferShopItem>(product);
    if (!item) return;
    if (item->Payload.PlayerId.empty()) item->Payload = {playerId};
    shopItems.push_back(std::move(item));
  });
}

// The times of runs from before the first version cannot be trusted.
void OfferStorage::Migrate() {
  if (state.Version == kStateVersion) return;
  // Loops over a copy, as stopping a run changes state.Activations.
  for (const OfferActivation& activation : std::vector(state.Activations)) {
    const Offer* offer = FindOfferById(activation.Id);
    // A run whose offer is gone is left to RefreshActivations, and one without a time limit goes
    // on.
    if (offer && offer->DurationOn) lifetime->StopOffer(offer, activation);
  }
  state.Version = kStateVersion;
}

void OfferStorage::StartTimer() {
  // ticks is the last member and so is destroyed first, before the members that the handler uses.
  ticks = The<Tovaru::Chronometer::TimeModule>().Ticked().Subscribe([this](const auto& tick) {
    if (tick.OfflineTick) return OfflineTick(tick.DeltaSeconds, tick.ActualTime, tick.TotalTime);
    Tick(tick.ActualTime, tick.TotalTime);
  });
  const auto* saving = features->GetFeature<Save::SaveFeature>();
  const auto* saves = saving ? saving->Provider() : nullptr;
  if (saves && !saves->IsFirstLaunch())
    OfflineTick(int64_t(saves->TimeBetweenSessions()), providers.ActualTime(), providers.CurrentTime());
}

// ---- Running ----

void OfferStorage::Tick(int64_t actualTime, int64_t totalTime) {
  // An offer that runs out now is no longer active when its trigger is checked, so it can start
  // again in the same tick.
  ProcessLifetimeEvent(TickLifetimeEvent(actualTime, totalTime));
  ProcessTriggerEvent(TickTriggerEvent(actualTime, totalTime));
}

void OfferStorage::OfflineTick(int64_t seconds, int64_t actualTime, int64_t totalTime) {
  ProcessLifetimeEvent(OfflineTimeLifetimeEvent(seconds, actualTime, totalTime));
  ProcessTriggerEvent(OfflineTimeTriggerEvent(seconds, actualTime, totalTime));
}

void OfferStorage::ProcessTriggerEvent(const OfferTriggerEvent& event) {
  auto fires = [&event](const auto& trigger) { return trigger->TriggersOnEvent(event); };
  // Before Initialize the list is empty, so verifier and lifetime are not touched while they are
  // unset.
  for (const auto& offer : offers) {
    if (std::none_of(offer->Triggers().begin(), offer->Triggers().end(), fires)) continue;
    if (const Offer* allowed = verifier->CanActivateOfferOrFallback(*offer))
      lifetime->ActivateOffer(*allowed, providers.CurrentUserType());
  }
}

void OfferStorage::ProcessLifetimeEvent(const OfferLifetimeEvent& event) {
  if (!IsRunning()) return;
  const auto* single = dynamic_cast<const SingleOfferLifetimeEvent*>(&event);
  for (const OfferActivation& activation : std::vector(state.Activations)) {
    // An event for one offer skips the other runs. A listener may already have ended a run that
    // the copy still holds, and the offer is null when the catalogue lacks it.
    if (!single || single->OfferId == activation.Id)
      lifetime->ProcessEvent(event, FindOfferById(activation.Id), activation);
  }
}

void OfferStorage::RefreshActivations() {
  if (!IsRunning()) return;
  for (const OfferActivation& activation : std::vector(state.Activations))
    lifetime->CheckActivation(FindOfferById(activation.Id), activation);
}

void OfferStorage::CountPurchase(const std::string& offerId) {
  state.EnsureHistoryExistence(offerId).IncrementPurchaseCount();
}

const Offer* OfferStorage::FindOfferById(std::string_view id) const {
  const auto at = offersById.find(id);
  return at == offersById.end() ? nullptr : at->second;
}

}  // namespace Tovaru::GameCore::Features::Offers
