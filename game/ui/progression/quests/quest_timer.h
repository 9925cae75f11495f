#pragma once
#include <span>

#include "engine/ui/label.h"
#include "foundation/base/di.h"
#include "game/api/time_manager.h"

namespace Tovaru::Game::Quests {

class Quest;
using QuestList = std::span<Quest* const>;

// The time until a period ends. It is shown from Init to Disable.
class QuestTimerContainer final : public engine::Component {
 public:
  void Init(int64_t end);  // in game seconds
  void Disable();

  static std::string GetCorrectTime(int64_t seconds);  // "1 d 1 h", "01:01:01", "00:59"

  static void Fields(auto& self, auto& field) { field("text", self.timerText); }

 private:
  void UpdateView();

  engine::Ref<engine::ui::Label> timerText;
  LazyInject<ITimeManager> time;
  int64_t endTime = 0;
  std::optional<int64_t> shownSeconds;
  engine::Subscription ticks;
};

// That of the first quest in progress. None without one, and for achievements.
std::optional<int64_t> FindEndTime(QuestList quests);

}  // namespace Tovaru::Game::Quests
