/*
 * Drives the card of one hero: it shows his state, lifts the card out of the grid while it is
 * selected, puts him into a slot and opens his full screen. SetNewHeroData gives the card its hero
 * and draws him, and UpdateView can be repeated whenever his state changes. Select and
 * UnSelectHero work as a pair around lastSibIndex, the card's place in the grid. Slot changes go
 * to the slot manager, and the card doesn't call UpdateView after them.
 */
#include "game/ui/progression/heroes/hero_item.h"

#include "engine/audio/play.h"
#include "engine/tween/tween.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

// Each call subscribes again, so a card needs it just once. The handlers read idHero at the moment
// of the tap, so a card that is given another hero needs no new subscriptions.
void HeroItem::Init() {
  disp += btnChoose->OnClick().Subscribe([this] { ChooseHeroInSlot(); });
  disp += btnRemove->OnClick().Subscribe([this] { slots->RemoveHeroFromSlots(idHero); });
  disp += btnInfo->OnClick().Subscribe([this] { OpenHeroStat(); });
}

void HeroItem::SetNewHeroData(std::string key) {
  idHero = std::move(key);
  GetObject().SetName(idHero);
  UpdateView();
}

void HeroItem::UpdateView() {
  const bool isOpen = IsOpen(), isInSlot = heroes->HeroIsSelect(idHero);
  timerHeroItem->Init(idHero);
  openHeroContainer->SetActive(isOpen);
  closeHeroContainer->SetActive(!isOpen);
  SetShown(btnRemove, isInSlot);
  SetShown(btnChoose, !isInSlot);
  SetShown(inSlotMark, isInSlot);

  const Picture portrait = BaseRewardExtension::GetHeroDescription(idHero).bigPortrait;
  nameText->SetKey(BaseRewardExtension::GetHeroLocalizeKeyName(idHero));
  isOpen ? frame->Show(portrait, RarityOfHero(idHero)) : frame->ShowClosed(portrait);

  // UpdateProgress needs saved data, so a closed hero skips it and counts as Short, which also
  // gives him the info text.
  const Cards cards = isOpen ? UpdateProgress() : Cards::Short;
  looks.Show(cards);
  upgradeOrInfoText->SetKey(cards == Cards::Enough ? "HERO_UPGRADE" : "HERO_INFO");
}

HeroItem::Cards HeroItem::UpdateProgress() {
  // Throws if the hero has no saved data, so this must be called for an open hero only.
  const HeroSaveData saved = heroes->GetSaveDataHero(idHero).value();
  level->UpdateViewLevel(saved.level);
  const LevelUpgradeData* next = heroes->GetNextLvlUpgrade(idHero);
  if (!next) {
    countCardSlider->SetShare(1);
    countSliderText->SetText(engine::ToUpper(GameCore::Localize("PRICE_MAX")));
    return Cards::AtMaximum;
  }
  const bool isEnough = saved.countCards >= next->countCardUpgrade;
  // The test comes first, so a level that takes no cards causes no division by zero. With 5 of 20
  // cards the share is 0.25; with 30 of 20 it stays at 1.
  countCardSlider->SetShare(isEnough ? 1 : float(saved.countCards) / float(next->countCardUpgrade));
  countSliderText->SetText(engine::Format("{0} / {1}", saved.countCards, next->countCardUpgrade));
  return isEnough ? Cards::Enough : Cards::Short;
}

// UpdateView brings both back: it starts the timer again, and the released frame no longer
// remembers its picture and so loads it anew.
void HeroItem::Disable() {
  timerHeroItem->Disable();
  frame->Release();
}

void HeroItem::Select() {
  if (IsSelected()) return;
  engine::Object& card = GetObject();
  The<engine::ui::Layouts>().FinishNow(*card.Parent());  // it stays where the grid has put it last
  lastSibIndex = card.SiblingIndex();
  card.Get<engine::ui::LayoutElement>().SetIgnored(true);
  card.SetSiblingIndex(card.Parent()->Children().size());
  // The panel fills the gap in the grid. If the card stood at index 2, the cards after it move
  // down by one when it leaves, and the panel at index 2 pushes them back to where they were.
  fakePanel->SetParent(card.Parent());
  fakePanel->SetSiblingIndex(*lastSibIndex);
  fakePanel->SetActive(true);
  selectItem->SetActive(true);
  selectItem->SetScale({1, 0.8f, 1});
  engine::Tween::Scale(*selectItem, 1, 0.2f).SetEase(engine::Ease::OutBack).SetRealTime();
}

void HeroItem::UnSelectHero() {
  if (!IsSelected()) return;
  fakePanel->SetActive(false);
  // The panel has to leave the grid before the card returns, or it would still count as a sibling
  // when the card takes its old index.
  fakePanel->SetParent(&GetObject());
  GetObject().SetSiblingIndex(*std::exchange(lastSibIndex, std::nullopt));
  GetObject().Get<engine::ui::LayoutElement>().SetIgnored(false);
  selectItem->SetActive(false);
}

void HeroItem::ChooseHeroInSlot() {
  // A hero who is already in a slot is left alone, without the sound or a second request.
  if (heroes->HeroIsSelect(idHero)) return;
  engine::audio::PlaySound("sword");
  slots->SelectHero(idHero);
  UnSelectHero();
}

void HeroItem::OpenHeroStat() const {
  using namespace Managers::Router;
  LazyInject<IRouter>()->GoTo(RoutKeys::Alerts::heroStatAlert, LoadingScreenKeys::loading, false,
                              {RoutArgKeys::Alerts::HeroStatAlert::heroStatData({idHero})});
}

// Gives the tutorial the button that belongs to its key; for any other key the result is null.
UIButton* HeroItem::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::SelectHero) return btnSelect.Get();
  return key == TutorialTriggerKey::ChooseHero ? btnChoose.Get() : nullptr;
}

}  // namespace Tovaru::Game
