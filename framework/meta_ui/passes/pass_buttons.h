#pragma once
#include "framework/meta_ui/passes/pass_texts.h"
#include "framework/meta_ui/purchases/guarded_purchase.h"

namespace Tovaru::GameCore::Features::BattlePass {

// The buttons that sell a pass, on the screen or in an alert. They share one purchase at a time.
class PassButtons final : public engine::Component {
 public:
  struct Listener {
    Block<> onPassBought, onStagesBought;  // at once
    Block<> afterPause;                    // when the player has seen it
  };

  void Inject(IBattlePassInstance& sold, Listener given);
  bool IsIdle() const { return purchase.IsIdle(); }

  engine::Object& PurchaseButton() const { return purchaseButton->GetObject(); }
  // Of a season in its closing period: one sells the pass, the other the stages that are left.
  void ShowLastChance(bool sellsPass, bool sellsStages) const;
  engine::Object& ButtonThatSellsPass() const;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("purchaseButton", self.purchaseButton, {.required = true});
    field("priceText", self.priceText, {.required = true});
    field("takeAllRewardButton", self.takeAllRewardButton);
    field("takeAllRewardPriceText", self.takeAllRewardPriceText);
    field("takeAllRewardHardButton", self.takeAllRewardHardButton);
    field("hardCurrencyText", self.hardCurrencyText);
    field("hardCurrencyIconView", self.hardCurrencyIconView);
  }

 private:
  void SellPassWith(engine::ui::Button& button, engine::ui::Label& price);
  void SellStagesOf(SeasonBattlePassInstance& season);

  engine::Ref<engine::ui::Button> purchaseButton, takeAllRewardButton, takeAllRewardHardButton;
  engine::Ref<engine::ui::Label> priceText, takeAllRewardPriceText, hardCurrencyText;
  engine::Ref<SpritePackView> hardCurrencyIconView;
  IBattlePassInstance* pass = nullptr;
  Listener listener;
  GuardedPurchase purchase;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
