#pragma once
#include "engine/render/world.h"
#include "engine/tween/tween.h"
#include "game/api/names.h"
#include "game/battle/view/upgrades/followed_property.h"

namespace Tovaru::Game {

// A ripple that runs outward from the edge of the circle.
class RangeEffectItem final : public engine::Component {
 public:
  void OnCreated() override { Show({}, 0); }
  void PlayAnimation(Vec2 scale);

  static void Fields(auto& self, auto& field) { field("images", self.images, {.required = true}); }

 private:
  void Show(Vec2 scale, float opacity) const;

  std::vector<engine::Ref<engine::SpriteRenderer>> images;
  engine::Tween ripple;
};

// The circle that shows how far the castle shoots. It is always seen in a battle, and in the hub on the
// castle's page.
class RangeViewController final : public engine::Component {
 public:
  void Init();  // ends what an earlier call has begun
  void Dispose();

  static void Fields(auto& self, auto& field) {
    field("circle", self.circle);
    field("propertyKey", self.propertyKey, {.required = true});
    field("scale", self.scale);
    field("container", self.container, {.optional = true});
    field("template", self.pattern);
    field("effectMaxCount", self.effectMaxCount, {.min = 0});
  }

 private:
  RangeEffectItem& MakeRipple() const;
  void FollowHub();
  void UpdateInfo(bool playAnimation);

  engine::Ref<engine::Object> circle;
  UnitPropertyKey propertyKey;
  Vec2 scale{0.021f, 0.021f};             // of the circle, for each unit of range
  engine::Ref<engine::Object> container;  // of the ripples; its own object when none is named
  engine::Ref<RangeEffectItem> pattern;
  int32_t effectMaxCount = 0;

  FollowedProperty range;
  std::vector<engine::Ref<RangeEffectItem>> ripples;  // used in turn
  size_t lastEffectIndex = 0;
  engine::Tween resize;
  engine::Subscription hub;
};

}  // namespace Tovaru::Game
