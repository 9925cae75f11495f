#pragma once
#include "clans/chat_ui/feed/feed_controller.h"
#include "clans/chat_ui/global/global_input.h"

namespace Tovaru::Clans {

// The messages of the global chat, in the country that the player has chosen.
class GlobalChatFeedController final : public FeedController {
 public:
  void Inject(ClanPanel& panel, GameCore::LoaderController& sharedLoader);
  void SendClanRequest(const std::string& text);  // as an advert for the player's clan
  void FollowCountry();                           // he may have moved on a page that lay above
  const engine::Event<>& FeedLoaded() const { return loaded; }
  const engine::Event<>& FeedLoadFailed() const { return failed; }

  static void Fields(auto& self, auto& field) {
    FeedController::Fields(self, field);
    field("countryButtonController", self.countryButtonController);
  }

 private:
  Reply<Page> AskForPage(int32_t number) override;
  void Post(ChatMessage message) override;
  bool IsHidden(const FeedItem& item) override;
  void OnPageArrived(const Page&) override { loaded.Raise(); }
  void OnLoadFeedFailed() override { failed.Raise(); }
  // In silence, so that the next message need not wait for it.
  void CheckStateForValidity() override { Core().Validate().Forget(); }
  std::string Country() const;

  engine::Ref<CountryButtonController> countryButtonController;
  std::string shownCountry;
  engine::EventSource<> loaded, failed;
};

// The chat that is open to all: "clans/chat/global/panel".
class GlobalChatPanel final : public ClanPanel {
 public:
  void Show(bool notify) override;
  void Hide(bool notify) override;
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanPanel::Fields(self, field);
    field("contentRect", self.contentRect);
    field("keyboardOffsetRect", self.keyboardOffsetRect);
    field("feed", self.feed);
    field("loader", self.loader);
    field("error", self.error);
    field("headerController", self.headerController);
    field("backgroundImage", self.backgroundImage);
  }

 private:
  void OnConnected() override;
  void OnFeedLoadFailed();

  engine::Ref<engine::Object> contentRect, keyboardOffsetRect;
  engine::Ref<GlobalChatFeedController> feed;
  engine::Ref<GameCore::LoaderController> loader;
  engine::Ref<GameCore::ErrorController> error;
  engine::Ref<HeaderController> headerController;
  engine::Ref<GameCore::AddressableSpriteView> backgroundImage;  // in landscape; it has an aspect fitter
  bool isConnected = false;
};

// The rules, which lie over the chat until the player has agreed to them. Whoever leaves them leaves the
// chat.
class GlobalChatIntroduceFragment final : public ClanFragment<ClanFragmentKind::GlobalChatIntroduce> {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("agreeButton", self.agreeButton);
  }

 private:
  engine::Ref<engine::ui::Button> agreeButton;
  bool hasAgreed = false;
};

void DeclareGlobalChat();

}  // namespace Tovaru::Clans
