/*
 * Switches between the scene's virtual cameras, keeps the current one on the target and sizes it
 * by screen shape and upgrades. A switch between pages of the hub glides, and others cut. Upgrades
 * in the hub or in battle ease the current camera to its new size; the rest get theirs when they
 * are chosen.
 */
#include "game/battle/flow/cameras/cameras_controller.h"

#include "engine/ui/canvas.h"
#include "framework/router/rout_container.h"
#include "game/battle/flow/upgrades/battle_upgrade_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {
namespace {

constexpr float kZoomSeconds = 0.5f, kGlideSeconds = 0.4f;

bool IsOfTheHub(VirtualType type) { return type != VirtualType::Battle; }

}  // namespace

void CamerasController::OnCreated() {
  bag += DI::Offer<CamerasController>(this);
  bag += DI::Offer<ICamerasController>(this);
}

void CamerasController::Init() {
  auto zoom = [this](const auto&...) { UpdateScale(); };
  auto& hub = The<MetaUpgradeManager>();
  bag += hub.OnUpgrade().Subscribe(zoom);
  bag += hub.OnUpgradeCategoryEvent().Subscribe(zoom);
  bag += The<BattleUpgradeManager>().OnUpgrade().Subscribe(zoom);
}

void CamerasController::SetVirtualCamera(VirtualType type, Vec2 offset) {
  auto next = std::find_if(virtualCameras.begin(), virtualCameras.end(),
                           [&](const auto& each) { return each.type == type; });
  // Thrown before anything changes, so the camera in use stays on.
  if (next == virtualCameras.end())
    throw std::out_of_range("The scene has no camera of the kind " + std::string(engine::NameOf(type)));
  // Points into virtualCameras, so that list must not be moved or resized while a camera is
  // current.
  const VirtualCamera* before = std::exchange(current, &*next);
  if (before) before->camera->GetObject().SetActive(false);
  current->camera->Follow(target);
  current->camera->GetObject().SetActive(true);
  // A glide still running writes to whatever camera is current, and would pull this one towards
  // the old offset.
  engine::Tween::KillAll(*this);
  // Cuts for the first camera, for the same one again, and when the battle is on either side.
  if (!before || before == current || !IsOfTheHub(before->type) || !IsOfTheHub(type))
    return SetOffset(*current, offset);

  // The pages of the hub show the same castle, which would jump from place to place.
  auto glide = [this, offset, framing = before->camera->Framing(),
                size = before->camera->Size()](float share) {
    current->camera->SetFraming(framing + (offset - framing) * share);
    // The size aimed at is worked out anew at each step, so an upgrade during the glide is
    // followed.
    current->camera->SetSize(engine::Lerp(size, GetScale(*current), share));
  };
  // Puts the new camera where the old one was before the first step of the tween.
  glide(0);
  engine::Tween::Value(0.0f, 1.0f, kGlideSeconds, glide)
      .SetEase(engine::Ease::OutQuad)
      .SetRealTime()
      .SetTarget(*this);
}

void CamerasController::SetOffset(const VirtualCamera& camera, Vec2 offset) const {
  camera.camera->SetFraming(offset);
  camera.camera->SetSize(GetScale(camera));
}

void CamerasController::SetTarget(engine::Ref<engine::Object> next) {
  target = std::move(next);
  if (current) current->camera->Follow(target);
}

void CamerasController::UpdateScale() const {
  if (current) current->camera->EaseSize(GetScale(*current), kZoomSeconds);
}

// How much higher than wide the screen is.
float CamerasController::GetScreenFactor() const {
  const engine::Rect pixels = main->Screen();
  // A screen without width gets the lower bound. One of 1080 by 1920 gives 840 / 1080, about 0.78,
  // which is then kept within the bounds; a wide one is negative and gets the lower bound.
  if (pixels.width <= 0) return screenFactor.x;
  const float factor = (pixels.height - pixels.width) / pixels.width;
  return factor < screenFactor.x ? screenFactor.x : std::min(factor, screenFactor.y);
}

// With a range of 5 to 10 and a screen factor of 0.8, the span is 4 and the widest size 9. A
// widening of 0.25 gives 6, and a camera factor of 1.2 makes it 7.2. Without battle properties the
// size starts from the widest.
float CamerasController::GetScale(const VirtualCamera& camera) const {
  const float span = GetScreenFactor() * (scaleRange.y - scaleRange.x);
  const float widest = scaleRange.x + span;
  const auto properties = state->BattleProperties();
  const float wanted = properties ? scaleRange.x + span * Widening(*properties) : widest;
  return std::min(widest, wanted * camera.factor);
}

// A demo shows its own levels alone.
float CamerasController::Widening(const IPropertiesInfo& ofBattle) const {
  const bool isDemo = battle->IsDemo();
  float most = 0;
  for (const CameraScaleData& entry : config->cameraScales) {
    const auto inBattle = ofBattle.GetProperty(entry.key);
    const auto inHub = isDemo ? nullptr : state->MetaProperties()->GetProperty(entry.key);
    // Outside a demo a property counts only if both battle and hub know it.
    if (!inBattle || (!isDemo && !inHub)) continue;
    const int32_t level = inBattle->Level() + (inHub ? inHub->Level() : 0) + 1;
    // The largest entry wins; they are not added up. A scale factor of 1.1 and a level scale of
    // 0.05 at levels 2 and 3 give 0.1 + 0.05 * 6 = 0.4.
    most = std::max(most, entry.scaleFactor - 1 + entry.levelScale * float(level));
  }
  return most;
}

bool CamerasController::IsVisible(Vec3 center, Vec3 halfSize) const {
  // Without a main camera everything counts as visible.
  return !main || main->Sees(engine::Rect::Between((center - halfSize).Flat(), (center + halfSize).Flat()));
}

Vec2 CamerasController::WorldToScreenPoint(Vec3 position, const engine::Object* rectangle) const {
  if (!rectangle && screens && screens->CurrentRout().Get())
    rectangle = &screens->CurrentRout().Get()->GetObject();
  // Without a rectangle, given or taken from the current screen, or without a canvas above it, the
  // result is a default Vec2.
  if (!rectangle || !rectangle->FindAbove<engine::ui::Canvas>()) return {};
  return The<engine::ui::Canvases>().ToWorld(*rectangle, main->WorldToWindow(position.Flat()));
}

}  // namespace Tovaru::Game
