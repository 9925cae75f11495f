/*
 * Declares the views for two questions about saves: whether to go on with a found one, and which
 * of two to keep. Their scene parts come in through Fields, and OnCreated binds the buttons to the
 * private steps. Closing and the back press are overridden with nothing, so neither dismisses a
 * view and the player has to answer with its buttons.
 */
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/alerts/alert_controller.h"

namespace Tovaru::GameCore::Features::Alerts {

// Offers to go on with a save that was found. Starting over needs a second yes; the back key only leads from
// one question to the other.
class SaveRestoreAlertController final : public ClosableAlertControllerOf<SaveRestoreAlert> {
 public:
  void OnCreated() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    ClosableAlertController::Fields(self, field);
    field("startGroup", self.startGroup);
    field("restoreButton", self.restoreButton);
    field("noThanksButton", self.noThanksButton);
    field("confirmGroup", self.confirmGroup);
    field("startOverButton", self.startOverButton);
    field("cancelButton", self.cancelButton);
  }

 private:
  void ProcessShow() override;
  void ProcessHide() override;
  void ProcessClose() override {}
  void ProcessBackPress() override {}
  // False shows the first question, true the second. It may be called again at any time while the
  // alert is shown.
  void Ask(bool toConfirm);
  // Answers with the named handler of the payload, and hides only if that answer was taken.
  void Finish(Block<> SaveRestoreAlert::*handler);

  // Once Ask has run, just one of the two groups takes touches.
  engine::Ref<engine::ui::Group> startGroup, confirmGroup;
  engine::Ref<engine::ui::Button> restoreButton, noThanksButton, startOverButton, cancelButton;
  bool onConfirmState = false;  // the second question is asked
};

// Two saves differ: the player chooses one, may think again, and goes on with it.
class SaveSelectAlertController final : public FadingAlertControllerOf<SaveSelectAlert> {
 public:
  void UpdateView();  // how far each of them is
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    FadingAlertController::Fields(self, field);
    field("continueButton", self.continueButton);
    field("cancelButton", self.cancelButton);
    field("defaultColors", self.defaultColors);
    field("unselectedColors", self.unselectedColors);
    field("inDevice", self.inDevice, {.required = true});
    field("onCloud", self.onCloud, {.required = true});
    field("titleGroup", self.titleGroup);
    field("buttonsGroup", self.buttonsGroup);
    field("itemsRoot", self.itemsRoot);
    field("itemsRootAfterPos", self.itemsRootAfterPos);
    field("itemsRootStartPos", self.itemsRootStartPos);
  }

 private:
  struct Colors {
    // White stays for a part whose color is not set.
    engine::Color icon = engine::kWhite, title = engine::kWhite, time = engine::kWhite;

    static void Fields(auto& self, auto& field) {
      field("icon", self.icon);
      field("title", self.title);
      field("time", self.time);
    }
  };
  // One of the two saves.
  struct Item {
    engine::Ref<engine::ui::Button> button;
    engine::Ref<engine::ui::Image> icon;
    engine::Ref<engine::ui::Label> title, timeTitle, time;
    // These may be unset, as may single entries of unselectState, so ShowAs tests them before use.
    engine::Ref<engine::Object> shadow, idleState, selectState;
    std::vector<engine::Ref<engine::Object>> unselectState;

    static void Fields(auto& self, auto& field) {
      field("button", self.button);
      field("icon", self.icon);
      field("title", self.title);
      field("timeTitle", self.timeTitle);
      field("time", self.time);
      field("shadow", self.shadow, {.optional = true});
      field("idleState", self.idleState, {.optional = true});
      field("selectState", self.selectState, {.optional = true});
      field("unselectState", self.unselectState);
    }
  };
  // Both items are Idle until one is chosen; then that one is Selected and the other Unselected.
  enum class Look { Idle, Selected, Unselected };

  void ProcessClose() override {}
  void ProcessBackPress() override {}
  // Sends the answer for the chosen save before the base finishes the alert.
  void OnFadedOut() override;
  void Choose(Item& item);
  void Reconsider();
  void ShowAs(Item& item, Look look);
  // The callback runs when the move is done; left empty, nothing follows.
  void MoveItems(float to, std::function<void()> done = {});

  engine::Ref<engine::ui::Button> continueButton, cancelButton;
  Colors defaultColors, unselectedColors;
  Item inDevice, onCloud;
  engine::Ref<engine::ui::Group> titleGroup, buttonsGroup;
  engine::Ref<engine::Object> itemsRoot;
  // Heights of itemsRoot: after a choice, when the buttons come in, and before it.
  float itemsRootAfterPos = 0, itemsRootStartPos = 0;
  // Points at inDevice or onCloud in this same object and owns nothing; null while nothing is
  // chosen. Choose sets it and Reconsider clears it.
  Item* selected = nullptr;
};

}  // namespace Tovaru::GameCore::Features::Alerts
