#pragma once
#include "foundation/base/keys.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/tab_counters.h"

namespace Tovaru::Game {

enum class HubPageType : int32_t { None = 0, Shop = 1, Clans = 2, Heroes = 3, Castle = 4, Battle = 5 };
inline engine::NameTable<HubPageType> EnumNames(HubPageType) {
  using enum HubPageType;
  return {{"None", None},     {"Shop", Shop},     {"Clans", Clans},
          {"Heroes", Heroes}, {"Castle", Castle}, {"Battle", Battle}};
}

// What holds all tab bars still, as The<TabSwitches>().
struct TabSwitches {
  engine::Task<> current;          // the last one begun
  bool isPurchasePending = false;  // for real money; its button sets and clears it
};

// A tab at the foot of a hub page.
class TabItem final : public engine::Component, public ITutorialTarget {
 public:
  enum class State : int32_t { Active = 0, DeActive = 1, Locked = 2 };

  HubPageType PageType() const { return pageType; }
  bool IsLocked() const { return isLocked; }
  void TellWhatOpensIt() const;
  const engine::Event<>& OnClick() const { return button->OnClick(); }
  UIButton* GetTriggerTarget(TutorialTriggerKey) override { return button.Get(); }

  void SetTitleText();
  void SetCounterText(std::string text) const;  // of a tab that has a badge
  void SwitchState(HubPageType currentPage);
  void SwitchState(State state);

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("pageType", self.pageType);
    field("localizeKey", self.localizeKey);
    field("titles", self.titles);
    field("counterText", self.counterText, {.optional = true});
    field("on", self.activeState);
    field("off", self.deActiveState);
    field("locked", self.lockedState);
  }

 private:
  bool IsPageOpen() const;

  engine::Ref<UIButton> button;
  HubPageType pageType = HubPageType::None;
  LocalizeKey localizeKey;
  std::vector<engine::Ref<engine::ui::Label>> titles;
  engine::Ref<engine::ui::Label> counterText;
  engine::Ref<engine::Object> activeState, deActiveState, lockedState;
  bool isLocked = false;
};

// The tabs at the foot of the hub. Every page has a bar of its own, on which its own tab is raised.
class HubTabBarContainer final : public engine::Component, public ITutorialTarget {
 public:
  void InjectActivation(engine::Bag& disp);  // of its page
  void SwitchTab(HubPageType page);
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("currentActive", self.currentActive);
    field("storeCounter", self.storeCounter);
    field("castleCounter", self.castleCounter);
  }

 private:
  std::vector<TabItem*> Tabs() const { return GetObject().AllBelow<TabItem>(true); }
  TabItem* FindTab(HubPageType page) const;
  void ShowLooks() const;

  HubPageType currentActive = HubPageType::None;
  engine::Ref<TabCounter> storeCounter, castleCounter;
  std::optional<StoreCounterViewModel> storeModel;
  std::optional<CastleCounterViewModel> castleModel;
};

}  // namespace Tovaru::Game
