#pragma once

namespace Tovaru::Game {

// Found in "core"; without it there is nothing to research.
class ILabLevels {
 public:
  virtual ~ILabLevels() = default;
  virtual int32_t LevelsLeftToResearch() const = 0;  // in all laboratories that have a current level
};

}  // namespace Tovaru::Game
