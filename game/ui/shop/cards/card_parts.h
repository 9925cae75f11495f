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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("icon", self.icon, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Image> icon;
};

// What a pack of crystals holds more for the player's tier. Hidden while he has none.
class PlayerStatusBonusController final : public engine::Component {
 public:
  void Init(const ShopItemData& item);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("emblem", self.playerStatusImage, {.required = true});
    field("plate", self.bonusBg, {.required = true});
    field("text", self.bonusText, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Image> playerStatusImage, bonusBg;
  engine::Ref<engine::ui::Label> bonusText;
};

}  // namespace Tovaru::Game
