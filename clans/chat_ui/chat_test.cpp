/*
 * Plays the clan chat and the global chat through a simulated player and server, and checks what
 * is shown, sent and stored. A test first brings the player into a clan or founds one, then
 * scripts server answers if it needs them, opens the chat, and acts through taps, keys, drags and
 * waits. The fixtures read the results back from the rows of the open feed, the clan state and the
 * game's own amounts. Scripted answers must be set before the action that asks for them, and the
 * waits let requests and animations run before the result is read. Messages sent in another
 * player's name go straight to the server, so the open chat learns of them at its next load.
 */
#include <gmock/gmock.h>

#include "clans/chat_ui/feed/custom_actions.h"
#include "clans/chat_ui/feed/feed_bars.h"
#include "clans/chat_ui/feed/landing_feed.h"
#include "clans/chat_ui/global/global_chat_panel.h"
#include "clans/chat_ui/global/global_messages.h"
#include "clans/chat_ui/rows/clan_messages.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {
namespace {

using engine::Json;
using engine::The;
using testing::ElementsAre;
using testing::HasSubstr;
using Ids = std::vector<int64_t>;
using Words = std::vector<std::string>;

constexpr const char* kTimeline = "clan/get-timeline";

// A date of 0 stands for the default, id * 1000, so a larger id is also a later one: Said(20) is
// dated 20000. Tests about grouping pass their own dates, because the defaults lie 1000 apart.
Json Said(int64_t id, const std::string& player = "1002", const std::string& text = "Hi", int64_t date = 0) {
  return Json::Object({{"id", id},
                       {"type", 311},
                       {"player_id", player},
                       {"date", date ? date : id * 1000},
                       {"info", Json::Object({{"message", text}})}});
}

// Starts from Said to get the same id, player and date, then replaces type and info. Info is
// replaced as a whole, so the message text is gone and the item holds just the given JSON.
Json Happened(int64_t id, int32_t type, std::string_view info = "{}", const std::string& player = "1002") {
  Json item = Said(id, player);
  item.Set("type", type);
  item.Set("info", Json::Parse(info));
  return item;
}

// Shared ground for the chat tests: ways into a clan, scripted timeline pages, and readers that
// address rows by their distance from the newest one. The readers need an open chat, because they
// go through the FeedController that is on the canvas.
class ChatTest : public ClanScreensTest {
 protected:
  // The one resource is set up before a test calls Begin. Its pair {0, 1} is also the key under
  // which the gift tests stock game.amounts.
  ChatTest() { game.resources = {{0, 1, "coin", "CLANS_CLANS"}}; }
  void Join() {
    Begin();
    clans.Join(SeededClan::Open);
  }
  void Found() {
    Begin();
    clans.Found();
  }
  // The answers to the next requests. The real server's follow them.
  void Pages(const std::vector<std::vector<Json>>& pages) {
    // Going backwards makes the first page the first answer: Pages({{a}, {b}}) registers b, then
    // a, and the first request gets a. For the same reason, an answer registered just before this
    // call is used after these pages.
    for (auto page = pages.rbegin(); page != pages.rend(); ++page) {  // the last one given is used first
      Json items = Json::List();
      for (const Json& item : *page) items.Add(item);
      Respond(kTimeline, Json::Object({{"timeline", items}}).Write());
    }
  }
  // Takes the last controller if there are several on the canvas. The chat must be open, as there
  // is nothing to dereference otherwise.
  FeedController& Feed() const { return *canvas->AllBelow<FeedController>().back(); }
  // Ids in the order of ShowedMessages, newest first, so an expected list reads downwards as in
  // {20, 19, 18}.
  Ids Shown() const {
    Ids ids;
    for (const auto& row : Feed().ShowedMessages()) ids.push_back(row->Item()->id);
    return ids;
  }
  // 0 is the newest row. The reference is looked up anew at each call, so Row(0) means another
  // message once a newer one has come.
  Message& Row(size_t fromNewest) const { return *Feed().ShowedMessages().at(fromNewest); }
  engine::Object& Part(size_t row, const std::string& path) const {
    return *engine::Ref<engine::Object>(Row(row).GetObject().Child(path));
  }
  std::string TextOf(size_t row, const std::string& path) const {
    return Part(row, path).Get<engine::ui::Label>().ShownText();
  }
  // A point in world space for taps and drags. It is computed at the time of the call, so it must
  // be asked for again after a reload or a change of layout.
  engine::Vec2 Center(size_t row, const std::string& part = "Bubble") const {
    return Part(row, part).Rect().WorldBounds().Center();
  }
  // Reloads with default options, so updateLastFeedId is left out. The wait lets the answers
  // arrive, except where a test holds them back.
  void Reload() {
    Feed().ReloadFeed({});
    driver.Wait(0.5f);
  }
  // The first Return opens the field and the second one sends. Text that is still in the field is
  // kept and added to: after a draft "hi", Write("!") sends "hi!", and Write("") sends the draft
  // again.
  void Write(const std::string& text) {
    driver.Key("Return");
    driver.Type(text);
    driver.Key("Return");
    driver.Wait(1);
  }
  std::string NewestText() const { return TextOf(0, "Bubble/Words"); }
  // Builds the menu straight from an item, without a row or a tap, so roles and authors can be
  // tried that the feed does not show. The item must be one that Read accepts.
  Words MenuFor(const Json& item) {
    const auto read = ClanChatFeedItem::Read(item);
    Words entries;
    // The entries carry localization keys, and cutting the common prefix turns CLANS_MENU_PIN into
    // PIN. A key shorter than the prefix would make substr throw.
    for (const auto& entry : Feed().Commands().BuildChatContextMenu(*read, read->playerId).Build().items)
      entries.push_back(entry.look.text.substr(std::string_view("CLANS_MENU_").size()));
    return entries;
  }
};

// Picture names are hexadecimal code points joined by dashes. The longest name that fits wins, and
// characters without a picture stay in the text as they are.
TEST(EmojiTest, OnlyWhatHasAPictureIsReplaced) {
  const EmojiTextStringProcessor processor(
      {"e", {"1f600", "1f44d", "1f3fb", "1f44d-1f3fc", "263a-fe0f", "1f468-200d-1f469", "0023-fe0f"}});
  struct Case {
    std::string text, result;
    Words pictures;
  };
  // 1f44d followed by 1f3fb has no joint picture and becomes two, while 1f44d followed by 1f3fc
  // has one and becomes one. 263a is found with and without the trailing fe0f. 1f9a4 is not in the
  // list, so it stays in the text beside the replaced 1f600.
  const Case cases[] = {
      {"ab \U0001F600!", "ab @!", {"e/1f600"}},
      {"\U0001F600\U0001F600", "@@", {"e/1f600", "e/1f600"}},
      {"\U0001F44D\U0001F3FB", "@@", {"e/1f44d", "e/1f3fb"}},
      {"\U0001F44D\U0001F3FC", "@", {"e/1f44d-1f3fc"}},
      {"\u263A \u263A\uFE0F #\uFE0F", "@ @ @", {"e/263a-fe0f", "e/263a-fe0f", "e/0023-fe0f"}},
      {"\U0001F468\u200D\U0001F469", "@", {"e/1f468-200d-1f469"}},
      {"\u2600\u2601", "\u2600\u2601", {}},
      {"e\u0301\U0001F9A4\U0001F600x", "e\u0301\U0001F9A4@x", {"e/1f600"}},
  };
  for (const Case& each : cases) {
    const EmojiTextString processed = processor.Process(each.text);
    // Each picture leaves one quad tag in the text and one entry in emojis, in the same order.
    // Turning the tags into @ keeps the table readable.
    EXPECT_EQ(engine::Replace(processed.resultString, "<quad width=1.25 height=1.25>", "@"), each.result);
    EXPECT_EQ(processed.emojis, each.pictures) << each.text;
  }
}

TEST_F(ChatTest, TheConfigurationFitsTheCode) {
  Begin();
  const ClansConfiguration& configuration = core->Configuration();
  MessageTemplates rows = TemplatesOf(configuration.clanChatMessages);
  // These three templates are fields of their own in the configuration. Adding them to the map
  // puts them through the same check as the others.
  rows[303] = configuration.clanChatMessages.joinRequestMessage;
  rows[316] = configuration.clanChatMessages.ratingRiseMessage;
  rows[317] = configuration.clanChatMessages.photoMessage;
  for (const MessageTemplates& chat : {rows, TemplatesOf(configuration.globalChatMessages)}) {
    // A template must report the type it is registered under, or items of one type would be bound
    // to a row that is made for another.
    for (const auto& [type, address] : chat) EXPECT_EQ(Make<Message>(address).MessageType(), type) << address;
  }
  for (const FilterData& filter : configuration.feedFilterConfiguration.filtersData)
    EXPECT_EQ(filter.options.size(), filter.filterChecker == FilterKind::Basic ? 2u : 3u) << filter.savingKey;
  const auto emoji = The<engine::Content>().ReadRecord<EmojiSpritesConfig>(configuration.emojiSpritesConfig);
  for (const std::string& name : emoji.names) {
    std::string text;
    // Turns a picture name back into the text it stands for: "1f44d-1f3fc" becomes U+1F44D
    // U+1F3FC. Processing that text must give exactly this one picture, so a joint name may not
    // fall apart into shorter ones. A part that is not hexadecimal makes stoul throw.
    for (const std::string& code : engine::Split(name, "-"))
      engine::AppendCharacter(text, char32_t(std::stoul(code, nullptr, 16)));
    EXPECT_THAT(The<EmojiTextStringProcessor>().Process(text).emojis, ElementsAre(emoji.folder + "/" + name));
    EXPECT_TRUE(The<engine::Assets<engine::Sprite>>().Exists(emoji.folder + "/" + name)) << name;
  }
}

// The text is set on the label itself, so nobody tells EmojiText about it, and with checkMode it
// has to notice the change within a few frames. The second round uses the same label to show that
// the count also falls back to 0.
TEST_F(ChatTest, ACheckingLabelFollowsTextsThatItIsGivenDirectly) {
  Begin();
  AddTemplate("checking", "", R"({"text": {}, "emoji": {"checkMode": true}})");
  auto& label = Make<engine::ui::Label>("checking");
  for (const size_t count : {1u, 0u}) {
    label.SetText(count ? "a\U0001F600" : "b");
    driver.Step(3);
    EXPECT_EQ(label.GetObject().Get<EmojiText>().PictureCount(), count);
  }
}

TEST_F(ChatTest, OnlyAWindowWiderThanTheReferenceInsetsTheFeed) {
  Begin();
  AddTemplate("fitted", "", R"({"rect": "fill", "components": [
    {"type": "FeedSizeFitter", "referenceResolution": [1920, 1080], "normalizedPadding": 0.25}]})");
  // 960 x 540 has the proportions of 1920 x 1080 and gets no inset. 1200 x 540 is wider, so the
  // anchors move in by 0.25 on both sides, to 0.25 and 0.75.
  for (const auto& [width, inset] : {std::pair{960, 0.0f}, {1200, 0.25f}}) {
    driver.Resize(width, 540);
    const engine::Object& fitted = Make("fitted");
    driver.Step(2);
    EXPECT_EQ(fitted.Rect().AnchorMin().x, inset);
    EXPECT_EQ(fitted.Rect().AnchorMax().x, 1 - inset);
  }
}

// ---- The feed ----

TEST_F(ChatTest, AReloadGathersTenRowsAndShowsNoItemTwice) {
  Join();
  Pages({{Said(20), Said(19), Said(18), Said(17)},
         {Said(17), Said(16), Happened(15, 303), Happened(14, 999), Said(13)},
         {Said(12), Said(11), Said(10), Said(9)}});
  Open();
  EXPECT_EQ(Shown(), (Ids{20, 19, 18, 17, 16, 13, 12, 11, 10, 9}));
  // Scripted answers do not count as sent. Zero means that loading stopped after the three pages
  // and no further request went on to the server.
  EXPECT_EQ(clans.CountSent(kTimeline), 0u);
  EXPECT_FALSE(driver.Sees("Body/Loader"));
}

// All three are from one player, dated 1000, 700 and 399. A gap of 300 keeps 3 and 2 in one group,
// and a gap of 301 puts 1 into another. The head is the oldest row of its group, so row 3, alone
// on the first page, has to give up its head when 2 arrives with the second.
TEST_F(ChatTest, AGroupKeepsOneHeadAcrossPages) {
  Join();
  Pages({{Said(3, "1002", "c", 1000)}, {Said(2, "1002", "b", 700), Said(1, "1002", "a", 399)}, {}});
  Open();
  EXPECT_THAT((std::vector{Row(0).IsGroupHead(), Row(1).IsGroupHead(), Row(2).IsGroupHead()}),
              ElementsAre(false, true, true));
}

TEST_F(ChatTest, TheDividerLiesBelowWhatIsNewFromOthers) {
  Join();
  Pages({{Said(9100)}, {}});
  Open();
  // 9100 was read at the first opening, so 9103 and 9105 are new. The divider is expected as the
  // next sibling after the row of 9100.
  Pages({{Said(9105), Said(9103), Said(9100)}, {}});
  Feed().ReloadFeed({.updateLastFeedId = true});
  driver.Wait(0.5f);
  ASSERT_TRUE(driver.Sees("Rows/Divider"));
  EXPECT_EQ(driver.Get("Rows/Divider").SiblingIndex(), Row(2).GetObject().SiblingIndex() + 1);

  // The last one read is now 9105, which is no longer in the list. The divider then goes by the
  // order of ids: after 9104, which is older, and before 9107.
  Pages({{Said(9107), Said(9104)}, {}});  // what was read last was a request, which has ended
  Feed().ReloadFeed({.updateLastFeedId = true});
  driver.Wait(0.5f);
  ASSERT_TRUE(driver.Sees("Rows/Divider"));
  EXPECT_EQ(driver.Get("Rows/Divider").SiblingIndex(), Row(1).GetObject().SiblingIndex() + 1);

  // Reload leaves out updateLastFeedId, so 9105 still counts as the last one read. Above it is
  // just 9106, the player's own message, and that does not call for a divider.
  Pages({{Said(9106, game.playerId), Said(9105), Said(9103), Said(9100)}, {}});
  Reload();
  EXPECT_FALSE(driver.Sees("Rows/Divider"));
}

TEST_F(ChatTest, TheWheelLoadsOlderPagesAndRefreshesAtTheNewestEnd) {
  Join();
  Open();
  ASSERT_EQ(Shown().size(), 20u);
  EXPECT_FALSE(driver.Sees("ToNewest"));
  // Scrolls far towards the older end, which has to load more than the 20 rows of the opening.
  // ToNewest appears once the newest end is out of sight.
  driver.Wheel("View/List", 60);
  driver.Wait(1);
  EXPECT_GT(Shown().size(), 20u);
  driver.Tap("ToNewest");
  driver.Wait(1);

  // Sent on the server behind the back of the open chat. Its text can appear here just because the
  // wheel, turned on at the newest end, refreshes.
  Await(clans.As("1002").SendMessage({.Message = "Anybody there?", .SenderId = "1002"}));
  driver.Wheel("View/List", -1);
  driver.WaitForText("Anybody there?");
}

// The same gesture starts on a row, which also takes taps and swipes. The pull must win: the feed
// refreshes and no menu opens.
TEST_F(ChatTest, APullThatBeginsOnARowRefreshes) {
  Join();
  Open();
  Await(clans.As("1002").SendMessage({.Message = "Anybody there?", .SenderId = "1002"}));
  driver.Drag(Center(1), Center(1) + engine::Vec2{0, 300});
  driver.WaitForText("Anybody there?");
  EXPECT_FALSE(Panel().Context()->IsOpen());
}

TEST_F(ChatTest, APageWithoutARowLeadsOnToTheNext) {
  Join();
  std::vector<Json> newest;
  // Ids 30 to 11, twenty rows on one page, so the opening is satisfied with the first answer and
  // the other two are left for the scroll.
  for (int64_t id = 30; id > 10; --id) newest.push_back(Said(id));
  Pages({newest, {Happened(10, 303)}, {Said(9)}});
  Open();
  // Jumps to the oldest end. The page that comes next holds just an item without a row, so the
  // list does not grow, and the feed has to ask once more by itself to reach 9.
  driver.Get("View/List").Get<engine::ui::ScrollView>().SetNormalizedPosition({0, 1});
  driver.Wait(1);
  EXPECT_EQ(Shown().back(), 9);
}

TEST_F(ChatTest, NothingOfOneClanIsShownInTheNext) {
  Join();
  Open();
  ASSERT_TRUE(driver.Sees("Mark/Bar"));
  driver.Wheel("View/List", 5);
  driver.Wait(0.5f);
  ASSERT_TRUE(driver.Sees("ToNewest"));
  ASSERT_TRUE(Await(core->LeaveClan()).Success());
  // The first load in the new clan fails, so no fresh rows can cover up old ones. Whatever was
  // left from the former clan, be it rows, the pinned bar or ToNewest, would show in the checks
  // below.
  Refuse(kTimeline, 5);
  clans.Found();
  EXPECT_FALSE(driver.Sees("Mark/Bar"));
  driver.WaitForText("The chat could not be loaded");
  EXPECT_EQ(Shown(), Ids());
  EXPECT_FALSE(driver.Sees("ToNewest"));
}

// Two reloads are under way at once, with a message written between them. Their answers are let in
// one after the other, and the feed must end with what the second reload found.
TEST_F(ChatTest, AnAnswerToAnEarlierReloadChangesNothing) {
  Join();
  Open();
  answers.Hold(kTimeline);
  Reload();
  Await(clans.As("1002").SendMessage({.Message = "Later", .SenderId = "1002"}));
  Reload();
  answers.Release(kTimeline, 1);
  driver.Wait(0.5f);
  answers.Restore(kTimeline);
  driver.Wait(0.5f);
  EXPECT_EQ(NewestText(), "Later");
}

// A failure is reported but takes no rows away, and it does not count as a load. The feed
// therefore asks again when it is next shown.
TEST_F(ChatTest, AFailedReloadLeavesTheOldRowsAndTheFeedDue) {
  Join();
  Open();
  Refuse(kTimeline, 5);
  Feed().Commands().ReloadFeed();
  driver.WaitForText("The chat could not be loaded");
  EXPECT_TRUE(driver.SeesText("A little gold, anyone?"));
  // Forgets the requests so far, so the count below covers just the two calls of Show. The first
  // one makes up for the failed load, and the second finds the feed fresh and sends nothing, hence
  // 1.
  clans.TakeSent();
  Feed().Show();
  driver.Wait(0.5f);
  Feed().Show();
  driver.Wait(0.5f);
  EXPECT_EQ(clans.CountSent(kTimeline), 1u);
}

// This error code is handled without the player: the state is validated and the feed loaded again.
// The refusal applies to one request, so the second try reaches the server.
TEST_F(ChatTest, AStaleStateIsValidatedAndTheChatComesBack) {
  Join();
  Refuse(kTimeline, ClanErrorCodes::StateOutOfDateErrorCode);
  Open();
  driver.WaitForText("A little gold, anyone?");
  EXPECT_FALSE(driver.SeesText("The chat could not be loaded"));
}

TEST_F(ChatTest, AnEmptyChatAsksForFriendsUntilSomebodyWrites) {
  Found();
  Pages({{Happened(2, 303)}, {}});  // an application has no row
  Open();
  EXPECT_TRUE(driver.Sees("Invite"));
  EXPECT_THAT(driver.Text("Cap/Tag"), HasSubstr(State().Clan()->Tag));
  Write("First");
  EXPECT_FALSE(driver.Sees("Invite"));
  EXPECT_TRUE(driver.SeesText("First"));
}

TEST_F(ChatTest, AFirstMessageIsSeenAlsoWhenTheNextPageFails) {
  Found();
  Pages({{Happened(2, 303)}, {}});
  Open();
  // Registered before the page, so it is used after it: the reload first gets message 5, and the
  // request for more rows then fails. The row that did arrive must be shown all the same, in place
  // of the hint for an empty chat.
  Refuse(kTimeline, 5);
  Pages({{Said(5)}});
  Reload();
  EXPECT_TRUE(driver.SeesText("Hi"));
  EXPECT_FALSE(driver.SeesText("quiet in here"));
}

// Two reasons for an empty list have two texts. Without a filter the chat is called quiet, and
// with a filter switched off the player is told that his filters are the cause, without a call to
// write or invite.
TEST_F(ChatTest, WhoseFiltersHideAllIsToldSo) {
  Found();
  Pages({{Happened(2, 319)}, {}});
  Open();
  EXPECT_TRUE(driver.SeesText("quiet in here"));
  driver.Tap("Filter/Open");
  driver.Wait(0.4f);
  // Changing a filter loads the feed again, so the same pages are scripted a second time.
  // Otherwise the server's own timeline would answer.
  Pages({{Happened(2, 319)}, {}});
  driver.TapText("Stickers");
  driver.TapAt({20, 400});
  driver.WaitForText("leave nothing to show");
  EXPECT_FALSE(driver.SeesText("Say hello") || driver.Sees("Cap/Last/Invite"));
}

// A reload has to bring the members and the player's own role up to date along with the messages.
// PROMOTE can be offered for Bob once the client knows him as a member.
TEST_F(ChatTest, WhoComesOrRisesWhileItIsOpenIsKnownAtOnce) {
  Found();
  Open();
  const std::string bob = clans.AddMember("Bob");
  Await(clans.As(bob).SendMessage({.Message = "Hello", .SenderId = bob}));
  Reload();
  EXPECT_THAT(MenuFor(Said(1, bob)), testing::Contains("PROMOTE"));

  Await(core->LeaveClan());
  clans.Join(SeededClan::Open);
  driver.Wait(1);
  ASSERT_EQ(State().Role(), ClanRole::Member);
  // The promotion happens on the server alone. The reload below is what tells the client of it.
  Await(clans.As("1001").PromoteUser(game.playerId, "1001", SeededClan::Open));
  Reload();
  EXPECT_EQ(State().Role(), ClanRole::Moderator);
}

TEST_F(ChatTest, ARowShowsThePlayerOfItsLastBinding) {
  Join();
  const std::string first = clans.AddPlayer("First"), second = clans.AddPlayer("Second");
  Pages({{Said(1)}, {}});
  Open();
  // With the player requests held, the row is bound to First and then to Second before either is
  // known. The late answer for First must not put its name over that of Second.
  answers.Hold("player/getByIds");
  for (const std::string& player : {first, second})
    Row(0).SetData(ClanChatFeedItem::Read(Said(1, player)), true, false);
  driver.Wait(0.3f);
  answers.Release("player/getByIds", 1);
  driver.Wait(0.3f);
  answers.Restore("player/getByIds");
  driver.Wait(0.3f);
  EXPECT_EQ(driver.Text("Bubble/Header/Name"), "Second");
}

// The message carries the id of its author, and the name is looked up when the row is drawn.
// Showing the feed again is enough, without a reload.
TEST_F(ChatTest, WhoHasTakenAnotherNameFindsItInHisRows) {
  Join();
  Await(core->SendMessage({.Message = "It is me"}));
  Open();
  game.nickname = "Renamed";
  Feed().Show();
  EXPECT_EQ(TextOf(0, "Bubble/Header/Name"), "Renamed");
}

TEST_F(ChatTest, AStateThatIsOutOfDateKeepsNobodyFromWritingNorFromHisPushes) {
  Join();
  Open();
  // The scripted answer keeps the request from the server, so the player is still a member there
  // while his client no longer has a validated state. Both the menu of the pushes and the sending
  // must work from that state.
  Respond("clan-user/leave-clan", "{}");
  Await(core->LeaveClan());
  ASSERT_FALSE(State().Validated());
  driver.Tap("Pushes/Open");
  driver.Wait(0.4f);
  EXPECT_TRUE(driver.SeesText("Replies to me"));
  driver.Key("Escape");
  driver.Wait(0.4f);
  Write("Still here");
  EXPECT_EQ(NewestText(), "Still here");
}

// Items may name things that this client does not know or leave out fields. The unknown sticker in
// item 3 gets no row, while the unknown perk, the incomplete battle info and the unknown resource
// still get theirs.
TEST_F(ChatTest, OddItemsDoNoHarm) {
  Join();
  Pages(
      {{Said(5, "1002", std::string(300, 'W')), Happened(4, 321, R"({"perk_id": 77})"),
        Happened(3, 319, R"({"sticker_id": "nobody's"})"),
        Happened(2, 318, R"({"win": 1, "attacked_id": "1003"})"), Happened(1, 305, R"({"resource_id": 9})")},
       {}});
  Open();
  EXPECT_EQ(Shown(), (Ids{5, 4, 2, 1}));
  // 300 letters without a space offer no place for a line break, yet the bubble has to stay inside
  // its width.
  EXPECT_LE(Part(0, "Bubble").Rect().WorldBounds().High().x, 720);
}

// Makes sure that the packs are not loaded beforehand, so the picture can come just from the load
// that opening the chat starts. Closing lets go of the packs again.
TEST_F(ChatTest, StickerRowsComeWhenTheirPacksDo) {
  Join();
  State().StickersStorage()->LoadStickersFromCache().End();
  ASSERT_FALSE(State().StickersStorage()->IsLoaded());
  Open();
  EXPECT_TRUE(driver.Find("Sticker message/Bubble/Sticker")->Get<engine::ui::Image>().GetSprite());
  core->Close();
  driver.Wait(1);
  EXPECT_FALSE(State().StickersStorage()->IsLoaded());
}

// ---- Writing ----

TEST_F(ChatTest, KeysWriteAndSend) {
  Join();
  Open();
  Write("   ");
  EXPECT_EQ(clans.CountSent("clan-user/send-message"), 0u);
  driver.Key("Return");
  // The three blanks were not sent and are still in the field, so they are removed before the next
  // text.
  driver.Key("Backspace"), driver.Key("Backspace"), driver.Key("Backspace");
  driver.Type("<size=90>hi \U0001F600");
  // Escape must close the field and leave the window open. The draft then shows up under Unsent.
  driver.Key("Escape");
  driver.Wait(0.5f);
  ASSERT_TRUE(core->IsClansShowed());
  EXPECT_THAT(driver.Text("Unsent"), testing::StartsWith("<size=90>hi"));

  // The failed send leaves the whole draft, now ending in "!", in the field. The empty Write after
  // it sends that same text.
  Refuse("clan-user/send-message", 5);
  Write("!");
  driver.WaitForText("The message could not be sent");
  Write("");
  EXPECT_EQ(NewestText(), "<size=90>hi \uFFFC!");
  EXPECT_EQ(Part(0, "Bubble/Words").Get<EmojiText>().PictureCount(), 1u);
  EXPECT_TRUE(driver.Sees("Write/Placeholder"));

  // Where there is no chat to write in, Return must not focus a field.
  Open(ClanFragmentKind::Support);
  driver.Key("Return");
  EXPECT_EQ(The<engine::ui::Pointers>().Focus(), nullptr);
}

// The field's text keeps the real characters while its label shows one U+FFFC for each picture.
// Positions in the two differ: the thumb with its skin tone is two code points in the text but one
// place in the label.
TEST_F(ChatTest, TheFieldShowsEmojiAndKeepsItsCaretBetweenThem) {
  Join();
  Open();
  driver.Key("Return");
  driver.Type("<b>\U0001F600\U0001F44D\U0001F3FDend");
  driver.Step();
  auto& field = driver.Get("Writing/Field").Get<engine::ui::InputField>();
  engine::ui::Label& label = *field.TextLabel();
  EXPECT_EQ(label.ShownText(), "<b>\uFFFC\uFFFCend");
  EXPECT_EQ(label.GetObject().Get<EmojiText>().PictureCount(), 2u);

  // Box 1 is the second picture. A tap just inside its left edge puts the caret before it, so the
  // dash has to land between the two emoji and not within the pair of code points that makes up
  // the second.
  driver.TapAt(label.BoxToWorld().Apply(label.Layout().BlankBox(1).value().Low() + engine::Vec2{2, 10}));
  driver.Type("-");
  EXPECT_EQ(field.Text(), "<b>\U0001F600-\U0001F44D\U0001F3FDend");
}

TEST_F(ChatTest, WhoWritesFromFarUpSeesHisMessage) {
  Join();
  Open();
  driver.Wheel("View/List", 12);
  driver.Wait(1);
  Write("Back to today");
  EXPECT_TRUE(driver.SeesText("Back to today"));
  EXPECT_FALSE(driver.Sees("ToNewest"));
}

// A swipe to the left answers if it is long enough. 150 to the right and 50 to the left both do
// nothing, and none of the drags may end as a tap that opens the menu.
TEST_F(ChatTest, ASwipeAnswersAndOpensNoMenu) {
  Join();
  Await(clans.As("1002").SendMessage({.Message = "Who has a key?", .SenderId = "1002"}));
  Open();
  const int64_t answered = Row(0).Item()->id;
  for (const float way : {150.0f, -50.0f}) {
    driver.Drag(Center(0), Center(0) + engine::Vec2{way, 0});
    driver.Wait(0.5f);
    EXPECT_FALSE(driver.Sees("Above/Answer") || Panel().Context()->IsOpen()) << way;
  }
  driver.Drag(Center(0), Center(0) - engine::Vec2{150, 0});
  driver.WaitFor("Above/Answer");
  EXPECT_THAT(driver.Text("Above/Answer/Text"), HasSubstr(": Who has a key?"));
  driver.Type("Here");
  driver.Key("Return");
  driver.Wait(1);
  EXPECT_EQ(static_cast<ClanChatMessage&>(Row(0)).Info().mentionedMessageId, answered);
  EXPECT_FALSE(driver.Sees("Above/Answer"));
  // The newest row is now the player's own, and a plain member has no menu entries for his own
  // messages, so there is nothing to open.
  EXPECT_FALSE(static_cast<TextMessage&>(Row(0)).CanInteract());
}

TEST_F(ChatTest, OnlyWhatCanBeQuotedIsAnsweredByASwipe) {
  Join();
  Await(clans.As("1002").SendBadge("1002", "player_lucky", 1));
  Open();
  driver.Drag(Center(0), Center(0) - engine::Vec2{150, 0});
  driver.Wait(0.5f);
  EXPECT_FALSE(driver.Sees("Above/Answer"));
}

// A tap on a sticker that is not owned opens its offer, and a tap on an owned one sends it and
// closes the sheet. The purchase costs the listed price, 20 of 1000, and moves the sticker to the
// front of its row.
TEST_F(ChatTest, AStickerIsBoughtAndSent) {
  game.hardCurrency = 1000;
  Join();
  Open();
  driver.Tap("OpenStickers");
  driver.Wait(0.5f);
  driver.Tap("Row/hello");
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Text("Offer/Buy/Amount/Text"), "Free");
  driver.Key("Escape");
  driver.WaitForNo("Offer");
  driver.Tap("Row/laugh");
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Text("Offer/Buy/Amount/Text"), "20");
  driver.Tap("Offer/Buy");
  driver.WaitForNo("Offer");
  EXPECT_EQ(game.hardCurrency, 1000 - State().StickersStorage()->GetStickerData("laugh")->Price);
  EXPECT_EQ(driver.Get("Row/laugh").SiblingIndex(), 0u);
  EXPECT_EQ(driver.Find("Row/king"), nullptr);

  driver.Tap("Row/laugh");
  driver.WaitForNo("Stickers/Root");
  driver.Wait(0.5f);
  EXPECT_EQ(static_cast<ClanChatMessage&>(Row(0)).Info().stickerId, "laugh");
}

TEST_F(ChatTest, AStickerLeavesWhatIsBeingWrittenAlone) {
  Join();
  State().StickersStorage()->AddStickerToPlayer("hello", false);
  Open();
  driver.Key("Return");
  driver.Type("See you at");
  driver.Key("Escape");
  driver.Tap("OpenStickers");
  driver.Wait(0.5f);
  // Holds the sticker on its way while the draft is continued. When the answer arrives it may
  // neither clear the field nor take the focus, so that "See you at" and " eight" go out as one
  // message.
  answers.Hold("clan-user/send-sticker");
  driver.Tap("Row/hello");
  driver.Key("Return");
  driver.Type(" eight");
  answers.Restore("clan-user/send-sticker");
  driver.Wait(1);
  driver.Key("Return");
  driver.Wait(1);
  EXPECT_EQ(NewestText(), "See you at eight");
}

TEST_F(ChatTest, WhoWasKickedLearnsItFromAStickerToo) {
  Join();
  State().StickersStorage()->AddStickerToPlayer("hello", false);
  Open();
  // The kick happens on the server after the chat was opened, so the client still offers the
  // stickers. The refused sticker is the first it hears of it, and it has to lead him to the
  // search for a clan.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.Tap("OpenStickers");
  driver.Wait(0.5f);
  driver.Tap("Row/hello");
  driver.WaitForText("Find a clan");
}

TEST_F(ChatTest, StickersThatWritingHidesTakeNoTap) {
  Join();
  State().StickersStorage()->AddStickerToPlayer("hello", false);
  Open();
  driver.Tap("OpenStickers");
  driver.Wait(0.5f);
  // The place is remembered while the sticker is in sight, because the next key opens the field
  // over it. The tap at that place must close the field without sending.
  const engine::Vec2 sticker = driver.Center("Row/hello");
  driver.Key("Return");
  driver.TapAt(sticker);
  driver.Wait(0.5f);
  EXPECT_EQ(clans.CountSent("clan-user/send-sticker"), 0u);
  EXPECT_TRUE(driver.Sees("Row/hello"));
}

TEST_F(ChatTest, TheArrowLeadsToTheFirstLockedSticker) {
  Join();
  // With five stickers owned, the locked ones start outside the visible part of the sheet. That is
  // what makes the arrow appear.
  for (const char* id : {"hello", "cheer", "laugh", "angry", "sleep"})
    State().StickersStorage()->AddStickerToPlayer(id, false);
  Open();
  driver.Tap("OpenStickers");
  driver.Wait(0.5f);
  ASSERT_FALSE(driver.Sees("Row/love"));
  driver.Tap("Sheet/More");
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("Row/love"));
  EXPECT_FALSE(driver.Sees("Sheet/More"));
}

// ---- Menus and bars ----

TEST_F(ChatTest, MenusFollowBothRoles) {
  Join();
  Open();
  const int64_t pinned = *Feed().PinnedMessageId();
  struct Case {
    ClanRole viewer;
    Json item;
    Words entries;
  };
  using enum ClanRole;
  // A moderator can kick 1004 but not 1002, whom an administrator may demote. The pinned message
  // offers UNPIN in place of PIN. A sticker, 319, can be neither answered nor pinned.
  const Case cases[] = {
      {Member, Said(9000, "1001"), {"PROFILE", "ANSWER"}},
      {Member, Said(9000, "1027"), {"PROFILE"}},
      {Member, Said(9000, game.playerId), {}},
      {Moderator, Said(9000, game.playerId), {"PIN"}},
      {Moderator, Said(pinned, "1004"), {"PROFILE", "ANSWER", "KICK", "UNPIN"}},
      {Moderator, Happened(9000, 319, "{}", "1004"), {"PROFILE", "KICK"}},
      {Moderator, Said(9000, "1002"), {"PROFILE", "ANSWER", "PIN"}},
      {Administrator, Said(9000, "1004"), {"PROFILE", "ANSWER", "PROMOTE", "KICK", "PIN"}},
      {Administrator, Said(9000, "1002"), {"PROFILE", "ANSWER", "DEMOTE", "KICK", "PIN"}},
  };
  for (const Case& each : cases) {
    // Changes the role in the client's state alone. That is enough here, as building a menu sends
    // nothing to the server.
    State().User()->Role = each.viewer;
    EXPECT_EQ(MenuFor(each.item), each.entries) << each.item.Write();
  }
}

TEST_F(ChatTest, AProfileKnowsTheRoleThatWasGivenAMomentAgo) {
  Found();
  const std::string bob = clans.AddMember("Bob");
  clans.Validate();
  Open();
  // The profile is closed and opened again between the two steps. DemoteButton can be pressed in
  // the second round just if the page knows the promotion from the first.
  for (const char* button : {"PromoteButton", "DemoteButton"}) {
    Feed().Commands().OpenPlayerProfile(bob, State().Clan()->Id);
    driver.Wait(1);
    ASSERT_TRUE(driver.Get(button).Get<engine::ui::Button>().IsInteractable()) << button;
    driver.Tap(button);
    driver.Wait(1);
    driver.Key("Escape");
    driver.Wait(1);
  }
}

TEST_F(ChatTest, AModeratorWhoWasKickedIsToldSoAndNotToCheckHisConnection) {
  Join();
  Await(clans.As("1001").PromoteUser(game.playerId, "1001", SeededClan::Open));
  clans.Validate();
  Await(clans.As("1002").SendMessage({.Message = "Hello", .SenderId = "1002"}));
  Open();
  // Done after opening, so the menu still has PIN. The server then refuses the command, and the
  // reason must be named instead of a lost connection.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.TapAt(Center(0, "Bubble/Words"));
  driver.Wait(0.4f);
  driver.TapText(GameCore::Localize("CLANS_MENU_PIN"));
  driver.WaitForText("no longer in this clan");
  EXPECT_FALSE(driver.SeesText("Check your connection"));
}

TEST_F(ChatTest, TheAdministratorPinsUnrollsUnpinsAndKicks) {
  Found();
  const std::string member = clans.AddMember("Bob");
  // Long enough for the bar with the pinned message to cut it off, which the test needs in order
  // to unroll it.
  const std::string text = "ЖДЁМ ВСЕХ НА ШТУРМЕ КРЕПОСТИ В СУББОТУ";
  Await(clans.As(member).SendMessage({.Message = text, .SenderId = member}));
  clans.Validate();
  Open();
  // The first wait lets the menu open, as its entry has to be there before it can be found by its
  // localized text. The second one lets the command finish.
  auto choose = [this](const char* key) {
    driver.Wait(0.4f);
    driver.TapText(GameCore::Localize(key));
    driver.Wait(1);
  };
  // Cuts the connection for one request. The first attempt to pin fails with a message, and the
  // same choice made again succeeds.
  answers.Replace("clan/stick-timeline", engine::Answers::NoConnection(), 1);
  driver.TapAt(Center(0, "Bubble/Words"));
  choose("CLANS_MENU_PIN");
  EXPECT_TRUE(driver.SeesText("Check your connection"));
  driver.TapAt(Center(0, "Bubble/Words"));
  choose("CLANS_MENU_PIN");
  EXPECT_TRUE(driver.Get("Window/Text").Get<engine::ui::Label>().Layout().IsCut());
  EXPECT_TRUE(driver.Sees("Bar/Roll"));
  const float rolledUp = driver.Get("Mark/Bar").Rect().Size().y;
  driver.Tap("Mark/Bar");
  choose("CLANS_MENU_EXPAND");
  EXPECT_FALSE(driver.Get("Window/Text").Get<engine::ui::Label>().Layout().IsCut());
  EXPECT_GT(driver.Get("Mark/Bar").Rect().Size().y, rolledUp);
  driver.Tap("Mark/Bar");
  choose("CLANS_MENU_UNPIN");
  EXPECT_FALSE(driver.Sees("Mark/Bar"));

  // Kicking asks for confirmation first, unlike the pinning above. After it the member must be
  // gone from the client's own state too.
  driver.TapAt(Center(0, "Bubble/Words"));
  choose("CLANS_MENU_KICK");
  driver.Tap("Answers/Accept");
  driver.WaitForText("kicked");
  EXPECT_FALSE(State().Clan()->GetUser(member));
  driver.WaitForNo("Body/Loader");
}

TEST_F(ChatTest, AJoinRequestCanStillBeAcceptedAfterASecondThought) {
  Begin();
  clans.Found("Closed Clan", false);
  const std::string applicant = clans.AddMember("Bob");
  clans.Validate();
  Open();
  Write("First");  // an empty chat has no rows
  // Join requests, type 303, get no row in the feed, so the row is made by hand below the list. It
  // therefore has to be given the feed's commands before its data.
  auto& row = engine::Instantiate(core->Configuration().clanChatMessages.joinRequestMessage,
                                  &driver.Get("View/List/Rows"))
                  .Get<Message>();
  row.Inject(Feed().Commands());
  row.SetData(ClanChatFeedItem::Read(Happened(1, 303, "{}", applicant)), true, false);
  // Deny asks for confirmation, and the row is locked while the question is open. Cancel must
  // unlock it, or the tap on Accept would do nothing.
  driver.Tap("Card/Deny");
  EXPECT_FALSE(row.Interactable());
  driver.Tap("Answers/Cancel");
  driver.Wait(1);
  driver.Tap("Card/Accept");
  driver.Wait(1);
  EXPECT_EQ(State().Clan()->GetUserClanRole(applicant), ClanRole::Member);
}

// One gift is a third of the request rounded down, 33 of 100. Three gifts make 99, and after them
// the button gives way to the note that the player has given, though one piece is still lacking.
TEST_F(ChatTest, GiftsFillARequestUntilTheLastAllowedOne) {
  game.amounts[{0, 1}] = 500;
  Join();
  Await(clans.As("1004").RequestResource("1004", 0, 1, 100));
  Open();
  EXPECT_EQ(TextOf(0, "Bubble/Request/Give/Content/Text"), "Give 33");
  // Each command fails once. The first tap on Give must report the lost connection and take
  // nothing from the player.
  for (const char* command : {"clan-user/give-resource", "clan-user/close-deal"})
    answers.Replace(command, engine::Answers::NoConnection(), 1);
  driver.TapAt(Center(0, "Bubble/Request/Give"));
  driver.WaitForText("Check your connection");
  driver.Wait(1.5f);
  for (int gift = 0; gift < 3; ++gift) {
    driver.TapAt(Center(0, "Bubble/Request/Give"));
    driver.Wait(2.5f);
  }
  EXPECT_EQ(TextOf(0, "Bubble/Request/Need/Progress/Text"), "99 / 100");
  EXPECT_FALSE(Part(0, "Bubble/Request/Give").IsActive());
  EXPECT_TRUE(Part(0, "Bubble/Request/Given").IsActive());
  // 500 - 3 * 33 = 401. A gift taken twice or charged for the failed attempt would show here.
  EXPECT_EQ((game.amounts[{0, 1}]), 401);
  EXPECT_FALSE(driver.SeesText("Your reward"));
}

TEST_F(ChatTest, WhoWasKickedIsToldSoWhenHeGives) {
  game.amounts[{0, 1}] = 500;
  Join();
  Await(clans.As("1004").RequestResource("1004", 0, 1, 100));
  Open();
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.TapAt(Center(0, "Bubble/Request/Give"));
  driver.WaitForText("no longer in this clan");
  EXPECT_EQ((game.amounts[{0, 1}]), 500);
}

TEST_F(ChatTest, TheRequestBarWaitsThenOffersTheGifts) {
  Join();
  Open();
  EXPECT_TRUE(driver.Sees("Wide/Ask"));
  Await(State().Warehouse()->RequestResource(game.resources[0], 90));
  driver.Step();
  // The clock may move on by a second between the request and the reading, so both values are
  // accepted.
  EXPECT_THAT(driver.Text("Locked/Time"), testing::AnyOf("04:00:00", "03:59:59"));
  Reload();
  const std::string request = static_cast<ClanChatMessage&>(Row(0)).Info().requestId;
  // The newest row is the player's own request, and he cannot give to himself.
  EXPECT_FALSE(Part(0, "Bubble/Request/Give").IsActive());
  ASSERT_TRUE(Await(clans.As("1004").SendResource("1004", request, 0, 1, 30)).Success());
  // The gift was made on the server, and the bar goes by the warehouse's state. Take appears after
  // this validation.
  Await(State().Warehouse()->ValidateWithServer());
  driver.WaitFor("Wide/Take");
  // Two days in seconds. By then the request and its lock are over, and the player may ask again.
  PassTime(2 * 86400);
  driver.WaitFor("Wide/Ask");
}

TEST_F(ChatTest, FiltersHideRowsAndAreRemembered) {
  Join();
  Open();
  auto count = [this](int32_t type) {
    const auto& rows = Feed().ShowedMessages();
    return std::count_if(rows.begin(), rows.end(), [&](auto& row) { return row->Item()->type == type; });
  };
  // The product is above 0 just if both types have rows. The sums below are 0 just if both have
  // none.
  ASSERT_GT(count(319) * count(305), 0);
  driver.Tap("Filter/Open");
  driver.Wait(0.4f);
  driver.TapText("Stickers");
  driver.TapText("Only my requests");
  driver.Key("Escape");
  driver.Wait(1);
  EXPECT_FALSE(driver.Sees("Options"));
  ASSERT_TRUE(core->IsClansShowed());
  EXPECT_EQ(count(319) + count(305), 0);

  // Closes the window altogether, so the second opening has to take the filters from where they
  // were saved.
  core->Close();
  driver.Wait(1);
  Open();
  EXPECT_EQ(count(319) + count(305), 0);
}

// The check mark stands for what the server has accepted, not for the last tap. After the refused
// change to All messages there must still be one mark, and it must be at Replies to me.
TEST_F(ChatTest, TheMarkOfThePushesFollowsTheServer) {
  Join();
  Open();
  driver.Tap("Pushes/Open");
  driver.Wait(0.4f);
  driver.TapText("Replies to me");
  driver.Wait(0.4f);
  EXPECT_EQ(State().PushesStatus(), PushType::OnlyAnswers);
  Refuse("clan-user/accept-pushes", 5);
  driver.TapText("All messages");
  driver.Wait(0.4f);
  EXPECT_TRUE(driver.SeesText("Check your connection"));
  ASSERT_EQ(driver.FindAll("Option/Check").size(), 1u);
  EXPECT_EQ(driver.Get("Option/Check").Parent()->Child("Text")->Get<engine::ui::Label>().Text(),
            "Replies to me");

  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.TapText("All messages");
  driver.WaitForText("no longer in this clan");
}

struct NumberedAction final : FeedCustomActionButton {
  explicit NumberedAction(int32_t index) : index(index) {}
  std::string Id() const override { return std::to_string(index); }
  int32_t Index() const override { return index; }
  int32_t index;
};

struct ToldActions final : FeedCustomActionController {
  ButtonList Buttons() override { return list; }
  // Makes new button objects at every call, also for indexes announced before. The controller can
  // recognise a button just by its Id, and it reads the list again when updated is raised.
  void Announce(const std::vector<int32_t>& indexes) {
    list.clear();
    for (int32_t index : indexes)
      list.emplace_back(&engine::CreateObject("Action").Add<NumberedAction>(index));
    updated.Raise();
  }
  ButtonList list;
};

// Announced as 2, 0, 1, the buttons are put in the order of Index, so 2 comes last. The second
// announcement drops 0 and must keep the object already shown for 2 instead of the new one with
// the same Id. The root stays switched off while there are no buttons.
TEST_F(ChatTest, CustomButtonsFollowTheirProvider) {
  Begin();
  ToldActions actions;
  engine::Object& foot = *Make("clans/chat/feed").Child("Foot");
  const engine::Object& root = *foot.Child("Actions");
  foot.Get<FeedCustomActionButtonController>().Inject(actions);
  EXPECT_FALSE(root.IsSwitchedOn());
  actions.Announce({2, 0, 1});
  const engine::Object* last = &root.Child(2);
  EXPECT_EQ(last->Get<NumberedAction>().index, 2);
  actions.Announce({2, 1});
  ASSERT_EQ(root.Children().size(), 2u);
  EXPECT_EQ(&root.Child(1), last);
  EXPECT_TRUE(root.IsSwitchedOn());
}

// ---- The global chat ----

class GlobalChatTest : public ChatTest {
 protected:
  // Marks the rules as agreed to, so they do not cover the chat. Tests about the rules call
  // ShowGlobalChat themselves.
  void OpenGlobalChat() {
    State().GlobalChat()->SetIntroduced();
    core->ShowGlobalChat();
    driver.Wait(1);
  }
};

TEST_F(GlobalChatTest, TheRulesComeOnceAndEachMessageBringsAWait) {
  Join();
  core->ShowGlobalChat();
  driver.Wait(1);
  driver.Tap("Agree");
  driver.WaitForNo("Agree");
  driver.Wait(0.5f);
  EXPECT_TRUE(State().GlobalChat()->Introduced());

  Write("Hello, world");
  EXPECT_EQ(NewestText(), "Hello, world");
  // The wait is 30 seconds, and Write has already spent about one of them.
  EXPECT_THAT(driver.Text("Wait/Text"), testing::AnyOf("00:29", "00:28"));
  // Refused by the wait, the text stays in the field. After PassTime the same text goes out as the
  // clan's advert.
  Write("Too soon");
  EXPECT_EQ(NewestText(), "Hello, world");
  PassTime(30);
  driver.Tap("AsClan");
  driver.Tap("Line/Send");
  driver.Wait(1);
  EXPECT_EQ(Row(0).MessageType(), 302);
  EXPECT_EQ(NewestText(), "Too soon");
  EXPECT_EQ(TextOf(0, "Bubble/Cell/Title"), State().Clan()->Title);
  EXPECT_FALSE(driver.Sees("Feed/Advert"));
}

TEST_F(GlobalChatTest, WhoLeavesTheRulesWithoutAgreeingLeavesTheChat) {
  Join();
  const std::function<void()> ways[] = {[this] { driver.Key("Escape"); }, [this] { driver.Tap("Page/Back"); },
                                        [this] { driver.Tap("Page/Close"); },
                                        [this] {
                                          driver.Drag("Page/Edge", {500, 0});
                                        }};
  for (const auto& leave : ways) {
    core->ShowGlobalChat();
    driver.Wait(1);
    leave();
    driver.Wait(1);
    // The difference of the addresses is the index of the way that failed.
    EXPECT_FALSE(driver.Find("Global chat")) << &leave - ways;
  }
  // Presses Escape after 1, 3, 5 and so on up to 19 frames, while the windows are still coming in.
  // Either both must be gone or the rules must still take a tap. A chat left behind without them
  // would be open to somebody who has not agreed.
  for (int32_t frames = 1; frames < 20; frames += 2) {  // also while both still appear
    core->ShowGlobalChat();
    driver.Step(frames);
    driver.Key("Escape");
    driver.Wait(1);
    EXPECT_EQ(bool(driver.Find("Global chat")), driver.CanTap("Agree")) << frames;
    if (driver.Find("Global chat")) driver.Key("Escape");
    driver.Wait(1);
  }
  EXPECT_FALSE(State().GlobalChat()->Introduced());
}

// While One is held, Two is not sent but stays in the field. The answer arrives in the middle of
// typing and may clear nothing, so the draft grows to "Two and a half".
TEST_F(GlobalChatTest, TheNextMessageIsWrittenWhileTheLastIsOnItsWay) {
  Join();
  OpenGlobalChat();
  answers.Hold("chat/send");
  Write("One");
  Write("Two");
  EXPECT_EQ(clans.CountSent("chat/send"), 1u);
  driver.Key("Return");
  driver.Type(" and");
  answers.Restore("chat/send");
  driver.Wait(1);
  driver.Type(" a half");
  EXPECT_EQ(NewestText(), "One");
  PassTime(30);
  driver.Key("Return");
  driver.Wait(1);
  EXPECT_EQ(NewestText(), "Two and a half");
}

TEST_F(GlobalChatTest, WhatTheServerRefusesIsNotLost) {
  Join();
  OpenGlobalChat();
  Refuse("chat/send", 5);
  Write("A long story");
  driver.WaitForText("The message could not be sent");
  driver.Tap("Line/Send");
  driver.Wait(1);
  EXPECT_EQ(NewestText(), "A long story");

  // The message that went through has started a new wait, which must pass before the advert can be
  // tried.
  PassTime(30);
  Refuse("chat/send-clan", 5);
  driver.Tap("AsClan");
  Write("Join us");
  driver.Tap("Line/Send");
  driver.Wait(1);
  EXPECT_EQ(Row(0).MessageType(), 302);
}

// The advert is refused because the clan is gone. The switch AsClan disappears, the text stays,
// and the next tap sends it as the player's own message.
TEST_F(GlobalChatTest, WhoIsKickedMeanwhileCanStillWrite) {
  Join();
  OpenGlobalChat();
  ASSERT_TRUE(Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open)).Success());
  driver.Tap("AsClan");
  Write("Join us");
  EXPECT_FALSE(driver.Sees("AsClan"));
  driver.Tap("Line/Send");
  driver.Wait(1);
  EXPECT_EQ(NewestText(), "Join us");
}

TEST_F(GlobalChatTest, WhoHasTakenAnotherNameOnHisPageFindsItInHisRows) {
  Join();
  Await(core->SendGlobalChatMessage("us", {.Message = "It is me"}));
  OpenGlobalChat();
  Feed().Commands().OpenPlayerProfile(game.playerId, "");
  driver.Wait(1);
  game.nickname = "Renamed";
  driver.Key("Escape");
  driver.Wait(1);
  EXPECT_EQ(TextOf(0, "Bubble/Header/Name"), "Renamed");
}

TEST_F(GlobalChatTest, WhoMovesOnHisPageComesBackToTheChatOfHisNewCountry) {
  Join();
  // Put into the chat of the other country beforehand, so that its text tells which chat is shown
  // after the move.
  Await(clans.As("1013").SendGlobalMessage({.Message = "Hallo", .SenderId = "1013"}, "de"));
  OpenGlobalChat();
  driver.Tap("Bar/Country");
  driver.Wait(1);
  const auto flag = [this] { return driver.Get("Country/Flag").Get<engine::ui::Image>().GetSprite(); };
  const auto before = flag();
  Feed().Commands().OpenPlayerProfile(game.playerId, "");
  driver.Wait(1);
  game.country = "de";
  driver.Key("Escape");
  driver.Wait(1);
  EXPECT_NE(flag(), before);
  EXPECT_EQ(NewestText(), "Hallo");
}

// Without a country the player has just the world's chat. The code "unk" counts as no country too,
// so choosing it takes him from the country's chat back to the rows of the world.
TEST_F(GlobalChatTest, WhoeverHasNoCountryWritesToTheWorldUntilHeHasOne) {
  Join();
  game.country = "";
  OpenGlobalChat();
  const auto chooseCountry = [this](const char* country) {
    Feed().Commands().OpenPlayerProfile(game.playerId, "");
    driver.Wait(1);
    game.country = country;
    driver.Key("Escape");
    driver.Wait(1);
  };
  EXPECT_FALSE(driver.Sees("Bar/Country"));
  Write("Hello, world");
  EXPECT_EQ(NewestText(), "Hello, world");
  const Ids world = Shown();
  chooseCountry("de");
  driver.Tap("Bar/Country");
  driver.Wait(1);
  EXPECT_NE(Shown(), world);
  chooseCountry("unk");
  EXPECT_FALSE(driver.Sees("Bar/Country"));
  EXPECT_EQ(Shown(), world);
}

// The clan is renamed after the chat was opened. The preview has to take the title from the
// current state and not from the opening.
TEST_F(GlobalChatTest, AnAdvertIsPreviewedWithTheClanAsItIsNow) {
  Found();
  OpenGlobalChat();
  ClanEdit edit(game.playerId, State().Clan().get());
  edit.Title = "Renamed";
  game.hardCurrency = 1000;
  ASSERT_TRUE(Await(core->UpdateClanRequest(edit)).Success());
  driver.Tap("AsClan");
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.SeesText("Renamed"));
}

TEST_F(GlobalChatTest, TheWorldsLateAnswerStaysOutOfTheCountrysChat) {
  Begin();
  clans.Validate();
  OpenGlobalChat();
  EXPECT_FALSE(driver.Sees("AsClan"));
  const Ids world = Shown();
  // Holds back the world's reload while the player changes to his country. The country's rows
  // still arrive, as they are not asked for with this command, and the world's answer must not
  // replace them afterwards.
  answers.Hold("chat/read-all");
  Reload();
  driver.Tap("Bar/Country");
  driver.WaitForText("Players in your country");
  driver.Wait(1);
  const Ids country = Shown();
  EXPECT_NE(country, world);
  answers.Restore("chat/read-all");
  driver.Wait(1);
  EXPECT_EQ(Shown(), country);
}

TEST_F(GlobalChatTest, AMessageLeadsToTheClanOfItsAuthor) {
  Join();
  Await(clans.As("1013").SendGlobalMessage({.Message = "Hi", .SenderId = "1013"}, "us"));
  OpenGlobalChat();
  driver.TapAt(Center(0, "Bubble/Words"));
  driver.Wait(0.4f);
  driver.TapText(GameCore::Localize("CLANS_MENU_CLAN"));
  driver.WaitForText("Ten old friends");
}

// Both requests are under way together. Whichever answer comes in last, the page must show clan 3,
// which was asked for second.
TEST_F(GlobalChatTest, OfTwoClansTheOneThatWasAskedForLastIsShown) {
  Join();
  OpenGlobalChat();
  PassTime(3600);  // the clans that were loaded are no longer fresh
  answers.Hold("clan/view");
  for (const char* clanId : {"2", "3"}) Feed().Commands().OpenPlayerClan(clanId);
  driver.Wait(0.3f);
  answers.Release("clan/view", 1);
  driver.Wait(1);
  answers.Restore("clan/view");
  driver.Wait(1);
  EXPECT_TRUE(driver.SeesText("Campfire Crew"));
}

TEST_F(GlobalChatTest, AFailedLoadOffersToTryAgain) {
  Join();
  Refuse("chat/read-all", 5);
  OpenGlobalChat();
  driver.Tap("Retry");
  driver.Wait(1);
  EXPECT_FALSE(Shown().empty());
  EXPECT_FALSE(driver.Sees("Retry"));

  // The offer to try again belongs to the world's failed load. It must vanish with the change to
  // the country's chat, which loads without trouble.
  Refuse("chat/read-all", 5);
  Reload();
  ASSERT_TRUE(driver.Sees("Retry"));
  driver.Tap("Bar/Country");
  driver.Wait(1);
  EXPECT_FALSE(driver.Sees("Retry"));
}

TEST_F(GlobalChatTest, AnAdvertOpensTheClanOfItsLastBinding) {
  Join();
  Await(core->SendClan("us", "Come"));
  OpenGlobalChat();
  PassTime(3600);  // the clans that were loaded are no longer fresh
  answers.Hold("clan/view");
  for (int64_t clanId : {2, 6}) {
    // A copy for each binding, so that changing the clan id does not alter the item the row
    // already holds.
    auto advert = std::make_shared<GlobalChatFeedItem>(static_cast<GlobalChatFeedItem&>(*Row(0).Item()));
    advert->feedInfo.clanId = clanId;
    Row(0).SetData(advert, true, false);
  }
  const auto& cell = *Row(0).GetObject().FindBelow<GlobalChatClanCell>();
  // While the clans are on their way the cell has none. A clan kept from the former binding would
  // let a tap open the wrong one.
  EXPECT_FALSE(cell.Clan());
  driver.Wait(0.3f);
  answers.Release("clan/view", 1);
  driver.Wait(0.3f);
  answers.Restore("clan/view");
  driver.Wait(0.3f);
  ASSERT_TRUE(cell.Clan());
  EXPECT_EQ(cell.Clan()->Id, "6");
}

TEST_F(GlobalChatTest, ADoubleTapBuysOnePack) {
  game.hardCurrency = 100;
  Join();
  OpenGlobalChat();
  canvas->FindBelow<GlobalChatBuyController>()->OpenPanel();
  driver.Wait(0.5f);
  auto& buy = driver.Get("Offer/Buy").Get<engine::ui::Button>();
  // Two clicks without a frame between them, before any answer can lock the button. The second
  // must have no effect: one pack costs 20, which leaves 80 of 100 and brings 20 messages.
  buy.Click();
  buy.Click();
  driver.WaitForNo("Offer");
  EXPECT_EQ(game.hardCurrency, 80);
  EXPECT_EQ(State().GlobalChat()->MessagesCount(), 20);
}

TEST_F(GlobalChatTest, OnItsSideEveryRowHasAHeadAndNamesTheClan) {
  // Set before the chat is built, so that it opens in its layout for the wide side.
  applicationSettings.Screen.TargetOrientation = engine::Orientation::LandscapeLeft;
  Join();
  for (const char* text : {"One", "Two"}) {
    // Lets the author's wait pass, yet the two messages lie close enough to form one group.
    // Upright, the newer would have no head; here it must have one.
    PassTime(60);
    Await(clans.As("1002").SendGlobalMessage({.Message = text, .SenderId = "1002"}, "us"));
  }
  OpenGlobalChat();
  EXPECT_TRUE(Row(0).IsGroupHead());
  EXPECT_EQ(TextOf(0, "Bubble/Clan/Title"), State().Clan()->Title);
  EXPECT_FALSE(Part(0, "Bubble/Header/Crest").IsActive());
}

}  // namespace
}  // namespace Tovaru::Clans
