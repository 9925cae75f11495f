#pragma once
#include "engine/core/geometry.h"

namespace engine {

class Object;

// The rectangle of a user-interface object, y up, hung onto its parent's rectangle by anchors (0 to 1):
//
//   size             = size delta + anchor span x parent size
//   lower-left  gap  = anchored position - pivot x size delta
//   upper-right gap  = anchored position + (1 - pivot) x size delta
//
// What follows from these values is right at once, before any layout pass.
class RectTransform {
 public:
  explicit RectTransform(Object& object) : object(object) {}

  Vec2 AnchorMin() const { return anchorMin; }
  Vec2 AnchorMax() const { return anchorMax; }
  Vec2 Pivot() const { return pivot; }
  Vec2 AnchoredPosition() const { return anchoredPosition; }
  Vec2 SizeDelta() const { return sizeDelta; }
  Vec2 OffsetMin() const { return anchoredPosition - pivot * sizeDelta; }
  Vec2 OffsetMax() const { return anchoredPosition + (Vec2{1, 1} - pivot) * sizeDelta; }

  void SetAnchors(Vec2 min, Vec2 max);
  void SetPivot(Vec2 value);
  void SetAnchoredPosition(Vec2 value);
  void SetSizeDelta(Vec2 value);
  void SetOffsetMin(Vec2 value);  // moves the lower-left corner only
  void SetOffsetMax(Vec2 value);  // moves the upper-right corner only
  void SetSize(Vec2 size);        // whatever the anchors are
  void Fill();                    // covers the parent exactly

  Vec2 Size() const;
  bool IsStretched() const { return anchorMin != anchorMax; }  // its size follows that of the parent
  engine::Rect Local() const;                                  // around the pivot, in the object's own terms
  // In the world: lower left, upper left, upper right, lower right.
  std::array<Vec2, 4> WorldCorners() const;
  engine::Rect WorldBounds() const;

 private:
  friend class Object;
  void Resized();
  Vec2 LocalPosition() const;
  Vec2 ParentSize() const;
  Vec2 AnchorPoint() const;

  Object& object;
  Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
  Vec2 anchoredPosition, sizeDelta{100, 100};
};

}  // namespace engine
