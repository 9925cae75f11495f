#pragma once
#include "engine/core/event.h"

// What the home page asks of features that it can do without. Each is found in "core", if it is there.
namespace Tovaru::Game {

// The calendar of events and the war between clans.
class IHomeEvents {
 public:
  struct Versus {
    int64_t endTime = 0;
    int32_t energy = 0;
    bool isRunning = false;  // in process, and its battle is not finished
  };

  virtual ~IHomeEvents() = default;
  virtual bool IsInClan() const = 0;
  virtual std::optional<Versus> VersusData() const = 0;  // none until it has been loaded
  virtual int32_t CountUntakenPastRewards() const = 0;
  virtual bool IsAnyCurrentEventStarted() const = 0;

  // Both ask the server; the answer shows in the queries above.
  virtual void ReloadCalendar() = 0;
  virtual void ReloadVersus() = 0;
  virtual void OpenFirstCurrentEvent() = 0;  // if there is one
};

}  // namespace Tovaru::Game
