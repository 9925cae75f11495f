#pragma once
#include <deque>

#include "engine/ui/recycling_list.h"

// Lists whose items have no count: they grow at both ends from the index at which they were started, and that
// item lies at position 0. For a plain list of so many rows take engine::ui::RecyclingList.
//
//   list->SetAdapter(std::make_shared<BadgeAdapter>(badges));
//   list->Initiate(chosenIndex);
//
// The scroll view's content is the place at which items come to rest; it begins where the first item does.

namespace Tovaru::InfiniteScroll {

class BaseInfiniteController : public engine::Component {
 public:
  bool Initiated() const { return initiated; }
  engine::ui::ScrollView& Scroll() const { return GetObject().Get<engine::ui::ScrollView>(); }

  void Initiate(int32_t index);  // once
  void ToIndex(int32_t index);   // builds it anew from there; nothing for an index that has no item
  void ToTop() { ToIndex(0); }
  virtual void Reset() { ToTop(); }

  void Invalidate();                                 // as if it had been scrolled
  void ForceUpdateElements();                        // at both ends, as after the data changed
  bool ForceAddNext() { return TryAddToEnd(true); }  // also beyond what is kept; false at the end of the data
  // Hands a view back without taking it out of `items`: that is left to the caller.
  void ForceReturnItem(engine::Object& view, int32_t index) { UnloadItem(view, index); }
  void ForceUnloadItems();

  void OnCreated() override;
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("initOnStart", self.initOnStart);
    field("reactSizeValue", self.reactSizeValue, {.min = 1});
    field("startOverscroll", self.startOverscroll);
  }

 protected:
  BaseInfiniteController(engine::ui::Axis axis, bool laterOnTop) : axis(axis), laterOnTop(laterOnTop) {}
  virtual void InternalInitiate() = 0;
  virtual bool IsValidIndex(int32_t index) const = 0;
  virtual engine::Object& GetItemByIndex(int32_t index) = 0;
  virtual void UnloadItem(engine::Object& view, int32_t index) = 0;
  virtual void SetupParent(engine::Object& view, engine::Object& parent) { view.SetParent(&parent); }
  void FillFrom(int32_t index);

  std::deque<engine::Ref<engine::Object>> items;  // the views that exist
  int32_t minIndex = 0, maxIndex = -1;            // of the first and the last of them

 private:
  // Places count along the list, from the start of the content.
  float Sign() const { return axis == engine::ui::Axis::Horizontal ? 1 : -1; }
  float Offset() const;  // of the content itself
  void StopAt(float offset);
  float Length(const engine::Object& object) const;
  float NearEdge(const engine::Object& view) const;
  float FarEdge(const engine::Object& view) const { return NearEdge(view) + Length(view); }
  float KeptEnd() const;
  float KeptStart() const;

  bool CanAddToEnd(bool force = false) const;
  bool CanAddToStart() const;
  bool TryAddToEnd(bool force = false);
  bool TryAddToStart();
  engine::Object& Prepare(int32_t index, bool onTop);
  void Place(engine::Object& view, float nearEdge, const engine::Object* neighbour) const;
  void RestAtStart();
  void RestAtEnd();
  bool FitsWhole() const;
  void MoveTowardsEnd();
  void MoveTowardsStart();

  engine::ui::Axis axis;
  bool laterOnTop;
  bool initOnStart = false;
  float reactSizeValue = 2;   // views are kept for so many windows, counted from the start of the one seen
  float startOverscroll = 0;  // the gap before the first item
  float lastOffset = 0;
  bool initiated = false;
};

// Says which items there are, and what they show. Each view has an engine::ui::ListRow, whose binding tells a
// late answer whether it is still wanted.
class InfiniteAdapter {
 public:
  virtual ~InfiniteAdapter() = default;
  engine::Ref<BaseInfiniteController> Controller;

  virtual bool IsValidIndex(int32_t index) const = 0;
  virtual int32_t GetTypeByIndex(int32_t /*index*/) const { return 0; }  // which of the list's templates
  virtual void BindItem(engine::Object& /*view*/, int32_t /*index*/, int32_t /*type*/) {}
  virtual void UnbindItem(engine::Object& /*view*/, int32_t /*index*/, int32_t /*type*/) {}
  virtual engine::Object& InstantiateItemView(const engine::Object& source) {
    return engine::Copy(source, source.Parent());
  }
  virtual void SetupParent(engine::Object& view, engine::Object& parent) { view.SetParent(&parent); }
};

// Takes its items from an adapter, and uses their views again.
class AdapterInfiniteController : public BaseInfiniteController {
 public:
  const std::shared_ptr<InfiniteAdapter>& Adapter() const { return adapter; }
  void SetAdapter(std::shared_ptr<InfiniteAdapter> next);  // another one resets a list that has started
  void Reset() override;                                   // destroys all views and starts at 0

  static void Fields(auto& self, auto& field) {
    BaseInfiniteController::Fields(self, field);
    field("itemTemplates", self.itemTemplates, {.required = true});
  }

 protected:
  using BaseInfiniteController::BaseInfiniteController;
  void InternalInitiate() override;
  bool IsValidIndex(int32_t index) const override { return adapter && adapter->IsValidIndex(index); }
  engine::Object& GetItemByIndex(int32_t index) override;
  void UnloadItem(engine::Object& view, int32_t index) override;
  void SetupParent(engine::Object& view, engine::Object& parent) override {
    adapter->SetupParent(view, parent);
  }

 private:
  std::vector<engine::Ref<engine::Object>> itemTemplates;  // switched off
  std::shared_ptr<InfiniteAdapter> adapter;
  std::vector<std::deque<engine::Ref<engine::Object>>> pools;  // the spare views of each template
  bool onReset = false;
};

// An endless list that goes sideways; an `InfiniteAdapter` fills its rows.
class HorizontalInfiniteController : public AdapterInfiniteController {
 public:
  HorizontalInfiniteController() : AdapterInfiniteController(engine::ui::Axis::Horizontal, true) {}
};

// An endless list that goes up and down; an `InfiniteAdapter` fills its rows.
class VerticalInfiniteController : public AdapterInfiniteController {
 public:
  VerticalInfiniteController() : AdapterInfiniteController(engine::ui::Axis::Vertical, false) {}
};

// To try a look out: fifteen items, made in turn from the children that the content has at the start.
class SimpleInfiniteController : public BaseInfiniteController {
 protected:
  explicit SimpleInfiniteController(engine::ui::Axis axis) : BaseInfiniteController(axis, false) {}

 private:
  static constexpr int32_t kCount = 15;
  void InternalInitiate() override;
  bool IsValidIndex(int32_t index) const override {
    return index >= 0 && index < kCount && !itemTemplates.empty();
  }
  engine::Object& GetItemByIndex(int32_t index) override;
  void UnloadItem(engine::Object& view, int32_t) override { view.Destroy(); }
  std::vector<engine::Ref<engine::Object>> itemTemplates;
};

// An endless list that goes sideways, with rows that are there from the start.
class SimpleHorizontalInfiniteController final : public SimpleInfiniteController {
 public:
  SimpleHorizontalInfiniteController() : SimpleInfiniteController(engine::ui::Axis::Horizontal) {}
};

// An endless list that goes up and down, with rows that are there from the start.
class SimpleVerticalInfiniteController final : public SimpleInfiniteController {
 public:
  SimpleVerticalInfiniteController() : SimpleInfiniteController(engine::ui::Axis::Vertical) {}
};

}  // namespace Tovaru::InfiniteScroll
