#pragma once
#include <gtest/gtest.h>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/workers.h"
#include "engine/data/files.h"
#include "foundation/testing/fake_game_adapter.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore {

// A game made of the features under test only. Kinds that are not added count as ready.
//
//   class VibrationTest : public FeatureTest {};
//   TEST_F(VibrationTest, ComesBackFromTheSave) {
//     auto& vibration = Add<VibrationFeature>();
//     Start();
//     vibration.PrepareFromSave(Json::Parse(R"({"enbl":true})"));
//     ...
class FeatureTest : public testing::Test {
 protected:
  FeatureTest() {
    engine::The<engine::Log>().SilenceConsole();
    engine::The<engine::DataFolder>().Set(folder.Path());
    engine::The<engine::WallClock>().Set(int64_t(1'700'000'000) * 1000);
    engine::The<engine::WallClock>().SetBoot(1000);
    lines = engine::The<engine::Log>().OnLine().Subscribe([this](auto& line) { log.push_back(line.text); });
  }

  // Before Start, in the order that they have in the game.
  template <class T, class... Args>
  T& Add(Args&&... args) {
    auto feature = std::make_unique<T>(std::forward<Args>(args)...);
    T& result = *feature;
    features.push_back(std::move(feature));
    return result;
  }
  // Starts them all and runs frames until they are ready, or have failed: then it returns false.
  bool Start(FeaturesInitOptions options = {}) {
    const std::optional<bool> done = TryToStart(std::move(options));
    EXPECT_TRUE(done) << "The features never got ready";
    return done.value_or(false);
  }
  // The same, with nothing when they are still not ready after ten seconds.
  std::optional<bool> TryToStart(FeaturesInitOptions options = {}) {
    auto done = std::make_shared<std::optional<bool>>();
    options.OnError = [done](int64_t, const ErrorMessage&) { *done = false; };
    if (!TQGC::IsInternalInitiated()) TQGC::InternalInit(std::move(features), applicationSettings);
    TQGC::Initialize(options, {}, [done] { *done = true; });
    for (int left = 600; !*done && left > 0; --left) Step();
    return *done;
  }
  void Step(int frames = 1, float seconds = 1.0f / 60) {
    for (; frames > 0; --frames) {
      engine::The<engine::Workers>().Finish();
      engine::The<engine::Loop>().Step(seconds);
    }
  }
  // Moves all clocks, a tenth of a second a frame.
  void Wait(double seconds) {
    for (double left = seconds; left > 0; left -= 0.1) {
      engine::The<engine::WallClock>().Advance(std::min(left, 0.1));
      Step(1, float(std::min(left, 0.1)));
    }
  }
  // As if the player had left the game for a while.
  void PauseFor(double seconds) {
    engine::The<engine::Loop>().Pause();
    engine::The<engine::WallClock>().Advance(seconds);
    engine::The<engine::Loop>().Resume();
  }
  bool HasLogged(std::string_view part) const {
    return std::any_of(log.begin(), log.end(),
                       [&](auto& line) { return line.find(part) != std::string::npos; });
  }

  engine::TemporaryFolder folder;
  engine::Context context;
  AppEvents& events = engine::The<AppEvents>();
  Adapters::FakeGameAdapter game;
  ApplicationSettings applicationSettings;  // before Start
  std::vector<std::string> log;

 private:
  std::vector<std::unique_ptr<Feature>> features;
  engine::Subscription lines;
};

}  // namespace Tovaru::GameCore
