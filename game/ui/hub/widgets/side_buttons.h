#pragma once
#include "engine/ui/label.h"
#include "foundation/base/di.h"
#include "game/api/home_features.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/home_widget.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// Leads to the calendar of events, and counts what there is to collect or to play.
class CalendarEventsButton final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  bool ShowVersusMap() const;  // when the player has come back from one of its battles; true when it opens
  void OnFixedStep() override { UpdateView(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("counter", self.counterContainer);
    field("counterText", self.counterText);
    field("enableContainer", self.enableContainer);
    field("disableContainer", self.disableContainer);
  }

 private:
  void Reload() const;
  void UpdateView() const;

  engine::Ref<UIButton> button;
  engine::Ref<engine::Object> counterContainer, enableContainer, disableContainer;
  engine::Ref<engine::ui::Label> counterText;
  LazyInject<IHomeVersus> war;
};

// Leads to hell mode, once that is open. It shows the best wave and the energy.
class HellModeButtonView final : public engine::Component, public IHomeWidget {
 public:
  static constexpr const char* kFragmentKey = "hell_mode";

  void InitOnHome(engine::Bag& disp) override;
  bool ShowHellModeAlert() const;  // once, when the mode has opened; true when it opens

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("waveText", self.waveText);
    field("waveLocalizeKey", self.waveLocalizeKey);
    field("counter", self.counterContainer);
    field("counterText", self.counterText);
  }

 private:
  void UpdateCounter() const;

  engine::Ref<UIButton> button;
  engine::Ref<UIText> waveText;
  LocalizeKey waveLocalizeKey = "HELL_MODE_WAVE";
  engine::Ref<engine::Object> counterContainer;
  engine::Ref<engine::ui::Label> counterText;
};

// Leads to the laboratories on the castle's page, once they are open.
class LabButton final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("activeState", self.activeState);
    field("notActiveState", self.notActiveState);
  }

 private:
  engine::Ref<UIButton> button;
  engine::Ref<engine::Object> activeState, notActiveState;
};

// How much double speed the player has left, while he has any.
class SpeedTimeSign final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
};

// A button that only opens a screen.
class HomeRouteButton final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;

  static void Fields(auto& self, auto& field) {
    field("rout", self.rout, {.required = true});
    field("isForDebug", self.isForDebug);
  }

 private:
  RoutKey rout;
  bool isForDebug = false;
};

}  // namespace Tovaru::Game
