#pragma once
#include "framework/core/feature.h"

namespace Tovaru::GameCore::Features::Alerts {
class Alert;
}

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
  void Disable() { bag.Clear(); }
  [[nodiscard]] engine::Subscription AddListener(Listener onBackPress);  // it is asked before all others
  // For what lies below everything else: it is asked when nobody has taken the key, whoever came first.
  [[nodiscard]] engine::Subscription AddLowestListener(Listener onBackPress);
  void Press();  // as if the key had gone down

  // The game, with a yes/no question. It is asked once, however often the key goes down before it appears.
  void AskToLeave();
  bool IsAskingToLeave() const { return !question.expired(); }

  const engine::Event<>& OnExit() const { return exits; }  // the player leaves
  const engine::Event<>& OnCancel() const { return cancels; }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions, IFeatureStorage&) override { co_return {}; }

 private:
  engine::Subscription Insert(size_t place, Listener onBackPress);
  bool KeepsPlayer();  // who closes the window, as he would lose progress; to ask him
  std::shared_ptr<Alerts::Alert> MakeQuestion(bool isSaved);

  std::vector<std::shared_ptr<Listener>> listeners;  // whoever is asked first stands last
  engine::EventSource<> exits, cancels;
  std::weak_ptr<Alerts::Alert> question;  // gone once it was answered
  bool isAboutLoss = false;
  double askedAt = 0;  // in seconds since the device started
  engine::Bag bag;
};

}  // namespace Tovaru::GameCore::Features::BackPress
