#pragma once
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace Tovaru::Clans {

enum class EventType : int32_t { Undefined, Battle, Versus };

// Something that clans take part in for a while.
class ClanEvent : public engine::Referable {
 public:
  virtual EventType Type() const = 0;
  virtual bool EventInProcess() const = 0;
  bool IsExecuted() const { return isExecuted; }  // it has been found in process, and has begun its work

  void CheckEventStatus() {
    const bool isRunning = EventInProcess();
    if (std::exchange(isExecuted, isRunning) != isRunning && isRunning) ExecuteEvent();
  }
  virtual void StopEvent() {
    isExecuted = false;
    InvokeEventStateChanged();
  }
  void Invalidate() { invalidated.Raise(*this); }  // what the player's main info said of it is out of date

  const engine::Event<ClanEvent&>& OnEventStateChanged() const { return stateChanged; }
  const engine::Event<ClanEvent&>& OnInvalidate() const { return invalidated; }

 protected:
  virtual void ExecuteEvent() = 0;
  void InvokeEventStateChanged() { stateChanged.Raise(*this); }

 private:
  bool isExecuted = false;
  engine::EventSource<ClanEvent&> stateChanged, invalidated;
};

}  // namespace Tovaru::Clans
