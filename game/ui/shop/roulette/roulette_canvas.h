#pragma once
#include "engine/ui/layout.h"
#include "framework/router/rout_container.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/shop/roulette/board.h"
#include "game/ui/shop/roulette/reward_panel.h"
#include "game/ui/shop/roulette/spin_buttons.h"

namespace Tovaru::GameCore::Features::Roulette {
struct ItemData;
}

namespace Tovaru::Game {

// A board of rewards along a winding way. A runner hops over it until he is stopped, and then runs on to the
// slot that has won. Board and prices begin afresh each time it opens.
class RouletteCanvas final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  engine::Task<> PostInit() override;
  void OnHide() override;
  void GoBack() override;  // not during a spin; an open panel closes first

  static void Fields(auto& self, auto& field) {
    field("close", self.closeButton);
    field("topBar", self.topContainer);
    field("addCurrency", self.addCurrency);
    field("slotTemplate", self.slotTemplate);
    field("road", self.roadTemplate);
    field("slots", self.container);
    field("columns", self.columns, {.min = 0});
    field("buttons", self.buttonContainer);
    field("runner", self.runner);
    field("confirmPanel", self.spendHardConfirmPanel);
    field("rewardPanel", self.rewardPanel);
  }

 private:
  enum class RouletteState : int32_t { Idle = 1, Spin = 2, Stop = 3 };

  void Listen();
  void SpawnSlots();
  void SpawnSlot(const GameCore::Features::Roulette::ItemData& item);
  void FitBoard() const;
  void LayRoad() const;
  void DestroySlots();  // and the road
  size_t CountSlotsWithTakes() const;

  void SpinRoulette();
  engine::Routine ChangeSlot(float seconds);
  void StopSpin();
  engine::Routine RunToWinner(size_t from);
  void Draw();
  TakeResult ApplyReward();
  void SettleSpin();

  void ShowIdleButtons() const;
  void SpinActiveButton(bool isIdle, bool disableAll) const;

  engine::Ref<UIButton> closeButton, addCurrency;  // the ways out
  engine::Ref<BattleHubTopContainer> topContainer;
  engine::Ref<RouletteSlotController> slotTemplate;
  engine::Ref<engine::Object> roadTemplate;  // from one slot to the next; it leads to the right
  engine::Ref<engine::ui::GridLayout> container;
  int32_t columns = 3;  // 0: the way never turns
  engine::Ref<RouletteButtonController> buttonContainer;
  engine::Ref<RouletteAnimationController> runner;
  engine::Ref<SpendHardConfirmPanel> spendHardConfirmPanel;
  engine::Ref<RouletteRewardPanel> rewardPanel;

  LazyInject<RouletteManager> manager;
  RouletteFeature* roulette = nullptr;
  RouletteSlots slotsList;
  size_t index = 0;  // where the runner is, or is going; once the winner is drawn, the slot after that
  RouletteState state = RouletteState::Idle;
  engine::Tween timerTween;
};

}  // namespace Tovaru::Game
