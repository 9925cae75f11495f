/*
 * Drives the landing page and the widgets that lie on it, with seeded clans and replaced or held
 * answers behind them. A test writes its settings, saved state and templates first, calls Begin,
 * brings the player's clan into the state it needs, and then opens the page or makes a single
 * widget. From there the driver taps, drags, presses keys and lets time pass, and finds objects by
 * their path to read them back. Waits stand between a gesture and its check wherever an animation
 * or an answer has to end first.
 */
#include "clans/screens_ui/landing/landing_panel.h"
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "clans/widgets/extras/perk_views.h"
#include "clans/widgets/extras/photo_viewer.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/ui/input_field.h"
#include "framework/backend/game_server/profile_cache.h"

namespace Tovaru::Clans {
namespace {

using engine::Vec2;

class LandingTest : public ClanScreensTest {};

TEST_F(LandingTest, ASecondOpeningOnlyRefreshesAndTheClosingIsToldOnce) {
  Begin();
  clans.Validate();
  // Every report is kept in order, so the last check fails both on a second true from the repeated
  // Open and on a closing that is told twice or not at all.
  std::vector<bool> told;
  bag += core->OnClansShowStateChanged().Subscribe([&](bool on) { told.push_back(on); });
  Open();
  Open();
  EXPECT_EQ(canvas->AllBelow<LandingClanPanel>().size(), 1u);
  EXPECT_TRUE(driver.Sees("Newbie"));
  EXPECT_FALSE(driver.Find("MyClanTab"));
  // ClanTopLink counts 1 for as long as State().Clan() is null, and ClanTabButton switches its own
  // object off in the same state.
  EXPECT_EQ(driver.Text("TopsTab/Icon/Mark"), "1");
  driver.Tap("Tools/Close");
  driver.Wait(1);
  EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(LandingTest, AFailureOffersToTryAgain) {
  Begin();
  clans.Validate();
  // Nothing restores the answer later in the test, so the failure has to be used up by one request
  // for the retry to reach Newbie.
  answers.Replace("clan-user/view", engine::Answers::NoConnection(), 1);
  Open();
  EXPECT_FALSE(driver.Find("Body/Loader"));
  driver.Tap("Error/Answers/Retry");
  driver.WaitFor("Newbie");
  driver.WaitForNo("Body/Error");

  core->Close();
  driver.Wait(1);
  clans.Join(SeededClan::Open);
  answers.Replace("clan-user/view", engine::Answers::NoConnection(), 1);
  // Now there is a clan, and the page is asked for together with a fragment. The error is left
  // with Escape instead of the retry button, and the page still has to get to Writing.
  Open(ClanFragmentKind::Support);
  EXPECT_TRUE(Panel().GetObject().FindBelow<GameCore::ErrorController>()->Showed());
  driver.Key("Escape");
  driver.WaitFor("Writing");
  driver.WaitForNo("Body/Error");
}

TEST_F(LandingTest, AnApplicantWaitsAndCanWithdraw) {
  Begin();
  // Joining a closed clan only applies to it. The state then has a clan and the status InClan,
  // which NoClanController shows as a request that waits, with the buttons for searching switched
  // off.
  clans.Join(SeededClan::Closed);
  Open();
  EXPECT_EQ(driver.Text("Waiting/Clan"), State().Clan()->Title);
  EXPECT_FALSE(driver.Find("Ways"));
  driver.Tap("Plate/Avatar");
  driver.WaitFor("ClanProfile/Container");
  driver.Wait(1);
  // An application is no membership yet, so his own profile must not name the clan.
  EXPECT_FALSE(driver.Find("Rows/Clan"));
  driver.Key("Escape");
  driver.Wait(1);

  // Counted after the profile has closed, so that only the two gestures below can add to it. The
  // wait after the pull lets that refresh finish before the wheel asks for another.
  const size_t asked = clans.CountSent("clan-user/view");
  driver.Drag("Waiting/Showcase", {0, 400}, 30);
  driver.Wait(2);
  driver.Wheel("Waiting/Showcase", -1);
  driver.Wait(2);
  EXPECT_EQ(clans.CountSent("clan-user/view"), asked + 2) << "once for the pull, once for the wheel";

  // The refusal leaves the state validated, so CancelClanRequest hides the loader and reports the
  // failure. The second tap can then reach the button again, and this time the request goes
  // through.
  Refuse("clan-user/leave-clan", 500);
  driver.Tap("Withdraw");
  driver.WaitForText("Could not leave the clan");
  driver.Tap("Withdraw");
  driver.WaitFor("Newbie");
  EXPECT_FALSE(driver.Find("MyClanTab"));
}

TEST_F(LandingTest, AnAnswerThatComesAfterItsPageHasClosedIsShown) {
  Begin();
  clans.Validate();
  Open();
  // As long as the answer is held, the page must go on showing the old state. After Restore it has
  // to change by itself, since Open is not called again, and the same holds for leaving.
  answers.Hold("clan-user/join-clan");
  const Outcome joining = core->JoinClan(std::make_shared<Clan>(SeededClan::Open));
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("CreateClan"));
  answers.Restore("clan-user/join-clan");
  // Awaited only after Restore; before it, the answer would still be held back.
  EXPECT_TRUE(Await(joining).Success());
  driver.WaitFor("Writing");
  EXPECT_TRUE(Await(core->LeaveClan()).Success());
  driver.WaitFor("CreateClan");
  driver.WaitForNo("Writing");
}

TEST_F(LandingTest, OneWhoWasKickedLearnsByWhom) {
  Begin();
  clans.Join(SeededClan::Open);
  // Copied while he is still a member, to have a value of its own to compare with: after the kick
  // the view takes the title from ClanTitle(), not from Clan().
  const std::string title = State().Clan()->Title;
  Await(clans.As("1001").KickFromClan(game.playerId, "1001", SeededClan::Open));
  Open();
  EXPECT_EQ(driver.Text("Kicked/Clan"), title);
  // ShowKicker first writes a nick made from the id and puts the real name there when the profile
  // has come. The name is expected here, so the test also fails if the second step is lost.
  EXPECT_EQ(driver.Text("Kicked/Kicker"), State().ProfileCache()->GetCachedPlayer("1001")->Nickname());
}

TEST_F(LandingTest, TheIntroductionAndTheNoteOnMentionsComeOnce) {
  saved = {};
  // Both traces of earlier runs have to go before Begin: the saved state for the introduction, and
  // this preference for the note on mentions.
  engine::The<engine::Preferences>().Delete("mention_showed");
  Begin();
  clans.Validate();
  core->Show();
  driver.WaitFor("Newbie");
  // The introduction waits for openTopDelay, 0.4 seconds by default. It is therefore still due
  // when Newbie appears, and the 0.5 seconds below carry the test past it.
  EXPECT_FALSE(State().ClansIntroduced());
  driver.Wait(0.5f);
  EXPECT_TRUE(State().ClansIntroduced());

  int32_t notes = 0;
  bag += alerts.OnAlertShow().Subscribe([&](auto&) { ++notes; });
  clans.Join(SeededClan::Closed);
  // To apply is not enough for the note. Only the open clan, which takes him in at once, brings
  // it, and the validation that follows must not bring a second one.
  EXPECT_EQ(notes, 0);
  Await(core->LeaveClan());
  clans.Join(SeededClan::Open);
  clans.Validate();
  EXPECT_EQ(notes, 1);
}

TEST_F(LandingTest, TheIntroductionDoesNotCoverAPageHeHasOpenedHimself) {
  saved = {};
  Begin();
  clans.Validate();
  core->Show();
  driver.WaitFor("Newbie");
  // This comes before the delay has run out, so the tween finds HasFragments() true and returns
  // without calling IntroduceClans. The introduction stays due and comes once Escape has taken him
  // back.
  Open(ClanFragmentKind::Support);
  driver.Wait(0.5f);
  EXPECT_FALSE(State().ClansIntroduced());
  driver.Key("Escape");
  driver.WaitForText("Recommended for you");
  EXPECT_TRUE(State().ClansIntroduced());
}

TEST_F(LandingTest, TheClansTabCountsApplicants) {
  Begin();
  clans.Found("Gate", false);
  // In a clan founded with false the guests become applicants, and the founder may accept them, so
  // his tab counts them.
  for (int i = 0; i < 3; ++i) clans.AddMember("Guest");
  Open();
  EXPECT_EQ(driver.Text("MyClanTab/Icon/Mark"), "3");
  // 3 + 7 makes 10, one more than the mark writes as a number, so it turns to "!".
  for (int i = 0; i < 7; ++i) clans.AddMember("Guest");
  clans.Validate();
  EXPECT_EQ(driver.Text("MyClanTab/Icon/Mark"), "!");
}

// He learns of both from the chat, which brings the clan anew.
TEST_F(LandingTest, TheClansTabFollowsThePlayersRole) {
  const std::string leader = "1051";
  Begin();
  clans.Join(SeededClan::Closed);
  // The first promotion only makes the applicant a plain member, who gets no mark although Ann is
  // waiting. The second gives him a role that may accept her, and the mark shows 1; the demotion
  // takes it away again.
  Await(clans.As(leader).PromoteUser(game.playerId, leader, SeededClan::Closed));
  clans.AddMember("Ann");
  clans.Validate();
  Open();
  EXPECT_FALSE(driver.Find("MyClanTab/Icon/Mark"));
  Await(clans.As(leader).PromoteUser(game.playerId, leader, SeededClan::Closed));
  // The change of role was made by another player, so the tab can't follow it until the timeline
  // has been fetched.
  Await(core->GetTimeline(1));
  EXPECT_EQ(driver.Text("MyClanTab/Icon/Mark"), "1");
  Await(clans.As(leader).DemoteUser(game.playerId, leader, SeededClan::Closed));
  Await(core->GetTimeline(1));
  driver.WaitForNo("MyClanTab/Icon/Mark");
}

TEST_F(LandingTest, AKeyboardLiftsThePanelAndTakesThePlaceOfItsCross) {
  Begin();
  clans.Validate();
  Open();
  engine::Object& buttons = Make("clans/landing/close_keyboard");
  engine::The<engine::ui::ScreenKeyboard>().Report(0.4f);
  driver.Wait(0.5f);
  // The keyboard takes 0.4 of a height of 1280, which is 512; less 112, the page has to stand at
  // 400, give or take 1.
  EXPECT_NEAR(driver.Get("ContentRoot/Page").Rect().AnchoredPosition().y, 1280 * 0.4f - 112, 1);
  EXPECT_FALSE(driver.Find("Tools/Close"));
  EXPECT_TRUE(buttons.Child("Fixed")->IsActive());
}

TEST_F(LandingTest, OnItsSideThePlateHasPlacesOrApplicants) {
  applicationSettings.Screen.TargetOrientation = engine::Orientation::LandscapeLeft;
  Begin();
  auto& plate = Make<ClanInfoPlate>("clans/landing/clan_plate");
  EXPECT_TRUE(driver.Sees("ClanPlate/Alone"));
  clans.Found("Gate", false);
  // The plate is made by itself, with no landing page to validate it, so the test does so after
  // each change of the state.
  plate.Validate();
  driver.Wait(1);
  EXPECT_EQ(driver.Text("Member/Name"), "GATE");
  EXPECT_GT(std::stoi(driver.Text("Facts/Place")), 12);
  clans.AddMember("Guest");
  clans.Validate();
  plate.Validate();
  // One applicant is enough to put "+1" where the place was; the two are never there together.
  EXPECT_EQ(driver.Text("Facts/Requests"), "+1");
  EXPECT_FALSE(driver.Find("Facts/Place"));
}

TEST_F(LandingTest, ApplicantsPushThePlateAsideOnceAndLetItBack) {
  AddTemplate("requests", "", R"({"name": "Requests", "rect": "fill", "image": "panel",
    "components": [{"type": "ClanRequestController", "clanInfoRect": "#Info", "backgroundImage": "#",
                    "animationImage": "#Glare", "requestCountText": "#Count", "buttonHorizontalShift": 80}],
    "children": [{"name": "Info", "rect": {"size": [90, 90]}}, {"name": "Glare"}, {"name": "Count", "rect": "fill", "text": {}}]})");
  Begin();
  auto& button = Make<ClanRequestController>("requests");
  // The steps run in this order on one button, and each starts from where the last one ended. A
  // count of 3 without leave to show moves nothing, with leave it shifts by 80, 5 must stay at -80
  // and not go on to -160, and a count below zero counts as none and brings it back to 0.
  const std::tuple<int32_t, bool, float> steps[]{
      {3, false, 0}, {3, true, -80}, {5, true, -80}, {-5, true, 0}};
  for (const auto& [count, canShow, x] : steps) {
    button.SetRequests(count, canShow);
    driver.Wait(1);
    EXPECT_FLOAT_EQ(button.GetObject().Child("Info")->Rect().AnchoredPosition().x, x) << count;
    EXPECT_EQ(button.GetObject().Child("Count")->IsActive(), x != 0) << count;
  }
}

TEST_F(LandingTest, AnArrowLeadsToAMarkedCardThatIsOutOfSight) {
  config.configuration.storePageEnabled = config.configuration.gamesServiceEnabled = true;
  Begin();
  clans.Validate();
  Open();
  EXPECT_EQ(driver.Text("FriendsCard/Mark"), "2");
  EXPECT_FALSE(driver.Find("Cards/Next"));
  // There was no arrow before, because no card out of sight had a mark. With its count at 1 this
  // one has, until the tap brings it into view and the arrow goes.
  driver.Get("LeadersCard").Get<ActivityMark>().SetEventsCount(1);
  driver.Tap("Cards/Next");
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.Sees("LeadersCard"));
  EXPECT_FALSE(driver.Find("Cards/Next"));
  driver.Tap("Cards/Previous");
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.Sees("FriendsCard"));
}

// ---- What lies on the panels ----

TEST_F(LandingTest, AMenuStaysInsideAndCanBeOpenedAgainAtOnce) {
  Begin();
  clans.Validate();
  Open();
  ContextController& context = *Panel().Context();
  std::string chosen;
  Menu::Builder builder(context.Preferences());
  // The menu has to be closed before the action runs, as an action may open something itself;
  // otherwise "too early" ends up in the string.
  builder.AddPlayerMenuItem(
      "77777", [&] { chosen += context.IsOpen() ? "too early" : "profile"; }, true);
  // Eight more entries make the menu too tall to hang down from a height of 700, so it has to be
  // pushed back until its edge lies at 0.
  for (int i = 0; i < 8; ++i) builder.AddKickItem({});
  context.ShowContextMenu(builder.Build(), {100, 700});
  driver.Wait(0.5f);
  const engine::RectTransform& box = driver.Get("ContextMenu/Menu").Rect();
  EXPECT_EQ(box.Pivot(), (Vec2{0, 1}));
  EXPECT_NEAR(box.WorldBounds().y, 0, 1);
  EXPECT_EQ(driver.Text("Menu/Player"), "Player#77777");

  driver.Key("Escape");
  EXPECT_FALSE(context.IsOpen());
  // The builder keeps its entries after Build. Without Reset the player's entry would come back in
  // the second menu.
  builder.Reset();
  builder.AddProfileItem([&] { chosen += context.IsOpen() ? "too early" : "profile"; });
  // Opened with no wait after Escape, so the first menu's closing must not take the second one
  // with it.
  context.ShowContextMenu(builder.Build(), {600, 100});
  driver.Wait(1);
  EXPECT_FALSE(driver.Find("Menu/Player"));
  driver.Tap("Menu/Entry");
  EXPECT_EQ(chosen, "profile");
  // Escape was for the menu alone and must not have closed the page below it.
  EXPECT_TRUE(core->IsClansShowed());
}

TEST_F(LandingTest, ASheetThatIsOpenedWhileItClosesStaysOpen) {
  AddTemplate("sheet", "", R"({"name": "Sheet", "rect": "fill",
    "components": [{"type": "BottomPanelController", "panelRoot": "#Root", "panelContent": "#Root", "contentCanvasGroup": "#Root"}],
    "children": [{"name": "Root", "active": false, "rect": {"anchor": "bottom", "size": [600, 300]}, "group": {}, "image": "panel"}]})");
  Begin();
  auto& sheet = Make<BottomPanelController>("sheet");
  int32_t closings = 0;
  sheet.OpenPanel([&] { ++closings; });
  driver.Wait(0.5f);
  sheet.ClosePanel();
  sheet.ClosePanel();
  driver.Wait(0.1f);
  // Only 0.1 seconds into the closing. The whole second that follows would let a closing that was
  // not stopped run to its end and switch Root off.
  sheet.OpenPanel();
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("Sheet/Root"));
  driver.Key("Escape");
  driver.WaitForNo("Sheet/Root");
  // One call in all: closing twice in a row counts once, and the second opening, which brought no
  // callback, must not use the first one's again.
  EXPECT_EQ(closings, 1);
}

TEST_F(LandingTest, ABlockRollsBetweenItsLeastHeightAndItsContentAlsoAnEmptyOne) {
  AddTemplate("block", "",
              R"({"name": "Block", "rect": {"size": [600, 40]}, "wants": {"min": [0, 40]}, "group": {},
    "components": [{"type": "SimpleContentRolldown", "contentRect": "#Words", "contentRootLayoutElement": "#", "contentCanvasGroup": "#"}],
    "children": [{"name": "Words", "rect": {"size": [600, 200]}}]})");
  Begin();
  engine::Object& block = Make("block");
  // A forced toggle takes effect at once, so only the other kind is given time.
  auto toggle = [&](bool force) {
    block.Get<SimpleContentRolldown>().ToggleRoll(force);
    if (!force) driver.Wait(0.5f);
    return Vec2{block.Get<engine::ui::LayoutElement>().Preferred().y, block.Get<engine::ui::Group>().Alpha()};
  };
  EXPECT_EQ(toggle(false), (Vec2{200, 1}));
  // Shut, the block keeps its least height, 40 of 200, and its alpha is that same share, 0.2.
  const Vec2 shut = toggle(true);
  EXPECT_NEAR(shut.x, 40, 0.01);
  EXPECT_NEAR(shut.y, 0.2, 0.001);
  // Without content the share would be 0 / 0. The height is then 0 both ways, below the least
  // height of 40, and alpha still has to be exactly 1 when open and 0 when shut.
  block.Child("Words")->Rect().SetSize({600, 0});
  EXPECT_EQ(toggle(true), (Vec2{0, 1}));
  EXPECT_EQ(toggle(false), (Vec2{0, 0}));
}

TEST_F(LandingTest, TheLoaderStaysForItsLastRequester) {
  Begin();
  auto& loader = Make<GameCore::LoaderController>("states/shared_loader");
  // Only the addresses matter, as they tell the requesters apart; the values are equal on purpose.
  const int first = 0, second = 0;
  loader.Show(&first), loader.Show(&first), loader.Show(&second);
  // One Hide undoes both of the first one's Shows: requesters are remembered, not counted. The
  // loader stays because the second has not let go.
  loader.Hide(&first);
  EXPECT_TRUE(loader.Showed());
  loader.Hide(&second);
  EXPECT_FALSE(loader.Showed());
  loader.ShowAfterDelay(&first, 0.5f);
  loader.Hide(&second);
  driver.Wait(1);
  EXPECT_FALSE(loader.Showed());
}

TEST_F(LandingTest, APhotoZoomsAtADoubleTapAndClosesAtASwipeOrATap) {
  Begin();
  auto& photo = Make<PhotoController>("clans/widgets/photo");
  const engine::Object& image = *photo.GetObject().Child("Image");
  auto show = [&] { photo.Show(), driver.Wait(0.5f); };
  auto tapTwice = [&] { driver.TapAt({360, 640}), driver.TapAt({360, 640}), driver.Wait(0.6f); };
  // The window grows after the photo has been shown, so the scale that the second double tap
  // returns to is the one that holds for the new size.
  driver.Resize(720, 400);
  show();
  driver.Resize(720, 1280);
  const float fitted = image.Scale().x;
  // A single tap closes the photo, so the wait in tapTwice also proves that neither tap of the
  // pair was taken for one.
  tapTwice();
  EXPECT_TRUE(photo.IsActive());
  EXPECT_FLOAT_EQ(image.Scale().x, 1);
  tapTwice();
  EXPECT_FLOAT_EQ(image.Scale().x, fitted);

  // A drag of 60 is too short to close the photo, and it stays; the next one, of 120, is enough.
  driver.Drag(Vec2{360, 640}, {360, 700});
  driver.Wait(0.6f);
  EXPECT_TRUE(photo.IsActive());
  driver.Drag(Vec2{360, 640}, {360, 760});
  driver.WaitForNo("Photo");
  show();
  driver.TapAt({360, 640});
  driver.WaitForNo("Photo");
}

TEST_F(LandingTest, APerksCardTellsItsLevelAndBonus) {
  Begin();
  const PerkData& feasts = *State().PerksStorage()->PerkCache().FindById(2);
  Make<PerksScreenController>("clans/widgets/perk_card").Show(feasts, {2, 3});
  driver.Wait(0.5f);
  EXPECT_EQ(driver.Text("Ribbon/Title"), "LV 3");
  EXPECT_EQ(driver.Text("Bonus"), "+15");
  // Compared with an empty list rather than by size, so that a failing check prints the faults
  // themselves.
  EXPECT_EQ(driver.Faults(), std::vector<std::string>());
  driver.Tap("Panel/Close");
  driver.WaitForNo("PerkCard");
}

}  // namespace
}  // namespace Tovaru::Clans
