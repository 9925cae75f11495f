/*
 * Declares the countdown on a lent hero's card. Init may be called again with another key, since
 * it drops the old subscriptions first; Disable only ends them, so the last text stays until the
 * next Init.
 */
#pragma once
#include "engine/ui/label.h"
#include "foundation/base/di.h"
#include "game/api/time_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

// How long a lent hero stays.
class TimerHeroItem final : public engine::Component {
 public:
  enum class State : int32_t { TimerActive = 0, TimerInactive = 1 };

  void Init(std::string key);
  void Disable() { disp.Clear(); }

  static std::string GetCorrectTime(int64_t seconds);  // "1 d 2 h", "45 min"

  static void Fields(auto& self, auto& field) {
    field("looks", self.looks.states);
    field("timeText", self.timeText);
  }

 private:
  void Tick(float seconds);
  void UpdateView();

  StateObjects<State> looks;
  engine::Ref<engine::ui::Label> timeText;
  LazyInject<HeroesManager> heroes;
  LazyInject<ITimeManager> time;
  std::string idHero;
  // Seconds gathered from ticks; a redraw caused by a hero event does not set it back.
  float sinceUpdate = 0;
  engine::Bag disp;
};

inline engine::NameTable<TimerHeroItem::State> EnumNames(TimerHeroItem::State) {
  using enum TimerHeroItem::State;
  return {{"TimerActive", TimerActive}, {"TimerInactive", TimerInactive}};
}

}  // namespace Tovaru::Game
