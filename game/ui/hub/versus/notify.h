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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("counterContainer", self.counterContainer, {.required = true});
    field("button", self.button, {.required = true});
    field("timer", self.timer, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("notify", self.notify, {.required = true});
  }

 private:
  engine::Ref<engine::Object> notify;
  engine::Subscription changes;
};

}  // namespace Tovaru::Game
