#pragma once
#include "engine/ui/scroll_view.h"
#include "framework/ui/panels/fragment_kinds.h"
#include "framework/ui/panels/fragment_overlays.h"

namespace Tovaru::GameCore::Features::Screens {

class FragmentsController;

// One page on the stack of a panel; its template builds on "fragments/fragment". It is created, given what it
// needs by its row of the catalogue, put on the stack, and started in the next frame.
class Fragment : public engine::Component {
 public:
  // Real seconds that a page waits between its loader and its request, and between the answer and the
  // loader's end.
  static constexpr float LoaderDelay = 0.25f;

  virtual int32_t FragmentId() const = 0;  // a stack has one fragment of each

  virtual void Show(bool moveToStartPosition);
  virtual void Hide(Block<> onHide);
  virtual void OnFocus() {}                     // it is the topmost one again
  virtual void LostFocus() {}                   // another one was opened above it
  virtual bool BackRequest() { return false; }  // true: it has used the control bar's back button itself
  virtual bool ProcessBackPress();
  virtual void ScrollToTopRequest();

  void CloseRequest();
  void CloseAllRequest();
  // A swipe, in units to the right of where it began. One of more than half the width closes the fragment.
  void OnDrag(float delta);
  void OnEndDrag(float delta);

  void ShowLoader(const LoaderRequest& request);
  void HideLoader();
  void ShowError(Block<> repeat, const std::string& titleKey = LocalizationKeys::ErrorCommonTitle,
                 const std::string& messageKey = LocalizationKeys::ErrorCommonDescription);
  void ShowError(Block<> repeat, const AsyncResult& failure);  // says what to mend

  engine::ui::ScrollView* Scroll() const { return scroll.Get(); }
  bool CanScrollToTop() const { return canScrollToTop; }
  void SetCanScrollToTop(bool on);

  void OnStarted() override;  // call it first where you override it

  static void Fields(auto& self, auto& field) {
    field("container", self.container);
    field("scroll", self.scroll, {.optional = true});
    field("openCloseDuration", self.openCloseDuration, {.min = 0});
  }

 protected:
  virtual void OnScrollToTopFinished();
  FragmentsController* Stack() const;

  engine::Ref<engine::Object> container;  // what slides

 private:
  friend class FragmentsController;
  void SetScrollControl(ScrollButtonControl* button);
  void UpdateScrollControl();
  engine::Tween Slide(engine::Vec2 to, engine::Ease ease);
  template <class Overlay>
  Overlay* Need(engine::Ref<Overlay>& overlay, const std::string& address);

  engine::Ref<engine::ui::ScrollView> scroll;
  float openCloseDuration = 0.2f;

  engine::Ref<FragmentsController> stack;
  engine::Ref<ScrollButtonControl> scrollControl;
  engine::Ref<FragmentLoaderController> loader;
  engine::Ref<FragmentErrorController> error;
  engine::Tween slide;
  bool canScrollToTop = false;
  bool isLeaving = false;
};

// A fragment of one kind:  class SettingsFragment : public FragmentOf<CoreFragmentKind::Settings>
template <auto kKind>
class FragmentOf : public Fragment {
 public:
  static constexpr auto Kind = kKind;
  int32_t FragmentId() const final { return GetFragmentId(kKind); }
};

template <CoreFragmentKind kKind>
using CoreFragment = FragmentOf<kKind>;

}  // namespace Tovaru::GameCore::Features::Screens
