#pragma once
#include "framework/features/feature.h"

namespace Tovaru::GameCore::Features::Alerts {
class AlertsFeature;

// Asks whether to leave the game.
void AddExitAlert(AlertsFeature& alerts, Block<> onAccept, Block<> onCancel = {});
}  // namespace Tovaru::GameCore::Features::Alerts

namespace Tovaru::GameCore::Features::BackPress {

// The back key goes to whoever came last; when nobody handles it, the player is asked whether to leave the
// game.
//
//   bag += backPress.AddListener([this] { return Close(); });     // true: handled
//
class BackPressFeature final : public Feature {
 public:
  using Listener = std::function<bool()>;

  BackPressFeature() : Feature(FeatureDependencyType::BackPress, "BackPress Feature") {}

  void Enable();  // from the moment when the game begins
  void Disable() { frames.End(); }
  [[nodiscard]] engine::Subscription AddListener(Listener onBackPress);  // it is asked before all others
  void Press();                                                          // as if the key had gone down

  void AskToLeave();                                                     // the game, with a yes/no question

  const engine::Event<>& OnExit() const { return exits; }  // the player leaves
  const engine::Event<>& OnCancel() const { return cancels; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  std::vector<std::shared_ptr<Listener>> listeners;  // the newest last
  engine::EventSource<> exits, cancels;
  engine::Subscription frames;
};

}  // namespace Tovaru::GameCore::Features::BackPress
