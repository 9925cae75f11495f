#pragma once
#include "foundation/base/di.h"
#include "game/api/battle.h"
#include "game/api/home_features.h"
#include "game/meta/rewards/take_result.h"
#include "game/meta/skins/skin_sources.h"
#include "game/meta/versus/clans_versus_state.h"

namespace Tovaru::Clans {
class ClanEvent;
class VersusEvent;
}  // namespace Tovaru::Clans

namespace Tovaru::Game {

class ITimeManager;
class IVersusStage;

// A reward of the game, as the versus event carries it in a chest.
struct VersusReward final : Clans::IVersusEventRewardConfig {
  explicit VersusReward(RewardPtr reward, bool isNew = false) : reward(std::move(reward)), isNew(isNew) {}
  std::string Type() const override { return engine::NameOf(reward->Type()); }

  template <class T = BaseReward>
  static const T* As(const Clans::IVersusEventRewardConfig& carried) {  // or none
    const auto* own = dynamic_cast<const VersusReward*>(&carried);
    return own ? dynamic_cast<const T*>(own->reward.get()) : nullptr;
  }

  RewardPtr reward;
  bool isNew;  // a skin that has just been paid, and that the player did not have
};

// The game's side of the war between clans: it fights the battles of the map, pays the chests, and tells the
// rest of the game how things stand. Without the clans' events it answers as if no war ran.
class ClansVersusManager final : public Clans::IVersusEventGameModule,
                                 public IClansVersusManager,
                                 public IClans,
                                 public IVersusSkinSource,
                                 public IHomeVersus {
 public:
  ClansVersusManager(ClansVersusState& state, const ActivitiesState& activities,
                     const ClansVersusConfig& config, const ITimeManager& time);

  // ---- For the game ----
  bool IsClansOpen() const override {
    return activities.Storyline().LastPassedLocation() >= config.openClansId;
  }
  bool IsUserInClan() const override;
  std::optional<int32_t> UserCount() const override;
  bool IsAvailable() const;  // a map runs
  bool StartBattle() const override { return state.CurrentBattleId().has_value(); }
  int32_t Stars() const;  // that the player had before on the point that he is fighting for
  std::optional<Versus> VersusData() const override;
  void ReloadVersus() override;
  void ReloadEvents();  // also the calendar. It happens by itself now and then, outside of battles

  // Of the calendar as it was loaded last, whatever the types of its events.
  int32_t CountRewardAvailable() const;
  bool IsRewardAvailable() const { return CountRewardAvailable() > 0; }
  bool IsAnyOfCurrentsEventsStarted() const;

  const engine::Event<const Clans::VersusEventData&>& OnBattleResult() const { return battleResult; }
  const engine::Event<Clans::ClanEvent&>& OnEventStateChange() const { return eventStateChanged; }
  const engine::Event<>& OnEnergyStateChanged() const { return energyStateChanged; }
  const engine::Event<>& OnStartEvent() const { return eventStarted; }

  // ---- For the event ----
  void OnEventExecuted() override { eventStarted.Raise(); }
  engine::Task<AsyncResultOf<Clans::IVersusGeneratedEventState*>> GenerateEvent() override;
  Clans::IVersusGeneratedEventState& CreateStateInstance() override { return state.VersusInfo(); }
  VersusPointInfo* GetPointById(int32_t id) const override;  // below 1, the first
  bool CanAttackPoint(const Point&) const override { return true; }
  std::string GetAttackRestrictLocalized(const Point& point) const override;
  std::string GetMapPointLocalization(const Point& point) const override;
  int32_t GetPointsReward(const Point* point) const override;
  void TryStartBattle(int32_t pointId, const std::string& battleId,
                      Clans::IVersusGeneratedEventState*) override;
  void BattleEndConfirmSuccess(const Clans::VersusEventData& data) override { battleResult.Raise(data); }
  const Clans::VersusChest* GetChestByPlace(int32_t place) const override;
  Block<> ApplyReward(Clans::VersusChest& chest) override;

 private:
  void FollowWars();
  void ReportBattle(const std::string& battleId, bool isWon, double stars);
  void ForgetBattle();
  ChestTakeResult Pay(const BaseReward& reward) const;

  ClansVersusState& state;
  const ActivitiesState& activities;
  const ClansVersusConfig& config;
  std::vector<Clans::VersusChest> chests;
  engine::Ref<Clans::VersusEvent> versusEvent;
  LazyInject<IVersusStage> stage;
  int32_t currentPointId = -1;
  int32_t secondsSinceReload = 0;

  engine::EventSource<const Clans::VersusEventData&> battleResult;
  engine::EventSource<Clans::ClanEvent&> eventStateChanged;
  engine::EventSource<> energyStateChanged, eventStarted;
  engine::Bag bag;
};

}  // namespace Tovaru::Game
