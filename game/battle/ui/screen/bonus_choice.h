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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("img", self.img, {.required = true});
    field("nameText", self.nameText, {.required = true});
    field("descText", self.descText, {.required = true});
    field("btnSelect", self.btnSelect, {.required = true});
  }
};

// Holds the battle until the player has chosen one of the bonuses that it offers.
class BonusContainer final : public engine::Component, public IBonusContainer {
 public:
  void Init();
  void ShowBonus(std::vector<const RewardBonus*> choices, World& world) override;  // as many as it has items

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("content", self.content, {.required = true});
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
