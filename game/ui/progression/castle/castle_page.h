#pragma once
#include "game/api/hub_pages.h"
#include "game/ui/kit/labs/lab_tab.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/properties/property_tabs.h"
#include "game/ui/kit/widgets/camera_position.h"

namespace Tovaru::Game {

class MetaUpgradeManager;

// The hub's page on which the player raises the castle's properties and runs his laboratories.
class CastleCanvas final : public PageCanvas, public ICastlePage, public ITutorialTarget {
 public:
  engine::Task<> Init() override;
  void OnHide() override;

  void OpenUpgradeTab(int32_t index) override;
  void SwitchToLabTab() override { SwitchTabController(labTabController); }
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    PageCanvas::Fields(self, field);
    field("sparkles", self.tileContainer);
    field("castlePosition", self.castlePositionContainer);
    field("properties", self.tabsController);
    field("labs", self.labTabsContainer);
    field("topBar", self.currencyContainer);
    field("settingsButton", self.settingsButton);
    field("cardsButton", self.cardsButton);
  }

 private:
  engine::Task<> SetUp();
  void InitLabTab();
  void InitSubscribes();
  void DisableTabs();
  engine::Task<> ReInit();
  void SwitchTabController(ITabController* next);
  void AnimateTileContainer();
  void OnCategoryUpgraded(const UnitPropertyCategoryKey& key);
  void OnBecomeCurrent();
  engine::Task<> PlayCategoryEffect();
  bool IsCurrent() const { return router->CurrentRout().Get().Get() == this; }

  engine::Ref<engine::Object> tileContainer;  // over the castle; it waits for the camera to arrive
  engine::Ref<CameraPositionContainer> castlePositionContainer;
  engine::Ref<PropertyTabsContainer> tabsController;
  engine::Ref<LabTabsContainer> labTabsContainer;
  engine::Ref<BattleHubTopContainer> currencyContainer;
  engine::Ref<UIButton> settingsButton, cardsButton;

  LazyInject<MetaUpgradeManager> meta;
  ITabController* labTabController = nullptr;      // none while the laboratories are closed
  ITabController* currentTabController = nullptr;  // none while the page is hidden
  UnitPropertyCategoryKey cachedCategoryKey;       // whose effect is still to be played
  engine::Tween tileDelay;
  engine::Subscription offered;
};

}  // namespace Tovaru::Game
