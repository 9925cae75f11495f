#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/slider.h"
#include "game/quests/view/events_config.h"
#include "game/quests/view/quest_view_model.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game::Quests {

// How far a quest is, as a bar and in numbers.
class QuestProgressContainer final : public engine::Component {
 public:
  void SetProgress(float share) { slider->SetShare(share); }
  void SetText(std::string value) { text->SetText(std::move(value)); }

  static void Fields(auto& self, auto& field) {
    field("slider", self.slider);
    field("text", self.text);
  }

 private:
  engine::Ref<engine::ui::Slider> slider;
  engine::Ref<engine::ui::Label> text;
};

// Takes the reward, or leads to where it is earned.
class QuestTakeButton final : public engine::Component {
 public:
  enum class State : int32_t { Take = 0, NotTake = 1 };

  const engine::Event<>& OnClick() const { return button->OnClick(); }
  void SetState(State state);

  static void Fields(auto& self, auto& field) {
    field("button", self.button);
    field("looks", self.looks.states);
  }

 private:
  engine::Ref<UIButton> button;
  StateObjects<State> looks;
};

inline engine::NameTable<QuestTakeButton::State> EnumNames(QuestTakeButton::State) {
  return {{"Take", QuestTakeButton::State::Take}, {"NotTake", QuestTakeButton::State::NotTake}};
}

// Where a cell shows one kind of reward.
struct RewardData {
  RewardsConfig::RewardType rewardType{};
  engine::Ref<engine::Object> go;  // with an IRewardItem

  static void Fields(auto& self, auto& field) {
    field("rewardType", self.rewardType);
    field("go", self.go);
  }
};

// A quest's task, progress and reward, and its button.
class QuestItem final : public engine::Component {
 public:
  void Init(Quest& shown, IQuestView& model);
  void UpdateView();
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("root", self.root);
    field("takeButton", self.takeButton);
    field("progress", self.progressContainer);
    field("description", self.descText);
    field("rewards", self.rewardsItems);
    field("additionalReward", self.additionalRewardImage);
  }

 private:
  void TakeReward();  // if one is waiting
  void UpdateRewards() const;
  void UpdateButton() const;
  bool CanGo() const;
  void DropAdditionalReward() const;

  engine::Ref<engine::Object> root;  // where the money flies from
  engine::Ref<QuestTakeButton> takeButton;
  engine::Ref<QuestProgressContainer> progressContainer;
  engine::Ref<engine::ui::Label> descText;
  std::vector<RewardData> rewardsItems;
  engine::Ref<engine::ui::Image> additionalRewardImage;

  Quest* quest = nullptr;
  IQuestView* view = nullptr;
  engine::Bag disp;
};

// A row of a list of quests. It vanishes with its quest's last reward; the list closes the gap a frame later.
class QuestItemContainer final : public engine::Component {
 public:
  enum class State : int32_t { AvailableReward = 0, NotReward = 1 };

  void Init(Quest& quest, IQuestView& view);
  void Disable();

  static void Fields(auto& self, auto& field) {
    field("group", self.canvasGroup);
    field("questItems", self.questItems, {.required = true});
    field("looks", self.looks.states);
  }

 private:
  void UpdateView(const IQuestView& view);

  engine::Ref<engine::ui::Group> canvasGroup;
  std::vector<engine::Ref<QuestItem>> questItems;
  StateObjects<State> looks;
  engine::Bag disp;
};

inline engine::NameTable<QuestItemContainer::State> EnumNames(QuestItemContainer::State) {
  using enum QuestItemContainer::State;
  return {{"AvailableReward", AvailableReward}, {"NotReward", NotReward}};
}

}  // namespace Tovaru::Game::Quests
