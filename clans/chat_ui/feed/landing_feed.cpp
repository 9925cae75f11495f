/*
 * Runs the chat of the player's own clan on top of the common feed: it supplies the pages, sends
 * the messages, decides which items are hidden and chooses between the list and the empty view.
 * Inject wires up the filter, the pinned bar, the custom buttons and the request strip, and
 * follows changes of clan. Each page passes through AskForPage, OnPageArrived and IsHidden, in
 * that order. Items held back for lack of sticker data set waitsForStickers, which leads to one
 * more reload when that data comes.
 */
#include "clans/chat_ui/feed/landing_feed.h"

#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "framework/backend/referrals/referrals_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans {

void LandingFeedController::Inject(LandingPanelBase& panel, GameCore::LoaderController& sharedLoader) {
  const ClansConfiguration& configuration = panel.Configuration();
  landing = &panel;
  // Goes first: Core, State and Commands, used from here on, all reach through the command handler
  // that it makes.
  Connect(panel, sharedLoader, TemplatesOf(configuration.clanChatMessages));
  Watch(*emptyFeedScroll);

  customActionProvider = MakeCustomActionProvider(configuration.feedCustomActionController);
  customActionProvider->Inject(Core(), *panel.Fragments());
  customActionButtonController->Inject(*customActionProvider);
  fixedMessageBarController->Inject(Commands());
  feedFilter->Inject(configuration.feedFilterConfiguration);
  bag += feedFilter->FilterToggleValueChanged().Subscribe([this] { ReloadFeed({.showLoader = true}); });
  bag += inviteButton->OnClick().Subscribe(
      [this] { landing->Fragments()->ShowFragment(ClanFragmentKind::Invites); });
  bag += State().OnClanChanged().Subscribe([this](const ClanPtr&) { FollowClan(); });
  // The clan that is there already raises no event, so it is taken up by hand; this calls Clear
  // and thus needs Connect done.
  FollowClan();

  // Without a warehouse the request strip is never injected and its OnFrame stays idle.
  if (Warehouse* warehouse = State().Warehouse()) {
    requestControl->Inject(*warehouse, Commands(), *customActionProvider);
    bag += warehouse->OnResourceRequested().Subscribe([this] { MakeDue(); });
  }
  if (const StickersStorage* stickers = State().StickersStorage()) {
    bag += stickers->OnStickersUpdated().Subscribe([this](const SaveEventArgs& update) {
      if (update.OnInitializing && waitsForStickers) IsActive() ? ReloadFeed({}) : MakeDue();
    });
  }
}

// The player can go from one clan into another behind a page, without this chat ever being hidden.
void LandingFeedController::FollowClan() {
  const ClanPtr clan = State().Clan();
  clanTagText->SetText(clan ? ValidateHelper::FormatClanTag(clan->Tag) : "");
  // Having no clan leaves clanId alone, so coming back to the same clan keeps the rows; a
  // different id empties the chat.
  if (!clan || std::exchange(clanId, clan->Id) == clan->Id) return;
  Clear();
  pinnedId.reset();
  fixedMessageBarController->Hide(true);
}

void LandingFeedController::ReloadFeed(Reload how) {
  landing->RefreshGameSection();
  if (how.hide) emptyFeedCap->SetActive(false);
  // Reset before the pages are asked for, as IsHidden sets it again for stickers it can't show
  // yet.
  waitsForStickers = false;
  FeedController::ReloadFeed(how);
}

Reply<FeedController::Page> LandingFeedController::AskForPage(int32_t number) {
  const AsyncResultOf<ClanChatFeed> answer = co_await Core().GetTimeline(number, feedFilter->ServerFilters());
  if (!answer.Success()) co_return Failed<Page>(answer);
  const ClanChatFeed& feed = answer.Result;
  co_return Page{{feed.FeedItems.begin(), feed.FeedItems.end()}, feed.PinnedItem};
}

void LandingFeedController::Post(ChatMessage message) {
  // The message is copied into the function because that may run after a validation, when this
  // parameter is gone.
  Send(this, "Send Message Fail", true, [&core = Core(), message] {
    return core.SendMessage(message);
  }).Forget();
}

void LandingFeedController::OnPageArrived(const Page& arrived) {
  pinnedId = arrived.pinned ? std::optional(arrived.pinned->id) : std::nullopt;
  if (!arrived.pinned || arrived.pinned->info.message.empty()) return fixedMessageBarController->Hide();
  fixedMessageBarController->SetData(arrived.pinned->info.message);
  // SetData does nothing for an unchanged text, so a bar that a failed load has hidden is brought
  // back here.
  fixedMessageBarController->Show();
}

void LandingFeedController::OnLoadFeedFailed() { fixedMessageBarController->Hide(); }

std::string LandingFeedController::ModeratorOf(const FeedItem& item) const {
  // The cast holds because AskForPage fills the pages from the clan chat's own items.
  return static_cast<const ClanChatFeedItem&>(item).info.moderatorId;
}

bool LandingFeedController::IsHidden(const FeedItem& item) {
  const auto& chatItem = static_cast<const ClanChatFeedItem&>(item);
  if (feedFilter->HidesLocally(chatItem, Commands().CurrentPlayerId())) return true;
  if (chatItem.FeedType() == ClanChatFeedItemType::ClanBadge)
    return !Core().Configuration().modulesConfig.clanBadgesModuleEnable;
  if (chatItem.FeedType() != ClanChatFeedItemType::StickerMessage) return false;
  const StickersStorage* stickers = State().StickersStorage();
  // Only storage that isn't loaded yet is worth waiting for; a sticker unknown to loaded storage
  // is just hidden.
  if (stickers && !stickers->IsLoaded()) waitsForStickers = true;
  return !stickers || !stickers->IsLoaded() || !stickers->GetStickerData(chatItem.info.stickerId);
}

// The empty view asks for friends, so it needs the invitations.
void LandingFeedController::ShowList(bool isEmpty) {
  const bool isFiltered = feedFilter->IsOn();
  // An empty list under a filter doesn't mean an empty chat, so the title differs and the call for
  // friends is left out.
  emptyFeedTitle->SetKey(isFiltered ? LocalizationKeys::chatAllFiltered : LocalizationKeys::chatEmpty);
  for (const auto& part : callForFriends) part->SetActive(!isFiltered);
  emptyFeedCap->SetActive(isEmpty && FindThe<Referrals::ReferralsFeature>());
  if (!isEmpty) return FeedController::ShowList(false);
  feedContainer->SetActive(false);
  // Makes the empty view the one that can be pulled to refresh, and IsFeedShowed turns false.
  SetActiveScroll(emptyFeedScroll.Get());
}

}  // namespace Tovaru::Clans
