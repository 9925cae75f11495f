#include "game/battle/flow/locations/location_controller.h"

#include "engine/camera/camera.h"

namespace Tovaru::Game {
namespace {

constexpr int32_t kLeavingOrder = -1, kShownOrder = -2, kHiddenOrder = -3;
constexpr float kDepthPerUnit = 0.01f;  // as for the figures of units

void SetDepth(engine::Object& object, float depth) { object.SetPosition({object.Position().Flat(), depth}); }

}  // namespace

void LocationController::OnCreated() {
  for (const auto& flat : ground->Children()) SetDepth(*flat, -kDepthPerUnit * float(flat->SiblingIndex()));
  for (const auto& group : {props, hubProps}) {
    if (!group) continue;
    for (const auto& prop : group->Children()) SetDepth(*prop, kDepthPerUnit * prop->Position().y);
  }
}

void LocationController::SetHubPropsShown(bool isShown) const {
  if (hubProps) hubProps->SetActive(isShown);
}

void LocationController::SetActive(bool isShown, bool useFade) {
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
  const float extent = tileSize * 1.01f;  // the soft edge of each lies on its neighbour, or there are seams
  const engine::SpriteLook look{.color = ShownColor(), .material = material, .nineParts = false};
  for (float row = std::floor(view.y / tileSize); row * tileSize < view.High().y; ++row) {
    for (float column = std::floor(view.x / tileSize); column * tileSize < view.High().x; ++column) {
      DrawSprite(list, *sprite, {column * tileSize, row * tileSize, extent, extent}, toTarget, look);
    }
  }
}

}  // namespace Tovaru::Game
