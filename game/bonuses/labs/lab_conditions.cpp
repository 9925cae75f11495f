/*
 * Decides when a laboratory may open or gain a level. The checks for a purchase and for a timer
 * also leave components on the laboratory, through which it can be paid for or sped up. Each
 * result is latched in isComplete, so a condition that was met once answers true from then on. A
 * timer starts in its first check and ends in Finish.
 */
#include "game/bonuses/labs/lab_conditions.h"

#include <charconv>

#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "game/api/quest_events.h"
#include "game/core/configs/hub_config.h"

namespace Tovaru::Game::Blueprints {
namespace {

struct BattleEntities {
  Filter<BattleEntity> all;
};

}  // namespace

void LocationWaveLabConditionTask::OnCreated(const OverridesContainer&) {
  if (!locationId || locationId->empty())
    DebugUtils::Error("LocationWaveLabConditionTask", "locationId is null");
  const std::string text = locationId.value_or("0");
  int32_t number = 0;
  // The whole text has to be a number: "12" gives location 12, while "12a" stops early and leaves
  // location empty. A missing id reads as "0".
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error == std::errc() && end == text.data() + text.size()) location = number;
}

bool LocationWaveLabConditionTask::Check(Entity lab) {
  if (isComplete) return true;
  if (lab.GetWorld()->Shared<BattleEntities>().all.IsEmpty() || !game || !game->GetBattleInfo()) return false;
  isComplete = location && game->LastPassedLocation() >= *location;
  return isComplete;
}

bool PurchaseLabConditionTask::Check(Entity lab) {
  // The component points to this task, whose SetPaid ends the offer: later checks no longer put it
  // back.
  if (!isComplete) lab.Replace(LabPay{this});
  return isComplete;
}

bool TimerLabConditionTask::Check(Entity lab) {
  if (isComplete || !clock || !hub) return isComplete;
  // With all of it passed, it counts from the first second of the game.
  if (!countdown.IsStarted())
    startPercent < 100 ? countdown.Start(Now(), startPercent) : countdown.Start(0, 0);
  lab.Add<LabTimerProgressTag>();
  if (isLimit) lab.Add<LabProgressLearnLimitTag>();
  lab.Replace(LabPayAcceleration{this});
  if (TimeLeft() <= 0) Finish(lab);
  return isComplete;
}

void TimerLabConditionTask::Finish(Entity lab) {
  // From here on TimeLeft gives -1, whatever the countdown says.
  isComplete = true;
  countdown.Stop();
  lab.Remove<LabProgressLearnLimitTag>().Remove<LabTimerProgressTag>().Remove<LabPayAcceleration>();
  lab.Add<LabUpdateEventTag>();
  UpgradeLabPropertyEventModule::OnEvent();
}

int32_t TimerLabConditionTask::GetTimePart() const {
  const float left = float(TimeLeft()), step = std::abs(hub->labs.timeSkip);
  if (step > left) return 1;
  if (step <= 0) return 0;
  // Rounds up in two moves. With steps of 100, 250 seconds give 2.5, rounded to 2, and the 50 left
  // over add one, so 3; 270 seconds round to 3 with nothing left over. The cap keeps the cast
  // within int32_t.
  const float whole = std::min(engine::RoundHalfEven(left / step), 1e9f);
  return int32_t(whole) + (left - step * whole > 0);
}

// Without steps of time, the configured price is the number of seconds that one unit of money skips.
Price TimerLabConditionTask::PriceAcceleration() const {
  const Price step{hub->labs.currencyType, std::abs(hub->labs.priceSkip)};
  const float each = float(step.value);
  if (const int32_t steps = GetTimePart(); steps >= 1) return {step.currency, each * float(steps)};
  return {step.currency, each > 0 ? float(TimeLeft()) / each : 0};
}

engine::Json TimerLabConditionTask::CreateSaveData() const {
  return countdown.Save(Now()).Set("timeLeft", TimeLeft()).Set("isComplete", isComplete);
}

void TimerLabConditionTask::LoadSaveData(const engine::Json& node) {
  SavedLatch::LoadSaveData(node);
  // The latch is read first, because a finished research needs no countdown.
  if (!isComplete) countdown.Load(node, Now(), clock ? clock->OfflineTime() : 0);
}

}  // namespace Tovaru::Game::Blueprints
