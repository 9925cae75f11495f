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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("storageText", self.storageText, {.required = true});
    field("infoButton", self.infoButton, {.required = true});
    field("dailyTimer", self.dailyTimer, {.required = true});
    field("storage", self.storageContainer, {.required = true});
    field("unlimited", self.unlimitedContainer, {.required = true});
    field("content", self.content, {.required = true});
  }

 private:
  void UpdateView() const;

  engine::Ref<engine::ui::Label> storageText;
  engine::Ref<UIButton> infoButton;
  engine::Ref<TimerContainer> dailyTimer;
  engine::Ref<engine::Object> storageContainer, unlimitedContainer, content;
};

}  // namespace Tovaru::Game
