/*
 * Connects panels and pages to the clan core and gives them one way to treat loaders and failures.
 * DeclareClanWidgets registers the component types and the hook that connects a panel; a panel
 * passes its context menu on to its fragments, where the pages find it. A failed request of a page
 * goes through Explain, which first asks HasLostHisClan whether the player is still a member, and
 * then either closes the pages or shows the error. These steps wait for the server, so the page is
 * held by a Ref and checked again after each wait.
 */
#include "clans/widgets/clan_screens.h"

#include "clans/core/localization_keys.h"
#include "clans/widgets/extras/clan_drops.h"
#include "clans/widgets/extras/perk_views.h"
#include "clans/widgets/extras/photo_viewer.h"
#include "clans/widgets/parts/clan_blocks.h"
#include "clans/widgets/parts/common_views.h"
#include "clans/widgets/parts/player_info.h"
#include "clans/widgets/parts/player_rows.h"
#include "clans/widgets/parts/pull_to_refresh.h"
#include "clans/widgets/parts/sliding_views.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

void ReportFailure(std::string_view operation, const AsyncResult& failure, const char* toastKey) {
  LogFailure(operation, failure);
  GameCore::ShowToast(GameCore::NotificationType::Warning,
                      GameCore::Localize(GameCore::FailureKey(failure, toastKey)));
}

// The role is looked at before the code: a plain member may not moderate, so that explains the
// refusal whatever the server said. For a player of higher rank, JoinClanNoSlotsErrorCode gives
// "CLANS_PAGE_FULL", and a code not listed gives `otherwise`.
const char* MemberFailureKey(const AsyncResult& failure, const char* otherwise) {
  if (Core()->State().Role() == ClanRole::Member) return "CLANS_NOTIF_NO_OFFICER";
  switch (failure.ErrorCodeOrDefault()) {
    case ClanErrorCodes::UserNotInClanErrorCode:
      return "CLANS_NOTIF_PLAYER_GONE";
    case ClanErrorCodes::KickFromClanLimitReachedErrorCode:
      return LocalizationKeys::NotificationErrorKickUserLimitReached;
    case ClanErrorCodes::JoinClanNoSlotsErrorCode:
      return "CLANS_PAGE_FULL";
    default:
      return otherwise;
  }
}

// False without asking the server when the request may have worked or the state shows no
// membership to lose. Otherwise the role is read again after Validate, whose own result is not
// looked at: still a member gives false, and no longer one gives the toast and true.
engine::Task<bool> HasLostHisClan(AsyncResult failure) {
  const IState& state = Core()->State();
  if (MayHaveWorked(failure) || !IsClanMember(state.Role())) co_return false;
  co_await Core()->Validate();
  if (IsClanMember(state.Role())) co_return false;
  ReportFailure("HasLostHisClan", failure, LocalizationKeys::notificationNoMember);
  co_return true;
}

// ---- Screens ----

void ClanFragmentBase::Connect(ClanCore& clans, FragmentsSystem& system) {
  // The core is set before enabling, since OnCreated has switched off a page that had none.
  core = &clans;
  SetEnabled(true);
  fragments = &system;
}

// Null without fragments, and also when their controller is unset or of another type.
ContextController* ClanFragmentBase::Context() const {
  return fragments ? dynamic_cast<ContextController*>(fragments->ContextController.Get()) : nullptr;
}

void ClanFragmentBase::ShowPageLoader(bool force, std::string title) {
  // Ends a hiding that is still pending, which would otherwise take away the loader of the new
  // request.
  loaderEnd.Kill();
  ShowLoader({.title = std::move(title), .background = loaderBackgroundColor, .force = force});
}

void ClanFragmentBase::HidePageLoader() {
  loaderEnd.Kill();
  loaderEnd = engine::Tween::After(LoaderDelay, [this] { HideLoader(); }).SetRealTime().SetTarget(*this);
}

void ClanFragmentBase::ShowPageError(AsyncResult failure, Block<> repeat) {
  Explain(this, std::move(failure), std::move(repeat)).Forget();
}

// Returns the answer even when the page has gone during the wait, so the caller still learns that
// the player is out.
engine::Task<bool> ClanFragmentBase::ClosesWithoutClan(engine::Ref<ClanFragmentBase> self,
                                                       AsyncResult failure) {
  const bool isOut = co_await HasLostHisClan(failure);
  if (!isOut || !self) co_return isOut;
  self->HidePageLoader();
  self->CloseAllRequest();
  co_return true;
}

engine::Task<> ClanFragmentBase::Explain(engine::Ref<ClanFragmentBase> self, AsyncResult failure,
                                         Block<> repeat) {
  // The page is checked here too, because it may have closed although the player kept his clan.
  if (co_await ClosesWithoutClan(self, failure) || !self) co_return;
  self->HidePageLoader();
  // Hung on the tween that HidePageLoader has just made, so the error follows once the loader's
  // delay is over. Swapping the two lines would attach it to the previous tween.
  self->loaderEnd.OnDone([view = self.Get(), repeat, failure] { view->ShowError(repeat, failure); });
}

// ---- Panels ----

void ClanPanel::Connect(ClanCore& clans) {
  core = &clans;
  SetEnabled(true);
  if (contextController) {
    contextController->Inject(*State().ProfileCache(), core->ProfileIcons());
    if (Fragments()) Fragments()->ContextController = contextController.Get();
  }
  // Comes last, as implementations may use the core, the menu and the fragments.
  OnConnected();
}

ContextController* ClanPanel::Context() const { return contextController.Get(); }

// With content 1000 high, a share of 0.4 and 150 below the input, the offset is 400 - 150 = 250. A
// share of 0.1 gives -50, which becomes 0, so content is never pushed down. Open fragments also
// give 0. The returned value is where the movement ends, not where the content is now.
float ClanPanel::MakeRoomForKeyboard(float heightRatio, engine::Object& content,
                                     const engine::Object& belowInput) {
  const float covered = content.Rect().Size().y * heightRatio - belowInput.Rect().Size().y;
  const float offset = HasFragments() ? 0 : std::max(0.0f, covered);
  lift.Kill();
  lift = engine::Tween::MoveAnchoredY(content, offset, transitionStep)
             .SetEase(engine::Ease::InOutQuad)
             .SetRealTime();
  return offset;
}

void HeaderController::CloseButtonSetActive(bool active) {
  closeButton->SetActive(active);
  closeChatButton->SetActive(!active);
}

void DeclareClanWidgets() {
  // The cast to a reference throws std::bad_cast for a panel that does not derive from ClanPanel.
  engine::The<ClanExtensions>().injectPanel = [](Screens::CorePanel& panel, ClanCore& core) {
    dynamic_cast<ClanPanel&>(panel).Connect(core);
  };
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HeaderController>("HeaderController");
  types.Add<ContextController>("ContextController");
  types.Add<MenuController>("MenuController");
  types.Add<IconTextMenuItemController>("IconTextMenuItemController");
  types.Add<ProfileMenuItemController>("ProfileMenuItemController");
  types.Add<PullToRefresh>("PullToRefresh");
  types.Add<CirclePullToRefreshLoader>("CirclePullToRefreshLoader");
  types.Add<BottomPanelController>("BottomPanelController");
  types.Add<EdgeAnchoredMark>("EdgeAnchoredMark");
  types.Add<SimpleContentRolldown>("SimpleContentRolldown");
  types.Add<RollableItem>("RollableItem");
  types.Add<ClanBlockViewController>("ClanBlockViewController");
  types.Add<ClanBlockMarkController>("ClanBlockMarkController");
  types.Add<PlayerClanIconController>("PlayerClanIconController");
  types.Add<PlayerInfoController>("PlayerInfoController");
  types.Add<PlayerRow>("PlayerRow");
  types.Add<OwnEntryLabel>("OwnEntryLabel");
  types.Add<OwnRowMarks>("OwnRowMarks");
  types.Add<PhotoController>("PhotoController");
  types.Add<PerkIconView>("PerkIconView");
  types.Add<PerkView>("PerkView");
  types.Add<PerksScreenController>("PerksScreenController");
  types.Add<PerksController>("PerksController");
  types.Add<ClanDropItemReceiver>("ClanDropItemReceiver");
  types.Add<ClanDropItemViewBuilder>("ClanDropItemViewBuilder");
  types.Add<ClanDropItemSystemInstaller>("ClanDropItemSystemInstaller");
  types.Add<CountryTopView>("CountryTopView");
  types.Add<ToggledLabel>("ToggledLabel");
  types.Add<ToggledObjectsGroup>("ToggledObjectsGroup");
  types.Add<ButtonRaycastTargetSwitcher>("ButtonRaycastTargetSwitcher");
  types.Add<CircleAnimator>("CircleAnimator");
  types.Add<InputFieldSelectionListener>("InputFieldSelectionListener");
}

}  // namespace Tovaru::Clans
