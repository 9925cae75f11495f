/*
 * Turns the shop's screens, products, referrers and orders into JSON and hands them to one of two
 * reporters. The Create functions build on each other: an order holds a product and perhaps a
 * referrer, a product holds price amounts, and a referrer may hold a screen. The SDK reporter
 * sends the result as a special report of a given kind, while the dummy reporter skips the JSON
 * and writes a line of text. Neither keeps any state.
 */
#include "framework/analytics/reports/ecommerce_reporter.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/platform/analytics.h"
#include "foundation/base/logger.h"

namespace Tovaru::Analytics::Ecommerce {

using engine::Json;

namespace {

// Works for texts and containers alike, as it needs no more than empty(). An empty value leaves
// the key out altogether, which is how CreateReferrer can end up with an object of size 0.
template <class T>
void SetUnlessEmpty(Json& object, const char* name, const T& value) {
  if (!value.empty()) object.Set(name, engine::Write(value));
}

}  // namespace

// A price that was worked out may lie a hair below the one that is meant: 1.99 * 0.7 is 1.3929999999999998.
int64_t Micros(double price) {
  // At the limit, 9e12 * 1e6 is 9e18, just under the 9.22e18 that int64_t can hold; converting a
  // larger double would be undefined. The hair lifts 1392999.9999999998 above 1393000 before the
  // cut, yet is far too small to turn 1.9 into 2.
  constexpr double kHighest = 9e12, kHair = 1e-14;
  // The cast cuts towards zero, so -0.5 gives -500000. A NaN fails the comparison and gives 0, as
  // a price beyond the limit does.
  return std::abs(price) < kHighest ? int64_t(price * 1e6 * (1 + kHair)) : 0;
}

Json CreatePriceAmount(const CommercePrice& price) {
  return Json::Object({{"micros", Micros(price.Price)}, {"unit", price.Unit}});
}

Json CreateScreenView(const CommerceScreenView& screen) {
  Json made = Json::Object();
  SetUnlessEmpty(made, "name", screen.Name);
  SetUnlessEmpty(made, "categories_path", screen.Path);
  SetUnlessEmpty(made, "payload", screen.Payload);
  return made;
}

Json CreateReferrer(const CommerceReferrer& referrer) {
  Json made = Json::Object();
  SetUnlessEmpty(made, "identifier", referrer.Identifier);
  SetUnlessEmpty(made, "type", referrer.Type);
  if (referrer.ScreenView) made.Set("screen", CreateScreenView(*referrer.ScreenView));
  return made;
}

Json CreateProduct(const CommerceProduct& product) {
  // The sku and the actual price are there even when empty; a product without a price gets that of
  // a default CommercePrice.
  Json made =
      Json::Object({{"sku", product.InAppName},
                    {"actual_price", CreatePriceAmount(product.ActualPrice.value_or(CommercePrice()))}});
  SetUnlessEmpty(made, "name", product.Name);
  if (product.OriginalPrice) made.Set("original_price", CreatePriceAmount(*product.OriginalPrice));
  SetUnlessEmpty(made, "categories_path", product.Path);
  SetUnlessEmpty(made, "promo_codes", product.PromoCodes);
  SetUnlessEmpty(made, "payload", product.Payload);
  return made;
}

Json CreateOrder(const CommerceOrder& order) {
  const Json product = CreateProduct(order.Product);
  // One unit is sold, so the revenue equals the product's actual price: 0.99 appears as 990000
  // micros in both places.
  Json item = Json::Object({{"product", product}, {"revenue", product["actual_price"]}, {"quantity", 1.0}});
  if (order.Referrer) item.Set("referrer", CreateReferrer(*order.Referrer));
  Json made = Json::Object({{"id", order.Product.InAppName}, {"items", Json::List({item})}});
  SetUnlessEmpty(made, "payload", order.Payload);
  return made;
}

}  // namespace Tovaru::Analytics::Ecommerce

namespace Tovaru::Analytics {

namespace {

using namespace Ecommerce;

class EcommerceSdkReporter final : public EcommerceReporter {
 public:
  void ReportScreenView(const Screen& screen) override {
    Send("screen_view", Json::Object({{"screen", CreateScreenView(screen)}}));
  }
  void ReportProductCardView(const Product& product, const Screen& screen) override {
    Send("product_card_view",
         Json::Object({{"product", CreateProduct(product)}, {"screen", CreateScreenView(screen)}}));
  }
  void ReportProductDetailsView(const Product& product, const Referrer& referrer) override {
    Json details = Json::Object({{"product", CreateProduct(product)}});
    // An empty referrer gives an object without keys, and then the report carries no referrer at
    // all.
    if (Json from = CreateReferrer(referrer); from.Size() > 0) details.Set("referrer", std::move(from));
    Send("product_details_view", std::move(details));
  }
  void ReportBeginCheckout(const Order& order) override { Send("begin_checkout", CreateOrder(order)); }
  void ReportPurchase(const Order& order) override { Send("purchase", CreateOrder(order)); }

 private:
  static void Send(const char* kind, Json details) {
    try {
      engine::The<engine::Analytics>().SendSpecial(kind, std::move(details));
    } catch (...) {
      engine::LogCaught("A report of the shop failed");
    }
  }
};

class EcommerceDummyReporter final : public EcommerceReporter {
 public:
  void ReportScreenView(const Screen& screen) override {
    std::string path;
    // The separator depends on the text so far and not on the position, so empty steps at the
    // front leave no stray " > ".
    for (const std::string& step : screen.Path) path += (path.empty() ? "" : " > ") + step;
    Say("Screen view for " + screen.Name + " with path: " + path);
  }
  void ReportProductCardView(const Product& product, const Screen& screen) override {
    Say("Product card view for " + product.InAppName + " on screen " + screen.Name);
  }
  void ReportProductDetailsView(const Product& product, const Referrer& referrer) override {
    // The identifier says more than the type, so the type is named only when there is no
    // identifier.
    Say("Product details view for " + product.InAppName + " from referrer " +
        (referrer.Identifier.empty() ? referrer.Type : referrer.Identifier));
  }
  void ReportBeginCheckout(const Order& order) override { Say("Begin checkout for iap " + Sale(order)); }
  void ReportPurchase(const Order& order) override { Say("Purchased " + Sale(order)); }

 private:
  static void Say(const std::string& line) { Logger::Log("EcommerceDummyReporter", line); }
  static std::string Sale(const Order& order) {
    return engine::Format("{0} for ${1}", order.Product.InAppName,
                          order.Product.ActualPrice.value_or(CommercePrice()).Price);
  }
};

}  // namespace

// The caller owns the reporter; the concrete classes stay hidden in this file.
std::unique_ptr<EcommerceReporter> CreateSdkReporter() { return std::make_unique<EcommerceSdkReporter>(); }
std::unique_ptr<EcommerceReporter> CreateDummyReporter() {
  return std::make_unique<EcommerceDummyReporter>();
}

}  // namespace Tovaru::Analytics
