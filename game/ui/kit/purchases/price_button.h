#pragma once
#include "foundation/base/di.h"
#include "game/meta/currencies/currency_manager.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/currencies/currency_item.h"

namespace Tovaru::Game {

class ShoppingManager;

enum class PriceButtonState : int32_t { Disable = 0, Enable = 1 };
inline engine::NameTable<PriceButtonState> EnumNames(PriceButtonState) {
  return {{"Disable", PriceButtonState::Disable}, {"Enable", PriceButtonState::Enable}};
}

struct PriceButtonParam {
  PriceButtonState state = PriceButtonState::Enable;
  engine::Asset<engine::Sprite> background;
  engine::Color text;

  static void Fields(auto& self, auto& field) {
    field("state", self.state, {.required = true});
    field("background", self.background, {.required = true});
    field("text", self.text);
  }
};

// Shows a price, and by its look whether the player has it. Too dear, it still can be tapped, and leads to
// the screen that sells what is missing.
class BasePriceButton : public engine::Component, public ITutorialTarget {
 public:
  void UpdatePrice(std::optional<Price> other = {});  // only its look
  virtual void SetState(PriceButtonState state) = 0;
  void Disable() { listening.Clear(); }  // until the next Init

  const engine::Event<>& OnSuccess() const { return succeeded; }
  const engine::Event<>& OnFail() const { return failed; }
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

 protected:
  void ShowPrice(Price next);
  virtual void OnAfforded(Price) {}  // at a tap, before OnSuccess

  engine::Ref<UIButton> button;
  engine::Ref<CurrencyItem> currencyItem;
  engine::Ref<engine::Object> freeText;  // in the place of a price of 0
  LazyInject<ShoppingManager> shopping;

 private:
  void OnClick();

  Price price;
  engine::EventSource<> succeeded, failed;
  engine::Bag listening;
};

// Takes its price itself. What is bought is given by whoever listens to OnSuccess.
class PriceButton final : public BasePriceButton {
 public:
  void Init(std::optional<Price> price, std::string target = {});  // the target is for the analytics
  void SetState(PriceButtonState state) override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("background", self.background, {.optional = true});
    field("currencyItem", self.currencyItem);
    field("buttonParam", self.buttonParam);
    field("freeText", self.freeText, {.optional = true});
  }

 private:
  void OnAfforded(Price asked) override;

  engine::Ref<engine::ui::Image> background;
  std::vector<PriceButtonParam> buttonParam;
  std::string target;
};

}  // namespace Tovaru::Game
