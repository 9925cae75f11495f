#pragma once
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "engine/core/task.h"

// What the home page asks the player by itself.
namespace Tovaru::Game {

// Lets the game ask for a rating once after each battle of the story that was won.
class RateModel {
 public:
  RateModel();
  bool IsAvailableOpenRate() const;
  bool TryOpenRate();  // the feature has conditions of its own

 private:
  bool isWon = false, isAfterBattle = false, isTryOpen = false;
  engine::Bag disp;
};

// Asks for the consent to tracking until it is settled, and has the first ad loaded as soon as that may be.
class AppTrackingModel final : public engine::Referable {
 public:
  engine::Task<> TryToStartInitRequest();

 private:
  void PreloadAds();

  bool isComplete = false, hasPreloaded = false;
};

}  // namespace Tovaru::Game
