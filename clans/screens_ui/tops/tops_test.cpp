/*
 * Plays the rankings through the interface: a driver taps, types and turns the wheel, while the
 * server's answers are refused, held or replaced. Tests check both what is seen and what was asked
 * for, since a cached page or a dropped answer shows only in the requests. An answer is prepared
 * before the step that asks for it, and waits leave time for pages to load.
 */
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "clans/screens_ui/tops/top_fragment.h"
#include "engine/render/rich_text.h"
#include "framework/backend/game_server/player_core.h"

namespace Tovaru::Clans {
namespace {

class ClanTopsTest : public ClanScreensTest {
 protected:
  // The player's clan is settled before the screen opens, because the local top and the header
  // depend on it. Without a clan to join, the state is only validated.
  void OpenTop(TopTargetType target, TopType type, const std::string& clanToJoin = "") {
    Begin();
    clanToJoin.empty() ? clans.Validate() : clans.Join(clanToJoin);
    Open(ShowClanTop{target, type});
  }
  void Choose(const std::string& dropDown, const std::string& option) {
    driver.Tap(dropDown);
    driver.TapText(option);
    driver.Wait(1);
  }
  engine::ui::RecyclingList& List() const {
    return driver.Get("Marks/List").Get<engine::ui::RecyclingList>();
  }
  // Negative turns go down, as WheelListener has it. The long wait at the end covers the loader,
  // the answer and the delay that Load adds.
  void WheelToEnd() {
    driver.Wheel("Marks/List", 1);
    driver.Wait(0.5f);
    driver.Wheel("Marks/List", -200);
    driver.Wait(2.5f);
  }
  void PressBack() {
    driver.Key("Escape");
    driver.Wait(1);
  }
};

TEST_F(ClanTopsTest, EveryTopAndPeriodIsOfferedOnceAndAsksForItself) {
  OpenTop(TopTargetType::Clans, TopType::Local, SeededClan::Closed);
  EXPECT_EQ(driver.Text("TopTypeSelector"), "Germany") << "the country of his clan";
  EXPECT_EQ(clans.LastForm("top/get-top")["country"].AsText(), "de");
  EXPECT_EQ(driver.Get("TopTypeSelector").Get<engine::ui::DropDown>().Options().size(), 3u);
  EXPECT_EQ(driver.Get("DateSelector").Get<engine::ui::DropDown>().Options().size(), 3u);
  EXPECT_FALSE(driver.Find("CreateClanButton"));

  Choose("TopTypeSelector", "World");
  EXPECT_TRUE(clans.LastForm("top/get-top")["country"].IsAbsent());
  EXPECT_FALSE(driver.Find("CountryTopContainer"));
  // All time comes last: it is the period at the start, and SwitchToDateType loads nothing when
  // the period stays the same.
  for (const auto& [option, key] :
       {std::pair{"This week", "weekly"}, {"Today", "daily"}, {"All time", "all_time"}}) {
    Choose("DateSelector", option);
    EXPECT_EQ(clans.LastForm("top/get-top")["type"].AsText(), key);
  }
  // The second visit to the recommendations is served from the page kept by the first, so one
  // request is counted below.
  for (const char* option : {"For you", "World", "For you"}) {
    Choose("TopTypeSelector", option);
    EXPECT_EQ(driver.Sees("CountryTopContainer"), option == std::string("World"));
  }
  EXPECT_EQ(clans.CountSent("clan/search-recommend"), 1u);

  driver.Tap("Tabs/Players");
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("Player[0]"));
  // Players have no recommendations, so the tab falls back to World and offers two tops instead of
  // three.
  EXPECT_EQ(driver.Text("TopTypeSelector"), "World");
  EXPECT_EQ(driver.Get("TopTypeSelector").Get<engine::ui::DropDown>().Options().size(), 2u);
  EXPECT_FALSE(driver.Find("Bar/Tool"));
  driver.Tap("Player[0]");
  driver.WaitFor("ClanProfile");
}

// Three periods are chosen while the answers are held, and a refusal and a page of one clan are
// among those prepared. Only the last choice may land, by the serial in Load: one row with a score
// of 77, and no error from the refusal.
TEST_F(ClanTopsTest, AnswersToAnEarlierChoiceChangeNothing) {
  OpenTop(TopTargetType::Clans, TopType::World);
  auto& period = driver.Get("DateSelector").Get<engine::ui::DropDown>();
  answers.Hold("top/get-top");
  period.SetValue(2);
  driver.Step(5);
  Refuse("top/get-top", 500);
  period.SetValue(0);
  driver.Step(5);
  Respond("top/get-top", R"({"top": [{"clan_id": "3", "score": 77, "place": 1}]})");
  period.SetValue(1);
  driver.Step(5);
  answers.Release("top/get-top", answers.Held("top/get-top") - 1);
  driver.Wait(1);
  answers.Restore("top/get-top");
  driver.Wait(1);
  EXPECT_EQ(driver.FindAll("Rows/Clan").size(), 1u);
  EXPECT_EQ(driver.Text("Clan[0]/Score"), "77");
  EXPECT_FALSE(driver.SeesText("Try again"));
}

// The retry goes through ReloadTop and gets an empty page, which raises the alert. The players'
// first page has to hide it again, as both tabs share one view.
TEST_F(ClanTopsTest, AFailedFirstPageIsOfferedAgainAndACountryMayHaveNoClans) {
  Begin();
  clans.Validate();
  game.country = "fi";
  Refuse("top/get-top", 500);
  Open(ClanFragmentKind::ClanTop);
  driver.TapText("Try again");
  driver.Wait(1);
  driver.WaitForText("No clans in this country");
  driver.Tap("Tabs/Players");
  driver.WaitForNo("NoLocalClansAlert");
}

TEST_F(ClanTopsTest, TheWheelLoadsPageAfterPageAndAsksAgainForOneThatFailed) {
  OpenTop(TopTargetType::Players, TopType::World);
  // A page of 20 players and the loader row behind them.
  ASSERT_EQ(List().Count(), 21);
  Refuse("top/get-timed-top", 500);
  WheelToEnd();
  EXPECT_EQ(List().Count(), 21);
  // Only a failed first page puts an error on the screen; a later one leaves the rows as they are.
  EXPECT_FALSE(driver.SeesText("Try again"));
  // One turn down is enough to repeat page 2, though the list stands at its end and cannot move:
  // 40 players and the loader make 41.
  driver.Wheel("Marks/List", -1);
  driver.Wait(2.5f);
  EXPECT_EQ(List().Count(), 41);
  driver.ScrollTo("Player[20]");
  EXPECT_EQ(driver.Text("Player[20]/PlaceText"), "#21");
}

TEST_F(ClanTopsTest, WhoeverHasNoCountrySeesTheWholeWorldInItsPlace) {
  Begin();
  ASSERT_TRUE(clans.Await(core->PlayerCore().RegisterPlayer("Nomad", GameCore::Icon{0}, "unk")).Success());
  Open(ShowClanTop{});
  EXPECT_EQ(driver.Text("TopTypeSelector"), "World");
  EXPECT_TRUE(driver.Sees("Clan[0]"));
  clans.Join(SeededClan::Closed);
  // The player still has no country, so his tab stays on World, while the clan he joined gives the
  // other tab a local top.
  for (const auto& [tab, top] : {std::pair("Tabs/Players", "World"), {"Tabs/Clans", "Germany"}}) {
    driver.Tap(tab);
    driver.Wait(1);
    EXPECT_EQ(driver.Text("TopTypeSelector"), top) << "his clan has a country";
  }
  driver.Tap("Tabs/Players");
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("Player[5]")) << "others, too";
}

TEST_F(ClanTopsTest, APlayerWhoCannotBeLoadedLeavesTheOthersTheirPlaces) {
  Begin();
  clans.Validate();
  Refuse("player/getByIds", 500);
  Open(ShowClanTop{TopTargetType::Players, TopType::World});
  // The fourth row keeps the place the server gave it; numbered by position it would read #4.
  EXPECT_EQ(driver.Text("Player[3]/PlaceText"), "#5");
}

TEST_F(ClanTopsTest, MarksStandInForTheOwnRowWhileItIsOutOfSight) {
  Begin();
  clans.Found("<i>Last");
  Open(ShowClanTop{.type = TopType::World});
  // The name looks like markup and has to appear letter for letter.
  EXPECT_EQ(driver.Text("BottomMark/Row/NameText"), engine::Literal("<i>Last"));
  EXPECT_EQ(driver.Text("BottomMark/Row/PlaceText"), "#15");
  ClanEdit edit(game.playerId, State().Clan().get());
  edit.Title = "Renamed";
  game.hardCurrency = 1000;
  Open(ClanFragmentKind::ClanInfo);
  ASSERT_TRUE(Await(core->UpdateClanRequest(edit)).Success());
  // Coming back redraws the rows from the state's record of the clan, which gives the mark its new
  // name.
  PressBack();
  EXPECT_EQ(driver.Text("BottomMark/Row/NameText"), "Renamed");
  driver.Tap("BottomMark");
  driver.WaitForNo("BottomMark");
  // Place 15 is index 14, within the first page, so the mark can lead to a loaded row and vanish
  // once that is in sight.
  EXPECT_TRUE(driver.Sees("Clan[14]/Own"));
  EXPECT_EQ(driver.Text("Clan[14]/Title"), "Renamed");

  driver.Tap("Tabs/Players");
  driver.Wait(1);
  Open(Screens::ShowClanPlayer{game.playerId});
  game.nickname = "Renamed";
  PressBack();
  EXPECT_EQ(driver.Text("BottomMark/Row/NameText"), "Renamed");
  driver.Tap("Tabs/Clans");
  driver.Wait(1);

  // The own player is at place 50 and not among the listed ones, so the mark points past the
  // loaded rows. With his profile refused, ListPlayers makes one from the id, which gives the name
  // expected below.
  Respond("top/get-timed-top",
          R"({"top": [{"player_id": "1001"}], "player_stat": {"player_id": "9999", "place": 50}})");
  Await(core->GetClanAndValidateProfiles(SeededClan::Open));
  Refuse("player/getByIds", 500, 9);
  driver.Tap("Tabs/Players");
  driver.Wait(1);
  EXPECT_EQ(driver.Text("BottomMark/Row/NameText"), "Player#9999");
}

// The country is read from the clan when a page is asked for, so the edit shows only after a
// reload. The last request proves that returning caused one, not just a new label.
TEST_F(ClanTopsTest, TheLocalTopMovesWithTheClan) {
  Begin();
  clans.Found();
  Open(ShowClanTop{});
  ClanEdit edit(game.playerId, State().Clan().get());
  edit.Country = "de";
  game.hardCurrency = 1000;
  Open(ClanFragmentKind::ClanInfo);
  ASSERT_TRUE(Await(core->UpdateClanRequest(edit)).Success());
  PressBack();
  EXPECT_EQ(driver.Text("TopTypeSelector"), "Germany");
  EXPECT_EQ(clans.LastForm("top/get-top")["country"].AsText(), "de");
}

TEST_F(ClanTopsTest, ASearchNeedsANameOrAFilter) {
  OpenTop(TopTargetType::Clans, TopType::World);
  driver.Tap("Bar/Tool");
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("Name/Find")) << "it stands on his country";
  // Opening the search sends none: recommendations fill the list until one is started.
  EXPECT_EQ(clans.CountSent("clan/search"), 0u);
  // Without the country no filter is left, so the name alone decides: two letters are too few,
  // three will do.
  driver.Get("CountrySelector").Get<GameCore::SearchCountrySelector>().Select("any");
  driver.Type("ir");
  EXPECT_FALSE(driver.Find("Name/Find"));
  driver.Type("o");
  driver.Key("Return");
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("FindResultTitle"));
  EXPECT_EQ(driver.Text("Clan[0]/Title"), "Iron Wolves");

  auto& name = driver.Get("ClanNameInput").Get<engine::ui::InputField>();
  name.SetText("");
  // Of these 26 letters 25 are kept. Each takes two bytes in UTF-8, so the limit counts letters
  // and not bytes.
  driver.Type("ClanNameInput", "абвгдежзийклмнопрстуфхцчшщ");
  EXPECT_EQ(name.Text(), "абвгдежзийклмнопрстуфхцчш");
  driver.Tap("ClosedClansToggle");
  driver.Tap("Name/Find");
  driver.Wait(1);
  EXPECT_EQ(clans.LastForm("clan/search")["public"].AsText(), "1");
  // An empty result is followed by the recommendations, and the alert stays beside their title.
  EXPECT_TRUE(driver.Sees("NotFoundAlert") && driver.Sees("RecommendationsTitle"));
  EXPECT_TRUE(driver.Sees("Clan[0]/CanJoin"));

  // The first step back ends only the search and returns to the World top chosen before it; the
  // second leaves the screen.
  PressBack();
  EXPECT_EQ(driver.Text("TopTypeSelector"), "World");
  EXPECT_FALSE(driver.Find("NotFoundAlert"));
  PressBack();
  EXPECT_FALSE(driver.Find("ClanTops"));
}

TEST_F(ClanTopsTest, TheSearchBeginsInThePlayersCountryOrElseEverywhere) {
  Begin();
  ASSERT_TRUE(clans.Await(core->PlayerCore().RegisterPlayer("Nomad", GameCore::Icon{0}, "unk")).Success());
  Open(ShowClanTop{});
  const auto search = [this] {
    driver.Tap("Bar/Tool");
    driver.Wait(1);
    driver.Type("iron");
    driver.Key("Return");
    driver.Wait(1);
  };
  search();
  EXPECT_EQ(driver.Text("Clan[0]/Title"), "Iron Wolves");
  // Leaving for another page and coming back is what lets the search take up the new country.
  Open(Screens::ShowClanPlayer{game.playerId});
  game.country = "de";
  PressBack();
  search();
  EXPECT_EQ(clans.LastForm("clan/search")["country"].AsText(), "de");
}

TEST_F(ClanTopsTest, AFailedSearchDoesNotPassForAnotherOneAndItsErrorEndsWithIt) {
  OpenTop(TopTargetType::Clans, TopType::World);
  driver.Tap("Bar/Tool");
  driver.Type("iron");
  driver.Key("Return");
  driver.Wait(1);
  EXPECT_TRUE(driver.SeesText("Iron Wolves"));
  driver.Type("ClanNameInput", " camp");
  answers.Replace("clan/search", engine::Answers::NoConnection());
  driver.Key("Return");
  driver.WaitForText("Try again");
  // Load does not clear the rows when a first page fails, so the error has to take the place of
  // the earlier results.
  EXPECT_FALSE(driver.SeesText("Iron Wolves"));
  PressBack();
  EXPECT_FALSE(driver.SeesText("Try again"));
  EXPECT_TRUE(driver.Sees("Clan[0]"));
}

// Validating changes nothing about the player's clan, so the search stays open. Joining one ends
// it and drops the kept recommendations: one request from opening the screen and one after joining
// make the two counted.
TEST_F(ClanTopsTest, OnlyAnotherClanEndsTheSearchAndTheRecommendations) {
  applicationSettings.Screen.TargetOrientation = engine::Orientation::LandscapeLeft;
  OpenTop(TopTargetType::Clans, TopType::Recommendations);
  const std::string title = "ClanTops/Container/Header/Bar/Title";
  EXPECT_EQ(driver.Text(title), "CLANS");
  driver.Tap("Bar/Tool");
  clans.Validate();
  EXPECT_TRUE(driver.Find("ClanNameInput"));
  clans.Join(SeededClan::Open);
  EXPECT_FALSE(driver.Find("ClanNameInput"));
  EXPECT_EQ(clans.CountSent("clan/search-recommend"), 2u);
  EXPECT_EQ(driver.Text(title), "RANKINGS");
}

}  // namespace
}  // namespace Tovaru::Clans
