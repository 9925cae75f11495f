#pragma once
#include "engine/core/ref.h"
#include "foundation/assets/addressable_sprite.h"
#include "game/bonuses/labs/lab_components.h"

// All that the screens of the laboratories need, with the tags of lab_components.h.
namespace Tovaru::Game {

// Each answer is worked out when it is asked for. Prices and times are those of the next level, and at the
// top those of the last one.
class ILabValuesViewModel {
 public:
  virtual ~ILabValuesViewModel() = default;
  virtual bool IsLockedNextLearnDefault() const = 0;  // too many other researches run
  virtual bool IsMaxLevel() const = 0;                // also before it has a level, and with nothing to give
  virtual bool IsAvailableUpgrade() const = 0;        // the next level is for sale, and he has the money
  virtual bool IsAvailableAcceleration() const = 0;
  virtual bool IsLearn() const = 0;                          // a research runs
  virtual std::optional<int32_t> CurrentLevel() const = 0;   // -1 before the first research has ended
  virtual std::string CurrentValue() const = 0;              // "10%", "2 h"; empty when it gives no more
  virtual std::string NextValue() const = 0;                 // empty at the top
  virtual float ProgressNext() const = 0;                    // the fraction of the research that is left
  virtual int64_t SecondsLeft() const = 0;                   // the same in whole seconds
  virtual std::optional<float> TimeUpgradeNext() const = 0;  // seconds of the whole research
  virtual std::optional<Price> PriceNextLevel() const = 0;
  virtual Price PriceAcceleration() const = 0;  // no gold without a timer

  virtual std::string NameKey() const = 0;
  virtual std::string DescriptionKey() const = 0;
  virtual std::string TitleLabKey() const = 0;
  virtual AddressableSprites::AddressableSprite Icon() const = 0;

  // By the systems, in this order.
  virtual void SetCurrentLevel(std::optional<int32_t> level) = 0;
  virtual void SetNextLevel(std::optional<int32_t> level) = 0;
};

// The systems fill the tab. It makes itself known by a constant entity with a ContainerLabReference, which
// carries RenderedTag while it is shown. When it closes, it trades that for ReleaseViewTag.
class ILabTabController {
 public:
  virtual ~ILabTabController() = default;
  virtual bool HasItem(Entity lab) const = 0;
  // False when it cannot show any yet.
  virtual bool CreateItem(std::shared_ptr<const ILabValuesViewModel> values, Entity lab) = 0;
  virtual void ReleaseItem(Entity lab) = 0;  // also for one that has none
  virtual void UpdateSortingItems() = 0;
  virtual void MainUpdate() = 0;                              // every frame
  virtual void UpdateButtonCounterText(int32_t counter) = 0;  // researches that could begin now
};

namespace Components {

struct LabViewValuesModel {
  std::shared_ptr<ILabValuesViewModel> viewModel;
};
struct ContainerLabReference {
  engine::Ref<ILabTabController> tabController;
};

}  // namespace Components
}  // namespace Tovaru::Game
