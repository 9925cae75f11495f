#pragma once

namespace Tovaru::Game {

// The laboratories, as quests see them. Found in "core".
class ILabLevels {
 public:
  virtual ~ILabLevels() = default;
  virtual int32_t LevelsLeftToResearch() const = 0;  // in all laboratories that have a current level
};

}  // namespace Tovaru::Game
