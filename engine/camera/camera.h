#pragma once
#include "engine/render/draw_list.h"
#include "engine/tween/tween.h"

namespace engine {

// Looks at the world from its object's place. Points of the window are pixels, y up, like those of the
// pointer.
class Camera final : public Component {
 public:
  float Size() const { return size; }  // half the height that it shows
  void SetSize(float half) { size = half; }
  Rect Screen() const;  // the part of the window that it fills, in pixels
  // In shares of the window.
  void SetScreen(Vec2 corner, Vec2 extent) { screenCorner = corner, screenSize = extent; }

  Rect View() const;  // the part of the world that it shows
  bool Sees(const Rect& area) const { return View().Overlaps(area); }
  Vec2 WorldToWindow(Vec2 point) const;
  Vec2 WindowToWorld(Vec2 point) const;
  Affine ToTarget() const;  // from the world to pixels, y down, for drawing

  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("size", self.size, {.min = 0.001});
    field("screenCorner", self.screenCorner);
    field("screenSize", self.screenSize);
  }

 private:
  float size = 5;
  Vec2 screenCorner, screenSize{1, 1};
};

// One way to look at the world. The one that was switched on last is live: the main camera takes its place
// and size.
class VirtualCamera final : public Component {
 public:
  // The target appears at this share of the screen, from the left and from the top.
  void Follow(Ref<Object> next) { target = next; }
  void SetFraming(Vec2 shares) { framing = shares; }
  Object* Target() const { return target.Get(); }
  Vec2 Framing() const { return framing; }

  float Size() const { return size; }
  void SetSize(float half);
  void EaseSize(float half, float seconds);  // from where it is now, instead of what was under way

  void OnActivated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("target", self.target, {.optional = true, .byName = false});
    field("framing", self.framing);
    field("size", self.size, {.min = 0.001});
  }

 private:
  Ref<Object> target;
  Vec2 framing{0.5f, 0.5f};
  float size = 5;
  Tween easing;
};

class Cameras {
 public:
  Cameras();
  Camera* Main() const { return cameras.empty() ? nullptr : cameras.front(); }
  VirtualCamera* Live() const { return views.empty() ? nullptr : views.back(); }
  // Puts the main camera where its live view wants it. Whoever asks the camera for a point has this done.
  void Follow() const;

  // Finds out what the main camera sees, also when nothing is drawn; then draws it.
  void Look() const;
  void Draw(DrawList& list) const;
  Affine WorldToTarget() const;  // without a camera, units of the world are pixels

 private:
  friend class Camera;
  friend class VirtualCamera;
  std::vector<Camera*> cameras;       // the main one is the first that was switched on
  std::vector<VirtualCamera*> views;  // the live one last
  Bag bag;
};

// From a point of the window to a rectangle of the interface, in the world and around the rectangle's own
// pivot. `camera` is the one through which it is seen; none for an overlay, whose world points are pixels.
Vec2 WindowToWorld(Vec2 point, const Camera* camera);
Vec2 WindowToLocal(Vec2 point, const Object& rectangle, const Camera* camera);

// The cameras, for templates. Called once at start.
void DeclareCameras();

}  // namespace engine
