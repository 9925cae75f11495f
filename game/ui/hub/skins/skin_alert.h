/*
 * Declares the alert of a skin and the row that names one of its locks. The alert holds the model
 * and hands parts of it to its children: the bonuses to the upgrade container, each lock to a
 * condition row. Fields binds the members to named entries of the layout, and those marked
 * optional may be missing.
 */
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

  static void Fields(auto& self, auto& field) {
    field("titleText", self.titleText, {.optional = true});
    field("descriptionText", self.descriptionText, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Label> titleText, descriptionText;
};

// A skin in detail, with what the player can do about it: put it on, buy it, or go where it is unlocked.
class SkinAlertCanvas final : public Managers::Router::UICanvas {
 public:
  // Throws when the route carries no model, so the other methods can rely on having one.
  engine::Task<> Init() override;
  // Undoes what Init started, including a figure that is still loading.
  void OnHide() override;

  static void Fields(auto& self, auto& field) {
    // Optional members are tested before they are used directly, and code added for them has to do
    // the same.
    field("figure", self.rigContainer, {.optional = true});
    field("title", self.title, {.optional = true});
    field("description", self.description, {.optional = true});
    field("price", self.priceButton);
    field("store", self.realButton);
    field("select", self.selectButton);
    field("action", self.actionButton, {.optional = true});
    field("close", self.closeButton);
    field("shade", self.closeButtonBackground);
    field("bonuses", self.upgradeContainer);
    field("conditions", self.conditionContainer);
    field("condition", self.conditions.pattern);
  }

 private:
  void InitButtons();
  void UpdateView();
  void UpdateConditions();
  void OnSelect();

  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::ui::Label> title, description;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<RealButton> realButton;
  engine::Ref<UIButton> selectButton, actionButton, closeButton, closeButtonBackground;
  engine::Ref<SkinUpgradeContainer> upgradeContainer;
  // Holds the rows and is hidden when the skin has no locks.
  engine::Ref<engine::Object> conditionContainer;
  // Cleared and filled again on each update, so no reference to a row should be kept.
  ShownCopies<SkinConditionItem> conditions;
  std::shared_ptr<CastleSkinItemViewModel> model;
};

}  // namespace Tovaru::Game
