/*
 * Shows the current wave as text and as a share of the slider, and turns giving up into a Defeat.
 */
#include "game/battle/ui/pages/battle_page.h"

#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/battle/flow/lifecycle/battle_controller.h"

namespace Tovaru::Game {

engine::Task<> BattlePage::Init() {
  co_await UICanvas::Init();
  disp += giveUp->OnClick().Subscribe([this] {
    battle->SetBattleResult(BattleResult::Defeat);
    battle->ShowReward(0).Forget();
  });
  cameras->SetVirtualCamera(VirtualType::Battle, {0.5f, 0.55f});
  shownWave = -1;
}

void BattlePage::OnFrame() {
  const BattleInfo* info = state ? state->Info() : nullptr;
  // The exchange stores the new wave and compares the old one, so an unchanged wave costs nothing.
  // Waves count from 0: wave 2 of 10 reads 3 and fills 0.3.
  if (!info || std::exchange(shownWave, info->CurrentWave()) == info->CurrentWave()) return;
  wave->SetKey("WAVE_OF", shownWave + 1, info->Waves().size());
  progress->SetShare(float(shownWave + 1) / float(info->Waves().size()));
}

}  // namespace Tovaru::Game
