#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/meta/status/status_info.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

bool IsChangeStatus();  // the player has been promoted and not been told

// What the shop's cheapest item of so many dollars or more costs, in the words of the store.
std::string PriceOfAtLeast(double dollars);

// The crystals that the player has spent on his way to the next tier; hidden when that asks for no crystals.
void ShowStatusProgress(const StatusInfo& status, engine::ui::Slider& bar, engine::ui::Label& text);

// The player's tier, or the one after it, in its colours.
class PlayerStatusContainer : public engine::Component {
 public:
  virtual void Init(const StatusInfo& status);

  static void Fields(auto& self, auto& field) {
    field("nextStatus", self.nextStatus);
    field("bg", self.bg);
    field("underBg", self.underBg);
    field("emblem", self.iconImage);
    field("wings", self.wingsImage);
    field("statusText", self.statusText);
  }

 private:
  bool nextStatus = false;
  engine::Ref<engine::ui::Image> bg, underBg, iconImage, wingsImage;
  engine::Ref<engine::ui::Label> statusText;
};

// The badge of the shop page: it also tells what the next tier takes, and that a reward waits.
class AdvancedPlayerStatusContainer final : public PlayerStatusContainer {
 public:
  void Init(const StatusInfo& status) override;
  void OnFrame() override;
  UIButton& StatusInfoButton() const { return *infoButton; }

  static void Fields(auto& self, auto& field) {
    PlayerStatusContainer::Fields(self, field);
    field("progress", self.progressSlider);
    field("progressText", self.currencyText);
    field("upperText", self.upperText);
    field("info", self.infoButton);
    field("notification", self.notification);
  }

 private:
  engine::Ref<engine::ui::Slider> progressSlider;
  engine::Ref<engine::ui::Label> currencyText, upperText;
  engine::Ref<UIButton> infoButton;
  engine::Ref<engine::Object> notification;
};

}  // namespace Tovaru::Game
