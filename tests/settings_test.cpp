/*
 * Plays through the settings as a player would: switches, language, the way out of the game, the
 * notice about saving and the connection to the cloud. Each test starts a game of its own and
 * waits for home or for the end of loading before it touches anything. State is checked through
 * the features, and what the player reads through the driver.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "app/testing/played_game.h"
#include "engine/audio/mixer.h"
#include "engine/platform/games_service.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/settings/languages_fragment.h"
#include "framework/ui/settings/settings_feature.h"

using engine::The;

namespace app {
namespace {

float MusicLevel() { return *The<engine::audio::Mixer>().Level("MusicVolume"); }

TEST(Settings, AllSwitchesAreOnForANewPlayer) {
  using namespace Tovaru::GameCore;
  PlayedGame game;
  game.driver->WaitForNo("Root/Start");
  // Compares the whole save, so a switch added to the settings has to be added here too.
  EXPECT_EQ(The<Features::Settings::SettingsFeature>().GenerateSaveData(),
            engine::Json::Parse(R"({"ssfx":true,"smsc":true,"svibr":true})"));
}

TEST(Settings, MusicAndLanguageChangeAtOnceAndSurviveARestart) {
  PlayedGame game;  // without a nickname of his own
  game.WaitForHome();
  // Kept before anything is touched, so that the end of the test can ask for exactly this level
  // again.
  const float loud = MusicLevel();
  game.driver->Tap("SettingsButton");
  game.driver->Tap("MusicSwitch");
  EXPECT_EQ(MusicLevel(), engine::audio::Mixer::kSilence);
  game.driver->Tap("OpenLanguagesPanel");
  game.driver->Tap("ru/Button");
  game.driver->Tap("SelectButton");
  game.driver->Key("Escape");
  // The texts are awaited without a restart: the open settings and the page behind them both have
  // to change language.
  game.driver->WaitForText("Настройки");
  game.driver->WaitForText("ИГРОК");
  game.driver->Key("Escape");
  game.driver->WaitForNo("Settings");

  game.Restart();
  game.WaitForHome();
  // Checked before the settings are opened, so the silence has to come from the save and not from
  // the panel.
  EXPECT_EQ(MusicLevel(), engine::audio::Mixer::kSilence);
  game.driver->Tap("SettingsButton");
  game.driver->WaitForText("Музыка");
  game.driver->Tap("MusicSwitch");
  EXPECT_EQ(MusicLevel(), loud);
}

TEST(Settings, LeadOutOfTheGameWhereverTheyWereOpened) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  for (const char* page : {"Home", "Heroes", "Castle"}) {
    // The game starts on Home, so only the other pages need their tab. The string_view makes this
    // compare the letters rather than two pointers.
    if (page != std::string_view("Home")) game.driver->Tap(std::string(page) + "Tab");
    game.driver->WaitFor(std::string(page) + "/Page");
    game.driver->Wait(1);
    game.driver->Tap(std::string(page) + "/Page/SettingsButton");
    game.driver->WaitFor("Settings");
    game.driver->ScrollTo("ActionButton");
    game.driver->TapText("EXIT GAME");
    game.driver->WaitForText("LEAVING ALREADY?");
    // The first Escape closes only the question and the second the settings, so the next page
    // starts with nothing open.
    game.driver->Key("Escape");
    game.driver->WaitForNoText("LEAVING ALREADY?");
    game.driver->Key("Escape");
    game.driver->WaitForNo("Settings");
  }
}

TEST(Settings, DoNotCallProgressSafeWhileTheGameCannotSave) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  const auto save = [&] {
    The<Tovaru::GameCore::ISaving>().SaveNow();
    // Gives the outcome of the save a second to reach the screen.
    game.driver->Wait(1);
  };
  const std::string inTheWay = game.folder.Path("main.state.backup");
  game.driver->Tap("SettingsButton");
  game.driver->WaitForText("Your progress is safe");
  // A folder with the name of the backup file keeps the game from writing that file.
  std::filesystem::create_directory(inTheWay);  // as good as a full disk
  save();
  // The failed save brings up an alert, which has to be answered before the settings can be read.
  game.driver->Tap("Alert/Panel/Answers/Accept");
  game.driver->WaitForText("The game cannot save");
  EXPECT_FALSE(game.driver->SeesText("Your progress is safe") || game.driver->Sees("ConnectButton"));
  // The folder is still empty, so remove can delete it, and the next save finds its way free.
  std::filesystem::remove(inTheWay);
  save();
  game.driver->WaitForText("Your progress is safe");
}

TEST(Settings, EveryLanguageHasItsName) {
  using namespace Tovaru::GameCore;
  PlayedGame game;
  game.driver->WaitForNo("Root/Start");
  const auto& texts = The<Features::Localization::LocalizationFeature>();
  for (const auto& language : texts.LanguagesContainer().languages) {
    const std::string key = Features::Settings::LanguageKey(language.languageCode);
    // EXPECT lets the loop go on, so one run names every language without a name.
    EXPECT_TRUE(texts.HasTranslation(key)) << key;
  }
}

TEST(Settings, TheCloudCanBeConnectedLater) {
  using engine::GamesService;
  // Runs before the start, so the game already meets a signed-out player whose sign-in is
  // cancelled.
  auto refuse = [] {
    The<GamesService>().SignOut();
    The<GamesService>().RefuseSignIn(GamesService::kCancelled);
  };
  PlayedGame game({.player = TestPlayer::PastTutorial, .beforeStart = refuse});
  game.WaitForHome();
  game.driver->Tap("SettingsButton");
  // The first attempt is made while sign-in is still refused, and the button has to be there for a
  // second one.
  game.driver->Tap("ConnectButton");
  game.driver->Wait(1);
  The<GamesService>().RefuseSignIn("");
  game.driver->Tap("ConnectButton");
  game.driver->WaitFor("SavedPanel");
}

}  // namespace
}  // namespace app
