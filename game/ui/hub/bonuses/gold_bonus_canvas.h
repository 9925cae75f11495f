#pragma once
#include "game/meta/shop/battle_passes.h"
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

class GBonusUpgradeManager;

// One reason for gold: its factor, and how long it lasts. It is shown while it counts.
class GoldBonusRow final : public engine::Component {
 public:
  void Show(float factor) const;
  void SetTime(double seconds) const;

  static void Fields(auto& self, auto& field) {
    field("value", self.value);
    field("sign", self.sign);
    field("time", self.time, {.optional = true});
  }

 private:
  engine::Ref<engine::ui::Label> value, time;
  std::string sign = "+";
};

// Adds up the factor on the battle's button. After the first look at it in a gold madness, that pass opens.
class GoldBonusCanvas final : public PopUpCanvas {
 public:
  void OnFrame() override { UpdateTimers(); }

  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("title", self.titleText);
    field("bonusDescription", self.goldBonusDescText);
    field("madnessDescription", self.descMadnessText);
    field("location", self.location);
    field("locationName", self.locationName);
    field("help", self.help);
    field("goldBonus", self.goldBonus);
    field("madness", self.madness);
    field("benefit", self.benefit);
    field("running", self.running);
    field("sum", self.sum);
  }

 private:
  void OnOpen() override;
  void OnClose() override;
  void UpdateInfo();
  void ShowLocation(const GBonusUpgradeManager& bonuses) const;
  void UpdateTimers() const;

  engine::Ref<UIText> titleText;
  engine::Ref<engine::Object> goldBonusDescText, descMadnessText;
  engine::Ref<engine::ui::Label> locationName;
  engine::Ref<GoldBonusRow> location, help, goldBonus, madness, benefit, running, sum;
  IBattlePassInstance* goldMadnessInstance = nullptr;  // none while no gold madness runs
};

}  // namespace Tovaru::Game
