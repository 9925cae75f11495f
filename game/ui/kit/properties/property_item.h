#pragma once
#include "game/meta/upgrades/property_upgrade_manager.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/purchases/upgrade_button.h"

namespace Tovaru::Game {

struct UnitPropertyView;

// Shows the castle's skin for as long as the player wears one that raises the property.
class CastleSkinPropertyIconItem final : public engine::Component {
 public:
  void Init(UnitPropertyKey key);
  void Dispose() { skinChanges.End(); }

  static void Fields(auto& self, auto& field) { field("skinImage", self.skinImage); }

 private:
  void UpdateView(const std::string& skinId) const;

  engine::Ref<engine::ui::Image> skinImage;
  UnitPropertyKey propertyKey;
  engine::Subscription skinChanges;
};

// One property with its level, its values and the buttons that raise it. It buys nothing: its tab does.
class UpgradePropertyItem final : public engine::Component, public ITutorialTarget {
 public:
  enum class Payment : int32_t { Money, Crystals, FreeLab };

  // `index` is its place in its group. Manager and wallet outlive the row; a battle's property does not.
  void Init(const UnitPropertyKey& key, const std::shared_ptr<IUpgradeProperty>& property,
            const IPropertyUpgradeManager& manager, const BaseCurrencyManager& wallet, int32_t index);
  void Dispose();
  bool Initialized() const { return manager != nullptr; }

  const UnitPropertyKey& PropertyKey() const { return propertyKey; }
  const engine::Event<Payment>& OnUpgradeClick() const { return upgradeClicks; }
  bool CanBeUpgraded() const { return canBeUpgraded; }  // as of the last UpdateViewState

  void UpdateViewState();            // after a change of money or offers
  void UpdatePropertyValue() const;  // after a change of cards or laboratories

  static bool IsFreeInTutorial(TutorialTriggerKey key);
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("isBattleItem", self.isBattleItem);
    field("title", self.nameText);
    field("levelText", self.levelText);
    field("propertyIcon", self.propertyIcon);
    field("currentValue", self.currentValueText);
    field("nextValue", self.nextValueText);
    field("upgradeSign", self.upgradeSign);
    field("levelUpBadge", self.levelUpBadge, {.optional = true});
    field("background", self.bgImage, {.optional = true});
    field("evenColor", self.evenColor);
    field("notEvenColor", self.notEvenColor);
    field("info", self.bgButton, {.optional = true});
    field("heroIcon", self.heroIcon, {.optional = true});
    field("backgroundAfterBuff", self.backgroundAfterBuff, {.optional = true});
    field("skinBadge", self.skinBadge, {.optional = true});
    field("buy", self.mainButton, {.required = true});
    field("buyOffer", self.miniHardButton, {.optional = true});
    field("takeFree", self.freeLabButton, {.optional = true});
  }

 private:
  using Button = engine::Ref<UpgradePropertyButton>;

  void BindButton(const Button& button, Payment payment, CurrencyType currency);
  void UpdateUpgradeInfo();
  void ShowHeroBuff(const std::string& hero) const;
  void ShowOtherWays(const IUpgradeProperty& shown) const;
  int32_t WholeLevel(const IUpgradeProperty& shown) const;

  bool isBattleItem = false;
  engine::Ref<engine::ui::Label> nameText, levelText, currentValueText, nextValueText;
  engine::Ref<engine::ui::Image> propertyIcon, bgImage, heroIcon;  // the hero's parent is his badge
  engine::Ref<engine::Object> upgradeSign, levelUpBadge, backgroundAfterBuff;
  engine::Color evenColor{1, 1, 1, 1}, notEvenColor{1, 1, 1, 1};
  engine::Ref<UIButton> bgButton;
  engine::Ref<CastleSkinPropertyIconItem> skinBadge;
  Button mainButton, miniHardButton, freeLabButton;

  UnitPropertyKey propertyKey;
  std::weak_ptr<IUpgradeProperty> property;
  const UnitPropertyView* view = nullptr;
  const IPropertyUpgradeManager* manager = nullptr;
  const BaseCurrencyManager* wallet = nullptr;
  bool canBeUpgraded = false, isShownFree = false;
  engine::EventSource<Payment> upgradeClicks;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
