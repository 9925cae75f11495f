#pragma once
#include "game/ui/hub/common/pop_up.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// The storage of the keys won in battles. A full one is emptied by waiting, once for nothing, or for
// crystals.
class KeysAlertCanvas final : public PopUpCanvas {
 public:
  void OnFrame() override { timer->Tick(); }
  void OnHide() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PopUpCanvas::Fields(self, field);
    field("storage", self.storageContainer, {.required = true});
    field("full", self.fullContainer, {.required = true});
    field("count", self.countText, {.required = true});
    field("timer", self.timer, {.required = true});
    field("reward", self.adsButton, {.required = true});
    field("price", self.priceButton, {.required = true});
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
};

}  // namespace Tovaru::Game
