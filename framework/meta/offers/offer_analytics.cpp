/*
 * Turns a view or a purchase of an offer into one analytics event. Both public methods lead to
 * Report, which gathers facts about the run, the session and the offer's history, adds the
 * caller's own data and posts it all under the offer's id. Without a core or an adapter nothing is
 * sent.
 */
#include "framework/meta/offers/offer_analytics.h"

#include "engine/core/text.h"
#include "framework/device/core_defaults_feature.h"

namespace Tovaru::GameCore::Features::Offers {

void AnalyticsHelper::ReportOfferView(const OfferActivation& activation,
                                      const OfferActivationHistory* history, const OfferEventData& data) {
  Report(false, activation, history, data);
}

void AnalyticsHelper::ReportOfferPurchase(const OfferActivation& activation,
                                          const OfferActivationHistory* history, const OfferEventData& data) {
  Report(true, activation, history, data);
}

void AnalyticsHelper::Report(bool isPurchase, const OfferActivation& activation,
                             const OfferActivationHistory* history, const OfferEventData& data) const {
  Adapters::IAnalyticsAdapter* adapter = core ? core->AnalyticsAdapter() : nullptr;
  if (!adapter) return;

  // The user type is the one stored when the run began, not the player's present one. Its name
  // goes out in capitals, PoorGuy as "POORGUY".
  auto facts =
      engine::Json::Object({{"purchase_kind", engine::ToUpper(engine::NameOf(activation.UserType))}});
  // Numbers are sent as text.
  auto add = [&facts](const char* name, int64_t number) { facts.Set(name, std::to_string(number)); };
  // Game seconds from the start of the run: begun at 100 and bought at 160 gives "60".
  if (isPurchase) add("purchase_time", providers.CurrentTime() - activation.StartTime);
  add("session", core->SessionsCount());
  add("day", providers.CurrentDay());
  // Without a history the three counts are left out rather than sent as zero.
  if (history) {
    add("view_count", history->ViewCount);
    add("activation_count", history->ActivationCount);
    add("purchase_count", history->PurchaseCount);
  }
  for (const auto& [name, value] : data) facts.Set(name, value);
  adapter->PostEvent(isPurchase ? "offer_purchase" : "offer_view",
                     engine::Json::Object({{activation.Id, facts}}), Adapters::AdditionalProps{});
}

}  // namespace Tovaru::GameCore::Features::Offers
