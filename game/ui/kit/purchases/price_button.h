#pragma once
#include "foundation/base/di.h"
#include "game/meta/currencies/purchase.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/currencies/currency_item.h"

namespace Tovaru::Game {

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

// Sells something for the game's money. It shows what a manager's check says, and a tap calls that manager's
// action. Too dear, it still can be tapped, and leads to the screen that sells what is missing.
class BasePriceButton : public engine::Component, public ITutorialTarget {
 public:
  void Init(std::function<PurchaseCheck()> check, std::function<void()> buy);
  void UpdatePrice();  // asks the check again, as it does whenever the player's money changes
  virtual void SetState(PriceButtonState state) = 0;
  void Disable() { listening.Clear(); }  // until the next Init

  const engine::Event<>& OnSuccess() const { return succeeded; }  // it is bought
  const engine::Event<>& OnFail() const { return failed; }
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

 protected:
  engine::Ref<UIButton> button;
  engine::Ref<CurrencyItem> currencyItem;
  engine::Ref<engine::Object> freeText;  // in the place of a price of 0

 private:
  void OnClick();

  std::function<PurchaseCheck()> check;
  std::function<void()> buy;
  std::optional<Price> shown;
  engine::EventSource<> succeeded, failed;
  engine::Bag listening;
};

// The one on most screens: its background tells whether the player has the price.
class PriceButton final : public BasePriceButton {
 public:
  void SetState(PriceButtonState state) override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("background", self.background, {.optional = true});
    field("currencyItem", self.currencyItem);
    field("buttonParam", self.buttonParam);
    field("freeText", self.freeText, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Image> background;
  std::vector<PriceButtonParam> buttonParam;
};

}  // namespace Tovaru::Game
