#pragma once
#include "clans/events/versus/versus_alerts.h"
#include "clans/events_ui/parts/chest_views.h"
#include "engine/ui/label.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/loaders.h"
#include "framework/ui/widgets/shown_copies.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::Clans {

namespace Alerts = GameCore::Features::Alerts;

// One chest with its rewards. Its button is the only way out.
class VersusEventChestAlertController final : public Alerts::FadingAlertControllerOf<VersusEventChestAlert> {
 public:
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("header", self.header);
    field("backgroundView", self.backgroundView);
    field("chestViewRoot", self.chestViewRoot);
    field("awardsSpawnController", self.awardsSpawnController);
    field("okButton", self.okButton);
    field("buttonLabel", self.buttonLabel);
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

  static void Fields(auto& self, auto& field) {
    field("placeText", self.placeText);
    field("button", self.button);
    field("chestViewRoot", self.chestViewRoot);
  }

 private:
  engine::Ref<engine::ui::Label> placeText;
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::Object> chestViewRoot;
};

// Shows the chests that the places of a clans' war win.
class VersusEventChestsAlertController final : public Alerts::NoticeAlertController {
 public:
  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("background", self.background);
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

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("energyCountText", self.energyCountText);
    field("blurImage", self.blurImage);
    field("priceContainer", self.priceContainer);
    field("priceIcon", self.priceIcon);
    field("price", self.price);
    field("loader", self.loader);
    field("bottomContainer", self.bottomContainer);
    field("purchasedContainer", self.purchasedContainer);
  }

 private:
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Label> energyCountText;
  engine::Ref<GameCore::CrystalPrice> price;
  engine::Ref<GameCore::SpritePackView> priceIcon;
  engine::Ref<GameCore::CircleLoader> loader;
  engine::Ref<engine::Object> blurImage, priceContainer, bottomContainer, purchasedContainer;
};

// It closes as soon as there is energy, wherever that has come from, or nothing to spend it on.
class VersusEventEnergyPurchaseAlertController final : public Alerts::SlidingAlertController {
 public:
  static void Fields(auto& self, auto& field) {
    SlidingAlertController::Fields(self, field);
    field("descriptionLabel", self.descriptionLabel);
    field("energyItem", self.items.pattern);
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

  static void Fields(auto& self, auto& field) {
    field("iconView", self.iconView);
    field("header", self.header);
    field("description", self.description);
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> iconView;
  engine::Ref<engine::ui::Label> header, description;
};

// Explains the war of the clans, a picture at a time.
class VersusEventTutorialAlertController final
    : public Alerts::NoticeAlertControllerOf<VersusEventTutorialAlert> {
 public:
  static void Fields(auto& self, auto& field) {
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
