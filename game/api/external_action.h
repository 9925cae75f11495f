#pragma once

namespace Tovaru::Game {

// A button that takes the player to where a condition can be met.
class IExternalAction {
 public:
  virtual ~IExternalAction() = default;
  virtual bool IsAvailableAction() const = 0;
  virtual void ExecuteAction() = 0;
};

}  // namespace Tovaru::Game
