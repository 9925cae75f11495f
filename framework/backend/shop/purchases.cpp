/*
 * Buys products in the platform's store and follows each payment to its end. BuyProduct waits for
 * the store, tells the observer the outcome and starts Close, which lets the store forget a
 * purchase only once its grant is saved. ValidatePurchase hands a purchase from PendingProducts to
 * the observer in the same way. Until Open is called, buying and listing fail.
 */
#include "framework/backend/shop/purchases.h"

#include "framework/backend/sdk/fail_code.h"

using engine::Purchase;
using engine::Store;
using engine::Task;
using engine::The;

namespace Tovaru::PELX {

namespace {

template <class Result = AsyncResult>
Result NotHandedOut() {
  return Failure<Result>(FailCode::FailedPurchase, "The purchase has not been handed out, and stays open");
}

}  // namespace

Task<AsyncResult> Purchases::InitializePurchases(std::vector<PELXShopItem*> catalogue) {
  if (!isOpen) co_return NotStarted(FailCode::NotInitializedProperly);
  // The pointers are kept for GetPurchaseItemsPrices, even when the store then cannot be reached.
  items = std::move(catalogue);
  std::vector<engine::StoreProduct> products;
  for (const PELXShopItem* item : items) {
    products.push_back({item->PlatformInAppName(), item->Type() == ProductType::Consumable,
                        item->DollarEquivalent(), item->Name()});
  }
  const bool isReady = co_await The<Store>().Prepare(std::move(products));
  co_return isReady ? AsyncResult() : Failure(FailCode::NetworkRequest, "The store cannot be reached");
}

AsyncResult Purchases::GetPurchaseItemsPrices() {
  if (!isOpen) return NotStarted(FailCode::NotInitializedProperly);
  for (PELXShopItem* item : items) {
    const engine::StoreProduct* product = The<Store>().Find(item->PlatformInAppName());
    // An item that the store does not know, or has no price for, keeps what it had; that is no
    // failure.
    if (product && !product->price.empty()) item->Update({product->title, product->price, product->currency});
  }
  return {};
}

// This is no coroutine itself: product name and price are taken from the item before anything
// waits, so the item need not outlive the purchase.
Task<AsyncResultOf<Purchase>> Purchases::BuyProduct(const PurchasePELXItem& item) {
  if (isOpen) return Buy(item.PlatformInAppName(), item.DollarEquivalent());
  return Task<AsyncResultOf<Purchase>>::Done(
      NotStarted<AsyncResultOf<Purchase>>(FailCode::NotInitializedProperly));
}

Task<AsyncResultOf<Purchase>> Purchases::Buy(std::string product, double dollars) {
  const Purchase purchase = co_await The<Store>().Buy(std::move(product));
  if (purchase.outcome == Purchase::Outcome::Cancelled) {
    if (observer) observer->OnCancelled(purchase);
    co_return {kLocalFailure, "cancel"};
  }
  if (purchase.outcome == Purchase::Outcome::Failed) {
    if (observer) observer->OnFailed(purchase);
    co_return {purchase.code, purchase.error};
  }
  bought.Raise(dollars);  // first, so that the save that holds the goods knows of it too
  // A missing observer counts like one that handed out nothing: the buyer gets a failure, and the
  // paid purchase is not finished.
  const IPurchaseObserver::Grant grant = observer ? observer->OnPaid(purchase) : std::nullopt;
  if (!grant) co_return NotHandedOut<AsyncResultOf<Purchase>>();
  Close(purchase, *grant).Forget();
  co_return purchase;
}

AsyncResultOf<std::vector<Purchase>> Purchases::PendingProducts() const {
  if (isOpen) return The<Store>().Open();
  return NotStarted<AsyncResultOf<std::vector<Purchase>>>(FailCode::NotInitializedProperly);
}

// Success means that the goods were handed out, not that the store has closed the purchase. Unlike
// Buy, this does not raise bought.
AsyncResult Purchases::ValidatePurchase(const Purchase& pending) {
  const IPurchaseObserver::Grant grant = observer ? observer->OnPaid(pending) : std::nullopt;
  if (!grant) return NotHandedOut();
  Close(pending, *grant).Forget();
  return {};
}

bool Purchases::Owns(const PurchasePELXItem& item) const {
  return isOpen && The<Store>().Owns(item.PlatformInAppName());
}

// One that stays open comes back at the next start, and the observer knows by then whether it is saved.
Task<> Purchases::Close(Purchase purchase, Task<bool> saving) {
  const bool isSaved = co_await saving;
  // The order matters: the store finishes the purchase only after a successful save, and OnClosed
  // follows only when Finish succeeds. Finishing first could lose paid goods if the game ended
  // before the save.
  if (isSaved && The<Store>().Finish(purchase) && observer) observer->OnClosed(purchase);
}

}  // namespace Tovaru::PELX
