#pragma once
#include "game/core/configs/hub_config.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

// What the player's progress has opened that belongs to no single feature.
class ICommonConditionManager {
 public:
  virtual ~ICommonConditionManager() = default;
  virtual bool IsVisibleSpeedButton() const = 0;  // of the battle
};

class CommonConditionManager final : public ICommonConditionManager {
 public:
  CommonConditionManager(const ConditionsConfig& config, const StorylineState& storyline)
      : config(config), storyline(storyline) {}
  bool IsVisibleSpeedButton() const override {
    return storyline.LastPassedLocation() >= config.battleSpeedLocationIndex;
  }

 private:
  const ConditionsConfig& config;
  const StorylineState& storyline;
};

}  // namespace Tovaru::Game
