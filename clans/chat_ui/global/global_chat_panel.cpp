/*
 * Runs the global chat: its feed, the panel around it and the rules that must be accepted first.
 * The feed takes its pages from the country's timeline or the world's, as the toggle says, and
 * reports the outcome by events with which the panel hides or shows its error. When the last
 * fragment over the panel has closed, the panel either closes the chat or brings the feed up to
 * date.
 */
#include "clans/chat_ui/global/global_chat_panel.h"

#include "clans/chat_ui/global/global_messages.h"
#include "clans/core/localization_keys.h"
#include "clans/core/model/validate_helper.h"
#include "clans/core/modules/global_chat.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

// ---- The feed ----

void GlobalChatFeedController::Inject(ClanPanel& panel, GameCore::LoaderController& sharedLoader) {
  Connect(panel, sharedLoader, TemplatesOf(panel.Configuration().globalChatMessages));
  countryButtonController->Inject();
  FollowCountry();
  // Subscribed after FollowCountry, which may switch the toggle off; setting up therefore does not
  // call ShowNewest.
  bag += countryButtonController->Toggle().OnChanged().Subscribe([this](bool) { ShowNewest(); });
}

std::string GlobalChatFeedController::Country() const {
  return ValidateHelper::ValidateCountry(State().ProfileCache()->LocalPlayer()->Country());
}

void GlobalChatFeedController::FollowCountry() {
  // While the country is the same nothing is made due, so this can be called at every return to
  // the panel.
  if (shownCountry == Country()) return;
  shownCountry = Country();
  countryButtonController->ShowFor(shownCountry);
  MakeDue();
}

Reply<FeedController::Page> GlobalChatFeedController::AskForPage(int32_t number) {
  // The toggle and the country are read anew for each page, not remembered from the first one.
  const AsyncResultOf<GlobalChatFeed> answer =
      co_await (countryButtonController->Toggle().IsOn() ? Core().GetRegionTimeline(number, Country())
                                                         : Core().GetGlobalTimeline(number));
  // Passed on as a failure, since an empty page would look like a chat without messages.
  if (!answer.Success()) co_return Failed<Page>(answer);
  co_return Page{{answer.Result.FeedItems.begin(), answer.Result.FeedItems.end()}, nullptr};
}

// The cast holds because AskForPage fills the feed from a GlobalChatFeed only. Adverts of clans
// that have been deleted are left out.
bool GlobalChatFeedController::IsHidden(const FeedItem& item) {
  const auto& chatItem = static_cast<const GlobalChatFeedItem&>(item);
  return chatItem.FeedType() == GlobalChatFeedItemType::ClanMessage && chatItem.ClanDeleted;
}

void GlobalChatFeedController::Post(ChatMessage message) {
  // Country and message are copied into the callback, so a later change of country does not
  // redirect a message that has already been posted.
  Send(this, "Send Global Message Fail", false, [&core = Core(), country = Country(), message] {
    return core.SendGlobalChatMessage(country, message);
  }).Forget();
}

void GlobalChatFeedController::SendClanRequest(const std::string& text) {
  Send(this, "Send Clan Fail", false, [&core = Core(), country = Country(), text] {
    return core.SendClan(country, text);
  }).Forget();
}

// ---- The panel ----

void GlobalChatPanel::OnConnected() {
  isConnected = true;
  feed->Inject(*this, *loader);
  bag += feed->FeedLoaded().Subscribe([this] { error->Hide(); });  // the country switch lies outside of it
  bag += feed->FeedLoadFailed().Subscribe([this] { OnFeedLoadFailed(); });
  bag += fragmentsController->FragmentsCountChanged().Subscribe([this](int32_t count) {
    if (count > 0) return;
    // No fragment is left and the rules are still not accepted, so the player has backed out of
    // them.
    if (!State().GlobalChat()->Introduced()) return Close();
    // Comes before Show, because a changed country makes the feed due.
    feed->FollowCountry();
    feed->Show();
  });
  if (!InLandscapeOrientation()) return;
  const GlobalChatConfiguration& look = Configuration().globalChatConfiguration;
  backgroundImage->SetSprite(look.landscapeBackground).Forget();
  backgroundImage->Fitter()->SetRatio(look.aspectRatio);
}

void GlobalChatPanel::OnStarted() {
  // Everything below needs the state and the fragments, so a panel that was not connected stops
  // here.
  if (!isConnected) return;
  if (!State().GlobalChat()->Introduced()) Fragments()->ShowFragment(ClanFragmentKind::GlobalChatIntroduce);
  bag += engine::The<engine::ui::ScreenKeyboard>().OnHeightRatio().Subscribe([this](float ratio) {
    // Keeps a keyboard height that arrives after the panel has ended from touching its parts.
    if (HasEnded()) return;
    const float offset = MakeRoomForKeyboard(ratio, *contentRect, *keyboardOffsetRect);
    if (!InLandscapeOrientation()) headerController->UpdateActualButton(offset);
  });
}

void GlobalChatPanel::Show(bool notify) {
  ClanPanel::Show(notify);
  feed->Show();
}

void GlobalChatPanel::Hide(bool notify) {
  ClanPanel::Hide(notify);
  feed->SetActiveScroll(nullptr);
}

void GlobalChatPanel::OnFeedLoadFailed() {
  // The callback is the retry: it takes the error away and then asks the feed to show itself
  // again.
  error->Show([this] {
    error->Hide();
    feed->Show();
  });
}

// ---- The rules ----

void GlobalChatIntroduceFragment::OnStarted() {
  ClanFragment::OnStarted();
  bag += agreeButton->OnClick().Subscribe([this] {
    // Only the first tap counts; later ones find hasAgreed set.
    if (std::exchange(hasAgreed, true)) return;
    // Must come before CloseRequest: when the fragment count drops to zero, the panel checks
    // Introduced and would close the chat if it were not yet set.
    State().GlobalChat()->SetIntroduced();
    CloseRequest();
  });
}

// The rules are declared as a clan screen and bound to their entry in ClanFragments; the others
// are added as plain component types.
void DeclareGlobalChat() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<GlobalChatPanel>("GlobalChatPanel");
  types.Add<GlobalChatFeedController>("GlobalChatFeedController");
  types.Add<GlobalChatChatingControl>("GlobalChatChatingControl");
  types.Add<GlobalChatBuyController>("GlobalChatBuyController");
  types.Add<CountryButtonController>("CountryButtonController");
  types.Add<GlobalMessage>("GlobalMessage");
  types.Add<GlobalClanMessage>("GlobalClanMessage");
  types.Add<GlobalChatClanCell>("GlobalChatClanCell");
  types.Add<GlobalMessageWithContextMenu>("GlobalMessageWithContextMenu");
  types.Add<LandscapeLayoutChanger>("LandscapeLayoutChanger");
  DeclareClanScreen<GlobalChatIntroduceFragment>("GlobalChatIntroduceFragment",
                                                 &ClanFragments::globalChatIntroduce);
}

}  // namespace Tovaru::Clans
