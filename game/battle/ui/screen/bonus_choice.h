#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/bonuses/in_battle/battle_bonus_systems.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// One of the bonuses among which the player chooses.
struct BonusChoiceItem final : engine::Component {
  engine::Ref<engine::ui::Image> img;
  engine::Ref<engine::ui::Label> nameText, descText;
  engine::Ref<UIButton> btnSelect;

  static void Fields(auto& self, auto& field) {
    field("img", self.img);
    field("nameText", self.nameText);
    field("descText", self.descText);
    field("btnSelect", self.btnSelect);
  }
};

// Holds the battle until the player has chosen one of the bonuses that it offers.
class BonusContainer final : public engine::Component, public IBonusContainer {
 public:
  void Init();
  void ShowBonus(std::vector<const RewardBonus*> choices, World& world) override;  // as many as it has items

  static void Fields(auto& self, auto& field) {
    field("content", self.content);
    field("items", self.items, {.required = true});
  }

 private:
  void Select(const RewardBonus& bonus, World& world);

  engine::Ref<engine::Object> content;
  std::vector<engine::Ref<BonusChoiceItem>> items;
  engine::Subscription offer;
  engine::Bag clicks;
};

}  // namespace Tovaru::Game
