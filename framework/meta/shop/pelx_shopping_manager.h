#pragma once
#include "foundation/adapters/adapter_records.h"
#include "framework/backend/shop/purchases.h"
#include "framework/core/purchaser_segment.h"
#include "framework/meta/shop/shop_currency.h"
#include "framework/save/save_manager.h"

namespace Tovaru::PELX {

// The core of a game's shop: its currencies, and its purchases for real money. The game derives from it, and
// grants what was bought.
//
// Whenever the game is killed, a purchase is granted exactly once. The store holds it open from the payment
// on; the save that holds the goods also lists its transaction; only when that save is on the disk is it
// closed. So one that is open at a start is granted if the save does not list it, and else only closed.
class PELXShoppingManager : public engine::Referable,
                            public GameCore::Features::Save::ISaveable,
                            public IPurchaseObserver {
 public:
  // The items stay until the game ends. Purchases that an earlier run has left arrive in a later frame.
  void Init(std::vector<PELXShopItem*> items);
  const std::vector<PELXShopItem*>& Catalogue() const { return shopItems; }
  void UpdatePurchaseItemsPrices();

  // None when that id is taken.
  ShopCurrency* CreateCurrency(int32_t id, double value, std::string nameForAnalytics,
                               bool alwaysSendAnalytics, bool isHard);
  ShopCurrency* GetCurrency(int32_t id);
  const ShopCurrency* GetCurrency(int32_t id) const;

  // Succeeds after the item has been granted; one that the player cancels fails. The additional information
  // comes back with the grant, also in a later run.
  engine::Task<AsyncResultOf<PELXPurchaseResult>> PurchaseShopItem(const PELXShopItem* item,
                                                                   PELXPurchaseAdditionalData data,
                                                                   std::string additionalInfo = {});

  GameCore::Features::Save::SaveData ToSaveData() override;

 protected:
  virtual void ShopItemPurchased(PELXShopItem& item, const std::string& additionalInfo) = 0;
  // Something that was bought for good. It comes at each start: the save that held it may have been replaced.
  virtual void ShopItemOwned(PELXShopItem& item) = 0;
  // The item is none when the catalogue lacks it.
  virtual void ShopItemCanceled(const PELXShopItem* item) = 0;
  virtual void ShopItemFailed(const PELXShopItem* item) = 0;
  virtual void PELXInitFinish() {}

 private:
  // What is being bought. The store only knows its product, which several items may share.
  struct ShopItemInQueue {
    int32_t id = -1;
    std::string iap, additionalInfo;
  };

  Grant OnPaid(const engine::Purchase& purchase) override;
  void OnCancelled(const engine::Purchase& purchase) override;
  void OnFailed(const engine::Purchase& purchase) override;
  void OnClosed(const engine::Purchase& purchase) override;

  int32_t ReadSave();  // the day that was saved
  void ReportMissedDays(int32_t savedDay) const;
  void CheckPurchaserType();
  void ReportPurchase(const PELXShopItem& item, const PELXPurchaseAdditionalData& data, PurchaserType before,
                      const engine::Purchase& purchase) const;
  engine::Task<> OpenStore();
  void ProcessPendingProducts(const std::vector<engine::Purchase>& pending);
  bool HandOut(const engine::Purchase& purchase);
  engine::Task<bool> Keep(std::string product);

  void ReadQueue();
  static void WriteQueue(const ShopItemInQueue& item);
  bool IsQueued(const std::string& product) const;
  PELXShopItem* FindItem(const std::string& product) const;

  GameCore::Features::Save::ISaveProvider* saves = nullptr;  // none in a game that keeps nothing
  std::map<int32_t, ShopCurrency> currencies;
  const ShopCurrency* hardCurrency = nullptr;
  std::vector<PELXShopItem*> shopItems;
  ShopItemInQueue queued;
  int32_t purchasesBegun = 0;
  bool isBuying = false;
  std::vector<std::string> granted;  // transactions that the store still holds open
  PurchaserType currentPurchaserType = PurchaserType::NEWBIE;
  int32_t currentDay = 0;
};

}  // namespace Tovaru::PELX
