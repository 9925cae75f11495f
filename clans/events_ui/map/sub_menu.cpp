/*
 * Fills the sheet of a tapped map point and moves it between its low and its tall form. The attack
 * menu holds the current point, writes its own labels and rows, then passes the event and the
 * point to a shared container for the clan rows, energy and buttons. The expand controller runs
 * the height, the shadow and the blocker. Inject comes before anything else, because it supplies
 * the event and the container. UpdateData and UpdateTimer work between Show and Hide, as Hide
 * clears the point that they follow.
 */
#include "clans/events_ui/map/sub_menu.h"

#include "engine/core/format.h"
#include "engine/ui/ui_tweens.h"
#include "framework/localization/countdown_text.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::Clans {

using engine::Format;

// ---- What is shared ----

void BuyEnergyButtonView::UpdateView(int32_t energyRestoreCount) {
  const bool canBuy = energyRestoreCount != 0;
  title->SetText(GameCore::Features::Alerts::UpperText(canBuy ? restoreLocalizeKey : noRestoreLocalizeKey));
  GetObject().Get<engine::ui::Image>().SetSprite(canBuy ? restoreBackground : noRestoreBackground);
}

void VersusEventSubMenuContainer::Show(const VersusEvent& event, const IVersusEventMapPoint& point,
                                       engine::Object& placeOfClans) {
  if (safeAreaShadow) safeAreaShadow->SetActive(false);
  // One clan list serves whichever menu is shown, so it is first moved under the caller's place
  // and its rectangle is set after that.
  clanListParent->SetParent(&placeOfClans);
  clanListParent->Rect().Fill();
  clanListParent->SetActive(true);
  const std::vector<const Clan*> clans = ClansOn(*event.Data(), point.Id());
  // Rows past the last clan get null: with three rows and two clans the third receives nullptr.
  // Clans past the last row are not shown.
  for (size_t i = 0; i < clanRows.size(); ++i)
    clanRows[i]->SetData(event, i < clans.size() ? clans[i] : nullptr, point);
  ShowEnergy(event);
  UpdateTimer(event, point);
}

void VersusEventSubMenuContainer::ShowEnergy(const VersusEvent& event) {
  const VersusEventEnergyData& energy = event.Energy();
  buttonsContainer->SetActive(!event.Data()->BattleFinished);
  // Without a refill left, the button of the attack counts down to the next unit.
  const bool sellsEnergy = energy.CurrentEnergy == 0 && energy.BuysLeft != 0;
  // One of the two buttons is on at a time. Energy 0 with 2 buys left shows the purchase; energy 0
  // with none left keeps the attack button, whose label UpdateTimer then fills.
  startBattleButton->GetObject().SetActive(!sellsEnergy);
  buyEnergyButton->GetObject().SetActive(sellsEnergy);
  buyEnergyButton->GetObject().Get<BuyEnergyButtonView>().UpdateView(event.Refills().EnergyRestoreCount());
  energyText->SetText(Format("{0}/{1}", energy.CurrentEnergy, energy.MaxEnergy));
  if (attackButtonEnergyText) attackButtonEnergyText->SetText(energyText->Text());
  energyTimerText->GetObject().SetActive(energy.CurrentEnergy != energy.MaxEnergy);
}

void VersusEventSubMenuContainer::UpdateTimer(const VersusEvent& event, const IVersusEventMapPoint& point) {
  const std::string nextUnit = GameCore::CountdownText(double(event.RegenLeft()));
  // An empty countdown becomes 00:00, so the sentence keeps a time in it.
  energyTimerText->SetKey("TQGC_CLAN_VERSUS_NEXT_ENERGY", nextUnit.empty() ? "00:00" : nextUnit);
  const int64_t lock = event.Battles().LockLeft(point.Id());
  const bool noEnergy = event.Energy().CurrentEnergy == 0 && event.Energy().BuysLeft == 0;
  const bool isRestricted = !event.GameModule()->CanAttackPoint(point);
  const bool canAttack = !isRestricted && !noEnergy && lock == 0;
  startBattleActiveContainer->SetActive(canAttack);
  startBattleInactiveContainer->SetActive(!canAttack);
  if (canAttack) return;
  // A restriction by the game wins over both countdowns, and a lock wins over missing energy. With
  // a lock of 90 seconds and no energy the text counts the 90; with no lock it counts RegenLeft.
  restrictText->SetText(isRestricted ? event.GameModule()->GetAttackRestrictLocalized(point)
                                     : GameCore::CountdownText(double(lock > 0 ? lock : event.RegenLeft())));
}

void VersusEventSubMenuContainer::Hide() {
  clanListParent->SetActive(false);
  buttonsContainer->SetActive(false);
  if (safeAreaShadow) safeAreaShadow->SetActive(true);
}

// ---- Expanding ----

void VersusEventSubMenuExpandController::Inject(engine::ui::Button& sharedBlocker) {
  blocker = &sharedBlocker;
  // Subscriptions add up in the bag, so a second Inject would make one click toggle twice and
  // leave the sheet as it was.
  bag += button->OnClick().Subscribe([this] { SetExpanded(!expanded, false); });
  bag += blocker->OnClick().Subscribe([this] { SetExpanded(false, false); });
}

void VersusEventSubMenuExpandController::SetExpanded(bool on, bool force) {
  // The new state is stored before the test. Asking for the present state ends here, unless it is
  // forced, which applies the view and the height again.
  if (std::exchange(expanded, on) == on && !force) return;
  using engine::ui::LayoutElement;
  // The former motion has to stop first, or two tweens would write the same height.
  motion.Kill();
  UpdateView();
  const engine::Vec2 size{menuLayout->Min().x, expanded ? expandedHeight : defaultHeight};
  const engine::Tween resize =
      engine::Tween::Change(*menuLayout, &LayoutElement::Min, &LayoutElement::SetMin, size, 0.3f);
  engine::Sequence steps;
  if (expanded) {
    steps.Append(resize).Join(engine::ui::Fade(*shadow, 0, 0.1f));
  } else {
    // Closing scrolls the list back before the sheet shrinks: the scroll takes 0.1 s, the resize
    // runs from 0.1 to 0.4 s, and the shadow returns from 0.15 to 0.45 s.
    steps.Append(engine::ui::Scroll(*scroll, {0, 1}, 0.1f))
        .Append(resize)
        .Insert(0.15f, engine::ui::Fade(*shadow, 1, 0.3f));
  }
  motion = steps.SetRealTime().SetTarget(*this);
  if (force) motion.Complete();
}

void VersusEventSubMenuExpandController::UpdateView() {
  buttonGraphics->SetScale({1, expanded ? -1.0f : 1.0f, 1});
  blocker->GetObject().SetActive(expanded);
  scroll->SetEnabled(expanded);
}

// ---- The menu ----

void VersusEventAttackSubMenuController::Inject(VersusEvent& shown, VersusEventSubMenuContainer& widgets) {
  event = &shown;
  shared = &widgets;
  expandController->Inject(*widgets.blockButton);
}

void VersusEventAttackSubMenuController::Show(const IVersusEventMapPoint& point) {
  currentMapPoint = &point;
  GetObject().SetActive(true);
  // A forced collapse makes a newly tapped point open at the default height, even if the sheet was
  // tall for the one before.
  expandController->SetExpanded(false, true);
  UpdateData();
}

void VersusEventAttackSubMenuController::Hide() {
  currentMapPoint = nullptr;
  expandController->SetExpanded(false, true);
  GetObject().SetActive(false);
  shared->Hide();
}

void VersusEventAttackSubMenuController::UpdateData() {
  const VersusEventData& data = *event->Data();
  const IVersusEventGameModule& game = *event->GameModule();
  const int32_t id = currentMapPoint->Id();
  nameText->SetText(game.GetMapPointLocalization(*currentMapPoint));
  // The sum is made in 64 bits, so a large score cannot overflow when the reward is added. A score
  // of 40 and a reward of 3 read +43.
  winRewardText->SetText(
      Format("+{0}", int64_t(data.PointsScore.At(id)) + game.GetPointsReward(currentMapPoint)));
  captureRewardText->SetText(Format("+{0}", data.Results.PointBonus.At(id)));
  captureReward->SetActive(data.Results.PointBonus.At(id) > 0);
  shared->Show(*event, *currentMapPoint, *placeOfClans);
  ShowTopBar(topBarClans, *event);

  const auto players = PlayersOn(data, id);
  if (noPlayers) noPlayers->SetActive(players.empty());
  // The rows are rebuilt on every update; the number in a row is the player's stars on this point,
  // not his total.
  playerRows.Clear();
  for (const auto* player : players)
    playerRows.Add().SetData(*event, *player, engine::ToText(data.UserPoints.Of(player->Id).At(id)));
}

}  // namespace Tovaru::Clans
