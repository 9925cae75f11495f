#pragma once
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/currencies/drop_bar.h"

namespace Tovaru::Game {

// What the player owns, along the top of the hub's screens, and the way to more.
class BattleHubTopContainer final : public engine::Component {
 public:
  void Init(engine::Bag& disp);  // of its screen
  CurrencyContainerDrop& Bar() const { return *currencies; }

  static void Fields(auto& self, auto& field) {
    field("currencies", self.currencies);
    field("addCurrency", self.addCurrency, {.optional = true});
  }

 private:
  engine::Ref<CurrencyContainerDrop> currencies;
  engine::Ref<UIButton> addCurrency;  // none where money is sold already
};

}  // namespace Tovaru::Game
