#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/purchases/upgrade_button.h"

namespace Tovaru::Game {

struct PropertyCard {
  Picture icon;
  std::string nameKey, descriptionKey;
  std::optional<int32_t> level;  // from 0; a group has none
};

// One property among those that an alert explains.
class PropertyAlertItem final : public engine::Component {
 public:
  void Show(const PropertyCard& card, size_t index, size_t count) const;
  const engine::Event<>& OnClick() const { return button->OnClick(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("property", self.item);
    field("level", self.levelBadge, {.optional = true});
    field("title", self.titleText);
    field("description", self.descText);
    field("hint", self.hint);
  }

 private:
  engine::Ref<UIButton> button;
  engine::Ref<UpgradePropertyIconItem> item;
  engine::Ref<engine::Object> levelBadge;
  engine::Ref<engine::ui::Label> titleText, descText, hint;
};

// Shows one card after the other; a tap on the last one closes it. A battle stands still meanwhile.
class BasePropertyAlert : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void GoBack() override;  // not during the tutorial
  void OnHide() override { pause.End(); }

  static void Fields(auto& self, auto& field) {
    field("card", self.item);
    field("shade", self.bgCloseButton);
    field("closeButton", self.closeButton, {.optional = true});
  }

 private:
  virtual std::vector<PropertyCard> ReadCards() const = 0;
  void ShowCard(size_t index);

  engine::Ref<PropertyAlertItem> item;
  engine::Ref<UIButton> bgCloseButton, closeButton;
  std::vector<PropertyCard> cards;
  size_t currentIndex = 0;
  engine::Subscription pause;
};

// Explains one property.
class UnitPropertyAlert final : public BasePropertyAlert {
  std::vector<PropertyCard> ReadCards() const override;
};

// Explains the properties of a group.
class CategoryPropertyAlert final : public BasePropertyAlert {
  std::vector<PropertyCard> ReadCards() const override;
};

}  // namespace Tovaru::Game
