/*
 * Checks the notation of melodies, the rendering of plans, and then every sound plan in the
 * content. The rendering tests write small plans as text, let Plan turn any fault into a failure,
 * and measure the samples with Loudest. The last test loads by name through the asset store
 * instead, as the game does.
 */
#include <gtest/gtest.h>

#include "engine/audio/synthesiser.h"
#include "engine/core/loop.h"
#include "engine/data/content.h"

namespace engine::audio {
namespace {

int32_t Loudest(std::span<const Clip::Frame> frames) {
  int32_t loudest = 0;
  for (Clip::Frame frame : frames)
    loudest = std::max({loudest, std::abs(int32_t(frame.left)), std::abs(int32_t(frame.right))});
  return loudest;
}

SoundPlan Plan(const char* text) {
  Reading reading(true);
  SoundPlan plan;
  ReadInto(Json::ParseContent(text), plan, reading);
  for (const Fault& fault : reading.faults) ADD_FAILURE() << fault.message;
  return plan;
}

TEST(Melody, IsWrittenInWords) {
  Melody melody;
  Reading reading(true);
  ReadInto(Json::Parse(R"(["C4+E4 - . | Bb3!", "2x A4? x", "H4 A#10"])"), melody, reading);
  std::string seen;
  for (const Melody::Note& note : melody.notes) {
    seen += std::to_string(note.start) + "+" + std::to_string(note.steps) + ":" + std::to_string(note.pitch) +
            (note.volume > 1   ? "!"
             : note.volume < 1 ? "?"
                               : "") +
            " ";
  }
  // Each entry reads start+steps:pitch and then the accent. The bar takes no step, and the second
  // line, played twice, fills steps 4 to 7.
  EXPECT_EQ(seen, "0+2:60 0+2:64 3+1:58! 4+1:69? 5+1:69 6+1:69? 7+1:69 ");
  // "H4" and "A#10" are the two faults, one for its letter and one for its two-digit octave. They
  // add no notes but still take steps 8 and 9.
  EXPECT_EQ(melody.steps, 10);
  EXPECT_EQ(reading.faults.size(), 2u);
}

TEST(Synthesiser, PlaysTheRightPitchForTheRightTime) {
  const Clip clip = Render(Plan(R"({"beat": 0.5, "peak": 0.5, "tracks": [
      {"notes": ". A4 -", "tone": {"sustain": 1, "release": 0.1}}]})"));
  // One step of rest, two of the note and the release: 0.5 + 1.0 + 0.1 seconds.
  EXPECT_NEAR(clip.Length(), 1.6f, 0.02f);
  EXPECT_EQ(Loudest(std::span(clip.frames).first(Clip::kRate / 2)), 0);
  EXPECT_NEAR(Loudest(clip.frames), 16384, 20);
  int32_t waves = 0;
  // From 0.6 to 1.1 seconds the note is held. Each rise through zero is one wave, and A4 at 440 a
  // second makes 220 in half a second.
  for (size_t i = Clip::kRate * 6 / 10; i < Clip::kRate * 11 / 10; ++i) {
    waves += clip.frames[i - 1].left < 0 && clip.frames[i].left >= 0;
  }
  EXPECT_NEAR(waves, 220, 1);
}

TEST(Synthesiser, ALoopCarriesItsEndOverToItsStart) {
  const Clip clip = Render(Plan(R"({"beat": 0.1, "loops": true, "echo": {"after": 0.15}, "tracks": [
      {"notes": ". . . . . . . . . A4", "tone": {"decay": 0.2}}]})"));
  // Ten steps of 0.1 seconds. The fading note and its echo do not make the loop longer.
  EXPECT_EQ(clip.frames.size(), size_t(Clip::kRate));
  // The first step is a rest, so what sounds there has come round from the note in the last step.
  EXPECT_GT(Loudest(std::span(clip.frames).first(4800)), 500);
  EXPECT_LT(std::abs(clip.frames.front().left - clip.frames.back().left), 500);
}

// Every sound that the game has can be played, at a sensible level, without a click at its ends.
TEST(SoundsContent, IsClean) {
  Context context;
  DeclareSounds();
  std::vector<Task<Asset<Clip>>> loads;
  for (const std::string& file : The<Content>().List("sound", ".json")) {
    // Cuts off "sound/" and ".json", 6 and 5 characters: "sound/coin.json" becomes "coin".
    loads.push_back(The<Assets<Clip>>().Load(file.substr(6, file.size() - 11)));
  }
  EXPECT_FALSE(loads.empty());
  The<Workers>().Finish();
  The<Loop>().Step(0.02f);
  for (const auto& load : loads) {
    const Asset<Clip> clip = load.Result();
    SCOPED_TRACE(clip->name);
    EXPECT_EQ(clip->faults, std::vector<std::string>());
    const int32_t loudest = Loudest(clip->frames);
    EXPECT_GT(loudest, 0.15f * 32767);
    EXPECT_LT(loudest, 0.7f * 32767);
    const std::span<const Clip::Frame> frames = clip->frames;
    if (clip->loops) {
      const std::array seam{frames.back(), frames.front()};
      // A loop may start and end loud, as long as the step across the seam is small: at a peak of
      // 10000, less than 500.
      EXPECT_LT(std::abs(seam[0].left - seam[1].left), loudest / 20);
      EXPECT_LT(std::abs(seam[0].right - seam[1].right), loudest / 20);
    } else {
      EXPECT_LT(clip->Length(), 4);
      EXPECT_LT(Loudest(frames.first(2)), loudest / 20);
      EXPECT_LT(Loudest(frames.last(2)), loudest / 20);
    }
  }
}

}  // namespace
}  // namespace engine::audio
