#pragma once

namespace Tovaru::Game::Components {

// The slot of this hero was raised in the battle: his stats are to be worked out again.
struct UpgradeSlotEvent {
  std::string keyHero;
};

}  // namespace Tovaru::Game::Components
