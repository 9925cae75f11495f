/*
 * Writes a laboratory's view model into the labels, icons, buttons and slider of its row. Each
 * face runs the shared part in LabFace first and then fills its own. UpdateIcons sets the icon and
 * the currency, UpdateView the texts, prices and button states.
 */
#include "game/ui/kit/labs/lab_faces.h"

#include "engine/core/numbers.h"
#include "framework/localization/localization_feature.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/view_config/time_texts.h"

namespace Tovaru::Game {

void LabFace::UpdateIcons(const ILabValuesViewModel& lab) const {
  propertyIconItem->SetIcon(lab.Icon()).Forget();
}

void LabFace::UpdateView(const ILabValuesViewModel& lab) const {
  // An empty text hides its label instead of leaving a blank one.
  const auto show = [](const engine::Ref<engine::ui::Label>& label, std::string text) {
    SetShown(label, !text.empty());
    label->SetText(std::move(text));
  };
  show(currentValText, lab.CurrentValue());
  show(nextValText, lab.NextValue());
  SetShown(arrowNext, !lab.IsMaxLevel());
  // Levels count from 0 and a missing one is taken as -1, so the text is 0 before the first
  // research and 1 at level 0.
  propertyIconItem->SetTextLevel(engine::ToText(lab.CurrentLevel().value_or(-1) + 1));
  nameText->SetText(GameCore::Localize(lab.NameKey()));
  const std::string description = lab.DescriptionKey();
  show(descriptionText, description.empty() ? "" : GameCore::Localize(description));
}

// The first match wins: a laboratory at its highest level shows MaxLevel even if it is locked too.
// What is left over, also one that is being researched, ends as NotAvailableByPrice.
NotLearnState NotLearnStateOf(const ILabValuesViewModel& lab) {
  if (lab.IsMaxLevel()) return NotLearnState::MaxLevel;
  if (lab.IsLockedNextLearnDefault()) return NotLearnState::MaxLearnSlot;
  return lab.IsAvailableUpgrade() && !lab.IsLearn() ? NotLearnState::Available
                                                    : NotLearnState::NotAvailableByPrice;
}

void NotLearnLabItem::UpdateIcons(const ILabValuesViewModel& lab) const {
  LabFace::UpdateIcons(lab);
  // Without a next price the button keeps the currency it had.
  if (const auto price = lab.PriceNextLevel()) button->SetCurrency(price->currency);
}

void NotLearnLabItem::UpdateView(const ILabValuesViewModel& lab) const {
  LabFace::UpdateView(lab);
  const NotLearnState state = NotLearnStateOf(lab);
  looks.Show(state);
  state == NotLearnState::MaxLevel ? button->SetMaxLevelState()
                                   : button->SetActive(state == NotLearnState::Available);
  button->SetPrice(lab.PriceNextLevel().value_or(Price{}).value);
  timerText->SetText(DurationText(engine::Saturate<int64_t>(lab.TimeUpgradeNext().value_or(0))));
}

void LearnLabItem::UpdateIcons(const ILabValuesViewModel& lab) const {
  LabFace::UpdateIcons(lab);
  button->SetCurrency(lab.PriceAcceleration().currency);
}

void LearnLabItem::UpdateView(const ILabValuesViewModel& lab) const {
  LabFace::UpdateView(lab);
  button->SetPrice(lab.PriceAcceleration().value);
  // The player's money can change while the research runs, so each redraw asks again.
  button->SetActive(engine::The<MetaCurrencyManager>().CanBuy(lab.PriceAcceleration()));
  SetShown(button, lab.IsAvailableAcceleration());
  progressSlider->SetShare(lab.ProgressNext());
  progressTimerText->SetText(CountdownText(double(lab.SecondsLeft())));
}

}  // namespace Tovaru::Game
