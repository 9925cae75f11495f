/*
 * Drives the settings page, the languages page, the coupon panel and the row of other games, with
 * fakes for the server, the list of games, the debug screen and the links. The fixture adds the
 * fakes while it is built, so they are in place before a test calls Begin; only the scaler's test
 * does without that call. The driver taps and types as a player would, and the checks read what is
 * shown or what the fakes have noted. A request for a code stays open until the test completes its
 * answer.
 */
#include "engine/platform/clipboard.h"
#include "framework/core/backend.h"
#include "framework/device/vibration_feature.h"
#include "framework/ui/panels/screens_feature.h"
#include "framework/ui/settings/coupon_panel.h"
#include "framework/ui/settings/game_buttons.h"
#include "framework/ui/settings/languages_fragment.h"
#include "framework/ui/settings/settings_feature.h"
#include "framework/ui/testing/alerts_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Settings {
namespace {

using Screens::CoreFragmentKind;

struct FakeBackend final : FakeFeature<IBackend, IPromoCodes> {
  FakeBackend() : FakeFeature(FeatureDependencyType::PELX) {}
  std::string CurrentLocale() const override { return "us"; }
  bool NeedForceUpdate() const override { return false; }
  bool RatingEnabled() const override { return true; }
  int64_t DayXTimestamp() const override { return 0; }
  bool CanRequestCodes() const override { return hasStarted; }
  DataValidationType ValidateCodeOrLink(const std::string& text) const override {
    // "link/GIFT1" is a link, "GIFT1" and the bare "GIFT" are codes, and "my password" is neither.
    return text.starts_with("link/")  ? DataValidationType::Link
           : text.starts_with("GIFT") ? DataValidationType::Code
                                      : DataValidationType::None;
  }
  // Cuts off the five characters of "link/", so "link/GIFT1" gives "GIFT1". Text shorter than that
  // would throw, so it has to be recognised as a link first.
  std::string ParseCodeFromLink(const std::string& link) const override { return link.substr(5); }
  engine::Task<AsyncResult> RequestCode(std::string code) override {
    sent.push_back(std::move(code));
    // Each request gets a fresh completion, so the answer to an earlier one cannot settle it.
    return (answer = {}).Wait();
  }
  bool hasStarted = true;
  std::vector<std::string> sent;
  engine::Completion<AsyncResult> answer;
};

struct FakeGames final : FakeFeature<IGameBanners> {
  FakeGames() : FakeFeature(FeatureDependencyType::TQGames) {}
  bool DataLoaded() const override { return count > 0; }
  bool TryCountLeft() const override { return mayTry; }
  Subscription OnBannersLoaded(Block<> handler) override { return loaded.Subscribe(handler); }
  int32_t BannersCount() const override { return count; }
  GameBanner Banner(int32_t index) const override {
    // The outer spaces and the tag are there for the row's test, which sees what becomes of them
    // in the title.
    return {Format(" <b>Game {0} ", index), Format("game{0}", index)};
  }
  bool IsSeen(int32_t) const override { return false; }
  void MarkSeen(int32_t) override {}
  Task<Asset<Sprite>> LoadBanner(int32_t index) override {
    return AddressableSprites::AddressableSprite(index == 1 ? "" : "archer").LoadAsync();
  }
  // Also decides DataLoaded: at 0 the list counts as not loaded yet.
  int32_t count = 0;
  bool mayTry = true;
  EventSource<> loaded;
};

struct FakeDebug final : FakeFeature<IDebugScreen> {
  FakeDebug() : FakeFeature(FeatureDependencyType::DebugMode) {}
  bool CanOpenDebugScreen() const override { return allows; }
  bool allows = false;
};

class SettingsTest : public ScreensTest {
 protected:
  void OpenSettings(const Screens::SettingsFragmentOptions& options = {}) {
    Screens().OpenSettings(options);
    driver.Wait(0.3f);
  }
  void Close() {
    driver.Key("Escape");
    driver.Wait(0.3f);
  }
  // The clipboard has to be filled first, because the panel takes a code from it while opening.
  void OpenCoupon(const std::string& clipboard) {
    The<Clipboard>().SetText(clipboard);
    Screens().OpenCouponPanel();
    driver.Wait(0.3f);
  }
  ui::InputField& Entry() { return driver.Get("Entry/Input").Get<ui::InputField>(); }
  bool ShowsError() { return driver.SeesText("This code did not work"); }

  FakeBackend& backend = Add<FakeBackend>();
  FakeGames& games = Add<FakeGames>();
  FakeDebug& debug = Add<FakeDebug>();
  // Takes the place of the links in the context, so addresses are noted and not followed.
  NotedLinks& links = static_cast<NotedLinks&>(context.Put<Links>(std::make_unique<NotedLinks>()));
};

TEST_F(SettingsTest, TheSwitchesComeBackFromTheSave) {
  Begin();
  auto& settings = The<SettingsFeature>();
  // A reference and not a copy, so the checks below see the feature's present value.
  const bool& vibrates = The<Vibration::VibrationFeature>().Enable;
  int told = 0;
  bag += settings.OnSfxChanged().Subscribe([&](bool) { ++told; });
  settings.SaveNotFound();
  EXPECT_EQ(settings.GenerateSaveData(), Json::Parse(R"({"ssfx":true,"smsc":true,"svibr":true})"));
  settings.PrepareFromSave(Json::Parse(R"({"smsc":true})"));
  EXPECT_EQ(settings.GenerateSaveData(), Json::Parse(R"({"ssfx":false,"smsc":true,"svibr":false})"));
  // The read above changed only the switches, so the feature's Enable is still true from
  // SaveNotFound, and the empty section brings vibration back from there.
  settings.PrepareFromSave(Json());
  EXPECT_TRUE(settings.VibrationEnabled() && vibrates);
  OpenSettings();
  EXPECT_EQ(told, 0);
  driver.Tap("SfxSwitch");
  driver.Tap("VibrationSwitch");
  // The tap has already turned the sound on, so this sets the same value once more. It still
  // raises the event, which makes two.
  settings.SetSfxEnabled(true);
  EXPECT_EQ(told, 2);
  EXPECT_FALSE(settings.VibrationEnabled() || vibrates);
}

TEST_F(SettingsTest, ShowsThePlayerAndLeadsToSupport) {
  // With no nickname the page has to build a name from the default one and the id.
  game.nickname = "";
  game.playerId = "12345";
  Begin();
  OpenSettings();
  EXPECT_TRUE(driver.SeesText("PLAYER#12345") && driver.SeesText("ID: 12345"));
  // Neither is shown: the player is not registered, and no options were given.
  EXPECT_FALSE(driver.Find("ProfileEdit") || driver.Find("ActionButton"));
  for (const char* button : {"MailButton", "SocialPageButton", "CommunityChatButton", "StoreButton"})
    driver.Tap(button);
  using testing::HasSubstr;
  // The links come in the order of the taps, and the mail holds the player's id.
  EXPECT_THAT(links.opened,
              testing::ElementsAre(testing::AllOf(HasSubstr("mailto:support"), HasSubstr("12345")),
                                   HasSubstr("social."), HasSubstr("chat."), HasSubstr("/dev")));
}

TEST_F(SettingsTest, TheActionButtonShowsItsIconOrItsText) {
  Begin();
  int taps = 0;
  Screens::SettingsFragmentOptions options;
  options.ActionButtonLocalisationKey = "TQGC_COUPON_APPLY";
  options.ActionInvocationHandler = [&] { ++taps; };
  OpenSettings(options);
  driver.TapText("APPLY");
  Close();
  // The text's key stays in the options, so this also shows that the icon wins over a text.
  options.ActionButtonIcon = The<Assets<Sprite>>().LoadNow("coin");
  OpenSettings(options);
  EXPECT_FALSE(driver.SeesText("APPLY"));
  driver.Tap("ActionButtonImage");
  // One tap on the text and one on the icon, both reaching the same handler.
  EXPECT_EQ(taps, 2);
}

TEST_F(SettingsTest, ThreeQuickTapsOpenTheDebugScreenWhereItIsAllowed) {
  Begin();
  // Puts the languages template under the DebugMode kind, so finding "Languages" tells that the
  // debug screen was opened.
  Screens().Catalogue().Add(CoreFragmentKind::DebugMode, "settings/languages");
  OpenSettings();
  auto opensAfter = [&](std::initializer_list<double> pauses) {
    for (double pause : pauses) {
      The<WallClock>().Advance(pause);
      driver.Get("VersionText").Get<ui::Button>().Click();
    }
    return driver.Find("Languages") != nullptr;
  };
  // Three taps are enough in number, but the debug screen refuses; the count is back at 0
  // afterwards.
  EXPECT_FALSE(opensAfter({0, 0, 0}));
  debug.allows = true;
  // These pauses count 1, 2, 1, 2, as two seconds break the run. The single tap after them, one
  // second later, makes 3.
  EXPECT_FALSE(opensAfter({0, 1, 2, 1}));
  EXPECT_TRUE(opensAfter({1}));
}

TEST_F(SettingsTest, OpeningAndClosingHoldsOnToNothing) {
  Begin();
  OpenSettings();
  Close();
  // Counted after one opening and closing, so what the first use loads and keeps is not held
  // against the page; only growth over the next five would fail.
  const size_t sprites = The<Assets<Sprite>>().CountLoaded(),
               templates = The<Assets<Template>>().CountLoaded();
  for (int i = 0; i < 5; ++i) OpenSettings(), Close();
  EXPECT_EQ(The<Assets<Sprite>>().CountLoaded(), sprites);
  EXPECT_EQ(The<Assets<Template>>().CountLoaded(), templates);
  EXPECT_FALSE(Screens().HasOpenedPanels());
}

TEST_F(SettingsTest, ALanguageIsChosenOnlyWhenItIsConfirmed) {
  Begin();
  // This task lasts until the page is closed, not until a language is chosen, as the last checks
  // show.
  const Task<> choosing = The<IScreens>().OpenLanguages();
  for (const auto& language : The<Localization::LocalizationFeature>().LanguagesContainer().languages)
    driver.WaitForText(Translate(LanguageKey(language.languageCode)));
  driver.Tap("en/Button");
  driver.Tap("ru/Button");
  EXPECT_TRUE(driver.Find("ru/SelectBgContainer") && !driver.Find("en/SelectBgContainer"));
  // A tap on the blocker drops the choice: the select button goes, and English, still the language
  // in use, keeps its mark.
  driver.Tap("InputBlockerButton");
  EXPECT_TRUE(!driver.Find("SelectButton") && driver.Find("en/SelectMarkObject"));
  driver.Tap("ru/Button");
  EXPECT_EQ(driver.Center("SelectButton"), driver.Center("ru"));
  driver.Tap("SelectButton");
  // The texts and the mark have changed while the page is still open.
  EXPECT_TRUE(driver.SeesText("Язык") && driver.Find("ru/SelectMarkObject") &&
              !driver.Find("en/SelectMarkObject"));
  EXPECT_FALSE(choosing.IsDone());
  driver.Tap("Controls/Page/Back");
  EXPECT_TRUE(choosing.IsDone());
}

TEST_F(SettingsTest, ALinkInTheClipboardIsSentOnceAsItsCode) {
  Begin();
  OpenSettings();
  // The line break at the end must not become part of the code that is sent.
  The<Clipboard>().SetText("link/GIFT1\n");
  driver.Tap("CouponButton");
  driver.Type("link/GIFT1");  // once more, by hand
  driver.Tap("ApplyButton");
  // Comes while the first request is still unanswered, so it must not send the code again.
  driver.Tap("ApplyButton");
  EXPECT_EQ(backend.sent, std::vector<std::string>{"GIFT1"});
  backend.answer.Complete(4, ErrorMessage());
  EXPECT_TRUE(ShowsError());
  // Typing clears the error, and Return then sends as the button does, which makes the second
  // request.
  driver.Type("Entry/Input", "2");
  EXPECT_FALSE(ShowsError());
  driver.Key("Return");
  EXPECT_EQ(backend.sent.size(), 2u);
  // Completing without a code means success: the coupon panel closes and the settings are seen
  // again.
  backend.answer.Complete();
  driver.Wait(0.3f);
  EXPECT_TRUE(!driver.Find("Coupon") && driver.Sees("Settings"));

  OpenCoupon("GIFT2");
  driver.Tap("ApplyButton");
  Screens().CloseCurrentPanel();
  driver.Wait(0.3f);
  EXPECT_FALSE(driver.Find("Coupon"));
  backend.answer.Complete(4, ErrorMessage());  // a late answer touches nothing
}

TEST_F(SettingsTest, WhatCannotBeACodeIsNeverSent) {
  Begin();
  // Text that cannot be a code is passed over silently when the panel opens. Asking for the same
  // text with the buffer button does show the error.
  OpenCoupon("my password");
  EXPECT_TRUE(Entry().Text().empty() && !ShowsError());
  driver.Tap("BufferButton");
  EXPECT_TRUE(ShowsError());
  driver.Tap("ApplyButton");
  backend.hasStarted = false;
  // This would pass as a code, so it is hasStarted alone that stops it here; the entry has to stay
  // usable.
  Entry().SetText("GIFT");
  driver.Tap("ApplyButton");
  EXPECT_TRUE(ShowsError() && Entry().IsInteractable());
  EXPECT_TRUE(backend.sent.empty());
}

TEST_F(SettingsTest, ACodeIsNotCalledWrongForWantOfAConnectionOrADisk) {
  Begin();
  OpenCoupon("GIFT");
  // Code 0 brings the words about the connection, kNotSaved those about saving, and 4 those about
  // a wrong code. The panel stays open after each failure, so the same entry can be sent three
  // times.
  for (const auto& [code, reason] : {std::pair(0, "Check your connection"),
                                     {IPromoCodes::kNotSaved, "The game cannot save"},
                                     {4, "This code did not work"}}) {
    driver.Tap("ApplyButton");
    backend.answer.Complete(code, ErrorMessage());
    EXPECT_TRUE(driver.SeesText(reason)) << code;
  }
}

TEST_F(SettingsTest, TheEntryRisesOnlyWithARealKeyboard) {
  Begin();
  OpenCoupon("");
  RectTransform& panel = driver.Get("Coupon/ContentRoot/Panel").Rect();
  // With no keyboard reported, leaving the entry keeps the apply button in view. After one has
  // been reported and has gone, the last check expects the button out of view.
  Entry().Leave();
  driver.Wait(0.4f);
  EXPECT_TRUE(driver.Sees("ApplyButton"));
  // Gives the panel a known size before the rise of 200 is checked.
  panel.SetSize({624, 500});
  The<ui::ScreenKeyboard>().Report(0.4f);
  driver.Wait(0.4f);
  EXPECT_FLOAT_EQ(panel.AnchoredPosition().y, 200);
  The<ui::ScreenKeyboard>().Report(0);
  driver.Wait(0.4f);
  EXPECT_EQ(panel.AnchoredPosition().y, 0);
  EXPECT_FALSE(driver.Sees("ApplyButton"));
}

TEST_F(SettingsTest, InLandscapeThePaddingMakesRoomAndButtonsAreSmaller) {
  // Takes the coupon template and adds a row layout and a keyboard offset of 172. It is opened as
  // the global chat panel, whose template can be named in the call below.
  AddTemplate("wide", "settings/coupon",
              R"({"row": {}, "rect": {"size": [720, 1000]}, "components": [{"type": "CouponPanel",
    "couponFieldRoot": "#ContentRoot/Panel", "keyboardOffset": 172, "couponContainerGroup": "#",
    "errorInputView": "#ContentRoot/Panel/Entry", "inputField": "#ContentRoot/Panel/Entry/Input"}]})");
  Begin({.Screen = {Orientation::LandscapeLeft}});
  Screens().ConnectClans({.globalChatPanel = "wide"});
  Screens().OpenGlobalChat();
  // Made after Begin, so the screen is already in landscape when these two are built.
  Object& download = Make("settings/game_download_button");
  Object& icon = Make("settings/game_button");
  driver.Wait(0.3f);
  The<ui::ScreenKeyboard>().Report(0.4f);
  driver.Wait(0.4f);
  EXPECT_EQ(driver.Get("Coupon").Get<ui::LayoutGroup>().GetPadding().bottom, 280);
  EXPECT_FLOAT_EQ(driver.Get("Coupon/ContentRoot/Panel").Rect().AnchoredPosition().y, 200);
  EXPECT_EQ(driver.Get("ActivateButtonContainer").Rect().AnchoredPosition().y, 0);
  EXPECT_EQ(download.Rect().Size().y, 148);
  EXPECT_EQ(icon.Child("Picture")->Rect().Size().x, 112);
}

TEST_F(SettingsTest, OtherGamesTakeThePlacesThatWaitedForThem) {
  Begin();
  // The row shows at least three places: five games fill five, two leave one of three empty, and
  // none leaves all three empty.
  for (auto [count, expected] : {std::pair(5, "0 1 2 3 4 "), {2, "0 1 - "}, {0, "- - - "}}) {
    games.count = 0;
    Object& row = Make("settings/games_row");
    driver.Step(2);
    // The row was made while the count was 0, so the games arrive late, by the event. With no
    // games no event comes, and mayTry being false has to be enough to make the loader go.
    games.count = count;
    games.mayTry = count > 0;
    if (count > 0) games.loaded.Raise();
    driver.Wait(0.3f);
    std::string shown;
    links.opened.clear();
    for (const auto& view : row.Child("Strip/Buttons")->Children()) {
      const std::string& title = view->Child("Title")->Get<ui::Label>().Text();
      // The title of game 0 reads "<B>GAME 0", trimmed and in capitals, so taking off its start
      // leaves the number.
      shown += title.empty() ? "- " : Replace(title, "<B>GAME ", "") + " ";
      view->Get<ui::Button>().Click();
    }
    EXPECT_EQ(shown, expected);
    // Each place is clicked, but an empty one opens nothing: three clicks with two games give two
    // links.
    EXPECT_EQ(links.opened.size(), size_t(count));
    EXPECT_EQ(driver.Find("Loader"), nullptr);
    row.Destroy();
  }
}

TEST_F(SettingsTest, TheScalerTakesTheLargestScaleThatTheWidthAllows) {
  // A width of 1200 is above both targets and takes 1.5; 1000 is above 720 only and takes 1.2; 720
  // merely equals the lower target and stays at 1.
  for (auto [width, scale] : {std::pair(1200.0f, 1.5f), {1000, 1.2f}, {720, 1}}) {
    AddTemplate("scaled", "", R"({"rect": {}, "components": [{"type": "GamesContentScaler",
      "scales": [{"targetWidth": 1080, "scale": 1.5}, {"targetWidth": 720, "scale": 1.2}]}]})");
    Object& row = Make("scaled");
    row.Rect().SetSize({width, 100});
    driver.Step(3);
    EXPECT_EQ(row.Scale().x, scale);
  }
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Settings
