#pragma once
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// The two sets of looks that its template may have. It opens with the second.
enum class KeysAlertViewState : int32_t { Limited = 0, Unlimited = 1 };
inline engine::NameTable<KeysAlertViewState> EnumNames(KeysAlertViewState) {
  return {{"Limited", KeysAlertViewState::Limited}, {"Unlimited", KeysAlertViewState::Unlimited}};
}

// The storage of the keys won in battles. A full one is emptied by waiting, once for nothing, or for
// crystals.
class KeysAlertCanvas final : public PopUpCanvas {
 public:
  void OnFrame() override { timer->Tick(); }
  void OnHide() override;
  void SwitchState(KeysAlertViewState state) const { viewParams.Show(state); }

  static void Fields(auto& self, auto& field) {
    PopUpCanvas::Fields(self, field);
    field("storage", self.storageContainer);
    field("full", self.fullContainer);
    field("count", self.countText);
    field("timer", self.timer);
    field("reward", self.adsButton);
    field("price", self.priceButton);
    field("continue", self.continueButton);
    field("viewParams", self.viewParams.states);
  }

 private:
  void OnOpen() override;
  void UpdateView();
  void ResetKeysStorage();

  engine::Ref<engine::Object> storageContainer, fullContainer;
  engine::Ref<UIText> countText;
  engine::Ref<TimerContainer> timer;
  engine::Ref<AdsButton> adsButton;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<UIButton> continueButton;  // no state of the storage shows it
  StateObjects<KeysAlertViewState> viewParams;
};

}  // namespace Tovaru::Game
