// The clans in the whole game, played by taps and keys.
#include <filesystem>

#include "app/testing/other_games.h"
#include "app/testing/played_game.h"
#include "app/testing/two_games.h"
#include "clans/testing/clan_driver.h"
#include "clans/widgets/extras/clan_drops.h"
#include "engine/data/preferences.h"
#include "engine/ui/label.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/start_services.h"
#include "framework/ui/panels/core_screens.h"
#include "game/app/game_state.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Clans {
namespace {

using app::TestPlayer;
using Game::CurrencyType;

// Asked of Core() at each call, so it also answers for the game that runs after a restart.
const IState& Standing() { return Core()->State(); }
double Owned(CurrencyType currency) { return The<Game::MetaCurrencyManager>().GetCurrency(currency); }

// A player, and the ways through the screens that more than one of them goes.
struct Player {
  explicit Player(app::PlayedGame::Options options = {}) : game(std::move(options)) { game.WaitForHome(); }

  // With an arrow the tests reach the driver itself, which adds no pause. The methods with a dot
  // wait a second after each step, so use the arrow where the very next moment is to be watched.
  engine::Driver* operator->() { return &*game.driver; }
  void Tap(const std::string& name) {
    game.driver->Tap(name);
    game.driver->Wait(1);
  }
  void TapText(const std::string& text) {
    // Waits for the text to appear, so this can follow a step whose answer takes a while.
    game.driver->WaitForText(text);
    game.driver->TapText(text);
    game.driver->Wait(1);
  }
  void Press(const std::string& key) {
    game.driver->Key(key);
    game.driver->Wait(1);
  }
  void PutBadgesAside() {
    // Badges can come one after another, so each round waits two seconds and looks again. The loop
    // ends when a look finds none.
    for (game.driver->Wait(2); game.driver->SeesText("A NEW BADGE!"); game.driver->Wait(2)) TapText("Cancel");
  }
  void OpenClans() {
    game.driver->Wait(2);
    if (game.driver->Find("PlayerStatus")) Press("Escape");  // it tells of a new tier by itself
    Tap("ClansTab");
  }
  void ComeBackLater() {
    // The restart lets two hours pass, then the way leads through the hub back into the clans.
    game.Restart(2 * app::kHour);
    game.WaitForHome();
    OpenClans();
  }

  void WaitForRecommendations() {  // they open by themselves at the first visit
    game.driver->WaitForText("Recommended for you");
    game.driver->Wait(1);
  }
  void JoinTheFirstOfTheList() {
    Tap("Clan[0]");
    Tap("JoinButton");
    Tap("Answers/Ok");
  }
  void Write(const std::string& words) {
    game.driver->Type(words);
    // Writing can earn a badge, whose window would lie in the way of the next tap.
    Press("Return");
    PutBadgesAside();
  }
  void Say(const std::string& words) {
    // This Return comes before the typing and the one in Write() sends. After "Reply" the tests
    // call Write() alone.
    Press("Return");
    Write(words);
  }
  void ChooseForMessage(const std::string& words, const std::string& menuEntry) {
    // Goes by the exact text that is shown and taps the middle of the first bubble that has it. If
    // there is none, nothing is tapped and the wait for the menu entry below has to fail.
    for (const engine::Object* label : game.driver->FindAll("Bubble/Words")) {
      if (label->Get<engine::ui::Label>().ShownText() != words) continue;
      game.driver->TapAt(label->Rect().WorldBounds().Center());
      break;
    }
    TapText(menuEntry);
  }
  void RefreshUntilHeReads(const std::string& words) {
    // Turning the wheel at the list makes it fetch what others have written, which the wait then
    // looks for.
    game.driver->Wheel("View/List", -1);
    game.driver->WaitForText(words);
    game.driver->Wait(1);
  }
  void AskForGold() {
    Tap("Requests/Wide/Ask");
    Tap("Row[0]/Action");
    PutBadgesAside();
  }
  double TakeGifts() {
    // Returns what was gained, not what is owned. The window has to be gone before the second
    // count.
    const double gold = Owned(CurrencyType::Soft);
    Tap("Requests/Wide/Take");
    Tap("TakeActiveButton");
    game.driver->WaitForNo("ResourceTake");
    return Owned(CurrencyType::Soft) - gold;
  }

  app::PlayedGame game;
};

// ---- One player alone ----

void Register(Player& player) {
  // The passed location has to be set before the restart, after which the clans can be opened and
  // ask for a name.
  The<Game::ActivitiesState>().Storyline().SetPassedLocation(0, false);  // which opens the clans
  player.ComeBackLater();
  player->Type("Newcomer");
  player.Tap("SaveButton");
}

void Chat(Player& player) {
  ClanDriver clans(*player.game.driver);
  player.Say("Hello, wolves");
  EXPECT_TRUE(player->SeesText("Hello, wolves"));
  const std::string comrade = Standing().Clan()->Users().at(0)->Id;
  // Sent in the name of the comrade and not through the screens, so the player has to refresh
  // before he can read it.
  clans.Await(clans.As(comrade).SendMessage({.Message = "Who is new?", .SenderId = comrade}));
  player.RefreshUntilHeReads("Who is new?");
  player.ChooseForMessage("Who is new?", "Reply");
  player.Write("I am");
  player.Tap("OpenStickers");
  player.Tap("Row/hello");
  // The first tap on the sticker leads to its offer; after that the same tap sends it.
  player.Tap("Offer/Buy");  // for nothing
  player.Tap("Row/hello");

  // The feed also holds items that are no messages, so these are sorted out before the places are
  // counted.
  const ClanChatFeed feed = clans.Await(Core()->GetTimeline(1)).Result;
  std::vector<const ClanChatFeedItem*> said;
  for (const auto& item : feed.FeedItems) {
    if (item->FeedType() == ClanChatFeedItemType::Message ||
        item->FeedType() == ClanChatFeedItemType::StickerMessage)
      said.push_back(item.get());
  }
  EXPECT_EQ(said.at(0)->FeedType(), ClanChatFeedItemType::StickerMessage);
  EXPECT_EQ(said.at(1)->info.mentionedMessageId, said.at(2)->id);
}

void FoundAClosedClan(Player& player) {
  // Used twice: first without enough crystals, then with them.
  const auto submit = [&player] {
    player.TapText("Create a clan");
    player->Type("Stone Wardens");
    player.Tap("ClanPrivateToggle");
    player.Tap("SubmitButton");
  };
  submit();
  player.Tap("ExtraMoney/Panel/Close");
  // Too little money has to lead to the offer of more, and neither to a clan nor to a message of
  // failure.
  EXPECT_FALSE(Standing().IsUserInClan() || player->SeesText("could not be created"));
  player.Press("Escape");  // which closes the editor, and not all of the clans

  // Counted before the 500 are given. Owning the same amount afterwards shows that founding the
  // clan took exactly those 500.
  const double crystals = Owned(CurrencyType::Hard);
  Standing().Game()->AddHardCurrency(500);
  submit();
  EXPECT_EQ(Owned(CurrencyType::Hard), crystals);
}

void AcceptAnApplicant(Player& player) {
  // Applications come in during the hour away. Badges are put aside first, as they would cover the
  // tabs.
  player.game.BeAway(app::kHour);
  player.PutBadgesAside();
  player.Tap("MyClanTab");
  player.Tap("RequestsTab");
  player.Tap("Applicant[0]/ButtonsGroup/AcceptButton");
  player->WaitForText("Accepted");
  player.Tap("MembersTab");
  // The founder and the applicant just accepted.
  EXPECT_EQ(player->FindAll("Rows/Member").size(), 2u);
  player.Press("Escape");
}

TEST(ClansByTaps, ANewcomerJoinsChatsLeavesAndLeadsAClanOfHisOwn) {
  Player player;
  Register(player);
  player.WaitForRecommendations();
  player.JoinTheFirstOfTheList();
  ASSERT_EQ(Standing().Role(), ClanRole::Member);
  Chat(player);
  player.AskForGold();
  // Gives the others time to answer the request for gold; the wheel then brings their gifts into
  // the list.
  player.game.BeAway(300);
  player->Wheel("View/List", -1);
  EXPECT_GT(player.TakeGifts(), 0);

  player.Tap("MyClanTab");
  player.Tap("ExitButton");
  player.Tap("Answers/Accept");
  // Founding needs a player without a clan, which is why he has left the first one above.
  // AcceptAnApplicant() in turn needs the rights that founding gives him.
  FoundAClosedClan(player);
  ASSERT_EQ(Standing().Role(), ClanRole::Administrator);
  AcceptAnApplicant(player);
  player.Say("Hold the gate");
  player.ChooseForMessage("Hold the gate", "Pin");
  EXPECT_EQ(player->Text("Window/Text"), "Hold the gate");
}

TEST(ClansByTaps, WhatCostsSomethingSaysSoWhileTheGameCannotSaveAndCanBeTriedAgain) {
  Player player({.player = TestPlayer::Late});
  // While a folder of this name stands where the game puts its backup, saving fails. Removing the
  // folder makes it work again.
  const std::string inTheWay = player.game.folder.Path("main.state.backup");
  player.OpenClans();
  player.WaitForRecommendations();
  std::filesystem::create_directory(inTheWay);  // as good as a full disk
  player.Tap("CreateClanButton");
  player->Type("Night Watch");
  player.Tap("SubmitButton");
  player.TapText("Play on");
  EXPECT_TRUE(player->SeesText("The game cannot save"));
  std::filesystem::remove(inTheWay);
  player.TapText("Try again");
  player.PutBadgesAside();
  EXPECT_TRUE(Standing().IsUserInClan());

  ClanDriver clans(*player.game.driver);
  const std::string comrade = clans.AddMember("Comrade");
  // The comrade's request gives the player something to answer with gold.
  clans.Await(clans.As(comrade).RequestResource(comrade, 0, 1, 100));
  player.TapText("Got it");  // the lesson about replies
  player.Say("Hello");
  player->WaitForText("GOLD");
  std::filesystem::create_directory(inTheWay);
  // Through the driver itself, without the pause of a second; the wait for the message follows at
  // once.
  player->Tap("Request/Give");
  player->WaitForText("The game cannot save");
  player.TapText("Play on");
  std::filesystem::remove(inTheWay);
  // Counted after the failed attempt, so the comparison shows that the second press is the one
  // that pays.
  const double gold = Owned(CurrencyType::Soft);
  player.Tap("Request/Give");
  EXPECT_LT(Owned(CurrencyType::Soft), gold);

  // The third case is the change of the nickname, tried from the settings while saving fails
  // again.
  std::filesystem::create_directory(inTheWay);
  GameCore::Features::Screens::CoreScreens()->OpenSettings();
  player.Tap("ProfileEdit");
  player->Type("Nickname/Input", " II");
  player.TapText("Save");
  player.Tap("Answers/ConfirmButton");
  player.TapText("Play on");
  player->WaitForText("The game cannot save");
}

TEST(ClansByTaps, WhoHasAgreedToTheWorldChatsRulesIsNotAskedAgain) {
  // Optional, so that emplace() can end the first game before it starts the second: it destroys
  // the old value first.
  std::optional<Player> player(std::in_place, app::PlayedGame::Options{.player = TestPlayer::Late});
  const auto enter = [&player] {
    player->OpenClans();
    player->game.driver->TapTwice("GlobalChatTab");
    player->game.driver->Wait(1);
  };
  ClanDriver(*player->game.driver).Join();
  Core()->IntroduceClans();
  The<engine::Preferences>().SetInt("mention_showed", 1);
  // Puts the introduction and the preference on disk before the chat is entered, so that what is
  // copied later does not depend on them.
  The<GameCore::ISaving>().SaveNow();
  enter();
  player->Tap("Agree");
  // The copy is taken right after the agreement, while the game still runs. It holds what a game
  // killed at this moment would leave, so the agreement must have been saved by then and not at an
  // orderly end.
  const engine::TemporaryFolder whenKilled;
  std::filesystem::copy(player->game.folder.Path(), whenKilled.Path(),
                        std::filesystem::copy_options::recursive);
  player->Say("Hello, world");
  EXPECT_TRUE(player->game.driver->SeesText("Hello, world"));
  player->Press("Escape");
  EXPECT_FALSE(player->game.driver->Find("Global chat"));

  player.emplace(app::PlayedGame::Options{.data = whenKilled.Path()});
  enter();
  EXPECT_TRUE(player->game.driver->Find("Global chat"));
  EXPECT_FALSE(player->game.driver->Sees("Agree"));
}

// ---- Two on one server ----

void PlayTheGuest(app::Turns& host) {
  // Waits until the host has passed the address of the servers. The seed differs from the host's
  // default so that the two do not play as the same player.
  Player guest({.player = TestPlayer::Late, .seed = 2, .server = host.Wait()});
  host.Pass();

  guest.OpenClans();
  guest.WaitForRecommendations();
  guest.Tap("Bar/Tool");
  // Part of the name in small letters has to be enough to find "Night Watch".
  guest.Write("night w");
  guest.JoinTheFirstOfTheList();
  guest->WaitForText("Gold, anyone?");
  const double gold = Owned(CurrencyType::Soft);
  guest.Tap("Request/Give");
  guest.PutBadgesAside();
  guest.Say("Here you are");
  // Hands the amount given over as text, which the host compares with what he receives.
  host.Pass(std::to_string(gold - Owned(CurrencyType::Soft)));

  guest.RefreshUntilHeReads("Thank you");
  guest.Tap("Versus/Card");
  guest.Tap("VersusTutorial/Panel/Foot/Ok");
  guest.Tap("Point1");
  // Leaves the map for the battle; the wait for the map to vanish replaces the usual pause.
  guest->Tap("Actions/Attack");
  guest->WaitForNo("VersusMap");
  guest.game.WaitForBattle();
  guest.game.PlayBattle();
  guest.game.CloseBattle();
  guest->WaitFor("VersusMap");
}

TEST(ClansByTaps, TwoGamesSeeEachOthersClanMessageGiftAndStars) {
  // The two take turns, and Pass() returns when the other side passes back. The guest first starts
  // his game, then the host founds the clan and asks for gold. The guest gives it and reports the
  // amount, the host says thanks, and Finish() lets the guest fight his battle to the end.
  app::OtherProcess guest(PlayTheGuest);
  const engine::TemporaryFolder data;
  const app::SharedServers servers(data.Path());
  guest.Pass(servers.address);

  Player host({.player = TestPlayer::Late, .server = servers.address});
  host.OpenClans();
  host.WaitForRecommendations();
  host.Tap("CreateClanButton");
  host->Type("Night Watch");
  host.Tap("SubmitButton");
  host.Tap("Answers/Ok");
  host.Say("Gold, anyone?");
  host.AskForGold();
  const double given = std::stod(guest.Pass());

  host.RefreshUntilHeReads("Here you are");
  host.Say("Thank you");
  host.Tap("MyClanTab");
  EXPECT_EQ(host->FindAll("Rows/Member").size(), 2u);
  guest.Finish();

  // Starts again once the guest is done, so gift and stars have to come from the servers and the
  // saved game, not from what the host had in memory.
  host.game.Restart();
  host.game.WaitForHome();
  host.OpenClans();
  EXPECT_GT(given, 0);
  EXPECT_EQ(host.TakeGifts(), given);
  const std::vector<engine::Object*> marked = host->FindAll("Own");  // his bubbles are, too
  // Several things carry the mark "Own"; the one in the war is told by its neighbour "Stars". The
  // check below has to stop the test if there is none, since the iterator is dereferenced next.
  const auto inWar =
      std::find_if(marked.begin(), marked.end(), [](auto* mark) { return mark->Parent()->Child("Stars"); });
  ASSERT_NE(inWar, marked.end());
  const engine::Object& ownClan = *(*inWar)->Parent();
  // Four for the battle; whether it holds the point as well depends on how long its rivals have fought.
  EXPECT_GE(std::stoi(ownClan.Child("Stars/Text")->Get<engine::ui::Label>().Text()), 4);
}

TEST(ClansByTaps, AnAlertLiesAboveAMenuThatIsOpen) {
  using namespace GameCore::Features::Alerts;
  Player player({.player = TestPlayer::Late});
  ClanDriver(*player.game.driver).Join();
  Core()->IntroduceClans();
  The<engine::Preferences>().SetInt("mention_showed", 1);  // nor is he told of what else is new there
  player.OpenClans();
  player.Tap("Pushes/Open");
  The<AlertsFeature>().AddAlert<ErrorAlert>("Title", "Text", "Button", [] {});
  // There is no EXPECT here: the tap itself is the check, as it has to reach the button while the
  // menu is open.
  player->Tap("Alert/Panel/Answers/Accept");
}

TEST(ClanCards, AnotherGameIsMarkedUntilItsCardIsPressed) {
  // The switch has to be set before the game starts, hence the hook instead of a call in the test.
  app::PlayedGame game({.player = TestPlayer::Late, .beforeStart = [] { app::SwitchOn("tq_games"); }});
  const auto open = [&] {
    game.WaitForHome();
    Core()->IntroduceClans();
    Core()->Show();
    game.driver->WaitFor("Cards/Next");
    game.driver->Wait(1);
  };
  open();
  // Three marks at first and two after the restart: pressing one card removes its own mark, and
  // that is remembered.
  EXPECT_EQ(game.driver->FindAll("GameCard/Mark").size(), 3u);
  game.driver->Tap("Cards/Next");
  // Lets the cards come to rest before one of them is tapped.
  game.driver->Wait(0.5f);
  game.driver->Tap("GameCard[0]");
  game.Restart();
  open();
  EXPECT_EQ(game.driver->FindAll("GameCard/Mark").size(), 2u);
  game.driver->Tap("GamesTab");
  game.driver->WaitForText("Gem Tumble");
}

TEST(ClanDrops, ABurstOfCrystalsLandsInItsOwnCounter) {
  app::PlayedGame game({.player = app::TestPlayer::PastTutorial});
  game.WaitForHome();
  // Two receivers that differ in the currency they take, so a drop that lands in the wrong one
  // would show.
  const engine::Template counters{"counters", engine::Json::Parse(R"({"name": "Counters", "children": [
    {"name": "Hard", "components": [{"type": "ClanDropItemReceiver", "dropType": "hardCurrency"}]},
    {"name": "Soft", "components": [{"type": "ClanDropItemReceiver", "dropType": "softCurrency"}]}]})")};
  std::map<std::string, int32_t> landed;
  engine::Bag bag;
  // Counts deliveries by the name of the receiving object. The bag holds the subscriptions and is
  // declared after the map, so it goes first and no callback meets a map that is gone.
  for (auto* each : engine::Instantiate(counters, &game.driver->Get("Home")).AllBelow<ClanDropItemReceiver>())
    bag += each->OnItemDelivered().Subscribe([&landed, each] { ++landed[each->GetObject().Name()]; });
  Drops::FindDropSystem()->DropItem(HardCurrencyClanDropItemData({}));
  game.driver->Wait(4);
  // The number of crystals in a burst may vary, so a range is checked and the count is printed on
  // failure.
  EXPECT_TRUE(landed["Hard"] >= 5 && landed["Hard"] <= 9) << landed["Hard"];
  EXPECT_EQ(landed["Soft"], 0);
}

}  // namespace
}  // namespace Tovaru::Clans
