/*
 * Makes the main camera show what the live virtual camera asks for, and converts points between
 * world, window and drawing target. Components enter and leave the shared lists in Cameras as they
 * are switched on and off. Follow copies size and place to the main camera, both in the loop's
 * camera phase and whenever View is asked; the conversions build on View.
 */
#include "engine/camera/camera.h"

#include "engine/core/loop.h"
#include "engine/render/window.h"
#include "engine/render/world.h"

namespace engine {

// ---- The camera ----

void Camera::OnActivated() { The<Cameras>().cameras.push_back(this); }
void Camera::OnDeactivated() { std::erase(The<Cameras>().cameras, this); }

Rect Camera::Screen() const {
  const Window& window = The<Window>();
  const Vec2 pixels{float(window.Width()), float(window.Height())};
  return Rect::Between(screenCorner * pixels, (screenCorner + screenSize) * pixels);
}

Rect Camera::View() const {
  const Cameras& cameras = The<Cameras>();
  // Brings the camera up to date first, so that an answer in the middle of a frame does not lag
  // behind a moved target. Follow may use Screen but not View, which would call it again without
  // end.
  if (cameras.Main() == this) cameras.Follow();
  const Rect pixels = Screen();
  // At 600 by 1000 pixels, size 5 shows 3 units to either side and 5 up and down. The maximum
  // avoids a division by zero in a window without height.
  const Vec2 half{size * pixels.width / std::max(1.0f, pixels.height), size};
  const Vec2 center = GetObject().Position().Flat();
  return Rect::Between(center - half, center + half);
}

Vec2 Camera::WorldToWindow(Vec2 point) const {
  const Rect view = View(), pixels = Screen();
  return pixels.Low() + (point - view.Low()) * (pixels.height / view.height);
}

Vec2 Camera::WindowToWorld(Vec2 point) const {
  const Rect view = View(), pixels = Screen();
  return view.Low() + (point - pixels.Low()) * (view.height / pixels.height);
}

Affine Camera::ToTarget() const {
  // Must come before the scale: it runs Follow, which may change `size`.
  const Vec2 origin = WorldToWindow({});
  const float scale = Screen().height / (2 * size);
  return {scale, 0, 0, -scale, origin.x, float(The<Window>().Height()) - origin.y};
}

// ---- Ways to look ----

void VirtualCamera::SetSize(float half) {
  // A zoom still under way would overwrite the new size at its next step.
  easing.Kill();
  size = half;
}

void VirtualCamera::EaseSize(float half, float seconds) {
  easing.Kill();
  easing = Tween::Change(
      *this, &VirtualCamera::Size, [](VirtualCamera& camera, float now) { camera.size = now; }, half,
      seconds);
}

void VirtualCamera::OnActivated() { The<Cameras>().views.push_back(this); }
void VirtualCamera::OnDeactivated() { std::erase(The<Cameras>().views, this); }

// ---- All of them ----

Cameras::Cameras() {
  bag += The<Loop>().On(Phase::Cameras, [this] { Follow(); });
}

void Cameras::Follow() const {
  Camera* camera = Main();
  const VirtualCamera* live = Live();
  if (!camera || !live) return;
  camera->SetSize(live->Size());
  const Object* target = live->Target();
  if (!target) return;
  const Rect pixels = camera->Screen();
  const float height = 2 * live->Size(), width = height * pixels.width / std::max(1.0f, pixels.height);
  // Framing counts from the top but the world's y points up, hence the opposite signs. Size 5 and
  // framing {0.25, 0.1} at 600 by 1000 give {-1.5, 4}: the camera goes 1.5 right of and 4 below
  // its target.
  const Vec2 fromCenter{(live->Framing().x - 0.5f) * width, (0.5f - live->Framing().y) * height};
  Object& object = camera->GetObject();
  object.SetPosition({target->Position().Flat() - fromCenter, object.Depth()});
}

void Cameras::Look() const {
  if (const Camera* camera = Main()) The<World>().Look(camera->View());
}

void Cameras::Draw(DrawList& list) const {
  const Camera* camera = Main();
  if (!camera) return;
  const Rect pixels = camera->Screen();
  // Clips count y from the top, so the upper edge becomes the start.
  list.PushClip({pixels.x, float(The<Window>().Height()) - pixels.High().y, pixels.width, pixels.height});
  The<World>().Draw(list, camera->ToTarget());
  list.PopClip();
}

Affine Cameras::WorldToTarget() const {
  if (const Camera* camera = Main()) return camera->ToTarget();
  return {1, 0, 0, -1, 0, float(The<Window>().Height())};
}

Vec2 WindowToWorld(Vec2 point, const Camera* camera) { return camera ? camera->WindowToWorld(point) : point; }

Vec2 WindowToLocal(Vec2 point, const Object& rectangle, const Camera* camera) {
  return rectangle.ToWorld().Inverse().Apply(WindowToWorld(point, camera));
}

void DeclareCameras() {
  The<ComponentTypes>().Add<Camera>("Camera", "camera", "size");
  The<ComponentTypes>().Add<VirtualCamera>("VirtualCamera", "view", "size");
}

}  // namespace engine
