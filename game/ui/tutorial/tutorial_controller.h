#pragma once
#include "foundation/assets/addressable_asset.h"
#include "foundation/base/callbacks.h"
#include "game/meta/tutorial/tutorial_manager.h"
#include "game/meta/tutorial/tutorial_state.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/tutorial/tutorial_canvas.h"
#include "game/ui/tutorial/tutorial_hold.h"

namespace Tovaru::Game {

class ITimeManager;

// Leads a new player through the episodes of content/config/meta/tutorial.json. One step is current at a
// time: it waits for its trigger, then does its event or shows its overlay, and the next one follows.
class TutorialController final : public engine::Component, public ITutorialController {
 public:
  // An unfinished episode opens the first screen itself. When there is none, onComplete has to.
  engine::Task<> Init(Block<> onComplete);

  bool IsActive() const override { return hold.IsBlocked(); }
  bool IsTutorialComplete() const override { return state->IsComplete(); }
  void CompleteCurrentEpisode() override;

  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("canvasRoot", self.canvasRoot);
    field("blockRaycast", self.hold.blocker);
  }

 private:
  struct Overlay {
    AddressableSceneObject asset;
    engine::Ref<TutorialCanvas> canvas;  // none when it could not be loaded
  };

  static engine::Task<> LoadOverlay(engine::Ref<TutorialController> self, const TutorialStepInfo* step);
  TutorialEpisode* PickEpisode() const;
  void StartEpisode(TutorialEpisode& episode, bool isStart, bool changeRout);
  void LeadTo(TutorialEpisodeType place, bool isStart) const;
  void CompleteEpisode(bool changeRout);
  void SkipEpisode();
  void CompleteTutorial();

  void Tick(float seconds);
  void CheckTrigger(const TutorialStepInfo& step);
  void CheckEvent(const TutorialStepInfo& step);
  void UpdateOverlay(const TutorialStepInfo& step);
  void OnStepTrigger(TutorialTriggerKey trigger);
  void CompleteCurrentStep();
  void EndStep(TutorialStepInfo& step);

  TutorialStepInfo* CurrentStep() const;
  TutorialCanvas* OverlayOf(const TutorialStepInfo& step) const;
  bool IsShowing(const RoutKey& screen) const;

  engine::Ref<engine::Object> canvasRoot;
  TutorialHold hold;
  std::map<const TutorialStepInfo*, Overlay> overlays;
  engine::Bag disp;

  LazyInject<TutorialState> state;
  LazyInject<TutorialManager> manager;
  LazyInject<Managers::Router::IRouter> router;
  LazyInject<INavigation> navigation;
  LazyInject<BattleManager> battles;
  LazyInject<ITimeManager> time;
};

}  // namespace Tovaru::Game
