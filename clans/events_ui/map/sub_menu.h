#pragma once
#include "clans/events_ui/parts/clan_views.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/widgets/shown_copies.h"

namespace Tovaru::Clans {

// Says whether energy can be bought in this game at all.
class BuyEnergyButtonView final : public engine::Component {
 public:
  void UpdateView(int32_t energyRestoreCount);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("restoreLocalizeKey", self.restoreLocalizeKey, {.required = true});
    field("noRestoreLocalizeKey", self.noRestoreLocalizeKey, {.required = true});
    field("restoreBackground", self.restoreBackground, {.required = true});
    field("noRestoreBackground", self.noRestoreBackground, {.required = true});
    field("title", self.title, {.required = true});
  }

 private:
  std::string restoreLocalizeKey, noRestoreLocalizeKey;
  engine::Asset<engine::Sprite> restoreBackground, noRestoreBackground;  // for the image on its object
  engine::Ref<engine::ui::Label> title;
};

// What the menus of all types of points share: the clans' rows, the energy and the buttons.
class VersusEventSubMenuContainer final : public engine::Component {
 public:
  void Show(const VersusEvent& event, const IVersusEventMapPoint& point, engine::Object& placeOfClans);
  void UpdateTimer(const VersusEvent& event, const IVersusEventMapPoint& point);
  void Hide();

  engine::Ref<engine::ui::Button> startBattleButton, buyEnergyButton;
  engine::Ref<engine::ui::Button> blockButton;  // over the map while the sheet is expanded

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("buttonsContainer", self.buttonsContainer, {.required = true});
    field("startBattleButton", self.startBattleButton, {.required = true});
    field("startBattleActiveContainer", self.startBattleActiveContainer, {.required = true});
    field("startBattleInactiveContainer", self.startBattleInactiveContainer, {.required = true});
    field("restrictText", self.restrictText, {.required = true});
    field("buyEnergyButton", self.buyEnergyButton, {.required = true});
    field("blockButton", self.blockButton, {.required = true});
    field("energyText", self.energyText, {.required = true});
    field("attackButtonEnergyText", self.attackButtonEnergyText);
    field("energyTimerText", self.energyTimerText, {.required = true});
    field("clanListParent", self.clanListParent, {.required = true});
    field("clanRows", self.clanRows, {.required = true});
    field("safeAreaShadow", self.safeAreaShadow);
  }

 private:
  void ShowEnergy(const VersusEvent& event);

  engine::Ref<engine::Object> buttonsContainer, startBattleActiveContainer, startBattleInactiveContainer;
  engine::Ref<engine::Object> clanListParent, safeAreaShadow;
  engine::Ref<engine::ui::Label> restrictText, energyText, attackButtonEnergyText, energyTimerText;
  std::vector<engine::Ref<VersusEventClanAdditionalController>> clanRows;  // the first place first
};

// Lets the sheet grow until its list can be read.
class VersusEventSubMenuExpandController final : public engine::Component {
 public:
  void Inject(engine::ui::Button& sharedBlocker);
  void SetExpanded(bool on, bool force);  // forced: at once
  bool IsExpanded() const { return expanded; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("scroll", self.scroll, {.required = true});
    field("button", self.button, {.required = true});
    field("buttonGraphics", self.buttonGraphics, {.required = true});
    field("menuLayout", self.menuLayout, {.required = true});
    field("defaultHeight", self.defaultHeight, {.min = 0});
    field("expandedHeight", self.expandedHeight, {.min = 0});
    field("shadow", self.shadow, {.required = true});
  }

 private:
  void UpdateView();

  engine::Ref<engine::ui::ScrollView> scroll;
  engine::Ref<engine::ui::Button> button, blocker;
  engine::Ref<engine::Object> buttonGraphics;
  engine::Ref<engine::ui::LayoutElement> menuLayout;
  engine::Ref<engine::ui::Image> shadow;
  float defaultHeight = 244, expandedHeight = 446;
  bool expanded = false;
  engine::Tween motion;
};

// The sheet of a tapped point: what it brings, and who has stars there.
class VersusEventAttackSubMenuController final : public engine::Component {
 public:
  void Inject(VersusEvent& shown, VersusEventSubMenuContainer& widgets);
  void Show(const IVersusEventMapPoint& point);  // the event has data
  void Hide();
  void UpdateData();
  void UpdateTimer() { shared->UpdateTimer(*event, *currentMapPoint); }
  const IVersusEventMapPoint* CurrentMapPoint() const { return currentMapPoint; }  // none while it is hidden
  const engine::Object& Sheet() const { return expandController->GetObject(); }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("nameText", self.nameText, {.required = true});
    field("winRewardText", self.winRewardText, {.required = true});
    field("captureReward", self.captureReward, {.required = true});
    field("captureRewardText", self.captureRewardText, {.required = true});
    field("placeOfClans", self.placeOfClans, {.required = true});
    field("playerRow", self.playerRows.pattern, {.required = true});
    field("noPlayers", self.noPlayers);
    field("topBarClans", self.topBarClans);
    field("expandController", self.expandController, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> nameText, winRewardText, captureRewardText;
  engine::Ref<engine::Object> captureReward, placeOfClans, noPlayers;
  ShownCopies<VersusEventUserPreviewController> playerRows;
  TopBarClans topBarClans;
  engine::Ref<VersusEventSubMenuExpandController> expandController;

  engine::Ref<VersusEvent> event;
  engine::Ref<VersusEventSubMenuContainer> shared;
  const IVersusEventMapPoint* currentMapPoint = nullptr;
};

}  // namespace Tovaru::Clans
