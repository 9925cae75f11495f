#include <gtest/gtest.h>

#include "app/testing/played_game.h"
#include "engine/audio/mixer.h"
#include "framework/core/tqgc.h"
#include "framework/ui/settings/settings_feature.h"

namespace app {
namespace {

float MusicLevel() { return *engine::The<engine::audio::Mixer>().Level("MusicVolume"); }

TEST(Settings, AllSwitchesAreOnForANewPlayer) {
  using namespace Tovaru::GameCore;
  PlayedGame game;
  game.driver->WaitForNo("Root/Start");
  EXPECT_EQ(TQGC::GetFeature<Features::Settings::SettingsFeature>()->GenerateSaveData(),
            engine::Json::Parse(R"({"ssfx":true,"smsc":true,"svibr":true})"));
}

TEST(Settings, MusicAndLanguageChangeAtOnceAndSurviveARestart) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  const float loud = MusicLevel();
  game.driver->Tap("SettingsButton");
  game.driver->Tap("MusicSwitch");
  EXPECT_EQ(MusicLevel(), engine::audio::Mixer::kSilence);
  game.driver->Tap("OpenLanguagesPanel");
  game.driver->Tap("ru/Button");
  game.driver->Tap("SelectButton");
  game.driver->Key("Escape");
  game.driver->WaitForText("Настройки");
  game.driver->WaitForText("ИГРОК");
  game.driver->Key("Escape");
  game.driver->WaitForNo("Settings");

  game.Restart();
  game.WaitForHome();
  EXPECT_EQ(MusicLevel(), engine::audio::Mixer::kSilence);
  game.driver->Tap("SettingsButton");
  game.driver->WaitForText("Музыка");
  game.driver->Tap("MusicSwitch");
  EXPECT_EQ(MusicLevel(), loud);
}

}  // namespace
}  // namespace app
