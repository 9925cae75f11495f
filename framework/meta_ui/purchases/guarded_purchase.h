#pragma once
#include "framework/ui/widgets/button_loaders.h"

namespace Tovaru::GameCore {

// One purchase at a time, for the view whose member it is. The button's loader shows how it goes. The view
// hears of it only while it is there; the purchase itself goes on without it.
class GuardedPurchase {
 public:
  struct Plan {
    std::function<engine::Task<AsyncResult>()> attempt;
    engine::Ref<StateButtonLoaderAnimator> loader;  // may be none
    bool waitsForLoader = true;                     // the attempt begins when that is seen
    OnStoppedBehaviour afterSuccess = OnStoppedBehaviour::Reset;
    Block<> onSuccess;   // at once
    Block<> afterPause;  // a real second after the loader has shown the success
  };

  void Start(engine::Component& view, Plan plan);  // ignored unless it is idle
  bool IsIdle() const { return phase == Phase::Idle; }
  bool IsBuying() const { return phase == Phase::Buying; }  // until the loader has stopped

 private:
  enum class Phase : int32_t { Idle, Buying, Pausing };

  engine::Task<> Run(engine::Ref<engine::Component> view, Plan plan);

  Phase phase = Phase::Idle;
};

}  // namespace Tovaru::GameCore
