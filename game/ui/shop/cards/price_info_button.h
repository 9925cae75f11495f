/*
 * Declares a price button with a palette for each state: an entry of the list pairs a state with
 * the colours of four images and of the amount text, and SetState applies the one that matches.
 */
#pragma once
#include "game/ui/kit/purchases/price_button.h"

namespace Tovaru::Game {

struct PriceInfoButtonParam {
  PriceButtonState state = PriceButtonState::Enable;
  engine::Color background, top, main, bottom, text;

  static void Fields(auto& self, auto& field) {
    field("state", self.state, {.required = true});
    field("background", self.background);
    field("top", self.top);
    field("main", self.main);
    field("bottom", self.bottom);
    field("text", self.text);
  }
};

// One whose parts have colours of their own for each state.
class PriceInfoButton final : public BasePriceButton {
 public:
  void SetState(PriceButtonState state) override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("background", self.background, {.optional = true});
    field("top", self.top, {.optional = true});
    field("main", self.main, {.optional = true});
    field("bottom", self.bottom, {.optional = true});
    field("amount", self.currencyItem);
    field("buttonParam", self.buttonParam);
    field("freeText", self.freeText, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Image> background, top, main, bottom;
  // Searched by state. If the list is filled but lacks the state asked for, SetState logs that and
  // leaves the colours as they were; an empty list is passed over silently.
  std::vector<PriceInfoButtonParam> buttonParam;
};

}  // namespace Tovaru::Game
