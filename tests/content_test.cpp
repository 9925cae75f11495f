/*
 * Loads the content through the game's own readers and checks that nothing in it is reported as
 * broken. The fixture prepares a headless program on a temporary data folder and gathers in
 * problems whatever is logged as an error. Tests then read files or instantiate templates, and
 * compare that list with an empty one or look for a component that must be there. Since faults may
 * only be logged, a test has to make its comparison after the work that could log them.
 */
#include <gtest/gtest.h>

#include "app/game.h"
#include "clans/core/modules/stickers_cache.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "engine/render/window.h"
#include "engine/scene/templates.h"
#include "engine/testing/driver.h"
#include "engine/ui/canvas.h"
#include "foundation/base/di.h"
#include "framework/alerts/alerts_config.h"
#include "framework/router/rout_container.h"
#include "framework/ui/alert_views/awards.h"
#include "framework/ui/scaling/atlas.h"
#include "game/battle/ecs/game_systems.h"

namespace app {
namespace {

using namespace engine;

// Every file of the content, as the game itself reads it. Whatever is wrong is said with its file and line.
struct ContentTest : testing::Test {
  TemporaryFolder folder;
  Context context;
  Options options;
  std::vector<std::string> problems;
  // Declared after problems and so destroyed before it, as the listener writes into that list.
  Subscription listening;
  ContentTest() {
    options.program.headless = true;
    options.data = folder.Path();
    // Listening begins before Prepare, so errors logged during the preparation count too.
    listening = The<Log>().OnLine().Subscribe([this](const LogLine& line) {
      if (line.level == LogLevel::Error) problems.push_back(line.text);
    });
    Prepare(options);
    // As the root scene does, so that the names of its pictures are checked too.
    The<Tovaru::GameCore::Scaling::UICache>().RegisterAtlas(
        "core", std::make_shared<Tovaru::Resolutor::AddressableAtlas>("{0}"));
    The<Tovaru::DInjector>().CreateCompositionRoot(Tovaru::DITag::core);
  }
};

TEST_F(ContentTest, EveryFileCanBeRead) {
  Content& content = The<Content>();
  for (const char* folder : {"config", "assets", "templates", "texts", "sound"}) {
    for (const std::string& path : content.List(folder, ".json"))
      EXPECT_NO_THROW(content.ReadJson(path)) << path;
  }
}

TEST_F(ContentTest, EveryTemplateOpensAtTwoSizes) {
  Program program(options.program);
  for (const std::string& path : The<Content>().List("templates", ".json")) {
    // Cuts off "templates/" with its 10 characters and ".json" with its 5:
    // "templates/menu/shop.json" has 24, and the 9 from the tenth on are "menu/shop".
    const std::string address = path.substr(10, path.size() - 15);
    if (address == "root") continue;  // that is the whole game
    for (const auto& [width, height] : {std::pair(720, 1280), std::pair(1600, 900)}) {
      The<Window>().Resize(width, height);
      Object& canvas = CreateObject("Canvas");
      canvas.Add<ui::Canvas>();
      Instantiate(address, &canvas);
      program.Step();
      program.Step();
      // The step after this lets errors that come only with the removal reach the list before it
      // is compared.
      canvas.Destroy();
      program.Step();
      EXPECT_EQ(problems, std::vector<std::string>{}) << address;
      // Otherwise the errors of one template would be blamed on each one after it.
      problems.clear();
    }
  }
}

TEST_F(ContentTest, TheRouterFindsAllItsScreens) {
  using namespace Tovaru::Managers::Router;
  const auto config = RouterConfig::Load();
  EXPECT_EQ(config.FindMisfits(), std::vector<std::string>{});
  for (const RoutGroupData& group : config.Groups()) {
    for (const RoutData& rout : group.routs) {
      EXPECT_NE(Instantiate(rout.asset).Find<RoutContainer>(), nullptr) << rout.asset << " is no screen";
    }
  }
  EXPECT_EQ(problems, std::vector<std::string>{});
}

TEST_F(ContentTest, EveryAwardOfACodeHasItsView) {
  using namespace Tovaru::GameCore::Features::Alerts;
  const auto config = Read<AlertsFeatureConfig>(The<Content>().ReadJson("config/features/alerts.json"));
  // With an empty list the loop below would check nothing and still pass.
  EXPECT_FALSE(config.awardsConfig.awardsDataList.empty());
  for (const AwardData& award : config.awardsConfig.awardsDataList)
    EXPECT_NE(Instantiate(award.view).Find<BaseAwardObject>(), nullptr) << award.view << " is no award";
}

TEST_F(ContentTest, EveryStickerIsSound) {
  Content& content = The<Content>();
  Reading reading(true);
  for (const std::string& path : content.List("bundles", "/config.json")) {
    std::vector<Tovaru::Clans::StickerConfig> stickers;
    ReadInto(content.ReadJson(path)["stickers"], stickers, reading);
  }
  // One reading collects the complaints of all bundles; they have to be reported to the log before
  // problems can show them.
  content.Report(reading);
  EXPECT_EQ(problems, std::vector<std::string>{});
}

TEST_F(ContentTest, EveryPlaceOfTheScheduleHasItsSystem) {
  EXPECT_EQ(The<Tovaru::Game::Systems::SystemTable>().EmptyPlaces(), std::vector<std::string>{});
}

}  // namespace
}  // namespace app
