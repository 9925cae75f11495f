#pragma once
#include "framework/meta_ui/passes/pass_texts.h"
#include "framework/meta_ui/purchases/guarded_purchase.h"
#include "framework/ui/widgets/crystal_price.h"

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

  static void Fields(auto& self, auto& field) {
    field("purchaseButton", self.purchaseButton);
    field("priceText", self.priceText);
    field("takeAllRewardButton", self.takeAllRewardButton, {.optional = true});
    field("takeAllRewardPriceText", self.takeAllRewardPriceText, {.optional = true});
    field("takeAllRewardHardButton", self.takeAllRewardHardButton, {.optional = true});
    field("stagesPrice", self.stagesPrice, {.optional = true});
    field("hardCurrencyIconView", self.hardCurrencyIconView, {.optional = true});
  }

 private:
  void SellPassWith(engine::ui::Button& button, engine::ui::Label& price);
  void SellStagesOf(SeasonBattlePassInstance& season);

  engine::Ref<engine::ui::Button> purchaseButton, takeAllRewardButton, takeAllRewardHardButton;
  engine::Ref<engine::ui::Label> priceText, takeAllRewardPriceText;
  engine::Ref<CrystalPrice> stagesPrice;
  engine::Ref<SpritePackView> hardCurrencyIconView;
  IBattlePassInstance* pass = nullptr;
  Listener listener;
  GuardedPurchase purchase;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
