/*
 * Fills a card widget from a CardInfo, or from a price when the slot is for sale, and turns
 * presses on its face into two events. ShowCard and ShowForSale both set `card` before they call
 * SetState, which derives the frame from it. Presses are followed between OnActivated and
 * OnDeactivated; OnFrame measures the hold, and a hold long enough to raise longTouches suppresses
 * the click of the same press.
 */
#include "game/ui/progression/cards/card_view.h"

#include "engine/core/clock.h"
#include "engine/tween/tween.h"
#include "game/api/upgrades.h"

namespace Tovaru::Game {

std::string CardGainText(const CardInfo& card) {
  return engine::Format("<color=text>{0}</color> ▸ {1}", card.Value(), card.NextLevelPropertyValue());
}

void CardViewItem::ShowCard(CardInfo* next) {
  card = next;
  SetState(!card               ? CardViewState::Empty
           : card->Level() < 1 ? CardViewState::Closed
                               : CardViewState::Occupied);
  // False without a `levelUp` button in the template, so such a widget shows the property's name
  // and plain value, and the button lines below are never reached.
  const bool canLevelUp = card && levelUpButton && card->CanBeLeveledUp();
  SetShown(levelUpButton, canLevelUp);
  SetShown(propertyName, card && !canLevelUp);
  SetShown(equippedMark, card && cards->State().IsEquipped(*card));
  if (!card) return;
  ShowPictures();
  ShowTexts(canLevelUp);
  if (!canLevelUp) return;
  const PurchaseCheck check = cards->CheckLevelUp(*card);
  levelUpButton->SetCurrency(check.price.currency);
  levelUpButton->SetPrice(check.price.value);
  levelUpButton->SetActive(bool(check));
}

// `slotPrice` is used without a test, so a template put up for sale must have it. Clearing `card`
// gives the frame of level 0.
void CardViewItem::ShowForSale(const Price& price, UpgradePropertyButton::State offer) {
  card = nullptr;
  SetState(CardViewState::Buy);
  slotPrice->SetCurrency(price.currency);
  slotPrice->SetPrice(price.value);
  slotPrice->SwitchState(offer);
}

void CardViewItem::SetState(CardViewState next) {
  using enum engine::ui::TapEffect;
  state = next;
  looks.Show(state);
  button->SetMeaning({"", state == CardViewState::Buy ? Costs : LeadsOn});
  const size_t level = card ? size_t(card->Level()) : 0;
  // Levels past the list take the last frame: with 3 frames, level 5 gives min(5, 2) = 2. An empty
  // list has to be ruled out first, as size() - 1 would wrap around.
  if (!frames.empty()) ShowPicture(*frame, frames[std::min(level, frames.size() - 1)]).Forget();
}

void CardViewItem::ShowPictures() const {
  const Picture icon = The<IPropertyLabels>().LabelOf(card->PropertyKey()).icon;
  const Picture own = "cards/" + card->Id();  // a card that came with the tuning files has none
  ShowPicture(*picture, own.Exists() ? own : icon).Forget();
  picture->SetColor(state == CardViewState::Closed ? engine::Color{0.1f, 0.12f, 0.28f, 0.55f}
                                                   : engine::Color{1, 1, 1, 1});
  if (propertyIcon) ShowPicture(*propertyIcon, icon).Forget();
}

void CardViewItem::ShowTexts(bool canLevelUp) const {
  const bool isAtTop = card->Level() >= card->MaxLevel();
  if (cardName) cardName->SetKey(card->Name());
  if (levelText) levelText->SetText(engine::ToText(card->Level()));
  if (propertyName) propertyName->SetKey(The<IPropertyLabels>().LabelOf(card->PropertyKey()).nameKey);
  if (cardPropertyValue)
    cardPropertyValue->SetText(canLevelUp ? CardGainText(*card) : engine::Format("+{0}", card->Value()));
  // A count of 3 out of 4 fills 0.75. At the top level the bar is full whatever the count, and
  // max(1, ...) keeps a next count of 0 from dividing by zero.
  if (progress)
    progress->SetShare(isAtTop ? 1 : float(card->Count()) / float(std::max(1, card->NextCount())));
  if (!cardCount) return;
  if (isAtTop) return cardCount->SetKey("PRICE_MAX");
  cardCount->SetText(engine::Format("{0}/{1}", card->Count(), card->NextCount()));
}

void CardViewItem::Celebrate() const {
  engine::Tween::KillAll(GetObject());
  GetObject().SetScale(1.2f);
  engine::Tween::Scale(GetObject(), 1, 0.45f).SetEase(engine::Ease::OutBack).SetRealTime();
}

void CardViewItem::OnActivated() {
  presses += button->OnDown().Subscribe([this] {
    // Cleared at the next press and not on release, so the click handler can still tell that this
    // press was a hold.
    pressTime = 0;
    wasHeld = false;
  });
  presses += button->OnUp().Subscribe([this] { pressTime.reset(); });
  presses += button->OnClick().Subscribe([this] {
    if (!wasHeld) clicks.Raise();
  });
}

void CardViewItem::OnDeactivated() {
  presses.Clear();
  // A press cut short by hiding must not go on counting when the widget is shown again.
  pressTime.reset();
}

void CardViewItem::OnFrame() {
  constexpr float kLongPressSeconds = 1;
  if (!pressTime || state != CardViewState::Occupied) return;
  *pressTime += The<engine::Clock>().UnscaledDelta();
  if (*pressTime <= kLongPressSeconds) return;
  // Stops the count, so one press raises longTouches once, however long it lasts.
  pressTime.reset();
  wasHeld = true;
  longTouches.Raise();
}

}  // namespace Tovaru::Game
