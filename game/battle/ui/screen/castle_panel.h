#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/slider.h"
#include "game/battle/combat/effects/effects.h"
#include "game/battle/ecs/timer.h"
#include "game/ui/kit/basics/ui_text.h"

namespace Tovaru::Game {

// Tells when so much of the battle's time has passed again.
class Throttle {
 public:
  explicit Throttle(float period) : period(period), passed(2 * period) {}
  bool IsDue();  // asked once a frame

 private:
  float period, passed;
};

// The castle's health and what it can do. A blow drops the bar at once, and a pale one follows after a pause.
class HealthContainer final : public engine::Component {
 public:
  void Init(engine::Bag& disp);  // of its screen
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("health", self.health, {.required = true});
    field("damage", self.damage);
    field("regeneration", self.regeneration);
    field("regenerationKey", self.regenerationKey, {.required = true});
    field("bonus", self.bonus, {.optional = true});
    field("damageIcon", self.damageIcon);
    field("regenIcon", self.regenIcon);
    field("progressBar", self.progressBar);
    field("backgroundBar", self.backgroundBar);
  }

 private:
  void Refresh();
  void MoveBars(float current, float most, float healing);
  void ShowHealth(float current, float most) const;

  FormattedText health;  // with what there is and what there could be
  engine::Ref<engine::ui::Label> damage, regeneration, bonus;
  std::string regenerationKey;
  engine::Ref<engine::ui::Image> damageIcon, regenIcon;
  engine::Ref<engine::ui::Slider> progressBar, backgroundBar;

  std::optional<Throttle> refreshes;  // from its first battle on
  engine::Tween bars;
  float percent = 1, bonusHP = 0;
};

// The time left of the castle's latest shield, while there is one.
class TimerShieldContainer final : public engine::Component {
 public:
  void Init();
  void OnFrame() override;

  static void Fields(auto& self, auto& field) { field("progressBar", self.progressBar); }

 private:
  engine::Ref<engine::ui::Slider> progressBar;
  Throttle refreshes{0.05f};
  std::optional<Filter<Components::EffectsContainer, Components::Timer>> effects;
};

}  // namespace Tovaru::Game
