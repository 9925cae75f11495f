#pragma once
#include "engine/core/ref.h"
#include "engine/core/task.h"
#include "engine/data/json.h"
#include "foundation/base/callbacks.h"

// What a game brings to the versus event. Its points, chests and state last as long as its module.

namespace Tovaru::Clans {

struct VersusEventData;

struct VersusEventConfig {
  int32_t BattleDelayTimer = 0;                 // seconds for which a won point is locked
  int32_t RepeatCounter = 0;                    // more tries of a request for the info that fails
  std::vector<double> TimeEnergyRestorePrices;  // of each refill in turn
};

class IVersusEventMapPoint {
 public:
  virtual ~IVersusEventMapPoint() = default;
  virtual int32_t Id() const = 0;  // from 1
  virtual bool IsBossPoint() const = 0;
  virtual const std::string& Type() const = 0;  // chooses its look
  virtual double RestrictValue() const = 0;
};

class IVersusEventRewardConfig {
 public:
  virtual ~IVersusEventRewardConfig() = default;
  virtual std::string Type() const = 0;  // chooses its look
};

struct VersusChest {
  int32_t ClanPlace = 0;
  std::vector<std::shared_ptr<const IVersusEventRewardConfig>> Rewards;
};

// What the game has made up for one map. The event saves it unread.
class IVersusGeneratedEventState {
 public:
  virtual ~IVersusGeneratedEventState() = default;
  virtual engine::Json ToJson() const = 0;
  virtual void FromJson(const engine::Json& saved) = 0;
};

class IVersusEventGameModule : public engine::Referable {
 public:
  using Point = IVersusEventMapPoint;

  virtual void OnEventExecuted() = 0;
  virtual engine::Task<AsyncResultOf<IVersusGeneratedEventState*>> GenerateEvent() = 0;  // of a new map
  virtual IVersusGeneratedEventState& CreateStateInstance() = 0;  // which the saved one is read into

  virtual const Point* GetPointById(int32_t id) const = 0;  // or none
  virtual bool CanAttackPoint(const Point& point) const = 0;
  virtual std::string GetAttackRestrictLocalized(const Point& point) const = 0;
  virtual std::string GetMapPointLocalization(const Point& point) const = 0;
  virtual int32_t GetPointsReward(const Point* point) const = 0;  // the stars that its battle can bring

  // The server has registered the battle. Whatever comes of it, the game tells SendBattleFinished.
  virtual void TryStartBattle(int32_t pointId, const std::string& battleId,
                              IVersusGeneratedEventState* map) = 0;
  virtual void BattleEndConfirmSuccess(const VersusEventData& data) = 0;

  virtual const VersusChest* GetChestByPlace(int32_t place) const = 0;  // or none
  // Pays it at once, and returns what shows the player what he has got. The chest is about to be presented:
  // it may be changed for that.
  virtual Block<> ApplyReward(VersusChest& chest) = 0;
};

}  // namespace Tovaru::Clans
