#pragma once
#include "game/meta/shop/battle_passes.h"
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

// One reason for more gold: its factor, and how long it lasts.
class GoldBonusRow final : public engine::Component {
 public:
  void Show(float factor, bool isShown = true) const;
  void SetTime(double seconds) const;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("value", self.value, {.required = true});
    field("sign", self.sign);
    field("time", self.time);
  }

 private:
  engine::Ref<engine::ui::Label> value, time;
  std::string sign = "+";
};

// Adds up why the player earns more gold. After the first look at it in a gold madness, that pass opens.
class GoldBonusCanvas final : public PopUpCanvas {
 public:
  void OnFrame() override { UpdateTimers(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PopUpCanvas::Fields(self, field);
    field("title", self.titleText, {.required = true});
    field("bonusDescription", self.goldBonusDescText, {.required = true});
    field("madnessDescription", self.descMadnessText, {.required = true});
    field("location", self.location, {.required = true});
    field("goldBonus", self.goldBonus, {.required = true});
    field("madness", self.madness, {.required = true});
    field("benefit", self.benefit, {.required = true});
    field("sum", self.sum, {.required = true});
  }

 private:
  void OnOpen() override;
  void OnClose() override;
  void UpdateInfo();
  void UpdateTimers() const;

  engine::Ref<UIText> titleText;
  engine::Ref<engine::Object> goldBonusDescText, descMadnessText;
  engine::Ref<GoldBonusRow> location, goldBonus, madness, benefit, sum;
  IBattlePassInstance* goldMadnessInstance = nullptr;  // its feature keeps it for the whole run
};

}  // namespace Tovaru::Game
