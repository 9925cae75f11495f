/*
 * Draws the battle button for one location. UpdateView asks the model what the location can bring,
 * rebuilds the row of icons and ends with the factor of gold.
 */
#include "game/ui/hub/selector/battle_button.h"

#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void BattleButtonView::SwitchState(State state) const {
  button->SetInteractableState(state == State::Active);
  SetShown(activeState, state == State::Active);
  SetShown(deActiveState, state == State::DeActive);
}

void BattleButtonView::UpdateView(const BattleButtonViewModel& model, int32_t locationIndex) {
  // The row is built anew on each call, so icons of the location before must go first.
  rewards.Clear();
  for (const CurrencyType type : model.GetAvailableCurrencyTypes(locationIndex)) {
    if (type == CurrencyType::Soft) continue;  // the factor stands for it
    // A currency without a view gets no icon.
    if (const CurrencyView* view = FindCurrencyView(type)) AddReward(view->icon);
  }
  if (const auto* icons = GetUiConfig().shopConfig.GetInstance(Shop::UI::ItemType::Shop)) {
    for (const RewardType type : model.GetRewardsExcludeCurrency(locationIndex))
      AddReward(icons->GetIcon(type, 0, 0));
  }
  ShowFactor(model, locationIndex);
}

// Leaves the icons alone, so it can be called by itself when just the factor or gold madness has
// changed.
void BattleButtonView::ShowFactor(const BattleButtonViewModel& model, int32_t locationIndex) const {
  factorText->SetText("×" + model.GetRewardFactor(locationIndex));
  goldMadnessBg->SetActive(model.IsGoldMadnessActive());
  defaultBg->SetActive(!model.IsGoldMadnessActive());
}

void BattleButtonView::AddReward(const Picture& icon) {
  if (icon.Exists()) ShowPicture(rewards.Add(), icon).Forget();
}

}  // namespace Tovaru::Game
