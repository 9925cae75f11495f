#pragma once
#include "engine/camera/camera.h"
#include "engine/testing/driver.h"
#include "game/battle/testing/player.h"
#include "game/battle/view/preload/battle_preload.h"
#include "game/battle/view/units/battle_units_controller.h"
#include "game/core/configs/main_config.h"

namespace Tovaru::Game {

// A battle with the real views and the game's own looks, seen by a camera on (0, 0), but without waves or
// screens. An error in the log fails the test, unless it is allowed.
//
//   Entity goblin = Stage("units/goblin", {3, 0}, kEnemy);   // stands there, dressed
//   Play(0.5f);
//   driver.SaveScreenshot("goblin.png");
class StagedBattleTest : public BattleTest, private ICamerasController {
 protected:
  static constexpr float kFrame = 1.0f / 60;

  StagedBattleTest();
  ~StagedBattleTest() override;

  void Step(int frames = 1) { driver.Step(frames); }
  void Play(float seconds) { Step(int(std::lround(seconds / kFrame))); }  // real ones
  void Finish(const engine::Task<>& task);                                // throws what it fails with

  // A unit by the name of its file, or written in place.
  static const Blueprints::UnitBlueprintData& Kind(const std::string& unit);
  void Preload(const Blueprints::UnitBlueprintData& data, Side side);
  Entity Stage(const std::string& unit, Vec2 position, Side side);

  static IUnitViewController& ViewOf(Entity unit);
  BattlePreloadManager& Preloaded() const { return The<BattlePreloadManager>(); }
  BattleUnitsController& Units() const { return The<BattleUnitsController>(); }

  engine::LogWatch log;
  engine::Program program{{.headless = true, .seed = 1}};
  engine::Driver driver{program, &log};
  FakeBattlePlayer player;
  MainConfig mainConfig;
  Providers::Configs::ConfigsProvider configs{[](const std::string&) { return ""; }};
  CustomPool::PoolManager pools;
  engine::Ref<engine::Camera> camera;

 private:
  bool IsVisible(Vec3 center, Vec3 halfSize) const override;
  void RunWorld();
  engine::Subscription ticking;
};

}  // namespace Tovaru::Game
