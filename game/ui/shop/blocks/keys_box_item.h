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

  static void Fields(auto& self, auto& field) {
    field("info", self.infoButton);
    field("price", self.priceButton);
    field("progress", self.progressBar);
    field("progressText", self.progressText);
    field("timer", self.timer);
    field("maxKeysTexts", self.maxKeysTexts);
    field("full", self.fullContainer);
    field("locked", self.lockedButton);
    field("title", self.title);
    field("startDropPos", self.startDropPos);
    field("alertDropPos", self.alertDropPos);
  }

 private:
  void UpdateView();
  void CompleteTimer();
  engine::Routine ShowDueAlert();
  engine::Routine Visit(RoutKey alert, engine::Ref<engine::Object> dropPos);
  void DropKeys(const engine::Object& from) const;

  engine::Ref<UIButton> infoButton, lockedButton;
  engine::Ref<PriceButton> priceButton;
  engine::Ref<engine::ui::Slider> progressBar;
  engine::Ref<engine::ui::Label> progressText;
  engine::Ref<TimerContainer> timer;
  std::vector<engine::Ref<UIText>> maxKeysTexts;
  engine::Ref<engine::Object> fullContainer, title, startDropPos, alertDropPos;

  KeysBoxInfo* box = nullptr;
  engine::Ref<Drops::DropItemReceiver> receiver;
  engine::RoutineSet visits;  // the first may begin before the page is shown
  engine::Bag disp;
};

}  // namespace Tovaru::Game
