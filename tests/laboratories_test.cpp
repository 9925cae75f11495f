/*
 * Plays whole games to check what lab researches and global bonuses do to the castle, to gold and
 * to the screens. A test starts a PlayedGame, waits for the home page, acts on the managers it
 * gets from The<>, and lets the driver run some frames before it looks, since changes reach
 * entities and screens in those frames. Restart replaces the running game by one that begins the
 * given number of seconds later, so managers, entities and view values have to be looked up again
 * after it.
 */
#include <gtest/gtest.h>

#include "app/testing/changed_content.h"
#include "app/testing/played_game.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "framework/localization/localization_feature.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/records/battle_state.h"
#include "game/bonuses/global/bonus_values.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/bonuses/labs/lab_values.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/meta/view_config/time_texts.h"

namespace app {
namespace {

using namespace Tovaru;
using namespace Tovaru::Game::Components;
using Tovaru::Game::GBonusUpgradeManager;
using Tovaru::Game::LabsUpgradeManager;

engine::ecs::Entity Lab(std::string_view id) { return The<LabsUpgradeManager>().Labs().Find(id)->entity; }
// The reference leads into the entity of the lab, so it is fetched anew for each check and never
// kept over a Restart. The id must exist, as the result of Find is used without a test.
const auto& ValuesOfLab(std::string_view id) { return *Lab(id).Get<LabViewValuesModel>().viewModel; }

TEST(Laboratories, OpenWithAGroupOfPropertiesAndResearchWhileThePlayerIsAway) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  game.WaitForHome();
  EXPECT_FALSE(The<LabsUpgradeManager>().IsAvailableLabButton());
  The<Tovaru::Game::MetaCurrencyManager>().AddCurrency(Tovaru::Game::CurrencyType::Soft, 1000);
  The<Tovaru::Game::MetaUpgradeManager>().UpgradeCategory("attack", true);
  game.driver->Step();
  ASSERT_TRUE(ValuesOfLab("bolts").IsAvailableUpgrade());
  The<LabsUpgradeManager>().BeginResearch(Lab("bolts"));
  game.driver->Step();

  game.Restart(30);
  game.WaitForHome();
  // Accepts 0.35 to 0.55, which leaves room for time that passes outside the 30 seconds. The
  // second absence of the same length then has to carry the research to its end.
  EXPECT_NEAR(ValuesOfLab("bolts").ProgressNext(), 0.45, 0.1);
  game.Restart(30);
  game.WaitForHome();
  EXPECT_FLOAT_EQ(The<Tovaru::Game::ILabsUpgradeManager>().GetUnitPropertyUpgradePercent("damage"), 0.05f);
}

TEST(Laboratories, AResearchThatEndsInABattleStrengthensTheCastleThere) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  game.StartBattle(0);
  const auto castle =
      engine::ecs::Filter<MainCastleTag>(The<Tovaru::Game::Systems::IGameController>().GetWorld()).First();
  // Taken before the research begins, from the entity that is read again below, so the two values
  // differ only by what happened in this battle.
  const float before = castle.Get<Health>().totalValue;
  The<LabsUpgradeManager>().BeginResearch(Lab("masonry"));
  game.driver->Step();
  The<LabsUpgradeManager>().EndResearch(Lab("masonry"));
  // Gives the systems a few frames to carry the new lab level into the Health of a castle that
  // already stands in the world.
  game.driver->Step(5);
  const float now = castle.Get<Health>().totalValue;
  EXPECT_GT(now, before);
  const auto shown = The<Tovaru::Game::BattleState>().PropertiesInfo()->GetProperty("health");
  // Compares exactly, without a tolerance: the component has to hold the very value that the
  // properties of the battle calculate.
  EXPECT_EQ(now, shown->GetCurrentCalculatedValue());
}

TEST(Laboratories, AResearchThatEndsAtHomeLeavesTheCastleThereAllThatWasBought) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  auto& upgrades = The<Tovaru::Game::MetaUpgradeManager>();
  // An upgrade is bought first so that health has two sources. If the end of the research
  // recalculated the castle from the lab alone, the bought part would be lost and the last check
  // would fail.
  ASSERT_TRUE(upgrades.GiveUpgrades("health", 1));
  The<LabsUpgradeManager>().BeginResearch(Lab("masonry"));
  game.driver->Step();
  The<LabsUpgradeManager>().EndResearch(Lab("masonry"));
  game.driver->Step(5);
  const auto castle =
      engine::ecs::Filter<MainCastleTag>(The<Tovaru::Game::Systems::IGameController>().GetWorld()).First();
  EXPECT_EQ(castle.Get<Health>().totalValue, upgrades.GetProperty("health")->GetCurrentCalculatedValue());
}

TEST(Laboratories, ShowThePriceThatATapTakes) {
  // Declared before the game and therefore destroyed after it, so the folder outlives the game
  // that reads from it.
  ChangedContent content;
  const auto change = [&](const std::string& file, std::string_view what, std::string_view with) {
    // The replacement works on the JSON as Write() puts it out, so the searched pieces have to
    // match that form exactly, without spaces after colons and commas.
    content.Replace(file, engine::Replace(content.Read(file).Write(), what, with));
  };
  change("assets/labs/mortar.json", R"("isAvailableAcceleration":true)",
         R"("isAvailableAcceleration":false)");
  change("assets/labs/bolts.json", R"("value":600,"currencyType":"Soft")",
         R"("value":6,"currencyType":"Hard")");
  PlayedGame game({.content = content.folder.Path(), .player = TestPlayer::Late});
  game.WaitForHome();
  game.driver->Tap("CastleTab");
  game.driver->Tap("LabTab/Button");
  // Waits first, so that the row has time to follow a changed level before its icon is read.
  const auto currency = [&] {
    game.driver->Wait(0.5f);
    return game.driver->Get("Row[0]/Idle/Research/On/Amount/Icon").Get<engine::ui::Image>().GetSprite();
  };
  const auto gold = currency();
  // Back at level 0 the next level of bolts is the one whose price was changed above from 600 Soft
  // to 6 Hard, so the icon has to change too.
  The<LabsUpgradeManager>().Labs().Find("bolts")->info->SetLevelGlobalUpgrade(0);  // as promo codes do
  EXPECT_NE(currency(), gold) << "the next level costs crystals";

  for (const char* lab : {"mortar", "bolts"}) {
    The<LabsUpgradeManager>().BeginResearch(Lab(lab));
    game.driver->WaitFor("Running");
    // Mortar had its acceleration switched off above and must show no Finish, while bolts keeps
    // it. The std::string makes this a comparison of texts, not of pointers.
    EXPECT_EQ(game.driver->Sees("Running/Finish"), lab == std::string("bolts"));
    The<LabsUpgradeManager>().EndResearch(Lab(lab));
    // Without this wait the next round could take the panel of the ended research for its own.
    game.driver->WaitForNo("Running");
  }
}

TEST(Laboratories, AllHaveTheirWordsAndPictures) {
  PlayedGame game({.player = TestPlayer::Late});
  game.WaitForHome();
  const auto& texts = The<GameCore::Features::Localization::LocalizationFeature>();
  for (const auto& lab : The<LabsUpgradeManager>().Labs()) {
    const auto& values = ValuesOfLab(lab.info->Id());
    EXPECT_TRUE(texts.HasTranslation(values.NameKey()) && texts.HasTranslation(values.DescriptionKey()) &&
                values.Icon().Exists())
        << lab.info->Id();
  }
  for (const auto& bonus : The<GBonusUpgradeManager>().Bonuses()) {
    const auto* values = bonus.entity.TryGet<BonusViewValuesModel>();
    // A bonus without view values passes, as it has no title to translate.
    EXPECT_TRUE(!values || texts.HasTranslation(values->viewModel->TitleBonusKey())) << bonus.info->Id();
  }
  EXPECT_EQ(ValuesOfLab("inventor").CurrentValue() + " > " + ValuesOfLab("inventor").NextValue(), "– > 12 h");
  // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second: the two largest units are shown and
  // the rest is dropped. In the same way 2730 seconds, which are 45 and a half minutes, give 45
  // min and are not rounded up.
  EXPECT_EQ(Tovaru::Game::DurationText(90'061), "1 d 1 h");
  EXPECT_EQ(Tovaru::Game::DurationText(5400), "1 h 30 min");
  EXPECT_EQ(Tovaru::Game::DurationText(2730), "45 min");
}

TEST(GlobalBonuses, RaiseGoldUntilTheirTimeIsOver) {
  PlayedGame game({.player = TestPlayer::PastTutorial});
  // Asks for the manager at each call, so it can be used again after each Restart.
  const auto factor = [] {
    return The<Tovaru::Game::IGBonusUpgradeManager>().GetCurrencyUpgradePercent(
        Tovaru::Game::CurrencyType::Soft);
  };
  game.WaitForHome();
  EXPECT_EQ(factor(), 0);
  CreateEntity(The<Tovaru::Game::Systems::IGameController>().GetWorld(), EntityType::Const)
      .Add<AdsEventSuccessTag>();
  The<Tovaru::Game::GoldBonusManager>().AddGoldBonusTime(float(kHour));
  // Lets the game handle the tag before the restart ends this world.
  game.driver->Step();

  game.Restart(400);
  game.WaitForHome();
  // Two bonuses of 0.5 add up to 1 after 400 seconds. At 600 seconds the shorter one is over and
  // the gold bonus of an hour is left with 0.5; the last restart takes the game past that as well.
  EXPECT_EQ(factor(), 1);
  game.Restart(200);
  game.WaitForHome();
  EXPECT_EQ(factor(), 0.5f);
  game.Restart(kHour);
  game.WaitForHome();
  EXPECT_EQ(factor(), 0);
}

}  // namespace
}  // namespace app
