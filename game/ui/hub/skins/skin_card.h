/*
 * Declares the card of a skin and the two sets of states it can show. SkinButtonType says what the
 * player can do with the skin and selects among looks; SkinCardState says only whether it is worn
 * and selects among viewParams. Both are worked out from the model, which Init must set before
 * anything else is called.
 */
#pragma once
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/basics/ui_button.h"
#include "game/ui/kit/skins/skin_view_model.h"

namespace Tovaru::Game {

// The numbers give no order of preference; GetOptimalState makes the choice.
enum class SkinButtonType : int32_t {
  AvailableSelect = 0,  // it can be put on
  NotPayment = 1,       // it can be bought
  Select = 2,           // it is worn
  InfoCondition = 3     // it is locked
};
// The parameter only picks the overload for this enum. A new state needs an entry here too.
inline engine::NameTable<SkinButtonType> EnumNames(SkinButtonType) {
  using enum SkinButtonType;
  return {{"AvailableSelect", AvailableSelect},
          {"NotPayment", NotPayment},
          {"Select", Select},
          {"InfoCondition", InfoCondition}};
}

enum class SkinCardState : int32_t { None = 0, Selected = 1, NotSelected = 2 };
inline engine::NameTable<SkinCardState> EnumNames(SkinCardState) {
  using enum SkinCardState;
  return {{"None", None}, {"Selected", Selected}, {"NotSelected", NotSelected}};
}

// The card of one skin. Its picture opens the skin's alert; of its buttons the one that fits is shown.
class CastleSkinViewItem final : public engine::Component {
 public:
  void Init(std::shared_ptr<CastleSkinItemViewModel> skin);
  void SwitchState(SkinCardState state) const { viewParams.Show(state); }
  // Stops the updates but keeps the model and the last look; Init starts them again.
  void Disable() { disp.Clear(); }

  static void Fields(auto& self, auto& field) {
    field("tipsButton", self.tipsButton);
    field("buttons", self.buttons);
    field("looks", self.looks.states);
    field("viewParams", self.viewParams.states);
    field("picture", self.picture, {.optional = true});
    field("title", self.title, {.optional = true});
  }

 private:
  SkinButtonType GetOptimalState() const;
  void UpdateView() const;
  void ClickButton() const;

  engine::Ref<UIButton> tipsButton;
  // All of them share one handler, which goes by the skin's state and not by which button was
  // clicked.
  std::vector<engine::Ref<UIButton>> buttons;
  StateObjects<SkinButtonType> looks;
  StateObjects<SkinCardState, UnlistedState::ChangesNothing> viewParams;
  engine::Ref<engine::ui::Image> picture;
  engine::Ref<engine::ui::Label> title;
  std::shared_ptr<CastleSkinItemViewModel> model;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
