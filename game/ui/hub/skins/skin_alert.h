#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/hub/skins/skin_bonuses.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/purchases/real_button.h"
#include "game/ui/kit/widgets/rig_container.h"

namespace Tovaru::Game {

// One reason why a skin is locked.
class SkinConditionItem final : public engine::Component {
 public:
  void Init(const SkinConditionText& condition) const;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("titleText", self.titleText);
    field("descriptionText", self.descriptionText);
  }

 private:
  engine::Ref<engine::ui::Label> titleText, descriptionText;
};

// A skin in detail, with what the player can do about it: put it on, buy it, or go where it is unlocked.
class SkinAlertCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void OnHide() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("figure", self.rigContainer);
    field("title", self.title);
    field("description", self.description);
    field("price", self.priceButton, {.required = true});
    field("store", self.realButton, {.required = true});
    field("select", self.selectButton, {.required = true});
    field("action", self.actionButton);
    field("close", self.closeButton, {.required = true});
    field("shade", self.closeButtonBackground, {.required = true});
    field("bonuses", self.upgradeContainer, {.required = true});
    field("conditions", self.conditionContainer, {.required = true});
    field("condition", self.conditions.pattern, {.required = true});
  }

 private:
  void InitButtons();
  void UpdateView();
  void UpdateConditions();
  void OnSelect();
  void OnPurchase();

  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::ui::Label> title, description;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<RealButton> realButton;
  engine::Ref<UIButton> selectButton, actionButton, closeButton, closeButtonBackground;
  engine::Ref<SkinUpgradeContainer> upgradeContainer;
  engine::Ref<engine::Object> conditionContainer;
  ShownCopies<SkinConditionItem> conditions;
  std::shared_ptr<CastleSkinItemViewModel> model;
};

}  // namespace Tovaru::Game
