#include "game/ui/hub/debug/debug_screen.h"

#include "framework/localization/localization_feature.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/tutorial_target.h"

namespace Tovaru::Game {

void DebugCurrencyItem::Bind() {
  const std::vector<CurrencyView>& views = GetUiConfig().currenciesConfig.currencies;
  const auto name = [](const CurrencyView& view) { return GameCore::Localize(view.Name()); };
  OnChosen("Add", views, name, [this](const CurrencyView& view) { Credit(view.type, false); });
  OnChosen("Set", views, name, [this](const CurrencyView& view) { Credit(view.type, true); });
  OnTap("ToKeysBox", [this] {
    if (const auto keys = NumberIn(secondInput)) The<ShopState>().KeysBox().Add(*keys);
  });
  LoadIcons().Forget();
}

engine::Task<> DebugCurrencyItem::LoadIcons() {
  const engine::Ref<DebugCurrencyItem> self = this;
  std::vector<engine::ui::DropDown::Option> options = choice->Options();
  for (size_t i = 0; i < options.size(); ++i) {
    options[i].picture = co_await GetUiConfig().currenciesConfig.currencies[i].icon.LoadAsync();
    if (!self) co_return;
  }
  choice->SetOptions(std::move(options));
}

void DebugCurrencyItem::Credit(CurrencyType type, bool spendsFirst) const {
  const auto amount = NumberIn<int64_t>(input);
  if (!amount) return;
  for (BaseCurrencyManager* wallet : wallets) {
    if (!wallet->HasCurrency(type)) continue;
    if (spendsFirst) wallet->Buy({type, wallet->GetCurrency(type)});
    wallet->AddCurrency(type, double(*amount));
  }
}

engine::Task<> DebugHubCanvas::Init() {
  co_await UICanvas::Init();
  currencyItem->SetWallets(FindWallets());
  counters->Init([wallets = FindWallets()](CurrencyType type) {
    const auto at = std::ranges::find_if(wallets, [&](const auto* each) { return each->HasCurrency(type); });
    return at == wallets.end() ? 0 : (*at)->GetCurrency(type);
  });
  for (DebugPanel* panel : GetObject().AllBelow<DebugPanel>(true)) panel->Init();
  disp += back->OnClick().Subscribe([this] { GoBack(); });
  disp += OnBack().Subscribe([this] {
    if (!IsTutorialActive()) GoBack();
  });
}

Wallets DebugHubCanvas::FindWallets() const { return {&The<MetaCurrencyManager>()}; }

}  // namespace Tovaru::Game
