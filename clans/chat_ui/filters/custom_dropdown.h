#pragma once
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::Clans {

class ClanCore;

// A radio button or a check box with its words. It has a button on its object.
class CustomDropdownItem final : public engine::Component {
 public:
  void SetData(std::string text, bool isRadio, int32_t itsId);
  void ShowStatus(int32_t status) { check->SetActive(status == id); }

  static void Fields(auto& self, auto& field) {
    field("optionText", self.optionText);
    field("radioButtonObject", self.radioButtonObject);
    field("boxButtonObject", self.boxButtonObject);
    field("check", self.check);
  }

 private:
  engine::Ref<engine::ui::Label> optionText;
  engine::Ref<engine::Object> radioButtonObject, boxButtonObject, check;
  int32_t id = 0;
};

// "clans/chat/drop_down": a menu of options that stays open while they are chosen. A tap beside it closes it,
// and so does the back key.
class CustomDropdown final : public engine::Component {
 public:
  CustomDropdownItem& AddItem(std::string text, bool isRadio, int32_t id, Block<> onClick);
  void AddDivider();
  std::function<bool()> BeforeOpening;  // false keeps it closed

  void OnCreated() override;
  void OnDeactivated() override;

  static void Fields(auto& self, auto& field) {
    field("dropdownButton", self.dropdownButton);
    field("blockerButton", self.blockerButton);
    field("dropdownItem", self.dropdownItem);
    field("divider", self.divider);
    field("fade", self.fade);
    field("icon", self.icon);
    field("openedStateColor", self.openedStateColor);
    field("closedStateColor", self.closedStateColor);
    field("animationTime", self.animationTime, {.min = 0});
    field("easeType", self.easeType);
  }

 private:
  void SetOpen(bool on);

  engine::Ref<engine::ui::Button> dropdownButton, blockerButton;
  engine::Ref<engine::Object> dropdownItem, divider;  // switched off; their copies stand beside them
  engine::Ref<engine::ui::Group> fade;                // of the menu and the blocker
  engine::Ref<engine::ui::Graphic> icon;
  engine::Color openedStateColor = engine::kWhite, closedStateColor = engine::kWhite;
  float animationTime = 0.15f;
  engine::Ease easeType = engine::Ease::OutQuad;

  bool isOpen = false;
  engine::Tween animation;
  engine::Subscription backKey;
};

// Holds one setting, and tells what it has become.
class BaseCheckHandler : public engine::Referable {
 public:
  virtual int32_t Status() const { return status; }
  virtual void SetStatus(int32_t next) { updated.Raise(status = next); }
  const engine::Event<int32_t>& OnStatusUpdated() const { return updated; }

 protected:
  engine::EventSource<int32_t> updated;

 private:
  int32_t status = 0;
};

// Makes a menu the choice of one setting. The mark follows the handler, not the tap.
class UniversalCustomDropdown {
 public:
  struct Option {
    int32_t index = 0;
    std::string optionKey;
  };
  UniversalCustomDropdown(CustomDropdown& menu, BaseCheckHandler& handler, const std::vector<Option>& options,
                          std::function<bool()> canOpen);

 private:
  void UpdateItems(int32_t status) const;
  std::vector<engine::Ref<CustomDropdownItem>> items;
  engine::Subscription updates;
};

// Lets a member choose, in the menu on its object, which messages are pushed to him.
class PushSettingsController final : public engine::Component {
 public:
  void UpdateView(ClanCore& core);  // it hides from others

 private:
  std::unique_ptr<BaseCheckHandler> handler;
  std::optional<UniversalCustomDropdown> dropdown;
};

}  // namespace Tovaru::Clans
