/*
 * Lays out one location's pictures by depth, works out where its props leave room to walk, and
 * brings it in or out, with a fade or without. A single tween serves both directions, so each
 * change begins by killing the last one. The ground goes by sort order as well, the props by depth
 * among the units. TiledGround draws its picture over the camera's view instead of having bounds
 * of its own.
 */
#include "game/battle/flow/locations/location_controller.h"

#include "engine/camera/camera.h"

namespace Tovaru::Game {
namespace {

constexpr int32_t kLeavingOrder = -1, kShownOrder = -2, kHiddenOrder = -3;
constexpr float kDepthPerUnit = 0.01f;  // as for the figures of units

void SetDepth(engine::Object& object, float depth) { object.SetPosition({object.Position().Flat(), depth}); }

// A prop stands on an ellipse around its feet, somewhat narrower than its picture with the shadow.
void BlockGroundUnder(const engine::WorldGraphic& prop, engine::paths::GridPlan& plan) {
  constexpr float kShareOfWidth = 0.35f, kMargin = 0.15f, kFlatness = 0.65f;
  // From here on all is in cells: a prop 2 wide reaches 2 * 0.35 + 0.15 = 0.85, which at a step of
  // 0.5 is 1.7 cells to the side.
  const float reach = (prop.Bounds().width * kShareOfWidth + kMargin) / plan.step;
  const engine::Vec2 feet = (prop.GetObject().Position().Flat() - plan.center) / plan.step;
  for (size_t row = 0; row < plan.rows.size(); ++row) {
    // Row 0 is the top one, so y falls as rows rise. Dividing by the flatness stretches the
    // ellipse into a circle, which hypot can measure.
    const float y = (float(plan.rows.size() - 1) / 2 - float(row) - feet.y) / kFlatness;
    if (std::abs(y) > reach) continue;
    std::string& cells = plan.rows[row];
    for (size_t column = 0; column < cells.size(); ++column) {
      const float x = float(column) - float(cells.size() - 1) / 2 - feet.x;
      if (std::hypot(x, y) <= reach) cells[column] = '#';
    }
  }
}

// The pixels of one tile. Neighbours share the edge between them.
engine::Rect WholePixels(const engine::Rect& area, const engine::Affine& toTarget) {
  const engine::Vec2 a = toTarget.Apply(area.Low()), b = toTarget.Apply(area.High());
  // Both neighbours round the same world edge and so get the same pixel, with neither gap nor
  // overlap. Min and max are there for a transform that flips an axis.
  return engine::Rect::Between({std::round(std::min(a.x, b.x)), std::round(std::min(a.y, b.y))},
                               {std::round(std::max(a.x, b.x)), std::round(std::max(a.y, b.y))});
}

}  // namespace

void LocationController::OnCreated() {
  for (const auto& flat : ground->Children()) SetDepth(*flat, -kDepthPerUnit * float(flat->SiblingIndex()));
  for (const auto& group : {props, hubProps}) {
    if (!group) continue;
    for (const auto& prop : group->Children()) SetDepth(*prop, kDepthPerUnit * prop->Position().y);
  }
}

engine::paths::Grid LocationController::WalkableGround() const {
  // A copy, so that the blocked cells of props do not pile up in graphCache from call to call.
  engine::paths::GridPlan plan = graphCache;
  for (const auto& group : {props, hubProps}) {
    if (!group || !group->IsSwitchedOn()) continue;
    for (const auto* prop : group->AllBelow<engine::WorldGraphic>(true)) BlockGroundUnder(*prop, plan);
  }
  return engine::paths::Grid(plan);
}

bool LocationController::SetHubPropsShown(bool isShown) const {
  if (!hubProps || hubProps->IsSwitchedOn() == isShown) return false;
  hubProps->SetActive(isShown);
  return true;
}

void LocationController::SetActive(bool isShown, bool useFade) {
  // A fade-out left running would switch off at its end a location that has been shown again.
  fade.Kill();
  if (!isShown && useFade) {
    SetSortOrder(kLeavingOrder);
    fade = engine::Tween::Value(1.0f, 0.0f, fadeDuration, [this](float alpha) { SetColorAlpha(alpha); });
    fade.SetTarget(*this).SetRealTime().OnDone([this] { GetObject().SetActive(false); });
    return;
  }
  SetColorAlpha(isShown ? 1 : 0);
  SetSortOrder(isShown ? kShownOrder : kHiddenOrder);
  GetObject().SetActive(isShown);
  if (!isShown || !useFade) return;

  auto raiseProps = [this](float alpha) {
    for (const auto& group : {props, hubProps}) {
      if (!group) continue;
      for (auto* picture : group->AllBelow<engine::WorldGraphic>(true)) picture->SetOpacity(alpha);
    }
  };
  // Only the props start from nothing; the ground is at full strength at once, under the one that
  // is leaving.
  raiseProps(0);
  fade = engine::Tween::Value(0.0f, 1.0f, fadeDuration, raiseProps);
  fade.SetTarget(*this).SetRealTime();
}

void LocationController::SetColorAlpha(float alpha) {
  for (auto* picture : GetObject().AllBelow<engine::WorldGraphic>(true)) picture->SetOpacity(alpha);
}

void LocationController::SetSortOrder(int32_t order) {
  for (auto* picture : ground->AllBelow<engine::WorldGraphic>(true)) picture->SetOrder(order);
}

engine::Rect TiledGround::Bounds() const {
  const engine::Camera* camera = engine::The<engine::Cameras>().Main();
  return camera ? camera->View() : engine::Rect();
}

void TiledGround::Draw(engine::DrawList& list, const engine::Affine& toTarget) const {
  if (!sprite) return;
  const engine::Rect view = Bounds();
  const float overlap = tileSize * 0.005f;  // the soft edge of each lies on its neighbour, or there are seams
  const float extent = tileSize + 2 * overlap;
  const engine::SpriteLook look{.color = ShownColor(), .material = material, .nineParts = false};
  const bool isFading = look.color.a < 1;  // then it is the overlap that would show
  // Tiles are counted from the world's origin, so the pattern stays put as the camera moves. floor
  // keeps negative sides covered: with tiles of 3.6 a view from -5 starts at tile -2, which is
  // -7.2.
  for (float row = std::floor(view.y / tileSize); row * tileSize < view.High().y; ++row) {
    for (float column = std::floor(view.x / tileSize); column * tileSize < view.High().x; ++column) {
      const engine::Vec2 low = engine::Vec2{column, row} * tileSize;
      const engine::Vec2 high = engine::Vec2{column + 1, row + 1} * tileSize;
      if (isFading) list.PushClip(WholePixels(engine::Rect::Between(low, high), toTarget));
      DrawSprite(list, *sprite, {low.x - overlap, low.y - overlap, extent, extent}, toTarget, look);
      if (isFading) list.PopClip();
    }
  }
}

}  // namespace Tovaru::Game
