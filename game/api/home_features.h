#pragma once
#include "engine/core/event.h"

// What the home page asks of features that it can do without. Each is found in "core", if it is there.
namespace Tovaru::Game {

// The war between clans.
class IHomeVersus {
 public:
  struct Versus {
    int64_t endTime = 0;
    int32_t energy = 0;
    bool isRunning = false;  // in process, and its battle is not finished
  };

  virtual ~IHomeVersus() = default;
  virtual std::optional<Versus> VersusData() const = 0;  // none until it has been loaded
  virtual void ReloadVersus() = 0;                       // the answer shows in the data
};

}  // namespace Tovaru::Game
