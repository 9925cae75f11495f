#pragma once
#include <unordered_set>

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/chat_ui/input/chating_control.h"
#include "clans/chat_ui/rows/message.h"
#include "clans/widgets/extras/photo_viewer.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/widgets/landing_views.h"

namespace Tovaru::Clans {

class PullToRefresh;

// Items of one author that are shown as one block, the newest first. Only the first may be no text.
struct FeedGroup {
  static constexpr int64_t MaxDateDiff = 300;  // seconds between two neighbours
  std::vector<FeedItemPtr> feedItems;

  bool TryAddItem(const FeedItemPtr& item);
  static void UpdateGroups(const std::vector<FeedItemPtr>& olderItems, std::vector<FeedGroup>& groups);
};

// What both chats have in common: pages of rows with the newest at the bottom, and the sending. It never
// polls: it reloads when it is shown and due, or asked to. It is switched off in its template.
class FeedController : public engine::Component {
 public:
  struct Reload {
    bool hide = false;              // the old rows, until the new ones are there
    bool updateLastFeedId = false;  // what has been loaded so far counts as read
    bool showLoader = false;
  };

  void Show();
  void Hide() { GetObject().SetActive(false); }
  void Clear();
  virtual void ReloadFeed(Reload how);
  void ScrollFeedToBottom();
  void SetActiveScroll(engine::ui::ScrollView* scroll);  // the one that pages and refreshes, or none
  bool IsFeedShowed() const { return activeScroll == feedScroll; }
  // The newest first.
  const std::vector<engine::Ref<Message>>& ShowedMessages() const { return showedMessages; }
  const engine::Event<bool>& OnFeedShowStateChanged() const { return showStateChanged; }
  const engine::Event<float>& OnFeedScrolled() const { return scrolled; }  // below 0: away from the newest

  // ---- For its input and its commands ----
  void SendMessageRequest(ChatMessage message);
  void OnMessageSent(bool success);  // also a sticker
  void AnswerToPlayer(int64_t messageId, const std::string& playerId, const std::string& playerMessage);
  void ShowPhoto();
  virtual std::optional<int64_t> PinnedMessageId() const { return {}; }
  ChatCommandHandler& Commands() const { return *commandHandler; }
  GameCore::LoaderController& Loader() const { return *loader; }
  ClanCore& Core() const { return commandHandler->Core(); }
  const IState& State() const { return Core().State(); }

  void OnActivated() override { ReloadIfDue(); }

  static void Fields(auto& self, auto& field) {
    field("feedContainer", self.feedContainer);
    field("feedScroll", self.feedScroll);
    field("newMessagesDivider", self.newMessagesDivider);
    field("scrollToBottomButton", self.scrollToBottomButton);
    field("photoController", self.photoController, {.optional = true, .byName = false});
    field("chating", self.chating);
  }

 protected:
  struct Page {
    std::vector<FeedItemPtr> items;  // the newest first
    std::shared_ptr<ClanChatFeedItem> pinned;
  };
  struct PageRequest {
    int32_t page = 1;  // the first one takes the place of all that is shown
    bool showLoader = false, reloading = false;
  };

  void Connect(ClanPanel& panel, GameCore::LoaderController& sharedLoader, MessageTemplates rows);
  void Watch(engine::ui::ScrollView& scroll);  // it has a PullToRefresh on its object
  void MakeDue() { needToReload = true; }
  void ShowNewest();  // reloads, and goes to the lower end
  // What is known of the player may be out of date: then that is asked for first.
  static engine::Task<> Send(engine::Ref<FeedController> self, const char* operation, bool showLoader,
                             std::function<Confirmation()> start);

  virtual Reply<Page> AskForPage(int32_t number) = 0;
  virtual void Post(ChatMessage message) = 0;  // by Send
  virtual bool IsHidden(const FeedItem& item) = 0;
  virtual void OnPageArrived(const Page&) {}
  virtual void OnLoadFeedFailed() {}
  virtual void CheckStateForValidity() {}
  virtual std::string ModeratorOf(const FeedItem&) const { return {}; }  // it counts as his item too
  virtual int64_t LastReadItem() const { return 0; }                     // besides his own ones
  virtual void ShowList(bool /*isEmpty*/);

  engine::Ref<engine::Object> feedContainer;

 private:
  static constexpr size_t kMinReloadMessagesCount = 10;
  static constexpr int64_t kNextUpdateInterval = 60;  // seconds

  void ReloadIfDue();
  void RefreshOwnRows();
  static engine::Task<> LoadFeed(engine::Ref<FeedController> self, PageRequest request);
  Outcome LoadProfiles(const Page& loaded);
  void UpdateFeed(std::vector<FeedItemPtr> items, PageRequest request);
  void AddRows(const std::vector<FeedItemPtr>& items);
  void AddRow(const FeedItemPtr& item, bool isGroupHead, bool isOwn);
  void ReturnRows();
  void Fail(const AsyncResult& failure);
  void EndWaiting();
  void OnScroll(const engine::ui::ScrollView& scroll, engine::Vec2 position);

  engine::Ref<engine::ui::ScrollView> feedScroll;
  engine::Ref<engine::Object> newMessagesDivider;  // among the rows
  engine::Ref<engine::ui::Button> scrollToBottomButton;
  engine::Ref<PhotoController> photoController;
  engine::Ref<ChatingControl> chating;

  std::unique_ptr<ChatCommandHandler> commandHandler;
  engine::Ref<GameCore::LoaderController> loader;
  MessageStorage storage;
  engine::Subscription stickers;
  engine::Ref<engine::ui::ScrollView> activeScroll;
  std::vector<engine::Ref<PullToRefresh>> pulls;

  std::vector<engine::Ref<Message>> showedMessages;
  std::vector<FeedGroup> feedGroups;
  std::unordered_set<int64_t> showedIds;
  int64_t localLastFeedItemId = 0;  // the divider lies below it
  int64_t nextUpdateTime = 0;
  int64_t serial = 0;  // of the reload that answers belong to
  int32_t page = 0;
  bool needToReload = true, pagesEnded = false, onPageLoading = false, wasEmpty = false;
  bool hasReachedRead = false;  // among the rows; what was read last may itself have gone from the chat
  engine::EventSource<bool> showStateChanged;
  engine::EventSource<float> scrolled;
};

// Lets copies of a piece run across its object, from right to left.
class NewMessagesLineAnimator final : public engine::ui::RectComponent {
 public:
  void OnStarted() override;
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("piece", self.piece);
    field("itemsCount", self.itemsCount, {.min = 1});
    field("spacing", self.spacing);
    field("overflow", self.overflow);
    field("speed", self.speed);
  }

 private:
  engine::Ref<engine::Object> piece;  // switched off; it hangs by its left edge
  int32_t itemsCount = 6;
  float spacing = 12, speed = 100;
  float overflow = 1;  // how many widths of the line a piece goes on beyond its end
  std::vector<engine::Ref<engine::Object>> items;
  float start = 0;
};

// Keeps its object away from the sides of a window that is wider than the reference.
class FeedSizeFitter final : public engine::ui::RectComponent {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("referenceResolution", self.referenceResolution, {.required = true});
    field("normalizedPadding", self.normalizedPadding, {.min = 0, .max = 0.5});
  }

 private:
  engine::Vec2 referenceResolution;
  float normalizedPadding = 0;
};

}  // namespace Tovaru::Clans
