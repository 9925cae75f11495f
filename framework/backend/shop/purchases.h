#pragma once
#include "engine/core/ref.h"
#include "engine/platform/store.h"
#include "foundation/base/callbacks.h"
#include "framework/backend/shop/shop_item.h"

namespace Tovaru::PELX {

// Hears how every purchase ends, also one that an earlier run began.
class IPurchaseObserver {
 public:
  // None when nothing was handed out. Else whether the grant has reached the disk: only then may the store
  // forget the purchase.
  using Grant = std::optional<engine::Task<bool>>;

  virtual ~IPurchaseObserver() = default;
  virtual Grant OnPaid(const engine::Purchase& purchase) = 0;
  virtual void OnCancelled(const engine::Purchase& purchase) = 0;
  virtual void OnFailed(const engine::Purchase& purchase) = 0;
  virtual void OnClosed(const engine::Purchase& purchase) = 0;  // the store will never bring it up again
};

// The way to the platform's store; one for the whole game, The<Purchases>(). All of it fails until the back
// end's start has opened it.
class Purchases {
 public:
  void Open() { isOpen = true; }

  // The items stay until the game ends.
  engine::Task<AsyncResult> InitializePurchases(std::vector<PELXShopItem*> catalogue);
  void SetGlobalValidationObserver(engine::Ref<IPurchaseObserver> next) { observer = std::move(next); }
  AsyncResult GetPurchaseItemsPrices();  // each item hears its own

  // The observer hears first, then the buyer. Neither waits for the disk.
  engine::Task<AsyncResultOf<engine::Purchase>> BuyProduct(const PurchasePELXItem& item);
  const engine::Event<double>& OnBought() const { return bought; }  // by BuyProduct, for so many dollars

  AsyncResultOf<std::vector<engine::Purchase>> PendingProducts() const;  // paid, and not closed yet
  AsyncResult ValidatePurchase(const engine::Purchase& pending);         // hands it to the observer
  bool Owns(const PurchasePELXItem& item) const;                         // it was bought for good

 private:
  engine::Task<AsyncResultOf<engine::Purchase>> Buy(std::string product, double dollars);
  engine::Task<> Close(engine::Purchase purchase, engine::Task<bool> saving);

  bool isOpen = false;
  std::vector<PELXShopItem*> items;
  engine::Ref<IPurchaseObserver> observer;
  engine::EventSource<double> bought;
};

}  // namespace Tovaru::PELX
