#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/ui/kit/drops/flying_icons.h"
#include "game/ui/kit/pages/home_widget.h"

namespace Tovaru::Game {

// Slides in to show the keys box filling after a battle, and emptying when it was bought.
class KeysBoxContainer final : public engine::Component, public IHomeWidget {
 public:
  void InitOnHome(engine::Bag& disp) override;
  void DisableOnHome() override;

  bool ShowKeysBoxAlerts();              // true when one opens
  engine::Task<> PlayAddKeysBoxAsync();  // as soon as the player can see it; once for a battle

  static void Fields(auto& self, auto& field) {
    field("content", self.content);
    field("openPos", self.openPos);
    field("closePos", self.closePos);
    field("progress", self.progressBar);
    field("progressText", self.progressText);
    field("full", self.fullContainer);
    field("title", self.title);
    field("addKeysStartPos", self.addKeysStartPos);
    field("removeKeysStartPos", self.removeKeysStartPos);
    field("addReceiver", self.addReceiver);
    field("removeReceiver", self.removeReceiver);
  }

 private:
  engine::Task<> OpenAlert();
  void WatchBattles();
  void PlayAddKeysBox();
  void PlayRemoveKeysBox();
  void Present(float before, const engine::Tween& change, float after);
  engine::Tween Count(float from, float to, float seconds);
  void SetProgress(float keys) const;

  engine::Ref<engine::Object> content, openPos, closePos, fullContainer, addKeysStartPos, removeKeysStartPos;
  engine::Ref<IconReceiver> addReceiver, removeReceiver;
  engine::Ref<engine::ui::Slider> progressBar;
  engine::Ref<engine::ui::Label> progressText, title;
  bool isAfterBattle = false;
  int32_t countBefore = 0;  // the battle
  engine::Tween sequence, removeDrop;
  engine::Subscription alertClosing;
  engine::Bag battles;
};

}  // namespace Tovaru::Game
