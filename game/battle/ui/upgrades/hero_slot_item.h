#pragma once
#include "game/core/configs/upgrade_heroes_config.h"
#include "game/ui/kit/basics/rarity_frame.h"
#include "game/ui/kit/purchases/upgrade_button.h"

namespace Tovaru::Game {

struct SlotData;

// The hero of one slot, with what its next level would add for the rest of the battle.
class UpgradePropertyHeroSlotItem final : public engine::Component {
 public:
  void Init(int32_t slot, std::string hero, engine::Bag& disp);
  void UpdateView() const;
  void Disable();  // lets go of the portrait

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("attack", self.attack, {.required = true});
    field("health", self.health, {.required = true});
    field("nextAttack", self.nextAttack, {.required = true});
    field("nextHealth", self.nextHealth, {.required = true});
    field("buy", self.button, {.required = true});
    field("frameBackground", self.frame.background, {.required = true});
    field("frameBorder", self.frame.border, {.required = true});
    field("hero", self.iconHero, {.required = true});
  }

 private:
  void ShowStats(const SlotData& level, engine::ui::Label& attackText, engine::ui::Label& healthText) const;

  engine::Ref<engine::ui::Label> attack, health;
  engine::Ref<engine::ui::Label> nextAttack, nextHealth;  // at the top their parents hide
  engine::Ref<UpgradePropertyButton> button;
  RarityFrame frame;
  engine::Ref<engine::ui::Image> iconHero;

  int32_t index = 0;
  std::string heroKey;  // empty while it shows nobody
  HeroStats base;
};

}  // namespace Tovaru::Game
