#pragma once
#include "clans/events/versus/versus_event.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

// A sign of the running war for any screen, whose code calls both Inits: "versus/notify".

namespace Tovaru::Game {

// The time that is left, and a mark while there is energy to spend. A tap opens the calendar.
class ClansVersusNotify final : public engine::Component {
 public:
  void Init();
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("counterContainer", self.counterContainer);
    field("button", self.button);
    field("timer", self.timer);
  }

 private:
  engine::Ref<engine::Object> counterContainer;
  engine::Ref<engine::ui::Button> button;
  engine::Ref<engine::ui::Label> timer;
  engine::Ref<Clans::VersusEvent> versusEvent;
  engine::Subscription taps;
};

// Shows the notice of the clans' war when a map begins.
class ClansVersusNotifyActivation final : public engine::Component {
 public:
  void Init();

  static void Fields(auto& self, auto& field) { field("notify", self.notify); }

 private:
  engine::Ref<engine::Object> notify;
  engine::Subscription changes;
};

}  // namespace Tovaru::Game
