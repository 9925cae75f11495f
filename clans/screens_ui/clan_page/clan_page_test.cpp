/*
 * Plays through the clan page and the clan editor by tapping and reading named widgets, while the
 * server behind them is changed or made to refuse. A test usually calls Begin, puts the player
 * into a clan or founds one, opens a screen, acts, and then compares the widgets, the State or the
 * requests sent. Calls made through clans.As act for another player, and the client does not learn
 * of them until it loads again or clans.Validate refreshes its state. The order of such a call,
 * Validate and the opening of a page therefore decides whether the page works with old or new
 * knowledge. Refusals and holds have to be set before the tap that they are meant to hit.
 */
#include "clans/screens_ui/clan_page/join_requests.h"
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "engine/render/rich_text.h"
#include "services/core/server.h"

namespace Tovaru::Clans {
namespace {

using Words = std::vector<std::string>;

class ClanPageTest : public ClanScreensTest {
 protected:
  // The clan carries nothing but its id, so whatever else the page shows has to be loaded after it
  // opens.
  void OpenPage(const std::string& id) { Open(ShowClanInfo{std::make_shared<Model::Clan>(id)}); }
  void TapAndWait(const std::string& name, float seconds = 1) {
    driver.Tap(name);
    driver.Wait(seconds);
  }
  // Waits for the word first, because it often belongs to a menu or an error that appears only
  // after an answer from the server. The two seconds afterwards leave time for what the tap sets
  // off.
  void Answer(const std::string& word) {
    driver.WaitForText(word);
    driver.TapText(word);
    driver.Wait(2);
  }
  // Goes by the button's name under Answers and not by its caption, so it does not matter how the
  // question words its choices.
  void AnswerAlert(const std::string& button) {
    driver.WaitFor("Answers/" + button);
    driver.Tap("Answers/" + button);
    driver.Wait(2);
  }
  // The result keeps the order of the names passed in, so an expected list must be written in that
  // same order.
  Words Shown(const Words& names) const {
    Words shown;
    std::copy_if(names.begin(), names.end(), std::back_inserter(shown),
                 [&](auto& name) { return driver.Find(name); });
    return shown;
  }
  // Collects whatever the page offers at the moment, so comparing with a single name also fails
  // when a second action is shown beside the right one.
  Words Actions() const {
    return Shown({"JoinButton", "ScoreContainer", "UserAmountContainer", "JoinCancelButton", "ExitButton",
                  "Actions/InClanButtons/EditButton"});
  }
  bool IsUsable(const std::string& button) const {
    return driver.Get(button).Get<engine::ui::Button>().IsInteractable();
  }
  // Leaves the menu open, so that a following Answer can pick an entry. A test that only looks has
  // to close it before it touches the list again.
  Words MenuOf(const std::string& row) {
    TapAndWait(row, 0.5f);
    Words entries;
    for (const char* entry : {"Profile", "Promote", "Demote", "Kick out"}) {
      if (driver.SeesText(entry)) entries.push_back(entry);
    }
    return entries;
  }
};

// ---- Joining and leaving ----

TEST_F(ClanPageTest, TheButtonSaysWhetherHeCanJoin) {
  Begin();
  clans.Validate();
  // A score of 299.5 is still too low and 300 is enough, so the bound is inclusive and the half
  // point is not rounded up. With the score still at 300, the full clan shows its number of
  // members in place of a button.
  const std::tuple<const char*, double, const char*> cases[] = {
      {SeededClan::Demanding, 299.5, "ScoreContainer"},
      {SeededClan::Demanding, 300, "JoinButton"},
      {SeededClan::Full, 300, "UserAmountContainer"}};
  for (const auto& [id, score, action] : cases) {
    game.score = score;
    OpenPage(id);
    EXPECT_EQ(Actions(), Words{action});
    // A stranger gets the information alone, without the invitation code, the requests or the
    // badges.
    EXPECT_EQ(Shown({"InfoRoot", "InviteContainer", "RequestsTab", "BadgesFragmentButton"}),
              Words{"InfoRoot"});
  }
}

TEST_F(ClanPageTest, HeAppliesWithdrawsAndJoinsARecommendedClan) {
  Begin();
  clans.Validate();
  OpenPage(SeededClan::Closed);
  Answer("Apply");
  EXPECT_FALSE(driver.Find("ClanPage"));
  // While his request is pending, asking for the upgrades brings up the clan with withdrawal as
  // the single action.
  Open(Screens::ShowClanUpgrades{});
  EXPECT_EQ(Actions(), Words{"JoinCancelButton"});
  driver.Tap("JoinCancelButton");
  driver.WaitForText("You can apply again later");
  AnswerAlert("Accept");
  // With the request withdrawn he has no clan left, so the page cannot be shown without naming
  // one.
  EXPECT_FALSE(Panel().Fragments()->ShowFragment(ClanFragmentKind::ClanInfo));

  driver.TapText("Find a clan");
  driver.Wait(1);
  TapAndWait("Clan[0]");
  TapAndWait("JoinButton", 2);
  EXPECT_EQ(State().Role(), ClanRole::Member);
  EXPECT_EQ(Shown({"ClanPage", "ClanTops"}), Words{});
}

TEST_F(ClanPageTest, AnAdministratorIsAskedBeforeHeJoinsElsewhere) {
  Begin();
  clans.Found();
  OpenPage(SeededClan::Open);
  // Empties the record of sent requests. The empty list after Cancel then proves that neither the
  // first tap nor the question has sent anything.
  clans.TakeSent();
  TapAndWait("JoinButton", 0.4f);
  EXPECT_FALSE(driver.SeesText("DISBAND"));
  AnswerAlert("Cancel");
  EXPECT_TRUE(IsUsable("JoinButton"));
  EXPECT_EQ(clans.TakeSent(), Words{});

  driver.Tap("JoinButton");
  AnswerAlert("Accept");
  EXPECT_TRUE(State().IsUserClan(SeededClan::Open));
}

TEST_F(ClanPageTest, NobodyLeavesHisClanForOneThatHasFilledUpOrOnlyHalfway) {
  Begin();
  clans.Join(SeededClan::Closed);
  // Writes straight to the server's database, so the open page goes on offering a place that no
  // longer exists.
  const auto resize = [](services::Sql sql) {
    engine::The<services::Server>().Transact([&](services::Database& db) { db.Run(sql); });
  };
  OpenPage(SeededClan::Open);
  resize("UPDATE clans SET max_users = amount_users WHERE id = 1");
  TapAndWait("JoinButton");
  // The room is checked again after he accepts and before he leaves. Otherwise he would lose the
  // old clan without getting into the new one.
  AnswerAlert("Accept");
  EXPECT_EQ(Actions(), Words{"UserAmountContainer"});
  EXPECT_TRUE(State().IsUserClan(SeededClan::Closed));

  resize("UPDATE clans SET max_users = 50 WHERE id = 1");
  OpenPage(SeededClan::Open);
  // Holding the answer to the departure lets the page be closed between leaving and joining. The
  // second step must still follow, or he would end up without a clan.
  answers.Hold("clan-user/leave-clan");
  TapAndWait("JoinButton");
  AnswerAlert("Accept");
  Panel().CloseCurrentFragment();
  answers.Restore("clan-user/leave-clan");
  clans.Settle();
  EXPECT_TRUE(State().IsUserClan(SeededClan::Open));
}

TEST_F(ClanPageTest, ARefusedJoinFreesTheButton) {
  Begin();
  clans.Validate();
  OpenPage(SeededClan::Open);
  Refuse("clan-user/join-clan", ClanErrorCodes::JoinClanNoSlotsErrorCode);
  TapAndWait("JoinButton", 3);
  EXPECT_TRUE(IsUsable("JoinButton"));
  // The second view shows that a refusal for lack of slots makes the page load the clan again, as
  // its figures were evidently out of date.
  EXPECT_EQ(clans.CountSent("clan/view"), 2u);
  Refuse("clan-user/join-clan", 500);
  TapAndWait("JoinButton", 3);
  // Holding the retried request keeps it under way long enough to see that the button is blocked
  // until the answer comes.
  answers.Hold("clan-user/join-clan");
  Answer("Try again");
  EXPECT_FALSE(IsUsable("JoinButton"));
  answers.Restore("clan-user/join-clan");
  driver.Wait(1);
  EXPECT_EQ(State().Role(), ClanRole::Member);
}

TEST_F(ClanPageTest, LeavingAClanThatHasKickedHimClosesThePage) {
  Begin();
  clans.Join(SeededClan::Open);
  Open(ClanFragmentKind::ClanInfo);
  EXPECT_EQ(Actions(), Words{"ExitButton"});
  // The page is already open and still shows the exit button. Leaving then fails on the server,
  // yet the outcome he wanted is reached, so the page closes and the status tells of the kick.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.Tap("ExitButton");
  AnswerAlert("Accept");
  EXPECT_FALSE(driver.Find("ClanPage"));
  EXPECT_EQ(State().UserStatus(), UserStatus::Kicked);
}

TEST_F(ClanPageTest, WhoWasKickedWhileHeChoseAnotherClanStillGetsIntoIt) {
  Begin();
  clans.Join(SeededClan::Open);
  OpenPage(SeededClan::Closed);
  // He is removed after the page has opened, so there is nothing left to leave when he accepts.
  // That must not stop the joining that comes after it.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  TapAndWait("JoinButton");
  AnswerAlert("Accept");
  EXPECT_TRUE(State().IsUserClan(SeededClan::Closed));
  EXPECT_FALSE(driver.Find("ClanPage"));
}

TEST_F(ClanPageTest, WhoHasBeenKickedIsToldSoInsteadOfAnError) {
  Begin();
  clans.Join(SeededClan::Open);
  Await(clans.As("1001").PromoteUser(game.playerId, "1001", SeededClan::Open));
  clans.Validate();
  Open();
  // Comes after Validate, so the client still takes him for a moderator and asks for the requests.
  // The refusal has to be told as a kick, without an offer to try again.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  Open(ClanFragmentKind::ClanJoinRequests);
  driver.WaitForText("no longer in this clan");
  driver.Wait(1);
  EXPECT_FALSE(driver.SeesText("Try again"));
  EXPECT_FALSE(driver.Find("JoinRequests"));
}

TEST_F(ClanPageTest, OneWhoHasBeenAcceptedMeanwhileFindsHimselfAMember) {
  Begin();
  clans.Join(SeededClan::Closed);
  clans.Validate();
  const std::vector<UserPtr>& users = State().Clan()->Users();
  const std::string leader =
      (*std::ranges::find_if(users, [](auto& user) { return IsAdministrator(user->Role); }))->Id;
  // No Validate follows, so the state still has him as an applicant. Opening the page has to load
  // the new role, or it would offer to withdraw instead of to leave.
  Await(clans.As(leader).PromoteUser(game.playerId, leader, SeededClan::Closed));
  Open(ClanFragmentKind::ClanInfo);
  EXPECT_EQ(Actions(), Words{"ExitButton"});
}

// ---- Members and applicants ----

TEST_F(ClanPageTest, MembersStandByRoleThenScoreAndAreManagedFromTheirMenus) {
  Begin();
  clans.Found("Test Clan", false);
  // In a clan founded with false, newcomers are applicants: one promotion makes a member and two a
  // moderator. The one with 5000 gets none, so he must stay out of the members' list despite the
  // highest score.
  for (const auto& [score, promotions] : {std::pair{500, 1}, {900, 2}, {1200, 2}, {5000, 0}}) {
    // The markup in the nick checks that names are shown as plain text and not interpreted.
    const std::string id = clans.AddMember("<b>" + std::to_string(score), score);
    for (int32_t i = 0; i < promotions; ++i)
      Await(clans.As(game.playerId).PromoteUser(id, game.playerId, State().Clan()->Id));
  }
  Open(ClanFragmentKind::ClanInfo);
  const auto scores = [&] {
    Words all;
    for (size_t i = 0; i < driver.FindAll("Rows/Member").size(); ++i)
      all.push_back(driver.Text("Member[" + std::to_string(i) + "]/Score"));
    return all;
  };
  // The founder leads with 50 because role counts before score. The moderators follow with 1200
  // before 900, and the member with 500 comes last.
  EXPECT_EQ(scores(), (Words{"50", "1200", "900", "500"}));
  EXPECT_EQ(driver.Text("Member[3]/NameText"), engine::Literal("<b>500"));
  EXPECT_EQ(driver.Text("Member[3]/JoinDateText"), "In the clan 1 day");

  EXPECT_EQ(MenuOf("Member[1]"), (Words{"Profile", "Demote", "Kick out"}));
  Answer("Demote");
  // Once demoted, 1200 falls behind the remaining moderator with 900 but stands above 500 among
  // the members.
  EXPECT_EQ(scores(), (Words{"50", "900", "1200", "500"}));
  EXPECT_EQ(MenuOf("Member[3]"), (Words{"Profile", "Promote", "Kick out"}));
  Answer("Kick out");
  AnswerAlert("Accept");
  EXPECT_EQ(scores(), (Words{"50", "900", "1200"}));

  TapAndWait("RequestsTab");
  EXPECT_EQ(driver.FindAll("Applicant").size(), 1u) << "after three loads";
  TapAndWait("MembersTab");
  // The first row is the player's own, and tapping it opens his profile at once instead of a menu.
  TapAndWait("Member[0]");
  EXPECT_TRUE(driver.Sees("ClanProfile"));
}

TEST_F(ClanPageTest, HisOwnClanOpenedFromAListCountsItsMembersAsTheyAreNow) {
  Begin();
  clans.Found();
  clans.AddMember("Pippa");
  clans.AddMember("Bjarni");
  // Keeps the count and the slash, so "3/30" becomes "3/" and the clan's capacity does not matter.
  // This works for counts of one digit.
  const auto count = [&] { return driver.Text("UserAmountText").substr(0, 2); };
  OpenPage(State().Clan()->Id);
  TapAndWait("InfoTab");
  EXPECT_EQ(count(), "3/");

  TapAndWait("MembersTab");
  // Gives the state a fresh clan object while the page is open. The kick must still reach the one
  // that the page counts from.
  clans.Validate();
  TapAndWait("Member[2]", 0.5f);
  Answer("Kick out");
  AnswerAlert("Accept");
  EXPECT_EQ(driver.FindAll("Rows/Member").size(), 2u);
  TapAndWait("InfoTab");
  EXPECT_EQ(count(), "2/");
}

TEST_F(ClanPageTest, AModeratorKicksOnlyMembersAndFindsHisRowByItsMark) {
  Begin();
  clans.Join(SeededClan::Open);
  Await(clans.As("1001").PromoteUser(game.playerId, "1001", SeededClan::Open));
  clans.Validate();
  Open(ClanFragmentKind::ClanInfo);
  EXPECT_EQ(MenuOf("Member[1]"), Words{"Profile"});
  // Closes the menu that MenuOf has left open, so that the wheel reaches the list.
  driver.Key("Escape");
  driver.Wheel("Members/List", -30);
  driver.WaitFor("TopMark");
  // Rows count from 0, so a clan of 20 ends at Member[19]. The last row belongs to the lowest
  // role, which a moderator may kick, unlike the one in Member[1].
  const size_t last = size_t(State().Clan()->Amount) - 1;
  driver.Wait(1);
  EXPECT_EQ(MenuOf("Member[" + std::to_string(last) + "]"), (Words{"Profile", "Kick out"}));
}

TEST_F(ClanPageTest, WhoAppliesWhileThePageIsOpenIsListed) {
  Begin();
  clans.Found("Test Clan", false);
  Open(ClanFragmentKind::ClanInfo);
  EXPECT_FALSE(driver.Sees("RequestsTab"));
  clans.AddMember("Pippa");
  // AddMember changes only the server. Validate brings the applicant into the state, and the open
  // page has to follow that by itself, first with the tab and later with a second row.
  clans.Validate();
  EXPECT_EQ(driver.Text("RequestsTab/Count"), "1");
  TapAndWait("RequestsTab");
  EXPECT_EQ(driver.FindAll("Rows/Applicant").size(), 1u);
  clans.AddMember("Bjarni");
  clans.Validate();
  driver.Wait(1);
  EXPECT_EQ(driver.FindAll("Rows/Applicant").size(), 2u);
}

TEST_F(ClanPageTest, ApplicantsAreListedAlsoWhenTheirProfilesCannotBeLoaded) {
  Begin();
  clans.Found("Test Clan", false);
  const std::string pippa = clans.AddMember("Pippa");
  clans.Validate();
  PassTime(3600);  // what was known of her is no longer fresh
  // Without fresh profiles the row has nothing but the applicant's id to go by, and that has to be
  // enough to list and accept her.
  Refuse("player/getByIds", 500, 9);
  Open(ClanFragmentKind::ClanInfo);
  TapAndWait("RequestsTab");
  TapAndWait("Applicant[0]/ButtonsGroup/AcceptButton", 3);
  EXPECT_EQ(State().Clan()->GetUserClanRole(pippa), ClanRole::Member);
}

TEST_F(ClanPageTest, WhoHasWithdrawnLeavesTheListAndAnAnswerSaysSo) {
  Begin();
  clans.Found("Test Clan", false);
  for (const char* nick : {"Pippa", "Bjarni", "Nox"}) clans.AddMember(nick);
  Open(ClanFragmentKind::ClanInfo);
  TapAndWait("RequestsTab");
  // Reads the id from the row itself, so the test need not know in which order the three
  // applicants are listed.
  const auto withdrawFirst = [&] {
    const std::string id = driver.Get("Applicant[0]").Get<JoinRequestCell>().PlayerId();
    Await(clans.As(id).LeaveClan(id, State().Clan()->Id));
  };
  const auto rows = [&] { return driver.FindAll("Rows/Applicant").size(); };
  withdrawFirst();
  clans.Validate();
  driver.Wait(1);
  EXPECT_EQ(rows(), 2u);
  // This time there is no Validate, so the tap hits a row whose applicant is already gone. The
  // rows go from 2 to 1 and then to 0, whichever answer was given.
  for (const char* answer : {"DeclineButton", "AcceptButton"}) {
    const size_t before = rows();
    withdrawFirst();
    driver.Tap("Applicant[0]/ButtonsGroup/" + std::string(answer));
    driver.WaitForText("already withdrawn");
    // The message has to vanish first, or the next round would take the old one for its own.
    driver.WaitForNoText("already withdrawn");
    EXPECT_EQ(rows(), before - 1) << answer;
  }
}

TEST_F(ClanPageTest, WhomAnotherHasAcceptedLeavesTheListAndIsNotThrownOutByASecondTap) {
  Begin();
  clans.Found("Test Clan", false);
  const std::string pippa = clans.AddMember("Pippa");
  Open(ClanFragmentKind::ClanInfo);
  TapAndWait("RequestsTab");
  // The row is now out of date: she is a member, but the open page still offers to decline her.
  // Declining uses the same request as kicking, so the page must not simply pass the tap on.
  Await(clans.As(game.playerId).PromoteUser(pippa, game.playerId, State().Clan()->Id));
  driver.Tap("Applicant[0]/ButtonsGroup/DeclineButton");
  driver.WaitForText("could not be declined");
  driver.Wait(3);
  EXPECT_FALSE(driver.Find("Rows/Applicant"));
}

TEST_F(ClanPageTest, WhoHasLeftIsNotOfferedForAnotherTry) {
  Begin();
  clans.Found();
  for (const char* entry : {"Promote", "Kick out"}) {
    const std::string id = clans.AddMember("Pippa");
    Open(ClanFragmentKind::ClanInfo);
    TapAndWait("Member[1]", 0.5f);
    // Leaves while her menu is already open, so the entry tapped next is for somebody who is gone.
    // Trying again could not help, hence the message without that offer.
    Await(clans.As(id).LeaveClan(id, State().Clan()->Id));
    driver.TapText(entry);
    // Comparing with a std::string compares the characters. Two plain char pointers would be
    // compared by address.
    if (entry == std::string("Kick out")) {
      driver.WaitFor("Answers/Accept");
      driver.Tap("Answers/Accept");
    }
    driver.WaitForText("already withdrawn or left");
    driver.Wait(2);
    EXPECT_FALSE(driver.SeesText("Try again")) << entry;
    // Only the founder remains, so the stale row has been dropped as well.
    EXPECT_EQ(driver.FindAll("Rows/Member").size(), 1u) << entry;
    Panel().CloseCurrentFragment();
    driver.WaitForNoText("already withdrawn or left");
  }
}

TEST_F(ClanPageTest, AModeratorWhoWasKickedIsToldSoWhoeverHeAnswersOrKicks) {
  for (const char* tab : {"RequestsTab", "MembersTab"}) {
    // Both rounds share one session, since Begin is called only while there is no core. The second
    // round starts from the kick that ended the first.
    if (!core) Begin();
    clans.Join(SeededClan::Closed);
    clans.Validate();
    const std::vector<UserPtr>& users = State().Clan()->Users();
    // Copied out as a string, because Validate further down replaces the clan to which the users
    // belong.
    const std::string leader =
        (*std::ranges::find_if(users, [](auto& user) { return IsAdministrator(user->Role); }))->Id;
    // He starts as an applicant, so the first promotion makes him a member and the second a
    // moderator.
    for (int step = 0; step < 2; ++step)
      Await(clans.As(leader).PromoteUser(game.playerId, leader, SeededClan::Closed));
    clans.Validate();
    clans.AddMember("Pippa");
    Open(ClanFragmentKind::ClanInfo);
    TapAndWait(tab);
    // Done after the page has opened, so it still shows him a moderator's buttons. Either tab must
    // end in the same message and a closed page.
    Await(clans.As(leader).KickFromClan(game.playerId, leader, SeededClan::Closed));
    if (tab == std::string("RequestsTab")) {
      driver.Tap("Applicant[0]/ButtonsGroup/AcceptButton");
    } else {
      TapAndWait("Member[4]", 0.5f);
      driver.TapText("Kick out");
      driver.WaitFor("Answers/Accept");
      driver.Tap("Answers/Accept");
    }
    driver.WaitForText("no longer in this clan");
    driver.WaitForNo("ClanPage");
    driver.WaitForNoText("no longer in this clan");
  }
}

TEST_F(ClanPageTest, NeitherThePlayerHimselfIsAwayNorWhoWasHereWithinTheMinute) {
  Begin();
  clans.Found();
  Open(ClanFragmentKind::ClanInfo);
  // Three minutes would make another member count as away. His own row must read as online all the
  // same when he comes back from the other screen.
  PassTime(180);
  Open(ClanFragmentKind::Invites);
  Panel().CloseCurrentFragment();
  driver.Wait(1);
  EXPECT_TRUE(driver.SeesText("Online"));

  clans.AddMember("Pippa");
  // Fifty seconds stay below the minute from which an absence is shown.
  PassTime(50);
  Open(ClanFragmentKind::ClanInfo);
  driver.WaitForText("Pippa");
  EXPECT_FALSE(driver.SeesText("Away for"));
}

TEST_F(ClanPageTest, ApplicantsAreAnsweredInTheirRows) {
  Begin();
  clans.Found("Test Clan", false);
  clans.AddMember("Pippa");
  clans.AddMember("Bjarni");
  Open(ClanFragmentKind::ClanInfo);
  EXPECT_EQ(driver.Text("RequestsTab/Count"), "2");
  TapAndWait("RequestsTab");
  // Each refusal here has its own message and leaves the row open to another answer, which is why
  // the same row can be tapped four times.
  Refuse("clan-user/kick-user", ClanErrorCodes::KickFromClanLimitReachedErrorCode);
  driver.Tap("Applicant[1]/ButtonsGroup/DeclineButton");
  driver.WaitForText("anybody else today");
  Refuse("clan-user/kick-user", 500);
  // Waits for nothing after the tap, so that the message is looked for from the moment it can
  // appear.
  TapAndWait("Applicant[1]/ButtonsGroup/DeclineButton", 0);
  driver.WaitForText("could not be declined");
  Refuse("clan-user/promote-user", ClanErrorCodes::JoinClanNoSlotsErrorCode);
  TapAndWait("Applicant[1]/ButtonsGroup/AcceptButton", 0);
  driver.WaitForText("The clan is full");
  TapAndWait("InfoTab");  // in the middle of the loader's end
  TapAndWait("RequestsTab", 3);
  clans.Validate();  // which replaces the state's clan under the page
  TapAndWait("Applicant[1]/ButtonsGroup/DeclineButton");
  EXPECT_EQ(driver.Text("RequestsTab/Count"), "1");
  TapAndWait("Applicant[0]/ButtonsGroup/AcceptButton", 3);
  // Answered rows keep their places and show the outcome instead of the buttons. That is why the
  // declined one can still be found at index 1.
  EXPECT_TRUE(driver.Sees("Applicant[0]/CompleteGroup/AcceptedIcon"));
  EXPECT_EQ(driver.Text("UserAmountText"), "2/30");
  EXPECT_TRUE(driver.Sees("Applicant[1]/CompleteGroup/DeclinedIcon"));
  TapAndWait("MembersTab");
  EXPECT_EQ(driver.FindAll("Rows/Member").size(), 2u);
  // With nobody left to answer, the tab goes once another one is chosen.
  EXPECT_FALSE(driver.Find("RequestsTab"));

  clans.AddMember("Nox");
  // The separate screen for requests must offer another try when its list cannot be loaded, and
  // then show the applicant after all.
  Refuse("clan/incoming-players", 500);
  Open(ClanFragmentKind::ClanJoinRequests);
  Answer("Try again");
  driver.Tap("AcceptButton");
  Panel().CloseCurrentFragment();
  driver.Wait(3);
  EXPECT_EQ(clans.CountSent("clan-user/promote-user"), 2u);
}

// ---- The editor ----

using ClanEditorTest = ClanPageTest;

TEST_F(ClanEditorTest, ANewClanNeedsANameAndItsPrice) {
  Begin();
  clans.Validate();
  Open(ClanFragmentKind::ClanEdit);
  // Clicks the button component directly instead of tapping at its place on the screen. The empty
  // name is then reported and the button disappears until the name will do.
  driver.Get("SubmitButton").Get<engine::ui::Button>().Click();
  EXPECT_EQ(driver.Text("Name/Error"), "The name needs at least 3 characters");
  EXPECT_FALSE(driver.Find("SubmitButton"));
  // Exactly 14 characters, which bring no notice. The exclamation mark is added to them, and from
  // the 15th on the count is shown against the limit of 25.
  driver.Type("Fourteen chars");
  EXPECT_FALSE(driver.Find("Name/Error"));
  driver.Type("!");
  EXPECT_EQ(driver.Text("Name/Error"), "15/25");

  driver.Tap("SubmitButton");
  driver.Wait(6);
  // The price is checked before anything is sent, so a player without enough crystals causes no
  // request to the server.
  EXPECT_EQ(clans.CountSent("clan/create"), 0u);

  // The game says itself that crystals are lacking.
  game.hardCurrency = 500;
  // This refusal must bring up neither the clan's own failure text nor a further offer to try
  // again.
  Refuse("clan/create", -200);
  Answer("Try again");
  EXPECT_FALSE(driver.SeesText("could not be created") || driver.SeesText("Try again"));
}

TEST_F(ClanEditorTest, ItFoundsChangesAndDisbands) {
  // Exactly enough for founding the clan and for the change saved later, as the balance ends at 0.
  // Both are refused once on the way, so a refused attempt must cost nothing.
  game.hardCurrency = 600;
  Begin();
  clans.Validate();
  Open(ShowClanTop{});
  TapAndWait("CreateClanButton");
  driver.Type("Stone Wardens");
  driver.Type("Description/Input", "We <b>hold");
  driver.Tap("ClanPrivateToggle");
  driver.Tap("IconEdit/NextButton");
  Refuse("clan/create", 500);
  driver.Tap("SubmitButton");
  Answer("Try again");
  // Ends the test here if there is no clan, since the next line dereferences it.
  ASSERT_TRUE(State().Clan());
  const Model::Clan& clan = *State().Clan();
  // The description has to arrive with its markup as typed. The toggle shows up as a clan that is
  // not public.
  EXPECT_EQ(std::tie(clan.Title, clan.Description, clan.Country, clan.IsPublic, clan.Icon.id),
            std::tuple("Stone Wardens", "We <b>hold", "us", false, 0));
  EXPECT_EQ(Shown({"ClanEditor", "ClanTops"}), Words{});

  Open(ClanFragmentKind::ClanInfo);
  TapAndWait("InClanButtons/EditButton");
  // Saving is offered only while something differs from the saved clan: one step up shows the
  // button, the step back hides it, and another step up brings it back.
  for (const auto& [step, isChanged] : {std::pair{"Next", true}, {"Prev", false}, {"Next", true}}) {
    driver.Tap(step + std::string("ScoreButton"));
    EXPECT_EQ(driver.Sees("SubmitButton"), isChanged);
  }
  Refuse("clan/update", 500);
  driver.Tap("SubmitButton");
  driver.WaitForText("could not be saved");
  // Keeps the saving under way while the editor is closed, so its result arrives when only the
  // page below is left to show it.
  answers.Hold("clan/update");
  Answer("Try again");
  Panel().CloseCurrentFragment();  // and the page below shows the change all the same
  driver.Wait(1);
  answers.Restore("clan/update");
  TapAndWait("InfoTab");
  EXPECT_EQ(driver.Text("JoinRequirementText"), "50");
  EXPECT_EQ(game.hardCurrency, 0);

  // Copied before the clan is disbanded, because the state no longer has one to ask afterwards.
  const std::string id = State().Clan()->Id;
  TapAndWait("InClanButtons/EditButton");
  driver.ScrollTo("DisbandButton");
  driver.Tap("DisbandButton");
  // The connection fails once. He must still count as a member then, and only the second try
  // disbands the clan.
  answers.Replace("clan/delete", engine::Answers::NoConnection(), 1);
  AnswerAlert("Accept");
  EXPECT_TRUE(State().IsUserInClan());
  Answer("Try again");
  EXPECT_EQ(State().UserStatus(), UserStatus::ClanDisbanded);
  EXPECT_EQ(Shown({"ClanEditor", "ClanPage"}), Words{});
  // A clan that has been disbanded can still be opened by its id, but it offers nothing to do.
  OpenPage(id);
  EXPECT_EQ(Actions(), Words{});
}

TEST_F(ClanEditorTest, AModeratorHasOnlyTheCrestAndTheStepperWhichStaysInItsRange) {
  // The bounds are given in reverse and set before Begin. The stepper still has to treat them as a
  // range from 50 to 100.
  config.configuration.minScoreInviteRequirement = 100;
  config.configuration.maxScoreInviteRequirement = 50;
  config.configuration.stepScoreInviteRequirement = 25;
  Begin();
  clans.Join(SeededClan::Open);
  Await(clans.As("1001").PromoteUser(game.playerId, "1001", SeededClan::Open));
  clans.Validate();
  Open(ClanFragmentKind::ClanEdit);
  EXPECT_EQ(Shown({"IconEdit", "Rows/Name", "Rows/Description", "Privacy", "ScoreEdit", "CountrySelector",
                   "DisbandButton"}),
            (Words{"IconEdit", "ScoreEdit"}));
  // The first tap lands on the lower bound of 50, and steps of 25 then lead over 75 to 100, where
  // the button is blocked.
  for (const char* score : {"50", "75", "100"}) {
    driver.Tap("NextScoreButton");
    EXPECT_EQ(driver.Text("SelectedScore"), score);
  }
  EXPECT_FALSE(IsUsable("NextScoreButton"));

  // Gives him plenty of crystals, so that a lack of them cannot hide the answer about the kick.
  game.hardCurrency = 1000;
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.Tap("SubmitButton");
  driver.WaitForText("no longer in this clan");
  driver.WaitForNo("ClanEditor");
}

}  // namespace
}  // namespace Tovaru::Clans
