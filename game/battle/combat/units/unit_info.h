#pragma once
#include "game/battle/combat/units/unit_blueprint.h"

namespace Tovaru::Game::Components {

// The player's properties, as a unit of his takes them along.
class IUpgradeInfo {
 public:
  virtual ~IUpgradeInfo() = default;
  virtual bool Has(const UnitPropertyKey& key) const = 0;
  virtual void Apply(Entity unit) const = 0;  // their values of this moment become its PendingUpgrade
};

// The battle's record of one kind of unit on one side. Units are made from it.
class UnitInfo {
 public:
  UnitInfo(const UnitBlueprintData* data, bool isPlayer, std::string id = {})
      : isPlayer(isPlayer), blueprint(data, std::move(id)) {}
  const std::string& Id() const { return blueprint.DataId(); }
  ClassType Class() const { return blueprint.HasData() ? blueprint.Data().mainClass : ClassType::None; }

  bool isPlayer;
  UnitBlueprint blueprint;
  std::shared_ptr<const IUpgradeInfo> upgrade;  // none for enemies
  mutable std::string rigId;  // of its look, which may change in the battle; "" for its blueprint's
};

// Makes a unit of an entity that has its Position.
void SetupUnit(Entity entity, const std::shared_ptr<const UnitInfo>& info, World& world);

// Makes records with the player's upgrades in them.
class IUnitRecords {
 public:
  virtual ~IUnitRecords() = default;
  virtual std::shared_ptr<const UnitInfo> CreateUnit(const UnitBlueprintData& data, bool isPlayer) = 0;
};

// The record for a unit that joins a running battle. Where nobody keeps upgrades it has none.
std::shared_ptr<const UnitInfo> CreateUnitInfo(const UnitBlueprintData& data, bool isPlayer);

}  // namespace Tovaru::Game::Components
