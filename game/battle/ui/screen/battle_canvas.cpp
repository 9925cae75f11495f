/*
 * Starts the parts of the battle's screen, stops those that need it when the battle closes, and
 * passes each tutorial trigger to the part that has its target. Init waits for the base canvas and
 * for the prepared stacks of rewards before it starts the remaining parts.
 */
#include "game/battle/ui/screen/battle_canvas.h"

#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/ui/screen/battle_lookups.h"
#include "game/meta/story/common_condition_manager.h"

namespace Tovaru::Game {

engine::Task<> BattleCanvas::Init() {
  const engine::Ref<BattleCanvas> self = this;
  co_await UICanvas::Init();
  clickTargets->Init();
  castlePosition->Init();
  currencies->Init(AmountInBattle);
  wave->Init();
  castle->Init(disp);
  upgrades->Init(disp, tips.Get());
  co_await unitsRewards->InitAsync();
  // The canvas may be gone after the wait, so no member is used before this check.
  if (!self) co_return;
  tapRewards->Init();
  quest->Init();
  rewardPanel->Init();
  damageNumbers->Init();
  bonusChoice->Init();
  summons->Init();
  heroes->Init();
  drops->Init();
  shield->Init();

  const bool hasSpeed = The<ICommonConditionManager>().IsVisibleSpeedButton();
  SetShown(speed, hasSpeed);
  if (hasSpeed) speed->Init(disp);

  disp += back->OnClick().Subscribe([this] { Pause(); });
  disp += OnBack().Subscribe([this] {
    // While the tutorial has hidden the button, the back event does not pause either.
    if (back->GetObject().IsSwitchedOn()) Pause();
  });
  disp += The<BattleManager>().OnCloseBattle().Subscribe([this](int32_t) { OnHide(); });
}

void BattleCanvas::Pause() {
  const BattleInfo* info = The<BattleState>().Info();
  // Without a battle, or once it has a result, there is nothing to pause.
  if (info && !info->HasResult()) router->GoTo(Managers::Router::RoutKeys::Battle::pause);
}

void BattleCanvas::OnHide() {
  drops->Disable();
  wave->Disable();
  upgrades->Disable();
  tapRewards->Disable();
  unitsRewards->Disable();
  rewardPanel->Disable();
  quest->Disable();
  damageNumbers->Disable();
}

UIButton* BattleCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  using enum TutorialTriggerKey;
  switch (key) {
    case BattleUpgradeDamage:
      return upgrades->GetTriggerTarget(key);
    case DropTapCurrency:
      return tapRewards->GetTriggerTarget(key);
    case BattleX2:
      return speed->GetTriggerTarget(key);
    case TapDogMops:
      return clickTargets->GetTriggerTarget(key);
    case HideBackButton:
    case ShowBackButton:
      // One case serves both keys: the comparison is true for ShowBackButton alone. Neither has a
      // button to point at.
      SetShown(back, key == ShowBackButton);
      return nullptr;
    default:
      return nullptr;
  }
}

}  // namespace Tovaru::Game
