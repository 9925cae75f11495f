/*
 * Writes the price, levels, currency icon and state of an upgrade button into its labels and
 * images, and fills the icon item beside it. Each setter stands alone and may be called in any
 * order.
 */
#include "game/ui/kit/purchases/upgrade_button.h"

#include "engine/core/wait.h"
#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void UpgradePropertyButton::SwitchState(State state) {
  // At most one look is on; in Max without a maxState object, neither of the others shows.
  SetShown(defaultState, state == State::Active);
  SetShown(notActiveState, state == State::NotActive);
  SetShown(maxState, state == State::Max);
}

void UpgradePropertyButton::SetPrice(double amount) { SetPrice(Utils::AmountUtils::ToPrettyString(amount)); }

void UpgradePropertyButton::SetPrice(const std::string& text) {
  for (const auto& label : priceTexts) label->SetText(text);
}

void UpgradePropertyButton::SetPrice(const LocalizeKey& key) {
  for (const auto& label : priceTexts) label->SetKey(key);
}

void UpgradePropertyButton::SetLevel(int32_t levelsToUpgrade) {
  const std::string text = "+" + engine::ToUpper(GameCore::Localize(levelsKey.Text(), {levelsToUpgrade}));
  for (const auto& label : levelsToUpgradeText) {
    label->SetText(text);
    // Switches the label's parent, so that whatever surrounds the text disappears with it.
    label->GetObject().Parent()->SetActive(levelsToUpgrade > 0);
  }
}

void UpgradePropertyButton::SetCurrencySprite(const Picture& picture) {
  for (const auto& image : currencyImages) ShowPicture(*image, picture).Forget();
}

void UpgradePropertyButton::SetCurrency(CurrencyType type) {
  // A currency without a view leaves the earlier icon in place.
  if (const CurrencyView* view = FindCurrencyView(type)) SetCurrencySprite(view->icon);
}

void UpgradePropertyButton::SetIconState(bool isShown) {
  for (const auto& image : currencyImages) SetShown(image, isShown);
}

engine::Task<> UpgradePropertyIconItem::SetIcon(const Picture& picture) {
  // Both loads start before the wait, and the returned task covers whichever images exist.
  std::vector<engine::Task<>> loads;
  for (const auto& image : {propertyIcon, shadowIcon}) {
    if (image) loads.push_back(ShowPicture(*image, picture));
  }
  return engine::All(std::move(loads));
}

void UpgradePropertyIconItem::SetTextLevel(std::string text) {
  if (textLevel) textLevel->SetText(std::move(text));
}

}  // namespace Tovaru::Game
