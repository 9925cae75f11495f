/*
 * Decides whether the conditions of a bonus hold, each time they are asked. Some read the present
 * state of the game, while others remember what has happened in a latch or a countdown that goes
 * into the save. Check() is therefore more than a question: it can start a timer, use up a latch
 * or change the components of the bonus.
 */
#include "game/bonuses/global/bonus_conditions.h"

#include "game/bonuses/global/gold_madness.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game::Blueprints {

bool AdsViewConditionBonusTask::Check(Entity bonus) {
  // The latch keeps the condition true after the tag has gone, until Cancel() clears it.
  isComplete = isComplete || bonus.Has<AdsEventSuccessOneFrameTag>();
  return isComplete;
}

bool PurchaseBonusConditionTask::Check(Entity bonus) {
  // Reset() takes the offer off the entity, and a check puts it back as long as nothing is paid.
  if (!isComplete) bonus.Replace(BonusPay{this});
  return isComplete;
}

bool GoldBonusConditionTask::Holds() const { return goldBonus && goldBonus->IsActive(); }

// The services must be tested first, since LocationInPlay() uses activities unchecked when there
// is no battle.
bool LocationBonusConditionTask::Holds() const { return activities && LocationInPlay() == locationIndex; }

int32_t LocationBonusConditionTask::LocationInPlay() const {
  const BattleProgress* battle = game ? game->GetBattleInfo() : nullptr;
  return battle ? battle->currentLocation : activities->Storyline().GetNextLocation();
}

bool BattleCountBonusConditionTask::Holds() const {
  if (!activities) return false;
  const int32_t inPlay = LocationInPlay();
  // For location 2, play at 3 holds only with currentAndNext, whatever the number of battles; play
  // at 1 doesn't hold.
  if (inPlay != LocationIndex()) return currentAndNext && inPlay > LocationIndex();
  const LocationInfo* location = activities->Storyline().CurrentLocation();
  return location && location->BattleCount() >= battleCount;
}

bool InstantBonusConditionTask::Check(Entity) {
  if (isComplete && goldBonus) goldBonus->isStartGoldMadness = false;
  // The exchange sets the latch during the first check, which returns true without asking about
  // the pause. Later checks depend on the pause alone.
  return !std::exchange(isComplete, true) || (pause > 0 && IsGoldMadnessOverFor(pause));
}

void InstantBonusConditionTask::LoadSaveData(const engine::Json& node) {
  SavedLatch::LoadSaveData(node);
  // This has to follow the loading, which would otherwise set the latch again.
  if (isGoldMadness && IsGoldMadnessRunning()) isComplete = false;
}

bool TimerBonusConditionTask::Check(Entity bonus) {
  if (!clock) return false;
  // A countdown that is over counts as not existing, so it starts anew here, and the next line
  // clears isOver if time is left.
  if (!TimerIsExist()) countdown.Start(Now(), startPercent);
  isOver = TimeLeft() == 0;
  isOver ? bonus.Remove<BonusProcessTag>() : bonus.Add<BonusProcessTag>();
  return !isOver;
}

// Until now it is saved as over. Were it saved as not started, the bonus would run once more after a restart.
void TimerBonusConditionTask::Cancel(Entity) {
  // A timer that no check has found to be over isn't stopped by a cancel and runs on.
  if (std::exchange(isOver, false)) countdown.Stop();
}

engine::Json TimerBonusConditionTask::CreateSaveData() const {
  return countdown.Save(Now()).Set("isComplete", TimerIsExist());  // despite its name: it runs
}

void TimerBonusConditionTask::LoadSaveData(const engine::Json& node) {
  countdown.Load(node, Now(), clock ? clock->OfflineTime() : 0);
}

}  // namespace Tovaru::Game::Blueprints
