#pragma once
#include "engine/ui/label.h"
#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Game {

// How much the player has of a currency, at any time.
class CurrencyCounter final : public engine::Component {
 public:
  void OnActivated() override;
  void OnDeactivated() override { changes.End(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("currency", self.currency, {.required = true});
    field("text", self.text, {.required = true});
  }

 private:
  void Show();
  CurrencyType currency = CurrencyType::Soft;
  engine::Ref<engine::ui::Label> text;
  LazyInject<ShoppingManager> shopping;
  engine::Subscription changes;
};

}  // namespace Tovaru::Game
