#pragma once
#include "game/ui/kit/currencies/currency_item.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

// A row of counters. They ask for their amounts in each frame, so they can neither be late nor disagree.
class CurrencyContainer : public engine::Component {
 public:
  using Types = std::vector<CurrencyType>;
  using Amounts = std::function<double(CurrencyType)>;

  void Init(Amounts source);
  void OnLateFrame() override { ShowAmounts(); }

  void SetCurrenciesTypes(Types types);
  const Types& CurrencyTypes() const { return currencyTypes; }
  virtual CurrencyItem* FindItem(CurrencyType type) const;  // or none
  IconReceiver* ReceiverOf(CurrencyType type) const;        // on its counter; or none

  static void Fields(auto& self, auto& field) {
    field("currenciesParent", self.currenciesParent);
    field("currencyItemTemplate", self.currencyItemTemplate);
    field("currencyTypes", self.currencyTypes);
  }

 protected:
  virtual void ShowAmounts();
  CurrencyItem& MakeItem() const;
  void Show(CurrencyItem& item, CurrencyType type) const;

  Amounts amounts;

 private:
  engine::Ref<engine::Object> currenciesParent;
  engine::Ref<CurrencyItem> currencyItemTemplate;
  Types currencyTypes;
  std::vector<engine::Ref<CurrencyItem>> currencyItems;  // those of the list, then the spare ones
};

}  // namespace Tovaru::Game
