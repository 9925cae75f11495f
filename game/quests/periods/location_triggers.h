#pragma once
#include <set>

#include "engine/core/reactive.h"
#include "game/core/configs/quests_config.h"
#include "game/quests/model/quest_host.h"
#include "game/quests/model/triggers.h"

namespace Tovaru::Game::Quests {

// How far in the storyline the player has to be for quests.
class LocationGates {
 public:
  LocationGates(const IQuestHost& host, int32_t openLocation) : host(host), openLocation(openLocation) {}

  const engine::Observable<bool>& IsOpen() const { return isOpen; }
  void SetOpen(bool on) { isOpen = on; }
  bool TryOpen();  // once open, for good

  void AddDailyLocation(int32_t location) { dailyLocations.insert(location); }
  // Daily quests follow the player: those of the two highest locations that he has reached are offered.
  bool IsCurrentDailyLocation(int32_t location) const;

 private:
  const IQuestHost& host;
  int32_t openLocation;
  engine::Property<bool> isOpen;
  std::set<int32_t, std::greater<>> dailyLocations;
};

// The first condition of every quest.
class CheckLocationStaticGlobalQuestTrigger final : public MainAvailableQuestsTrigger {
 public:
  explicit CheckLocationStaticGlobalQuestTrigger(LocationGates& gates)
      : MainAvailableQuestsTrigger(""), gates(gates) {}
  TriggerTaskResult Check() const override { return SuccessIf(gates.IsOpen()); }

 private:
  bool TryStartTrigger() override { return gates.TryOpen(); }
  LocationGates& gates;
};

// Once met it holds until its quest is reset, however far the player comes meanwhile.
class CheckLocationDailyQuestTrigger final : public MainAvailableQuestsTrigger {
 public:
  CheckLocationDailyQuestTrigger(const TriggerData& data, const LocationGates& gates);
  int32_t LocationIndex() const { return locationIndex; }

  TriggerTaskResult Check() const override { return SuccessIf(isStart); }
  engine::Json CreateSave(bool withShared) const override;
  void LoadSave(const engine::Json& node) override;

 private:
  bool TryStartTrigger() override;
  void ForceResetTrigger() override { isStart = false; }

  const LocationGates& gates;
  int32_t locationIndex = -2;  // when it has none
  bool isStart = false;
};

}  // namespace Tovaru::Game::Quests
