#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/axis.h"
#include "engine/ui/element.h"
#include "engine/ui/pointer.h"

namespace engine::ui {

enum class Movement : int32_t {
  Free,     // nothing stops it
  Elastic,  // it can be pulled over its ends and springs back
  Clamped,
};

// A window onto something larger, which the player drags, flings and wheels about:
//
//   { "name": "Shop", "scroll": {}, "children": [
//     { "name": "Goods", "rect": { "anchor": "wide top" }, "column": 16, "fit": "preferred",
//       "children": [...] },
//     { "name": "Bar", "rect": { "anchor": "right high", "size": [8, -16] }, "scrollBar": {} }] }
//
// The content is its first child, unless another object is named. It is seen through its parent, which gets a
// mask.
class ScrollView final : public Element, public IDrag, public IScroll {
 public:
  Object* Content() const { return content.Get(); }
  void SetContent(Object& object);
  bool Scrolls(Axis axis) const { return axis == Axis::Horizontal ? horizontal : vertical; }
  void SetAxes(bool sideways, bool upright);
  void SetMovement(Movement value) { movement = value; }
  bool IsDragged() const { return dragging >= 0; }
  ScrollView* Outer(Axis axis) const;  // the nearest one around it that runs this way

  Vec2 Velocity() const { return velocity; }  // of the content, in its units per second
  void SetVelocity(Vec2 value);
  void Stop();  // ends every movement but the player's own

  // From 0 (left, bottom) to 1 (right, top), beyond them while it is pulled over its ends. What fits is at
  // (0, 1).
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  // So that the child begins at this share of the view: 0 at its start, 0.5 in the middle, 1 at its end.
  void ScrollTo(const Object& child, float seconds = 0, float share = 0, Ease ease = Ease::OutQuad);
  void MoveTo(Vec2 contentPosition, float seconds, Ease ease = Ease::OutQuad);
  // Moves the content without a change of what the player does with it, as when something above the view
  // grows.
  void Shift(Vec2 by);
  void PullInside();  // back within its ends at once, as after items were removed
  // Whenever another part is seen: moved by the player or by code, or one of the sizes changed. Hands out the
  // position.
  const Event<Vec2>& OnMoved() const { return moved; }

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override;
  void OnLateFrame() override;
  bool IsTouched(const TouchState& state) const override;
  void OnPressForDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnScroll(const PointerEvent& event) override;

  static void Fields(auto& self, auto& field) {
    field("content", self.content, {.optional = true});
    field("horizontal", self.horizontal);
    field("vertical", self.vertical);
    field("movement", self.movement);
    field("inertia", self.inertia);
    field("slowdown", self.slowdown, {.min = 0, .max = 1});
    field("wheelStep", self.wheelStep);
  }

 private:
  friend class ScrollBar;
  friend class RecyclingList;
  struct Seen {
    Vec2 position, content, view;
    friend bool operator==(const Seen&, const Seen&) = default;
  };
  RectTransform& Held() const { return content->Rect(); }
  RectTransform& Viewport() const { return content->Parent()->Rect(); }
  bool HasContent() const { return content && content->Parent() && content->Parent()->HasRect(); }
  engine::Rect ContentArea() const;  // in the view's terms
  Vec2 Correction(Vec2 moved = {}) const;
  Vec2 OnlyScrolled(Vec2 value) const { return {horizontal ? value.x : 0, vertical ? value.y : 0}; }
  void MoveBy(Vec2 by);
  void Look();

  Ref<Object> content;
  bool horizontal = false, vertical = true;
  Movement movement = Movement::Elastic;
  bool inertia = true;
  float slowdown = 0.135f;  // what is left of the speed after a second
  float wheelStep = 90;

  Vec2 velocity;
  Vec2 lastPosition;  // of the content when its speed was measured last
  int dragging = -1;  // the pointer
  Vec2 dragPoint, dragPosition;
  Tween glide;
  Vec2 glideFrom, glideTo;
  bool resting = false;
  std::optional<Seen> seen;
  EventSource<Vec2> moved;
  Subscription looking;
};

// Shows which part of a scroll view is seen, and can be dragged. It hides when everything is.
class ScrollBar final : public Graphic, public IPointerDown, public IDrag {
 public:
  ScrollBar();
  void OnCreated() override;
  void Draw(const DrawState& state) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent&) override {}
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent&) override {}
  bool IsTouched(const TouchState& state) const override;

  static void Fields(auto& self, auto& field) {
    Graphic::Fields(self, field);
    field("view", self.view, {.optional = true});
  }

 private:
  Axis Direction() const;
  engine::Rect Handle() const;  // empty when there is nothing to scroll
  Ref<ScrollView> view;         // otherwise the nearest one above
  float grip = 0;               // where on the handle it was taken
  Asset<Sprite> sprite;
};

inline NameTable<Movement> EnumNames(Movement) {
  return {{"free", Movement::Free}, {"elastic", Movement::Elastic}, {"clamped", Movement::Clamped}};
}

}  // namespace engine::ui
