/*
 * Fits canvases to the window, draws them from back to front and finds what lies under a point. A
 * canvas joins a shared list when it is activated and leaves it when deactivated; drawing and
 * touching both take a sorted copy of that list and descend from each canvas, object by object,
 * stopping at a nested canvas, which gets its own turn. SetView supplies the two transforms that
 * world canvases and world points depend on, so it has to come before either is used.
 */
#include "engine/ui/canvas.h"

#include "engine/render/window.h"
#include "engine/ui/seen_rows.h"

namespace engine::ui {

void Canvas::OnCreated() {
  Element::OnCreated();
  FitWindow();
}

void Canvas::OnActivated() {
  FitWindow();  // which may have changed meanwhile
  // Joins before the pictures are sharpened, so that its own factor counts in the largest one.
  The<Canvases>().canvases.push_back(this);
  The<Canvases>().SharpenPictures();
}
void Canvas::OnDeactivated() { std::erase(The<Canvases>().canvases, this); }

void Canvas::SetMode(CanvasMode next) {
  mode = next;
  FitWindow();
}

void Canvas::SetReference(Vec2 size, float matchShare) {
  reference = size;
  match = matchShare;
  FitWindow();
}

bool Canvas::IsInWorld() const {
  if (mode != CanvasMode::Nested) return mode == CanvasMode::World;
  const Object* parent = GetObject().Parent();
  // A nested canvas goes by the nearest one above it, which may be nested too; without any above
  // it is not in the world.
  const Canvas* above = parent ? parent->FindAbove<Canvas>() : nullptr;
  return above && above->IsInWorld();
}

void Canvas::SetScaleFactor(float pixelsPerUnit) {
  fixedFactor = pixelsPerUnit;
  FitWindow();
  if (IsActive()) The<Canvases>().SharpenPictures();
}

void Canvas::FitWindow() {
  if (mode == CanvasMode::World || mode == CanvasMode::Nested) return;
  Window& window = The<Window>();
  const Vec2 pixels{float(window.Width()), float(window.Height())};
  const float byWidth = pixels.x / reference.x, byHeight = pixels.y / reference.y;
  // A window of 1440 x 1920 with a reference of 720 x 1280 gives 2 by width and 1.5 by height.
  // Below 0 the match takes 1.5, so that all fits; 0.5 takes the middle of the logarithms, about
  // 1.73.
  factor = fixedFactor > 0 ? fixedFactor
           : match < 0     ? std::min(byWidth, byHeight)
                           : std::exp2(Lerp(std::log2(byWidth), std::log2(byHeight), Clamp01(match)));
  RectTransform& rect = GetObject().GetOrAddRect();  // also before its first activation
  // Size times scale is the window again: 1920 / 1.5 = 1280 units high. The position then puts the
  // lower left corner at 0, 0 whatever the pivot is.
  rect.SetSizeDelta(pixels / factor);
  GetObject().SetScale(Vec3{factor, factor, factor});
  GetObject().SetPosition(pixels * rect.Pivot());
}

Canvases::Canvases() {
  bag += The<Window>().OnResize().Subscribe([this] {
    // Goes through a copy, so the loop holds even if the list changes while a canvas is fitted.
    for (Canvas* canvas : std::vector(canvases)) canvas->FitWindow();
    // These pictures were drawn with the old window height.
    partings.clear();
    SharpenPictures();
  });
}

// Pictures and texts are made as large as they are shown, in steps: dragging an edge of the window is not to
// draw them anew all the time.
void Canvases::SharpenPictures() {
  float largest = 0;
  for (const Canvas* canvas : canvases) {
    if (canvas->Mode() == CanvasMode::Overlay || canvas->Mode() == CanvasMode::Camera)
      largest = std::max(largest, canvas->ScaleFactor());
  }
  // Rounds up to quarters: 1.3 becomes 1.5. The 0.01 keeps a factor a hair above 1.25 from going
  // up to 1.5. Without an overlay or camera canvas the scale stays as it was.
  if (largest > 0) The<Sprites>().SetScale(std::clamp(std::ceil(largest * 4 - 0.01f) / 4, 0.25f, 5.0f));
}

std::vector<Canvas*> Canvases::Sorted() const {
  auto sorted = canvases;
  // Stable, so canvases of equal order keep the order in which they were activated.
  std::stable_sort(sorted.begin(), sorted.end(), [](Canvas* a, Canvas* b) {
    const bool worldA = a->IsInWorld(), worldB = b->IsInWorld();
    return worldA != worldB ? worldA : a->Order() < b->Order();
  });
  return sorted;
}

namespace {

// Those of an object that are in effect. To tell them from its other components is slow, so it is done once
// for all that is asked of them.
class Elements {
 public:
  explicit Elements(const Object& object) {
    for (const auto& component : object.Components()) {
      auto* element = component->IsActive() ? dynamic_cast<Element*>(component.get()) : nullptr;
      if (!element) continue;
      if (count < first.size()) {
        first[count++] = element;
      } else {
        others.push_back(element);
      }
    }
  }
  template <class Action>
  void ForEach(Action action) const {
    for (size_t i = 0; i < count; ++i) action(*first[i]);
    for (Element* element : others) action(*element);
  }

 private:
  // Only the first count entries are set; the others hold nothing that may be read.
  std::array<Element*, 6> first;  // hardly any object has more
  size_t count = 0;
  std::vector<Element*> others;
};

// The program is linked as a whole, so a type has one address. To compare names in each frame is slow.
template <class T>
bool IsA(const Element& element) {
  return &typeid(element) == &typeid(T);
}

// A canvas below another one is drawn and touched by its own order, not with its parent.
bool BelongTo(const Canvas* root, const Elements& elements) {
  bool belong = true;
  elements.ForEach([&](Element& element) {
    // The root itself is left out, or the walk would end where it starts. A canvas component that
    // is not active does not part its object from the parent's canvas.
    if (&element != root && IsA<Canvas>(element)) belong = false;
  });
  return belong;
}

// Where the children of a long list have to lie to count.
struct Sight {
  std::optional<Rect> area;

  void Hear(const Element& element) {
    if (IsA<SeenRows>(element)) area = static_cast<const SeenRows&>(element).Area();
  }
  // Without a SeenRows on the parent every child counts.
  bool Has(const Object& child) const { return !area || SeenRows::Reaches(child, *area); }
};

// The state is passed by value: what BeginDraw changes reaches the object's own elements and its
// children, but not its siblings.
void DrawBelow(const Object& object, const Canvas* root, DrawState state) {
  if (!object.IsSwitchedOn()) return;
  const Elements elements(object);
  if (!BelongTo(root, elements)) return;
  const DrawState outside = state;
  elements.ForEach([&](Element& element) { element.BeginDraw(state); });
  // At an alpha of 0 the whole branch is skipped, yet EndDraw still runs, so that each BeginDraw
  // has its counterpart.
  if (state.alpha > 0) {
    Sight sight;
    // The sight is complete only after this pass, so the children have to come after it.
    elements.ForEach([&](Element& element) { element.Draw(state), sight.Hear(element); });
    for (const auto& child : object.Children()) {
      if (sight.Has(*child)) DrawBelow(*child, root, state);
    }
  }
  elements.ForEach([&](Element& element) { element.EndDraw(outside); });
}

void TouchBelow(const Object& object, const Canvas* root, TouchState state, std::vector<Object*>& found) {
  if (!object.IsSwitchedOn()) return;
  const Elements elements(object);
  if (!BelongTo(root, elements)) return;
  Sight sight;
  elements.ForEach([&](const Element& element) { element.BeginTouch(state), sight.Hear(element); });
  bool touched = false;
  elements.ForEach([&](const Element& element) { touched = touched || element.IsTouched(state); });
  const auto& children = object.Children();
  // Children go last to first, and the object itself after them, the reverse of drawing: a parent
  // A with children B and C yields C, B, A.
  for (size_t i = children.size(); i-- > 0;) {
    if (sight.Has(*children[i])) TouchBelow(*children[i], root, state, found);
  }
  if (touched) found.push_back(const_cast<Object*>(&object));
}

// Topmost first.
std::vector<Object*> TouchedIn(const Canvas& canvas, Vec2 windowPoint, const Affine& windowToWorld) {
  std::vector<Object*> found;
  TouchBelow(canvas.GetObject(), &canvas,
             {canvas.IsInWorld() ? windowToWorld.Apply(windowPoint) : windowPoint}, found);
  return found;
}

float AlphaAbove(const Canvas& canvas) {
  float alpha = 1;
  if (canvas.Mode() != CanvasMode::Nested) return alpha;
  // A nested canvas is drawn from its own root, so the groups above it would be missed. Two of
  // them at 0.5 give 0.25.
  for (const Object* object = canvas.GetObject().Parent(); object; object = object->Parent()) {
    const Group* group = object->Find<Group>();
    if (group && group->IsActive()) alpha *= group->Alpha();
  }
  return alpha;
}

// From pixels with y up to those with y down, and back.
Affine Upright() { return {1, 0, 0, -1, 0, float(The<Window>().Height())}; }

bool IsInWorld(const Object& object) {
  const Canvas* canvas = object.FindAbove<Canvas>();
  return !canvas || canvas->IsInWorld();
}

}  // namespace

void Canvases::SetView(const Affine& view) {
  worldToTarget = view;
  // Applied from right to left: the point is turned to y down first, then the view is undone. The
  // window height is the one at this call.
  windowToWorld = view.Inverse() * Upright();
}

void Canvases::Part(const Canvas& canvas) {
  if (!canvas.IsActive() || canvas.IsInWorld() || !The<Window>().IsDrawing()) return;
  for (Canvas* each : Sorted()) {
    // Nested canvases have their own order, so each gets a parting of its own.
    if (!each->GetObject().IsBelow(canvas.GetObject())) continue;
    Parting parting(each->Order());
    DrawBelow(each->GetObject(), each,
              {parting.picture, Upright(), AlphaAbove(*each), Tone::Normal, &parting});
    // Goes before the first one of a higher order, which keeps the list sorted as Draw needs it;
    // equal ones stay in the order they came.
    auto later = [&](const Parting& other) { return other.Order() > parting.Order(); };
    partings.insert(std::find_if(partings.begin(), partings.end(), later), std::move(parting));
  }
}

void Canvases::Draw(DrawList& list) {
  std::erase_if(partings, [](const Parting& parting) { return parting.IsOver(); });
  auto next = partings.begin();
  // Goes on where the last call stopped, so each parting is drawn once. This relies on both lists
  // being sorted by order.
  auto drawPartings = [&](int32_t upTo) {
    for (; next != partings.end() && next->Order() <= upTo; ++next) next->Draw(list);
  };
  for (Canvas* canvas : Sorted()) {
    const bool inWorld = canvas->IsInWorld();
    if (!inWorld) drawPartings(canvas->Order());
    DrawBelow(canvas->GetObject(), canvas, {list, inWorld ? worldToTarget : Upright(), AlphaAbove(*canvas)});
  }
  // Those above the last overlay, or all of them when there is none.
  drawPartings(std::numeric_limits<int32_t>::max());
}

std::vector<Object*> Canvases::ObjectsAt(Vec2 windowPoint) const {
  std::vector<Object*> found;
  const auto sorted = Sorted();
  // What is drawn last lies on top, so the search starts at the end.
  for (size_t i = sorted.size(); i-- > 0;) {
    const auto here = TouchedIn(*sorted[i], windowPoint, windowToWorld);
    found.insert(found.end(), here.begin(), here.end());
  }
  return found;
}

Object* Canvases::ObjectAt(Vec2 windowPoint) const {
  const auto sorted = Sorted();
  for (size_t i = sorted.size(); i-- > 0;) {
    const auto found = TouchedIn(*sorted[i], windowPoint, windowToWorld);
    if (!found.empty()) return found.front();
  }
  return nullptr;
}

Vec2 Canvases::ToWorld(const Object& object, Vec2 windowPoint) const {
  return IsInWorld(object) ? windowToWorld.Apply(windowPoint) : windowPoint;
}

Vec2 Canvases::ToWindow(const Object& object, Vec2 worldPoint) const {
  return IsInWorld(object) ? windowToWorld.Inverse().Apply(worldPoint) : worldPoint;
}

}  // namespace engine::ui
