#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/core/configs/shop_config.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/ui_config.h"

namespace Tovaru::Game {

// The picture of so much money, or else that of its currency.
Picture GetMoneyPicture(const BaseReward& money);

// A heap that grows with the amount.
class CurrencyIconByCountContainer final : public engine::Component {
 public:
  engine::Task<> InitAsync(const BaseReward& money);

  static void Fields(auto& self, auto& field) { field("icon", self.icon); }

 private:
  engine::Ref<engine::ui::Image> icon;
};

// What a pack of crystals holds more for the player's tier. Hidden while he has none.
class PlayerStatusBonusController final : public engine::Component {
 public:
  void Init(const ShopItemData& item);

  static void Fields(auto& self, auto& field) {
    field("emblem", self.playerStatusImage);
    field("plate", self.bonusBg);
    field("text", self.bonusText);
  }

 private:
  engine::Ref<engine::ui::Image> playerStatusImage, bonusBg;
  engine::Ref<engine::ui::Label> bonusText;
};

}  // namespace Tovaru::Game
