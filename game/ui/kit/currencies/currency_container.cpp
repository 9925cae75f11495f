/*
 * Keeps a row of counters in step with a list of currencies, the counter at an index belonging to
 * the type at the same index. Counters are made when the list grows and switched off, not
 * destroyed, when it shrinks, so there may be more of them than types. Init comes first, since
 * showing a counter asks the amounts it stores.
 */
#include "game/ui/kit/currencies/currency_container.h"

#include "engine/scene/templates.h"

namespace Tovaru::Game {

void CurrencyContainer::Init(Amounts source) {
  amounts = std::move(source);
  SetCurrenciesTypes(currencyTypes);
}

void CurrencyContainer::SetCurrenciesTypes(Types types) {
  currencyTypes = std::move(types);
  while (currencyItems.size() < currencyTypes.size()) {
    engine::Object& made = currencyItems.emplace_back(&MakeItem())->GetObject();
    made.SetSiblingIndex(currencyItems.size() - 1);  // before those that only visit
  }
  for (size_t i = 0; i < currencyItems.size(); ++i) {
    const bool isUsed = i < currencyTypes.size();
    currencyItems[i]->GetObject().SetActive(isUsed);
    if (isUsed) Show(*currencyItems[i], currencyTypes[i]);
  }
}

void CurrencyContainer::ShowAmounts() {
  // Before Init the types may be loaded but no counter exists, so nothing asks the amounts that
  // are not set yet.
  for (size_t i = 0; i < std::min(currencyItems.size(), currencyTypes.size()); ++i)
    currencyItems[i]->SetValue(amounts(currencyTypes[i]));
}

CurrencyItem* CurrencyContainer::FindItem(CurrencyType type) const {
  const auto at = std::ranges::find(currencyTypes, type);
  // A type that is not listed gives a place equal to the number of types, which fails the test
  // below.
  const auto place = size_t(at - currencyTypes.begin());
  return place < std::min(currencyTypes.size(), currencyItems.size()) ? currencyItems[place].Get() : nullptr;
}

IconReceiver* CurrencyContainer::ReceiverOf(CurrencyType type) const {
  const CurrencyItem* item = FindItem(type);
  return item ? AddReceiver(type, item->Icon().GetObject()) : nullptr;
}

CurrencyItem& CurrencyContainer::MakeItem() const {
  return engine::Copy(currencyItemTemplate->GetObject(), currenciesParent.Get()).Get<CurrencyItem>();
}

void CurrencyContainer::Show(CurrencyItem& item, CurrencyType type) const {
  item.Init(type, amounts(type));
  AddReceiver(type, item.Icon().GetObject());
}

}  // namespace Tovaru::Game
