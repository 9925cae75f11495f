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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    FeedController::Fields(self, field);
    field("emptyFeedCap", self.emptyFeedCap, {.required = true});
    field("emptyFeedTitle", self.emptyFeedTitle, {.required = true});
    field("callForFriends", self.callForFriends);
    field("emptyFeedScroll", self.emptyFeedScroll, {.required = true});
    field("inviteButton", self.inviteButton, {.required = true});
    field("clanTagText", self.clanTagText, {.required = true});
    field("requestControl", self.requestControl, {.required = true});
    field("customActionButtonController", self.customActionButtonController, {.required = true});
    field("feedFilter", self.feedFilter, {.required = true});
    field("fixedMessageBarController", self.fixedMessageBarController, {.required = true});
  }

 private:
  Reply<Page> AskForPage(int32_t number) override;
  void Post(ChatMessage message) override;
  bool IsHidden(const FeedItem& item) override;
  void OnPageArrived(const Page& arrived) override;
  void OnLoadFeedFailed() override;
  void CheckStateForValidity() override { landing->CheckStateForValidity(); }
  std::string ModeratorOf(const FeedItem& item) const override;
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
  std::unique_ptr<IFeedCustomActionProvider> customActionProvider;
  std::string clanId;  // whose rows are shown
  std::optional<int64_t> pinnedId;
  bool waitsForStickers = false;  // a row was left out because their packs had not been loaded
};

}  // namespace Tovaru::Clans
