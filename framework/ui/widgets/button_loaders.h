#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "foundation/base/callbacks.h"

// Buttons that show their own request: the content fades, a spinner turns, and then the outcome is shown.

namespace Tovaru::GameCore {

// A start while it loads, and a stop while it does not or is stopping, are ignored with their callbacks.
// Switched off, it is the plain button again at once and calls nobody.
class ButtonLoaderBase : public engine::Component {
 public:
  bool LoadingStarted() const { return loadingStarted; }
  void SetLoadingStarted(bool on) { loadingStarted = on; }
  void StartLoadingAnimation(Block<> onShown = {});  // which comes when the spinner is fully seen

  void OnCreated() override { Reset(); }
  void OnDeactivated() override { Reset(); }

  static void Fields(auto& self, auto& field) {
    field("content", self.content);
    field("button", self.button);
    field("loadingIndicator", self.loadingIndicator);
  }

 protected:
  static constexpr float kStep = 0.3f;
  // Plays what `outcome` adds once the spinner has gone. The callback may start it again.
  void Stop(float pauseTime, const Block<engine::Sequence&>& outcome, Block<> onStopped);
  void BringContentBack(engine::Sequence& steps);
  engine::ui::Graphic& Ground() const { return button->GetObject().Get<engine::ui::Graphic>(); }
  virtual std::vector<engine::ui::Image*> Results() const = 0;

  engine::Ref<engine::ui::Group> content;

 private:
  void Reset();
  void Spin();

  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Image> loadingIndicator;
  bool loadingStarted = false, loadingStopping = false;
  engine::Tween starting, spinning;
  Block<> onShown;
};

// After a success its tick stays, or the whole button fades; after a failure it is the plain button again.
class ButtonLoaderAnimator final : public ButtonLoaderBase {
 public:
  void StopLoadingAnimation(float pauseTime, bool success, bool hideButtonOnSuccess, Block<> onStopped = {});

  static void Fields(auto& self, auto& field) {
    ButtonLoaderBase::Fields(self, field);
    field("loadedIndicator", self.loadedIndicator);
  }

 private:
  std::vector<engine::ui::Image*> Results() const override { return {loadedIndicator.Get()}; }
  engine::Ref<engine::ui::Image> loadedIndicator;
};

enum class OnStoppedBehaviour : int32_t { Hide, ShowIndicator, Reset };

// Shows a tick or a cross, and then does as it is told. Without a cross a failure only brings the content
// back.
class StateButtonLoaderAnimator final : public ButtonLoaderBase {
 public:
  void StopLoadingAnimation(float pauseTime, bool success, OnStoppedBehaviour behaviour,
                            Block<> onStopped = {});

  static void Fields(auto& self, auto& field) {
    ButtonLoaderBase::Fields(self, field);
    field("successIndicator", self.successIndicator);
    field("failIndicator", self.failIndicator, {.optional = true});
  }

 private:
  std::vector<engine::ui::Image*> Results() const override {
    return {successIndicator.Get(), failIndicator.Get()};
  }
  engine::Ref<engine::ui::Image> successIndicator, failIndicator;
};

}  // namespace Tovaru::GameCore
