/*
 * Counts down to an end time in game seconds and rewrites the label only when the number of
 * seconds left has changed. Init subscribes to the ticks and Disable ends them.
 */
#include "game/ui/progression/quests/quest_timer.h"

#include "framework/time/time_module.h"
#include "game/meta/view_config/time_texts.h"
#include "game/quests/model/quest.h"

namespace Tovaru::Game::Quests {

void QuestTimerContainer::Init(int64_t end) {
  endTime = end;
  // Forgets the last number, so that the first update writes the label even if as many seconds are
  // left as before.
  shownSeconds.reset();
  GetObject().SetActive(true);
  if (!time) return;
  ticks = time->OnTick().Subscribe([this](float) { UpdateView(); });
  UpdateView();
}

void QuestTimerContainer::Disable() {
  ticks.End();
  GetObject().SetActive(false);
}

void QuestTimerContainer::UpdateView() {
  const int64_t left = endTime - The<Chronometer::TimeModule>().TotalTime();
  // Past the end the number is negative and the label keeps its last text.
  if (left >= 0 && std::exchange(shownSeconds, left) != left) timerText->SetText(GetCorrectTime(left));
}

std::string QuestTimerContainer::GetCorrectTime(int64_t seconds) { return CountdownText(double(seconds)); }

std::optional<int64_t> FindEndTime(QuestList quests) {
  const auto running = std::ranges::find_if(quests, &Quest::IsProgress);
  if (running == quests.end() || (*running)->PeriodType() == QuestPeriodType::OneTime) return std::nullopt;
  return (*running)->GetEndTime();
}

}  // namespace Tovaru::Game::Quests
