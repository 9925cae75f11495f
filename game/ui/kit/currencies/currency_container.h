#pragma once
#include <deque>

#include "foundation/base/di.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/ui/kit/currencies/currency_item.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

// The last screens that the router has made current. It hears the one at its making twice.
class CurrencyRouterController {
 public:
  CurrencyRouterController();

  const std::deque<RoutKey>& History() const { return history; }  // the oldest first
  bool IsPrevScreen(const RoutKey& rout) const {
    return history.size() >= 2 && history[history.size() - 2] == rout;
  }
  bool IsCurrentScreen(const RoutKey& rout) const { return !history.empty() && history.back() == rout; }
  const engine::Event<>& OnAdded() const { return added; }

 private:
  std::deque<RoutKey> history;
  engine::EventSource<> added;
  engine::Subscription routes;
};

// A row of counters that follow their wallets. Its screen calls Init when it opens and Disable when it hides.
class CurrencyContainer : public engine::Component {
 public:
  using Wallets = std::vector<BaseCurrencyManager*>;  // the first that holds a currency counts
  using Types = std::vector<CurrencyType>;

  virtual void Init(Wallets wallets);
  virtual void SetCurrenciesTypes(Types types);
  virtual void UpdateCurrency(CurrencyType type);
  virtual void Disable() {}
  void Dispose() { disp.Clear(); }

  const Types& CurrencyTypes() const { return currencyTypes; }
  const engine::Event<>& OnChangeValue() const { return changed; }
  BaseCurrencyManager* FindCurrencyManager(CurrencyType type) const;  // or none
  virtual CurrencyItem* FindItem(CurrencyType type) const;            // or none
  IconReceiver* ReceiverOf(CurrencyType type) const;                  // on its counter; or none
  void ClearCurrencyParent();

  static bool IsPrevScreen(const RoutKey& rout);  // since the first bar was set up
  // While a chest is opened the bars of the hub keep their numbers.
  static void SetBlockUpdate(bool isBlocked);
  static bool IsBlocked();

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("currenciesParent", self.currenciesParent, {.required = true});
    field("currencyItemTemplate", self.currencyItemTemplate, {.required = true});
    field("currencyTypes", self.currencyTypes);
  }

 protected:
  static Types AllCurrencies();
  static IconCount OneIconEach(double amount);
  static bool IsUnderPanel();
  static const engine::Event<>& OnUnblocked();

  // Set, bursts that name no receiver pass this bar over; clear, they find it first.
  void RegisterReceivers(bool isPassedOver) const;
  double AmountOf(CurrencyType type) const;  // 0 when no wallet holds it
  CurrencyItem& MakeItem(engine::Object& parent) const;
  virtual void BindItem(CurrencyItem& item, CurrencyType type) { item.Init(type, AmountOf(type)); }

  engine::Ref<engine::Object> currenciesParent;
  std::vector<engine::Ref<CurrencyItem>> currencyItems;  // those of the list, then the spare ones
  engine::EventSource<> changed;

 private:
  engine::Ref<CurrencyItem> currencyItemTemplate;
  Types currencyTypes;
  Wallets currencyManagers;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
