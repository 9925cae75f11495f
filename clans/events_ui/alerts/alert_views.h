#pragma once
#include "clans/events/versus/versus_alerts.h"
#include "clans/events_ui/parts/chest_views.h"
#include "engine/ui/label.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/widgets/loaders.h"
#include "framework/ui/widgets/shown_copies.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::Clans {

namespace Alerts = GameCore::Features::Alerts;

// One chest with its rewards. Its button is the only way out.
class VersusEventChestAlertController final : public Alerts::FadingAlertControllerOf<VersusEventChestAlert> {
 public:
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    FadingAlertController::Fields(self, field);
    field("header", self.header, {.required = true});
    field("backgroundView", self.backgroundView, {.required = true});
    field("chestViewRoot", self.chestViewRoot, {.required = true});
    field("awardsSpawnController", self.awardsSpawnController, {.required = true});
    field("okButton", self.okButton, {.required = true});
    field("buttonLabel", self.buttonLabel, {.required = true});
    field("placeLocalizationKey", self.placeLocalizationKey, {.required = true});
    field("okLocalizationKey", self.okLocalizationKey, {.required = true});
    field("takeLocalizationKey", self.takeLocalizationKey, {.required = true});
  }

 private:
  void ProcessShow() override;
  void ProcessClose() override;
  void ProcessBackPress() override {}

  engine::Ref<engine::ui::Label> header, buttonLabel;
  engine::Ref<GameCore::AddressableSpriteView> backgroundView;
  engine::Ref<engine::Object> chestViewRoot;
  engine::Ref<VersusEventAwardsSpawnController> awardsSpawnController;
  engine::Ref<engine::ui::Button> okButton;
  std::string placeLocalizationKey, okLocalizationKey, takeLocalizationKey;
};

// One of the chests of all places. A tap asks the game to say what is in it.
class VersusEventChestController final : public engine::Component {
 public:
  void SetData(const VersusEvent& event, int32_t place);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("placeText", self.placeText, {.required = true});
    field("button", self.button, {.required = true});
    field("chestViewRoot", self.chestViewRoot, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> placeText;
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::Object> chestViewRoot;
};

// Shows the chests that the places of a clans' war win.
class VersusEventChestsAlertController final : public Alerts::NoticeAlertController {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    NoticeAlertController::Fields(self, field);
    field("background", self.background, {.required = true});
    field("chestControllers", self.chestControllers, {.required = true});
  }

 private:
  void ProcessShow() override;

  engine::Ref<GameCore::AddressableSpriteView> background;
  std::vector<engine::Ref<VersusEventChestController>> chestControllers;  // the first place first
};

// One refill: bought, the next to buy, or still out of reach.
class VersusEventEnergyPurchaseItem final : public engine::Component {
 public:
  void SetData(const VersusEvent& event, int32_t index);
  void SetLoading(bool on);
  const engine::Event<>& OnClick() const { return button->OnClick(); }  // only of the next one

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("button", self.button, {.required = true});
    field("energyCountText", self.energyCountText, {.required = true});
    field("blurImage", self.blurImage, {.required = true});
    field("priceContainer", self.priceContainer, {.required = true});
    field("priceIcon", self.priceIcon, {.required = true});
    field("priceText", self.priceText, {.required = true});
    field("loader", self.loader, {.required = true});
    field("bottomContainer", self.bottomContainer, {.required = true});
    field("purchasedContainer", self.purchasedContainer, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Label> energyCountText, priceText;
  engine::Ref<GameCore::SpritePackView> priceIcon;
  engine::Ref<GameCore::CircleLoader> loader;
  engine::Ref<engine::Object> blurImage, priceContainer, bottomContainer, purchasedContainer;
};

// It closes as soon as there is energy, wherever that has come from.
class VersusEventEnergyPurchaseAlertController final : public Alerts::SlidingAlertController {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    SlidingAlertController::Fields(self, field);
    field("descriptionLabel", self.descriptionLabel, {.required = true});
    field("energyItem", self.items.pattern, {.required = true});
  }

 private:
  void ProcessShow() override;
  static engine::Task<> Purchase(engine::Ref<VersusEventEnergyPurchaseAlertController> self,
                                 engine::Ref<VersusEventEnergyPurchaseItem> item, int32_t index);

  engine::Ref<engine::ui::Label> descriptionLabel;
  ShownCopies<VersusEventEnergyPurchaseItem> items;
  bool isBuying = false;
};

// One picture of that explanation, with its title and text.
class VersusEventTutorialElementController final : public engine::Component {
 public:
  void SetData(const VersusEventTutorialViewElementConfig& page);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("iconView", self.iconView, {.required = true});
    field("header", self.header, {.required = true});
    field("description", self.description, {.required = true});
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> iconView;
  engine::Ref<engine::ui::Label> header, description;
};

// Explains the war of the clans, a picture at a time.
class VersusEventTutorialAlertController final
    : public Alerts::NoticeAlertControllerOf<VersusEventTutorialAlert> {
 public:
  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    NoticeAlertController::Fields(self, field);
    field("pages", self.pages, {.required = true});
  }

 private:
  void ProcessShow() override;
  void OnFadedOut() override;

  std::vector<engine::Ref<VersusEventTutorialElementController>> pages;
  Block<> onClose;
};

}  // namespace Tovaru::Clans
