/*
 * Declares the feed of the clan chat on top of FeedController, which calls the private overrides
 * to fetch pages, post messages, leave out items and show the empty state. The player's filters,
 * the pinned message and the custom actions are added here. The check of the state is passed on to
 * the panel, and the last read item comes from the clan state.
 */
#pragma once
#include "clans/chat_ui/feed/custom_actions.h"
#include "clans/chat_ui/feed/feed_bars.h"
#include "clans/chat_ui/feed/feed_controller.h"
#include "clans/chat_ui/filters/feed_filters.h"

namespace Tovaru::Clans {

// The chat of the player's clan: "clans/chat/feed".
class LandingFeedController final : public FeedController {
 public:
  void Inject(LandingPanelBase& panel, GameCore::LoaderController& sharedLoader);
  void ReloadFeed(Reload how) override;
  std::optional<int64_t> PinnedMessageId() const override { return pinnedId; }

  // The base lists its fields before these. The members from landing downwards are not listed, so
  // code has to set them.
  static void Fields(auto& self, auto& field) {
    FeedController::Fields(self, field);
    field("emptyFeedCap", self.emptyFeedCap);
    field("emptyFeedTitle", self.emptyFeedTitle);
    field("callForFriends", self.callForFriends);
    field("emptyFeedScroll", self.emptyFeedScroll);
    field("inviteButton", self.inviteButton);
    field("clanTagText", self.clanTagText);
    field("requestControl", self.requestControl);
    field("customActionButtonController", self.customActionButtonController);
    field("feedFilter", self.feedFilter);
    field("fixedMessageBarController", self.fixedMessageBarController);
  }

 private:
  Reply<Page> AskForPage(int32_t number) override;
  void Post(ChatMessage message) override;
  bool IsHidden(const FeedItem& item) override;
  void OnPageArrived(const Page& arrived) override;
  void OnLoadFeedFailed() override;
  // Follows landing without a test, so the panel must be set before the base can call this.
  void CheckStateForValidity() override { landing->CheckStateForValidity(); }
  std::string ModeratorOf(const FeedItem& item) const override;
  int64_t LastReadItem() const override { return State().LastFeedItemId(); }
  void ShowList(bool isEmpty) override;
  void FollowClan();

  engine::Ref<engine::Object> emptyFeedCap;
  std::vector<engine::Ref<engine::Object>> callForFriends;  // there, unless filters hide what is written
  engine::Ref<engine::ui::ScrollView> emptyFeedScroll;
  engine::Ref<engine::ui::Button> inviteButton;
  engine::Ref<engine::ui::Label> emptyFeedTitle, clanTagText;
  engine::Ref<RequestController> requestControl;
  engine::Ref<FeedCustomActionButtonController> customActionButtonController;
  engine::Ref<FeedFilterController> feedFilter;
  engine::Ref<PinnedMessageBarController> fixedMessageBarController;

  engine::Ref<LandingPanelBase> landing;
  // Owned by this controller alone and destroyed with it, unlike the panel above, which is only
  // referred to.
  std::unique_ptr<IFeedCustomActionProvider> customActionProvider;
  std::string clanId;  // whose rows are shown
  // PinnedMessageId hands this out as it is; it starts empty, which means that there is no pinned
  // message.
  std::optional<int64_t> pinnedId;
  bool waitsForStickers = false;  // a row was left out because their packs had not been loaded
};

}  // namespace Tovaru::Clans
