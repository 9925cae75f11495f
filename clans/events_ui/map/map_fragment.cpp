/*
 * Runs the versus event map: it builds the land and its points, shows the state of the event, and
 * starts attacks from the menu of a chosen point. OnStarted wires everything once; after that a
 * change of the event's state leads to UpdateData, while OnFrame moves the timers and asks the
 * gate whether to load again. Refresh and Attack are coroutines that talk to the server. They
 * share isWaiting, so a call made while it is set is dropped, and they check after waiting that
 * the fragment still exists. The open menu, subMenu, decides which tabs, points and scroll axes
 * are active.
 */
#include "clans/events_ui/map/map_fragment.h"

#include "clans/events/events_core.h"
#include "clans/events/versus/versus_alerts.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/wait.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/deals.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans {

using engine::Tween;
using GameCore::TQGC;
using GameCore::Features::Alerts::AlertsFeature;

namespace {

constexpr float kMapMoveSeconds = 0.2f;

// Checked in this order, so an event that is over with no energy left is reported as ended.
const char* WhyNoAttack(const VersusEvent& event) {
  if (!event.EventInProcess()) return "TQGC_CLAN_VERSUS_ENDED";
  return event.Energy().CurrentEnergy <= 0 ? "TQGC_CLAN_VERSUS_NO_ENERGY" : "TQGC_CLAN_VERSUS_ATTACK_FAILED";
}

}  // namespace

// ---- Setting up ----

void VersusEventMapFragment::OnStarted() {
  ClanFragment::OnStarted();
  event = FindVersusEvent();
  if (!event || !event->GameModule()) return;
  if (event->Results().IsHeld()) results = event->Results().Take();
  MakeMap();
  WireButtons();
  // Refresh redraws nothing itself: what it loads reaches the views through this subscription, so
  // it is made before the first Refresh.
  bag += event->OnEventStateChanged().Subscribe([this](ClanEvent&) { UpdateData(); });
  UpdateData();
  Tween::After(VersusEventPointController::kEffectDelay, [this] { DropEndStars(); })
      .SetRealTime()
      .SetTarget(*this);
  if (!event->State().VersusEventShowed) The<AlertsFeature>().AddAlert<VersusEventTutorialAlert>();
  if (!event->Data() || event->IsOutOfDate()) Refresh(this).Forget();
}

void VersusEventMapFragment::MakeMap() {
  engine::Object& land =
      engine::Instantiate(event->EventViewConfig().mapController, &mainScrollRect->GetObject());
  land.Rect().Fill();
  const auto& map = land.Get<VersusEventMapController>();
  mainScrollRect->SetContent(*map.content);
  for (const auto& [id, view] : map.mapPoints) {
    const IVersusEventMapPoint* point = event->GameModule()->GetPointById(id);
    // A point of the template that the game module does not know is hidden and left out of points,
    // so the later loops need no check for it.
    view->GetObject().SetActive(point != nullptr);
    if (!point) {
      engine::LogInfo(engine::Format("ЭЛЕМЕНТ НА КАРТЕ УКАЗАН НЕ ПРАВИЛЬНО, ID: {0}", id));
      continue;
    }
    view->SetData(*event, *point);
    bag += view->OnItemClick().Subscribe([this, tapped = view] { OnMapPointClick(*tapped); });
    points.push_back(view);
  }
  // The lower ones stand in front.
  std::ranges::stable_sort(points, std::less(), [](auto& view) { return view->GetObject().Position().y; });
  // Each one is put first and pushes the earlier ones back: heights 10, 20, 30 end up as 30, 20,
  // 10, with the lowest last.
  for (const auto& view : points) view->GetObject().SetSiblingIndex(0);
}

void VersusEventMapFragment::WireButtons() {
  bag += refreshButton->OnClick().Subscribe([this] { RefreshClick(); });
  for (const auto& button : statisticsButtons)
    bag += button->OnClick().Subscribe([this] { ShowStatistic(); });
  bag += subMenuContainer->startBattleButton->OnClick().Subscribe([this] { AttackMapPoint(); });
  bag += subMenuContainer->buyEnergyButton->OnClick().Subscribe([this] {
    if (event->Refills().EnergyRestoreCount() != 0) AttackMapPoint();
  });
}

// ---- What it shows ----

void VersusEventMapFragment::UpdateData() {
  if (!event->Data()) return;
  const bool isOver = event->Data()->BattleFinished;
  timerContainer->SetActive(!isOver);
  eventEndedContainer->SetActive(isOver);
  if (subMenu) isOver ? HideSubMenu() : subMenu->UpdateData();
  ShowTabs();
  ShowTopBar(topBarClans, *event);
  for (const auto& point : points) point->UpdateData();
}

// The clans stay after the end too: the stars of the held points fly into their counter.
void VersusEventMapFragment::ShowTabs() {
  // The data must be there: UpdateData checks it, and a menu can be opened only after the same
  // check.
  const bool isOver = event->Data()->BattleFinished, hasPrize = event->Data()->IsRewardWaiting();
  clansTab->SetActive(!subMenu);
  // After the end without a prize, portrait keeps this tab, while landscape relies on the separate
  // statistics button, if the template has one.
  if (InLandscapeOrientation()) {
    statisticTab->SetActive(!subMenu && !isOver);
  } else {
    statisticTab->SetActive(!hasPrize && (isOver || !subMenu));
  }
  afterEndTakeRewardButton->SetActive(!subMenu && hasPrize);
  if (afterEndStatisticsButton) afterEndStatisticsButton->SetActive(!subMenu && isOver && !hasPrize);
  if (!bottomBar) return;
  const bool hasButton = !subMenu && (hasPrize || (isOver && afterEndStatisticsButton));
  bottomBar->SetActive(hasButton);
  // The land ends above the bar, or its button would cover points.
  engine::RectTransform& land = mainScrollRect->GetObject().Rect();
  // With a bar 120 high the land starts at 120, without one at 0; the left offset is kept.
  land.SetOffsetMin({land.OffsetMin().x, hasButton ? bottomBar->Rect().Size().y : 0});
}

void VersusEventMapFragment::DropEndStars() const {
  if (!event->Data() || !event->Data()->BattleFinished) return;
  for (const auto& point : points) {
    if (std::ranges::count(event->Data()->Results.HeldPoints, point->MapPoint()->Id()))
      point->DropStars(The<engine::Random>().Range(3, 6));
  }
}

void VersusEventMapFragment::OnFrame() {
  if (!event || !event->Data()) return;
  for (const auto& point : points) point->UpdateTimer();
  if (subMenu) subMenu->UpdateTimer();
  eventTimerText->SetText(
      GameCore::CountdownText(event->Data()->BattleFinished ? 0 : double(event->TimeLeft())));
  if (gate.Opens(*event)) Refresh(this).Forget();
}

void VersusEventMapFragment::RefreshClick() {
  results.End();
  // A tap in the middle of a turn starts again from zero, so the image does not stay tilted.
  spin.Kill();
  refreshImage->SetRotation(0.0f);
  spin = Tween::Turn(*refreshImage, -360, 1).SetEase(engine::Ease::Linear).SetRealTime();
  Refresh(this).Forget();
}

engine::Task<> VersusEventMapFragment::Refresh(engine::Ref<VersusEventMapFragment> self) {
  if (std::exchange(self->isWaiting, true)) co_return;
  self->ShowLoader({.background = self->loaderColor});
  const AsyncResult loaded = co_await self->event->GetMainInfo();
  // Asked only after a failure. No member is touched before the test of self below, as the
  // fragment may be gone after either wait.
  const bool isOut = !loaded.Success() && co_await HasLostHisClan(loaded);
  if (!self) co_return;
  self->isWaiting = false;
  self->HideLoader();
  if (isOut) co_return self->CloseAllRequest();
  // With older data on hand a failed load stays silent and the map remains.
  if (self->event->Data()) co_return;
  ReportFailure("Refresh", loaded, "CLANS_ERROR_COMMON_DESCRIPTION");
  self->CloseRequest();  // there is no map to be seen
}

void VersusEventMapFragment::ShowStatistic() {
  if (statisticsPause.IsActive()) return;
  // An empty delay serves as the lock: taps within a second of the last opening do nothing.
  statisticsPause = Tween::After(1, [] {}).SetRealTime().SetTarget(*this);
  Fragments().ShowFragment(ClanFragmentKind::VersusEvent,
                           Screens::FragmentOptions().WithAlreadyShownCheckSkip());
}

// ---- The menu of a point ----

void VersusEventMapFragment::OnMapPointClick(VersusEventPointController& point) {
  if (subMenu || !event->Data()) return;
  Logger::Log("VersusEventMapFragment", engine::Format("Открыли точку с id = {0}", point.MapPoint()->Id()));
  subMenu = SubMenuOfType(point.MapPoint()->Type());
  if (!subMenu) return;
  subMenu->Show(*point.MapPoint());
  ShowTabs();
  ShowOnly(&point);
  BringIntoView(point);
}

VersusEventAttackSubMenuController* VersusEventMapFragment::SubMenuOfType(const std::string& type) {
  // The first tap makes an empty entry, which is filled if the configuration names a look for the
  // type; the menu is then reused. Without a look the result is null, and the tap opens nothing.
  auto& menu = subMenus[type];
  const std::string look = event->EventViewConfig().subMenus.Find(type);
  if (menu || look.empty()) return menu.Get();
  menu = &engine::Instantiate(look, subMenuRect.Get()).Get<VersusEventAttackSubMenuController>();
  menu->Inject(*event, *subMenuContainer);
  return menu.Get();
}

void VersusEventMapFragment::ShowOnly(const VersusEventPointController* chosen) {
  mainScrollRect->SetAxes(!chosen, !chosen);
  for (const auto& point : points) {
    point->GetObject().SetActive(!chosen || point == chosen);
    point->SetAdditionalContainerActive(!chosen);
  }
}

void VersusEventMapFragment::BringIntoView(const VersusEventPointController& point) {
  const engine::Object& content = *mainScrollRect->Content();
  const auto inView = [&](const engine::Object& object) {
    return content.Parent()->ToWorld().Inverse().Apply(object.Position().Flat());
  };
  // All places are taken in the space of the content's parent, where the content itself moves, so
  // their difference can be added to its position. In landscape a sheet at x = 400 sets the target
  // at -200; a point at 100 is then moved by -300.
  const float x = InLandscapeOrientation() ? -inView(subMenu->Sheet()).x / 2 : horizontalOffset;
  positionBeforeMenu = content.Rect().AnchoredPosition();
  const engine::Vec2 way = engine::Vec2{x, inView(*spectateArea).y} - inView(point.GetObject());
  mainScrollRect->MoveTo(positionBeforeMenu + way, kMapMoveSeconds);
}

void VersusEventMapFragment::HideSubMenu() {
  // Cleared first, because ShowTabs reads subMenu. The callers make sure that a menu is open.
  std::exchange(subMenu, nullptr)->Hide();
  ShowTabs();
  ShowOnly(nullptr);
  mainScrollRect->MoveTo(positionBeforeMenu, kMapMoveSeconds);
}

bool VersusEventMapFragment::BackRequest() {
  if (!subMenu) return false;
  HideSubMenu();
  return true;
}

void VersusEventMapFragment::AttackMapPoint() {
  if (!subMenu) return;
  const IVersusEventMapPoint& point = *subMenu->CurrentMapPoint();
  // With no energy but refills left, the purchase is offered instead of an attack. Otherwise a
  // locked point, or one the game module refuses, makes the tap do nothing.
  if (event->Energy().CurrentEnergy == 0 && event->Refills().EnergyRestoreCount() > 0)
    return The<AlertsFeature>().AddAlert<VersusEventEnergyPurchaseAlert>();
  if (event->Battles().LockLeft(point.Id()) == 0 && event->GameModule()->CanAttackPoint(point))
    Attack(this, point.Id()).Forget();
}

engine::Task<> VersusEventMapFragment::Attack(engine::Ref<VersusEventMapFragment> self, int32_t pointId) {
  if (std::exchange(self->isWaiting, true)) co_return;
  self->ShowLoader({.background = self->loaderColor});
  co_await engine::DelayUnscaled(GameCore::kFadeSeconds);
  if (!self) co_return;
  const AsyncResult start = co_await self->event->Battles().StartBattle(pointId);
  if (!self) co_return;
  self->isWaiting = false;
  self->HideLoader();
  if (start.Success()) co_return;
  // The map has allowed what the server has not, so it may be out of date.
  const AsyncResult reload = co_await self->event->GetMainInfo();
  const bool isOut = !reload.Success() && co_await HasLostHisClan(reload);
  if (!self) co_return;
  if (isOut) co_return self->CloseAllRequest();
  // The event's own state is used to explain the refusal only if it has just been reloaded;
  // otherwise the general text is passed on.
  const char* reason = reload.Success() ? WhyNoAttack(*self->event) : "CLANS_ERROR_COMMON_DESCRIPTION";
  GameCore::ShowToast(GameCore::NotificationType::Warning,
                      GameCore::Localize(GameCore::FailureKey(start, reason)));
}

}  // namespace Tovaru::Clans
