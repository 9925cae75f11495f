#pragma once
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"

namespace Tovaru::Game {

// The tutorial has shown the double speed, or has no such episode. Speed and roulette wait for that.
bool IsSpeedEpisodeComplete();

// Some time at double speed, for crystals or, without a price, for an ad.
class SpeedItemController final : public engine::Component {
 public:
  void Init(int32_t package, engine::Ref<TipsAnimationContainer> tips);
  void OnHide();

  static void Fields(auto& self, auto& field) {
    field("time", self.timeText);
    field("minutesKey", self.minutesKey);
    field("hoursKey", self.hoursKey);
    field("ads", self.adsButton);
    field("price", self.hardButton);
  }

 private:
  using Modificator = GameCore::Features::Localization::Modificator;
  std::string TextOf(int64_t seconds, Modificator letters) const;

  engine::Ref<engine::ui::Label> timeText;
  LocalizeKey minutesKey = "MINUTES_SHORT", hoursKey = "HOURS_SHORT";
  engine::Ref<AdsButton> adsButton;
  engine::Ref<PriceButton> hardButton;
  engine::Bag disp;
};

// The items below it sell the configured packages, in their order.
class SpeedItemContainer final : public engine::Component {
 public:
  void Init();
  void OnFrame() override { UpdateView(); }  // the roulette over this page may give some time, too
  void OnHide() const;

  static void Fields(auto& self, auto& field) { field("tips", self.tips, {.optional = true}); }

 private:
  void UpdateView() const;

  engine::Ref<TipsAnimationContainer> tips;
  std::vector<SpeedItemController*> buttons;
};

}  // namespace Tovaru::Game
