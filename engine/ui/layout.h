#pragma once
#include "engine/ui/axis.h"
#include "engine/ui/element.h"

namespace engine::ui {

// Layouts arrange rectangles by themselves whenever children come or go or a size changes.
//
//   "column": { "spacing": 16, "padding": 32 },  "fit": { "height": "preferred" }
//
// makes an object as high as its children stacked upon each other. What changed is laid out once a frame.

// What something would like to measure along an axis. Below 0: nothing to say.
struct LayoutSize {
  float min = -1, preferred = -1;
  float flexible = -1;  // its share of the space that is left over
};

// Implemented by whatever has a size of its own, as pictures and texts. Call MarkLayout when that changes.
struct ILayoutSize {
  virtual ~ILayoutSize() = default;
  virtual LayoutSize WantedSize(Axis axis) const = 0;
  // Of several on one object the highest that says something counts, among equals the largest value.
  virtual int SizePriority() const { return 0; }
};

// What all components of an object say together; 0 where they say nothing.
LayoutSize WantedSizeOf(const Object& object, Axis axis);
void MarkLayout(const Object& object);

void SetLength(RectTransform& rect, Axis axis, float length);  // whatever its anchors are
// Places a rectangle so many units from its parent's left or upper side. Its size stays.
void PlaceFromCorner(RectTransform& rect, Axis axis, float from);

// Base of everything that arranges rectangles.
class LayoutDriver : public RectComponent {
 public:
  void OnActivated() override { Mark(); }
  void OnDeactivated() override { MarkLayout(GetObject()); }
  void OnReshaped(Reshape what) override;
  void Mark();  // it will be laid out in this frame

 protected:
  // All are measured, children first, then arranged, parents first: along the width, then along the height.
  virtual void Measure(Axis) {}
  virtual void Arrange(Axis) {}

 private:
  friend class Layouts;
  bool marked = false;
  bool running = false;
};

// Everything that waits to be laid out: once a frame, and again after the waits for its end.
class Layouts {
 public:
  Layouts();
  void FinishNow();                      // everything
  void FinishNow(const Object& object);  // this one and what is below it
  // Raised in every frame once all rectangles are as they will be drawn. Listeners may change them again.
  const Event<>& OnFinished() const { return finished; }

 private:
  friend class LayoutDriver;
  struct Root;
  void Finish();
  void Run(const Object* within);
  std::vector<LayoutDriver*> TakeMarked(const Object* within);
  void AddTree(const Object& object, std::vector<LayoutDriver*>& order);

  std::vector<Ref<LayoutDriver>> marked;
  EventSource<> finished;
  Bag bag;
};

// What an object wants in a layout, where its other components say nothing or something else.
class LayoutElement final : public RectComponent, public ILayoutSize {
 public:
  Vec2 Min() const { return min; }
  void SetMin(Vec2 size);
  Vec2 Preferred() const { return preferred; }
  void SetPreferred(Vec2 size);
  Vec2 Flexible() const { return flexible; }
  void SetFlexible(Vec2 shares);
  bool IsIgnored() const { return ignore; }
  void SetIgnored(bool on);  // the group above leaves the object alone

  void OnActivated() override { MarkLayout(GetObject()); }
  void OnDeactivated() override { MarkLayout(GetObject()); }
  LayoutSize WantedSize(Axis axis) const override;
  int SizePriority() const override { return priority; }

  static void Fields(auto& self, auto& field) {
    field("min", self.min);
    field("preferred", self.preferred);
    field("flexible", self.flexible);
    field("ignore", self.ignore);
    field("priority", self.priority);
  }

 private:
  Vec2 min{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
  bool ignore = false;
  int32_t priority = 1;
};

// Whole units between a group's edges and its children. Below 0 they reach over the edge.
struct Padding {
  int32_t left = 0, bottom = 0, right = 0, top = 0;

  constexpr float Before(Axis axis) const { return float(axis == Axis::Horizontal ? left : top); }
  constexpr float Along(Axis axis) const {
    return float(axis == Axis::Horizontal ? left + right : top + bottom);
  }
  friend bool operator==(const Padding&, const Padding&) = default;
};

// Places its children. Positions count from the upper left.
class LayoutGroup : public LayoutDriver, public ILayoutSize {
 public:
  const Padding& GetPadding() const { return padding; }
  void SetPadding(const Padding& value) { Set(padding, value); }
  Alignment GetAlignment() const { return alignment; }
  void SetAlignment(Alignment value) { Set(alignment, value); }
  // The last child comes first; their order in the scene stays.
  void SetReversed(bool on) { Set(reverse, on); }

  LayoutSize WantedSize(Axis axis) const override { return wanted[size_t(axis)]; }

  static void Fields(auto& self, auto& field) {
    field("padding", self.padding);
    field("align", self.alignment);
    field("reverse", self.reverse);
  }

 protected:
  // The children that take part, in the order in which they are laid out.
  const std::vector<Object*>& Items() const { return items; }
  void SetWanted(Axis axis, LayoutSize size) { wanted[size_t(axis)] = size; }
  // Where something of this length begins so that it is aligned.
  float StartOf(Axis axis, float length) const;
  static void Place(const Object& item, Axis axis, float from) { PlaceFromCorner(item.Rect(), axis, from); }
  static void Place(const Object& item, Axis axis, float from, float length);

  template <class T>
  void Set(T& field, const T& value) {
    if (field == value) return;
    field = value;
    Mark();
  }

 private:
  friend class Layouts;
  void TakeItems();
  Padding padding;
  Alignment alignment = Alignment::TopLeft;
  bool reverse = false;
  std::vector<Object*> items;
  std::array<LayoutSize, 2> wanted;
};

// Children in a line. They keep their sizes, unless the group controls them: then each gets at least its
// minimum, up to its preferred size while there is room, and its share of what is left over. Expanded ones
// share all that is left.
class LineLayout : public LayoutGroup {
 public:
  explicit LineLayout(Axis axis) : along(axis) {}
  float Spacing() const { return spacing; }
  void SetSpacing(float value) { Set(spacing, value); }
  void SetControl(bool width, bool height) { Set(controlWidth, width), Set(controlHeight, height); }

  static void Fields(auto& self, auto& field) {
    LayoutGroup::Fields(self, field);
    field("spacing", self.spacing);
    field("controlWidth", self.controlWidth);
    field("controlHeight", self.controlHeight);
    field("expandWidth", self.expandWidth);
    field("expandHeight", self.expandHeight);
  }

 protected:
  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  bool IsControlled(Axis axis) const { return axis == Axis::Horizontal ? controlWidth : controlHeight; }
  bool IsExpanded(Axis axis) const { return axis == Axis::Horizontal ? expandWidth : expandHeight; }
  LayoutSize SizeOf(const Object& item, Axis axis) const;
  void ArrangeAlong(Axis axis);
  void ArrangeAcross(Axis axis);
  void PlaceIn(const Object& item, Axis axis, float from, float space);

  Axis along;
  float spacing = 0;
  bool controlWidth = false, controlHeight = false;
  bool expandWidth = false, expandHeight = false;
  std::vector<LayoutSize> sizes;  // of the items, along the axis measured last
};

// Places its children side by side, from the left.
class RowLayout : public LineLayout {
 public:
  RowLayout() : LineLayout(Axis::Horizontal) {}
};

// Places its children one below the other, from the top.
class ColumnLayout : public LineLayout {
 public:
  ColumnLayout() : LineLayout(Axis::Vertical) {}
};

enum class Corner : int32_t { UpperLeft, UpperRight, LowerLeft, LowerRight };

// Children in cells of one size.
class GridLayout : public LayoutGroup {
 public:
  Vec2 Cell() const { return cell; }
  void SetCell(Vec2 size) { Set(cell, size); }
  Vec2 Spacing() const { return spacing; }
  void SetSpacing(Vec2 value) { Set(spacing, value); }
  void SetStart(Corner corner, Axis axis) { Set(start, corner), Set(along, axis); }
  void SetColumns(int32_t count) { Set(columns, count), Set(rows, 0); }  // 0: as many as fit
  void SetRows(int32_t count) { Set(rows, count), Set(columns, 0); }
  void SetAlignsLastLine(bool on) { Set(alignLastLine, on); }  // by itself, when it is not full

  static void Fields(auto& self, auto& field) {
    LayoutGroup::Fields(self, field);
    field("cell", self.cell, {.required = true});
    field("spacing", self.spacing);
    field("start", self.start);
    field("along", self.along);
    field("columns", self.columns, {.min = 0});
    field("rows", self.rows, {.min = 0});
    field("alignLastLine", self.alignLastLine);
  }

 protected:
  void Measure(Axis axis) override;
  void Arrange(Axis axis) override;

 private:
  int32_t CellsThatFit(Axis axis) const;
  float LengthOf(Axis axis, int32_t cells) const;
  Vec2 cell{100, 100}, spacing;
  Corner start = Corner::UpperLeft;
  Axis along = Axis::Horizontal;  // the direction in which a line of cells fills up
  int32_t columns = 0, rows = 0;
  bool alignLastLine = false;
};

enum class Fit : int32_t { Free, Min, Preferred };

// Makes its own rectangle as large as what it holds.
class ContentFitter final : public LayoutDriver {
 public:
  void SetFit(Fit horizontal, Fit vertical);

  static void Fields(auto& self, auto& field) {
    field("width", self.width);
    field("height", self.height);
  }

 protected:
  void Measure(Axis axis) override { Apply(axis); }
  void Arrange(Axis axis) override { Apply(axis); }

 private:
  void Apply(Axis axis);
  Fit width = Fit::Free, height = Fit::Free;
};

enum class AspectMode : int32_t { Free, HeightFollows, WidthFollows, FitInside, Cover };

// Keeps the proportions of its rectangle.
class AspectFitter final : public LayoutDriver {
 public:
  float Ratio() const { return ratio; }
  void SetRatio(float widthByHeight);
  void SetMode(AspectMode next);

  static void Fields(auto& self, auto& field) {
    field("ratio", self.ratio, {.min = 0.001});
    field("mode", self.mode);
  }

 protected:
  void Measure(Axis axis) override { Apply(axis); }
  void Arrange(Axis axis) override { Apply(axis); }

 private:
  void Apply(Axis axis);
  float ratio = 1;  // width by height
  AspectMode mode = AspectMode::FitInside;
};

inline NameTable<Corner> EnumNames(Corner) {
  return {{"upper left", Corner::UpperLeft},
          {"upper right", Corner::UpperRight},
          {"lower left", Corner::LowerLeft},
          {"lower right", Corner::LowerRight}};
}
inline NameTable<Fit> EnumNames(Fit) {
  return {{"free", Fit::Free}, {"min", Fit::Min}, {"preferred", Fit::Preferred}};
}
inline NameTable<AspectMode> EnumNames(AspectMode) {
  return {{"free", AspectMode::Free},
          {"height follows", AspectMode::HeightFollows},
          {"width follows", AspectMode::WidthFollows},
          {"fit inside", AspectMode::FitInside},
          {"cover", AspectMode::Cover}};
}

}  // namespace engine::ui

namespace engine {
template <>
struct Codec<ui::Padding> {  // one width for all sides, or [left, bottom, right, top]
  static std::string Expected() { return "number or [left, bottom, right, top]"; }
  static void Read(const Json& json, ui::Padding& value, Reading& reading);
  static Json Write(const ui::Padding& value);
};
}  // namespace engine
