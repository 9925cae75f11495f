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

// Shows a price and whether the player has it, but leaves the taking to whoever listens to OnSuccess. Too
// dear, it leads to the screen that sells what is missing.
class PriceInfoButton final : public engine::Component, public ITutorialTarget {
 public:
  void Init(Price next);
  void UpdatePrice(std::optional<Price> other = {});  // only its colours
  void Disable() { listening.Clear(); }               // until the next Init

  const engine::Event<>& OnSuccess() const { return succeeded; }
  const engine::Event<>& OnFail() const { return failed; }
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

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
  void SetState(PriceButtonState state);
  void OnClick();

  engine::Ref<UIButton> button;
  engine::Ref<engine::ui::Image> background, top, main, bottom;
  engine::Ref<CurrencyItem> currencyItem;
  std::vector<PriceInfoButtonParam> buttonParam;
  engine::Ref<engine::Object> freeText;  // in the place of a price of 0
  LazyInject<ShoppingManager> shopping;
  Price price;
  engine::EventSource<> succeeded, failed;
  engine::Bag listening;
};

}  // namespace Tovaru::Game
