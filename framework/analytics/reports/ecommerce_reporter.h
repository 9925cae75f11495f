#pragma once
#include "foundation/adapters/commerce.h"

namespace Tovaru::Analytics {

// What the shop shows and sells, in the form of the analytics library. Prices are in millionths.
namespace Ecommerce {

using namespace GameCore::Adapters;

int64_t Micros(double price);  // cut, and not rounded

engine::Json CreatePriceAmount(const CommercePrice& price);
engine::Json CreateScreenView(const CommerceScreenView& screen);
engine::Json CreateReferrer(const CommerceReferrer& referrer);
engine::Json CreateProduct(const CommerceProduct& product);
engine::Json CreateOrder(const CommerceOrder& order);  // of one item

}  // namespace Ecommerce

class EcommerceReporter {
 public:
  using Screen = GameCore::Adapters::CommerceScreenView;
  using Product = GameCore::Adapters::CommerceProduct;
  using Referrer = GameCore::Adapters::CommerceReferrer;  // an empty one is none
  using Order = GameCore::Adapters::CommerceOrder;

  virtual ~EcommerceReporter() = default;
  virtual void ReportScreenView(const Screen& screen) = 0;
  virtual void ReportProductCardView(const Product& product, const Screen& screen) = 0;
  virtual void ReportProductDetailsView(const Product& product, const Referrer& referrer) = 0;
  virtual void ReportBeginCheckout(const Order& order) = 0;
  virtual void ReportPurchase(const Order& order) = 0;
};

// Hands the reports to the platform's analytics. A failure is only logged, as a purchase may be under way.
std::unique_ptr<EcommerceReporter> CreateSdkReporter();
// Writes a line into the log for each, for a platform whose analytics know no shops.
std::unique_ptr<EcommerceReporter> CreateDummyReporter();

}  // namespace Tovaru::Analytics
