#pragma once
#include "engine/ui/recycling_list.h"
#include "game/quests/quests_manager.h"
#include "game/quests/view/quest_view_model.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/progression/quests/quest_timer.h"

namespace Tovaru::Game::Quests {

// A period's name, the rewards that wait in it and the time that it has left.
class SelectTabButton final : public engine::Component {
 public:
  enum class State : int32_t { Select = 0, NotSelect = 1 };

  void Init(QuestList ofPeriod, QuestPeriodType type);
  void UpdateView();
  void SwitchState(State state);
  void Disable() { timer->Disable(); }
  const engine::Event<>& OnClick() const { return button->OnClick(); }

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("title", self.titleText);
    field("counter", self.counter);
    field("counterText", self.counterText);
    field("timer", self.timer);
    field("on", self.selectState, {.optional = true});
    field("off", self.notSelectState, {.optional = true});
  }

 private:
  engine::Ref<UIButton> button;
  engine::Ref<engine::ui::Label> titleText, counterText;
  engine::Ref<engine::Object> counter, selectState, notSelectState;
  engine::Ref<QuestTimerContainer> timer;
  QuestList quests;
  QuestPeriodType period{};
};

// Says when the period's quests change, and offers to change them now. Achievements never do.
class QuestsResetContainer final : public engine::Component {
 public:
  enum class State : int32_t { None = 0, Active = 1, InActive = 2 };

  void Init(QuestPeriodType type, QuestList ofPeriod);
  void SwitchState(State next);
  void Disable();
  const engine::Event<>& OnSuccess() const { return adsButton->OnSuccess(); }

  static void Fields(auto& self, auto& field) {
    field("adsButton", self.adsButton);
    field("timer", self.timer);
    field("looks", self.looks.states);
  }

 private:
  engine::Ref<AdsButton> adsButton;
  engine::Ref<QuestTimerContainer> timer;
  StateObjects<State> looks;
  QuestList quests;
  QuestPeriodType period{};
  State state = State::None;
};

inline engine::NameTable<QuestsResetContainer::State> EnumNames(QuestsResetContainer::State) {
  using enum QuestsResetContainer::State;
  return {{"None", None}, {"Active", Active}, {"InActive", InActive}};
}

// On a list: leaves a sideways drag to whatever above it can be dragged.
class ScrollHandler final : public engine::Component, public engine::ui::IDrag {
 public:
  void OnBeginDrag(const engine::ui::PointerEvent& event) override;
  void OnDrag(const engine::ui::PointerEvent&) override {}
  void OnEndDrag(const engine::ui::PointerEvent&) override {}
};

// The quests of one period.
class QuestsTabItem final : public engine::Component {
 public:
  enum class State : int32_t { NotQuests = 0, Active = 1 };

  void Init(QuestPeriodType type, QuestList ofPeriod);
  void Activation(bool isActive);
  void ScrollToTop();
  void Disable();
  void OnFrame() override;

  const std::vector<Quest*>& ActiveQuests() const { return activeQuests; }  // in the order of the list
  // How far the list is from its top, roughly in windows.
  float GetCalcStepScroll() const;
  const engine::Event<float>& OnScroll() const { return scrolled; }

  static void Fields(auto& self, auto& field) {
    field("list", self.listView);
    field("scroll", self.scrollView);
    field("resetContainer", self.resetContainer);
    field("resetHint", self.resetHint, {.optional = true});
    field("note", self.note, {.optional = true});
    field("passPoints", self.passPoints);
    field("looks", self.looks.states);
  }

 private:
  void UpdateView();
  void UpdateActiveQuests();
  engine::Task<> ReloadInNextFrame();
  void ShowInList(std::vector<Quest*> listed);
  void TellScroll();

  engine::Ref<engine::ui::RecyclingList> listView;
  engine::Ref<engine::ui::ScrollView> scrollView;  // of the list, which knows it only once it has been shown
  engine::Ref<QuestsResetContainer> resetContainer;
  engine::Ref<engine::Object> resetHint;  // in the place of a list that only a reset can fill
  engine::Ref<engine::Object> note;       // fills the paper below a short list
  engine::Ref<engine::Object> passPoints;
  StateObjects<State> looks;

  LazyInject<QuestsManager> manager;
  QuestPeriodType period{};
  QuestList quests;
  std::vector<Quest*> activeQuests;
  std::map<const Quest*, QuestViewModel> viewModels;
  bool canReset = false, isReloadPending = false;
  engine::CancelSource reload;
  engine::EventSource<float> scrolled;
  engine::Bag disp;
};

inline engine::NameTable<QuestsTabItem::State> EnumNames(QuestsTabItem::State) {
  return {{"NotQuests", QuestsTabItem::State::NotQuests}, {"Active", QuestsTabItem::State::Active}};
}

}  // namespace Tovaru::Game::Quests
