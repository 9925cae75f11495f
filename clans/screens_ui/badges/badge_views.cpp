/*
 * Shows one badge at one level and turns taps into actions. SetData stores what to show, resets
 * what an earlier use left behind and calls the virtual UpdateView, so a pooled view can be bound
 * again at any time. The buying variant adds a price and a second button.
 */
#include "clans/screens_ui/badges/badge_views.h"

namespace Tovaru::Clans::Badges {

void BaseBadgeController::OnCreated() {
  bag += button->OnClick().Subscribe([this] { Click(); });
}

void BaseBadgeController::SetData(IBadgesStorage& from, const IGameBadgeConfiguration& definition,
                                  int32_t level, BadgeSpawnType type) {
  storage = &from;
  gameBadge = &definition;
  currentLevel = level;
  spawnType = type;
  // Callers must therefore set their own handler and mark after SetData, not before.
  OnButtonClicked = nullptr;
  SetMarked(false);
  UpdateView();
}

void BaseBadgeController::UpdateView() {
  const CoreBadgeDataContainer& pictures = storage->BadgeDataContainer();
  iconImage->Image().SetMaterial({.tone = Locked() ? engine::Tone::Grey : engine::Tone::Normal});
  iconImage
      ->SetSprite(useSmallIcon ? pictures.GetSmallIcon(BadgeId(), currentLevel, Offset())
                               : pictures.GetMediumIcon(BadgeId(), currentLevel, Offset()))
      .Forget();
  if (descriptionText)
    descriptionText->SetText(storage->GetLocalizedDescription(BadgeId(), Offset(), currentLevel));
}

void BaseBadgeController::SetMarked(bool on) {
  if (activeImage) activeImage->SetActive(on);
}

void BaseBadgeController::Click() {
  if (const Block<> action = OnButtonClicked) return action();  // a copy, as it may bind this view anew
  // Before the first SetData there is no storage. A locked badge without a handler ignores the
  // tap.
  if (storage && !Locked()) storage->ShowBadgeAlert(BadgeId(), currentLevel);
}

void BuyBadgeController::OnCreated() {
  BaseBadgeController::OnCreated();
  // A copy, as it may bind this view anew.
  bag += buyButton->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(Block<>(OnBuyClicked)); });
}

void BuyBadgeController::UpdateView() {
  BaseBadgeController::UpdateView();
  // The offset counts here as for the pictures: a locked badge is priced for the level after the
  // current one. A negative price means no button.
  const int32_t crystals = gameBadge->GetPrice(LevelIndex(CurrentLevel(), Offset()));
  buyButton->GetObject().SetActive(Locked() && crystals >= 0);
  price->Show(crystals);
}

}  // namespace Tovaru::Clans::Badges
