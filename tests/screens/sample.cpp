/*
 * Keeps the samples and turns each into a test that plays it for every listed player in both
 * languages. A play starts a game, waits for the loading screen to go, opens the sample and looks
 * at it in several window sizes. Faults are gathered over all plays and reported once in TearDown.
 * SCREEN_PICTURES names a folder for the pictures; with SCREENS_ON_CARD set as well, they are
 * compared instead of saved.
 */
#include "tests/screens/sample.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "engine/core/text.h"
#include "engine/render/window.h"
#include "tests/screens/both_ways.h"
#include "tests/screens/on_top.h"

namespace app {

using engine::Format;
using engine::The;

namespace {

struct WindowSize {
  const char* name;
  int width, height;
};
// The first size has a role of its own: Look draws it even when no pictures are wanted.
constexpr WindowSize kSizes[] = {{"upright", 720, 1280}, {"narrow", 540, 1200}, {"wide", 1600, 900}};
constexpr const char* kLanguages[] = {"en", "ru"};
// Indexed by the value of TestPlayer, so the order has to follow that enum.
constexpr const char* kPlayerNames[] = {"first", "early", "late", "fresh"};

// A static inside a function exists from its first use. AddSample runs while other files set up
// their statics, when a global map might not be built yet.
std::map<std::string, Sample>& Samples() {
  static std::map<std::string, Sample> samples;
  return samples;
}

class SampleTest : public testing::Test {
 public:
  explicit SampleTest(Sample sample) : sample(std::move(sample)) {}

  void TestBody() override {
    if (const char* all = std::getenv("SCREEN_PICTURES")) {
      const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
      pictures = Format("{0}/{1}/{2}", all, test.test_suite_name(), test.name());
      // Clears the pictures of an earlier run, so that none is left from a player or size no
      // longer played.
      std::filesystem::remove_all(pictures);
    }
    for (TestPlayer player : sample.players) {
      for (const char* language : kLanguages) Play(player, language);
    }
  }

  void TearDown() override {
    std::string text;
    // Each fault is told once, followed by the names of all the looks that showed it.
    for (const auto& [fault, where] : faults) text += Format("\n{0}  ({1})", fault, engine::Join(where, " "));
    if (!faults.empty()) ADD_FAILURE() << sample.screen << " has faults:" << text;
  }

 private:
  void Play(TestPlayer player, const char* language) {
    const std::string who = Format("{0}_{1}", kPlayerNames[size_t(player)], language);
    SCOPED_TRACE(who);
    PlayedGame game({.player = player, .language = language, .beforeStart = sample.beforeStart});
    engine::Driver& driver = *game.driver;
    The<engine::Window>().SetDrawing(false);
    driver.WaitUntil([&] { return !driver.Find("Root/Start"); }, "the end of the loading screen");
    sample.open(game);
    driver.WaitUntil([&] { return IsOnTop(driver, sample.screen); },
                     sample.screen + " to be the topmost screen");
    driver.Step(20);  // for what it loads and asks
    driver.Skip(2);   // for what moves into place
    for (const WindowSize& size : kSizes) {
      // Of the three sizes only 1600 by 900 is wider than high, so a landscape sample gets that
      // one alone.
      if (!sample.isLandscape || size.width > size.height) Look(driver, size, who + "_" + size.name);
    }
    // Checked again because the waiting and resizing may have closed the screen or brought another
    // over it.
    EXPECT_TRUE(IsOnTop(driver, sample.screen)) << sample.screen << " has not stayed on top";
  }

  void Look(engine::Driver& driver, const WindowSize& size, const std::string& name) {
    driver.Resize(size.width, size.height);
    driver.Skip(0.5);
    // This compares addresses, so size has to stay a reference into kSizes all the way from Play;
    // a copy would never match.
    if (!pictures.empty() || &size == kSizes) {
      The<engine::Window>().SetDrawing(true);
      driver.Step();
      if (!pictures.empty()) driver.Step();  // with each drawing at the size that the first has asked for
      The<engine::Window>().SetDrawing(false);
    }
    if (!pictures.empty()) Keep(driver, name);
    for (const std::string& fault : driver.Faults()) faults[fault].push_back(name);
  }

  void Keep(engine::Driver& driver, const std::string& name) {
    const std::string picture = pictures + "/" + name;
    if (!std::getenv("SCREENS_ON_CARD")) return driver.SaveScreenshot(picture + ".png");
    if (!LooksTheSameOnCard(picture))
      faults["A player with a graphics card sees it differently"].push_back(name);
  }

  Sample sample;
  std::string pictures;                                    // their folder; empty when none are wanted
  std::map<std::string, std::vector<std::string>> faults;  // and the pictures that show them
};

}  // namespace

bool AddSample(const char* name, const char* file, int line, Sample sample, void (*open)(PlayedGame&)) {
  // From shop_test.cpp the area is "shop", so ShopEnd is kept as "shop.ShopEnd". A second sample
  // with the same area and name would replace the first in the map.
  const std::string area = engine::Replace(std::filesystem::path(file).filename().string(), "_test.cpp", "");
  sample.open = open;
  Samples()[area + "." + name] = sample;
  // The lambda holds its own copy of the sample, and GoogleTest deletes the test that it returns.
  testing::RegisterTest(area.c_str(), name, nullptr, nullptr, file, line,
                        [=] { return new SampleTest(sample); });
  return true;
}

const std::map<std::string, Sample>& AllSamples() { return Samples(); }

}  // namespace app
