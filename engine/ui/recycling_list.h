#pragma once
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

namespace engine::ui {

// A list of any length that only has the rows near its window. A screen with one:
//
//   struct TopPlayers : Component {
//     void OnStarted() override {
//       list->SetSource({.count = [this] { return int32_t(players.size()); },
//                        .bind = [this](ListRow& row) { row.Get<PlayerRow>().Show(players[row.Index()]); }});
//     }
//     ...
//   };
//
//   { "name": "Top", "use": "lists/list", "list": ["#./Row"],
//     "components": [{ "type": "TopPlayers", "list": "#." }],
//     "children": [{ "name": "Row", "use": "players/row" }] }
//
// When the players change, list->Reload() is all there is to say.

// A component of a row's topmost object that is told when the row leaves its item.
struct IRecycled {
  virtual ~IRecycled() = default;
  virtual void OnRecycled() = 0;
};

// On the topmost object of every row: what it shows at the moment.
class ListRow final : public Component {
 public:
  int32_t Index() const { return index; }
  int32_t Type() const { return type; }
  template <class T>
  T& Get() const {
    return GetObject().Get<T>();
  }

  // Take one along into whatever answers later, and drop the answer when it is no longer true:
  //   ListRow::Binding binding = row.GetBinding();
  //   Asset<Sprite> portrait = co_await loading;
  //   if (binding) binding->Get<PlayerRow>().SetPortrait(portrait);
  class Binding {
   public:
    explicit operator bool() const { return row && row->serial == serial; }
    ListRow* operator->() const { return row.Get(); }

   private:
    friend class ListRow;
    Binding(ListRow& row) : row(&row), serial(row.serial) {}
    Ref<ListRow> row;
    uint32_t serial;
  };
  Binding GetBinding() { return Binding(*this); }

  // For lists. Unbinding makes late answers stale, cleans up, and then tells the row's own components.
  bool IsBound() const { return bound; }
  void Bind(int32_t itemIndex, int32_t itemType);
  void Unbind(const std::function<void()>& cleanUp);

 private:
  friend class RecyclingList;
  int32_t index = -1, type = 0;
  uint32_t serial = 0;  // another one for each binding
  bool bound = false;
};

struct ListSource {
  std::function<int32_t()> count;
  std::function<void(ListRow&)> bind;          // once for each index, until it is unbound
  std::function<void(ListRow&)> unbind;        // none: nothing to clean up
  std::function<int32_t(int32_t index)> type;  // which of the rows' templates; none: the first
  std::function<float(int32_t index)> size;    // along the list; none: as large as the bound row makes itself
};

// A list that only has the rows that are seen. They come and go while the frame is laid out;
// The<Layouts>().FinishNow() brings them at once.
class RecyclingList final : public RectComponent {
 public:
  void SetSource(ListSource next);  // starts at the top
  void Reload();                    // the items changed; what is seen stays where it is
  // Items came or went, and the source knows it already. What is seen stays, unless it is the very start.
  void Insert(int32_t index, int32_t count = 1) { Change(index, count); }
  void Remove(int32_t index, int32_t count = 1) { Change(index, -count); }

  ScrollView& Scroll() const { return *scroll; }
  float Position() const;  // from 0 at the top (or left) to 1 at the end
  void SetPosition(float position);
  // So that the item lies at this share of the view: 0 at its start, 0.5 in the middle, 1 at its end.
  void ScrollTo(int32_t index, float seconds = 0, float share = 0, Ease ease = Ease::OutQuad);

  int32_t Count() const { return int32_t(sizes.size()); }
  ListRow* RowAt(int32_t index) const;  // none when it is out of sight
  std::vector<ListRow*> Rows() const;   // those that are bound, by their index

  void OnCreated() override;
  void OnActivated() override;
  void OnDeactivated() override { updating.End(); }

  static void Fields(auto& self, auto& field) {
    field("rows", self.templates);
    field("along", self.along);
    field("lanes", self.lanes, {.min = 0});
    field("stretch", self.stretch);
    field("spacing", self.spacing);
    field("padding", self.padding);
    field("ahead", self.ahead, {.min = 0});
    field("content", self.content, {.optional = true, .byName = false});
  }

 private:
  struct Edit {
    int32_t index, count;  // below 0: removed
  };
  struct Target {
    int32_t index;
    float share;
    bool smooth;
  };
  struct Window {
    float offset = -1, length = 0, breadth = 0;
    friend bool operator==(const Window&, const Window&) = default;
  };
  void Change(int32_t index, int32_t count);
  void Update();
  void Fill(const Window& seen, bool resized);
  bool TakeRowSizes();
  void ApplyEdits(int32_t& anchor);
  void MeasureLanes(float breadth);
  void MeasureLines();
  void Aim(const Window& window);
  bool BindRange(const Window& seen);
  void PlaceRow(const ListRow& row) const;
  ListRow& TakeRow(int32_t index);
  void Bind(ListRow& row, int32_t index);
  void Unbind(ListRow& row);
  void UnbindAll();

  Window Seen() const;
  float OffsetOf(int32_t index, float share, const Window& window) const;
  void MoveTo(float offset);
  Vec2 ContentPosition(float offset) const;
  int32_t LineAt(float offset) const;
  int32_t TypeOf(int32_t index) const { return source.type ? source.type(index) : 0; }
  float GuessSize(int32_t index) const;
  Object& TemplateOf(int32_t type) const;

  std::vector<Ref<Object>> templates;
  Axis along = Axis::Vertical;
  int32_t lanes = 1;  // items beside each other; 0: as many as fit
  // Items share the list's breadth; otherwise they keep their own and stand in the middle.
  bool stretch = true;
  float spacing = 0;
  Padding padding;
  float ahead = 100;  // units beyond the window in which rows are kept
  Ref<Object> content;

  ListSource source;
  Ref<ScrollView> scroll;
  std::vector<Ref<ListRow>> rows;  // bound or spare
  std::vector<float> sizes;        // of all items, along the list; a guess until a row has been seen
  std::vector<float> starts;       // of all lines, and where the next one would begin
  int32_t perLine = 1;
  float laneBreadth = 0, firstLane = 0;
  std::vector<Edit> edits;
  bool stale = false;
  std::optional<Target> target;
  Window window;  // as it was filled last
  Subscription updating;
};

}  // namespace engine::ui
