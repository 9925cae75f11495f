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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("topBar", self.topBar, {.required = true});
    field("rate", self.descText, {.required = true});
    field("gold", self.progress, {.required = true});
    field("take", self.adsButton, {.required = true});
    field("close", self.closeButton, {.required = true});
    field("tips", self.tips);
    field("skins", self.skinsContainer, {.required = true});
    field("castle", self.cameraPosition, {.required = true});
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
  std::shared_ptr<IMineContainerViewModel> viewModel;
  engine::Task<Managers::Router::RoutRef> wayHome;
};

}  // namespace Tovaru::Game
