/*
 * Declares the mine's screen, a routed canvas that reuses the progress container of the building
 * on the home page. Init calls BindViewModel once the canvas and its widgets are ready, and OnHide
 * undoes the bindings.
 */
#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/hub/mine/mine_building.h"
#include "game/ui/hub/skins/skin_list.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/widgets/camera_position.h"

namespace Tovaru::Game {

// The mine's gold, which is taken doubled, and the skins of the castle that is seen above them.
class MiningCanvas final : public Managers::Router::UICanvas, public ITutorialTarget {
 public:
  engine::Task<> Init() override;
  void OnHide() override;
  void GoBack() override;
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("topBar", self.topBar);
    field("rate", self.descText);
    field("gold", self.progress);
    field("take", self.adsButton);
    field("close", self.closeButton);
    // May be absent from the layout; Init passes it on to the ads button.
    field("tips", self.tips, {.optional = true});
    field("skins", self.skinsContainer);
    field("castle", self.cameraPosition);
  }

 private:
  void BindViewModel();

  engine::Ref<BattleHubTopContainer> topBar;
  engine::Ref<UIText> descText;
  engine::Ref<GoldProgressContainer> progress;
  engine::Ref<AdsButton> adsButton;
  engine::Ref<UIButton> closeButton;
  engine::Ref<TipsAnimationContainer> tips;
  engine::Ref<CastleSkinsContainer> skinsContainer;
  engine::Ref<CameraPositionContainer> cameraPosition;
  // Owned together with the building. It is taken from the route's arguments on each Init, and is
  // null when they carry none.
  std::shared_ptr<IMineContainerViewModel> viewModel;
  // Kept so that GoBack can tell whether a return is still under way.
  engine::Task<Managers::Router::RoutRef> wayHome;
};

}  // namespace Tovaru::Game
