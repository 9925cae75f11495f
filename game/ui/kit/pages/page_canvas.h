#pragma once
#include "framework/router/rout_container.h"
#include "game/api/keys.h"
#include "game/ui/kit/pages/tab_bar.h"

namespace Tovaru::Game {

// A page of the hub. Its template has a "TabBar"; going back from it leads home.
class PageCanvas : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void GoBack() override;  // not during the tutorial

  static void Fields(auto& self, auto& field) { field("tabBar", self.hubContainer); }

 protected:
  static void PlaySfx(const SfxKey& key);
  static void OpenSettings();
  static void AskToLeave();  // the game

  engine::Ref<HubTabBarContainer> hubContainer;
};

// No panel or alert of the framework lies over the game's screens. What opens by itself waits for that, or it
// would come unseen.
bool IsUncovered();

// For a part of a screen that has moved others by itself: who sees that does not mean what is below his
// finger now. Nothing happens while it is hidden or covered.
void StartleWhoSees(const engine::Component& moved);

}  // namespace Tovaru::Game
