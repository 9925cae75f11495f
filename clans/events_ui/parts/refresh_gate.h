#pragma once
#include "clans/events/versus/versus_event.h"
#include "engine/core/clock.h"

namespace Tovaru::Clans {

// Tells a screen, which asks in every frame, when to fetch the map again: once the clock has overtaken its
// data, and then not more often than the configuration allows, whatever the server answers.
class RefreshGate {
 public:
  bool Opens(const VersusEvent& event) {
    waited += engine::The<engine::Clock>().UnscaledDelta();
    if (waited < event.EventViewConfig().UpdateInfoDelay() || !event.IsOutOfDate()) return false;
    waited = 0;
    return true;
  }

 private:
  float waited = 0;
};

}  // namespace Tovaru::Clans
