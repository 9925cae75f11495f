/*
 * Shows the speed of the battle and steps it on when the button is pressed. The index kept here
 * decides the text, while the real speed is set through BattleManager and read back from
 * BattleState. SetIndex touches only the view; ChangeSpeedToNextIndex also sets the speed. Where
 * the fast speed runs on a timer, Press switches the stored boost together with the step.
 */
#include "game/battle/ui/screen/speed_container.h"

#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/core/configs/battle_config.h"
#include "game/ui/kit/basics/tutorial_target.h"

namespace Tovaru::Game {

namespace {

// The button is its own lesson. `alsoAfterTutorial`: for a player who has left the tutorial without it.
void CompleteSpeedLesson(bool alsoAfterTutorial) {
  auto* tutorial = FindThe<ITutorialController>();
  const auto episodes = The<IGameState>().TutorialEpisodes();
  const auto lesson =
      std::ranges::find(episodes, The<BattleRewardConfig>().x2TutorialBlockId, &TutorialEpisodeInfo::id);
  // Without a tutorial, without the configured episode or with the lesson done, nothing is left to
  // complete.
  if (!tutorial || lesson == episodes.end() || lesson->isComplete) return;
  if (alsoAfterTutorial || !tutorial->IsTutorialComplete()) tutorial->CompleteCurrentEpisode();
}

}  // namespace

void BattleSpeedContainer::Init(engine::Bag& disp) {
  const int32_t normal = AssetConfig<BattleConfig>().defaultBattleSpeedIndex;
  // A speed of 1 or less puts the index back to normal, whoever set it. A faster one leaves the
  // index alone.
  disp += state->BattleSpeed().Subscribe(
      [this, normal](float speed) { SetIndex(speed <= 1 ? normal : speedIndex); });
  BattleSpeedInfo& boost = state->SpeedInfo();
  // A boost that is still on is taken up again by a step. Otherwise the flag is cleared, and only
  // the view goes to normal.
  if (boost.IsActive() && The<BattleRewardConfig>().useSpeedX2Timer) {
    ChangeSpeedToNextIndex();
  } else {
    boost.SetSpeedState(false);
    SetIndex(normal);
  }
  CompleteSpeedLesson(boost.Timer() > 0);
  disp += button->OnClick().Subscribe([this] { Press(); });
}

void BattleSpeedContainer::Press() {
  // The press counts for the lesson even when it ends in the warning below.
  CompleteSpeedLesson(false);
  if (The<BattleRewardConfig>().useSpeedX2Timer) {
    BattleSpeedInfo& boost = state->SpeedInfo();
    // Returns before the flag or the index changes, so the two stay in step.
    if (boost.Timer() <= 0)
      return GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("BATTLE_NO_SPEED"));
    boost.SetSpeedState(!boost.IsActive());
  }
  ChangeSpeedToNextIndex();
}

void BattleSpeedContainer::ChangeSpeedToNextIndex() {
  // After the last speed comes the first: with three speeds the index goes 0, 1, 2, 0.
  speedIndex = speedIndex + 1 < std::ssize(AssetConfig<BattleConfig>().battleSpeeds) ? speedIndex + 1 : 0;
  // Set before the view is updated, as that reads the battle's speed.
  The<BattleManager>().SetBattleSpeed(speedIndex);
  UpdateView();
}

void BattleSpeedContainer::SetIndex(int32_t index) {
  speedIndex = index;
  UpdateView();
}

void BattleSpeedContainer::UpdateView() const {
  text->SetKey(battleSpeedKey, AssetConfig<BattleConfig>().SpeedAt(speedIndex));
  const bool isFast = state->BattleSpeed().Get() > 1;
  for (const auto& object : speedActiveContainers) SetShown(object, isFast);
  for (const auto& object : speedInactiveContainers) SetShown(object, !isFast);
}

}  // namespace Tovaru::Game
