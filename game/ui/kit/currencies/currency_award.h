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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("icon", self.iconImage, {.required = true});
    field("amount", self.countText, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Image> iconImage;
  engine::Ref<engine::ui::Label> countText;
};

}  // namespace Tovaru::Game
