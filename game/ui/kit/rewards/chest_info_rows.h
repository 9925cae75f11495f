#pragma once
#include "engine/ui/label.h"
#include "game/core/configs/chests_config.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

// How likely the cards of one rarity are in a chest, and how many come.
class ChestInfoCardController final : public engine::Component {
 public:
  void Init(const ChestData& chest) const;  // hidden when it has none of them

  static void Fields(auto& self, auto& field) {
    field("raritySlot", self.raritySlot, {.required = true});
    field("chanceText", self.chanceText);
    field("amountText", self.amountText);
  }

 private:
  RaritySlot raritySlot{};
  engine::Ref<engine::ui::Label> chanceText, amountText;
};

// One of the amounts of money that a chest may hold.
class ChestInfoResourceController final : public engine::Component {
 public:
  void Init(const BaseReward* reward) const;  // only a CurrencyRandomReward changes it

  static void Fields(auto& self, auto& field) {
    field("iconImage", self.iconImage);
    field("amountText", self.amountText);
  }

 private:
  engine::Ref<engine::ui::Image> iconImage;
  engine::Ref<engine::ui::Label> amountText;
};

}  // namespace Tovaru::Game
