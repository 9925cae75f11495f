#pragma once
#include "engine/core/event.h"

namespace Tovaru::Game {

// The war between clans, as the home page sees it. Found in "core".
class IHomeVersus {
 public:
  struct Versus {
    int32_t eventId = 0;  // of the running map, like its end
    int64_t endTime = 0;
    int32_t energy = 0;
    bool isRunning = false;  // in process, and its battle is not finished
  };

  virtual ~IHomeVersus() = default;
  virtual std::optional<Versus> VersusData() const = 0;  // none until it has been loaded
  virtual void ReloadVersus() = 0;                       // the answer shows in the data
};

}  // namespace Tovaru::Game
