/*
 * Plays a shop on the local disk: Prepare takes the product list and prices it for the player's
 * country, Buy checks and confirms a purchase, and Pay books it. A paid purchase stays in the open
 * list until Finish removes it by its transaction. Pay and Finish both save through Keep, whose
 * result decides whether the change counts.
 */
#include "engine/platform/store.h"

#include <random>

#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/data/digest.h"
#include "engine/platform/device.h"

namespace engine {

namespace {

// Countries are codes separated by spaces, and perDollar is the factor from a product's dollars to
// this currency.
struct Currency {
  std::string_view countries;
  const char* code;
  double perDollar;
  const char* pattern;
};

// The entry without countries is the fallback and must stay last, because SetPrice never tests it.
constexpr Currency kCurrencies[] = {
    {"AT BE CY DE EE ES FI FR GR HR IE IT LT LU LV MT NL PT SI SK", "EUR", 1, "{0:0.00} €"},
    {"GB", "GBP", 0.9, "£{0:0.00}"},
    {"JP", "JPY", 150, "¥{0:#,0}"},
    {"RU", "RUB", 90, "{0:0.00} ₽"},
    {"", "USD", 1, "${0:0.00}"},
};

void SetPrice(StoreProduct& product) {
  const std::string country = The<Locale>().Country();
  // The search stops one short of the end, so finding nothing yields the last entry, dollars. An
  // empty country is ruled out by hand, since find would place it at the start of any text. For
  // GB, 10 dollars become 10 * 0.9 = 9 pounds.
  const Currency& currency = *std::find_if(
      std::begin(kCurrencies), std::end(kCurrencies) - 1,
      [&](auto& each) { return !country.empty() && each.countries.find(country) != each.countries.npos; });
  product.currency = currency.code;
  product.price = Format(currency.pattern, product.dollars * currency.perDollar);
  const bool hasComma = product.currency == "EUR" || product.currency == "RUB";
  if (hasComma) product.price = Replace(product.price, ".", ",");
}

// Not from the game's chance: two installations with the same seed would share them.
std::string NewTransaction() {
  std::random_device device;
  std::string bytes(12, 0);
  // Each draw gives one byte, of which only the low bits are kept.
  for (char& byte : bytes) byte = char(device());
  return "local." + ToHex(bytes);
}

Purchase Failed(std::string product, std::string why) {
  return {Purchase::Outcome::Failed, -1, std::move(why), std::move(product)};
}

}  // namespace

Store::Store() : kept("device/store.json") {}

Task<bool> Store::Prepare(std::vector<StoreProduct> list) {
  products = std::move(list);
  // Without a connection the products can still be found, but have no price from here.
  if (disconnected) return Task<bool>::Done(false);
  for (StoreProduct& product : products) SetPrice(product);
  return Task<bool>::Done(true);
}

const StoreProduct* Store::Find(std::string_view id) const {
  auto at = std::find_if(products.begin(), products.end(), [&](auto& each) { return each.id == id; });
  return at == products.end() ? nullptr : &*at;
}

Task<Purchase> Store::Buy(std::string id) {
  // Taken out before the checks, so a scripted ending is used up even when one of them refuses the
  // purchase.
  std::optional<Purchase> scripted = std::exchange(next, {});
  if (!Find(id)) co_return Failed(id, "The store has no such product");
  if (disconnected) co_return Failed(id, "The store cannot be reached");
  if (Owns(id)) co_return Failed(id, "The player owns this already");
  // A copy, because Prepare may replace the list while Buy waits for the player, and a pointer
  // into it would then dangle.
  const StoreProduct product = *Find(id);
  if (!scripted) {
    const bool isConfirmed = co_await Confirm(product);
    scripted = Purchase{isConfirmed ? Purchase::Outcome::Paid : Purchase::Outcome::Cancelled};
  }
  scripted->product = id;
  // A scripted Paid goes through Pay as well, so it gets a transaction and is booked like a
  // confirmed one.
  co_return scripted->outcome == Purchase::Outcome::Paid ? Pay(product) : *scripted;
}

Purchase Store::Pay(const StoreProduct& product) {
  Purchase purchase{.product = product.id, .transaction = NewTransaction(), .isSandbox = isSandbox};
  purchase.receipt = Json::Object({{"transaction", purchase.transaction}, {"product", product.id}}).Write();
  // The signature is taken over the exact text of the receipt, so it no longer matches once that
  // text is written differently.
  purchase.signature = Md5Hex(purchase.receipt);
  kept->open.push_back(purchase);
  // Both lists change before the single save, so a product bought for good is never saved as owned
  // without its open purchase.
  if (!product.isConsumable) kept->owned.push_back(product.id);
  return Keep() ? purchase : Failed(product.id, "The store cannot record the purchase");
}

bool Store::Finish(const Purchase& purchase) {
  // An unknown transaction removes nothing, and the result then still tells only whether saving
  // worked.
  std::erase_if(kept->open, [&](auto& each) { return each.transaction == purchase.transaction; });
  return Keep();
}

// What cannot be written has not happened.
bool Store::Keep() {
  try {
    kept.SaveOrThrow(true);
    return true;
  } catch (const std::exception& error) {
    LogWarning(std::string("The store cannot keep its books: ") + error.what());
    kept.TakeBack();
    return false;
  }
}

bool Store::Owns(std::string_view product) const {
  return std::find(kept->owned.begin(), kept->owned.end(), product) != kept->owned.end();
}

void Store::EndNextWith(Purchase::Outcome outcome, int32_t code, std::string error) {
  next = Purchase{outcome, code, std::move(error)};
}

}  // namespace engine
