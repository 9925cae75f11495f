/*
 * Declares the parts of the sheet that opens over the map for a tapped point. The attack menu owns
 * what is particular to its point and borrows one container, whose clan list and buttons can serve
 * several menus. Its expand controller borrows the blocker button from that same container.
 * Widgets named in Fields are bound from the layout, while the event, the container, the blocker
 * and the current point are set by code.
 */
#pragma once
#include "clans/events_ui/parts/clan_views.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/widgets/shown_copies.h"

namespace Tovaru::Clans {

// Says whether energy can be bought in this game at all.
class BuyEnergyButtonView final : public engine::Component {
 public:
  // Zero picks the noRestore text and background; another count picks the restore pair.
  void UpdateView(int32_t energyRestoreCount);

  static void Fields(auto& self, auto& field) {
    field("restoreLocalizeKey", self.restoreLocalizeKey, {.required = true});
    field("noRestoreLocalizeKey", self.noRestoreLocalizeKey, {.required = true});
    field("restoreBackground", self.restoreBackground, {.required = true});
    field("noRestoreBackground", self.noRestoreBackground, {.required = true});
    field("title", self.title);
  }

 private:
  std::string restoreLocalizeKey, noRestoreLocalizeKey;
  engine::Asset<engine::Sprite> restoreBackground, noRestoreBackground;  // for the image on its object
  engine::Ref<engine::ui::Label> title;
};

// What the menus of all types of points share: the clans' rows, the energy and the buttons.
class VersusEventSubMenuContainer final : public engine::Component {
 public:
  // Reads the event's data without a test, so the event must have some. The clan list stays under
  // placeOfClans after Hide, until the next Show moves it.
  void Show(const VersusEvent& event, const IVersusEventMapPoint& point, engine::Object& placeOfClans);
  // Decides anew whether the point can be attacked, besides writing the countdowns. The attack
  // button can thus open when a lock runs out, without a full Show.
  void UpdateTimer(const VersusEvent& event, const IVersusEventMapPoint& point);
  // Turns off the list and the buttons and brings back the shadow that Show took away.
  void Hide();

  engine::Ref<engine::ui::Button> startBattleButton, buyEnergyButton;
  engine::Ref<engine::ui::Button> blockButton;  // over the map while the sheet is expanded

  static void Fields(auto& self, auto& field) {
    field("buttonsContainer", self.buttonsContainer);
    field("startBattleButton", self.startBattleButton);
    field("startBattleActiveContainer", self.startBattleActiveContainer);
    field("startBattleInactiveContainer", self.startBattleInactiveContainer);
    field("restrictText", self.restrictText);
    field("buyEnergyButton", self.buyEnergyButton);
    field("blockButton", self.blockButton);
    field("energyText", self.energyText);
    // This label and safeAreaShadow may be absent from a layout, so code that uses them tests for
    // null first.
    field("attackButtonEnergyText", self.attackButtonEnergyText, {.optional = true});
    field("energyTimerText", self.energyTimerText);
    field("clanListParent", self.clanListParent);
    field("clanRows", self.clanRows, {.required = true});
    field("safeAreaShadow", self.safeAreaShadow, {.optional = true});
  }

 private:
  // Chooses between the attack and the purchase button; whether an attack is possible is left to
  // UpdateTimer, which Show calls right after it.
  void ShowEnergy(const VersusEvent& event);

  engine::Ref<engine::Object> buttonsContainer, startBattleActiveContainer, startBattleInactiveContainer;
  engine::Ref<engine::Object> clanListParent, safeAreaShadow;
  engine::Ref<engine::ui::Label> restrictText, energyText, attackButtonEnergyText, energyTimerText;
  std::vector<engine::Ref<VersusEventClanAdditionalController>> clanRows;  // the first place first
};

// Lets the sheet grow until its list can be read.
class VersusEventSubMenuExpandController final : public engine::Component {
 public:
  // Call it once, before the sheet is first shown. The blocker is kept and switched on and off
  // here, though it belongs to the container.
  void Inject(engine::ui::Button& sharedBlocker);
  // Without force, a call for the state that already holds does nothing.
  void SetExpanded(bool on, bool force);  // forced: at once
  // Tells the state that the sheet is heading for; during the motion the height on the screen may
  // still lag behind it.
  bool IsExpanded() const { return expanded; }

  static void Fields(auto& self, auto& field) {
    field("scroll", self.scroll);
    field("button", self.button);
    field("buttonGraphics", self.buttonGraphics);
    field("menuLayout", self.menuLayout);
    field("defaultHeight", self.defaultHeight, {.min = 0});
    field("expandedHeight", self.expandedHeight, {.min = 0});
    field("shadow", self.shadow);
  }

 private:
  void UpdateView();

  engine::Ref<engine::ui::ScrollView> scroll;
  engine::Ref<engine::ui::Button> button, blocker;
  engine::Ref<engine::Object> buttonGraphics;
  engine::Ref<engine::ui::LayoutElement> menuLayout;
  engine::Ref<engine::ui::Image> shadow;
  // The defaults let the sheet grow by 202, from 244 to 446. Nothing here checks that the second
  // is the larger.
  float defaultHeight = 244, expandedHeight = 446;
  bool expanded = false;
  // Kept so that a new toggle can stop a motion that is still running.
  engine::Tween motion;
};

// The sheet of a tapped point: what it brings, and who has stars there.
class VersusEventAttackSubMenuController final : public engine::Component {
 public:
  // Must precede Show and Hide, which both reach into the container.
  void Inject(VersusEvent& shown, VersusEventSubMenuContainer& widgets);
  // The point is kept by its address, so it has to outlive the time that the sheet is open.
  void Show(const IVersusEventMapPoint& point);  // the event has data
  void Hide();
  // Call it only while a point is open: the current point is followed without a test.
  void UpdateData();
  // The same holds here: between Show and Hide only.
  void UpdateTimer() { shared->UpdateTimer(*event, *currentMapPoint); }
  const IVersusEventMapPoint* CurrentMapPoint() const { return currentMapPoint; }  // none while it is hidden
  // This is the object of the expand controller, which need not be the one this component sits on.
  const engine::Object& Sheet() const { return expandController->GetObject(); }

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText);
    field("winRewardText", self.winRewardText);
    field("captureReward", self.captureReward);
    field("captureRewardText", self.captureRewardText);
    field("placeOfClans", self.placeOfClans);
    // The pattern from which a row is made for each player with stars on the point.
    field("playerRow", self.playerRows.pattern);
    field("noPlayers", self.noPlayers, {.optional = true});
    field("topBarClans", self.topBarClans);
    field("expandController", self.expandController);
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
