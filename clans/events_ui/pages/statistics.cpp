/*
 * Fills the statistics page of the versus event and lets the player take the prize there. The left
 * block shows the clans during the map and the own clan's result after it; the right block lists
 * held points and leaders. The page finds the event once at the start, and its state changes
 * redraw both blocks until a prize is being taken. OnFrame runs the clock and asks for fresh data
 * after the time is up.
 */
#include "clans/events_ui/pages/statistics.h"

#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/events/events_core.h"
#include "clans/events/versus/versus_alerts.h"
#include "clans/events_ui/parts/chest_views.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/localization/countdown_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::Clans {

using engine::ToText;
using GameCore::Localize;
using GameCore::Features::Alerts::UpperText;

// ---- The clans ----

void VersusEventLeftBlockController::SetData(const VersusEvent& event) {
  // The result is filled only after the end, and the previews only before it, so the hidden half
  // keeps its former content.
  const bool isOver = event.Data()->BattleFinished;
  activeEventContainer->SetActive(!isOver);
  inactiveEventContainer->SetActive(isOver);
  isOver ? ShowResult(event) : ShowPreviews(clanPreviews, event);
}

void VersusEventLeftBlockController::UpdateTimer(int64_t seconds) {
  timerText->SetText(GameCore::CountdownText(double(seconds)));
}

void VersusEventLeftBlockController::ShowResult(const VersusEvent& event) {
  const VersusEventPointsData& results = event.Data()->Results;
  const int32_t place = event.GetCurrentPlaceByClan();
  const ClanPtr& own = event.Core().State().Clan();
  placeText->SetText(UpperText("TQGC_CLAN_VERSUS_CLAN_POS", ToText(place)));
  // A player may be without a clan here, which reads as 0 stars.
  starCountText->SetText(ToText(own ? results.ClansTotalPoints.Of(own->Id) : 0));

  const auto held = int32_t(results.HeldPoints.size());
  const std::string counted = Localize("TQGC_CLAN_VERSUS_POINTS", {held});  // "3|points"
  const size_t bar = counted.find('|');
  heldCountText->SetText(ToText(held));
  // The number and its word sit in separate labels. From "3|points" the word label takes "points",
  // while the number comes from the count itself; a text without a bar leaves the word empty.
  heldWordText->SetText(bar == std::string::npos ? "" : counted.substr(bar + 1));

  ShowChestView(*chestRoot, event.EventViewConfig(), event.GameModule()->GetChestByPlace(place));
  ShowPodium(podium, event);
  ShowRewardStatus(event.Data()->RewardStatus);
}

void VersusEventLeftBlockController::ShowRewardStatus(EventRewardStatus status) {
  // Colours and backgrounds know two cases, the text three: a prize already taken looks like one
  // not earned and differs in its words alone.
  const bool canTake = status == EventRewardStatus::RewardAvailable;
  canTakeRewardImageBG->SetActive(canTake);
  canNotTakeRewardImageBG->SetActive(!canTake);
  takeRewardButtonText->SetColor(canTake ? canTakeRewardColor : canNotTakeRewardColor);
  takeRewardButtonText->SetText(UpperText(canTake ? "TQGC_CLAN_VERSUS_MAP_TAKE_REWARD"
                                          : status == EventRewardStatus::RewardTaken
                                              ? "TQGC_CLAN_VERSUS_REWARD_TAKED"
                                              : "TQGC_CLAN_VERSUS_REWARD_NOT"));
}

// ---- The lists ----

void VersusEventCapturedPointController::SetData(const VersusEvent& event, int32_t pointId, int32_t stars) {
  // A point that the game does not know gets a general name made with its id, so its stars are
  // still listed.
  const IVersusEventMapPoint* point = event.GameModule()->GetPointById(pointId);
  pointNameText->SetText(point ? event.GameModule()->GetMapPointLocalization(*point)
                               : Localize("TQGC_CLAN_VERSUS_POINT", {pointId}));
  starCountText->SetText(ToText(stars));
}

void VersusEventPlayerInfoController::SetLeader(const VersusEvent& event, const Leader& leader) {
  // The base fills the common part of the row and answers whether the player is the user himself,
  // which picks the colour of the name. 12 stars read +12.
  const bool isOwn = SetData(event, *leader.player, "+" + ToText(leader.stars));
  userNameText->SetColor(isOwn ? playerNameSelectedColor : defaultColor);
  playerPosText->SetText(ValidateHelper::PlaceToString(leader.position));
  contributionText->SetKey("TQGC_CLAN_VERSUS_CONTRIBUTION", leader.contribution);
}

void VersusEventRightBlockController::SetData(const VersusEvent& event) {
  const VersusEventPointsData& results = event.Data()->Results;
  if (pointsTitle) pointsTitle->SetActive(!results.HeldPoints.empty());
  pointRows.Clear();
  // The stars of a row are the bonus of that point, not its score.
  for (const int32_t id : results.HeldPoints) pointRows.Add().SetData(event, id, results.PointBonus.At(id));
  ShowLeaders(event);
}

void VersusEventRightBlockController::ShowLeaders(const VersusEvent& event) {
  const std::vector<Leader> leaders = LeadersOf(*event.Data());
  engine::Object& divider = withoutRewardText->GetObject();
  // Looking at the first leader is enough only as long as those with a reward come first in the
  // list. The divider below rests on the same order.
  leadersTitle->SetActive(!leaders.empty() && leaders.front().isRewarded);
  withoutRewardText->SetKey("TQGC_CLAN_VERSUS_PLAYERS_WITHOUT_REWARD_DESCRIPTION",
                            Localize("TQGC_STAR_PLURAL", {event.Data()->MinStarsCount}));
  // Switched off before the loop, because its state then tells whether it has been placed.
  divider.SetActive(false);
  leaderRows.Clear();
  for (const Leader& leader : leaders) {
    if (!leader.isRewarded && !divider.IsSwitchedOn()) {
      divider.SetActive(true);
      // The divider goes to the end just before the first row without a reward. Two rewarded
      // leaders and one without give row, row, divider, row.
      divider.SetSiblingIndex(SIZE_MAX);
    }
    VersusEventPlayerInfoController& row = leaderRows.Add();
    // Every row is moved to the end as it is filled, so the order follows the list and not the
    // places that the rows had before.
    row.GetObject().SetSiblingIndex(SIZE_MAX);
    row.SetLeader(event, leader);
  }
}

// ---- The screen ----

void VersusEventFragment::OnStarted() {
  using GameCore::Features::Alerts::AlertsFeature;
  ClanFragment::OnStarted();
  event = FindVersusEvent();
  // Without data the page asks to close and subscribes to nothing. OnFrame makes the same test for
  // itself.
  if (!event || !event->Data()) return CloseRequest();
  bag += event->OnEventStateChanged().Subscribe([this](ClanEvent&) { UpdateData(); });
  bag += leftBlock->additionalInfoButton->OnClick().Subscribe(
      [] { The<AlertsFeature>().AddAlert<VersusEventChestsAlert>(); });
  bag += leftBlock->takeRewardButton->OnClick().Subscribe([this] { TakeReward(this).Forget(); });
  UpdateData();
}

void VersusEventFragment::UpdateData() {
  // Nothing clears this flag again, so once the prize is being taken both blocks stay as they are
  // until the page closes.
  if (isTaking) return;
  leftBlock->SetData(*event);
  rightBlock->SetData(*event);
}

void VersusEventFragment::OnFrame() {
  if (!event || !event->Data()) return;
  leftBlock->UpdateTimer(event->TimeLeft());
  // The gate is asked only after the time is up, so a running map causes no request from here.
  if (event->TimeLeft() < 0 && gate.Opens(*event)) Refresh(this).Forget();
}

engine::Task<> VersusEventFragment::Refresh(engine::Ref<VersusEventFragment> self) {
  self->ShowPageLoader();
  const AsyncResult result = co_await self->event->GetMainInfo();
  // The failure is logged even if the page is gone. Redrawing is left to the state subscription
  // made in OnStarted.
  if (!result.Success())
    engine::LogInfo(
        engine::Format("FAIL {0} {1}", result.ErrorCodeOrDefault(), result.ErrorMessage.value_or("")));
  if (self) self->HidePageLoader();
}

engine::Task<> VersusEventFragment::TakeReward(engine::Ref<VersusEventFragment> self) {
  // The prize is tested before the flag is set, so a tap with nothing to take does not freeze the
  // page. A second tap during the request ends here.
  if (!self->event->Data()->IsRewardWaiting() || std::exchange(self->isTaking, true)) co_return;
  // Holds its own reference and tests it, because it may be called after the page is gone.
  const Block<> close = [self] {
    if (self) self->CloseRequest();
  };
  self->ShowPageLoader();
  const AsyncResultOf<bool> isPaid = co_await self->event->Prize().GetReward(close);
  // A failure is reported unless it turns out that the player has lost his clan.
  if (!isPaid.Success() && !co_await HasLostHisClan(isPaid))
    ReportFailure("TakeReward", isPaid, LocalizationKeys::ErrorCommonDescription);
  if (self) self->HidePageLoader();
  // Without a paid prize the page closes here; otherwise closing is left to the callback given to
  // GetReward.
  if (!isPaid.Result) close();
}

}  // namespace Tovaru::Clans
