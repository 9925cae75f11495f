/*
 * Checks music, sounds and mixer together, with clips made in memory and time moved on by Wait and
 * Step. The fixture counts the loads of each name, and Heard lists the playing music with its
 * volumes, so tests compare what a player would hear. Settings that must hold from the start are
 * changed before Begin, which builds the sound objects.
 */
#include "game/sound/game_sound.h"

#include "foundation/base/di.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::Game {
namespace {

using engine::The;
using engine::audio::Clip;

class SoundTest : public GameCore::FeatureTest {
 protected:
  SoundTest() {
    The<DInjector>().CreateCompositionRoot(DITag::core);
    DeclareFXConfig();
    config = engine::Read<FXConfig>(engine::Json::Parse(R"({ "defaultMusicKey": "a", "presets": [
      { "type": "MusicPreset", "id": "a", "asset": "a", "volume": 0.8 },
      { "type": "MusicPreset", "id": "b", "asset": "b" },
      { "type": "MusicPreset", "id": "c", "asset": "c" },
      { "type": "SFXPreset", "id": "tap", "asset": "tap" },
      { "type": "SFXPreset", "id": "lost", "asset": "lost" }] })"));
    auto load = [this](const std::string& name) {
      if (name == "lost") throw std::runtime_error("No such sound");
      ++loads[name];
      // Half a second of frames: a tap ends well within Wait(1), while the others loop and stay
      // audible.
      return std::make_shared<Clip>(
          Clip{.name = name, .frames = std::vector<Clip::Frame>(Clip::kRate / 2), .loops = name != "tap"});
    };
    The<engine::Assets<Clip>>().SetSource({.load = load, .onMainThread = true});
  }

  GameSound& Begin() {
    sound.emplace(config, settings);
    // Outlasts the half second of the first fade, so with music on a test begins with piece a at
    // 0.8.
    Wait(1);
    return *sound;
  }
  // The pieces that are heard, with their volumes.
  std::map<std::string, float> Heard() const {
    std::map<std::string, float> heard;
    for (const auto& source : sound->music.Sources()) {
      if (source.IsPlaying()) heard[source.GetClip()->name] = source.Volume();
    }
    return heard;
  }
  using Volumes = std::map<std::string, float>;

  FXConfig config;
  SettingsFeature settings;
  std::map<std::string, int> loads;
  std::optional<GameSound> sound;
};

TEST_F(SoundTest, MusicFadesOverAndLetsGoOfTheOldPiece) {
  MusicManager& music = Begin().music;
  EXPECT_EQ(Heard(), (Volumes{{"a", 0.8f}}));
  music.Play("b");
  // Still inside the fade of 0.5 seconds, so both sources play.
  Wait(0.3);
  EXPECT_EQ(Heard().size(), 2u);
  Wait(1);
  EXPECT_EQ(Heard(), (Volumes{{"b", 1}}));
  // Only b is left, as the finished fade-out took the clip of a from its source.
  EXPECT_EQ(The<engine::Assets<Clip>>().CountLoaded(), 1u);

  music.Play("unknown");
  Wait(1);
  EXPECT_EQ(Heard(), (Volumes{{"b", 1}}));
  music.Pause();
  Wait(1);
  EXPECT_EQ(Heard(), Volumes());
}

TEST_F(SoundTest, TheLastPieceAskedForIsHeard) {
  MusicManager& music = Begin().music;
  music.Play("b");
  Wait(0.2);
  music.Play("c");  // onto the source that is still fading out
  Wait(1);
  EXPECT_EQ(Heard(), (Volumes{{"c", 1}}));

  // Holds back the load of a until b is playing. Its token has been cancelled by then, so a must
  // not be heard.
  The<engine::AssetGate>().Hold("a");
  music.Play("a");
  music.Play("b");
  Wait(1);
  The<engine::AssetGate>().Release("a");
  Wait(1);
  EXPECT_EQ(Heard(), (Volumes{{"b", 1}}));
}

TEST_F(SoundTest, MusicThatWasOffBeginsWithWhatWasAskedForMeanwhile) {
  settings.SetMusicEnabled(false);
  Begin().music.Play("b");
  Wait(1);
  auto& mixer = The<engine::audio::Mixer>();
  // Neither the default piece nor b may be loaded while music is off.
  EXPECT_TRUE(loads.empty());
  EXPECT_EQ(mixer.Level("MusicVolume"), -80);
  EXPECT_EQ(mixer.Level("SoundsVolume"), 0);

  settings.SetMusicEnabled(true);
  Wait(1);
  EXPECT_EQ(Heard(), (Volumes{{"b", 1}}));
  EXPECT_EQ(mixer.Level("MusicVolume"), -10);
}

TEST_F(SoundTest, SoundsAreLoadedOnceAndFollowTheSwitch) {
  SfxManager& sounds = Begin().sounds;
  settings.SetSfxEnabled(false);
  sounds.Play("tap");
  Step(3);
  EXPECT_EQ(loads["tap"], 0);

  settings.SetSfxEnabled(true);
  // Both taps share one load, while the sound that fails and the unknown key must end quietly.
  for (const char* key : {"tap", "tap", "lost", "unknown"}) sounds.Play(key);
  Step(3);
  EXPECT_TRUE(sounds.IsSfxSourcePlaying(SfxSource::UI));
  EXPECT_FALSE(sounds.IsSfxSourcePlaying(SfxSource::World));
  // Outlasts the taps, so the UI source is quiet and the next tap can reuse the loaded clip.
  Wait(1);
  sounds.Play("tap", SfxSource::World);
  EXPECT_FALSE(sounds.IsSfxSourcePlaying(SfxSource::UI));
  EXPECT_TRUE(sounds.IsSfxSourcePlaying(SfxSource::World));
  EXPECT_EQ(loads["tap"], 1);
  EXPECT_FALSE(HasLogged("No such sound"));
}

}  // namespace
}  // namespace Tovaru::Game
