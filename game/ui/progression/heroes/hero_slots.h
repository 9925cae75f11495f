#pragma once
#include "foundation/base/di.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/slots/slot_manager.h"
#include "game/ui/kit/purchases/upgrade_button.h"
#include "game/ui/progression/heroes/hero_frame.h"

namespace Tovaru::Game {

// What a slot makes of one stat, now and at its next level.
class SlotStat final : public engine::Component {
 public:
  // With a hero's own value: that with the bonus, "110". Without: the bonus, "+10%".
  void Show(std::optional<float> own, float percent, std::optional<float> nextPercent);

  static void Fields(auto& self, auto& field) {
    field("now", self.now);
    field("gain", self.gain);
    field("next", self.next);
  }

 private:
  engine::Ref<engine::ui::Label> now, next;
  engine::Ref<engine::Object> gain;
};

// A place in the army: closed and for sale, empty, or with a hero, whom a tap takes out.
class SlotItem final : public engine::Component {
 public:
  void Init(int32_t slot);  // once
  void UpdateView();
  void Disable() { frame->Release(); }

  static void Fields(auto& self, auto& field) {
    field("slotButton", self.btnSlot);
    field("frame", self.frame);
    field("empty", self.emptyMark);
    field("lock", self.lockMark);
    field("slotLevel", self.levelSlot);
    field("heroLevel", self.levelHero);
    field("attack", self.attack);
    field("health", self.health);
    field("upgrade", self.btnUpg);
    field("buy", self.btnBuy);
  }

 private:
  void ShowClosed();
  void ShowOpen(const HeroData* hero);

  engine::Ref<UIButton> btnSlot;
  engine::Ref<HeroFrame> frame;
  engine::Ref<engine::Object> emptyMark, lockMark;
  engine::Ref<LevelContainer> levelSlot, levelHero;
  engine::Ref<SlotStat> attack, health;
  engine::Ref<UpgradePropertyButton> btnUpg, btnBuy;

  LazyInject<SlotManager> slots;
  LazyInject<HeroesManager> heroes;
  int32_t index = 0;
  engine::Bag disp;
};

// The row of places for the heroes who go to battle.
class SlotContainer final : public engine::Component {
 public:
  void Init();  // at every opening; the slots are made at the first
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("slot", self.slotItemTemplate);
    field("row", self.row);
  }

 private:
  void UpdateSlots();

  engine::Ref<SlotItem> slotItemTemplate;
  engine::Ref<engine::Object> row;
  std::vector<engine::Ref<SlotItem>> slots;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
