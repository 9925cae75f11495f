#pragma once
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/home_widget.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::Game {

// The limit on keys that battles bring. As the game sets none, it is the unlimited panel that is seen.
class KeysStorageContainer final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  static bool ShowKeysAlert();  // once, when the storage is full; true when it opens

  static void Fields(auto& self, auto& field) {
    field("storageText", self.storageText);
    field("infoButton", self.infoButton);
    field("dailyTimer", self.dailyTimer);
    field("storage", self.storageContainer);
    field("unlimited", self.unlimitedContainer);
    field("content", self.content);
  }

 private:
  void UpdateView() const;

  engine::Ref<engine::ui::Label> storageText;
  engine::Ref<UIButton> infoButton;
  engine::Ref<TimerContainer> dailyTimer;
  engine::Ref<engine::Object> storageContainer, unlimitedContainer, content;
};

}  // namespace Tovaru::Game
