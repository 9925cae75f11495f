#pragma once
#include "engine/ui/scroll_view.h"

namespace engine::ui {

// Takes drags from a NestedScrollDrag instead of from the pointers themselves.
struct INestedDragHelper {
  virtual ~INestedDragHelper() = default;
  virtual bool CanInteract() const = 0;
  virtual void OnInitializePotentialDrag(const PointerEvent& event) = 0;
  virtual void OnBeginDrag(const PointerEvent& event) = 0;
  virtual void OnDrag(const PointerEvent& event) = 0;
  virtual void OnEndDrag(const PointerEvent& event) = 0;
};

// Lets such drags move a scroll view.
class NestedScrollController : public Component, public INestedDragHelper {
 public:
  bool CanInteract() const override;
  void OnInitializePotentialDrag(const PointerEvent& event) override { scrollRect->OnPressForDrag(event); }
  void OnBeginDrag(const PointerEvent& event) override { scrollRect->OnBeginDrag(event); }
  void OnDrag(const PointerEvent& event) override { scrollRect->OnDrag(event); }
  void OnEndDrag(const PointerEvent& event) override { scrollRect->OnEndDrag(event); }

  static void Fields(auto& self, auto& field) { field("scrollRect", self.scrollRect); }

 private:
  Ref<ScrollView> scrollRect;
};

// On something that can be dragged inside a scroll view, as a message that is swiped. A drag along its own
// axes goes to the helper on its object; every other one to the scroll view above, and to all helpers on
// that. Plain scroll views inside each other sort their drags out without it.
class NestedScrollDrag final : public RectComponent, public IDrag {
 public:
  void OnPressForDrag(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("horizontal", self.horizontal);
    field("vertical", self.vertical);
  }

 private:
  using ViewCall = void (IDrag::*)(const PointerEvent&);
  using HelperCall = void (INestedDragHelper::*)(const PointerEvent&);
  void TellOuter(ViewCall view, HelperCall helper, const PointerEvent& event);
  void Tell(ViewCall view, HelperCall helper, const PointerEvent& event);

  bool horizontal = false, vertical = false;
  Ref<INestedDragHelper> own;  // none when it takes no drag now
  Ref<ScrollView> outer;
  bool routeToParent = false;
  std::optional<PointerEvent> last;  // of the drag under way
};

}  // namespace engine::ui
