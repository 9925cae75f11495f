/*
 * Shows how long a lent hero stays and keeps the text fresh. Clock ticks and the manager's removal
 * and update events all end in UpdateView, which asks the manager anew.
 */
#include "game/ui/progression/heroes/hero_timer.h"

#include "framework/time/time_module.h"
#include "game/meta/view_config/time_texts.h"

namespace Tovaru::Game {

void TimerHeroItem::Init(std::string key) {
  idHero = std::move(key);
  sinceUpdate = 0;
  disp.Clear();
  disp += time->OnTick().Subscribe([this](float seconds) { Tick(seconds); });
  for (const auto* change : {&heroes->OnRemoveHero(), &heroes->OnUpdateHero()})
    disp += change->Subscribe([this](const std::string&) { UpdateView(); });
  UpdateView();
}

// Redraws once more than 0.9 seconds have gathered: with ticks of 0.5 seconds, on every second
// one.
void TimerHeroItem::Tick(float seconds) {
  constexpr float kInterval = 0.9f;
  sinceUpdate += seconds;
  if (sinceUpdate <= kInterval) return;
  sinceUpdate = 0;
  UpdateView();
}

void TimerHeroItem::UpdateView() {
  const bool isLent = heroes->IsTemporaryHero(idHero);
  looks.Show(isLent ? State::TimerActive : State::TimerInactive);
  const int64_t end = isLent ? heroes->GetEndTimeTemporaryHero(idHero) : -1;
  // A negative end, such as the -1 of a hero who is not lent, leaves the text untouched.
  if (end >= 0) timeText->SetText(GetCorrectTime(end - The<Chronometer::TimeModule>().TotalTime()));
}

std::string TimerHeroItem::GetCorrectTime(int64_t seconds) { return RoughTimeText(seconds); }

}  // namespace Tovaru::Game
