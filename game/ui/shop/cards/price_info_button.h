#pragma once
#include "game/ui/kit/purchases/price_button.h"

namespace Tovaru::Game {

struct PriceInfoButtonParam {
  PriceButtonState state = PriceButtonState::Enable;
  engine::Color background, top, main, bottom, text;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("state", self.state, {.required = true});
    field("background", self.background);
    field("top", self.top);
    field("main", self.main);
    field("bottom", self.bottom);
    field("text", self.text);
  }
};

// Leaves the taking of its price to whoever listens to OnSuccess.
class PriceInfoButton final : public BasePriceButton {
 public:
  void Init(Price next) { ShowPrice(next); }
  void SetState(PriceButtonState state) override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("button", self.button, {.required = true});
    field("background", self.background);
    field("top", self.top);
    field("main", self.main);
    field("bottom", self.bottom);
    field("amount", self.currencyItem, {.required = true});
    field("buttonParam", self.buttonParam);
    field("freeText", self.freeText);
  }

 private:
  engine::Ref<engine::ui::Image> background, top, main, bottom;
  std::vector<PriceInfoButtonParam> buttonParam;
};

}  // namespace Tovaru::Game
