#pragma once
#include "framework/router/rout_container.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/ui/hub/debug/debug_panel.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/currencies/currency_container.h"

namespace Tovaru::Game {

using Wallets = std::vector<BaseCurrencyManager*>;

// Adds or sets any currency, and fills the box of keys.
class DebugCurrencyItem final : public DebugPanel {
 public:
  void SetWallets(Wallets next) { wallets = std::move(next); }

 private:
  void Bind() override;
  engine::Task<> LoadIcons();
  void Credit(CurrencyType type, bool spendsFirst) const;

  Wallets wallets;
};

// The testers' screen of the hub: it sets up every DebugPanel of its template.
class DebugHubCanvas : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  static void Fields(auto& self, auto& field) {
    field("back", self.back);
    field("currency", self.currencyItem);
    field("counters", self.counters);
  }

 private:
  virtual Wallets FindWallets() const;

  engine::Ref<UIButton> back;
  engine::Ref<DebugCurrencyItem> currencyItem;
  engine::Ref<CurrencyContainer> counters;
};

}  // namespace Tovaru::Game
