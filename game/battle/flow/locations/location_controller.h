#pragma once
#include "engine/paths/grid.h"
#include "engine/render/world.h"
#include "engine/tween/tween.h"

namespace Tovaru::Game {

// The top of a location's template: its pictures, where the castle stands, and where one can walk.
class LocationController final : public engine::Component {
 public:
  void OnCreated() override;

  // Enemies appear between these two distances from the castle.
  float VisibleGround() const { return visibleGround; }
  float BigGround() const { return bigGround; }
  engine::Object& CastleSpawnPoint() const { return *castleSpawnPoint; }
  engine::paths::Grid WalkableGround() const;  // without the places where props stand that are shown now

  // With a fade it goes by dissolving above the one that has come in its place, whose props appear meanwhile.
  void SetActive(bool isShown, bool useFade);
  bool SetHubPropsShown(bool isShown) const;  // whether that has changed anything
  void SetColorAlpha(float alpha);
  void SetSortOrder(int32_t order);

  static void Fields(auto& self, auto& field) {
    field("visibleGround", self.visibleGround, {.required = true, .min = 0});
    field("bigGround", self.bigGround, {.required = true, .min = 0});
    field("castleSpawnPoint", self.castleSpawnPoint);
    field("ground", self.ground);
    field("props", self.props, {.optional = true});
    field("hubProps", self.hubProps, {.optional = true});
    field("graphCache", self.graphCache, {.required = true});
    field("fadeDuration", self.fadeDuration, {.min = 0});
  }

 private:
  float visibleGround = 0, bigGround = 0;
  engine::Ref<engine::Object> castleSpawnPoint;
  engine::Ref<engine::Object> ground;    // what lies flat; each child lies on those before it
  engine::Ref<engine::Object> props;     // what stands, sorted among the units by its feet; they go around
  engine::Ref<engine::Object> hubProps;  // more of that, near the castle, where a battle needs a clear view
  engine::paths::GridPlan graphCache;    // blocks only what lies flat, such as ponds
  float fadeDuration = 1;
  engine::Tween fade;
};

// One picture, repeated over all that the camera sees.
class TiledGround final : public engine::WorldGraphic {
 public:
  engine::Rect Bounds() const override;
  void Draw(engine::DrawList& list, const engine::Affine& toTarget) const override;

  static void Fields(auto& self, auto& field) {
    WorldGraphic::Fields(self, field);
    field("sprite", self.sprite, {.required = true});
    field("tileSize", self.tileSize, {.min = 0.5});
  }

 private:
  engine::Asset<engine::Sprite> sprite;
  float tileSize = 3.6f;  // in units of the world
};

}  // namespace Tovaru::Game
