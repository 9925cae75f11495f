#pragma once
#include "engine/ui/element.h"
#include "engine/ui/parting.h"

namespace engine::ui {

enum class CanvasMode : int32_t {
  Overlay,
  Camera,
  World,
  Nested,  // a part of the canvas above it that lies higher or lower than the rest: an open list, something
           // pointed out
};

// The root of a part of the interface. Its units are those of the reference size; its rectangle is the window
// in these units, and is laid out anew when the window changes. World points of an overlay are pixels, y up.
class Canvas final : public Element {
 public:
  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;

  int32_t Order() const { return order; }  // higher ones lie above
  void SetOrder(int32_t value) { order = value; }
  CanvasMode Mode() const { return mode; }
  void SetMode(CanvasMode next);
  Vec2 ReferenceSize() const { return reference; }
  // A matchShare of 0: the width decides; 1: the height; below 0: whatever fits.
  void SetReference(Vec2 size, float matchShare);
  float ScaleFactor() const { return factor; }  // pixels per unit
  void SetScaleFactor(float pixelsPerUnit);     // whatever the reference says; 0 ends that
  bool IsInWorld() const;
  void FitWindow();

  static void Fields(auto& self, auto& field) {
    field("mode", self.mode);
    field("order", self.order);
    field("reference", self.reference);
    field("match", self.match);
  }

 private:
  CanvasMode mode = CanvasMode::Overlay;
  int32_t order = 0;
  Vec2 reference{720, 1280};
  float match = -1;
  float fixedFactor = 0;
  float factor = 1;
};

// All canvases in effect: draws them and finds what lies under a point.
class Canvases {
 public:
  Canvases();
  // How the world is looked at in this frame, also when nothing is drawn.
  void SetView(const Affine& worldToTarget);
  // World canvases first, then overlays, each by order.
  void Draw(DrawList& list);
  // For an overlay that is about to be switched off: its picture leaves quickly, over whatever comes next.
  void Part(const Canvas& canvas);
  // The topmost touchable object at a point of the window; none when the world is free there.
  Object* ObjectAt(Vec2 windowPoint) const;
  std::vector<Object*> ObjectsAt(Vec2 windowPoint) const;  // all of them, topmost first
  // Between the window and the world as the object sees it: pixels too, when its canvas is an overlay.
  Vec2 ToWorld(const Object& object, Vec2 windowPoint) const;
  Vec2 ToWindow(const Object& object, Vec2 worldPoint) const;

 private:
  friend class Canvas;
  void SharpenPictures();
  std::vector<Canvas*> Sorted() const;
  std::vector<Canvas*> canvases;
  std::vector<Parting> partings;
  Affine worldToTarget, windowToWorld;
  Bag bag;
};

inline NameTable<CanvasMode> EnumNames(CanvasMode) {
  return {{"overlay", CanvasMode::Overlay},
          {"camera", CanvasMode::Camera},
          {"world", CanvasMode::World},
          {"nested", CanvasMode::Nested}};
}

}  // namespace engine::ui
