#pragma once
#include "framework/ui/panels/fragment.h"

namespace Tovaru::GameCore::Features::Screens {

// The bar over a stack of fragments: back, close all, and the swipe that closes the topmost one. It has a
// group on its object.
class FragmentControls final : public engine::Component, public engine::ui::IDrag {
 public:
  void Inject(FragmentsController& stack);
  void Show();
  void Hide();
  void SetOpaqueBackground() { background->SetAlpha(opaqueAlpha); }
  // While a keyboard covers the screen, the bar only offers to close that.
  void SetKeyboardMode() { SetMode(false); }
  void SetDefaultMode() { SetMode(true); }
  void SetButtonsActive(bool on);

  void OnBeginDrag(const engine::ui::PointerEvent&) override;
  void OnDrag(const engine::ui::PointerEvent& event) override;
  void OnEndDrag(const engine::ui::PointerEvent& event) override;

  static void Fields(auto& self, auto& field) {
    field("closeKeyboardButton", self.closeKeyboardButton, {.optional = true});
    field("closeButton", self.closeButton);
    field("backButton", self.backButton);
    field("background", self.background);
    field("opaqueAlpha", self.opaqueAlpha, {.min = 0, .max = 1});
  }

 private:
  void SetMode(bool isDefault);
  float Swiped(const engine::ui::PointerEvent& event) const;

  engine::Ref<engine::Object> closeKeyboardButton;
  engine::Ref<engine::ui::Button> closeButton, backButton;
  engine::Ref<engine::ui::Image> background;
  float opaqueAlpha = 1;
  engine::Ref<FragmentsController> controller;
  engine::Ref<Fragment> swiped;
  bool defaultMode = true;
};

// The stack of fragments of one panel. They become its children; its controls stand after it.
class FragmentsController final : public engine::Component {
 public:
  void AddFragment(Fragment& fragment, const FragmentOptions& options = {});  // in place of one of its kind
  void Close(Fragment* fragment);
  bool CloseCurrent();  // false when there is none
  void CloseAll();
  void BackRequest();

  void Show(const FragmentOptions& options = {});
  void Hide();
  bool Showed() const { return showed; }

  int32_t FragmentsCount() const { return int32_t(fragments.size()); }
  Fragment* CurrentFragment() const { return fragments.empty() ? nullptr : fragments.back().Get(); }
  const engine::Event<int32_t>& FragmentsCountChanged() const { return countChanged; }
  const engine::Event<>& Closed() const { return closed; }  // the last one has slid out

  const std::string& LoaderTemplate() const { return loaderTemplate; }
  const std::string& ErrorTemplate() const { return errorTemplate; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("controls", self.controls);
    field("scrollControl", self.scrollControl, {.optional = true});
    field("loaderTemplate", self.loaderTemplate);
    field("errorTemplate", self.errorTemplate);
  }

 private:
  void Remove(Fragment& fragment);

  engine::Ref<FragmentControls> controls;
  engine::Ref<ScrollButtonControl> scrollControl;
  std::string loaderTemplate, errorTemplate;
  std::vector<engine::Ref<Fragment>> fragments;  // the topmost last
  bool showed = false;
  engine::Tween hiding;
  engine::EventSource<int32_t> countChanged;
  engine::EventSource<> closed;
};

}  // namespace Tovaru::GameCore::Features::Screens
