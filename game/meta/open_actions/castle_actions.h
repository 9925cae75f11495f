#pragma once
#include "foundation/base/di.h"
#include "game/battle/combat/units/castle_looks.h"
#include "game/meta/open_actions/open_action.h"
#include "game/meta/skins/meta_player_state.h"

// What opened properties do to the castle. Skins share the effect and the wait.
namespace Tovaru::Game {

// Gives the player's castle, or all towers, a look: first in the player's state, then in the world.
class LookAction : public ICommand,
                   public ISkinUpdateViewAction,
                   public std::enable_shared_from_this<LookAction> {
 public:
  const std::string& RigId() const final { return rigId; }
  engine::Task<> Execute(bool isAsyncAvailable) override;
  engine::Task<bool> TryUpdateViewAsync(Entity target, ICastleLooks& looks) final;

  static void Fields(auto& self, auto& field) { field("idRig", self.rigId, {.required = true}); }

 protected:
  explicit LookAction(Building building) : building(building) {}
  virtual void Note(BuildingLook& look) const = 0;
  BuildingLook& Look() const { return player->LookOf(building); }

  std::string rigId;

 private:
  Building building;
  LazyInject<MetaPlayerState> player;
};

// Plays an effect at the castle or its towers.
class SpawnVFXEffectSkinAction final : public IOpenAction, public ICommand {
 public:
  engine::Task<> Execute(bool isAsyncAvailable) override;
  void Undo() override {}  // an effect plays out by itself

  static void Fields(auto& self, auto& field) {
    field("vfxPreset", self.vfxPreset, {.required = true});
    field("targetType", self.targetType);
  }

  std::string vfxPreset;
  Building targetType = Building::MainCastle;
};

// Holds up the actions behind it, in the battle's time. When it is taken back, they never run.
class TimerSkinAction final : public IOpenAction, public ICommand {
 public:
  engine::Task<> Execute(bool isAsyncAvailable) override;
  void Undo() override { waits = nullptr; }

  static void Fields(auto& self, auto& field) { field("time", self.time, {.required = true, .min = 0}); }

 private:
  float time = 0;
  std::shared_ptr<engine::CancelSource> waits;  // its end calls them off
};

namespace Upgrade {

// The look that shows while no skin is worn. It is never taken back, only replaced.
class DefaultLookAction : public LookAction, public IOpenAction {
 public:
  engine::Task<> Execute(bool isAsyncAvailable) final { return LookAction::Execute(isAsyncAvailable); }
  void Undo() final {}

 protected:
  using LookAction::LookAction;
  void Note(BuildingLook& look) const final { look.SetDefault(rigId); }
};

// The look of the castle when no skin is worn.
class SetPlayerCastleSkinAction final : public DefaultLookAction {
 public:
  SetPlayerCastleSkinAction() : DefaultLookAction(Building::MainCastle) {}
  engine::Json CreateSaveData() const override { return engine::Json::Object({{"idRigKey", rigId}}); }
  void LoadSaveData(const engine::Json& saved) override {
    if (!saved.IsNothing()) rigId = saved["idRigKey"].AsText();
  }
};

// The look of the towers when no skin is worn.
class SetPlayerTowerSkinAction final : public DefaultLookAction {
 public:
  SetPlayerTowerSkinAction() : DefaultLookAction(Building::Tower) {}
};

// The look of those who stand on the castle.
class SetPlayerCastleSlotAction final : public IOpenAction {
 public:
  engine::Task<> Execute(bool isAsyncAvailable) override;
  engine::Task<> UpdateView(Entity target);  // of several that wait, the last one is shown

  static void Fields(auto& self, auto& field) {
    field("idRig", self.rigId, {.required = true});
    field("unitBlueprintData", self.unitBlueprint);
  }

  std::string rigId;
  const Blueprints::UnitBlueprintData* unitBlueprint = nullptr;

 private:
  LazyInject<MetaPlayerState> player;
};

}  // namespace Upgrade
}  // namespace Tovaru::Game
