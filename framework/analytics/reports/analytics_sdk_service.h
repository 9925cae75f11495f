/*
 * Adapts the engine's analytics to the service interface that the analytics feature works with.
 * Events are sent on directly, shop reports go through a replaceable reporter, and profile changes
 * wait in a list until ReportUserProfile sends them. Init empties that list, so it has to run
 * before the first profile change that is to be kept.
 */
#pragma once
#include "engine/platform/analytics.h"
#include "foundation/adapters/analytics_service.h"
#include "framework/analytics/reports/ecommerce_reporter.h"

namespace Tovaru::Analytics {

// Hands everything to the platform's analytics.
class AnalyticsSdkService final : public GameCore::Features::Analytics::AnalyticsService {
 public:
  using Screen = EcommerceReporter::Screen;
  using Product = EcommerceReporter::Product;
  using Referrer = EcommerceReporter::Referrer;
  using Order = EcommerceReporter::Order;

  // Takes over the reporter and calls it without a null check, so it must not be null. The tests
  // pass the one that writes to the log.
  explicit AnalyticsSdkService(std::unique_ptr<EcommerceReporter> shop = CreateSdkReporter())
      : shop(std::move(shop)) {}

  std::string ConfigKey() const override { return ""; }
  void Init(const engine::Json&) override { userProfile.clear(); }
  void SendEvent(const std::string& name, const engine::Json& parameters) override;
  // Gives an empty object rather than null, so the other overload gets an object in this case too.
  void SendEvent(const std::string& name) override { SendEvent(name, engine::Json::Object()); }

  void ReportScreenViewEcommerceEvent(const Screen& screen) override { shop->ReportScreenView(screen); }
  void ReportProductCardViewEcommerceEvent(const Product& product, const Screen& screen) override {
    shop->ReportProductCardView(product, screen);
  }
  void ReportProductDetailsViewEcommerceEvent(const Product& product, const Referrer& referrer) override {
    shop->ReportProductDetailsView(product, referrer);
  }
  void ReportBeginCheckoutEcommerceEvent(const Order& order) override { shop->ReportBeginCheckout(order); }
  void ReportPurchaseEcommerceEvent(const Order& order) override { shop->ReportPurchase(order); }

  void AddNumberToUserProfile(const std::string& key, double value) override { Set(key, value); }
  void AddStringToUserProfile(const std::string& key, const std::string& value) override { Set(key, value); }
  void AddBoolToUserProfile(const std::string& key, bool value) override { Set(key, value); }
  void AddCounterToUserProfile(const std::string& key, double delta) override;
  void ReportUserProfile() override;  // values come with every report, each step of a counter with one
  void SetUserProfileId(const std::string& id) override;

 private:
  void Set(const std::string& key, engine::Json value);

  std::unique_ptr<EcommerceReporter> shop;
  // Holds the changes in the order they were made, so of two values set for one key the later one
  // is sent last.
  std::vector<engine::ProfileChange> userProfile;
};

}  // namespace Tovaru::Analytics
