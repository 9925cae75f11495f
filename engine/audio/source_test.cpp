/*
 * Plays clips of one constant value through Source and Mixer and checks the number that comes out,
 * so that a sum such as 1200 tells which sounds are playing. Run steps the loop by whole frames
 * and Hear pulls a block straight from the mixer; while no speakers are open, both move playback
 * on, so expected positions depend on the calls made before. Two tests open SDL's dummy and disk
 * drivers instead, where a device asks for sound at its own pace.
 */
#include "engine/audio/source.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/loop.h"
#include "engine/data/files.h"

namespace engine::audio {
namespace {

constexpr float kFrame = 0.02f;

// Clips that hold one value all the time, so that what is heard tells what plays how loudly.
struct Playing : testing::Test {
  static Asset<Clip> Hold(int16_t value, float seconds, bool loops = false) {
    Clip clip;
    clip.frames.assign(size_t(seconds * Clip::kRate), {value, value});
    clip.loops = loops;
    return std::make_shared<const Clip>(std::move(clip));
  }
  static void Run(float seconds) {
    // Rounded, because 0.3 / 0.02 may come out just under 15 and would lose a frame if it were cut
    // off.
    for (int32_t frames = int32_t(std::round(seconds / kFrame)); frames > 0; --frames)
      The<Loop>().Step(kFrame);
  }
  // What is heard next; time goes on by a hundredth of a second.
  int32_t Hear() {
    std::vector<Clip::Frame> frames(Clip::kRate / 100);
    mixer.Mix(frames);
    return frames.back().left;
  }

  Context context;
  Mixer& mixer =
      context.Put(std::make_unique<Mixer>(MixerPlan{{{"music", "MusicVolume"}, {"sounds", "SoundsVolume"}}}));
};

TEST_F(Playing, WithoutSpeakersTimeGoesByTheFrames) {
  Source source("sounds");
  source.SetClip(Hold(1000, 1));
  // Playback must not heed the scaled clock: at scale 0, 25 frames still bring it 0.5 s further.
  The<Clock>().SetTimeScale(0);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  Run(0.5f);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_NEAR(source.Position(), 0.5f, 0.001f);
  Run(0.6f);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_EQ(source.Position(), 0);
  source.SetPitch(2);
  source.Play();
  Run(0.3f);
  EXPECT_NEAR(source.Position(), 0.6f, 0.001f);
}

TEST_F(Playing, PausesWhereItIsAndGoesOn) {
  Source source;
  source.SetClip(Hold(1000, 1));
  source.Play();
  source.PlayOnce(Hold(200, 1));
  Run(0.4f);
  EXPECT_EQ(Hear(), 1200);
  source.Pause();
  EXPECT_FALSE(source.IsPlaying());
  // Longer than what is left of both sounds: had the one-shot gone on during the pause, 1000
  // instead of 1200 would be heard afterwards.
  Run(1);
  EXPECT_EQ(Hear(), 0);
  EXPECT_NEAR(source.Position(), 0.41f, 0.001f);
  source.Play();
  Run(0.1f);
  EXPECT_NEAR(Hear(), 1200, 1);
  source.Stop();
  Run(0.1f);
  EXPECT_EQ(Hear(), 0);
  EXPECT_EQ(source.Position(), 0);
}

TEST_F(Playing, WhatHasEndedIsNotHeardAgainWhenItsSourceStops) {
  Source source;
  source.PlayOnce(Hold(1000, 0.01f));
  Hear();
  EXPECT_EQ(Hear(), 0);
  source.Stop();
  // Looks at the first frame, where a fade-out of the stopped source would begin; Hear returns the
  // last one and could miss it.
  std::vector<Clip::Frame> frames(100);
  mixer.Mix(frames);
  EXPECT_EQ(frames[0].left, 0);
}

TEST_F(Playing, OneShotsOverlapAndLoopsGoOn) {
  Source music("music"), sounds("sounds");
  music.SetClip(Hold(100, 0.1f, true));
  music.Play();
  const Asset<Clip> hit = Hold(1000, 0.3f);
  sounds.PlayOnce(hit);
  Run(0.2f);
  sounds.PlayOnce(hit, 0.5f);
  // 100 of the music, 1000 of the first hit and 500 of the second at half volume. By the next
  // check the first, 0.3 s long, is over, which leaves 600.
  EXPECT_EQ(Hear(), 1600);
  Run(0.2f);
  EXPECT_EQ(Hear(), 600);
  EXPECT_TRUE(sounds.IsPlaying());
  Run(0.2f);
  EXPECT_FALSE(sounds.IsPlaying());
  EXPECT_EQ(hit.use_count(), 1);
  EXPECT_EQ(Hear(), 100);
}

TEST_F(Playing, ACrowdOfOneSoundIsThinnedOut) {
  Source sounds("sounds");
  const Asset<Clip> death = Hold(1000, 2);
  // Fifty starts at the same moment count as one, while another clip is not held back: 1000 + 10.
  for (int32_t i = 0; i < 50; ++i) sounds.PlayOnce(death);
  sounds.PlayOnce(Hold(10, 2));
  EXPECT_EQ(Hear(), 1010);

  // Started a frame apart, the same clip is heard four times over: 4 * 1000 + 10.
  for (int32_t i = 0; i < 50; ++i) {
    Run(kFrame);
    sounds.PlayOnce(death);
  }
  EXPECT_EQ(Hear(), 4010);

  Run(2);
  sounds.PlayOnce(death);
  EXPECT_EQ(Hear(), 1000);
}

TEST_F(Playing, LevelsAreSetByName) {
  Source music("music"), sounds("sounds");
  music.SetClip(Hold(1000, 1, true));
  sounds.SetClip(Hold(100, 1, true));
  music.Play();
  sounds.Play();
  EXPECT_EQ(Hear(), 1100);
  // Decibels: -20 leaves a tenth, so the music's 1000 becomes 100 beside the 100 of the sounds.
  EXPECT_TRUE(mixer.SetLevel("MusicVolume", -20));
  EXPECT_FALSE(mixer.SetLevel("Music", 0));
  Run(0.1f);
  EXPECT_NEAR(Hear(), 200, 1);
  mixer.SetLevel("MusicVolume", Mixer::kSilence);
  Run(0.2f);
  EXPECT_NEAR(Hear(), 100, 1);
  EXPECT_EQ(mixer.Level("MusicVolume"), -80);
}

TEST_F(Playing, FadesInRealTimeAndTheLastOneCounts) {
  The<Clock>().SetTimeScale(0);
  auto source = std::make_unique<Source>();
  source->SetVolume(0);
  Task<> in = source->FadeTo(0.8f, 0.5f);
  Run(0.26f);
  EXPECT_NEAR(source->Volume(), 0.4f, 0.03f);
  // Starts from about 0.42, where the first fade had come, and ends that fade's task, so that
  // nobody goes on waiting for it.
  Task<> out = source->FadeTo(0, 0.5f);
  Run(0.26f);
  EXPECT_NEAR(source->Volume(), 0.2f, 0.03f);
  EXPECT_TRUE(in.IsDone());
  EXPECT_FALSE(out.IsDone());
  Run(0.3f);
  EXPECT_TRUE(out.IsDone());
  EXPECT_EQ(source->Volume(), 0);
  Task<> orphaned = source->FadeTo(1, 1);
  source = nullptr;
  Run(0.1f);
  EXPECT_TRUE(orphaned.IsDone() && !orphaned.HasFailed());
}

TEST_F(Playing, AThrongOfSoundsDoesNotOverflow) {
  Source source;
  // Hold makes a new clip each time, so these are not thinned out. Their sum is a million, far
  // above the 32767 that a 16-bit sample can hold.
  for (int32_t i = 0; i < 50; ++i) source.PlayOnce(Hold(20000, 1));
  EXPECT_NEAR(Hear(), 31000, 10);
}

TEST_F(Playing, ADevicePlaysInItsOwnTime) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Source source;
  source.SetClip(Hold(1000, 1, true));
  source.Play();
  mixer.OpenSpeakers();
  for (int32_t i = 0; i < 2000 && source.Position() == 0; ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_GT(source.Position(), 0);

  The<Loop>().Pause();
  std::vector<Clip::Frame> fading(Clip::kRate / 20);
  mixer.Mix(fading);
  for (size_t i = 1; i < fading.size(); ++i) ASSERT_NEAR(fading[i].left, fading[i - 1].left, 2);
  EXPECT_EQ(fading.back().left, 0);
  const float position = source.Position();
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(source.Position(), position);
  The<Loop>().Resume();
  Hear(), Hear(), Hear();
  EXPECT_EQ(Hear(), 1000);
}

// The device writes into a pipe here, and is lost when nobody reads that any more.
TEST_F(Playing, IsHeardAgainWhenALostDeviceIsBack) {
  const TemporaryFolder folder;
  const std::string device = folder.Path() + "/device";
  // Without this, writing to the pipe once its reader is gone would end the whole process.
  std::signal(SIGPIPE, SIG_IGN);
  mkfifo(device.c_str(), 0600);
  // Opened before the speakers, as opening a pipe for writing waits for a reader; O_NONBLOCK keeps
  // this call from waiting for a writer in turn.
  const int reader = open(device.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", device.c_str(), 1);
  Source source;
  source.SetClip(Hold(1000, 1, true));
  source.Play();
  mixer.OpenSpeakers();
  close(reader);
  std::filesystem::remove(device);
  // A directory cannot be opened for writing, so the device stays lost until frame 50, when the
  // path becomes free for a plain file.
  std::filesystem::create_directory(device);
  auto isHeard = [&] {
    return std::filesystem::is_regular_file(device) && std::filesystem::file_size(device) > 0;
  };
  for (int32_t frame = 0; frame < 1000 && !isHeard(); ++frame) {
    if (frame == 50) std::filesystem::remove(device);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    Run(kFrame);
  }
  EXPECT_TRUE(isHeard());
}

TEST_F(Playing, WavFilesAreRead) {
  std::string wav("RIFF\x2c\0\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x80\xbb\0\0\0\x77\1\0\2\0\x10\0data\x08\0\0\0",
                  44);
  wav += std::string("\xe8\x03\xe8\x03\xe8\x03\xe8\x03", 8);
  const Clip clip = ReadWav(wav);
  // 8 bytes of data make 4 frames: each 2-byte sample goes to both left and right.
  ASSERT_EQ(clip.frames.size(), 4u);
  EXPECT_NEAR(clip.frames[1].left, 1000, 1);  // on ARM, SDL does not round what it converts
  EXPECT_NEAR(clip.frames[1].right, 1000, 1);
  EXPECT_THROW(ReadWav("no sound"), std::runtime_error);
}

}  // namespace
}  // namespace engine::audio
