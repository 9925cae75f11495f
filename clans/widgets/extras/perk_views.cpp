/*
 * Fills the views of a single perk and slides a card about it in and out. The card's Show hands
 * the perk to a PerkView, which writes the texts and passes perk and data on to the PerkIconView
 * made from the perk's template. That view reads what SetPerk stored, so SetPerk has to come
 * before Show or ShowBlocked.
 */
#include "clans/widgets/extras/perk_views.h"

#include "clans/core/localization_keys.h"
#include "engine/core/format.h"
#include "engine/ui/ui_tweens.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::Clans {

void PerkIconView::SetPerk(GamePerk perk, PerkData data) {
  gamePerk = perk;
  perkData = std::move(data);
}

void PerkIconView::Show(bool useBigIcon) {
  unlockedState->SetActive(true);
  lockedState->SetActive(false);
  // Narrows from 64 bits without wrapping: 5000000000 becomes 2147483647, and an id below -1
  // becomes -1.
  const auto index = int32_t(std::clamp<int64_t>(gamePerk.id, -1, INT32_MAX));
  const GameCore::SpritePack& pack =
      Core()->Configuration().perksConfig.perkIcons.GetIconByIndexOrDefault(index);
  iconImage->SetSprite(useBigIcon ? pack.bigIcon : pack.smallIcon).Forget();
  SetAvailableState();
}

void PerkIconView::ShowBlocked() {
  unlockedState->SetActive(false);
  lockedState->SetActive(true);
  SetBlockedState();
}

void PerkIconView::SetBlockedState() {
  if (blockedText) blockedText->SetText(perkData.BlockedIconText);
}

void PerkView::SetData(const GamePerk& perk, const PerkData& data) {
  ShowIcon(perk, data);
  levelText->SetText(
      GameCore::Features::Alerts::UpperText(LocalizationKeys::PerksShortLevel, std::to_string(perk.level)));
  if (descriptionText)
    descriptionText->SetText(data.DescriptionProvider ? data.DescriptionProvider->Description() : "");
  if (bonusText)
    bonusText->SetText(data.LevelDataProvider
                           ? engine::Format("+{0:0.##}", data.LevelDataProvider->GetLevelBonus(perk.level))
                           : "");
}

// A row of a chat shows one perk after the other, and their icons may differ in kind.
void PerkView::ShowIcon(const GamePerk& perk, const PerkData& data) {
  // Makes a new icon only when the template differs from the last one, so perks that share a
  // template reuse the object. An empty template leaves no icon.
  if (std::exchange(iconTemplate, data.IconTemplate) != data.IconTemplate) {
    icon = iconTemplate.empty() ? engine::Instance()
                                : engine::Instance(engine::Instantiate(iconTemplate, iconViewRoot.Get()));
  }
  if (!icon.Get()) return;
  auto& view = icon.Get()->Get<PerkIconView>();
  view.SetPerk(perk, data);
  view.Show(useBigIcon);
}

void PerksScreenController::OnCreated() {
  for (const auto& button : closeButtons) bag += button->OnClick().Subscribe([this] { Hide(); });
}

void PerksScreenController::Show(const PerkData& data, const GamePerk& perk) {
  GetObject().SetActive(true);
  perkView->SetData(perk, data);
  // The height read next depends on the texts just set, so the layout has to be settled first. A
  // card 400 high then starts at y -400 and slides to 0.
  engine::The<engine::ui::Layouts>().FinishNow(GetObject());
  content->Rect().SetAnchoredPosition({0, -content->Rect().Size().y});
  Slide(true);
}

void PerksScreenController::Slide(bool in) {
  // A Hide soon after Show would otherwise leave two tweens pulling the card both ways.
  slide.Kill();
  slide = engine::Sequence()
              .Append(engine::ui::Fade(*fade, in ? 1 : 0, animationTime))
              .Join(engine::Tween::MoveAnchoredY(*content, in ? 0 : -content->Rect().Size().y, animationTime)
                        .SetEase(animationTweenType))
              .SetRealTime()
              .SetTarget(*this)
              .OnDone([this, in] { GetObject().SetActive(in); });
}

}  // namespace Tovaru::Clans
