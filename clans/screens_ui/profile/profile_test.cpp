/*
 * Plays through the profile, gift, request, invite and support screens by tapping and reading
 * widgets, against a server whose answers a test can hold, refuse or replace. The fixtures bring
 * about the starting state, such as a clan with a second member or a warehouse with gifts of given
 * ages. What the game has to find at its start, like a cooldown in params or gifts in saved, is
 * written before Begin. Other players act through clans.As, which leaves the player's own screen
 * unaware of it.
 */
#include "clans/screens_ui/profile/profile_fragment.h"
#include "clans/screens_ui/sharing/invites.h"
#include "clans/screens_ui/sharing/resource_screens.h"
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "engine/render/rich_text.h"

using engine::Json;

namespace Tovaru::Clans {
namespace {

class ClanProfileTest : public ClanScreensTest {
 protected:
  void OpenProfile(const std::string& id) {
    // Gives just the id and the clan, so Inject has to find the member's record by itself.
    Open(Screens::ShowClanPlayer{id, nullptr, nullptr, State().Clan()});
  }
  // Names the buttons that are both found and enabled, in the fixed order of the list and with a
  // space after each, as in "Ping Kick ". A missing button and a locked one look the same here.
  std::string Usable() const {
    std::string usable;
    for (const std::string name : {"Ping", "Promote", "Demote", "Kick"}) {
      const engine::Object* button = driver.Find(name + "Button");
      if (button && button->Get<engine::ui::Button>().IsInteractable()) usable += name + " ";
    }
    return usable;
  }
  std::string FoundWithMember(double score = 10) {
    Begin();
    clans.Found();
    // The name holds a tag and a placeholder, to show that neither is interpreted on the way to
    // the screen.
    const std::string id = clans.AddMember("<b>{0}", score);
    clans.Validate();
    return id;
  }
};

TEST_F(ClanProfileTest, TheAdministratorPromotesDemotesAndKicks) {
  OpenProfile(FoundWithMember(12.5));
  EXPECT_EQ(driver.Text("NicknameText"), engine::Literal("<b>{0}"));
  // The half is rounded up: 12.5 is shown as 13.
  EXPECT_EQ(driver.Text("ScoreText"), "13");
  EXPECT_EQ(Usable(), "Ping Promote Kick ");

  // The first attempt fails and the one from the error page works. The reload after it is what
  // puts Demote in the place of Promote.
  Refuse("clan-user/promote-user", 500);
  driver.Tap("PromoteButton");
  driver.Wait(1);
  driver.TapText("Try again");
  driver.Wait(1);
  EXPECT_EQ(Usable(), "Ping Demote Kick ");
  driver.Tap("DemoteButton");
  driver.Wait(1);

  Refuse("clan-user/kick-user", 9);
  // The first round is refused and the second goes through. In between, KickMember must have
  // hidden the loader, or the button couldn't be tapped again.
  for (const char* outcome : {"anybody else today", ""}) {
    driver.Tap("KickButton");
    driver.WaitForText("b>{0} will be removed");
    driver.Tap("Answers/Accept");
    driver.WaitForText(outcome);
    driver.Wait(1);
  }
  // ReloadClan no longer finds him and drops the clan, which takes the actions and the clan's row
  // away.
  EXPECT_FALSE(driver.Find("ButtonsRoot"));
  EXPECT_FALSE(driver.Find("Rows/Clan"));
}

TEST_F(ClanProfileTest, AKickIsSentAlthoughItsScreenHasClosed) {
  const std::string id = FoundWithMember();
  OpenProfile(id);
  driver.Tap("KickButton");
  // The question stays open after its screen has gone, so the answer reaches KickUser with an
  // empty Ref and the copied id.
  Panel().CloseCurrentFragment();
  driver.Wait(1);
  driver.Tap("Answers/Accept");
  clans.Settle();
  // Read from the state's own record, as no screen is left to reload the clan.
  EXPECT_FALSE(State().Clan()->GetUser(id));
}

TEST_F(ClanProfileTest, AMemberOnlyPingsAndHasToWaitAfterwards) {
  // 90 seconds make the 01:30 that is awaited below, and 91 are enough to end the wait.
  params.At("ping").Set("cooldown", 90);
  Begin();
  clans.Join(SeededClan::Open);
  OpenProfile(game.playerId);
  // On his own profile the actions give way to the button for editing it.
  EXPECT_FALSE(driver.Find("ButtonsRoot"));
  EXPECT_TRUE(driver.Sees("SubmitButton"));

  OpenProfile("1002");
  EXPECT_EQ(Usable(), "Ping ");
  // The request succeeds but the ping isn't delivered. No wait may start from that, since the next
  // click has to send again.
  Respond("clan-user/ping", R"({"ping_sent": false})");
  driver.Tap("PingButton");
  driver.WaitForText("can't be reached");
  // Takes the undelivered ping off the record, so that the count below covers the two clicks
  // alone.
  clans.TakeSent();
  // With the answer held back, the second click falls into the time when the first is still under
  // way.
  answers.Hold("clan-user/ping");
  auto& ping = driver.Get("PingButton").Get<engine::ui::Button>();
  ping.Click(), ping.Click();
  answers.Restore("clan-user/ping");
  driver.WaitForText("01:30");
  EXPECT_EQ(clans.CountSent("clan-user/ping"), 1u);
  // A controller made afresh for the same player must show the wait as well, so the time can't be
  // kept in the widget.
  auto& alone = Make<ProfilePingController>("clans/profile/ping");
  alone.SetTarget(std::make_shared<GameServer::PlayerProfile>("1002"), State().Clan());
  EXPECT_EQ(Usable(), "");
  EXPECT_TRUE(driver.Sees("Ping/Root/Wait"));
  PassTime(91);
  EXPECT_EQ(Usable(), "Ping ");
  EXPECT_TRUE(driver.Sees("Ping/Root/Button"));
}

TEST_F(ClanProfileTest, TheOwnScoreCountsTheLastBattle) {
  Begin();
  clans.Join(SeededClan::Open);
  // Changed after he joined, so the clan's record may still have the older score; the profile has
  // to show the new one.
  game.score = 250;
  Open();
  driver.Tap("Plate/Avatar");
  driver.WaitFor("ClanProfile/Container");
  driver.Wait(1);
  EXPECT_EQ(driver.Text("ScoreText"), "250");
}

TEST_F(ClanProfileTest, WhoWasKickedIsToldSoWhenHePings) {
  Begin();
  clans.Join(SeededClan::Open);
  OpenProfile("1002");
  // Happens while the profile is open, so the ping is sent by someone who still looks like a
  // member.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.Tap("PingButton");
  driver.WaitForText("no longer in this clan");
}

// ---- Gifts and invites ----

class SharingTest : public ClanScreensTest {
 protected:
  // Set in the constructor, so that a test can still change the resource before the game begins.
  SharingTest() { game.resources = {{.type = 0, .id = 1, .icon = "coin", .nameKey = "CLANS_TOPS"}}; }
  // Each age in seconds also serves as the gift's id and amount: 300 gives gift "300", worth 300
  // and grabbed 300 seconds ago.
  void BeginWithGifts(std::initializer_list<int64_t> ages) {
    Json gifts = Json::List();
    const int64_t now = engine::The<engine::WallClock>().UnixSeconds();
    for (const int64_t age : ages) {
      Json gift = engine::Write(IncomingDonation{std::to_string(age), "1002", double(age), 0, 1});
      gift.Set("grab_time", now - age);  // as the oldest saves have it
      gifts.Add(std::move(gift));
    }
    saved.Set("wrhs", Json::Object({{"in_dnts", gifts}}));
    Begin();
    clans.Join(SeededClan::Open);
    Open(ClanFragmentKind::ResourceTake);
  }
};

TEST_F(SharingTest, ARequestIsSentOnceAndClosesItsScreen) {
  Begin();
  clans.Join(SeededClan::Open);
  Open(ClanFragmentKind::ResourceRequest);
  answers.Hold("clan-user/request-resource");
  auto& ask = driver.Get("Row/Action").Get<engine::ui::Button>();
  // Both clicks come before the answer, and the second must not send another request.
  ask.Click(), ask.Click();
  answers.Restore("clan-user/request-resource");
  driver.WaitForNo("ResourceRequest");
  EXPECT_EQ(clans.CountSent("clan-user/request-resource"), 1u);
}

TEST_F(SharingTest, AfterAFailureHeCanAskAgain) {
  Begin();
  clans.Join(SeededClan::Open);
  Open(ClanFragmentKind::ResourceRequest);
  Refuse("clan-user/request-resource", 500);
  driver.Tap("Row/Action");
  driver.Wait(2);
  // Lets the second request through; the tap after it works only if the failure has unlocked the
  // button.
  answers.Restore("clan-user/request-resource");
  driver.Tap("Row/Action");
  driver.WaitForNo("ResourceRequest");
}

TEST_F(SharingTest, WhoWasKickedIsToldSoWhenHeAsks) {
  Begin();
  clans.Join(SeededClan::Open);
  Open(ClanFragmentKind::ResourceRequest);
  // The request screen is already open when he is removed, so he learns of it from the refusal.
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  driver.Tap("Row/Action");
  driver.WaitForText("no longer in this clan");
  driver.WaitForNo("ResourceRequest");
}

TEST_F(SharingTest, OldGiftsStandAboveTheLineAndAllAreTakenAtOnce) {
  BeginWithGifts({300, 7200, 1800});
  // A child without a ResourceTakeItem is the dividing line and is noted as "-".
  std::vector<std::string> rows;
  for (const auto& row : driver.Get("Rows").Children())
    rows.push_back(row->Find<ResourceTakeItem>() ? row->Get<ResourceTakeItem>().Donation().id : "-");
  // The oldest comes first: 7200 seconds lie above the line, 1800 and 300 below it.
  EXPECT_EQ(rows, (std::vector<std::string>{"7200", "-", "1800", "300"}));
  driver.Tap("TakeActiveButton");
  driver.WaitForNo("ResourceTake");
  // The amounts equal the ages: 7200 + 1800 + 300 = 9300.
  EXPECT_EQ(game.GetCurrentAmountOfResources(game.resources[0]), 9300);
}

TEST_F(SharingTest, AGiftThatComesAsTheScreenOpensIsShownToo) {
  BeginWithGifts({300});
  Panel().CloseCurrentFragment();
  driver.Wait(1);
  // The answer brings a second gift while the saved one is still waiting, which makes two rows.
  Respond("clan-user/check-resource",
          R"({"requests": {"r": {"donations": [{"donation_id": "new", "value": 7, "resource_id": 1}]}}})");
  Respond("clan-user/grab-resources", R"({"grabbed": true})");
  Open(ClanFragmentKind::ResourceTake);
  EXPECT_EQ(driver.FindAll("Rows/Gift").size(), 2u);
}

TEST_F(SharingTest, RefusedGiftsStay) {
  BeginWithGifts({300, 400});
  // Neither 300 nor 400 seconds is old enough to need the line.
  EXPECT_FALSE(driver.Find("Divider"));
  // The game turns the resources down, so the gifts must stay in the warehouse as well as on the
  // screen.
  game.agrees = false;
  driver.Tap("TakeActiveButton");
  driver.Wait(3);
  EXPECT_EQ(driver.FindAll("Gift/Refused").size(), 2u);
  EXPECT_EQ(State().Warehouse()->IncomingDonations().size(), 2u);
}

TEST_F(SharingTest, AGiftOfAnUnknownResourceShowsNoPicture) {
  // The gift is of resource 1, which the game no longer knows; its amount is shown all the same.
  game.resources[0].id = 2;
  BeginWithGifts({300});
  EXPECT_EQ(driver.Text("Gift/Amount/Text"), "+" + game.AmountToPrettyString(300));
  EXPECT_FALSE(driver.Find("Gift/Amount/Icon"));
}

TEST_F(SharingTest, ARefusedRewardStaysLockedAndOnePaidUnaskedIsShownAsTaken) {
  Begin();
  clans.Validate();
  Open(ClanFragmentKind::Invites);
  Refuse("player/take-reward-for-list", 500);
  driver.Tap("Friend[0]/Take");
  driver.WaitForText("reward could not");
  // TakeReward leaves the button locked after a failure, because the reward may have been counted.
  EXPECT_FALSE(driver.Get("Friend[0]/Take").Get<engine::ui::Button>().IsInteractable());

  // Stands in for an answer that pays a friend whose button was never pressed.
  driver.Get("Friend[1]").Get<RewardController>().RewardTaken();
  driver.WaitFor("Friend[1]/Taken");
  EXPECT_FALSE(driver.Find("Friend[0]/Taken"));
}

TEST_F(SharingTest, AFriendsRewardIsPaidOnceAndShownAsTakenNextTime) {
  Begin();
  clans.Validate();
  Open();
  // Fails once, so that "Try again" has to run the loading from its start.
  answers.Replace("player/get-link", engine::Answers::NoConnection(), 1);
  driver.Tap("FriendsCard");
  driver.Wait(1);
  driver.TapText("Try again");
  driver.Wait(1);
  EXPECT_FALSE(driver.Find("Rows/Code")) << "he has no clan";
  // The label begins with a plus sign, which stoi accepts.
  const int64_t before = game.hardCurrency, reward = std::stoi(driver.Text("Promise/Reward"));
  driver.Tap("Friend[0]/Take");
  driver.WaitFor("Friend[0]/Taken");
  EXPECT_EQ(game.hardCurrency, before + reward);

  driver.Key("Escape");
  driver.Wait(1);
  EXPECT_EQ(driver.Text("FriendsCard/Mark"), "1");
  Open(ClanFragmentKind::Invites);
  // The reopened screen sorts its rows anew: the paid friend has moved, and the other can still be
  // collected.
  EXPECT_EQ(driver.FindAll("CollectedRoot/Friend").size(), 1u);
  EXPECT_EQ(driver.FindAll("AvailableRoot/Friend").size(), 1u);
}

TEST_F(SharingTest, OnlyAMemberHasAClanToSendHisFriendsTo) {
  Begin();
  for (const char* clan : {SeededClan::Closed, SeededClan::Open}) {
    clans.Join(clan);
    Open(ClanFragmentKind::Invites);
    // Compared with the role held in that round, by the same check that UpdateView uses for the
    // code's container.
    EXPECT_EQ(driver.SeesText("Clan code"), IsClanMember(State().Role()));
    Await(core->LeaveClan());
  }
}

TEST_F(SharingTest, SupportGetsAMailThatNamesThePlayer) {
  Begin();
  clans.Validate();
  Open();
  driver.Tap("SupportCard");
  driver.Tap("Mail/Action");
  ASSERT_EQ(links.opened.size(), 1u);
  // "%23" is the number sign as a link has to write it, so the mail names Player#, followed by the
  // id.
  EXPECT_NE(links.opened[0].find("Player%23" + game.playerId), std::string::npos) << links.opened[0];
}

}  // namespace
}  // namespace Tovaru::Clans
