/*
 * Registers the chat's components with the engine's registry, pairing a string name with each
 * type, then has the clan messages and the global chat declare theirs. A caller of DeclareChats
 * needs no separate calls for those two.
 */
#include "clans/chat_ui/declare.h"

#include "clans/chat_ui/feed/landing_feed.h"
#include "clans/chat_ui/global/global_chat_panel.h"
#include "clans/chat_ui/input/sticker_panel.h"
#include "clans/chat_ui/rows/clan_messages.h"

namespace Tovaru::Clans {

void DeclareChats() {
  auto& types = engine::The<engine::ComponentTypes>();
  // The name is a literal kept apart from the type, so renaming a class leaves the registered name
  // as it was, and changing the string changes the name the component is registered under.
  types.Add<EmojiText>("EmojiText", "emoji");
  types.Add<LandingFeedController>("LandingFeedController");
  types.Add<NewMessagesLineAnimator>("NewMessagesLineAnimator");
  types.Add<FeedSizeFitter>("FeedSizeFitter");
  types.Add<ButtonWithEventData>("ButtonWithEventData");
  types.Add<PinnedMessageBarController>("PinnedMessageBarController");
  types.Add<RequestController>("RequestController");
  types.Add<FeedCustomActionButtonController>("FeedCustomActionButtonController");
  types.Add<ChatingControl>("ChatingControl");
  types.Add<StickerButton>("StickerButton");
  types.Add<StickerPanelController>("StickerPanelController");
  types.Add<StickerPackBuyController>("StickerPackBuyController");
  types.Add<StickerPanelSlidingButtonController>("StickerPanelSlidingButtonController");
  types.Add<NewStickerIconController>("NewStickerIconController");
  types.Add<CustomDropdown>("CustomDropdown");
  types.Add<CustomDropdownItem>("CustomDropdownItem");
  types.Add<FeedFilterController>("FeedFilterController");
  types.Add<PushSettingsController>("PushSettingsController");
  DeclareClanMessages();
  DeclareGlobalChat();
}

}  // namespace Tovaru::Clans
