/*
 * Drives the panels, fragments, loaders and toasts through their public calls, the Escape key,
 * taps and drags, then checks the scene and a Diary. The test components and listeners write words
 * into the Diary when they are called, and Take returns and empties it, so one string shows both
 * which callbacks ran and in what order. Templates "a" and "b" hold pages with ids 1 and 2, and
 * the fixture ties them to the kinds Events and Games.
 */
#include "framework/alerts/back_press_feature.h"
#include "framework/ui/panels/panels_controller.h"
#include "framework/ui/panels/screens_feature.h"
#include "framework/ui/testing/screens_testing.h"
#include "framework/ui/toasts/notifications_feature.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Screens {
namespace {

// The ids of different enums must stay apart, because AddFragment removes a fragment with the same
// id as the new one. A game's own enum starts at 27: Own has the value 0.
static_assert(GetFragmentId(PlayerFragmentKind::PlayerEdit) == 9 &&
              GetFragmentId(ClanFragmentKind::ClanTop) == 13);
enum class GameKind : int32_t { Own };
static_assert(GetFragmentId(GameKind::Own) == 27);

struct Diary {
  std::string text;
};
void Note(const std::string& what) { The<Diary>().text += what + " "; }
std::string Take() { return std::exchange(The<Diary>().text, ""); }

struct Page final : Fragment, IDataInjectingFragment {
  int32_t id = 0;
  // When set, the page reports a back press as used, and BackRequest on the stack then leaves it
  // open.
  bool usesBack = false;
  int32_t FragmentId() const override { return id; }
  void OnFocus() override { Note("focus:" + GetObject().Name()); }
  void LostFocus() override { Note("lost:" + GetObject().Name()); }
  bool BackRequest() override { return usesBack; }
  void Inject(const FragmentData& data) override {
    if (data.contains("word")) Note(std::any_cast<std::string>(data.at("word")));
  }

  static void Fields(auto& self, auto& field) {
    Fragment::Fields(self, field);
    field("id", self.id);
  }
};

struct Landing final : CorePanel {
  void Refresh() override { Note("refresh"); }
};
struct Registration final : CorePanelWithOptions<PlayerRegisterPanelOptions> {};

class PanelsTest : public ScreensTest {
 protected:
  PanelsTest() {
    auto& types = The<ComponentTypes>();
    types.Add<Page>("Page");
    types.Add<Landing>("Landing");
    types.Add<Registration>("Registration");
    AddTemplate("a", "fragments/fragment", R"({"name": "A", "components": [{"type": "Page", "id": 1}]})");
    AddTemplate("b", "fragments/fragment", R"({"name": "B", "components": [{"type": "Page", "id": 2}]})");
    AddTemplate("landing", "panels/window", R"({"name": "Landing", "components": [{"type": "Landing"}]})");
    AddTemplate("chat", "panels/window",
                R"({"name": "Chat", "components": [{"type": "PVPArenaLeaguesPanel"}]})");
    AddTemplate("register", "panels/window",
                R"({"name": "Register", "components": [{"type": "Registration"}]})");
    Begin();
    Screens().Catalogue().Add(CoreFragmentKind::Events, "a");
    Screens().Catalogue().Add(ClanFragmentKind::Games, "b");
    bag += Screens().CorePanelsShowStateChanged().Subscribe([](bool on) { Note(on ? "shown" : "unshown"); });
    // Stands in for whatever handles the back key after the panels: "router" in the Diary means
    // that none of them took the press.
    bag += The<BackPress::BackPressFeature>().AddListener([] { return Note("router"), true; });
  }
  void OpenBoth() {
    Screens().OpenFragment(CoreFragmentKind::Events);
    Screens().OpenFragment(ClanFragmentKind::Games);
    driver.Wait(0.3f);
  }
  // Stays true while a closed page is still sliding out, since the panel's object is still there.
  bool HasPanel() const { return !canvas->Child("Core")->Children().empty(); }
  static std::shared_ptr<ExternalFragments> Provider(
      std::vector<ExternalFragments::FragmentWithKey> entries) {
    auto provider = std::make_shared<ExternalFragments>();
    provider->customFragments = std::move(entries);
    return provider;
  }
};

TEST_F(PanelsTest, TheBackKeyClosesPageAfterPageAlsoInAPauseAndThenBelongsToTheRouter) {
  // The game clock is stopped for the whole test, so the slides and the closing of the stack have
  // to run in real time.
  The<Clock>().SetTimeScale(0);
  OpenBoth();
  // The first page sets the shown state, and the second covers A, which loses the focus.
  EXPECT_EQ(Take(), "shown lost:A ");
  driver.Key("Escape");
  EXPECT_EQ(Take(), "focus:A ");
  driver.Key("Escape");  // the first one is still sliding out
  // 0.15 s is short of the 0.21 s that the stack waits before its first check for remaining
  // fragments; the further 0.1 s takes it past that.
  driver.Wait(0.15f);
  EXPECT_TRUE(HasPanel() && Screens().HasOpenedPanels());
  driver.Wait(0.1f);
  EXPECT_FALSE(HasPanel() || Screens().HasOpenedPanels());
  driver.Key("Escape");
  // Closing the last panel clears the shown state, and only the third press finds nothing to close
  // and gets through.
  EXPECT_EQ(Take(), "unshown router ");
}

TEST_F(PanelsTest, TheControlBarGoesBackClosesAllAndSwipes) {
  OpenBoth();
  // B now uses the back press itself, so the tap on Back must not close it.
  driver.Get("B").Get<Page>().usesBack = true;
  driver.Tap("Controls/Page/Back");
  driver.Drag("Grip", {360, 0});  // exactly half
  driver.Wait(0.3f);
  EXPECT_EQ(driver.Get("B/Container").Rect().AnchoredPosition(), Vec2());
  // Two units past the half are enough to close the page, where exactly half let it spring back to
  // its place.
  driver.Drag("Grip", {362, 0});
  driver.Wait(0.3f);
  EXPECT_TRUE(!driver.Find("B") && driver.Find("A"));
  Screens().OpenFragment(ClanFragmentKind::Games);
  driver.Tap("Controls/Page/Close");
  driver.Wait(0.3f);
  EXPECT_FALSE(HasPanel());
}

TEST_F(PanelsTest, AFragmentReplacesTheOneOfItsKindAndSurvivesTheEndOfTheLastOne) {
  OpenBoth();
  // The reference turns empty when its object is destroyed, which tells the replaced B from the
  // new one of the same name.
  const Ref<Object> first = &driver.Get("B");
  Screens().OpenFragment(ClanFragmentKind::Games);
  driver.Wait(0.3f);
  EXPECT_FALSE(first);
  EXPECT_EQ(driver.Get("Stack").Get<FragmentsController>().FragmentsCount(), 2);
  driver.Get("B").Get<Page>().CloseAllRequest();
  // 0.1 s falls within the 0.21 s wait of the closing stack, so the new page arrives just before
  // the switch-off. Show has to cancel that, and the long wait afterwards would reveal a late one.
  driver.Wait(0.1f);
  Screens().OpenFragment(ClanFragmentKind::Games);
  driver.Wait(1);
  EXPECT_TRUE(driver.Sees("B") && driver.Sees("Controls/Page/Back"));
}

TEST_F(PanelsTest, WhatShowsNothingChangesNothing) {
  // This row has a test: it yields an empty plan unless the options ask for opaque controls. The
  // plain call below therefore shows nothing, and the last one in this test does.
  Screens().Catalogue().Add<Page>(CoreFragmentKind::BattlePass, "a", {},
                                  [](auto& options) { return options.OpaqueControls; });
  Screens().OpenCustomFragment("unknown");
  for (auto kind : {CoreFragmentKind::BattlePass, CoreFragmentKind::PVPArena, CoreFragmentKind(77)})
    Screens().OpenFragment(kind);
  Screens().OpenFragment(PlayerFragmentKind::Player);
  Screens().OpenFragment(ClanFragmentKind::League);
  Screens().OpenPlayerInfo("7");
  Screens().OpenClans();
  Screens().OpenGlobalChat();
  Screens().OpenRegistration({});
  Screens().CloseCurrentPanel();
  EXPECT_FALSE(HasPanel());
  EXPECT_EQ(Take(), "");
  Screens().OpenFragment(CoreFragmentKind::BattlePass, FragmentOptions().WithOpaqueControls());
  EXPECT_EQ(driver.Get("Controls/Background").Get<ui::Image>().GetColor().a, 1);
}

TEST_F(PanelsTest, CustomFragmentsComeFromTheFirstProviderAndRespectTheShownState) {
  // The third entry replaces the first, so "page" leads to "b" here. The second has no key and is
  // logged with index 1.
  Screens().ConnectClans({.externalFragments = Provider({{"page", "a"}, {"", "a"}, {"page", "b"}})});
  The<ScreensFeature>().ConnectGame(nullptr, [&](FragmentsSystemFactory& factory) {
    bag += factory.FragmentsSystemBuilding().Subscribe([](FragmentsSystem& system) {
      // Added while the system is built, so it is asked after the clans' provider. Its "page" is
      // never reached, but "own" is known only here.
      system.AddCustomFragmentProvider(Provider({{"page", "a"}, {"own", "a"}}));
    });
  });
  Screens().OpenCustomFragment("own", CustomFragmentOptions().WithData({{"word", std::string("hello")}}));
  // The data is injected before the fragment joins the stack, and the shown state is set after
  // that, hence this order.
  EXPECT_EQ(Take(), "hello shown ");
  EXPECT_TRUE(HasLogged("No key or custom fragment with index = 1"));
  Screens().OpenCustomFragment("page");
  Screens().OpenFragment(CoreFragmentKind::Settings, FragmentOptions().WithAlreadyShownCheckSkip());
  // A page laid over A would have written "lost:A", so the empty Diary shows that neither call
  // opened one.
  EXPECT_EQ(Take(), "");
  Screens().OpenCustomFragment("page", CustomFragmentOptions().WithAlreadyShownCheckSkip());
  EXPECT_NE(driver.Find("B"), nullptr);
}

TEST_F(PanelsTest, ProfilesGetTheirRequestAndOnlySomeCountAsShown) {
  Screens().Catalogue().Add<Page, ShowClanPlayer>(
      "a", [](auto&, auto&, auto& request) { Note("clan:" + request.playerId); });
  Screens().Catalogue().Add<Page, ShowServerPlayer>(
      "b", [](auto&, auto&, auto& request) { Note("server:" + request.playerId); });
  Screens().OpenPlayerInfo("1", nullptr, nullptr);
  // No "shown" follows: this profile opens without setting the shown state.
  EXPECT_EQ(Take(), "clan:1 ");
  Screens().OpenPlayerInfo("2");
  // "lost:A" proves that the first profile was still open below. The injection writes first, then
  // the covered page, then the shown state.
  EXPECT_EQ(Take(), "server:2 lost:A shown ");
}

TEST_F(PanelsTest, AHiddenRootKeepsItsPagesAndLeavesTheKeyAlone) {
  OpenBoth();
  // Two tokens hold the root hidden at once, so ending one of them must not bring it back.
  Subscription hidden = Screens().HideFragments(), alsoHidden = Screens().HideFragments();
  driver.Wait(0.3f);
  Take();
  hidden.End();
  driver.Key("Escape");
  EXPECT_EQ(Take(), "router ");
  // Opening a fragment shows the root at once, even though the second token has not ended yet.
  Screens().OpenFragment(ClanFragmentKind::Games, FragmentOptions().WithAlreadyShownCheckSkip());
  driver.Wait(0.3f);
  EXPECT_TRUE(driver.Sees("B"));
  hidden = Screens().HideFragments();
  driver.Wait(0.3f);
  EXPECT_FALSE(driver.Sees("B"));
  alsoHidden.End();
  hidden.End();
  // A token that ends immediately must leave the root visible: coming back has to win over the
  // fade-out that has only just begun.
  Screens().HideFragments().End();
  driver.Wait(0.3f);
  EXPECT_TRUE(driver.Sees("B"));
}

TEST_F(PanelsTest, APanelSwallowsTheKeyWhileItAppears) {
  Screens().OpenPVPArenaLeaguesPanel();
  // Pressed while the panel is still appearing, the key neither closes it nor reaches the router;
  // the empty Diary at the end confirms the latter.
  driver.Key("Escape");
  driver.Wait(0.5f);
  EXPECT_TRUE(driver.Sees("Leagues/ContentRoot/Panel"));
  driver.Key("Escape");
  driver.Wait(0.25f);
  EXPECT_FALSE(HasPanel());
  Screens().OpenPVPArenaLeaguesPanel();
  // Closed right after it was opened, the panel is gone without any wait.
  Screens().CloseCurrentPanel();
  EXPECT_FALSE(HasPanel());
  EXPECT_EQ(Take(), "");
}

TEST_F(PanelsTest, TheClansAskForARegistrationAndThenStackTheirPanels) {
  bool isRegistered = false;
  // The flag is captured by reference, so the test can register the player later without
  // connecting again.
  Screens().ConnectPlayers({.isRegistered = [&] { return isRegistered; }, .registerPanel = "register"});
  Screens().ConnectClans({.isRegistered = [&] { return isRegistered; },
                          .landingPanel = "landing",
                          .globalChatPanel = "chat",
                          .injectPanel = [](CorePanel& panel) { Note(panel.GetObject().Name()); }});
  bag += Screens().ClansShowStateChanged().Subscribe([](bool on) { Note(on ? "in" : "out"); });
  // The player is not registered yet, so the registration panel appears under Core instead of the
  // clans.
  Screens().OpenClans();
  const Block<> registered =
      driver.Get("Core/Register").Get<Registration>().Options().RegistrationSuccessHandler;
  // Called while the flag is still false, the success handler must not open anything, which the
  // empty Diary shows. It is called again once the flag is true.
  registered();
  EXPECT_EQ(Take(), "");
  isRegistered = true;
  registered();
  Screens().CloseCurrentPanel();
  Screens().OpenRegistration({});
  EXPECT_FALSE(HasPanel());
  Screens().OpenClans();
  Screens().OpenGlobalChat();
  // The panel names come from injectPanel, "in" from the clans' shown state and "refresh" from the
  // landing panel.
  EXPECT_EQ(Take(), "Landing in refresh Chat ");
  // Closing the chat uncovers the landing panel, which is refreshed; closing the clans then clears
  // their shown state and writes "out".
  Screens().CloseAllBesides<Landing>();
  driver.Wait(0.3f);
  Screens().CloseClans();
  driver.Wait(0.3f);
  EXPECT_EQ(Take(), "refresh out ");
}

TEST_F(PanelsTest, ARegistrationThatCannotBeShownCountsAsCancelled) {
  // No registration panel is connected here, so the operation has to finish with false instead of
  // waiting for an answer.
  EXPECT_FALSE(The<IScreens>().OpenRegistration().Result());
}

TEST_F(PanelsTest, APageShowsOneLoaderAndOneErrorAtATime) {
  Screens().OpenFragment(CoreFragmentKind::Events);
  Take();
  Page& page = driver.Get("A").Get<Page>();
  page.ShowLoader({.title = "First", .onAnimationEnded = [] { Note("seen"); }});
  // The page is already among the loader's requesters, so this request is ignored and the title
  // stays "First".
  page.ShowLoader({.title = "Second"});
  driver.Wait(0.3f);
  EXPECT_EQ(driver.Text("Loader"), "First");
  page.HideLoader();
  page.ShowError([] { Note("first"); });
  page.ShowError([] { Note("second"); });
  driver.WaitForText("Something went wrong");
  driver.Tap("Retry");
  // The tap has already emptied the stored callback, so this second click, while the cover fades,
  // calls nothing and "first" is written once.
  driver.Get("Retry").Get<ui::Button>().Click();
  driver.Wait(0.3f);
  EXPECT_EQ(Take(), "seen first ");
  EXPECT_FALSE(driver.Find("Loader") || driver.Find("Error"));
}

TEST_F(PanelsTest, ALongPageOffersTheWayBackToItsTop) {
  Screens().OpenSettings();
  driver.Wait(0.3f);
  // Makes the content long enough to scroll. The button must stay out of sight until the page has
  // actually been scrolled down.
  driver.Get("Rows/Player").Rect().SetSize({672, 2000});
  EXPECT_FALSE(driver.Sees("ToTop"));
  driver.Step();
  driver.Wheel("Scroll", -4);
  driver.Wait(0.5f);
  driver.Tap("ToTop");
  driver.Wait(0.6f);
  EXPECT_NEAR(driver.Get("Rows").Rect().AnchoredPosition().y, 0, 0.1);
  // The way back to the top must leave the scroll view enabled, so that the player can scroll
  // again.
  EXPECT_TRUE(driver.Get("Scroll").Get<ui::ScrollView>().IsEnabled());
  EXPECT_FALSE(driver.Sees("ToTop"));
}

TEST_F(PanelsTest, ToastsComeOneAfterAnotherAndRepeatsAreMerged) {
  const auto& queue = The<Notifications::NotificationsFeature>().Queue();
  The<Clock>().SetTimeScale(0);
  ShowToast(NotificationType::Positive, "<b>One");
  for (auto type : {NotificationType::Warning, NotificationType::Warning, NotificationType::Information})
    ShowToast(type, "Two");
  // Four calls leave three toasts: the two equal warnings merge, while the same text with another
  // type stays separate.
  EXPECT_EQ(queue.size(), 3u);
  driver.Wait(1.9f);
  EXPECT_TRUE(driver.SeesText("<b>One"));
  driver.Wait(0.9f);
  EXPECT_TRUE(driver.SeesText("Two"));
  // 2.8 s in, the warning is up and the information still waits behind it, so the icon tells the
  // two toasts with the same text apart.
  EXPECT_EQ(driver.Get("Toast/Background/IconPlace/Icon").Get<ui::Image>().GetSprite()->name,
            "icons/warning");
  driver.Wait(3.5f);
  ASSERT_EQ(queue.size(), 1u);
  ShowToast(NotificationType::Information, "Two");  // it leaves at once, and comes anew
  // The repeat is still visible after 2 s and gone after 2.8 s with the queue empty, so it was
  // shown once more and not twice.
  driver.Wait(2);
  EXPECT_TRUE(driver.SeesText("Two"));
  driver.Wait(0.8f);
  EXPECT_TRUE(queue.empty() && !driver.SeesText("Two"));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Screens
