/*
 * Keeps the five values that place a rectangle and works out its size, position and corners from
 * them on demand. Setters store a value and then tell the object through Moved and Resized, while
 * queries climb to the parent's rectangle, so a size set above shows below without a pass. No
 * result is stored here, so a query costs one walk up the line of parents with rectangles.
 */
#include "engine/scene/rect_transform.h"

#include "engine/scene/object.h"

namespace engine {

namespace {

// An equal value returns before the notification, so setting what is already there triggers
// nothing.
template <class T>
void Change(T& member, const T& value, Object& object, void (Object::*moved)()) {
  if (member == value) return;
  member = value;
  (object.*moved)();
}

}  // namespace

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  // Read before the anchors are overwritten. Equal spans mean equal size: going from 0..0 to 1..1
  // only moves the rectangle, so Resized is left out.
  const Vec2 span = anchorMax - anchorMin;
  Change(anchorMin, min, object, &Object::Moved);
  Change(anchorMax, max, object, &Object::Moved);
  if (span != max - min) Resized();
}

void RectTransform::SetPivot(Vec2 value) { Change(pivot, value, object, &Object::Moved); }
void RectTransform::SetAnchoredPosition(Vec2 value) {
  Change(anchoredPosition, value, object, &Object::Moved);
}

void RectTransform::SetSizeDelta(Vec2 value) {
  // Change would skip only Moved for an equal value; this return keeps Resized from running too.
  if (sizeDelta == value) return;
  Change(sizeDelta, value, object, &Object::Moved);
  Resized();
}

void RectTransform::Resized() {
  object.Resized();
  if (object.Parent()) object.Parent()->Tell(Reshape::ChildSize);
}

void RectTransform::SetOffsetMin(Vec2 value) {
  // Taken before the size changes, because OffsetMin depends on it. With pivot 0.5, position 0 and
  // size 100, moving the low edge from -50 to -30 gives grown 20, size 80 and position 10; the
  // high edge stays at 10 + 40 = 50.
  Vec2 grown = value - OffsetMin();
  SetSizeDelta(sizeDelta - grown);
  SetAnchoredPosition(anchoredPosition + grown * (Vec2{1, 1} - pivot));
}

void RectTransform::SetOffsetMax(Vec2 value) {
  Vec2 grown = value - OffsetMax();
  SetSizeDelta(sizeDelta + grown);
  SetAnchoredPosition(anchoredPosition + grown * pivot);
}

// The size formula solved for the delta: size 120 with span 0.5 in a parent 200 wide stores 20. A
// stretched rectangle still follows later changes of its parent.
void RectTransform::SetSize(Vec2 size) { SetSizeDelta(size - (anchorMax - anchorMin) * ParentSize()); }

void RectTransform::Fill() {
  SetAnchors({0, 0}, {1, 1});
  SetSizeDelta({});
  SetAnchoredPosition({});
}

Vec2 RectTransform::ParentSize() const {
  Object* parent = object.Parent();
  // Without a parent rectangle the anchors add nothing, and the size is the size delta alone.
  return parent && parent->HasRect() ? parent->Rect().Size() : Vec2{};
}

Vec2 RectTransform::Size() const { return sizeDelta + (anchorMax - anchorMin) * ParentSize(); }

engine::Rect RectTransform::Local() const {
  Vec2 size = Size(), low = -(pivot * size);
  return {low.x, low.y, size.x, size.y};
}

// Where anchored position (0, 0) lies, in the parent's own terms.
Vec2 RectTransform::AnchorPoint() const {
  Object* parent = object.Parent();
  if (!parent || !parent->HasRect()) return {};
  const Rect area = parent->Rect().Local();
  // A parent 200 wide with pivot 0.5 starts at -100; anchors 0 to 0.5 with pivot 1 give -100 + 200
  // x 0.5 = 0.
  return area.Low() + area.Size() * (anchorMin + (anchorMax - anchorMin) * pivot);
}

Vec2 RectTransform::LocalPosition() const { return AnchorPoint() + anchoredPosition; }

std::array<Vec2, 4> RectTransform::WorldCorners() const {
  const engine::Rect area = Local();
  const Affine& world = object.ToWorld();
  return {world.Apply(area.Low()), world.Apply({area.x, area.y + area.height}), world.Apply(area.High()),
          world.Apply({area.x + area.width, area.y})};
}

engine::Rect RectTransform::WorldBounds() const {
  auto corners = WorldCorners();
  // Under a turn or a mirror image the lowest point can be a different corner, so all four are
  // compared.
  Vec2 low = corners[0], high = corners[0];
  for (Vec2 corner : corners) {
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
  }
  return engine::Rect::Between(low, high);
}

}  // namespace engine
