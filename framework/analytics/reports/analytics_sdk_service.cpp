#include "framework/analytics/reports/analytics_sdk_service.h"

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "framework/analytics/reports/ecommerce_reporter.h"

namespace Tovaru::Analytics {

using engine::Json;
using Change = engine::ProfileChange::Kind;
using namespace Ecommerce;

namespace {

engine::Analytics& Sdk() { return engine::The<engine::Analytics>(); }

// A purchase is under way meanwhile, and must not suffer from it.
void ReportCommerce(const char* kind, Json details) {
  try {
    Sdk().SendSpecial(kind, std::move(details));
  } catch (...) {
    engine::LogCaught("A report of the shop failed");
  }
}

}  // namespace

void AnalyticsSdkService::SendEvent(const std::string& name, const Json& parameters) {
  Sdk().Send(name, parameters);
}
void AnalyticsSdkService::ReportScreenViewEcommerceEvent(const Screen& screen) {
  ReportCommerce("screen_view", Json::Object({{"screen", CreateScreenView(screen)}}));
}

void AnalyticsSdkService::ReportProductCardViewEcommerceEvent(const Product& product, const Screen& screen) {
  ReportCommerce("product_card_view",
                 Json::Object({{"product", CreateProduct(product)}, {"screen", CreateScreenView(screen)}}));
}

void AnalyticsSdkService::ReportProductDetailsViewEcommerceEvent(const Product& product,
                                                                 const CommerceReferrer& referrer) {
  Json details = Json::Object({{"product", CreateProduct(product)}});
  if (Json from = CreateReferrer(referrer); from.Size() > 0) details.Set("referrer", std::move(from));
  ReportCommerce("product_details_view", std::move(details));
}

void AnalyticsSdkService::ReportBeginCheckoutEcommerceEvent(const Order& order) {
  ReportCommerce("begin_checkout", CreateOrder(order));
}
void AnalyticsSdkService::ReportPurchaseEcommerceEvent(const Order& order) {
  ReportCommerce("purchase", CreateOrder(order));
}

void AnalyticsSdkService::Set(const std::string& key, Json value) {
  userProfile.push_back({Change::Set, key, std::move(value)});
}
void AnalyticsSdkService::AddCounterToUserProfile(const std::string& key, double delta) {
  userProfile.push_back({Change::Add, key, delta});
}

void AnalyticsSdkService::ReportUserProfile() {
  Sdk().SendProfile(userProfile);
  std::erase_if(userProfile, [](const engine::ProfileChange& each) { return each.kind == Change::Add; });
}

void AnalyticsSdkService::SetUserProfileId(const std::string& id) {
  Sdk().SetProfileId(id.empty() ? "null" : id);
}

}  // namespace Tovaru::Analytics
