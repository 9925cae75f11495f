/*
 * Puts the clan chat and the world chat into the states to be pictured. EnterChat opens the clans,
 * waits for the messages and returns the driver, so that a sample can go straight on with its
 * taps; EnterWorldChat builds on it. What is seen comes from the joined clan's own history, from
 * messages sent during the sample, or from rows that ShowRows makes by hand. The waits matter,
 * since later steps look for things that earlier ones bring up.
 */
#include "clans/chat_ui/emoji/emoji_text.h"
#include "clans/chat_ui/feed/feed_controller.h"
#include "clans/core/modules/global_chat.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "tests/screens/clan_sample.h"

using namespace Tovaru::Clans;

namespace {

engine::Driver& EnterChat(app::PlayedGame& game) {
  app::OpenClans(game);
  game.driver->WaitFor("Text message");
  game.driver->Wait(0.5f);
  return *game.driver;
}

// Turns the wheel one notch at a time with a pause after each, so the list can keep up; 17 notches
// take 3.4 seconds. The counts in the samples depend on how long the clan's history is, so other
// messages there would move the pictures.
void ScrollBack(engine::Driver& driver, int notches) {
  for (int i = 0; i < notches; ++i) {
    driver.Wheel("View/List", 1);
    driver.Wait(0.2f);
  }
}

engine::Driver& EnterWorldChat(app::PlayedGame& game) {
  EnterChat(game);
  // Without this the tab leads to the rules first, which is what WorldChatRules shows.
  Core()->State().GlobalChat()->SetIntroduced();
  game.driver->Tap("GlobalChatTab");
  game.driver->Wait(1);
  return *game.driver;
}

// The first Return readies the text field, the second sends what was typed.
void Say(engine::Driver& driver, const std::string& text) {
  driver.Key("Return");
  driver.Type(text);
  driver.Key("Return");
  driver.Wait(1);
}

// Each sprite name is a list of hexadecimal code points joined by dashes: "1f44d-1f3fd" gives
// U+1F44D followed by U+1F3FD. The space after each name keeps neighbours from joining into one
// emoji. A part that is not hexadecimal makes stoul throw.
std::string EveryEmoji() {
  const std::string file = Core()->Configuration().emojiSpritesConfig;
  std::string text;
  for (const std::string& name : engine::The<engine::Content>().ReadRecord<EmojiSpritesConfig>(file).names) {
    for (const std::string& code : engine::Split(name, "-"))
      engine::AppendCharacter(text, char32_t(std::stoul(code, nullptr, 16)));
    text += ' ';
  }
  return text;
}

// In place of the clan's own rows.
void ShowRows(engine::Driver& driver, std::initializer_list<const char*> rows) {
  engine::Object& content = driver.Get("List/Rows");
  auto& feed = *content.FindAbove<FeedController>();
  // Has to come before the new rows, which are put under the same object.
  feed.Clear();
  // One item fills all the rows, so it carries the fields of messages, perks and duels together.
  const auto item = ClanChatFeedItem::Read(engine::Json::Parse(
      R"({"player_id": "1004", "type": 318, "info": {"admin_id": "1001", "message": "The servers rest at midnight.",
          "perk_id": 1, "level": 2, "win": 1, "player_tower": 7, "player_hp": 420, "player_max_hp": 900,
          "attacked_id": "1014", "attacked_tower": 6, "attacked_hp": 0, "attacked_max_hp": 800}})"));
  for (const std::string name : rows) {
    auto& row = engine::Instantiate("clans/chat/rows/" + name, &content).Get<Message>();
    // The commands go in before the data, so a row has both once it is filled.
    row.Inject(feed.Commands());
    row.SetData(item, true, false);
  }
}

}  // namespace

CLAN_SCREEN(Chat, "clans/landing/panel") {
  // The thumb is followed by a skin tone and the heart by a variation selector, so emoji made of
  // several code points are drawn too.
  Say(EnterChat(game), "On my way \U0001F600\U0001F44D\U0001F3FD \u2764\uFE0F");
}
CLAN_SCREEN(ChatNews, "clans/landing/panel") { ScrollBack(EnterChat(game), 17); }
CLAN_SCREEN(ChatDeeds, "clans/landing/panel") { ScrollBack(EnterChat(game), 27); }
CLAN_SCREEN(ChatBeginning, "clans/landing/panel") {
  ScrollBack(EnterChat(game), 44);
  game.driver->Tap("Mark/Bar");
}
CLAN_SCREEN(ChatAnswer, "clans/landing/panel") {
  engine::Driver& driver = EnterChat(game);
  ClanDriver clans(driver);
  // Sent as another member, so that the player has somebody else's message to answer.
  clans.Await(clans.As("1002").SendMessage({.Message = EveryEmoji(), .SenderId = "1002"}));
  driver.Wheel("View/List", -1);
  driver.Wait(3);
  // The last one found is taken to be the message just sent.
  const engine::Vec2 text = driver.FindAll("Text message/Bubble/Words").back()->Rect().WorldBounds().Center();
  // A drag to the left over the words begins an answer. The text typed next is not sent, so the
  // picture shows the answer still being written.
  driver.Drag(text, text - engine::Vec2{150, 0});
  driver.Type("Take mine \U0001F600");
}
CLAN_SCREEN(ChatStickers, "clans/landing/panel") { EnterChat(game).Tap("OpenStickers"); }
CLAN_SCREEN(ChatStickerOffer, "clans/landing/panel") {
  EnterChat(game).Tap("OpenStickers");
  game.driver->Wait(0.5f);
  game.driver->Tap("Row/laugh");
}
CLAN_SCREEN(ChatFilters, "clans/landing/panel") { EnterChat(game).Tap("Filter/Open"); }
CLAN_SCREEN(ChatPushes, "clans/landing/panel") { EnterChat(game).Tap("Pushes/Open"); }
CLAN_SCREEN(ChatEmpty, "clans/landing/panel") {
  game.WaitForHome();
  // A newly founded clan has no history from others. The home screen is awaited first because
  // Found runs ahead of OpenClans, which would otherwise do the waiting.
  ClanDriver(*game.driver).Found();
  app::OpenClans(game, "");
}
CLAN_SCREEN(ChatFiltered, "clans/landing/panel") {
  game.WaitForHome();
  ClanDriver(*game.driver).Found();
  app::OpenClans(game, "");
  game.driver->Tap("Filter/Open");
  game.driver->Wait(0.5f);
  // Several options share one path, so the first is picked from the list and tapped by its place.
  game.driver->TapAt(game.driver->FindAll("Options/Option")[0]->Rect().WorldBounds().Center());
  game.driver->TapAt({20, 400});
  game.driver->Wait(1);
}
CLAN_SCREEN(ChatNotices, "clans/landing/panel") {
  ShowRows(EnterChat(game),
           {"administration", "spend_perk", "accepted", "promoted", "demoted", "kicked", "left"});
}
CLAN_SCREEN(ChatSpareRows, "clans/landing/panel") {
  ShowRows(EnterChat(game), {"join_request", "rating_rise", "photo", "duel", "spent_perk"});
}

CLAN_SCREEN(WorldChatRules, "clans/chat/global/rules") { EnterChat(game).Tap("GlobalChatTab"); }
CLAN_SCREEN(WorldChat, "clans/chat/global/panel") { EnterWorldChat(game).Tap("AsClan"); }
CLAN_SCREEN(WorldChatAdvert, "clans/chat/global/panel") {
  EnterWorldChat(game).Tap("AsClan");
  Say(*game.driver, "Come and join us \u2694\uFE0F");
}
