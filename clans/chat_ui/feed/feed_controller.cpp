/*
 * Loads a chat page by page, turns the items into grouped rows and sends messages. A reload or a
 * scroll to the old end starts LoadFeed, which asks the derived class for a page, fetches the
 * profiles and hands over to UpdateFeed, which may go on to the next page. Two values keep this in
 * order: serial, raised by each reload and by Clear, makes older answers worthless, and
 * onPageLoading stops scrolling from starting a second load. Connect has to come first, since
 * state, commands and loader are reached through what it sets. At the end stand two small layout
 * components.
 */
#include "clans/chat_ui/feed/feed_controller.h"

#include "clans/core/localization_keys.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/services.h"
#include "clans/widgets/parts/pull_to_refresh.h"
#include "engine/audio/play.h"
#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

using engine::Ref;
using engine::Task;
using engine::The;
using engine::ui::ScrollView;

namespace {
constexpr double kPagingPosition = 0.98;
constexpr float kFarFromNewest = 400;  // units, from which the way back is offered
}  // namespace

// ---- Groups ----

bool FeedGroup::TryAddItem(const FeedItemPtr& item) {
  if (!feedItems.empty()) {
    // The back is the oldest item so far, so the gap is measured between neighbours, not from the
    // head of the list. Dates 1000, 800 and 650 of one player form one group, though the ends are
    // 350 apart; a next one at 340 starts another, being 310 away from 650.
    const FeedItem& newer = *feedItems.back();
    const double between = double(newer.date) - double(item->date);
    if (!item->IsTextMessage() || newer.playerId != item->playerId || between > MaxDateDiff) return false;
  }
  feedItems.push_back(item);
  return true;
}

void FeedGroup::UpdateGroups(const std::vector<FeedItemPtr>& olderItems, std::vector<FeedGroup>& groups) {
  for (const FeedItemPtr& item : olderItems) {
    if (groups.empty() || !groups.back().TryAddItem(item)) groups.push_back({{item}});
  }
}

// ---- Life ----

void FeedController::Connect(ClanPanel& panel, GameCore::LoaderController& sharedLoader,
                             MessageTemplates rows) {
  commandHandler = std::make_unique<ChatCommandHandler>(*this, panel);
  loader = &sharedLoader;
  storage = MessageStorage(std::move(rows));
  chating->Inject(*this);
  Watch(*feedScroll);
  bag += State().OnClanChanged().Subscribe([this](const ClanPtr&) { MakeDue(); });
  bag += State().OnUserPerformImportantAction().Subscribe([this] { MakeDue(); });
  if (auto* badges = State().Modules().Find<IPlayerBadges>())
    bag += badges->OnBadgesUpdate().Subscribe([this] { RefreshOwnRows(); });
  bag += scrollToBottomButton->OnClick().Subscribe([this] { ScrollFeedToBottom(); });
  // The content's y falls below 0 on the way to older rows: at -250 the button stays off, at -401
  // it is on.
  bag += scrolled.Subscribe(
      [this](float y) { scrollToBottomButton->GetObject().SetActive(y < -kFarFromNewest); });
}

void FeedController::Watch(ScrollView& scroll) {
  bag += scroll.OnMoved().Subscribe([this, &scroll](engine::Vec2 position) { OnScroll(scroll, position); });
  pulls.emplace_back(&scroll.GetObject().Get<PullToRefresh>());
  bag += pulls.back()->OnRefreshStarted().Subscribe([this] { ReloadFeed({.updateLastFeedId = true}); });
}

void FeedController::Show() {
  if (!stickers.IsActive() && State().StickersStorage())
    stickers = State().StickersStorage()->LoadStickersFromCache();
  // Switching the object on gets to ReloadIfDue through OnActivated; if it is on already, no such
  // call comes, so it is made here.
  GetObject().IsSwitchedOn() ? ReloadIfDue() : GetObject().SetActive(true);
  RefreshOwnRows();
}

// The player may have put on another badge, or come from a page where he has taken another name.
void FeedController::RefreshOwnRows() {
  if (onPageLoading) return;
  for (const auto& row : showedMessages) {
    if (row->IsPlayerMessage()) row->SetData(row->Item(), row->IsGroupHead(), true);
  }
}

void FeedController::Clear() {
  // Answers still under way become stale and will end no waiting, which is why EndWaiting is
  // called below. Page 0 also keeps OnScroll from paging until a first page is there.
  ++serial;
  page = 0;
  onPageLoading = wasEmpty = false;
  MakeDue();
  EndWaiting();
  ReturnRows();
  feedScroll->MoveTo({}, 0);
  storage.ClearCache();
}

void FeedController::ReturnRows() {
  newMessagesDivider->SetActive(false);
  for (const auto& row : std::exchange(showedMessages, {})) storage.ReturnMessage(*row);
  feedGroups.clear();
  showedIds.clear();
  hasReachedRead = false;
}

// ---- Loading ----

void FeedController::ReloadIfDue() {
  const bool isOld = nextUpdateTime <= TotalTime();
  // Activation can come before Connect, when there is no command handler yet. A feed marked as due
  // reloads even during a load, whose answer then goes stale; mere age waits for the load to end.
  if (!commandHandler || !(needToReload || (!onPageLoading && isOld))) return;
  ReloadFeed({.hide = true, .updateLastFeedId = true, .showLoader = true});
}

void FeedController::ReloadFeed(Reload how) {
  ++serial;
  // Cleared before the request, so that a change during the load makes the feed due again; a
  // failure does so too, in Fail.
  needToReload = false;
  // Without the flag the old mark stays, and the divider keeps its boundary over the reload.
  if (how.updateLastFeedId) localLastFeedItemId = LastReadItem();
  if (how.hide) feedContainer->SetActive(false);
  LoadFeed(this, {.showLoader = how.showLoader, .reloading = true}).Forget();
}

Task<> FeedController::LoadFeed(Ref<FeedController> self, PageRequest request) {
  // The component may end, or start a newer load, during either wait. So the task holds a Ref,
  // remembers the serial it began with, and asks again after each co_await before it touches the
  // rows.
  const auto isStale = [self, serial = self->serial] { return !self || self->serial != serial; };
  if (request.showLoader) self->loader->Show(self.Get());
  self->onPageLoading = true;
  const AsyncResultOf<Page> answer = co_await self->AskForPage(request.page);
  // Nothing to tidy up: whoever raised the serial ends the waiting, as the loader is shown and
  // hidden under the same key, the component.
  if (isStale()) co_return;
  if (!answer.Success()) co_return self->Fail(answer);
  self->nextUpdateTime = TotalTime() + kNextUpdateInterval;
  self->OnPageArrived(answer.Result);
  const AsyncResult profiles = co_await self->LoadProfiles(answer.Result);
  // Not fatal: the rows are shown even if the profiles didn't come.
  if (!profiles.Success()) LogFailure("ValidateFeedProfiles", profiles);
  if (!isStale()) self->UpdateFeed(answer.Result.items, request);
}

// With one request, so that the rows need not ask one by one.
Outcome FeedController::LoadProfiles(const Page& loaded) {
  std::set<std::string> ids;
  for (const FeedItemPtr& item : loaded.items) ids.insert({item->playerId, ModeratorOf(*item)});
  // Items without an author or a moderator put "" into the set, and that is no player to ask for.
  ids.erase("");
  return State().ProfileCache()->LoadPlayersAsync({ids.begin(), ids.end()});
}

void FeedController::Fail(const AsyncResult& failure) {
  MakeDue();
  // A reload may have hidden the container, so a view has to come back: the empty one only if the
  // last finished load ended empty and there are still no rows.
  ShowList(wasEmpty && showedMessages.empty());
  EndWaiting();
  OnLoadFeedFailed();
  if (!State().Validated()) return CheckStateForValidity();  // and no further page until that has reloaded it
  onPageLoading = false;
  ReportFailure("OnLoadFeedFailed", failure, LocalizationKeys::notificationErrorLoadFeed);
}

void FeedController::EndWaiting() {
  loader->Hide(this);
  for (const auto& pull : pulls) pull->FinishRefresh();
}

// ---- Showing ----

void FeedController::UpdateFeed(std::vector<FeedItemPtr> items, PageRequest request) {
  page = request.page;
  pagesEnded = items.empty();
  // Old rows go only now that their replacement is here, so a failed reload leaves them in place.
  if (page == 1) ReturnRows();
  // What was written since the last page has pushed some of that one's items onto this one.
  std::erase_if(items, [this](auto& item) { return IsHidden(*item) || !showedIds.insert(item->id).second; });
  const size_t rowsBefore = showedMessages.size();
  AddRows(items);
  // After a page without a row the list stands where it stood, and no move of it would ask for the next.
  const size_t leastRows = request.reloading ? kMinReloadMessagesCount : rowsBefore + 1;
  // A reload that yields 6 rows goes on to the next page until there are 10; paging from 20 rows
  // goes on until there are 21. An empty page ends both. Meanwhile onPageLoading stays true, and
  // the unchanged serial lets the chain go on. The further pages of a reload show the loader even
  // if its first did not.
  if (!pagesEnded && showedMessages.size() < leastRows)
    return LoadFeed(this, {page + 1, request.reloading, request.reloading}).Forget();
  onPageLoading = false;
  ShowList(wasEmpty = showedMessages.empty());
  storage.ClearCache();
  EndWaiting();
}

void FeedController::ShowList(bool) {
  feedContainer->SetActive(true);
  SetActiveScroll(feedScroll.Get());
}

void FeedController::AddRows(const std::vector<FeedItemPtr>& items) {
  // New items can join the oldest group on show, so work resumes there. If it had 3 items and 2
  // more join, shownOfIt is 3 and rows are added for indices 3 and 4 only.
  const size_t firstGroup = feedGroups.empty() ? 0 : feedGroups.size() - 1;
  const size_t shownOfIt = feedGroups.empty() ? 0 : feedGroups.back().feedItems.size();
  const size_t rowsBefore = showedMessages.size();
  const bool allAreHeads = InLandscapeOrientation();
  const std::string me = Commands().CurrentPlayerId();
  FeedGroup::UpdateGroups(items, feedGroups);

  if (rowsBefore > 0 && feedGroups[firstGroup].feedItems.size() > shownOfIt) {
    Message& top = *showedMessages.back();
    // The head is the oldest row of a group, so the former one loses that place unless all are
    // heads. The comparison is needed because an item may have got no row, and then the last row
    // belongs to another item.
    if (top.Item() == feedGroups[firstGroup].feedItems[shownOfIt - 1])
      top.SetData(top.Item(), allAreHeads, top.IsPlayerMessage());
  }
  for (size_t group = firstGroup; group < feedGroups.size(); ++group) {
    const std::vector<FeedItemPtr>& run = feedGroups[group].feedItems;
    for (size_t i = group == firstGroup ? shownOfIt : 0; i < run.size(); ++i) {
      const bool isOwn = run[i]->playerId == me || ModeratorOf(*run[i]) == me;
      // Whoever wrote an item has seen what came before it. With the mark at 40, an own item 50
      // raises it to 50, and the divider goes between 50 and the newer 51.
      if (isOwn) localLastFeedItemId = std::max(localLastFeedItemId, run[i]->id);
      // The flag is set at the first read item even if no row is newer; in that case no divider
      // appears, nor does a later page bring one.
      if (run[i]->id <= localLastFeedItemId && !std::exchange(hasReachedRead, true) &&
          !showedMessages.empty()) {
        // Each row goes in at index 0, above the newer ones. The divider does the same just before
        // the first read row, and so ends up right below it.
        newMessagesDivider->SetSiblingIndex(0);
        newMessagesDivider->SetActive(true);
      }
      AddRow(run[i], allAreHeads || i + 1 == run.size(), isOwn);
    }
  }
}

void FeedController::AddRow(const FeedItemPtr& item, bool isGroupHead, bool isOwn) {
  Message* row = storage.PrepareMessageForFeedItem(*item, *feedScroll->Content());
  if (!row) return;
  row->Inject(*commandHandler);
  row->SetData(item, isGroupHead, isOwn);
  row->GetObject().SetSiblingIndex(0);
  row->GetObject().SetActive(true);
  showedMessages.emplace_back(row);
}

// ---- Scrolling ----

void FeedController::SetActiveScroll(ScrollView* scroll) {
  if (std::exchange(activeScroll, scroll) != scroll) showStateChanged.Raise(IsFeedShowed());
}

void FeedController::OnScroll(const ScrollView& scroll, engine::Vec2 position) {
  // Several scroll views may be watched, but just the active one may page or report its position.
  if (activeScroll != &scroll) return;
  const bool canLoad = !pagesEnded && !onPageLoading && page > 0;
  if (canLoad && double(position.y) > kPagingPosition) LoadFeed(this, {page + 1}).Forget();
  scrolled.Raise(scroll.Content()->Rect().AnchoredPosition().y);
}

void FeedController::ScrollFeedToBottom() {
  if (activeScroll) activeScroll->MoveTo({}, 0.3f, engine::Ease::InOutQuad);
}

void FeedController::ShowNewest() {
  feedScroll->MoveTo({}, 0);
  ReloadFeed({.updateLastFeedId = true, .showLoader = true});
}

// ---- Sending ----

void FeedController::SendMessageRequest(ChatMessage message) {
  engine::Trim(message.Message).empty() ? chating->MessageSendingFailed() : Post(std::move(message));
}

Task<> FeedController::Send(Ref<FeedController> self, const char* operation, bool showLoader,
                            std::function<Confirmation()> start) {
  // The address of the parameter serves as the loader's key: it stays the same across the waits
  // and differs between two sendings at once.
  if (showLoader) self->loader->Show(&start);
  // The request is passed as a function so that it starts only after this validation.
  if (!self->State().Validated()) co_await self->Core().Validate();
  const AsyncResultOf<bool> sent = co_await start();
  if (!self) co_return;
  if (showLoader) self->loader->Hide(&start);
  // The input goes by the result, not by the success of the call: an answer of false counts as not
  // sent.
  sent.Result ? self->chating->MessageSendingSuccess() : self->chating->MessageSendingFailed();
  if (!sent.Success()) LogFailure(operation, sent);
  self->OnMessageSent(sent.Result);
}

void FeedController::OnMessageSent(bool success) {
  if (success) {
    engine::audio::PlaySound("send");
    return ShowNewest();
  }
  if (!State().Validated()) CheckStateForValidity();
  ShowToast(GameCore::NotificationType::Warning,
            GameCore::Localize(LocalizationKeys::notificationErrorSendMessage));
}

void FeedController::AnswerToPlayer(int64_t messageId, const std::string& playerId,
                                    const std::string& playerMessage) {
  const std::string name = State().ProfileCache()->GetCachedPlayer(playerId)->ShownName();
  chating->AnswerToPlayer({playerId, messageId, name}, playerMessage);
}

void FeedController::ShowPhoto() {
  if (photoController) photoController->Show();
}

// ---- Small ones ----

void NewMessagesLineAnimator::OnStarted() {
  for (int32_t i = 0; i < itemsCount; ++i) {
    items.emplace_back(&engine::Copy(*piece, &GetObject()));
    items.back()->SetActive(true);
  }
  // The pieces need their final widths before OnFrame reads them.
  The<engine::ui::Layouts>().FinishNow(GetObject());
}

void NewMessagesLineAnimator::OnFrame() {
  start -= The<engine::Clock>().UnscaledDelta() * speed;
  const float firstWidth = items.front()->Rect().Size().x;
  if (start + firstWidth < -overflow * Rect().Size().x) {
    // With a piece of 100, spacing 12 and a line of 300 at overflow 1, the first piece leaves at
    // -401. Start becomes -289, just where the second piece stood, so moving the first to the end
    // causes no jump.
    start += firstWidth + spacing;
    std::rotate(items.begin(), items.begin() + 1, items.end());
  }
  float x = start;
  for (const auto& item : items) {
    item->Rect().SetAnchoredPosition({x, 0});
    x += item->Rect().Size().x + spacing;
  }
}

void FeedSizeFitter::OnStarted() {
  const auto& window = The<engine::Window>();
  // Against a reference of 1920 by 1080, a window of 2400 by 1080 gives 1.25 over 1 and is padded;
  // 1600 by 1200 gives 0.83 under 1.11 and stays. A padding of 0.1 sets the anchors to 0.1 and
  // 0.9.
  if (float(window.Width()) / referenceResolution.x <= float(window.Height()) / referenceResolution.y) return;
  Rect().SetAnchors({normalizedPadding, Rect().AnchorMin().y}, {1 - normalizedPadding, Rect().AnchorMax().y});
}

}  // namespace Tovaru::Clans
