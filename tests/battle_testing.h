/*
 * Gives battle tests a running game that has reached its home page, short ways to its managers and
 * its ECS world, and helpers that write waves into the config. A test usually sets its waves
 * first, since they are meant for the battle that follows, then starts it through game or
 * Battles(), and waits with SecondsUntil() or SlayUntil().
 */
#pragma once
#include <gmock/gmock.h>

#include "app/testing/played_game.h"
#include "engine/core/clock.h"
#include "framework/router/router.h"
#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/battle/flow/lifecycle/battle_controller.h"
#include "game/battle/flow/lifecycle/requests.h"
#include "game/meta/hell_mode/hell_mode_state.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"

namespace Tovaru::Game {

using namespace Components;

// A new player at home, whose first location a test fills with waves of its own.
class PlayedBattleTest : public testing::Test {
 protected:
  // googletest builds a new fixture for each test, so each one starts its own game here.
  explicit PlayedBattleTest(app::PlayedGame::Options options = {}) : game(std::move(options)) {
    game.WaitForHome();
    The<HellModeState>().SetFirstInfoAlertShowed(true);  // it would cover the home page after a victory
  }

  static BattleManager& Battles() { return The<BattleManager>(); }
  static BattleState& State() { return The<BattleState>(); }
  static BattleUpgradeManager& BattleUpgrades() { return The<BattleUpgradeManager>(); }
  static StorylineState& Story() { return The<ActivitiesState>().Storyline(); }
  static World& GetWorld() { return The<Systems::IGameController>().GetWorld(); }
  template <class... With>
  static std::vector<Entity> All() {
    // A copy of the matches, so the caller may change or destroy entities while going through
    // them.
    return Filter<With...>(GetWorld()).ToVector();
  }
  static Entity Castle() { return Filter<MainCastleTag>(GetWorld()).First(); }

  // One step; its counts are those of Meele, Fast, Tank, Ranger and Boss.
  static WaveData Wave(float seconds, std::array<int32_t, StepData::kSlots> counts) {
    // Counts left out are zero, and ClassType starts at 1 for the first slot. Wave(10, {3, 0, 1})
    // makes a step of 10 seconds with three Meele, no Fast and one Tank.
    WaveData wave{.properties = {{"health", "", 20}, {"damage", "", 1}, {"moveSpeed", "", 2}},
                  .steps = {{seconds, {}}}};
    for (size_t i = 0; i < counts.size(); ++i) wave.steps[0].units.push_back({ClassType(i + 1), counts[i]});
    return wave;
  }
  // Returns the waves inside the config, not a copy, so rewards and properties can still be added
  // to them.
  static std::vector<WaveData>& SetWaves(std::vector<WaveData> waves, size_t location = 0) {
    return The<MapsDataConfig>().locations[location].waves = std::move(waves);
  }
  static RewardPtr Money(CurrencyType type, double amount) {
    return std::make_shared<CurrencyReward>(type, amount);
  }

  float SecondsUntil(const std::function<bool()>& condition) {  // real ones
    // Measured on the unscaled clock, so neither a pause nor a higher speed changes the result.
    const double start = The<engine::Clock>().UnscaledTime();
    game.driver->WaitUntil(condition, "what the test waits for", 60);
    return float(The<engine::Clock>().UnscaledTime() - start);
  }
  float SlayUntil(const std::function<bool()>& condition) {  // meanwhile every enemy dies at birth
    return SecondsUntil([&] {
      // Runs before the condition at each check. Enemies without a UnitController are passed over
      // until they have one.
      for (Entity enemy : All<AITag, Health, UnitController>()) enemy.Get<Health>().SetValue(0);
      return condition();
    });
  }

  app::PlayedGame game;
};

}  // namespace Tovaru::Game
