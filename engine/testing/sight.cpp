/*
 * Works out from the live object tree what can be seen and tapped. Areas and clips are both
 * brought into window pixels, so they can be intersected directly. For sight, the objects that the
 * canvases report at a point are judged by drawing order and opacity; for taps, the topmost one
 * there is followed upwards to the control that answers. Nothing is kept between calls, so a
 * result holds only until the tree changes or scrolls.
 */
#include "engine/testing/sight.h"

#include "engine/ui/canvas.h"
#include "engine/ui/slider.h"

namespace engine::sight {

namespace {

constexpr float kHidingAlpha = 0.3f;  // from here on a picture keeps what lies below it from being read

// An object that is switched off or has ended leaves out everything below it as well.
void AddActive(const std::vector<std::unique_ptr<Object>>& objects, std::vector<Object*>& found) {
  for (const auto& object : objects) {
    if (!object->IsSwitchedOn() || object->HasEnded()) continue;
    found.push_back(object.get());
    AddActive(object->Children(), found);
  }
}

float GroupAlpha(const Object& object) {
  float alpha = 1;
  for (const Object* at = &object; at; at = at->Parent()) {
    const auto* group = at->Find<ui::Group>();
    if (group && group->IsActive()) alpha *= group->Alpha();
  }
  return alpha;
}

// Sibling indexes from the root down. Vectors compare item by item, with the shorter first on a
// tie, so a parent at {0, 2} ranks below its child at {0, 2, 0}, and the next sibling at {0, 3}
// above both.
std::vector<size_t> PlaceInTree(const Object& object) {
  std::vector<size_t> place;
  for (const Object* at = &object; at; at = at->Parent()) place.insert(place.begin(), at->SiblingIndex());
  return place;
}

bool FillsWindow(const Object& object) {
  const Rect window = WindowArea(), covered = Intersection(AreaOf(object), window);
  return covered.width > window.width - 2 && covered.height > window.height - 2;
}

// Within one screen frames and ornaments lie over texts without hiding them.
bool Hides(const Object& cover, const Object& object) {
  const auto* graphic = cover.Find<ui::Graphic>();
  // An object's own children do not hide it.
  if (!graphic || cover.IsBelow(object) || !IsDrawnAbove(cover, object)) return false;
  // Both alphas multiply: a picture of 0.5 in a group of 0.5 has 0.25, which is under the limit
  // and hides nothing.
  if (graphic->GetColor().a * GroupAlpha(cover) < kHidingAlpha) return false;
  return cover.FindAbove<ui::Canvas>() != object.FindAbove<ui::Canvas>() || FillsWindow(cover);
}

bool IsProgressBar(const Object& object) {  // a slider with nothing to take hold of
  if (!object.Find<ui::Slider>()) return false;
  const auto graphics = object.AllBelow<ui::Graphic>();
  // A slider without any graphics counts as a bar too.
  return std::none_of(graphics.begin(), graphics.end(), [](auto* each) { return each->IsTouchable(); });
}

bool Arrives(const Object& object, Vec2 point) {
  Object* top = The<ui::Canvases>().ObjectAt(point);
  if (!top) return !object.HasRect();  // the world is free there
  const Object* control = ControlOf(top);
  // The nearest control above the touched object must be this very one, so a button inside another
  // control takes the tap for itself.
  if (IsControl(object)) return control == &object;
  return top->IsBelow(object) ||
         object.IsBelow(control ? *control : *top);  // a button's words, on its picture
}

}  // namespace

std::vector<Object*> ActiveObjects() {
  std::vector<Object*> found;
  for (const auto& scene : The<Scenes>().All()) AddActive(scene->Roots(), found);
  return found;
}

Rect WindowArea() { return {0, 0, float(The<Window>().Width()), float(The<Window>().Height())}; }

Rect InWindow(const Object& object, const Rect& worldArea) {
  const ui::Canvases& canvases = The<ui::Canvases>();
  const Vec2 a = canvases.ToWindow(object, worldArea.Low()), b = canvases.ToWindow(object, worldArea.High());
  // Low and high corners may trade places on the way to the window, so they are put in order for
  // each axis.
  return Rect::Between({std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)});
}

Rect AreaOf(const Object& object) {
  const Vec3 position = object.Position();
  // An object without a rectangle is treated as the point where it stands.
  return InWindow(object, object.HasRect() ? object.Rect().WorldBounds() : Rect{position.x, position.y});
}

Rect ClipOf(const Object& object) {
  Rect clip = WindowArea();
  // The object's own mask counts, and so does one on the canvas where the walk ends.
  for (const Object* at = &object; at; at = at->Parent()) {
    const auto* mask = at->Find<ui::Mask>();
    if (mask && mask->IsActive()) clip = Intersection(clip, AreaOf(*at));
    if (at->Find<ui::Canvas>()) break;  // it is drawn by itself
  }
  return clip;
}

bool IsInWorld(const Object& object) {
  const auto* canvas = object.FindAbove<ui::Canvas>();
  // Whatever has no canvas above it belongs to the world.
  return !canvas || canvas->IsInWorld();
}

// An axis scaled down to nothing counts like an alpha of 0. The origin is subtracted so that only
// the length of the axis is measured, not where the object stands.
bool IsFadedOut(const Object& object) {
  const Affine& toWorld = object.ToWorld();
  const Vec2 origin = toWorld.Apply({}), x = toWorld.Apply({1, 0}) - origin,
             y = toWorld.Apply({0, 1}) - origin;
  return GroupAlpha(object) <= 0 || x.Length() == 0 || y.Length() == 0;
}

// Compares the interface against the world first, then the canvas order, then the canvas's place
// in the tree, and only then the object's own place. Without a canvas the least order is used.
bool IsDrawnAbove(const Object& upper, const Object& lower) {
  auto rank = [](const Object& object) {
    const auto* canvas = object.FindAbove<ui::Canvas>();
    const auto canvasPlace = canvas ? PlaceInTree(canvas->GetObject()) : std::vector<size_t>();
    return std::tuple(!IsInWorld(object), canvas ? canvas->Order() : INT32_MIN, canvasPlace,
                      PlaceInTree(object));
  };
  return rank(upper) > rank(lower);
}

bool IsSeen(const Object& object) {
  if (!object.IsActive() || IsFadedOut(object)) return false;
  const Rect area = AreaOf(object), clip = ClipOf(object);
  if (clip.IsEmpty() || !area.Overlaps(clip)) return false;
  // Only the middle of the visible part is probed, so something that covers just an edge does not
  // hide the object.
  const auto there = The<ui::Canvases>().ObjectsAt(Intersection(area, clip).Center());
  return std::none_of(there.begin(), there.end(), [&](Object* each) { return Hides(*each, object); });
}

// Looks 2 pixels inside each corner of the window and keeps the objects met at all four. Erasing
// keeps their order, so the result is the first of them as listed at the first corner.
Object* FindBarrier() {
  const Vec2 far = WindowArea().High() - Vec2{2, 2};
  std::vector<Object*> everywhere = The<ui::Canvases>().ObjectsAt({2, 2});
  for (Vec2 corner : {Vec2{far.x, 2}, Vec2{2, far.y}, far}) {
    const auto there = The<ui::Canvases>().ObjectsAt(corner);
    std::erase_if(everywhere,
                  [&](Object* each) { return std::count(there.begin(), there.end(), each) == 0; });
  }
  return everywhere.empty() ? nullptr : everywhere.front();
}

bool IsControl(const Object& object) {
  if (IsProgressBar(object)) return false;
  return std::any_of(object.Components().begin(), object.Components().end(), [](const auto& each) {
    // A component that is not active does not make its object a control.
    return each->IsActive() &&
           (dynamic_cast<ui::Selectable*>(each.get()) || dynamic_cast<ui::IPointerClick*>(each.get()));
  });
}

bool IsSwitchedOff(const Object& control) {
  const auto* selectable = control.Find<ui::Selectable>();
  // A control that has no selectable is never switched off in this sense.
  return selectable && !selectable->IsInteractable();
}

// Gives null for null, and also when no control is found up to the root.
Object* ControlOf(Object* touched) {
  while (touched && !IsControl(*touched)) touched = touched->Parent();
  return touched;
}

std::optional<Vec2> PointToTap(const Object& object) {
  const Rect area = AreaOf(object), clip = ClipOf(object);
  if (clip.Contains(area.Center()) && Arrives(object, area.Center())) return area.Center();
  // The middle of the whole area is clipped or covered, so twelve points of the visible part are
  // tried, its own middle first. For a part from 100 to 200 across, x is 150, 120 and then 180.
  const Rect shown = Intersection(area, clip);
  if (shown.IsEmpty()) return {};
  for (float y : {0.5f, 0.8f, 0.2f, 0.97f}) {  // the last is for a shade, around the panel that lies on it
    for (float x : {0.5f, 0.2f, 0.8f}) {
      const Vec2 point = shown.Low() + shown.Size() * Vec2{x, y};
      if (Arrives(object, point)) return point;
    }
  }
  return {};
}

// Gives the first reason that applies, from the window inwards. It does not test whether a tap
// arrives, so it makes sense only after PointToTap has found nothing.
std::string WhyOutOfReach(const Object& object) {
  const Rect area = AreaOf(object), clip = ClipOf(object);
  if (!area.Overlaps(WindowArea())) return "it lies outside the window";
  if (!area.Overlaps(clip)) return "it is scrolled or masked away";
  const Object* top = The<ui::Canvases>().ObjectAt(Intersection(area, clip).Center());
  if (top && IsDrawnAbove(*top, object)) return "\"" + top->Path() + "\" lies above it";
  return "nothing of it takes touches";
}

void SortAsRead(std::vector<Object*>& objects) {
  auto place = [](const Object* object) {
    const Vec2 center = AreaOf(*object).Center();
    // Centres that round to the same height form one row, ordered by x: 300.2 and 299.8 are both
    // 300. The height is negated because y grows upwards.
    return std::pair(-std::round(center.y), center.x);
  };
  std::stable_sort(objects.begin(), objects.end(), [&](auto* a, auto* b) { return place(a) < place(b); });
}

}  // namespace engine::sight
