#pragma once
#include "framework/router/router.h"
#include "game/meta/shop/keys.h"
#include "game/ui/kit/drops/flying_icons.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// The box of keys on the shop page: how full it is, how long a full one stays, and then its price.
class KeysBoxItem final : public engine::Component {
 public:
  void Init(KeysBoxInfo& info, engine::Ref<Drops::DropItemReceiver> keysCounter);
  void ShowKeysBoxAlerts();  // if the player has not been told that it is full, or of his last chance
  void OnHide();
  void OnFrame() override { timer->Tick(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("info", self.button, {.required = true});
    field("price", self.priceButton, {.required = true});
    field("progress", self.progressBar, {.required = true});
    field("progressText", self.progressText, {.required = true});
    field("timer", self.timer, {.required = true});
    field("maxKeysTexts", self.maxKeysTexts);
    field("full", self.fullContainer, {.required = true});
    field("locked", self.lockedContainer, {.required = true});
    field("title", self.title, {.required = true});
    field("startDropPos", self.startDropPos, {.required = true});
    field("alertDropPos", self.alertDropPos, {.required = true});
  }

 private:
  void UpdateView();
  void CompleteTimer();
  void OnKeysBoxBuy();
  engine::Routine Visit(RoutKey alert, engine::Ref<engine::Object> dropPos);
  void DropKeys(const engine::Object& from) const;

  engine::Ref<UIButton> button;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<engine::ui::Slider> progressBar;
  engine::Ref<engine::ui::Label> progressText;
  engine::Ref<TimerContainer> timer;
  std::vector<engine::Ref<UIText>> maxKeysTexts;
  engine::Ref<engine::Object> fullContainer, lockedContainer, title, startDropPos, alertDropPos;

  KeysBoxInfo* box = nullptr;
  engine::Ref<Drops::DropItemReceiver> receiver;
  engine::RoutineSet visits;  // the first may begin before the page is shown
  engine::Bag disp;
};

}  // namespace Tovaru::Game
