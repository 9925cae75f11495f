/*
 * Runs the screen that closes a battle. Init reads the outcome from the route, lists the rewards,
 * shows the result and decides which button is offered; PostInit then plays the sound, the music
 * and the panel's entrance. The player goes on through Leave, at once or after the doubled reward
 * has been taken.
 */
#include "game/battle/ui/end/end_battle_canvas.h"

#include "engine/core/log.h"
#include "game/api/music.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/tutorial/tutorial_manager.h"

namespace Tovaru::Game {

engine::Task<> EndBattleCanvas::Init() {
  co_await UICanvas::Init();
  // Drops the subscriptions of an earlier showing; otherwise one click would be answered more than
  // once.
  disp.Clear();
  continueClicked = false;
  disp += next->OnClick().Subscribe([this] { Leave(); });

  const bool isWin = router->GetRoutArgData(Managers::Router::RoutArgKeys::Battle::EndBattle::data);
  if (auto* tutorial = FindThe<TutorialManager>())
    tutorial->StartTrigger(isWin ? TutorialTriggerKey::WinBattle : TutorialTriggerKey::LoseBattle);

  const BattleInfo& info = Needed(The<BattleState>().Info());
  // A failure in the list must not end Init, because the result and the buttons that lead on are
  // set up after it.
  try {
    rewards->Init(info.RewardInfo(), tips);
  } catch (...) {
    engine::LogCaught("The rewards of the battle cannot be listed");  // they are paid by now
  }
  ShowResult(info, isWin);
  // Has to follow rewards->Init, which may switch the ads container on again and so undo the
  // Invisible state set here.
  OfferDoubledReward(info.RewardInfo());
}

engine::Task<> EndBattleCanvas::PostInit() {
  The<engine::ui::Pointers>().Startle();
  // Init has already switched on one of the two scenes through ShowResult, so the scene itself
  // tells the outcome.
  const EndBattleParam& look = win.scene->IsSwitchedOn() ? win : defeat;
  if (auto* sounds = FindThe<ISfxManager>()) sounds->Play(look.sound);
  if (auto* music = FindThe<IMusicManager>()) music->Play(look.music);
  // A tween left from an earlier showing would go on changing the scale that is set next.
  engine::Tween::KillAll(*panel);
  panel->SetScale(0.85f);
  engine::Tween::Scale(*panel, 1, 0.2f).SetEase(engine::Ease::OutBack).SetRealTime();
  return engine::Task<>::Done();
}

void EndBattleCanvas::ShowResult(const BattleInfo& info, bool isWin) const {
  const EndBattleParam& look = isWin ? win : defeat;
  win.scene->SetActive(isWin);
  defeat.scene->SetActive(!isWin);
  background->SetColor(look.background);
  ribbon->SetSprite(look.ribbon);
  result->SetKey(look.titleKey);

  const bool isEndless = info.Type() == BattleType::HellMode;  // there his record is the measure
  const auto all = int32_t(info.Waves().size());
  // A victory counts as all waves. In an ordinary battle of 10 waves lost after 6, the label gets
  // 6 and 10. In HellMode with a record of 8, reaching 6 gives 6 and 8, while reaching 9 gives 9
  // and 9.
  const int32_t reached = isWin ? all : info.BeatenWaves();
  const int32_t count = isEndless ? std::max(reached, info.LastRecordWave()) : all;
  waves->SetKey(isEndless ? "BATTLE_WAVES_OF_HELL" : "BATTLE_WAVES_BEATEN", reached, count);
  bestWave->SetKey("BATTLE_BEST_WAVE", info.Location().CurrentWave());
  // Merely equalling the old record is no new one: 8 against 8 stays Info.
  record->SwitchState(reached > info.LastRecordWave() ? BattleHubWaveItem::State::NewRecord
                                                      : BattleHubWaveItem::State::Info);
  record->InjectActivation(reached, count);
  record->SetRecordText(engine::ToText(reached));
}

void EndBattleCanvas::OfferDoubledReward(const BattleResultInfo& earned) {
  const bool isOffered = earned.OffersDouble();
  // Just one of the two buttons is shown, so the player either takes the offer or goes on.
  SetShown(doubleReward, isOffered);
  SetShown(next, !isOffered);
  next->SwitchState(TakeButtonState::NotAdsTake);
  if (!isOffered) {
    // With no offer there are two cases: the extra reward was already taken and shows as
    // Available, or there is none to take and its place is hidden.
    return rewards->SetStateAdsRewardsItem(earned.isTakeAdsReward ? RewardItemParamState::Available
                                                                  : RewardItemParamState::Invisible);
  }
  rewards->SetStateAdsRewardsItem(RewardItemParamState::NotAvailable);
  doubleReward->Dispose();
  doubleReward->Init("gameover_x2", tips);
  disp += doubleReward->OnSuccess().Subscribe([this] {
    // The way on comes first: nothing that fails in the payment may leave the player without one.
    SetShown(doubleReward, false);
    SetShown(next, true);
    next->SwitchState(TakeButtonState::AdsTake);
    rewards->SetStateAdsRewardsItem(RewardItemParamState::Available);
    The<BattleManager>().TakeDoubledReward();
  });
}

void EndBattleCanvas::Leave() {
  // A second click finds the flag set and does nothing, so the battle is closed once per showing.
  if (std::exchange(continueClicked, true)) return;
  doubleReward->Disable();
  The<BattleManager>().CloseBattle();
}

}  // namespace Tovaru::Game
