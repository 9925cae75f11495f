#pragma once
#include "engine/data/json.h"
#include "foundation/adapters/adapter_records.h"
#include "foundation/base/callbacks.h"

// The store that sells for real money, as the game's shop sees it.
namespace Tovaru::PELX {

// One product. The shop, the offers and the battle passes each derive their own.
struct PELXShopItem {
  PELXShopItem(engine::Json description, std::string playerId)
      : Description(std::move(description)), PlayerId(std::move(playerId)) {}
  virtual ~PELXShopItem() = default;

  int32_t Id() const { return Description["id"].AsInt(); }
  const std::string& Name() const { return Description["name"].Text(); }
  const std::string& IapName() const { return Description["iap"].Text(); }  // what the store calls it
  const std::string& DefaultPrice() const { return Description["default_price"].Text(); }
  double DollarEquivalent() const { return Description["equivalent"].AsDouble(); }

  engine::Json Description;
  std::string PlayerId;
};

struct PELXPurchaseAdditionalData {
  std::string Source;  // where the purchase began
};

// Hears how purchases end, also those that an earlier run began. The item is none when the catalogue lacks
// it.
class IStoreCustomer {
 public:
  virtual ~IStoreCustomer() = default;
  virtual void ShopItemPurchased(PELXShopItem* item, const std::string& additionalInfo) = 0;
  virtual void ShopItemFailed(const PELXShopItem* item) = 0;
  virtual double HardCurrency() const = 0;  // for the store's reports
};

// A feature.
class IStore {
 public:
  virtual ~IStore() = default;
  // The items and the customer stay until the game ends. Purchases left over arrive in a later frame.
  virtual void Init(std::vector<PELXShopItem*> items, const std::string& playerId,
                    IStoreCustomer& customer) = 0;
  // When it succeeds, the customer grants the item and the game is saved before the callback comes.
  virtual void PurchaseShopItem(PELXShopItem& item, Block<PELXPurchaseResult> onSuccess, Block<> onCancel,
                                FailBlock onFail, PELXPurchaseAdditionalData data,
                                const std::string& playerId, const std::string& additionalInfo) = 0;

  virtual void SendAddCurrencyEvent(const std::string& name, double before, double amount) = 0;
  virtual void SendSpendCurrencyEvent(const std::string& name, double before, double amount) = 0;
};

}  // namespace Tovaru::PELX
