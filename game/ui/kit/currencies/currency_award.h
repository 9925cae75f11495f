#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/ui/alert_views/awards.h"

namespace Tovaru::Game {

// What a code has given of one currency, on the framework's alert. Its id is the currency's number.
class CurrencyAwardController final : public GameCore::Features::Alerts::BaseAwardObject {
 public:
  void SetData(const std::string& rewardId,
               const GameCore::Features::Alerts::RewardAdditionalData& received) override;

  static void Fields(auto& self, auto& field) {
    field("icon", self.iconImage);
    field("amount", self.countText);
  }

 private:
  engine::Ref<engine::ui::Image> iconImage;
  engine::Ref<engine::ui::Label> countText;
};

}  // namespace Tovaru::Game
