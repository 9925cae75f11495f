#include "game/ui/kit/currencies/currency_container.h"

#include "engine/scene/templates.h"
#include "framework/router/rout_container.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/currency_bars.h"

namespace Tovaru::Game {

namespace {

struct Unblocking {
  engine::EventSource<> event;
};

}  // namespace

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
    if (i < types.size()) BindItem(item, types[i]);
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
  const bool wasBlocked = std::exchange(engine::The<CurrencyBars>().isBlockUpdate, isBlocked);
  if (wasBlocked && !isBlocked) engine::The<Unblocking>().event.Raise();
}

bool CurrencyContainer::IsBlocked() { return engine::The<CurrencyBars>().isBlockUpdate; }

const engine::Event<>& CurrencyContainer::OnUnblocked() { return engine::The<Unblocking>().event; }

CurrencyContainer::Types CurrencyContainer::AllCurrencies() {
  using enum CurrencyType;
  return {Soft, Hard, Battle, Soft2, SpeedTickets, Keys, VersusStars};
}

IconCount CurrencyContainer::OneIconEach(double amount) { return {int32_t(amount), int32_t(amount)}; }

bool CurrencyContainer::IsUnderPanel() {
  const auto* screens = GameCore::Features::Screens::CoreScreens();
  return screens && screens->HasOpenedPanels();
}

IconReceiver* CurrencyContainer::ReceiverOf(CurrencyType type) const {
  const CurrencyItem* item = FindItem(type);
  return item ? AddReceiver(type, item->Icon().GetObject()) : nullptr;
}

void CurrencyContainer::RegisterReceivers(bool isPassedOver) const {
  Drops::DropItemSystem* system = Drops::FindDropSystem();
  if (!system) return;
  for (const CurrencyType type : AllCurrencies())
    isPassedOver ? system->UnregisterReceiver(ReceiverOf(type)) : system->RegisterReceiver(ReceiverOf(type));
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
