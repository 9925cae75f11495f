#pragma once
#include "game/battle/view/base_controller.h"
#include "game/battle/view/preload/rigs_preloader.h"
#include "game/battle/view/preload/unit_templates_preloader.h"
#include "game/battle/view/preload/vfx_preloader.h"

namespace Tovaru::Game {

// The screens of a battle, which have things of their own to load before it. Found in "core", if there are
// any.
class IBattleScreensPreload {
 public:
  virtual ~IBattleScreensPreload() = default;
  virtual engine::Task<> Preload() = 0;
};

// The templates of the numbers that rise from those who are hurt or healed.
class DamageInfoPreloader {
 public:
  DamageInfoPreloader(TemplateShelf& shelf, const BattleConfig& config) : shelf(shelf), config(config) {}
  engine::Task<> Preload();
  engine::Object* GetTemplate(const DamageInfoKey& key) const;  // or none

 private:
  TemplateShelf& shelf;
  const BattleConfig& config;
  std::map<DamageInfoKey, engine::Ref<engine::Object>> templates;
};

// Loads all that a battle will show, so that it only has to take things out of pools. What is loaded stays
// for the whole run. Found in "core".
class BattlePreloadManager final : public engine::Referable {
 public:
  explicit BattlePreloadManager(engine::Object& container);

  // For the units of both armies. Fails when a look or a unit's template cannot be loaded; it can be tried
  // again.
  engine::Task<> Preload(UnitInfos units);

  RigsPreloader& Rigs() { return rigs; }
  UnitTemplatesPreloader& UnitsView() { return unitsView; }
  VfxPreloader& Vfx() { return vfx; }
  DamageInfoPreloader& DamageInfos() { return damageInfos; }

 private:
  TemplateShelf shelf;
  RigsPreloader rigs;
  UnitTemplatesPreloader unitsView;
  VfxPreloader vfx;
  DamageInfoPreloader damageInfos;
};

// Keeps the manager, and below itself all that waits to be used.
class BattlePreloadController final : public BaseController {
 public:
  void Init() override;

  static void Fields(auto& self, auto& field) { field("container", self.container, {.optional = true}); }

 private:
  engine::Ref<engine::Object> container;  // its own object when none is named
  std::optional<BattlePreloadManager> manager;
};

}  // namespace Tovaru::Game
