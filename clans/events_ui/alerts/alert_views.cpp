/*
 * Fills the alerts of the versus event when they are shown and handles their buttons. Each
 * ProcessShow takes the event from ShownEvent, which throws if the event or its game module is
 * absent, so the code behind it uses both without checks. Buying energy is the one action here
 * that waits for an answer: it runs as a task beside the alert and has to find out afterwards
 * whether the alert still exists.
 */
#include "clans/events_ui/alerts/alert_views.h"

#include "clans/core/clan_core.h"
#include "clans/events/events_core.h"
#include "clans/widgets/clan_screens.h"
#include "engine/core/format.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/panels/core_screens.h"

namespace Tovaru::Clans {

using Alerts::UpperText;

namespace {

VersusEvent& ShownEvent() {
  VersusEvent* event = FindVersusEvent();
  if (!event || !event->GameModule()) throw std::logic_error("An alert of the versus event needs that event");
  return *event;
}

}  // namespace

// ---- Chests ----

void VersusEventChestAlertController::OnCreated() {
  FadingAlertController::OnCreated();
  bag += okButton->OnClick().Subscribe([this] { ProcessClose(); });
}

void VersusEventChestAlertController::ProcessShow() {
  FadingAlertController::ProcessShow();
  const VersusEventViewConfig& views = ShownEvent().EventViewConfig();
  const VersusChest& chest = Payload().ChestEntity;
  header->SetText(UpperText(placeLocalizationKey, engine::ToText(chest.ClanPlace)));
  buttonLabel->SetText(UpperText(Payload().IsRewardInfo() ? okLocalizationKey : takeLocalizationKey));
  backgroundView->SetSprite(views.chestBackground).Forget();
  ShowChestView(*chestViewRoot, views, &chest);
  awardsSpawnController->Initialize(views, chest);
}

// A prize clears the screen for the cards that the game shows.
void VersusEventChestAlertController::ProcessClose() {
  if (!IsShown() || !alert) return;
  if (Payload().IsRewardInfo()) return Hide();
  // Copied out first: answering and closing can end this alert, so none of its members are used
  // after Answer.
  const Block<> showPaid = Payload().ShowPaid;
  const engine::Ref<Alerts::AlertsFeature> queue = alerts;
  if (!Answer(Payload().GetBlock)) return;
  if (auto* screens = GameCore::Features::Screens::CoreScreens()) screens->CloseCurrentPanel();
  queue->CloseAllAlerts();
  // Comes last, since CloseAllAlerts would also close an alert raised by this call.
  DelegateUtils::SafeInvoke(showPaid);
}

void VersusEventChestController::SetData(const VersusEvent& event, int32_t place) {
  const VersusChest* chest = event.GameModule()->GetChestByPlace(place);
  placeText->SetText(UpperText("TQGC_CLAN_VERSUS_PLACE", engine::ToText(place)));
  ShowChestView(*chestViewRoot, event.EventViewConfig(), chest);
  // A place without a chest keeps its text but gets no tap handler. The handler below owns a copy
  // of the chest, so it does not depend on the event's data.
  if (!chest) return;
  bag += button->OnClick().Subscribe([shown = *chest] {
    The<Alerts::AlertsFeature>().AddForegroundAlert(std::make_shared<VersusEventChestInfoAlert>(shown));
  });
}

void VersusEventChestsAlertController::ProcessShow() {
  NoticeAlertController::ProcessShow();
  background->SetSprite(ShownEvent().EventViewConfig().chestsBackground).Forget();
  int32_t place = 0;
  // Places count from 1, so the controller at index 0 gets place 1.
  for (const auto& chest : chestControllers) chest->SetData(ShownEvent(), ++place);
}

// ---- Energy ----

void VersusEventEnergyPurchaseItem::SetData(const VersusEvent& event, int32_t index) {
  // Index of the refill to buy next. With 3 refills and 2 buys left it is 1: item 0 shows as
  // purchased, item 1 can be tapped and item 2 is blurred. With no buys left it is 3, and all
  // items show as purchased.
  const int64_t next = int64_t(event.Refills().EnergyRestoreCount()) - event.Energy().BuysLeft;
  energyCountText->SetText(engine::Format("{0}/{0}", event.Energy().MaxEnergy));
  price->Show(event.Refills().GetEnergyResetPriceById(index));
  priceIcon->SetSpritePack(&event.Core().FullSettings().hardCurPack);
  blurImage->SetActive(index != next);
  button->SetInteractable(index == next);
  bottomContainer->SetActive(index >= next);
  purchasedContainer->SetActive(index < next);
}

void VersusEventEnergyPurchaseItem::SetLoading(bool on) {
  priceContainer->SetActive(!on);
  on ? loader->Show() : loader->Hide();
}

void VersusEventEnergyPurchaseAlertController::ProcessShow() {
  const VersusEvent& event = ShownEvent();
  descriptionLabel->SetKey(
      "TQGC_CLAN_VERSUS_RESTORE_ENERGY_DESCRIPTION",
      GameCore::Localize("TQGC_CLAN_VERSUS_COUNT_PLURAL", {event.Refills().EnergyRestoreCount()}));
  for (int32_t index = 0; index < event.Refills().EnergyRestoreCount(); ++index) {
    VersusEventEnergyPurchaseItem* item = &items.Add();
    item->SetData(event, index);
    bag += item->OnClick().Subscribe([this, item, index] { Purchase(this, item, index).Forget(); });
  }
  bag += event.OnEventStateChanged().Subscribe([this, &event](ClanEvent&) {
    if (event.Energy().CurrentEnergy > 0 || !event.EventInProcess()) Hide();
  });
  The<engine::ui::Layouts>().FinishNow(GetObject());  // it slides by its height
  SlidingAlertController::ProcessShow();
}

// Static, with a Ref to the alert, because the alert can go away during the waits; self is tested
// again before it is used.
engine::Task<> VersusEventEnergyPurchaseAlertController::Purchase(
    engine::Ref<VersusEventEnergyPurchaseAlertController> self,
    engine::Ref<VersusEventEnergyPurchaseItem> item, int32_t index) {
  // isBuying belongs to the alert, so a purchase of one item also blocks taps on the others.
  if (!self->IsShown() || std::exchange(self->isBuying, true)) co_return;
  item->SetLoading(true);
  const AsyncResult result = co_await ShownEvent().Refills().PurchaseEnergy(index);
  const bool isOut = !result.Success() && co_await HasLostHisClan(result);
  if (!self) co_return;
  // Success can also mean that there was nothing to buy. After any failure other than a lost clan
  // the alert stays open and can be tapped again.
  if (result.Success() || isOut) co_return self->Hide();
  self->isBuying = false;
  item->SetLoading(false);
}

// ---- The tutorial ----

void VersusEventTutorialElementController::SetData(const VersusEventTutorialViewElementConfig& page) {
  iconView->SetSprite(page.icon).Forget();
  header->SetText(UpperText(page.headerLocalizationKey));
  description->SetKey(page.descriptionLocalizationKey);
}

void VersusEventTutorialAlertController::ProcessShow() {
  NoticeAlertController::ProcessShow();
  onClose = Payload().OnClose;
  const auto& elements = ShownEvent().EventViewConfig().tutorialElements;
  for (size_t i = 0; i < pages.size(); ++i) {
    // Spare pages are switched off: with 4 pages and 3 elements the fourth is hidden. Elements
    // beyond the last page are not shown.
    pages[i]->GetObject().SetActive(i < elements.size());
    if (i < elements.size()) pages[i]->SetData(elements[i]);
  }
  // Marked on showing, so closing the alert early counts too.
  ShownEvent().MarkShowed();
}

void VersusEventTutorialAlertController::OnFadedOut() {
  DelegateUtils::SafeInvoke(onClose);
  NoticeAlertController::OnFadedOut();
}

}  // namespace Tovaru::Clans
