/*
 * Moves a content object behind the window of its parent, by drag, fling, wheel, glide or scroll
 * bar. All of them end in a new anchored position of the content; Correction tells how far that
 * lies outside the ends, and the kind of movement decides what is done about it. Drag and wheel
 * events set the position or a target, and OnLateFrame carries on with the speed, the spring and
 * the friction once no finger and no glide is at work. Look runs after the layout, tells listeners
 * what changed, and wakes a view that had come to rest.
 */
#include "engine/ui/scroll_view.h"

#include "engine/core/clock.h"
#include "engine/data/palette.h"
#include "engine/ui/layout.h"

namespace engine::ui {

namespace {

constexpr float kLeastOverlap = 0.01f;  // units; smaller differences are no reason to move
constexpr float kSlowest = 1;           // units per second; below that it stands
constexpr float kSpringSeconds = 0.1f;
constexpr float kStretch = 0.55f;  // how far the content follows a finger over its end
constexpr float kWheelSeconds = 0.15f;
constexpr float kShortestHandle = 40;

// What of a pull over the end is held back: little at first, then more and more.
float HeldBack(float over, float view) {
  // A view without a size would divide by zero below; there the whole pull is held back.
  if (over == 0 || view <= 0) return over;
  // With a view of 400, a pull of 100 over the end moves the content about 48 and holds back 52.
  // However long the pull, the content never gets further over than the size of the view.
  return over - std::copysign((1 - 1 / (std::abs(over) * kStretch / view + 1)) * view, over);
}

// A spring without overshoot, exact for any length of frame.
float Spring(float from, float to, float& speed, float seconds) {
  // Distance and speed are solved together, so both must be carried from frame to frame. From a
  // standstill, a gap of 100 closes by about 6 units in 0.02 seconds and leaves a speed of about
  // 536.
  const float stiffness = 2 / kSpringSeconds, fade = std::exp(-stiffness * seconds), distance = from - to;
  const float pull = (speed + stiffness * distance) * seconds;
  speed = (speed - stiffness * pull) * fade;
  return to + (distance + pull) * fade;
}

}  // namespace

// ---- What is seen ----

void ScrollView::OnCreated() {
  Element::OnCreated();
  if (!content) {
    for (const auto& child : GetObject().Children()) {
      if (!content && child->HasRect()) content = child.get();
    }
  }
  // The mask goes on the parent because that is the window; when the content is a direct child,
  // this is the scroll view's own object.
  if (HasContent()) content->Parent()->GetOrAdd<Mask>();
}

void ScrollView::SetContent(Object& object) {
  content = &object;
  Stop();
  if (HasContent()) content->Parent()->GetOrAdd<Mask>();
}

void ScrollView::SetAxes(bool sideways, bool upright) {
  horizontal = sideways;
  vertical = upright;
  velocity = OnlyScrolled(velocity);
}

void ScrollView::OnActivated() {
  looking = The<Layouts>().OnFinished().Subscribe([this] { Look(); });
}

void ScrollView::OnDeactivated() {
  Stop();
  // Events of the old drag that still arrive no longer match a pointer and are ignored.
  dragging = -1;
  looking.End();
}

// Brings the content's rect into the terms of its parent, with its scale but without any rotation,
// so that it can be compared with Viewport().Local(). Needs HasContent().
engine::Rect ScrollView::ContentArea() const {
  const engine::Rect area = Held().Local();
  const Vec2 scale = content->Scale().Flat(), low = content->LocalPosition().Flat() + area.Low() * scale;
  return {low.x, low.y, area.width * scale.x, area.height * scale.y};
}

// What is missing, after a move, until the view lies within the content; what fits rests where its pivot puts
// it.
Vec2 ScrollView::Correction(Vec2 by) const {
  const engine::Rect view = Viewport().Local(), area = ContentArea();
  const Vec2 low = area.Low() + by, high = area.High() + by, pivot = Held().Pivot();
  Vec2 result;
  for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    if (!Scrolls(axis)) continue;
    const float before = Along(axis, view.Low()) - Along(axis, low),
                after = Along(axis, view.High()) - Along(axis, high);
    const float room = Along(axis, view.Size()) - Along(axis, area.Size());
    float missing = 0;
    if (room >= 0) {
      // Content of 100 in a view of 400 has 300 units of room: a pivot of 1 puts it at the upper
      // end, 0 at the lower one and 0.5 in the middle.
      missing = before + room * Along(axis, pivot);
    } else if (before < 0) {
      missing = before;
    } else if (after > 0) {
      // Content from -650 to 350 in a view from 0 to 400 lacks 50 at its upper end. Larger content
      // can lack something at one end only, so the order of the two checks does not matter.
      missing = after;
    }
    if (std::abs(missing) > kLeastOverlap) Along(axis, result) = missing;
  }
  return result;
}

Vec2 ScrollView::NormalizedPosition() const {
  Vec2 position{0, 1};
  if (!HasContent()) return position;
  const engine::Rect view = Viewport().Local(), area = ContentArea();
  const Vec2 hidden = area.Size() - view.Size(), before = view.Low() - area.Low();
  // An axis with nothing hidden keeps its default, which also avoids dividing by almost nothing.
  // With 1000 units of content in a view of 400, 600 are hidden; all of them below the view gives
  // 1.
  if (hidden.x > kLeastOverlap) position.x = before.x / hidden.x;
  if (hidden.y > kLeastOverlap) position.y = before.y / hidden.y;
  return position;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  if (!HasContent() || !std::isfinite(position.x) || !std::isfinite(position.y)) return;
  // The content moves against the view, hence the old position minus the new: from 1 to 0.5 with
  // 600 hidden lifts it by 300. The position is not clamped here, and a running glide is not
  // stopped.
  const Vec2 hidden = ContentArea().Size() - Viewport().Size(), change = NormalizedPosition() - position;
  MoveBy({hidden.x > kLeastOverlap ? change.x * hidden.x : 0,
          hidden.y > kLeastOverlap ? change.y * hidden.y : 0});
}

void ScrollView::MoveBy(Vec2 by) { Held().SetAnchoredPosition(Held().AnchoredPosition() + by); }

void ScrollView::Shift(Vec2 by) {
  if (!HasContent()) return;
  MoveBy(by);
  // Everything that remembers a position moves along. Otherwise the jump would be measured as
  // speed, the content would slip from under the finger, and a glide would jump back.
  lastPosition += by;
  dragPosition += by;
  glideFrom += by;
  glideTo += by;
}

void ScrollView::PullInside() {
  // While a finger holds the content, OnDrag decides how far it may be over its end.
  if (HasContent() && dragging < 0 && movement != Movement::Free) MoveBy(Correction());
}

void ScrollView::Look() {
  if (!HasContent()) return;
  const Seen now{Held().AnchoredPosition(), Held().Size(), Viewport().Size()};
  if (seen == now) return;
  seen = now;
  // A changed size can leave the content outside its ends, so OnLateFrame has to check it again.
  resting = false;
  moved.Raise(NormalizedPosition());
}

// ---- Movement ----

void ScrollView::SetVelocity(Vec2 value) {
  velocity = OnlyScrolled(value);
  resting = false;
}

void ScrollView::Stop() {
  velocity = {};
  glide.Kill();
}

void ScrollView::MoveTo(Vec2 contentPosition, float seconds, Ease ease) {
  if (!HasContent()) return;
  Stop();
  if (seconds <= 0) return Held().SetAnchoredPosition(contentPosition);
  glideFrom = Held().AnchoredPosition();
  glideTo = contentPosition;
  // Start and end are read from the members at each step, not captured, so that Shift can move a
  // glide that is under way.
  auto move = [this](float share) {
    if (HasContent()) Held().SetAnchoredPosition(Lerp(glideFrom, glideTo, share));
  };
  glide = Tween::Value(0.0f, 1.0f, seconds, move).SetEase(ease).SetRealTime().SetTarget(*this);
}

void ScrollView::ScrollTo(const Object& child, float seconds, float share, Ease ease) {
  if (!HasContent()) return;
  // The child's bounds are only right once pending layout is done.
  The<Layouts>().FinishNow(GetObject());
  const Affine toView = content->Parent()->ToWorld().Inverse();
  const engine::Rect bounds = child.Rect().WorldBounds(), view = Viewport().Local();
  const Vec2 low = toView.Apply(bounds.Low()), high = toView.Apply(bounds.High());
  const Vec2 free = view.Size() - (high - low);
  // y points up while the share counts from the top, so it is turned round for y. A child of 100
  // in a view of 400 has 300 free: share 0 puts its lower edge at 300, and the child touches the
  // top.
  const Vec2 wanted = view.Low() + free * Vec2{share, 1 - share};
  const Vec2 by = OnlyScrolled(wanted - low);
  MoveTo(Held().AnchoredPosition() + by + Correction(by), seconds, ease);
}

void ScrollView::OnLateFrame() {
  if (!HasContent() || (resting && dragging < 0)) return;
  const float seconds = The<Clock>().UnscaledDelta();
  const Vec2 position = Held().AnchoredPosition();
  if (dragging >= 0) {
    // The speed is smoothed over several events; at 0.02 seconds a frame, each new measurement
    // counts for a fifth. What is left at the end of the drag becomes the fling.
    if (inertia)
      velocity =
          Lerp(velocity, OnlyScrolled(position - lastPosition) / seconds, std::min(1.0f, seconds * 10));
  } else if (!glide.IsActive()) {
    const Vec2 missing = movement == Movement::Free ? Vec2{} : Correction();
    Vec2 by;
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
      float& speed = Along(axis, velocity);
      const float gap = Along(axis, missing);
      if (gap != 0 && movement == Movement::Elastic) {
        Along(axis, by) = Spring(0, gap, speed, seconds);
        // The spring only ever comes closer, so the last tenth of a unit is taken in one step.
        if (std::abs(gap - Along(axis, by)) < kLeastOverlap * 10) Along(axis, by) = gap, speed = 0;
      } else {
        // The power makes the loss independent of the frame rate: with a slowdown of 0.135, a
        // speed of 1000 is 135 after a second, however many frames that took.
        speed = inertia ? speed * std::pow(slowdown, seconds) : 0;
        if (std::abs(speed) < kSlowest) speed = 0;
        Along(axis, by) = speed * seconds;
      }
    }
    if (movement == Movement::Clamped) {
      // Covers a gap that was there already as well as one this step would make. Speed is lost
      // only on the axis that met its end.
      const Vec2 stopped = Correction(by);
      by += stopped;
      velocity = {stopped.x != 0 ? 0 : velocity.x, stopped.y != 0 ? 0 : velocity.y};
    }
    MoveBy(by);
    // From here on frames are skipped until a new speed, the end of a drag or a change noticed by
    // Look.
    resting = by == Vec2{} && velocity == Vec2{};
  }
  lastPosition = Held().AnchoredPosition();
}

// ---- The player ----

bool ScrollView::IsTouched(const TouchState& state) const {
  return state.blocked && Contains(GetObject(), state.point);
}

ScrollView* ScrollView::Outer(Axis axis) const {
  // Begins at the parent, so a view never finds itself.
  for (Object* at = GetObject().Parent(); at; at = at->Parent()) {
    auto* outer = at->Find<ScrollView>();
    if (outer && outer->IsActive() && outer->Scrolls(axis)) return outer;
  }
  return nullptr;
}

void ScrollView::OnPressForDrag(const PointerEvent& event) {
  // A press catches a fling or glide, and passes the stop on to each scroll view further out.
  Stop();
  if (ScrollView* outer = GetObject().Parent() ? GetObject().Parent()->FindAbove<ScrollView>() : nullptr) {
    outer->OnPressForDrag(event);
  }
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
  if (!HasContent() || dragging >= 0) return;
  const Vec2 way = event.point - event.pressPoint;
  const Axis axis = std::abs(way.x) > std::abs(way.y) ? Axis::Horizontal : Axis::Vertical;
  ScrollView* outer = Scrolls(axis) ? nullptr : Outer(axis);
  // A sideways pull in an upright list goes to the nearest view around it that runs sideways. If
  // there is none, the drag stays here.
  if (outer) return The<Pointers>().HandOverDrag(event.pointer, *outer);
  Stop();
  dragging = event.pointer;
  dragPoint = content->Parent()->ToWorld().Inverse().Apply(event.point);
  dragPosition = lastPosition = Held().AnchoredPosition();
}

void ScrollView::OnDrag(const PointerEvent& event) {
  if (dragging != event.pointer || !HasContent()) return;
  const Vec2 point = content->Parent()->ToWorld().Inverse().Apply(event.point);
  // Counted from where the drag began, not from the last event, so that what is held back at an
  // end does not add up and the content finds its way back under the finger.
  Vec2 by = OnlyScrolled(dragPosition + point - dragPoint - Held().AnchoredPosition());
  if (movement != Movement::Free) {
    const Vec2 over = Correction(by), view = Viewport().Size();
    by += movement == Movement::Clamped ? over : Vec2{HeldBack(over.x, view.x), HeldBack(over.y, view.y)};
  }
  MoveBy(by);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
  if (dragging != event.pointer) return;
  // The velocity stays, and OnLateFrame goes on with it.
  dragging = -1;
  resting = false;
}

void ScrollView::OnScroll(const PointerEvent& event) {
  if (!HasContent() || dragging >= 0 || wheelStep == 0) return;
  Vec2 by{-event.wheel.x * wheelStep, -event.wheel.y * wheelStep};
  // A plain wheel also moves a list that runs sideways, unless the page around it can take it.
  if (!vertical && by.x == 0 && !Outer(Axis::Vertical)) by.x = -by.y;
  by = OnlyScrolled(by);
  const Vec2 position = Held().AnchoredPosition();
  // Counts from the end of a running glide, so that quick turns of the wheel add up instead of
  // losing what the last one had left to go.
  Vec2 target = (glide.IsActive() ? glideTo : position) + by;
  if (movement != Movement::Free) target += Correction(target - position);
  // At its end nothing is left to move, and the wheel goes to the view around it.
  if ((target - position).Length() > kLeastOverlap) return MoveTo(target, kWheelSeconds);
  const Axis axis = std::abs(event.wheel.x) > std::abs(event.wheel.y) ? Axis::Horizontal : Axis::Vertical;
  if (ScrollView* outer = Outer(axis)) outer->OnScroll(event);
}

// ---- The bar ----

ScrollBar::ScrollBar() { color = The<Palette>().Find("frame 70%").value_or(kBlack.WithAlpha(0.45f)); }

void ScrollBar::OnCreated() {
  Element::OnCreated();
  if (!view) view = GetObject().FindAbove<ScrollView>();
  if (The<Assets<Sprite>>().Exists("scroll_bar")) sprite = The<Assets<Sprite>>().LoadNow("scroll_bar");
}

Axis ScrollBar::Direction() const {
  const Vec2 size = Rect().Size();
  return size.x > size.y ? Axis::Horizontal : Axis::Vertical;
}

engine::Rect ScrollBar::Handle() const {
  if (!view || !view->HasContent()) return {};
  const Axis axis = Direction();
  // Example for what follows: a bar of 400 for 1000 units of content in a view of 400 gets a
  // handle of 160, which leaves 240 units of way.
  const float content = Along(axis, view->ContentArea().Size()), seen = Along(axis, view->Viewport().Size());
  engine::Rect bar = Rect().Local();
  if (content <= seen + kLeastOverlap || bar.IsEmpty()) return {};
  const float length = Along(axis, bar.Size()), position = Along(axis, view->NormalizedPosition());
  // Pulled over its end, the handle is pressed together there.
  const float over = std::max({0.0f, -position, position - 1}) * (content - seen) / seen;
  // At position 1.1 in that example, 60 units over the end are 0.15 of the view, and the handle
  // shrinks from 160 to 136. It never gets below 20, or half of a bar shorter than 40.
  const float handle =
      std::clamp(length * seen / content * (1 - over), std::min(kShortestHandle, length) / 2, length);
  const float from = (length - handle) * Clamp01(position);
  return axis == Axis::Horizontal ? engine::Rect{bar.x + from, bar.y, handle, bar.height}
                                  : engine::Rect{bar.x, bar.y + from, bar.width, handle};
}

void ScrollBar::Draw(const DrawState& state) {
  const engine::Rect handle = Handle();
  if (handle.IsEmpty() || !sprite) return;
  DrawSprite(state.list, *sprite, handle, state.toTarget * GetObject().ToWorld(),
             {ShownColor(state), ShownMaterial(state)});
}

bool ScrollBar::IsTouched(const TouchState& state) const {
  return Graphic::IsTouched(state) && !Handle().IsEmpty();
}

void ScrollBar::OnPointerDown(const PointerEvent& event) {
  const Axis axis = Direction();
  const engine::Rect handle = Handle();
  const Vec2 point = GetObject().ToWorld().Inverse().Apply(event.point);
  // Remembering where the handle was taken keeps it from jumping to the finger.
  grip = Along(axis, point) - Along(axis, handle.Low());
  if (!handle.Contains(point)) grip = Along(axis, handle.Size()) / 2;  // beside the handle: it comes there
  OnDrag(event);
}

void ScrollBar::OnDrag(const PointerEvent& event) {
  const Axis axis = Direction();
  const engine::Rect handle = Handle(), bar = Rect().Local();
  const float free = Along(axis, bar.Size()) - Along(axis, handle.Size());
  // An empty handle also stands for a missing view or content, so this check has to come before
  // the view is used.
  if (handle.IsEmpty() || free <= 0) return;
  // A glide under way would overwrite the position in its next step.
  view->Stop();
  const float from =
      Along(axis, GetObject().ToWorld().Inverse().Apply(event.point)) - grip - Along(axis, bar.Low());
  // Only the bar's own axis changes, and the clamp keeps the bar from pulling the content over its
  // ends.
  view->SetNormalizedPosition(WithAlong(axis, view->NormalizedPosition(), Clamp01(from / free)));
}

}  // namespace engine::ui
