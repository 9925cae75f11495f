/*
 * Sizes and places rectangles from the wishes of their components. A change marks drivers; the
 * Layout phase or FinishNow takes the marked ones, climbs to the outermost group of each and lists
 * the tree below it, parents first. Run then goes through that list for the widths and again for
 * the heights, measuring from the inside out and arranging from the outside in. Heights can so
 * rest on finished widths, as with wrapped text. The sizes that a line keeps from Measure hold
 * only for the Arrange of the same axis.
 */
#include "engine/ui/layout.h"

#include "engine/core/loop.h"
#include "engine/scene/hook.h"

namespace engine::ui {

namespace {

// Layouts that keep changing each other go on in the next frame.
constexpr int kRounds = 8;

bool IsIgnored(const Object& object) {
  const auto* element = object.Find<LayoutElement>();
  return element && element->IsActive() && element->IsIgnored();
}

LayoutGroup* GroupOf(const Object* object) {
  LayoutGroup* group = object ? object->Find<LayoutGroup>() : nullptr;
  return group && group->IsActive() ? group : nullptr;
}

void MarkDrivers(const Object& object) {
  for (const auto& component : object.Components()) {
    if (auto* driver = dynamic_cast<LayoutDriver*>(component.get())) driver->Mark();
  }
}

}  // namespace

// Only the difference goes into the size delta, so the length comes out right for stretched
// anchors as well.
void SetLength(RectTransform& rect, Axis axis, float length) {
  Vec2 delta = rect.SizeDelta();
  Along(axis, delta) += length - Along(axis, rect.Size());
  rect.SetSizeDelta(delta);
}

// Takes distances from the parent's upper left corner, downwards for the vertical axis. A box of
// 100 by 40 with its pivot in the middle, placed 10 from both edges, gets the position (60, -30).
// The size has to be final before, because the pivot's place is reckoned from it.
void PlaceFromCorner(RectTransform& rect, Axis axis, float from) {
  if (rect.AnchorMin() != Vec2{0, 1} || rect.AnchorMax() != Vec2{0, 1}) {
    const Vec2 size = rect.Size();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetSizeDelta(size);
  }
  const Vec2 size = rect.SizeDelta(), pivot = rect.Pivot();
  const float position = axis == Axis::Horizontal ? from + pivot.x * size.x : -from - (1 - pivot.y) * size.y;
  rect.SetAnchoredPosition(WithAlong(axis, rect.AnchoredPosition(), position));
}

// ---- Wishes ----

LayoutSize WantedSizeOf(const Object& object, Axis axis) {
  struct Best {
    float value = 0;
    int priority = std::numeric_limits<int>::min();
    void Hear(float wish, int from) {
      // A negative wish is none, and only the highest priority that has a wish counts: 40 and 60
      // at priority 0 against 50 at priority 1 give 50. Among equals the largest wins. Minimum,
      // preferred and flexible size are each decided separately.
      if (wish < 0 || from < priority) return;
      value = from > priority ? wish : std::max(value, wish);
      priority = from;
    }
  };
  Best min, preferred, flexible;
  for (const auto& component : object.Components()) {
    const auto* sized = component->IsActive() ? dynamic_cast<const ILayoutSize*>(component.get()) : nullptr;
    if (!sized) continue;
    const LayoutSize wanted = sized->WantedSize(axis);
    const int priority = sized->SizePriority();
    min.Hear(wanted.min, priority);
    preferred.Hear(wanted.preferred, priority);
    flexible.Hear(wanted.flexible, priority);
  }
  return {min.value, std::max(min.value, preferred.value), flexible.value};
}

void MarkLayout(const Object& object) {
  MarkDrivers(object);
  // The parent's group shares out its room by this object's wishes; groups further out are found
  // by TakeMarked.
  if (object.Parent()) MarkDrivers(*object.Parent());
}

LayoutSize LayoutElement::WantedSize(Axis axis) const {
  return {Along(axis, min), Along(axis, preferred), Along(axis, flexible)};
}

void LayoutElement::SetMin(Vec2 size) {
  min = size;
  MarkLayout(GetObject());
}

void LayoutElement::SetPreferred(Vec2 size) {
  preferred = size;
  MarkLayout(GetObject());
}

void LayoutElement::SetFlexible(Vec2 shares) {
  flexible = shares;
  MarkLayout(GetObject());
}

void LayoutElement::SetIgnored(bool on) {
  ignore = on;
  MarkLayout(GetObject());
}

// ---- When and in which order ----

void LayoutDriver::Mark() {
  // The flag keeps a driver from standing in the queue twice. TakeMarked clears it before the
  // pass, so a driver can be marked again while it runs.
  if (!IsActive() || std::exchange(marked, true)) return;
  The<Layouts>().marked.emplace_back(this);
}

void LayoutDriver::OnReshaped(Reshape what) {
  if (!running || what == Reshape::Children) Mark();  // sizes that change now are those being arranged
}

struct Layouts::Root {
  const Object* object;
  int depth;
};

Layouts::Layouts() {
  bag += The<Loop>().On(Phase::Layout, [this] { Finish(); });
}

void Layouts::Finish() {
  Run(nullptr);
  // Listeners of finished may mark layouts again, so another run follows until nothing is left or
  // the rounds are used up.
  for (int round = 0; round < kRounds; ++round) {
    finished.Raise();
    if (marked.empty()) return;
    Run(nullptr);
  }
}

void Layouts::FinishNow() { Finish(); }
// Drivers elsewhere stay queued, and finished is not raised.
void Layouts::FinishNow(const Object& object) { Run(&object); }

void Layouts::Run(const Object* within) {
  for (int round = 0; round < kRounds && !marked.empty(); ++round) {
    const std::vector<LayoutDriver*> order = TakeMarked(within);
    if (order.empty()) return;
    for (Axis axis : {Axis::Horizontal, Axis::Vertical}) {
      // Backwards, items are measured before the group that adds them up; forwards, a group gives
      // them their room before they divide it among their own.
      for (size_t i = order.size(); i-- > 0;) RunHook(*order[i], &LayoutDriver::Measure, axis);
      for (LayoutDriver* driver : order) RunHook(*driver, &LayoutDriver::Arrange, axis);
    }
    for (LayoutDriver* driver : order) driver->running = false;
  }
}

std::vector<LayoutDriver*> Layouts::TakeMarked(const Object* within) {
  std::vector<Root> roots;
  // The queue is emptied first, because drivers outside the wanted object are put back into it
  // during the loop.
  for (const Ref<LayoutDriver>& each : std::exchange(marked, {})) {
    LayoutDriver* driver = each.Get();
    if (!driver) continue;
    const Object* object = &driver->GetObject();
    if (within && !object->IsBelow(*within)) {
      marked.push_back(each);
      continue;
    }
    driver->marked = false;
    if (!driver->IsActive()) continue;
    // What a group holds decides how large the group is, so the outermost of nested groups comes first.
    while (object != within && GroupOf(object->Parent()) && !IsIgnored(*object)) object = object->Parent();
    int depth = 0;
    for (const Object* at = object; at; at = at->Parent()) ++depth;
    roots.push_back({object, depth});
  }
  // Outer roots come first, so that AddTree reaches nested ones through their group and then skips
  // their own entries.
  std::stable_sort(roots.begin(), roots.end(),
                   [](const Root& a, const Root& b) { return a.depth < b.depth; });
  std::vector<LayoutDriver*> order;
  for (const Root& root : roots) AddTree(*root.object, order);
  return order;
}

// Fitters stand before the group of the same object: they are measured after it and arranged before it.
void Layouts::AddTree(const Object& object, std::vector<LayoutDriver*>& order) {
  LayoutGroup* group = nullptr;
  for (const auto& component : object.Components()) {
    auto* driver = component->IsActive() ? dynamic_cast<LayoutDriver*>(component.get()) : nullptr;
    if (!driver) continue;
    if (driver->running) return;
    auto* found = dynamic_cast<LayoutGroup*>(driver);
    if (found && !group) group = found;
    if (found) continue;
    driver->running = true;
    order.push_back(driver);
  }
  if (!group) return;
  group->running = true;
  order.push_back(group);
  // Items have to be taken before going deeper: only they are followed, so what is ignored or
  // switched off stays out of this tree.
  group->TakeItems();
  for (const Object* item : group->Items()) AddTree(*item, order);
}

// ---- Groups ----

void LayoutGroup::TakeItems() {
  items.clear();
  for (const auto& child : GetObject().Children()) {
    if (child->IsSwitchedOn() && child->HasRect() && !IsIgnored(*child)) items.push_back(child.get());
  }
  if (reverse) std::reverse(items.begin(), items.end());
}

float LayoutGroup::StartOf(Axis axis, float length) const {
  // The alignment divides the free room: a width of 200 with 10 of padding on both sides and a
  // length of 100 leaves 80, so centred content starts at 50. Content that is too long makes it
  // negative and hangs over by the same shares.
  const float free = Along(axis, Rect().Size()) - padding.Along(axis) - length;
  return padding.Before(axis) + free * ShareBefore(alignment, axis);
}

void LayoutGroup::Place(const Object& item, Axis axis, float from, float length) {
  SetLength(item.Rect(), axis, length);
  Place(item, axis, from);
}

// ---- Lines ----

LayoutSize LineLayout::SizeOf(const Object& item, Axis axis) const {
  const float length = Along(axis, item.Rect().Size());
  // An item whose length is not controlled counts with the length it has, so it can be neither
  // squeezed nor stretched.
  LayoutSize size = IsControlled(axis) ? WantedSizeOf(item, axis) : LayoutSize{length, length, 0};
  if (IsExpanded(axis)) size.flexible = std::max(size.flexible, 1.0f);
  return size;
}

void LineLayout::Measure(Axis axis) {
  LayoutSize total{0, 0, 0};
  sizes.clear();
  for (const Object* item : Items()) {
    const LayoutSize size = sizes.emplace_back(SizeOf(*item, axis));
    auto join = [&](float a, float b) { return axis == along ? a + b : std::max(a, b); };
    total = {join(total.min, size.min), join(total.preferred, size.preferred),
             join(total.flexible, size.flexible)};
  }
  const float gaps = axis == along && !sizes.empty() ? spacing * float(sizes.size() - 1) : 0;
  const float around = GetPadding().Along(axis) + gaps;
  SetWanted(axis,
            {std::max(0.0f, total.min + around), std::max(0.0f, total.preferred + around), total.flexible});
}

void LineLayout::Arrange(Axis axis) {
  if (axis == along) {
    ArrangeAlong(axis);
  } else {
    ArrangeAcross(axis);
  }
}

void LineLayout::ArrangeAlong(Axis axis) {
  const LayoutSize total = WantedSize(axis);
  const float length = Along(axis, Rect().Size()), left = std::max(0.0f, length - total.preferred);
  // Between the minimum and the preferred size all grow in step.
  const float grown =
      total.preferred > total.min ? Clamp01((length - total.min) / (total.preferred - total.min)) : 1;
  float at = GetPadding().Before(axis);
  // No item takes up the rest, so all are aligned as one block. StartOf adds the padding itself,
  // which is why it is taken off here.
  if (total.flexible <= 0 && left > 0) at = StartOf(axis, total.preferred - GetPadding().Along(axis));
  for (size_t i = 0; i < Items().size(); ++i) {
    // With a minimum of 100, a preferred total of 200 and a length of 150, grown is 0.5 and an
    // item of 20 to 60 gets 40. Below the minimum grown stays 0, and the items run over the end.
    float space = Lerp(sizes[i].min, sizes[i].preferred, grown);
    if (total.flexible > 0) space += left * sizes[i].flexible / total.flexible;
    PlaceIn(*Items()[i], axis, at, space);
    at += space + spacing;
  }
}

void LineLayout::ArrangeAcross(Axis axis) {
  const float room = Along(axis, Rect().Size()) - GetPadding().Along(axis);
  for (size_t i = 0; i < Items().size(); ++i) {
    // A flexible item fills the room, another stops at its preferred length; neither goes below
    // its minimum. With 30 to 50 wanted, a room of 80 gives 50, one of 40 gives 40 and one of 20
    // gives 30.
    const float most = sizes[i].flexible > 0 ? std::max(room, sizes[i].min) : sizes[i].preferred;
    const float length = std::clamp(room, std::min(sizes[i].min, most), most);
    PlaceIn(*Items()[i], axis, StartOf(axis, length), length);
  }
}

void LineLayout::PlaceIn(const Object& item, Axis axis, float from, float space) {
  if (IsControlled(axis)) return Place(item, axis, from, space);
  const float free = space - Along(axis, item.Rect().Size());
  Place(item, axis, from + free * ShareBefore(GetAlignment(), axis));
}

// ---- Grids ----

float GridLayout::LengthOf(Axis axis, int32_t cells) const {
  // There is one gap less than cells: 3 cells of 100 with gaps of 10 take 320.
  return float(cells) * (Along(axis, cell) + Along(axis, spacing)) - Along(axis, spacing);
}

int32_t GridLayout::CellsThatFit(Axis axis) const {
  const float step = Along(axis, cell) + Along(axis, spacing);
  if (step <= 0) return std::numeric_limits<int32_t>::max();
  // One more gap is added, because the last cell needs none behind it: a room of 320 gives 330 /
  // 110 = 3. The small extra keeps rounding from losing a cell that fits exactly.
  const float room = Along(axis, Rect().Size()) - GetPadding().Along(axis) + Along(axis, spacing) + 0.001f;
  return int32_t(std::clamp(std::floor(room / step), 1.0f, 1e6f));
}

namespace {
// Adding by - 1 before dividing could overflow, as CellsThatFit may return the largest int32_t.
int32_t DivideUp(int32_t count, int32_t by) { return count / by + (count % by != 0); }
}  // namespace

void GridLayout::Measure(Axis axis) {
  const int32_t count = int32_t(Items().size());
  int32_t least = 1, liked = 1;
  if (axis == Axis::Horizontal) {
    // With neither number given the grid likes to be about square, 10 items in 4 columns, but can
    // shrink to one column.
    liked = columns ? columns : rows ? DivideUp(count, rows) : int32_t(std::ceil(std::sqrt(float(count))));
    least = columns || rows ? liked : 1;
  } else {
    // A free number of columns follows from the width that the horizontal pass has set: 10 items
    // with room for 3 side by side ask for 4 rows.
    least = liked = rows ? rows : DivideUp(count, columns ? columns : CellsThatFit(Axis::Horizontal));
  }
  const float around = GetPadding().Along(axis);
  SetWanted(axis,
            {std::max(0.0f, LengthOf(axis, least) + around), std::max(0.0f, LengthOf(axis, liked) + around)});
}

void GridLayout::Arrange(Axis axis) {
  // Places depend on both sides, so the first pass only sets the widths.
  if (axis == Axis::Horizontal) {
    for (const Object* item : Items()) Place(*item, axis, 0, cell.x);
    return;
  }
  const int32_t count = int32_t(Items().size());
  if (count == 0) return;
  int32_t x = columns, y = rows;  // how many cells stand beside and below each other
  if (columns) {
    y = DivideUp(count, columns);
  } else if (rows) {
    x = DivideUp(count, rows);
  } else {
    x = CellsThatFit(Axis::Horizontal);
    y = CellsThatFit(Axis::Vertical);
  }
  const bool fillsRows = along == Axis::Horizontal;
  // Taken before x and y are cut to the count: it tells where lines break, while they tell how
  // large the block is. With rows filled first, 2 items in 4 columns make a block 2 wide, which is
  // then aligned.
  const int32_t perLine = fillsRows ? x : y;
  if (fillsRows) {
    x = std::min(x, count);
    y = std::clamp(DivideUp(count, x), 1, std::max(1, y));
  } else {
    y = std::min(y, count);
    x = std::clamp(DivideUp(count, y), 1, std::max(1, x));
  }
  const Vec2 block{StartOf(Axis::Horizontal, LengthOf(Axis::Horizontal, x)),
                   StartOf(Axis::Vertical, LengthOf(Axis::Vertical, y))};
  const int32_t inLastLine = count % perLine ? count % perLine : std::min(perLine, count);
  // 10 items in lines of 4 leave 2. With cells of 100, gaps of 10 and a room of 430, these take
  // 210 and start at 110 when centred, while the full lines start at 0.
  const Vec2 lastLine =
      alignLastLine ? WithAlong(along, block, StartOf(along, LengthOf(along, inLastLine))) : block;
  for (int32_t i = 0; i < count; ++i) {
    int32_t column = fillsRows ? i % perLine : i / perLine, row = fillsRows ? i / perLine : i % perLine;
    if (start == Corner::UpperRight || start == Corner::LowerRight) column = x - 1 - column;
    if (start == Corner::LowerLeft || start == Corner::LowerRight) row = y - 1 - row;
    const Vec2 from = i >= count - inLastLine ? lastLine : block;
    Place(*Items()[size_t(i)], Axis::Horizontal, from.x + float(column) * (cell.x + spacing.x), cell.x);
    Place(*Items()[size_t(i)], Axis::Vertical, from.y + float(row) * (cell.y + spacing.y), cell.y);
  }
}

// ---- Fitters ----

void ContentFitter::SetFit(Fit horizontal, Fit vertical) {
  width = horizontal;
  height = vertical;
  Mark();
}

void ContentFitter::Apply(Axis axis) {
  const Fit fit = axis == Axis::Horizontal ? width : height;
  if (fit == Fit::Free) return;
  const LayoutSize wanted = WantedSizeOf(GetObject(), axis);
  SetLength(Rect(), axis, fit == Fit::Min ? wanted.min : wanted.preferred);
}

void AspectFitter::SetRatio(float widthByHeight) {
  // Apply divides by the ratio, so it must stay above zero.
  ratio = std::max(0.001f, widthByHeight);
  Mark();
}

void AspectFitter::SetMode(AspectMode next) {
  mode = next;
  Mark();
}

void AspectFitter::Apply(Axis axis) {
  const Vec2 size = Rect().Size();
  switch (mode) {
    case AspectMode::Free:
      return;
    case AspectMode::HeightFollows:
      return SetLength(Rect(), Axis::Vertical, size.x / ratio);
    case AspectMode::WidthFollows:
      SetLength(Rect(), Axis::Horizontal, size.y * ratio);
      // The widths of the others were settled before this height was known.
      if (axis == Axis::Vertical && Rect().Size().x != size.x) MarkLayout(GetObject());
      return;
    case AspectMode::FitInside:
    case AspectMode::Cover:
      break;
  }
  const Object* parent = GetObject().Parent();
  if (!parent || !parent->HasRect()) return;
  const Vec2 room = parent->Rect().Size();
  // In a room of 400 by 300 a ratio of 2 makes 400 by 200 inside, with the delta (0, -100), and
  // 600 by 300 as a cover, with (200, 0).
  const bool widthDecides = (room.x / ratio < room.y) == (mode == AspectMode::FitInside);
  Rect().SetAnchors({0, 0}, {1, 1});
  Rect().SetSizeDelta(widthDecides ? Vec2{0, room.x / ratio - room.y} : Vec2{room.y * ratio - room.x, 0});
  Rect().SetAnchoredPosition({});
}

}  // namespace engine::ui

namespace engine {

void Codec<ui::Padding>::Read(const Json& json, ui::Padding& value, Reading& reading) {
  if (json.IsNumber()) {
    const int32_t all = json.AsInt();
    value = {all, all, all, all};
  } else if (json.Size() == 4) {
    value = {json[0].AsInt(), json[1].AsInt(), json[2].AsInt(), json[3].AsInt()};
  } else {
    // Any other form is reported, and the value is not assigned here.
    reading.Fail(json, "expected a whole number or [left, bottom, right, top]");
  }
}

Json Codec<ui::Padding>::Write(const ui::Padding& value) {
  return Json::List({value.left, value.bottom, value.right, value.top});
}

}  // namespace engine
