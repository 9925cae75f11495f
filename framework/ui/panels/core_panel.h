#pragma once
#include "engine/ui/button.h"
#include "framework/ui/panels/fragments_controller.h"
#include "framework/ui/panels/fragments_system.h"

namespace Tovaru::GameCore::Features::Screens {

class PanelsController;

// A window over the routed screens. Its ground fades in, and its content slides up from below.
class CorePanel : public engine::Component {
 public:
  void Inject(PanelsController& owner, const FragmentsSystemFactory& factory);
  void Open() { Show(true); }
  void Close() { Hide(true); }
  bool IsClosing() const { return closing; }
  bool CloseCurrentFragment() { return fragmentsSystem && fragmentsSystem->CloseCurrentFragment(); }
  FragmentsSystem* Fragments() const { return fragmentsSystem.get(); }  // none without a stack

  virtual void Refresh() {}  // also when the panel above it has closed
  // Without `notify` the caller adds a transition of its own, and calls Showed or Hided at its end.
  virtual void Show(bool notify);
  virtual void Hide(bool notify);
  virtual bool CloseRequest();  // refused while it appears

  static void Fields(auto& self, auto& field) {
    field("fragmentsController", self.fragmentsController, {.optional = true});
    field("backgroundGroup", self.backgroundGroup, {.optional = true});
    field("contentGroup", self.contentGroup, {.optional = true});
    field("contentRoot", self.contentRoot, {.optional = true});
    field("contentEase", self.contentEase);
    field("transitionStep", self.transitionStep, {.min = 0});
    field("closeButton", self.closeButton, {.optional = true, .byName = false});
  }

 protected:
  virtual void InjectFinished();  // call it first where you override it
  virtual bool ProcessBackPress();
  virtual void CancelTransition() { transition.Kill(); }
  virtual void Showed() { processing = false; }
  virtual void Hided();
  PanelsController* Controller() const;

  engine::Ref<FragmentsController> fragmentsController;
  engine::Ref<engine::Object> contentRoot;
  float transitionStep = 0.2f;

 private:
  void Move(float alpha, engine::Vec2 position, engine::Ease ease);
  engine::Vec2 PlaceBelow() const;

  engine::Ref<engine::ui::Group> backgroundGroup, contentGroup;
  engine::Ref<engine::ui::Button> closeButton;
  engine::Ease contentEase = engine::Ease::OutQuad;
  engine::Ref<PanelsController> controller;
  std::unique_ptr<FragmentsSystem> fragmentsSystem;
  engine::Tween transition;
  bool processing = false, closing = false;
};

template <class T>
class CorePanelWithOptions : public CorePanel {
 public:
  const T& Options() const { return options; }  // not yet in InjectFinished
  void InjectOptions(T given) { options = std::move(given); }

 private:
  T options;
};

// The panel that is nothing but a stack of fragments, and goes with the last of them.
class FragmentsPanel final : public CorePanel {
 public:
  void Hide(bool notify) override;

 private:
  void InjectFinished() override;
  bool ProcessBackPress() override;
};

// The panel of the arena's leagues.
class PVPArenaLeaguesPanel final : public CorePanelWithOptions<PVPArenaLeaguesPanelOptions> {};

}  // namespace Tovaru::GameCore::Features::Screens
