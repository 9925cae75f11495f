/*
 * Fills the invites, support and games screens and collects the rewards for invited friends.
 * LoadAll gets the link, the rewards and the friends' profiles one after the other, and UpdateView
 * builds the rows from them when the last has arrived. An unpaid row leaves its RewardController
 * in rewardButtons under the installation id, where TakeReward looks up the rows that the server's
 * answer names. A press locks the button before the request goes out, and the answer decides
 * whether the row turns to taken.
 */
#include "clans/screens_ui/sharing/invites.h"

#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/screens_ui/sharing/resource_screens.h"
#include "engine/audio/play.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "engine/platform/device.h"
#include "engine/platform/links.h"
#include "engine/render/rich_text.h"
#include "foundation/base/native_utils.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "framework/ui/widgets/loaders.h"

using engine::Format;
using engine::Literal;

namespace Tovaru::Clans {

using GameCore::Localize;
using GameCore::TQGC;
using GameCore::Features::CoreDefaults::CoreDefaultsFeature;

// ---- The rows ----

void InviteCellController::SetData(const GameServer::IPlayerProfile& profile) {
  icon->SetIcon(profile.Icon(), &Core()->ProfileIcons());
  // A player's own name goes through Literal, so that tags or placeholders in it are shown as they
  // were typed.
  nicknameText->SetText(profile.Nickname().empty() ? "Username" : Literal(profile.Nickname()));
  // The icon may be missing from a row's layout, unlike the two widgets above.
  if (currencyIconView) currencyIconView->SetSpritePack(&Core()->FullSettings().hardCurPack);
}

void RewardController::Inject(double reward, Block<> onClick) {
  rewardText->SetText(Format("+{0}", reward));
  // Locks first and calls onClick second, so that another click can't ask for the same reward.
  bag += button->OnClick().Subscribe([this, onClick] {
    StartLoading();
    onClick();
  });
}

void RewardController::StartLoading() {
  button->SetInteractable(false);
  // RewardTaken comes here again after a click has already started the animation, which must not
  // start twice.
  if (!buttonAnimator->LoadingStarted()) buttonAnimator->StartLoadingAnimation();
}

void RewardController::RewardTaken() {
  StartLoading();  // the server may pay more than the one that was asked for
  engine::audio::PlaySound("reward");
  // The two groups change places only once the animation has come to its end. The button is left
  // locked, as there is nothing more to take.
  buttonAnimator->StopLoadingAnimation(0.5f, true, false, [this] {
    GameCore::FadeOut(*awardGroup).SetDelay(0.5f);
    GameCore::FadeIn(*takenGroup).SetDelay(0.5f);
  });
}

void RewardController::RewardNotTaken() {
  button->SetInteractable(true);
  buttonAnimator->StopLoadingAnimation(0, false, false);
}

// ---- Invites ----

void InvitesFragment::OnStarted() {
  ClanFragment::OnStarted();
  if (const auto* feature = FindThe<Referrals::ReferralsFeature>()) referrals = feature->Referrals();
  // The code below uses referrals without a test, so the screen closes before anything is
  // subscribed or loaded.
  if (!referrals) return CloseRequest();
  currencyImage->SetSpritePack(&Core().FullSettings().hardCurPack);
  // Both messages are put together at the click, not here, because the link isn't loaded until
  // LoadAll has run.
  bag += clanCodeButton->OnClick().Subscribe(
      [this] { Share({}, Format(Localize(LocalizationKeys::shareClanTagMessage), ClanTag())); });
  bag += linkCodeButton->OnClick().Subscribe(
      [this] { Share(referrals->ConnectionLink(), Localize(LocalizationKeys::shareConnectionLinkMessage)); });
  LoadAll(this).Forget();
}

// A desktop shares through the clipboard, of which nothing can be seen.
void InvitesFragment::Share(std::string_view link, const std::string& text) const {
  NativeUtils::ShareUrl(link, text);
  GameCore::ShowToast(GameCore::NotificationType::Positive, Localize("CLANS_INVITES_COPIED"));
}

std::string InvitesFragment::ClanTag() const {
  // UpdateView asks for the tag even when the player has no clan, so that case must not touch a
  // null clan.
  return ValidateHelper::FormatClanTag(State().Clan() ? State().Clan()->Tag : "");
}

engine::Task<> InvitesFragment::LoadAll(Self self) {
  self->ShowPageLoader(false, self->title->Text());
  // The server is met before the local player's id is read, and the later requests use that id;
  // keep this order.
  const AsyncResult met = co_await self->State().Game()->MeetServer();
  // The screen can close during any of these waits, so self is tested after each of them, before
  // the result is looked at.
  if (!self) co_return;
  if (!met.Success()) co_return self->ShowFailure("OnServerNotMet", met);
  GameServer::PlayerProfileCache& profiles = *self->State().ProfileCache();
  const std::string player = profiles.LocalPlayer()->Id();
  const auto link = co_await self->referrals->LoadLink(player);
  if (!self) co_return;
  if (!link.Success()) co_return self->ShowFailure("OnLinkLoadFailed", link);
  const auto loaded = co_await self->referrals->LoadRewardInformation(player);
  if (!self) co_return;
  if (!loaded.Success()) co_return self->ShowFailure("OnInvitesLoadFailed", loaded);

  std::vector<std::string> friends;
  for (const auto& install : loaded.Result->rewardedItems) friends.push_back(install.InstallerId);
  // AddInstall dereferences the cached profile of every installer, so the rows can't be built
  // until these are loaded.
  const AsyncResult known = co_await profiles.LoadPlayersAsync(friends);
  if (!self) co_return;
  if (!known.Success()) co_return self->ShowFailure("OnProfilesValidateFailed", known);
  self->UpdateView(*loaded.Result);
}

void InvitesFragment::ShowFailure(std::string_view step, const AsyncResult& failure) {
  LogFailure(step, failure);
  // Runs all the steps again. No row has been added by then, since UpdateView comes after the last
  // step, so none can appear twice.
  ShowPageError(failure, [this] { LoadAll(this).Forget(); });
}

void InvitesFragment::UpdateView(const Referrals::RewardInformation& information) {
  HidePageLoader();
  linkText->SetText(Literal(referrals->ConnectionLink()));
  rewardText->SetText(Format("+{0}", referrals->InviteReward()));
  clanCodeContainer->SetActive(IsClanMember(State().Role()));
  clanCodeDescription->SetKey(LocalizationKeys::clanSearchHelp, Literal(ClanTag()));
  for (const auto& install : information.rewardedItems) AddInstall(install);
  for (const int64_t click : information.clickTimestamps) {
    // Switched on along with its first row, and not touched when there are no clicks.
    uncollectedRoot->SetActive(true);
    const engine::Object& row = engine::Instantiate(uncollectedTemplate, uncollectedRoot.Get());
    row.Child("Time")->Get<engine::ui::Label>().SetText(ValidateHelper::ToMessageDate(click));
  }
  // Shown when both lists are empty; a single click without any install is enough to hide it.
  noEventsCap->SetActive(information.rewardedItems.empty() && information.clickTimestamps.empty());
}

void InvitesFragment::AddInstall(const Referrals::RewardedItem& install) {
  engine::Object& root = install.RewardTaken ? *collectedRoot : *availableRoot;
  root.SetActive(true);
  engine::Object& row =
      engine::Instantiate(install.RewardTaken ? collectedTemplate : availableTemplate, &root);
  row.Get<InviteCellController>().SetData(*State().ProfileCache()->GetCachedPlayer(install.InstallerId));
  // A paid row needs no button, and it stays out of rewardButtons.
  if (install.RewardTaken) return;
  auto& button = row.Get<RewardController>();
  // The id is copied into the handler, because install belongs to the result that LoadAll lets go
  // when it ends.
  button.Inject(referrals->InviteReward(),
                [this, id = install.InstallationId] { TakeReward(this, id).Forget(); });
  // A bare pointer into the row; the entry is removed when the reward is paid.
  rewardButtons[install.InstallationId] = &button;
}

// After a failure the button goes on loading: the server may have counted it, and the next opening will tell.
engine::Task<> InvitesFragment::TakeReward(Self self, std::string installationId) {
  const auto taken = co_await self->Core().TakeInviteReward(installationId);
  if (!self) co_return;
  if (!taken.Success())
    co_return ReportFailure("OnRewardTakeFailed", taken, LocalizationKeys::notificationErrorTakeInviteReward);
  // The answer may name more than was asked for: a request for one friend that pays two turns both
  // rows to taken.
  for (const auto& paid : taken.Result.rewards) {
    // Taking the entry out of the map makes sure that an id named again, now or in a later answer,
    // doesn't play the sound and the fade twice. Ids without a row are passed over.
    if (const auto row = self->rewardButtons.extract(paid.InstallationId)) row.mapped()->RewardTaken();
  }
}

// ---- Support and games ----

void SupportFragment::OnStarted() {
  ClanFragment::OnStarted();
  const CoreDefaultsFeature& defaults = The<CoreDefaultsFeature>();
  const auto& params = defaults.Params();
  // Gives a name of the form Player#1001 for the id 1001, which is both shown here and sent along
  // with the mail.
  const std::string player = GameServer::PlayerValidationHelper::PlayerIdToTempNick(defaults.PlayerId());
  playerIdText->SetText(Literal(player));
  gameVersionText->SetText(
      Format("{0} ({1})", The<engine::Application>().version, NativeUtils::GetBundleVersion()));
  osVersionText->SetText(Literal(NativeUtils::GetOSVersion()));
  deviceModelText->SetText(Literal(The<engine::Device>().model));
  // The prefix is cut from the label alone; the button opens the full link.
  socialPageLinkText->SetText(Literal(engine::Replace(params.SocialPageLink, "https://", "")));
  mailLinkText->SetText(Literal(params.SupportMail));

  // Serves both mail buttons. The name is a local and is copied, while params is held by reference
  // and has to outlive the subscriptions.
  auto write = [player, &params] {
    EmailUtils::SendMailByUrl(player, "", params.SupportMail, params.SupportMailSubject);
  };
  bag += supportButton->OnClick().Subscribe(write);
  bag += mailButton->OnClick().Subscribe(write);
  bag +=
      socialPageButton->OnClick().Subscribe([&params] { The<engine::Links>().Open(params.SocialPageLink); });
}

void GamesFragment::OnStarted() {
  ClanFragment::OnStarted();
  bag += devButton->OnClick().Subscribe(
      [] { NativeUtils::OpenStore(The<CoreDefaultsFeature>().Params().DevStoreId); });
}

void DeclareClanSharing() {
  // Covers the two resource screens as well, whose row types are added further down.
  DeclareClanScreen<ResourceRequestFragment>("ResourceRequestFragment", &ClanFragments::resourceRequest);
  DeclareClanScreen<ResourceTakeFragment>("ResourceTakeFragment", &ClanFragments::resourceTake);
  DeclareClanScreen<InvitesFragment>("InvitesFragment", &ClanFragments::invites);
  DeclareClanScreen<SupportFragment>("SupportFragment", &ClanFragments::support);
  DeclareClanScreen<GamesFragment>("GamesFragment", &ClanFragments::games);
  auto& types = The<engine::ComponentTypes>();
  types.Add<GameResourceItem>("GameResourceItem");
  types.Add<ResourceTakeItem>("ResourceTakeItem");
  types.Add<InviteCellController>("InviteCellController");
  // The registered name is longer than the class name. It is a key in its own right, so renaming
  // the class is no reason to change it.
  types.Add<RewardController>("InviteRewardController");
}

}  // namespace Tovaru::Clans
