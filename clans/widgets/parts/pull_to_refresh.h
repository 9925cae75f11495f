#pragma once
#include "engine/ui/nested_drag.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans {

// Shows how near a pull is to its reload, and then the reload. It stands on the scroll view's object.
class PullToRefreshLoader : public engine::Component {
 public:
  virtual void SetRefreshReady(float value) = 0;  // from 0 to 1
  virtual void OnStartRefresh() = 0;
  virtual void OnFinishRefresh() = 0;
};

// The list stays where the pull has left it for as long as the circle turns.
class CirclePullToRefreshLoader final : public PullToRefreshLoader {
 public:
  void SetRefreshReady(float value) override;
  void OnStartRefresh() override;
  void OnFinishRefresh() override { loader->Hide(); }
  void OnStarted() override;

  static void Fields(auto& self, auto& field) { field("loader", self.loader); }

 private:
  engine::ui::ScrollView& Scroll() const { return GetObject().Get<engine::ui::ScrollView>(); }
  engine::Ref<GameCore::CircleLoader> loader;
};

// Reloads a list whose content is pulled up beyond its resting place at 0, or wheeled on from there. So it is
// for a content that hangs on the lower edge, or fits. It stands on the scroll view's object, where it hears
// both the view's own drags and those that rows pass on.
class PullToRefresh final : public engine::ui::RectComponent,
                            public engine::ui::IDrag,
                            public engine::ui::IScroll,
                            public engine::ui::INestedDragHelper {
 public:
  const engine::Event<>& OnRefreshStarted() const { return started; }
  bool OnRefresh() const { return state == RefreshState::OnRefresh; }
  void FinishRefresh();  // the next one needs a new pull

  void OnStarted() override;
  void OnDeactivated() override { Release(); }
  bool CanInteract() const override { return true; }
  void OnInitializePotentialDrag(const engine::ui::PointerEvent&) override {}
  void OnBeginDrag(const engine::ui::PointerEvent&) override { pressed = true; }
  void OnDrag(const engine::ui::PointerEvent&) override {}
  void OnEndDrag(const engine::ui::PointerEvent&) override { Release(); }
  void OnScroll(const engine::ui::PointerEvent& event) override;

  static void Fields(auto& self, auto& field) { field("reloadOffset", self.reloadOffset, {.min = 0}); }

 private:
  enum class RefreshState : int32_t { Default, OnRefresh, Refreshed };
  float Pulled() const;
  void Follow();
  void Begin();
  void Release();
  PullToRefreshLoader* Loader() const { return GetObject().Find<PullToRefreshLoader>(); }

  float reloadOffset = 75;
  RefreshState state = RefreshState::Default;
  bool pressed = false;
  engine::EventSource<> started;
};

}  // namespace Tovaru::Clans
