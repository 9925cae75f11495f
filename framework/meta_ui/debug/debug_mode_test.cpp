/*
 * Tests how the version and the activation type decide whether debug mode starts, and which
 * changes raise events. Each DebugModeRun sets up a feature of its own and starts it.
 */
#include "engine/platform/device.h"
#include "framework/meta_ui/debug/debug_mode_feature.h"
#include "framework/testing/feature_testing.h"

namespace Tovaru::GameCore::Features::DebugMode {
namespace {

struct DebugModeRun final : FeatureTest {
  DebugModeRun(const char* version, DebugModeActivationType activation)
      : feature(Add<DebugModeFeature>(DebugModeFeatureConfig{.activationType = activation})) {
    // The version must be set before Start, because the feature reads it while initialising.
    engine::The<engine::Application>().version = version;
    Start();
  }
  // The tests create this fixture by hand, so the pure virtual body needs an empty definition.
  void TestBody() override {}
  DebugModeFeature& feature;
};

TEST(DebugModeTest, AReleasedGameTurnsItOnOnlyByHand) {
  using enum DebugModeActivationType;
  // The last two values are whether the mode is on after the start and whether the screen may
  // open. OnScreenOpen at "0.9" gives off but openable; at "2" it falls back to Manual and gives
  // neither.
  const std::tuple<const char*, DebugModeActivationType, bool, bool> cases[] = {
      {"1.4.2", Initial, false, false},   {"0.9", Initial, true, true},      {"dev.3", Initial, true, true},
      {"0.9", OnScreenOpen, false, true}, {"2", OnScreenOpen, false, false}, {"0.9", Manual, false, false}};
  for (const auto& [version, activation, isOn, canOpen] : cases) {
    const DebugModeRun run(version, activation);
    EXPECT_EQ(run.feature.ModeEnabled(), isOn) << version;
    EXPECT_EQ(run.feature.CanOpenDebugScreen(), canOpen) << version;
  }
}

TEST(DebugModeTest, OnlyChangesAreTold) {
  DebugModeRun run("1.0", DebugModeActivationType::Manual);
  std::string told;
  engine::Bag bag;
  bag += run.feature.DebugModeStatusChanged().Subscribe([&](bool on) { told += on ? "on " : "off "; });
  bag += run.feature.DebugConsoleEnabledChanged().Subscribe([&](bool) { told += "console "; });
  // Loading turns the mode on silently, and the null leaves the console flag at its default of
  // true. The next two calls therefore change nothing, and only the last two are told.
  run.feature.PrepareFromSave(engine::Json::Parse(R"({"status":true,"cnsl_enbld":null})"));
  run.feature.ActivateDebugMode();
  run.feature.SetDebugConsoleEnabled(true);
  run.feature.DeactivateDebugMode();
  run.feature.SetDebugConsoleEnabled(false);
  EXPECT_EQ(told, "off console ");
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::DebugMode
