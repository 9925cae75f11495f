#pragma once
#include "engine/core/ref.h"
#include "game/bonuses/global/bonus_components.h"

// All that the screen of the bonuses needs, with the tags of bonus_components.h.
namespace Tovaru::Game {

// Each answer is worked out when it is asked for.
class IBonusValuesViewModel {
 public:
  virtual ~IBonusValuesViewModel() = default;
  virtual bool IsMaxLevel() const = 0;       // also without a level
  virtual bool IsAvailablePay() const = 0;   // the level's price can be paid, and no time runs
  virtual bool IsCurrentActive() const = 0;  // its rewards are in force
  virtual std::optional<int32_t> CurrentLevel() const = 0;
  virtual std::string CurrentValue() const = 0;               // "50%"
  virtual float ProgressPercent() const = 0;                  // the fraction of its time that is left
  virtual std::optional<float> TimeFullOriginal() const = 0;  // seconds
  virtual std::string TimeRemainder() const = 0;              // "07:30"
  // Of the level. A price that opens the bonus is found in BonusPay.
  virtual std::optional<Price> PriceCurrentLevel() const = 0;
  virtual std::string TitleBonusKey() const = 0;

  virtual void SetCurrentLevel(std::optional<int32_t> level) = 0;  // by the systems
};

// The systems fill the screen. It makes itself known by a constant entity with a CanvasGBonusReference.
class IGBonusCanvas {
 public:
  virtual ~IGBonusCanvas() = default;
  virtual bool HasItem(Entity bonus) const = 0;
  virtual void CreateItem(std::shared_ptr<const IBonusValuesViewModel> values, Entity bonus) = 0;
  virtual void ReleaseItem(Entity bonus) = 0;
  virtual void MainUpdate() = 0;  // every frame
};

namespace Components {

struct BonusViewValuesModel {
  std::shared_ptr<IBonusValuesViewModel> viewModel;
};
struct CanvasGBonusReference {
  engine::Ref<IGBonusCanvas> gBonusCanvas;
};

}  // namespace Components
}  // namespace Tovaru::Game
