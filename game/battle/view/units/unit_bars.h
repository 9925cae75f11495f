#pragma once
#include "engine/render/world.h"
#include "engine/tween/tween.h"
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/time_manager.h"

namespace Tovaru::Game {

// A unit's health, in battles only. The front bar follows at once, the back one after a pause, so that a hit
// shows as a strip that drains. Both are 2.4 wide and shrink towards their left end.
class UnitHealthController final : public engine::Component {
 public:
  void Init(Entity unit);
  void UpdateView();
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("bar", self.bar);
    field("backBar", self.backBar, {.optional = true});
    field("showHealthOnFull", self.showHealthOnFull);
    field("playerColor", self.playerColor);
  }

 private:
  bool IsBattle() const { return battle && battle->IsBattle(); }
  bool ShowsUnhurt() const { return showHealthOnFull && heroDelay < 0; }
  void MoveTo(float share);
  engine::Tween Slide(engine::SpriteRenderer& which, float share, float seconds);
  void SetBar(engine::SpriteRenderer& which, float share) const;
  void UpdateViewColor();

  engine::Ref<engine::SpriteRenderer> bar, backBar;
  bool showHealthOnFull = true;
  std::optional<Color> playerColor;  // of the front bar on the player's side, in place of its own

  LazyInject<IBattleManager> battle;
  LazyInject<ITimeManager> time;
  Entity entity;
  Vec2 size;  // of a full bar
  Color barColor, backBarColor;
  float percent = 1;    // to which the bars last set out
  float heroDelay = 0;  // real seconds until a hero's bar shows
  bool isDeactivate = true;
  engine::Tween barTween, backBarTween;
};

// How long a unit has left, for those that come only for a while. Its fill is 1 wide.
class UnitLifetimeController final : public engine::Component {
 public:
  void Init(Entity unit);
  void UpdateView();

  static void Fields(auto& self, auto& field) { field("slider", self.slider); }

 private:
  void SetShare(float share);

  engine::Ref<engine::Object> slider;
  Entity entity;
  engine::Tween sliding;
};

}  // namespace Tovaru::Game
