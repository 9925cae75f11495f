#include "engine/platform/store.h"

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/platform/device.h"

namespace engine {

namespace {

struct Currency {
  std::string_view countries;
  const char* code;
  double perDollar;
  const char* pattern;
};

constexpr Currency kCurrencies[] = {
    {"AT BE CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK", "EUR", 1, "{0:0.00} €"},
    {"GB", "GBP", 0.9, "£{0:0.00}"},
    {"JP", "JPY", 150, "¥{0:#,0}"},
    {"RU", "RUB", 90, "{0:0.00} ₽"},
    {"", "USD", 1, "${0:0.00}"},
};

void SetPrice(StoreProduct& product) {
  const std::string country = The<Locale>().Country();
  const Currency& currency = *std::find_if(
      std::begin(kCurrencies), std::end(kCurrencies) - 1,
      [&](auto& each) { return !country.empty() && each.countries.find(country) != each.countries.npos; });
  product.currency = currency.code;
  product.price = Format(currency.pattern, product.dollars * currency.perDollar);
  const bool hasComma = product.currency == "EUR" || product.currency == "RUB";
  if (hasComma) product.price = Replace(product.price, ".", ",");
}

}  // namespace

Store::Store() : kept("device/store.json") {}

Task<bool> Store::Prepare(std::vector<StoreProduct> list) {
  products = std::move(list);
  if (disconnected) return Task<bool>::Done(false);
  for (StoreProduct& product : products) SetPrice(product);
  return Task<bool>::Done(true);
}

const StoreProduct* Store::Find(std::string_view id) const {
  auto at = std::find_if(products.begin(), products.end(), [&](auto& each) { return each.id == id; });
  return at == products.end() ? nullptr : &*at;
}

Task<Purchase> Store::Buy(std::string id) {
  Purchase purchase = std::exchange(next, {});
  purchase.product = id;
  const StoreProduct* product = Find(id);
  auto fail = [&](const char* why) {
    purchase.outcome = Purchase::Outcome::Failed;
    purchase.code = -1;
    purchase.error = why;
  };
  if (!product) {
    fail("The store has no such product");
  } else if (disconnected) {
    fail("The store cannot be reached");
  } else if (Owns(id)) {
    fail("The player owns this already");
  }
  if (purchase.outcome == Purchase::Outcome::Paid) {
    purchase.transaction = "local." + std::to_string(++kept->count);
    purchase.receipt = Json::Object({{"transaction", purchase.transaction}, {"product", id}}).Write();
    kept->open.push_back(purchase);
    if (!product->isConsumable) kept->owned.push_back(id);
    kept.Save();
  }
  return Task<Purchase>::Done(std::move(purchase));
}

void Store::Finish(const Purchase& purchase) {
  std::erase_if(kept->open, [&](auto& each) { return each.transaction == purchase.transaction; });
  kept.Save();
}

bool Store::Owns(std::string_view product) const {
  return std::find(kept->owned.begin(), kept->owned.end(), product) != kept->owned.end();
}

void Store::EndNextWith(Purchase::Outcome outcome, int32_t code, std::string error) {
  next = {outcome, code, std::move(error)};
}

}  // namespace engine
