#include "game/ui/kit/currencies/currency_container.h"

#include "engine/scene/templates.h"
#include "framework/router/rout_container.h"
#include "game/api/currency_bars.h"

namespace Tovaru::Game {

CurrencyRouterController::CurrencyRouterController() {
  constexpr size_t kRemembered = 10;
  const auto record = [this](const Managers::Router::RoutRef& screen) {
    if (!screen) return;
    history.emplace_back(screen->Data()->identifier);
    if (history.size() > kRemembered) history.pop_front();
    added.Raise();
  };
  const auto& current = LazyInject<Managers::Router::IRouter>()->CurrentRout();
  routes = current.Subscribe(record);
  record(current.Get());
}

void CurrencyContainer::Init(Wallets wallets) {
  disp.Clear();
  engine::The<CurrencyRouterController>();  // it records from now on
  currencyManagers = std::move(wallets);
  SetCurrenciesTypes(currencyTypes);
  for (BaseCurrencyManager* wallet : currencyManagers)
    disp += wallet->OnCurrencyUpdated().Subscribe([this](CurrencyType type) { UpdateCurrency(type); });
}

void CurrencyContainer::SetCurrenciesTypes(Types types) {
  while (currencyItems.size() < types.size()) {
    engine::Object& made = currencyItems.emplace_back(&MakeItem(*currenciesParent))->GetObject();
    made.SetSiblingIndex(currencyItems.size() - 1);  // before whatever else has slid in
  }
  for (size_t i = 0; i < currencyItems.size(); ++i) {
    CurrencyItem& item = *currencyItems[i];
    item.GetObject().SetActive(i < types.size());
    i < types.size() ? BindItem(item, types[i]) : UnbindItem(item);
  }
  changed.Raise();
  currencyTypes = std::move(types);
}

void CurrencyContainer::UpdateCurrency(CurrencyType type) {
  CurrencyItem* item = FindItem(type);
  if (!item) return;
  item->SetValue(AmountOf(type));
  changed.Raise();
}

BaseCurrencyManager* CurrencyContainer::FindCurrencyManager(CurrencyType type) const {
  const auto at =
      std::ranges::find_if(currencyManagers, [&](auto* wallet) { return wallet->HasCurrency(type); });
  return at == currencyManagers.end() ? nullptr : *at;
}

CurrencyItem* CurrencyContainer::FindItem(CurrencyType type) const {
  for (const auto& item : currencyItems) {
    if (item && item->Type() == type && item->GetObject().IsSwitchedOn()) return item.Get();
  }
  return nullptr;
}

void CurrencyContainer::ClearCurrencyParent() {
  for (const auto& item : std::exchange(currencyItems, {})) item->GetObject().Destroy();
}

bool CurrencyContainer::IsPrevScreen(const RoutKey& rout) {
  return engine::The<CurrencyRouterController>().IsPrevScreen(rout);
}

void CurrencyContainer::SetBlockUpdate(bool isBlocked) {
  engine::The<CurrencyBars>().isBlockUpdate = isBlocked;
}

double CurrencyContainer::AmountOf(CurrencyType type) const {
  const BaseCurrencyManager* wallet = FindCurrencyManager(type);
  return wallet ? wallet->GetCurrency(type) : 0;
}

CurrencyItem& CurrencyContainer::MakeItem(engine::Object& parent) const {
  engine::Object& object = engine::Copy(currencyItemTemplate->GetObject(), &parent);
  object.SetActive(true);
  return object.Get<CurrencyItem>();
}

}  // namespace Tovaru::Game
