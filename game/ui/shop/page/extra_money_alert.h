#pragma once
#include "engine/scene/templates.h"
#include "framework/router/rout_container.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/purchases/buying.h"
#include "game/ui/shop/cards/card_blocks.h"

namespace Tovaru::Game {

// Says how much of a currency the player lacks, and sells its packs. It leaves once he has gained that much.
// When a pack is too dear as well, it opens over itself for that money first.
class ExtraMoneyAlert final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  engine::Task<> PostInit() override;
  void GoBack() override;  // not during the tutorial
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    field("topBar", self.topContainer);
    field("close", self.closeButton);
    field("packs", self.cardsContainer);
    field("row", self.row);
    field("currencyIcon", self.currencyIcon);
    field("missing", self.amountText);
    field("title", self.titleText);
    field("description", self.descriptionText);
  }

 private:
  void ShowRequest() const;
  engine::Task<> PrepareItemsAsync();
  engine::Routine FollowBalance();
  double Missing() const;
  void CheckBalance();

  engine::Ref<BattleHubTopContainer> topContainer;
  engine::Ref<UIButton> closeButton;
  engine::Ref<ShopCardsContainer> cardsContainer;  // its children are the rows
  engine::Ref<engine::Object> row;                 // the pattern of all
  engine::Ref<engine::ui::Image> currencyIcon;
  engine::Ref<engine::ui::Label> amountText, titleText, descriptionText;

  ExtraMoneyAlertData request;
  std::vector<engine::Instance> cards;
  engine::CancelSource building;
};

}  // namespace Tovaru::Game
