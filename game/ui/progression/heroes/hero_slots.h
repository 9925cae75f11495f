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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("now", self.now, {.required = true});
    field("gain", self.gain, {.required = true});
    field("next", self.next, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("slotButton", self.btnSlot, {.required = true});
    field("frame", self.frame, {.required = true});
    field("empty", self.emptyMark, {.required = true});
    field("lock", self.lockMark, {.required = true});
    field("slotLevel", self.levelSlot, {.required = true});
    field("heroLevel", self.levelHero, {.required = true});
    field("attack", self.attack, {.required = true});
    field("health", self.health, {.required = true});
    field("upgrade", self.btnUpg, {.required = true});
    field("buy", self.btnBuy, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("slot", self.slotItemTemplate, {.required = true});
    field("row", self.row, {.required = true});
  }

 private:
  void UpdateSlots();

  engine::Ref<SlotItem> slotItemTemplate;
  engine::Ref<engine::Object> row;
  std::vector<engine::Ref<SlotItem>> slots;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
