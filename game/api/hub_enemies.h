#pragma once
#include "engine/core/event.h"

namespace Tovaru::Game {

// The trickle of enemies behind the hub. Found in "core" once the game's scene is loaded.
class IHubEnemies {
 public:
  virtual ~IHubEnemies() = default;
  virtual const engine::Event<>& OnStartSpawnHubEnemy() const = 0;
  virtual const engine::Event<>& OnEndSpawnHubEnemy() const = 0;
};

}  // namespace Tovaru::Game
