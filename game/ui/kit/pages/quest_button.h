#pragma once
#include "engine/ui/label.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/pages/home_widget.h"

namespace Tovaru::Game {

// How many rewards wait, in all periods. It also counts while its page is hidden, but not during a battle.
class QuestsCounter final : public engine::Component {
 public:
  void Init();

  static void Fields(auto& self, auto& field) { field("text", self.counterText); }

 private:
  void UpdateView();

  engine::Ref<engine::ui::Label> counterText;
  bool isListening = false;
  engine::Bag disp;
};

// The home page's way to the quests. It is locked until they are open.
class QuestButton final : public engine::Component, public IHomeWidget {
 public:
  enum class State : int32_t { Active = 0, NotActive = 1 };

  void InitOnHome(engine::Bag& disp) override;

  static void Fields(auto& self, auto& field) {
    field("button", self.uiButton);
    field("counter", self.questsCounter);
    field("looks", self.looks.states);
  }

 private:
  void SwitchState(State state);

  engine::Ref<UIButton> uiButton;
  engine::Ref<QuestsCounter> questsCounter;
  StateObjects<State> looks;
};

inline engine::NameTable<QuestButton::State> EnumNames(QuestButton::State) {
  return {{"Active", QuestButton::State::Active}, {"NotActive", QuestButton::State::NotActive}};
}

}  // namespace Tovaru::Game
