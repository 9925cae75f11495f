#pragma once
#include "engine/paths/pathfinder.h"
#include "game/api/battle_kinds.h"
#include "game/api/names.h"
#include "game/api/upgrades.h"

// What a running battle asks of the rest of the game. Each is found in the service root "core" under its type
// here, and may be absent: a battle without clans, cameras or sound goes on.
namespace Tovaru::Game {

class IBattleManager {
 public:
  virtual ~IBattleManager() = default;
  virtual bool IsBattle() const = 0;
  virtual bool IsDemo() const = 0;
};

// Where the battle that is being fought stands: the part of its record that rules and views read.
struct BattleProgress {
  int32_t currentWave = 0;
  int32_t currentLocation = 0;
  BattleResult result = BattleResult::None;
  std::string castleRigId, castleUnitRigId;  // the looks of the castle and of its defenders; may be empty
  std::optional<std::vector<UnitPropertyKey>> openMetaProperties;  // those open for this battle

  bool IsOpen(const UnitPropertyKey& key) const {
    return openMetaProperties && std::find(openMetaProperties->begin(), openMetaProperties->end(), key) !=
                                     openMetaProperties->end();
  }
};

struct TutorialEpisodeInfo {
  std::string id;
  bool isComplete = false;
};

// What battles read of the player's state and of their own.
class IGameState {
 public:
  virtual ~IGameState() = default;
  virtual bool HasBattle() const = 0;  // the two below exist only then
  virtual const BattleProgress* GetBattleInfo() const = 0;
  virtual std::shared_ptr<IPropertiesInfo> BattleProperties() const = 0;
  virtual std::shared_ptr<IPropertiesInfo> MetaProperties() const = 0;
  virtual std::span<const TutorialEpisodeInfo> TutorialEpisodes() const = 0;
  virtual int32_t LastPassedLocation() const = 0;  // of the storyline
};

class ILocationsController {
 public:
  virtual ~ILocationsController() = default;
  virtual engine::paths::Pathfinder& GetPathfinder() = 0;    // with the ground of the location shown
  virtual std::optional<Vec3> CastleSpawnPoint() const = 0;  // none before a location is shown
};

class ICamerasController {
 public:
  virtual ~ICamerasController() = default;
  virtual bool IsVisible(Vec3 center, Vec3 halfSize) const = 0;  // also when there is no main camera
};

// Numbers that rise from those who are hurt or healed.
class IDamageInfoContainer {
 public:
  virtual ~IDamageInfoContainer() = default;
  virtual void ShowInfo(const DamageInfoKey& key, Entity entity, std::optional<float> value) = 0;
};

class IBattleVfxController {
 public:
  virtual ~IBattleVfxController() = default;
  virtual Entity CreateVfx(const VfxKey& key, Vec3 position, World& world) = 0;
};

// Counts kills for the quests.
class IKillEnemyEvents {
 public:
  virtual ~IKillEnemyEvents() = default;
  virtual void OnEvent(bool isBoss) = 0;
};

class IClans {
 public:
  virtual ~IClans() = default;
  virtual std::optional<int32_t> UserCount() const = 0;  // none without a clan
};

class IClansVersusManager {
 public:
  virtual ~IClansVersusManager() = default;
  virtual bool StartBattle() const = 0;  // a battle between clans is on
};

}  // namespace Tovaru::Game
