/*
 * Starts the split testing feature against a prepared or replaced remote configuration service and
 * checks the experiments and values that it then answers with. A test has to publish its values,
 * or put its own service into the context, before the feature starts, because the fetch is part of
 * the start. The cache codec is tested by itself, without a feature.
 */
#include "engine/core/text.h"
#include "engine/platform/remote_config.h"
#include "framework/analytics/split_testing/split_testing_feature.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::SplitTesting {
namespace {

class SplitTestingTest : public FeatureTest {
 protected:
  SplitTestingFeature& Begin() {
    auto config = GCConfig::FromContent().Read<SplitTestingFeatureConfig>("split_testing");
    // These replace the defaults from the content. No test publishes "speed", so it shows the
    // fallback, while "empty" is published as an empty text and shows that the default "full" does
    // not come back.
    config.configuration->defaults = {{"speed", "1"}, {"empty", "full"}};
    auto& feature = Add<SplitTestingFeature>(config);
    EXPECT_TRUE(Start());
    return feature;
  }
};

TEST_F(SplitTestingTest, AnExperimentNeedsItsNameItsGroupAndANumber) {
  // Only number 7 is complete: 8 has no group key, 9 has an empty name, and the long row of nines
  // is above 9223372036854775807, the largest int64_t.
  const std::pair<const char*, const char*> published[] = {{"experiment_7", "prices"},
                                                           {"group_7", "b"},
                                                           {"experiment_8", "no group"},
                                                           {"experiment_9", ""},
                                                           {"group_9", "a"},
                                                           {"experiment_99999999999999999999", "huge"},
                                                           {"group_99999999999999999999", "a"},
                                                           {"empty", ""}};
  for (const auto& [key, value] : published) The<engine::RemoteConfig>().Publish(key, value);
  // A default inside the service must not pass for a published value. If it did, std::stoi below
  // would throw on this text instead of giving 1.
  The<engine::RemoteConfig>().SetDefaults({{"speed", "of the service"}});
  const auto& tests = Begin();
  EXPECT_EQ(Write(tests.Module()->Experiments()).Write(), R"([{"id":7,"experiment":"prices","group":"b"}])");
  EXPECT_EQ(tests.GetValue("empty"), "");
  EXPECT_EQ(tests.GetValue("unknown"), std::nullopt);
  const auto speed = tests.GetConfigValue("speed", [](const std::string& text) { return std::stoi(text); });
  EXPECT_EQ(std::pair(speed.Value, speed.Type), std::pair(1, ConfigValueType::Default));
}

TEST_F(SplitTestingTest, WhoHasEnteredAnExperimentFetchesOnceMoreAndPastWhatIsCached) {
  struct Watched final : engine::RemoteConfig {
    Task<> Fetch(int64_t maxAgeSeconds) override {
      ages.push_back(maxAgeSeconds);
      // The number is the count of fetches so far, so each fetch adds an experiment: 1 after the
      // first, 1 and 2 after the second. The module therefore sees a change both times, yet may
      // repeat only once, with an age of 0.
      Publish("experiment_" + std::to_string(ages.size()), "prices");
      Publish("group_" + std::to_string(ages.size()), "b");
      return engine::RemoteConfig::Fetch(maxAgeSeconds);
    }
    std::vector<int64_t> ages;
  };
  const auto& service =
      static_cast<const Watched&>(context.Put<engine::RemoteConfig>(std::make_unique<Watched>()));
  EXPECT_EQ(Begin().Module()->Experiments().size(), 2u);
  EXPECT_EQ(service.ages, (std::vector<int64_t>{3600, 0})) << "it has changed again, but that has to do";
}

TEST_F(SplitTestingTest, ASilentServiceDoesNotHoldTheStart) {
  struct Silent final : engine::RemoteConfig {
    // Nobody completes `never`, so the fetch is still pending when the feature is expected to be
    // initialized.
    Task<> Fetch(int64_t) override { return never.Wait(); }
    Completion<> never;
  };
  context.Put<engine::RemoteConfig>(std::make_unique<Silent>());
  auto& tests =
      Add<SplitTestingFeature>(GCConfig::FromContent().Read<SplitTestingFeatureConfig>("split_testing"));
  TryToStart();
  Wait(1);
  EXPECT_TRUE(tests.IsInitialized());
  EXPECT_FALSE(tests.Module()->IsSynchronized());
}

TEST(CacheCodec, WhatWasEditedOrHasOtherSaltsIsRefused) {
  EXPECT_EQ(
      (RemoteConfig::CacheCodec{"pre", "post"}).Encode(Write(RemoteConfig::RemoteConfigCache()).Write()),
      "E7769F4AB756328401CC2CBFA07555E7eyJleHBlcmltZW50cyI6W10sImNhY2hlIjp7fX0=");
  const RemoteConfig::CacheCodec codec{"a", "b"};
  const std::string stored = codec.Encode("{}");
  EXPECT_EQ(codec.Decode(stored), "{}");
  // Each refused value differs in one thing: a character too many, the case of the first 32
  // characters, a length below those 32, or the second salt.
  EXPECT_FALSE(codec.Decode(stored + "A"));
  EXPECT_FALSE(codec.Decode(ToLower(stored.substr(0, 32)) + stored.substr(32)));
  EXPECT_FALSE(codec.Decode("short"));
  EXPECT_FALSE((RemoteConfig::CacheCodec{"a", "c"}).Decode(stored));
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::SplitTesting
