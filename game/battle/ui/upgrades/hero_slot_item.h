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
  bool CanBeUpgraded() const;
  void Disable();  // lets go of the portrait

  static void Fields(auto& self, auto& field) {
    field("attack", self.attack);
    field("health", self.health);
    field("nextAttack", self.nextAttack);
    field("nextHealth", self.nextHealth);
    field("buy", self.button);
    field("frameBackground", self.frame.background);
    field("frameBorder", self.frame.border);
    field("hero", self.iconHero);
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
